#pragma once

#include "metagame/tower/tower_of_fortune_provider.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace ui {

// What players decide in the tower.
enum class TowerOfFortuneChoice : uint8_t { None, Continue, ContinueWithAds, GiveUp };

// Shown after a bomb: going on costs gems, or a video.
class TowerOfFortuneBombPopupView : public PopupView {
 public:
  static TowerOfFortuneBombPopupView& Create(int32_t cost, bool canContinueWithAds);

  core::Event<TowerOfFortuneChoice> Chosen;

 private:
  core::Event<> _continue, _continueWithAds, _giveUp;
};

// Asks whether the player leaves: with the loot or, after a bomb, without it.
class TowerOfFortuneGiveUpPopupView : public PopupView {
 public:
  static TowerOfFortuneGiveUpPopupView& Create(const Services& services,
                                               const metagame::TowerOfFortuneProvider& provider);

  core::Event<TowerOfFortuneChoice> Chosen;

 private:
  core::Event<> _continue, _giveUp;
};

// Shown when the player has reached the last floor.
class TowerOfFortuneFinalLevelReachedPopupView : public PopupView {
 public:
  static TowerOfFortuneFinalLevelReachedPopupView& Create(const Services& services,
                                                          const metagame::TowerOfFortuneProvider& provider);

  core::Event<TowerOfFortuneChoice> Chosen;

 private:
  core::Event<> _collect;
};

// Only closes with a choice: the back key and touches beside the popup do nothing.
template <class View>
class TowerOfFortuneChoicePopupViewController final : public PopupViewController<View> {
 public:
  explicit TowerOfFortuneChoicePopupViewController(View& view) : PopupViewController<View>(view) {
    view.SetupCloseButton(false);
    view.Chosen.template Add<&TowerOfFortuneChoicePopupViewController::OnChosen>(this);
  }
  TowerOfFortuneChoice Choice() const { return _choice; }

 protected:
  void Back() override {}

 private:
  void OnChosen(TowerOfFortuneChoice choice) {
    if (this->IsLeaving()) return;
    _choice = choice;
    this->Close();
  }
  TowerOfFortuneChoice _choice = TowerOfFortuneChoice::None;
};

// Returns a text that tells how far the next lucky floor is; empty if there is none.
LocalizedString GetLuckyLevelText(const metagame::TowerOfFortuneProvider& provider);

ViewController::Pointer CreateTowerOfFortuneInfoPopupViewController();

}  // namespace ui
