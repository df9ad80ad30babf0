#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/swipe_component.h"
#include "match/model/components/swipe_visual_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/model/swipe_buffer.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/input/input_throttle.h"
#include "presentation/input/swipe_trail.h"

namespace presentation {

namespace {

using match::GameEntity;
using G = match::GameMatcher;
using I = match::InputMatcher;
using S = match::GameStateMatcher;

// Lets the swipe's line follow the finger. Afterwards, or when the match ends, the line shrinks away.
class SwipeVisualSystem : public ecs::IExecuteSystem {
 public:
  SwipeVisualSystem(match::Contexts& contexts, std::shared_ptr<InputThrottle> throttle)
      : _throttle(std::move(throttle)),
        _enabled(contexts.game.GetGroup(G::AllOf(G::SwipeVisual, G::Owner, G::Enabled))),
        _expired(contexts.game.GetGroup(G::AllOf(G::SwipeVisual, G::Owner, G::Expired))),
        _running(contexts.gameState.GetGroup(S::AllOf(S::Rules).NoneOf(S::EndGame))) {}

  void Execute() override {
    const bool isSwiping = !_running.IsEmpty() && _throttle->HasData();
    for (GameEntity& swipe : _enabled) {
      const auto& visual = swipe.swipeVisual();
      if (isSwiping) {
        visual.Trail->Show();
        visual.Trail->Touch();
        visual.ColorTrail->Touch();
        visual.Trail->SetSwipePosition(_throttle->GetThrottledLast(), _throttle->GetThrottledFirst());
      } else {
        visual.Trail->Untouch();
        visual.ColorTrail->Untouch();
      }
    }
    for (GameEntity& swipe : _expired) swipe.swipeVisual().Trail->Hide();
  }

 private:
  const std::shared_ptr<InputThrottle> _throttle;
  const ecs::Group<match::GameEntity> _enabled, _expired;
  const ecs::Group<match::GameStateEntity> _running;
};

// Colours the line by the swipe's speed.
class SwipeColorVisualSystem : public ecs::IExecuteSystem {
 public:
  SwipeColorVisualSystem(match::Contexts& contexts, std::shared_ptr<const match::GameplayConfig> config,
                         std::shared_ptr<InputThrottle> throttle)
      : _config(std::move(config)),
        _throttle(std::move(throttle)),
        _enabled(contexts.game.GetGroup(G::AllOf(G::SwipeVisual, G::Owner, G::Enabled))),
        _swipes(contexts.game.GetGroup(G::Swipe)) {}

  void Execute() override {
    if (!_throttle->HasData()) return;
    for (GameEntity& entity : _enabled)
      for (GameEntity& swipe : _swipes) {
        const float speed = _config->SwipeTimeParameters.GetSpeedNormalizedWithTimeSwiping(
            swipe.swipe().Buffer->GetSwipeTime());
        entity.swipeVisual().Trail->SetGradient(entity.swipeVisual().ColorTrail->GetGradient(speed));
      }
  }

 private:
  const std::shared_ptr<const match::GameplayConfig> _config;
  const std::shared_ptr<InputThrottle> _throttle;
  const ecs::Group<match::GameEntity> _enabled, _swipes;
};

// Shakes the line when the stroke came too late.
class LateSwipeVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit LateSwipeVisualSystem(match::Contexts& contexts)
      : _visible(contexts.game.GetGroup(G::AllOf(G::SwipeVisual, G::Owner, G::Visible))),
        _late(contexts.input.GetGroup(I::LateStrokeInput)) {}

  void Execute() override {
    if (_late.IsEmpty()) return;
    for (GameEntity& swipe : _visible) swipe.swipeVisual().Trail->AnimateLateInput();
  }

 private:
  const ecs::Group<match::GameEntity> _visible;
  const ecs::Group<match::InputEntity> _late;
};

class SwipeEnableVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit SwipeEnableVisualSystem(match::Contexts& contexts)
      : _feedback(contexts.game.GetGroup(G::AllOf(G::TouchFeedback, G::Owner).NoneOf(G::Enabled))) {}

  void Execute() override {
    for (GameEntity& feedback : _feedback) feedback.isEnabled(true);
  }

 private:
  const ecs::Group<match::GameEntity> _feedback;
};

// Shows feedback on a touch while it lasts and shortly afterwards, longer if a stroke is saved for later.
class TouchFeedbackVisibilitySystem : public ecs::IExecuteSystem {
 public:
  explicit TouchFeedbackVisibilitySystem(match::Contexts& contexts)
      : _contexts(contexts),
        _savedStrokes(contexts.game.GetGroup(G::SavedStrokeInput)),
        _enabled(contexts.game.GetGroup(G::AllOf(G::TouchFeedback, G::Enabled))),
        _visibleWithTimer(contexts.game.GetGroup(
            G::AllOf(G::TouchFeedback, G::Visible, G::Enabled, G::FixedTimer).NoneOf(G::Paused))),
        _visibleWithoutTimer(contexts.game.GetGroup(
            G::AllOf(G::TouchFeedback, G::Visible).NoneOf(G::FixedTimer, G::Expired, G::Paused))),
        _expired(contexts.game.GetGroup(G::AllOf(G::TouchFeedback, G::Expired))),
        _began(contexts.input.GetGroup(I::TouchBegan)),
        _ended(contexts.input.GetGroup(I::AnyOf(I::TouchEnded, I::StrokeInput))) {}

  void Execute() override {
    if (!_began.IsEmpty()) {
      for (GameEntity& feedback : _enabled) feedback.isVisible(true);
      for (GameEntity& feedback : _visibleWithTimer) feedback.RemoveFixedTimer();
    }
    if (!_ended.IsEmpty()) {
      const float seconds = _savedStrokes.IsEmpty() ? 0.2f : 1.5f;
      const int32_t ticks = core::SecondsToTicks(seconds, _contexts.time.FixedStep);
      for (GameEntity& feedback : _visibleWithoutTimer) feedback.AddFixedTimer(ticks);
    }
    for (GameEntity& feedback : _expired) feedback.isVisible(false);
  }

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _savedStrokes, _enabled, _visibleWithTimer, _visibleWithoutTimer,
      _expired;
  const ecs::Group<match::InputEntity> _began, _ended;
};

}  // namespace

void RegisterSwipeVisualSystems(match::SystemRegistry& registry) {
  match::AddSystems<LateSwipeVisualSystem, SwipeEnableVisualSystem, TouchFeedbackVisibilitySystem>(registry);
  match::AddSystem<SwipeVisualSystem>(registry, [](match::MatchBuild& build) {
    return std::make_shared<SwipeVisualSystem>(build.Contexts, ThrottleOf(build));
  });
  match::AddSystem<SwipeColorVisualSystem>(registry, [](match::MatchBuild& build) {
    return std::make_shared<SwipeColorVisualSystem>(build.Contexts, build.Config, ThrottleOf(build));
  });
}

}  // namespace presentation
