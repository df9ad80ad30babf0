#pragma once

#include "ui/screens/mainhub/home/home_part.h"

namespace metagame {
struct TourConfig;
}

namespace ui {

class AnimatedButton;

// Leads into a match, once nothing stands in its way.
class PlayButton final : public HomePart {
 public:
  PlayButton(const HubRef& hub, MainMenuView& home);
  void Present() override;

  void PlayCallback();  // same as pressing the button
  void PlayAtOnce();    // asks nothing, and searches until an opponent is found
  AnimatedButton& Button() const { return *_buttonPlay; }

 private:
  bool IsEnabled() const;
  bool HasLessonsLeft() const;
  void CallAttention();
  void OfferBetterItems();
  void DoPlayCallback();
  const metagame::TourConfig& TourToPlay() const;
  bool ShowMissingCoins();
  bool ShowFullBagsPopup();
  void PresentFullBags();
  bool ShowRemoveAdsPopup();
  void GoToStore();
  void ConfirmOpeningBag();
  void StartMatch();

  const core::Ref<AnimatedButton> _buttonPlay;
};

}  // namespace ui
