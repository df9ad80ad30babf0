#pragma once

#include "liveops/api/wheels.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"

namespace ui {

class AnimatedButton;
class Image;
class RectTransform;
class Text;

// Shows what the wheel has stopped on.
class WheelCollectRewardPopupView : public CanvasView {
 public:
  static WheelCollectRewardPopupView& Create();

  core::Event<> CollectRewardClicked;

  void Setup(std::string_view messageKey, bool isJackpot);
  RectTransform& PrizeHolder() const { return *_prizeHolder; }
  void Enter();
  void Leave();  // the reward is presented by other screens now

 private:
  core::Ref<Image> _rays;
  core::Ref<RectTransform> _prizeHolder;
  core::Ref<Text> _prizeMessage;
  core::Ref<AnimatedButton> _collect;
};

// Presents the reward, which the player has had since the spin.
class WheelCollectRewardPopupViewController final
    : public ViewControllerImplementation<WheelCollectRewardPopupView> {
 public:
  WheelCollectRewardPopupViewController(const Services& services,
                                        std::shared_ptr<const liveops::WheelMetadata> wheel,
                                        liveops::WheelSpinData spin);

  core::Event<> RewardCollectionFinished;  // the player has seen everything

 protected:
  void Present() override;

 private:
  void SetupPrizeCard();
  void HandleCollectRewardClick();
  core::Task<> CollectReward();

  const Services _services;
  const std::shared_ptr<const liveops::WheelMetadata> _wheel;
  const liveops::WheelSpinData _spin;
  bool _wasShown = false, _isCollected = false;
};

}  // namespace ui
