#include "presentation/effects/court_visual_systems.h"

#include "engine/core/transform.h"
#include "engine/physics/collider.h"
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
#include "presentation/aim/net_visual.h"
#include "presentation/ball/ball_visual.h"

namespace presentation {

using match::GameEntity;
using match::GameStateEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

namespace {
constexpr float kHesitation = 4;  // seconds
}

ServeAreaVisibilitySystem::ServeAreaVisibilitySystem(match::Contexts& contexts)
    : _contexts(contexts),
      _areas(contexts.game.GetGroup(G::AllOf(G::ServeAreaVisual, G::Visibility))),
      _localPlayers(contexts.game.GetGroup(G::AllOf(G::LocalPlayer, G::Player))),
      _serves(contexts.gameState.GetGroup(S::AllOf(S::Serve, S::FixedTimer).NoneOf(S::Paused))),
      _rallyEnds(contexts.gameState.GetGroup(S::AllOf(S::Score).AndAnyOf(S::Point, S::Fault))),
      _onboarding(contexts.gameState.GetGroup(S::OnboardFullMatch)) {}

void ServeAreaVisibilitySystem::Execute() {
  for (const GameEntity& player : _localPlayers) {
    if (!player.hasServer())
      Show(false);
    else if (!player.hasServing() && Hesitates(player))
      Show(true);
  }
  if (!_rallyEnds.IsEmpty()) Show(false);
}

bool ServeAreaVisibilitySystem::Hesitates(const GameEntity& server) const {
  for (const GameStateEntity& serve : _serves) {
    const int32_t gone = serve.serve().TicksDuration - serve.fixedTimer().Ticks;
    if (kHesitation / _contexts.time.FixedStep < float(gone) || !_onboarding.IsEmpty() ||
        server.server().TimesTried > 0)
      return true;
  }
  return false;
}

void ServeAreaVisibilitySystem::Show(bool visible) {
  for (GameEntity& area : _areas) {
    if (area.isVisible() == visible) continue;
    area.visibility().SetVisible(visible);
    area.isVisible(visible);
  }
}

ServeAreaPositionSystem::ServeAreaPositionSystem(match::Contexts& contexts)
    : _visibleAreas(contexts.game.GetGroup(G::AllOf(G::ServeAreaVisual, G::RootTransform, G::Visible))),
      _servers(contexts.game.GetGroup(G::AllOf(G::Server, G::Team).NoneOf(G::Serving))),
      _scores(contexts.gameState.GetGroup(S::AllOf(S::Rules, S::Score).NoneOf(S::Point, S::Fault))) {}

void ServeAreaPositionSystem::Execute() {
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

NetClothEnableSystem::NetClothEnableSystem(match::Contexts& contexts)
    : _balls(contexts.game.GetGroup(G::AllOf(G::FlightState, G::BallVisual))),
      _nets(contexts.game.GetGroup(G::NetVisual)),
      _endGames(contexts.gameState.GetGroup(S::EndGame)) {}

void NetClothEnableSystem::Execute() {
  for (GameEntity& ball : _balls) {
    const auto& flight = ball.flightState();
    ball.ballVisual().Visual->GetClothTriggerCollider().SetEnabled(flight.IsLet() || !flight.CrossNet() ||
                                                                   ball.isPhysics());
  }
  if (_endGames.IsEmpty()) return;
  for (GameEntity& net : _nets) net.netVisual().Visual->DisableCloth();
}

}  // namespace presentation
