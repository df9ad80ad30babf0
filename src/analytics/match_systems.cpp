#include "analytics/match_systems.h"

#include "analytics/rudara_analytics.h"
#include "match/ecs/reactive_system.h"
#include "match/model/components/ball_score_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/move_input_component.h"
#include "match/model/components/no_stroke_input_component.h"
#include "match/model/components/point_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/previous_rally_stroke_counter_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/score_component.h"
#include "match/model/components/server_component.h"
#include "match/model/components/signature_move_trigger_component.h"
#include "match/model/components/stamina_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/stroke_info_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/components/swipe_component.h"
#include "match/model/components/team_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/model/swipe_buffer.h"
#include "match/simulation/ball/ball_trajectory_helper.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

namespace analytics {

using core::Vector3;
using match::GameEntity;
using match::GameStateEntity;
using match::InputEntity;
using G = match::GameMatcher;
using I = match::InputMatcher;
using S = match::GameStateMatcher;
using Reports = std::shared_ptr<RudaraAnalytics>;

// Each stroke of the local player, in the step in which he made it.
class HitBallAnalyticsSystem final : public ecs::IExecuteSystem {
 public:
  HitBallAnalyticsSystem(match::Contexts& contexts, Reports analytics)
      : _contexts(contexts),
        _analytics(std::move(analytics)),
        _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::BallScore, G::FlightState))),
        _states(contexts.gameState.GetGroup(S::AllOf(S::Rules, S::Score))),
        _strokes(contexts.input.GetGroup(I::StrokeInput)) {}

  void Execute() override {
    for (const InputEntity& input : _strokes)
      for (const GameEntity& ball : _balls)
        for (const GameEntity& player : _contexts.game.GetEntitiesWithPlayer(input.strokeInput().OwnerId))
          for (const GameStateEntity& state : _states)
            if (player.isLocalPlayer()) Report(input.strokeInput(), ball, player, state);
  }

 private:
  void Report(const match::StrokeInputComponent& input, const GameEntity& ball, const GameEntity& player,
              const GameStateEntity& state) const {
    const match::Rules& rules = *state.rules().Rules;
    const match::ScoreComponent& score = state.score();
    const match::Team team = player.team().Team;
    const Vector3 from = player.strokeContact().StrokePoint, velocity = input.InitialVelocity;
    match::FlightStateComponent flight = ball.flightState();  // under the conditions of the one before
    flight.SetInitialPosition(from);
    flight.SetInitialVelocity(velocity);
    flight.SetNetHeight(
        rules.GetNetHeight(velocity.z == 0 ? from.x : from.x - from.z * velocity.x / velocity.z));
    const match::NewRudaraBallTrajectory& trajectory = flight.Trajectory();
    const bool isServe = player.hasServer();
    const core::Rect& inbounds = isServe
                                     ? rules.GetServeInboundsRect(score.ScoreTeamA, score.ScoreTeamB, team)
                                     : rules.GetRallyInboundsRect(team);
    const bool landsInbounds = match::BallTrajectoryHelper::BallWillLandInBounds(inbounds, trajectory);
    Vector3 opponent;
    for (const GameEntity& other : _contexts.game.GetEntitiesWithTeam(player.team().GetOpponentTeam()))
      if (other.hasPosition()) opponent = other.position().Position;
    const Stroke stroke{.ScoreVariables = player.strokeContact().ScoreVariables,
                        .BallScore = ball.ballScore(),
                        .Trajectory = trajectory,
                        .SwipeNormalizedSpeed = input.SwipeNormalizedSpeed,
                        .SwipeLength = input.SwipeLength,
                        .SwipeDirection = input.SwipeDirection,
                        .TargetPosition = input.TargetPosition,
                        .LandPosition = trajectory.PositionAtTime(trajectory.TimeTillNthBounce(1)),
                        .OpponentPosition = opponent,
                        .PlayerPosition = player.position().Position,
                        .LandsInbounds = landsInbounds,
                        .PlayerPoints = score.GetTeamScore(team),
                        .OpponentPoints = score.GetOpponentTeamScore(team)};
    if (isServe)
      _analytics->ServeBallEvent(stroke, player.server().TimesTried);
    else
      _analytics->HitBallEvent(stroke);
  }

  match::Contexts& _contexts;
  const Reports _analytics;
  const ecs::Group<GameEntity> _balls;
  const ecs::Group<GameStateEntity> _states;
  const ecs::Group<InputEntity> _strokes;
};

