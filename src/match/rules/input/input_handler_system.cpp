/*
 * Drains the swipe source once per step, turns its raw samples into touch entities and collects
 * their positions in swipe buffers. The input handler owns the capture system and executes it
 * itself, between creating the touches and destroying those that began and ended in one step, so
 * the capture still sees them. Taps take another path: callbacks connected in the constructor
 * create them whenever the source reports one, independent of Execute.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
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
#include "match/rules/input/swipe_source.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

using I = InputMatcher;

// Records the touches of swipes while a point is played.
class SwipeCaptureSystem : public ecs::IExecuteSystem {
 public:
  explicit SwipeCaptureSystem(Contexts& contexts)
      : _contexts(contexts),
        _swipes(contexts.game.GetGroup(GameMatcher::Swipe)),
        _swipers(contexts.game.GetGroup(GameMatcher::SwipeTime)),
        _began(contexts.input.GetGroup(I::TouchBegan)),
        _moved(contexts.input.GetGroup(I::TouchMoved)),
        _hold(contexts.input.GetGroup(I::TouchHold)),
        _ended(contexts.input.GetGroup(I::TouchEnded)),
        _pauses(contexts.gameState.GetGroup(
            GameStateMatcher::AnyOf(GameStateMatcher::Intermission, GameStateMatcher::EndGame))) {}

  void Execute() override {
    // During an intermission or after the end of the game nothing is recorded, but the touch
    // entities stay for other systems.
    if (!_pauses.IsEmpty()) return;
    for (const InputEntity& touch : _began) {
      // A swipe starts only while some entity has a swipe time. Touches that begin at other times
      // open no buffer.
      if (_swipers.IsEmpty()) continue;
      auto buffer = std::make_shared<SwipeBuffer>();
      // The first point has no predecessor, so its time step is 0. Later points bring the delta
      // time of their touch.
      buffer->AddPoint(touch.touchBegan().Position, 0);
      _contexts.game.CreateEntity().AddSwipe(std::move(buffer));
    }
    // A touch is added to every open swipe, as nothing links a swipe to a finger. With two swipes
    // open, one move adds a point to both.
    const auto record = [this](const auto& touch) {
      for (GameEntity& swipe : _swipes) swipe.swipe().Buffer->AddPoint(touch.Position, touch.DeltaTime);
    };
    // Began touches were handled above, so moves from the same batch already find their new swipe.
    // Ended touches come last, which makes the release the final point of the buffer.
    for (const InputEntity& touch : _moved) record(touch.touchMoved());
    for (const InputEntity& touch : _hold) record(touch.touchHold());
    for (const InputEntity& touch : _ended) record(touch.touchEnded());
  }

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _swipes, _swipers;
  const ecs::Group<InputEntity> _began, _moved, _hold, _ended;
  const ecs::Group<GameStateEntity> _pauses;
};

// Brings taps and the samples of swipes into the match.
class InputHandlerSystem : public ecs::IExecuteSystem {
 public:
  // The initialisers of the connections use the member, because the parameter has been moved from
  // by then. The source must therefore stay declared before them. The callbacks keep a reference
  // to the contexts, which have to outlive the connections.
  InputHandlerSystem(Contexts& contexts, std::shared_ptr<ISwipeSource> source)
      : _contexts(contexts),
        _source(std::move(source)),
        _capture(contexts),
        _began(contexts.input.GetGroup(I::TouchBegan)),
        _ended(contexts.input.GetGroup(I::TouchEnded)),
        _tapped(_source->Tapped.Add([&contexts](core::Vector2 p) {
          contexts.input.CreateEntity().AddTap({p.x, p.y, 0});
        })),
        _doubleTapped(_source->DoubleTapped.Add([&contexts](core::Vector2 p) {
          // A double tap makes the same entity as a single one, so readers of taps can't tell them
          // apart.
          contexts.input.CreateEntity().AddTap({p.x, p.y, 0});
        })) {}

  void Execute() override {
    const std::vector<RawInput> samples = _source->Consume();
    if (!samples.empty()) {
      // Samples are taken from back to front: for A, B, C the entities are created as C, B, A.
      for (auto sample = samples.rbegin(); sample != samples.rend(); ++sample) Create(*sample);
      _capture.Execute();
    }
    // A touch that began and ended in the same step counts only as a swipe.
    if (_began.IsEmpty() || _ended.IsEmpty()) return;
    // The capture has already run, so a swipe keeps these points. Moved and held touches of the
    // step remain.
    for (InputEntity& touch : _began) touch.Destroy();
    for (InputEntity& touch : _ended) touch.Destroy();
  }

 private:
  void Create(const RawInput& sample) const {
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
      // A cancelled touch makes no entity and so adds no point to a swipe.
      case TouchPhase::Canceled: break;
    }
  }

  Contexts& _contexts;
  const std::shared_ptr<ISwipeSource> _source;
  SwipeCaptureSystem _capture;
  const ecs::Group<InputEntity> _began, _ended;
  const core::Connection _tapped, _doubleTapped;
};

}  // namespace

void RegisterInputHandlerSystem(SystemRegistry& registry) {
  AddSystem<InputHandlerSystem>(registry, [](MatchBuild& build) -> std::shared_ptr<ecs::ISystem> {
    auto source = build.Services.Find<ISwipeSource>();
    // The constructor subscribes to the source at once, so without a source no system is made.
    return source ? std::make_shared<InputHandlerSystem>(build.Contexts, std::move(source)) : nullptr;
  });
}

}  // namespace match
