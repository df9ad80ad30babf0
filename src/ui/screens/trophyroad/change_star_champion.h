#pragma once

#include "metagame/model/seasons/grand_tour_season.h"
#include "ui/cards/item_card_view.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace ui {

class ChangeStarChampionPopupView : public PopupView {
 public:
  static ChangeStarChampionPopupView& Create();

  core::Event<> ChangeClicked;

  void Setup(ItemCardInfo current, ItemCardInfo next, std::optional<metagame::PlayerGrandTourSeason> season);
};

// Asks whether he shall really be the star from now on. Players can't change him often.
class ChangeStarChampionPopupViewController : public PopupViewController<ChangeStarChampionPopupView> {
 public:
  ChangeStarChampionPopupViewController(const Services& services, std::string targetCharacterId);

  core::Event<> Confirmed;  // once the popup has gone

 protected:
  void Present() override;

 private:
  void OnConfirmChange();

  const Services _services;
  const std::string _targetCharacterId;
};

class ChangeStarChampionFeedbackView : public PopupView {
 public:
  static ChangeStarChampionFeedbackView& Create();

  void Setup(ItemCardInfo star, int32_t deckPower, std::optional<metagame::PlayerGrandTourSeason> season);
};
using ChangeStarChampionFeedbackViewController = PopupViewController<ChangeStarChampionFeedbackView>;

// One of the player's champions as he may be, or is, the star.
ItemCardInfo StarChampionCard(const Services& services, const std::string& characterId);

std::shared_ptr<ChangeStarChampionPopupViewController> CreateChangeStarChampionPopupViewController(
    const Services& services, const std::string& targetCharacterId);
// Celebrates the new star with what his lineup is worth now.
std::shared_ptr<ChangeStarChampionFeedbackViewController> CreateChangeStarChampionFeedbackViewController(
    const Services& services, const std::string& starCharacterId);

}  // namespace ui
