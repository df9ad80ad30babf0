/*
 * Declares a study of touch input that owns a root object in the scene, a small match world, and
 * systems grouped by when they run.
 */
#pragma once

#include "app/studies/ball_study.h"
#include "engine/core/event.h"
#include "engine/core/ref.h"
#include "match/ecs/feature.h"

namespace core {
class SceneObject;
}
namespace match {
class RudaraContexts;
}
namespace presentation {
class GestureRecognizer;
class SwipeLineTrail;
class SwipeSpeedBar;
}  // namespace presentation

namespace app {

// What a match makes of touches: the swipe's trail, the speed bar, and what is measured.
class SwipeFeedbackTest final : public BallStudy {
 public:
  explicit SwipeFeedbackTest(std::shared_ptr<const match::GameplayContent> content);
  ~SwipeFeedbackTest() override;
  void Read(const json::Value& fields) override;
  void Update() override;

 private:
  void Log(const std::string& gesture);
  void Measure();

  const core::Ref<core::SceneObject> _stage;
  core::Ref<presentation::GestureRecognizer> _gestures;
  core::Ref<presentation::SwipeLineTrail> _trail;
  core::Ref<presentation::SwipeSpeedBar> _bar;
  std::unique_ptr<match::RudaraContexts> _contexts;
  // Declared after _contexts, which they work on, so they are destroyed before it.
  std::shared_ptr<ecs::Feature> _eachFrame, _eachStep, _afterStep;
  // Seconds left until the next step. Starting at 0 makes the first Update run one.
  float _untilStep = 0;
  // The most taps to list; each Read sets it.
  size_t _rows = 20;
  std::deque<std::string> _lines;
  core::Connection _tapped, _doubleTapped;
};

}  // namespace app
