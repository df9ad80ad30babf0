#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/ref.h"
#include "engine/core/vector.h"

// What the court shows of the player's taps.
namespace presentation {

// A line from where a player is to where they run.
class MovementLineVisual : public core::Behaviour {
 public:
  void SetSourceAndTarget(core::Vector3 source, core::Vector3 target);
  core::Vector3 Source() const { return _source; }
  core::Vector3 Target() const { return _target; }
  bool IsOn() const;
  void TurnOn();
  void TurnOff();

 private:
  core::Vector3 _source, _target;
};

// Marks where the finger was, and where the player goes. Each marker fades by itself.
class MovementInputFeedbackVisual : public core::Behaviour {
 public:
  static MovementInputFeedbackVisual& Create(core::Transform* parent);

  void ShowTapFeedback(core::Vector3 location);
  void ShowMovementTarget(core::Vector3 location);
  void Hide();  // the marker where the player goes
  bool IsShowing() const;

 protected:
  void Awake() override;

 private:
  core::Ref<core::SceneObject> _tapFeedback, _moveFeedback;
};

// All signs of the player's movement: the line to the current target, the one from there to the next, and a
// marker for each tap.
class MovementInputVisualSequence : public core::Behaviour {
 public:
  void AddLineVisual(MovementLineVisual& line);
  void AddMoveInputFeedback(MovementInputFeedbackVisual& feedback);

  void ShowTapFeedbackVisual(core::Vector3 position);
  void ShowMovementArrowVisual(core::Vector3 position) { _tapArrowFeedback->ShowMovementTarget(position); }
  void SetCurrentMovement(core::Vector3 source, core::Vector3 target) {
    Line(0).SetSourceAndTarget(source, target);
  }
  void SetNextMovement(core::Vector3 source, core::Vector3 target) {
    Line(1).SetSourceAndTarget(source, target);
  }
  void HideCurrentMovement();  // the line to the next target then becomes the current one
  void HideEveryNotCurrentMovement();

  const MovementLineVisual& CurrentLine() const { return Line(0); }
  const MovementLineVisual& NextLine() const { return Line(1); }
  size_t TapFeedbackCount() const { return _tapFeedbackVisuals.size(); }

 private:
  MovementLineVisual& Line(size_t later) const {
    return *_visuals[(_currentVisualIndex + later) % _visuals.size()];
  }

  std::vector<core::Ref<MovementLineVisual>> _visuals;
  std::vector<core::Ref<MovementInputFeedbackVisual>> _tapFeedbackVisuals;  // idle ones are reused
  core::Ref<MovementInputFeedbackVisual> _tapArrowFeedback;
  size_t _currentVisualIndex = 0;
};

// A finger that taps for a demonstration.
class FakeMovementInputVisual : public core::Behaviour {
 public:
  void SetTarget(core::Vector3 target);
  void Show();

 protected:
  void Awake() override;

 private:
  core::Ref<MovementInputFeedbackVisual> _tap;
};

}  // namespace presentation
