/*
 * Declares the HUD element for a signature move and the controller through which other code drives
 * it. The controller remembers whether the move is shown and passes each request on to the view,
 * which picks the animations for ball and plate.
 */
#pragma once

#include "presentation/hud/skills/i_gameplay_signature_move_view_controller.h"
#include "presentation/hud/skills/signature_move_ball.h"
#include "presentation/hud/skills/signature_move_stacks.h"

namespace presentation {

// A player's signature move beside the skills: a ball, and how often the move has triggered.
class GameplaySignatureMoveView : public core::Behaviour {
 public:
  static GameplaySignatureMoveView& Create(core::Transform& parent, bool isPlayer);

  void SetupAttribute(bool hasSignatureMove, bool signatureMoveHasStack, bool signatureMoveHasPercentage);
  void SetSignatureMoveIconActive(bool active);
  void SetStackAmount(int32_t amount, float stackDelay);

 private:
  core::Ref<SignatureMoveRudaraBallHudAnimations> _rudaraBallHudAnimations;
  core::Ref<SignatureMoveStacksHudAnimations> _stacksHudAnimations;
  core::Ref<core::SceneObject> _noSignatureMoveImage;
  // The amount last set, which gives the next change its direction.
  int32_t _lastStackValue = 0;
  // Set by SetupAttribute and read when the move is switched on or off.
  bool _isStackable = false, _isPercentage = false;
};

class GameplaySignatureMoveViewController final : public core::Object,
                                                  public IGameplaySignatureMoveViewController {
 public:
  explicit GameplaySignatureMoveViewController(GameplaySignatureMoveView& view) : _view(&view) {}
  void DisplaySignatureMove() override { SetActive(true); }
  void HideSignatureMove() override { SetActive(false); }
  void SetStackCount(int32_t amount, float delaySeconds) override {
    if (_view) _view->SetStackAmount(amount, delaySeconds);
  }
  bool IsSignatureMoveIconActive() const override { return _isSignatureMoveIconActive; }

 private:
  // The flag changes even if there is no view to animate, so IsSignatureMoveIconActive reports
  // what was last asked for, not what an animation has reached.
  void SetActive(bool active) {
    _isSignatureMoveIconActive = active;
    if (_view) _view->SetSignatureMoveIconActive(active);
  }

  const core::Ref<GameplaySignatureMoveView> _view;
  bool _isSignatureMoveIconActive = false;
};

}  // namespace presentation
