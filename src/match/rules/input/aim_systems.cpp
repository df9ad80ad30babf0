/*
 * Turns touches on the screen into an aim on the court. A first touch gives the local player an
 * empty Aim, and once the touch ends, the swipe's end points are projected onto the ground to fill
 * it in. The Aim component links the two steps: a player without one is passed over by the second.
 */
#include "engine/core/vector.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/aim_component.h"
#include "match/model/components/swipe_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/model/swipe_buffer.h"
#include "match/rules/input/i_court_view.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

using core::Vector3;
using G = GameMatcher;
constexpr float kHorizon = 1000;  // metres

// The local player aims from the first touch on, while it is their turn.
class StartAimSystem : public ecs::IExecuteSystem {
 public:
  // Being the server or the receiver is what makes it the player's turn. Excluding those who
  // already aim keeps later touches from adding a second Aim.
  explicit StartAimSystem(Contexts& contexts)
      : _players(
            contexts.game.GetGroup(G::AllOf(G::LocalPlayer).AndAnyOf(G::Server, G::Receiver).NoneOf(G::Aim))),
        _swipes(contexts.game.GetGroup(G::Swipe)),
        _touchBegan(contexts.input.GetGroup(InputMatcher::TouchBegan)) {}

  void Execute() override {
    if (_touchBegan.IsEmpty() && _swipes.IsEmpty()) return;
    for (GameEntity& player : _players) player.AddAim({});
  }

 private:
  const ecs::Group<GameEntity> _players, _swipes;
  const ecs::Group<InputEntity> _touchBegan;
};

// A finished swipe gives the aim its direction on the court, its length and its duration.
class SwipeAimSystem : public ecs::IExecuteSystem {
 public:
  SwipeAimSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config,
                 std::shared_ptr<const ICourtView> view)
      : _config(std::move(config)),
        _view(std::move(view)),
        _swipes(contexts.game.GetGroup(G::Swipe)),
        _players(contexts.game.GetGroup(
            G::AllOf(G::Team, G::Aim, G::SwipeTime, G::GameplayAttributes, G::StrokeContact))),
        _touchEnded(contexts.input.GetGroup(InputMatcher::TouchEnded)) {}

  void Execute() override {
    for (GameEntity& player : _players) {
      // If time for the stroke has run out, the swipe is used as it stands, without waiting for
      // the finger to lift.
      if (_touchEnded.IsEmpty() && !player.isStrokeInputTimeout()) continue;
      for (const GameEntity& swipe : _swipes) Update(player, *swipe.swipe().Buffer);
    }
  }

 private:
  void Update(GameEntity& player, const SwipeBuffer& swipe) const {
    AimComponent& aim = player.aim();
    aim.SwipeLength =
        _config->SwipeTimeParameters.LengthNormalizationWithSwipeLength(swipe.GetSwipeVector().Magnitude());
    // Both points lie at height zero, so the direction is flat.
    aim.AimDirection =
        ConvertToWorldPosition(swipe.GetLastPoint()) - ConvertToWorldPosition(swipe.GetFirstPoint());
    // SwipeSpeed holds a time: a quicker swipe gives a smaller value.
    aim.SwipeSpeed = swipe.GetSwipeTime();
  }

  // Points at the horizon and above lie further away the higher they are, so that a swipe up always aims
  // forward.
  core::Vector3 ConvertToWorldPosition(core::Vector2 screenPoint) const {
    const core::Ray ray = _view->ScreenPointToRay(screenPoint);
    const Vector3 level{ray.direction.x, 0, ray.direction.z};
    // The ray's rise for each metre along the ground. The lower bound avoids a division by zero
    // when the ray points straight down.
    const float slope = ray.direction.y / std::max(level.Magnitude(), core::kShortestDirection);
    // Asks whether the ray reaches the ground before the horizon. From a height of 10, a slope of
    // -0.02 gives 20 > 10 and a hit 500 metres away; -0.005 gives only 5 and goes on to the case
    // below. For an origin above the ground, passing the test also means that direction.y isn't
    // zero.
    if (-slope * kHorizon > ray.origin.y) return ray.At(-ray.origin.y / ray.direction.y);
    const Vector3 below{ray.origin.x, 0, ray.origin.z};
    // A slope of 0 or less gives 1000 metres, and 0.5 gives 1500.
    return below + level.Normalized() * (kHorizon * (1 + std::max(slope, 0.f)));
  }

  const std::shared_ptr<const GameplayConfig> _config;
  const std::shared_ptr<const ICourtView> _view;
  const ecs::Group<GameEntity> _swipes, _players;
  const ecs::Group<InputEntity> _touchEnded;
};

}  // namespace

void RegisterAimSystems(SystemRegistry& registry) {
  AddSystem<StartAimSystem>(registry);
  AddSystem<SwipeAimSystem>(registry, [](MatchBuild& build) -> std::shared_ptr<ecs::ISystem> {
    // The view is optional: without one a swipe can't be projected, and no system is made.
    auto view = build.Services.Find<ICourtView>();
    return view ? std::make_shared<SwipeAimSystem>(build.Contexts, build.Config, std::move(view)) : nullptr;
  });
}

}  // namespace match
