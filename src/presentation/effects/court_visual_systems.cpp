#include "engine/core/transform.h"
#include "engine/physics/collider.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/ball_visual_component.h"
#include "match/model/components/fixed_timer_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/net_visual_component.h"
#include "match/model/components/root_transform_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/score_component.h"
#include "match/model/components/serve_component.h"
#include "match/model/components/server_component.h"
#include "match/model/components/team_component.h"
#include "match/model/components/visibility_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/aim/net_visual.h"
#include "presentation/ball/ball_visual.h"

namespace presentation {

namespace {

using match::GameEntity;
using match::GameStateEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;
constexpr float kHesitation = 4;  // seconds

// Shows where the ball must land when the player hesitates to serve.
class ServeAreaVisibilitySystem : public ecs::IExecuteSystem {
 public:
  explicit ServeAreaVisibilitySystem(match::Contexts& contexts)
      : _contexts(contexts),
        _areas(contexts.game.GetGroup(G::AllOf(G::ServeAreaVisual, G::Visibility))),
        _localPlayers(contexts.game.GetGroup(G::AllOf(G::LocalPlayer, G::Player))),
        _serves(contexts.gameState.GetGroup(S::AllOf(S::Serve, S::FixedTimer).NoneOf(S::Paused))),
        _rallyEnds(contexts.gameState.GetGroup(S::AllOf(S::Score).AndAnyOf(S::Point, S::Fault))),
        _onboarding(contexts.gameState.GetGroup(S::OnboardFullMatch)) {}

  void Execute() override {
    for (const GameEntity& player : _localPlayers) {
      if (!player.hasServer())
        Show(false);
      else if (!player.hasServing() && Hesitates(player))
        Show(true);
    }
    if (!_rallyEnds.IsEmpty()) Show(false);
  }

 private:
  bool Hesitates(const GameEntity& server) const {
    for (const GameStateEntity& serve : _serves) {
      const int32_t gone = serve.serve().TicksDuration - serve.fixedTimer().Ticks;
      if (kHesitation / _contexts.time.FixedStep < float(gone) || !_onboarding.IsEmpty() ||
          server.server().TimesTried > 0)
        return true;
    }
    return false;
  }

  void Show(bool visible) {
    for (GameEntity& area : _areas) {
      if (area.isVisible() == visible) continue;
      area.visibility().SetVisible(visible);
      area.isVisible(visible);
    }
  }

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _areas, _localPlayers;
  const ecs::Group<match::GameStateEntity> _serves, _rallyEnds, _onboarding;
};

class ServeAreaPositionSystem : public ecs::IExecuteSystem {
 public:
  explicit ServeAreaPositionSystem(match::Contexts& contexts)
      : _visibleAreas(contexts.game.GetGroup(G::AllOf(G::ServeAreaVisual, G::RootTransform, G::Visible))),
        _servers(contexts.game.GetGroup(G::AllOf(G::Server, G::Team).NoneOf(G::Serving))),
        _scores(contexts.gameState.GetGroup(S::AllOf(S::Rules, S::Score).NoneOf(S::Point, S::Fault))) {}

  void Execute() override {
    for (GameEntity& area : _visibleAreas)
      for (const GameEntity& server : _servers)
        for (const GameStateEntity& state : _scores) {
          const auto& score = state.score();
          const core::Vector2 middle =
              state.rules()
                  .Rules->GetServeInboundsRect(score.ScoreTeamA, score.ScoreTeamB, server.team().Team)
                  .Center();
          area.rootTransform().Transform->SetPosition({middle.x, 0, middle.y});
        }
  }

 private:
  const ecs::Group<match::GameEntity> _visibleAreas, _servers;
  const ecs::Group<match::GameStateEntity> _scores;
};

// Makes the net's cloth react only to balls that may touch it.
class NetClothEnableSystem : public ecs::IExecuteSystem {
 public:
  explicit NetClothEnableSystem(match::Contexts& contexts)
      : _balls(contexts.game.GetGroup(G::AllOf(G::FlightState, G::BallVisual))),
        _nets(contexts.game.GetGroup(G::NetVisual)),
        _endGames(contexts.gameState.GetGroup(S::EndGame)) {}

  void Execute() override {
    for (GameEntity& ball : _balls) {
      const auto& flight = ball.flightState();
      ball.ballVisual().Visual->GetClothTriggerCollider().SetEnabled(flight.IsLet() || !flight.CrossNet() ||
                                                                     ball.isPhysics());
    }
    if (_endGames.IsEmpty()) return;
    for (GameEntity& net : _nets) net.netVisual().Visual->DisableCloth();
  }

 private:
  const ecs::Group<match::GameEntity> _balls, _nets;
  const ecs::Group<match::GameStateEntity> _endGames;
};

}  // namespace

void RegisterCourtVisualSystems(match::SystemRegistry& registry) {
  match::AddSystems<ServeAreaVisibilitySystem, ServeAreaPositionSystem, NetClothEnableSystem>(registry);
}

}  // namespace presentation