// How the finger drew each serve.
class ServeInputFingerprintAnalyticsSystem final : public ecs::IExecuteSystem {
 public:
  ServeInputFingerprintAnalyticsSystem(match::Contexts& contexts, Reports analytics)
      : _analytics(std::move(analytics)),
        _touches(contexts.input.GetGroup(I::TouchEnded)),
        _swipes(contexts.game.GetGroup(G::Swipe)),
        _servers(contexts.game.GetGroup(G::AllOf(G::Player, G::LocalPlayer, G::StrokeInfo, G::Server))) {}

  void Execute() override {
    if (_touches.IsEmpty()) return;
    for (const GameEntity& swipe : _swipes) {
      const match::SwipeBuffer& buffer = *swipe.swipe().Buffer;
      if (buffer.PointCount() < 2) continue;
      for (const GameEntity& server : _servers)
        _analytics->CaptureServeFingerprint(
            {.RawStart = buffer.GetFirstPoint(),
             .RawEnd = buffer.GetLastPoint(),
             .RawDurationSec = buffer.GetSwipeTime(),
             .PointCount = buffer.PointCount(),
             .Straightness = buffer.GetStraightness(),
             .PolylineHash = ServeStrokeInputAnalyticsDTO::HashPolyline(
                 buffer.GetResampledPositions(ServeStrokeInputAnalyticsDTO::PolylineSampleCount)),
             .SwipeSpeed = server.strokeInfo().NormalizedSpeed,
             .ServeCount = server.server().TimesTried});
    }
  }

 private:
  const Reports _analytics;
  const ecs::Group<InputEntity> _touches;
  const ecs::Group<GameEntity> _swipes, _servers;
};

class PointAnalyticsSystem final : public ecs::ReactiveSystem<GameStateEntity> {
 public:
  PointAnalyticsSystem(match::Contexts& contexts, Reports analytics)
      : ReactiveSystem(contexts.gameState, {S::Point.Added()}),
        _analytics(std::move(analytics)),
        _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::BallScore))),
        _players(contexts.game.GetGroup(G::AllOf(G::LocalPlayer, G::Team))),
        _counters(contexts.game.GetGroup(G::PreviousRallyStrokeCounter)) {}

 private:
  bool Filter(GameStateEntity& state) override { return state.hasPoint() && state.hasScore(); }
  void ExecuteOn(const std::vector<GameStateEntity*>& states) override {
    int32_t rallyLength = 0;
    for (const GameEntity& counter : _counters) rallyLength = counter.previousRallyStrokeCounter().Count;
    for (const GameStateEntity* state : states)
      for (const GameEntity& ball : _balls)
        for (const GameEntity& player : _players) {
          const match::Team team = player.team().Team;
          _analytics->PointHappenedEvent(
              state->point().ScoringTeam, team, ball.isLandInbounds(), state->score().GetTeamScore(team),
              state->score().GetOpponentTeamScore(team), ball.ballScore().Score, rallyLength);
        }
  }

  const Reports _analytics;
  const ecs::Group<GameEntity> _balls, _players, _counters;
};

class MovementAnalyticsSystem final : public ecs::IExecuteSystem {
 public:
  MovementAnalyticsSystem(match::Contexts& contexts, Reports analytics)
      : _contexts(contexts),
        _analytics(std::move(analytics)),
        _moves(contexts.input.GetGroup(I::MoveInput)) {}

