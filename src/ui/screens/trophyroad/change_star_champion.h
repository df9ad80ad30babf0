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

// Asks the player to confirm a new star champion, as the star can't be changed often.
class ChangeStarChampionPopupViewController : public PopupViewController<ChangeStarChampionPopupView> {
 public:
  ChangeStarChampionPopupViewController(const Services& services, std::string targetCharacterId);

  core::Event<> Confirmed;  // raised once the popup has closed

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

  void Setup(ItemCardInfo star, std::optional<metagame::PlayerGrandTourSeason> season);
};
using ChangeStarChampionFeedbackViewController = PopupViewController<ChangeStarChampionFeedbackView>;

// Returns the card of a champion who is, or could become, the player's star.
ItemCardInfo StarChampionCard(const Services& services, const std::string& characterId);
// Returns the same card with the power of their lineup in place of their own level.
ItemCardInfo StarChampionPowerCard(const Services& services, const std::string& characterId);

std::shared_ptr<ChangeStarChampionPopupViewController> CreateChangeStarChampionPopupViewController(
    const Services& services, const std::string& targetCharacterId);
// Celebrates the new star champion and shows what their lineup is worth now.
std::shared_ptr<ChangeStarChampionFeedbackViewController> CreateChangeStarChampionFeedbackViewController(
    const Services& services, const std::string& starCharacterId);

}  // namespace ui
