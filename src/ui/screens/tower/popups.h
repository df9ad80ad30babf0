#pragma once

#include "metagame/tower/tower_of_fortune_provider.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace ui {

// What players decide in the tower.
enum class TowerOfFortuneChoice : uint8_t { None, Continue, ContinueWithAds, GiveUp };

// The bomb is out: to go on costs gems, or a video.
class TowerOfFortuneBombPopupView : public PopupView {
 public:
  static TowerOfFortuneBombPopupView& Create(int32_t cost, bool canContinueWithAds);

  core::Event<TowerOfFortuneChoice> Chosen;

 private:
  core::Event<> _continue, _continueWithAds, _giveUp;
};

// He leaves with his loot, or without it once the bomb is out.
class TowerOfFortuneGiveUpPopupView : public PopupView {
 public:
  static TowerOfFortuneGiveUpPopupView& Create(const Services& services,
                                               const metagame::TowerOfFortuneProvider& provider);

  core::Event<TowerOfFortuneChoice> Chosen;

 private:
  core::Event<> _continue, _giveUp;
};

// He is through.
class TowerOfFortuneFinalLevelReachedPopupView : public PopupView {
 public:
  static TowerOfFortuneFinalLevelReachedPopupView& Create(const Services& services,
                                                          const metagame::TowerOfFortuneProvider& provider);

  core::Event<TowerOfFortuneChoice> Chosen;

 private:
  core::Event<> _collect;
};

// Closes with the choice alone: neither the back key nor a touch beside it decides anything.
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

// How far the next lucky floor is. Without one: empty.
LocalizedString GetLuckyLevelText(const metagame::TowerOfFortuneProvider& provider);

ViewController::Pointer CreateTowerOfFortuneInfoPopupViewController();

}  // namespace ui
