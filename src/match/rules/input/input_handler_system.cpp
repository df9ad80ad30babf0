#include "match/rules/input/input_handler_system.h"

#include "match/model/components/swipe_component.h"
#include "match/model/components/touch_began_component.h"
#include "match/model/components/touch_ended_component.h"
#include "match/model/components/touch_hold_component.h"
#include "match/model/components/touch_moved_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/model/swipe_buffer.h"

namespace match {

using I = InputMatcher;

SwipeCaptureSystem::SwipeCaptureSystem(Contexts& contexts)
    : _contexts(contexts),
      _swipes(contexts.game.GetGroup(GameMatcher::Swipe)),
      _swipers(contexts.game.GetGroup(GameMatcher::SwipeTime)),
      _began(contexts.input.GetGroup(I::TouchBegan)),
      _moved(contexts.input.GetGroup(I::TouchMoved)),
      _hold(contexts.input.GetGroup(I::TouchHold)),
      _ended(contexts.input.GetGroup(I::TouchEnded)),
      _pauses(contexts.gameState.GetGroup(
          GameStateMatcher::AnyOf(GameStateMatcher::Intermission, GameStateMatcher::EndGame))) {}

void SwipeCaptureSystem::Execute() {
  if (!_pauses.IsEmpty()) return;
  for (const InputEntity& touch : _began) {
    if (_swipers.IsEmpty()) continue;
    auto buffer = std::make_shared<SwipeBuffer>();
    buffer->AddPoint(touch.touchBegan().Position, 0);
    _contexts.game.CreateEntity().AddSwipe(std::move(buffer));
  }
  const auto record = [this](const auto& touch) {
    for (GameEntity& swipe : _swipes) swipe.swipe().Buffer->AddPoint(touch.Position, touch.DeltaTime);
  };
  for (const InputEntity& touch : _moved) record(touch.touchMoved());
  for (const InputEntity& touch : _hold) record(touch.touchHold());
  for (const InputEntity& touch : _ended) record(touch.touchEnded());
}

InputHandlerSystem::InputHandlerSystem(Contexts& contexts, std::shared_ptr<ISwipeSource> source)
    : _contexts(contexts),
      _source(std::move(source)),
      _capture(contexts),
      _began(contexts.input.GetGroup(I::TouchBegan)),
      _ended(contexts.input.GetGroup(I::TouchEnded)),
      _tapped(_source->Tapped.Add([&contexts](core::Vector2 p) {
        contexts.input.CreateEntity().AddTap({p.x, p.y, 0});
      })),
      _doubleTapped(_source->DoubleTapped.Add([&contexts](core::Vector2 p) {
        contexts.input.CreateEntity().AddTap({p.x, p.y, 0});
      })) {}

void InputHandlerSystem::Execute() {
  const std::vector<RawInput> samples = _source->Consume();
  if (!samples.empty()) {
    for (auto sample = samples.rbegin(); sample != samples.rend(); ++sample) Create(*sample);
    _capture.Execute();
  }
  // A touch that came and went at once is known as a swipe only.
  if (_began.IsEmpty() || _ended.IsEmpty()) return;
  for (InputEntity& touch : _began) touch.Destroy();
  for (InputEntity& touch : _ended) touch.Destroy();
}

void InputHandlerSystem::Create(const RawInput& sample) const {
  switch (sample.Phase) {
    case TouchPhase::Began: _contexts.input.CreateEntity().AddTouchBegan(sample.Position); break;
    case TouchPhase::Moved:
      _contexts.input.CreateEntity().AddTouchMoved(sample.Position, sample.StartPosition, sample.DeltaTime);
      break;
    case TouchPhase::Stationary:
      _contexts.input.CreateEntity().AddTouchHold(sample.Position, sample.StartPosition, sample.DeltaTime);
      break;
    case TouchPhase::Ended:
      _contexts.input.CreateEntity().AddTouchEnded(sample.Position, sample.StartPosition, sample.DeltaTime);
      break;
    case TouchPhase::Canceled: break;
  }
}

}  // namespace match
