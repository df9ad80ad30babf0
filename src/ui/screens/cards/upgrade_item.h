#pragma once

#include "ui/cards/item_card_view.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"

namespace core {
class Sequence;
}

namespace ui {

class IWalletViewController;
class VFXTilingScaleController;

// What an upgrade did to one attribute: its number counts up, its bar grows.
class UpgradeAttributeView : public core::Behaviour {
 public:
  static UpgradeAttributeView& Create(theme::Parent parent);  // invisible, until it is animated

  void Setup(const ItemAttributeData& current, const ItemAttributeData& upgraded,
             std::shared_ptr<MetagameAudioCollection> audio);
  void Animate(float delay, std::function<void()> onComplete);
  void AnimationSkip();

 private:
  void Show(float progress);
  void ShowTooltip();

  core::Ref<Image> _imgAttributeIcon;
  core::Ref<Text> _lblAttributeName, _lblAttributeValue, _lblAttributeIncrement;
  core::Ref<Bar> _bar;
  core::Ref<core::Tween> _entrance;
  std::optional<ItemAttributeData> _attribute;
  UpgradeAttributeData _change;
  int32_t _shown = 0;
  std::shared_ptr<MetagameAudioCollection> _metagameAudioPlayer;
};

// Celebrates a card's upgrade on the whole screen. A touch speeds up the animation, a later one closes the
// screen.
class UpgradeItemView : public CanvasView {
 public:
  static UpgradeItemView& Create(std::shared_ptr<MetagameAudioCollection> audio);

  core::Event<> Dismissed;

  // `card` is the card before the upgrade, including the copies that the upgrade takes.
  void Setup(ItemCardInfo card, const ItemAttributes& upgraded);
  void StartAnimations();

 protected:
  void Update() override;

 private:
  void OnClick();
  void AnimateCard();        // the card takes its copies, and flashes
  void PresentAttributes();  // the card rises to make room for the attributes
  void Celebrate();          // shows the new level
  void AnimateAttributes();
  void FitAttributes();
  void End();

  std::shared_ptr<MetagameAudioCollection> _metagameAudioPlayer;
  core::Ref<ItemCardView> _itemCardView;
  core::Ref<Text> _title, _hint;
  core::Ref<VFXTilingScaleController> _pattern;
  core::Ref<Image> _rays, _cardGlow, _cardOverlay, _signOverlay, _particle, _lblMaxUpgrade;
  core::Ref<RectTransform> _cardHolder, _sparks, _attributeHolder;
  std::vector<core::Ref<UpgradeAttributeView>> _attributes;
  core::Ref<core::Tween> _sequenceInitialPart, _sequence;
  ItemCardInfo _card;
  bool _animEnd = false;
  float _activeTime = 0;
};

class UpgradeItemViewController : public ViewControllerImplementation<UpgradeItemView> {
 public:
  UpgradeItemViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet);

  void Destroy() override;

  core::Event<> Closed;  // raised once the screen is gone

 protected:
  void Present() override;
  void Dismiss() override;
  void Back() override { Close(); }

 private:
  void Close() { SelfDismiss(); }

  const std::shared_ptr<IWalletViewController> _wallet;
};

std::shared_ptr<UpgradeItemViewController> CreateUpgradeItemViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, ItemCardInfo card,
    const ItemAttributes& upgraded);

}  // namespace ui
