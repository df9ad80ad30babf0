#pragma once

#include "assets/factories/sprite_promise_image_wrapper.h"
#include "ui/cards/wildcards.h"

namespace ui {

class AnimatedButton;

// Over the button of an upgrade that lacks copies: what wildcards and gems can do about it.
class BuyCardsToolTipView : public core::Behaviour {
 public:
  static BuyCardsToolTipView& Create(theme::Parent parent);  // hidden

  core::Event<> UseWildcardsClicked, UseGemsClicked;  // it has closed then

  void Setup(const UpgradeCurrencyViewData& currencyViewData);
  void SetGemsRowVisible(bool visible);
  void Show(bool isAvailable);  // false: only says that nothing can be done. Closes it when it is open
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
