#pragma once

#include "metagame/model/seasons/grand_tour_season.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"
#include "ui/screens/common/guide_popup.h"

namespace ui {

class StarChampionNewCyclePopupView : public PopupView {
 public:
  static StarChampionNewCyclePopupView& Create(std::optional<metagame::PlayerGrandTourSeason> season);

  core::Event<> ChangeClicked;
};

// Shown once a season to players who may change their star champion.
class StarChampionNewCyclePopupViewController : public PopupViewController<StarChampionNewCyclePopupView> {
 public:
  explicit StarChampionNewCyclePopupViewController(const Services& services);

  bool GoesToChange() const { return _goesToChange; }  // valid once the popup has closed

 private:
  void OnGoToChange();

  bool _goesToChange = false;
};
std::shared_ptr<StarChampionNewCyclePopupViewController> CreateStarChampionNewCyclePopupViewController(
    const Services& services);

// Explains why some cards of a lineup don't count in full.
std::shared_ptr<GuidePopupViewController> CreateLevelCapInfoPopupViewController(const Services& services,
                                                                                int32_t charLevel,
                                                                                int32_t charLevelCap);

// Tells existing players that each champion now has their own trophies, and that one of them is the star.
class TrophiesPerCharacterInfoPopupViewController : public GuidePopupViewController {
 public:
  explicit TrophiesPerCharacterInfoPopupViewController(const Services& services);

 protected:
  void Back() override;  // marks the popup as read

 private:
  const Services _services;
};
std::shared_ptr<TrophiesPerCharacterInfoPopupViewController>
CreateTrophiesPerCharacterInfoPopupViewController(const Services& services);

}  // namespace ui
