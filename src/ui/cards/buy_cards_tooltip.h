#pragma once

#include "assets/factories/sprite_promise_image_wrapper.h"
#include "ui/cards/wildcards.h"

namespace ui {

class AnimatedButton;

// A tooltip over a card's upgrade button. Offers to get the missing copies for wildcards or gems.
class BuyCardsToolTipView : public core::Behaviour {
 public:
  static BuyCardsToolTipView& Create(theme::Parent parent);  // hidden

  core::Event<> UseWildcardsClicked, UseGemsClicked;  // raised when the tooltip is closing

  void Setup(const UpgradeCurrencyViewData& currencyViewData);
  void SetGemsRowVisible(bool visible);
  // Shows the tooltip, or closes it if it is open. If not `isAvailable`, it says that no copies are missing.
  void Show(bool isAvailable);
  void Hide();
  RectTransform& UseWildcardsButton() const;

 private:
  struct Line {
    core::Ref<Image> icon;
    core::Ref<Text> amount, name;
    core::Ref<AnimatedButton> button;
  };
  Line CreateLine(const char* icon, const char* name);
  void OnUseWildcards();
  void OnUseGems();
  void OnInventoryFull();

  core::Ref<core::SceneObject> _available, _unavailable, _gemsRow, _inventoryFull;
  Line _wildcards, _gems;
  std::optional<assets::SpritePromiseImageWrapper> _wildcardIcon;
  bool _isMoving = false;
};

}  // namespace ui
