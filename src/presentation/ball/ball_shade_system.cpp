#include "engine/core/scene_object.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/ball_shade_component.h"
#include "match/model/components/fixed_timer_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "presentation/ball/ball_shade.h"
#include "presentation/ball/ball_warp_systems.h"

namespace presentation {

namespace {

using match::GameEntity;
using G = match::GameMatcher;
constexpr float kSeconds = 3;

// Marks where balls first touch the ground behind the net. The marks fade, and are used again.
class BallShadeSystem : public ecs::IExecuteSystem {
 public:
  explicit BallShadeSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::FlightState, G::WarpedParametricTime))),
        _available(contexts.game.GetGroup(G::AllOf(G::BallShade).NoneOf(G::Visible))),
        _expired(contexts.game.GetGroup(G::AllOf(G::BallShade, G::Expired))),
        _visible(contexts.game.GetGroup(G::AllOf(G::BallShade, G::FixedTimer, G::Visible).NoneOf(G::Paused))),
        _stroking(contexts.game.GetGroup(G::AllOf(G::CharacterVisual, G::Stroking, G::Clock, G::Player))) {}

  void Execute() override {
    const bool smokes = std::ranges::any_of(_stroking.GetEntities(), [](const GameEntity* player) {
      return IsSuperStrong(player->stroking().StrokeType);
    });
    for (const GameEntity& ball : _balls) Mark(ball, smokes);
    for (GameEntity& shade : _visible)
      shade.ballShade().shade->SetTransparency(float(shade.fixedTimer().Ticks) * _contexts.time.FixedStep /
                                               kSeconds);
    for (GameEntity& shade : _expired) {
      shade.ballShade().shade->GetObject().SetActive(false);
      shade.isVisible(false);
    }
  }

 private:
  void Mark(const GameEntity& ball, bool smokes) {
    const auto& flight = ball.flightState();
    if (!HasJustBounced(ball) || !flight.CrossNet()) return;
    for (GameEntity& shade : _available) {
      const match::BallMotion motion = flight.Trajectory().PositionAndVelocityAtBounce(1);
      shade.isVisible(true);
      shade.ballShade().shade->GetObject().SetActive(true);
      shade.ballShade().shade->Show(
          match::official_review::BallEllipse::FromBounce(motion.position, motion.velocity), smokes);
      shade.ReplaceFixedTimer(core::TruncToInt32(kSeconds / _contexts.time.FixedStep));
      return;
    }
  }

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _balls, _available, _expired, _visible, _stroking;
};

}  // namespace

void RegisterBallShadeSystem(match::SystemRegistry& registry) { match::AddSystem<BallShadeSystem>(registry); }

}  // namespace presentation
