#pragma once

#include "liveops/api/wheels.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"

namespace assets {
struct Look;
}
namespace net {
class IMetagameClient;
struct NetworkError;
}  // namespace net

namespace ui {

class AceWheelAnimations;
class Group;
class Image;
class SwipingHand;
class Text;
class WheelGameplayInputHandler;
struct WheelLook;

// The controls over the wheel: the way out, the countdown, and how to swipe.
class WheelGameplayView : public CanvasView {
 public:
  static WheelGameplayView& Create(bool isLeftHanded);  // refers to the player who serves

  core::Event<> LeaveClicked;

  void Count(int32_t left);
  void ToggleTutorial(bool active);
  void ShowServeMessage();
  void DisableButtonsOnServe();

 private:
  core::Ref<Image> _tutorial;
  core::Ref<Text> _count, _serveMessage;
  core::Ref<SwipingHand> _hand;
  core::Ref<Group> _buttons;
};

// The player serves at the button, and the wheel stops on what the back end has drawn.
class WheelGameplayViewController final : public ViewControllerImplementation<WheelGameplayView> {
 public:
  WheelGameplayViewController(const Services& services, std::shared_ptr<const liveops::WheelMetadata> wheel,
                              const WheelLook& look, const assets::Look& server);

  // Returns true once the player has their prize, false if they have left or nothing could be drawn.
  core::Task<bool> Finished() const { return _finished.GetTask(); }

  void Serve();  // has the same effect as a swipe

 protected:
  void Present() override;
  void Back() override;

 private:
  void ShowTutorial() { TView().ToggleTutorial(true); }
  void OnServe();
  core::Task<> CallSpin();
  void OnCompleteWheelSpin();
  void Apologize();  // then the player leaves
  void OnMetagameDisconnected(net::IMetagameClient& client, const net::NetworkError* error);

  const Services _services;
  const std::shared_ptr<const liveops::WheelMetadata> _wheel;
  const core::Ref<AceWheelAnimations> _wheelAnimations;
  core::Ref<WheelGameplayInputHandler> _inputHandler;
  const core::CompletionSource<bool> _finished;
  std::optional<liveops::WheelSpinData> _spin;
  bool _hasBegun = false, _canTryLeave = true, _isSpinning = false;
};

}  // namespace ui