  void Execute() override {
    for (const InputEntity& move : _moves)
      for (const GameEntity& player : _contexts.game.GetEntitiesWithPlayer(move.moveInput().OwnerId)) {
        std::vector<Vector3> opponents;
        for (const GameEntity& other : _contexts.game.GetEntitiesWithTeam(player.team().GetOpponentTeam()))
          if (other.hasPosition()) opponents.push_back(other.position().Position);
        _analytics->TapToMoveEvent(player.position().Position, move.moveInput().Position, opponents);
      }
  }

 private:
  match::Contexts& _contexts;
  const Reports _analytics;
  const ecs::Group<InputEntity> _moves;
};

// The players' strength as the latest rally began.
class StaminaAnalyticsSystem final : public ecs::IExecuteSystem {
 public:
  StaminaAnalyticsSystem(match::Contexts& contexts, Reports analytics)
      : _analytics(std::move(analytics)),
        _rallies(contexts.gameState.GetGroup(S::StartRally)),
        _players(contexts.game.GetGroup(G::AllOf(G::Player, G::Stamina))) {}

  void Execute() override {
    if (_rallies.IsEmpty()) return;
    for (const GameEntity& player : _players) {
      const match::StaminaComponent& stamina = player.stamina();
      if (player.isLocalPlayer())
        _analytics->SetLocalPlayerStaminaMemory(stamina.MaxValue, stamina.CurrentValue);
      else
        _analytics->SetOpponentStaminaMemory(stamina.MaxValue, stamina.CurrentValue);
    }
  }

 private:
  const Reports _analytics;
  const ecs::Group<GameStateEntity> _rallies;
  const ecs::Group<GameEntity> _players;
};

// Whether the players' special moves came into play in this match.
class SignatureMovesAnalyticsSystem final : public ecs::IExecuteSystem {
 public:
  SignatureMovesAnalyticsSystem(match::Contexts& contexts, Reports analytics)
      : _analytics(std::move(analytics)),
        _players(contexts.game.GetGroup(G::AllOf(G::Player, G::SignatureMoveTrigger))) {
    _analytics->SetLocalPlayerSignatureMoveTriggerMemory(false);
    _analytics->SetOpponentSignatureMoveTriggerMemory(false);
  }

  void Execute() override {
    for (const GameEntity& player : _players) {
      bool& wasTriggered = player.isLocalPlayer() ? _localTriggered : _opponentTriggered;
      if (wasTriggered || !player.signatureMoveTrigger().SignatureMoveTriggered) continue;
      wasTriggered = true;
      if (player.isLocalPlayer())
        _analytics->SetLocalPlayerSignatureMoveTriggerMemory(true);
      else
        _analytics->SetOpponentSignatureMoveTriggerMemory(true);
    }
  }

 private:
  const Reports _analytics;
  const ecs::Group<GameEntity> _players;
  bool _localTriggered = false, _opponentTriggered = false;
};

template <class System>
static void Add(match::SystemRegistry& registry) {
  match::AddSystem<System>(registry, [](match::MatchBuild& build) -> std::shared_ptr<System> {
    const Reports analytics = build.Services.Find<RudaraAnalytics>();
    return analytics ? std::make_shared<System>(build.Contexts, analytics) : nullptr;
  });
}

void RegisterAnalyticsSystems(match::SystemRegistry& registry) {
  static const match::FeatureOrder features[] = {
      {"AnalyticsSystems",
       "Analytics Systems",
       {"HitBallAnalyticsSystem", "ServeInputFingerprintAnalyticsSystem", "PointAnalyticsSystem",
        "MovementAnalyticsSystem", "StaminaAnalyticsSystem", "SignatureMovesAnalyticsSystem"}}};
  RegisterFeatures(registry, features);
  Add<HitBallAnalyticsSystem>(registry);
  Add<ServeInputFingerprintAnalyticsSystem>(registry);
  Add<PointAnalyticsSystem>(registry);
  Add<MovementAnalyticsSystem>(registry);
  Add<StaminaAnalyticsSystem>(registry);
  Add<SignatureMovesAnalyticsSystem>(registry);
}

}  // namespace analytics
