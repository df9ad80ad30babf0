#include "analytics/match_systems.h"

#include "analytics/analytics_adapters.h"
#include "match/ecs/reactive_system.h"
#include "match/model/components/ball_score_component.h"
#include "match/model/components/booster_input_component.h"
#include "match/model/components/boosters_component.h"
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
#include "match/model/components/stamina_buff_component.h"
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
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/config/i_metagame_boosters_config.h"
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
using Config = std::shared_ptr<const match::GameplayConfig>;

static bool IsFirstLesson(const GameStateEntity& state) {
  return state.isOnboardShortMatch() || state.isOnboardFullMatch();
}

// Reports each stroke of the local player, in the step in which it is made.
class HitBallAnalyticsSystem final : public ecs::IExecuteSystem {
 public:
  HitBallAnalyticsSystem(match::Contexts& contexts, Reports analytics, Config config)
      : _contexts(contexts),
        _analytics(std::move(analytics)),
        _config(std::move(config)),
        _lessons(contexts.gameState.GetGroup(S::OnboardHandler)),
        _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::BallScore, G::FlightState))),
        _states(contexts.gameState.GetGroup(S::Rules)),
        _strokes(contexts.input.GetGroup(I::StrokeInput)) {}

  void Execute() override {
    for (const InputEntity& input : _strokes)
      for (const GameEntity& ball : _balls)
        for (const GameEntity& player : _contexts.game.GetEntitiesWithPlayer(input.strokeInput().OwnerId))
          for (const GameStateEntity& state : _states)
            if (player.isLocalPlayer() && player.hasStrokeContact())
              Report(input.strokeInput(), ball, player, state);
  }

 private:
  void Report(const match::StrokeInputComponent& input, const GameEntity& ball, const GameEntity& player,
              const GameStateEntity& state) const {
    const bool isLesson = IsFirstLesson(state) || !_lessons.IsEmpty();
    if (!isLesson && !state.hasScore()) return;  // practice
    const match::Rules& rules = *state.rules().Rules;
    const match::ScoreComponent score = state.hasScore() ? state.score() : match::ScoreComponent();
    const match::Team team = player.team().Team;
    const Vector3 from = player.strokeContact().StrokePoint, velocity = input.InitialVelocity;
    match::FlightStateComponent flight = ball.flightState();  // copied, then given this stroke's launch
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
    if (isLesson) {
      _analytics->TutorialHitBall({.ScoreVariables = player.strokeContact().ScoreVariables,
                                   .Trajectory = trajectory,
                                   .IsServe = isServe,
                                   .LandsInbounds = landsInbounds,
                                   .OpponentPosition = opponent,
                                   .PlayerPosition = player.position().Position,
                                   .PlayerPoints = score.GetTeamScore(team),
                                   .OpponentPoints = score.GetOpponentTeamScore(team),
                                   .Sensitivity = _config->SwipeTimeParameters.SensitivityMultiplier(),
                                   .SwipeAngle = std::atan2(input.SwipeDirection.z, input.SwipeDirection.x),
                                   .SwipeDuration = input.SwipeSpeed});
      return;
    }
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
  const Config _config;
  const ecs::Group<GameStateEntity> _lessons;
  const ecs::Group<GameEntity> _balls;
  const ecs::Group<GameStateEntity> _states;
  const ecs::Group<InputEntity> _strokes;
};

// Records how the finger drew each serve.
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
          const match::Team team = player.team().Team, winner = state->point().ScoringTeam;
          const int32_t points = state->score().GetTeamScore(team),
                        opponents = state->score().GetOpponentTeamScore(team),
                        ballScore = ball.ballScore().Score;
          if (IsFirstLesson(*state))
            _analytics->TutorialPointHappenedEvent(winner, team, ball.isLandInbounds(), points, opponents,
                                                   ballScore);
          else
            _analytics->PointHappenedEvent(winner, team, ball.isLandInbounds(), points, opponents, ballScore,
                                           rallyLength);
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

// Reports balls that the local player let pass, with the frame rate: a slow device may be the reason.
class MissedStrokeAnalyticsSystem final : public ecs::IExecuteSystem {
 public:
  MissedStrokeAnalyticsSystem(match::Contexts& contexts, std::shared_ptr<MatchReports> reports)
      : _contexts(contexts),
        _reports(std::move(reports)),
        _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::BallScore, G::FlightState, G::StrokeContact))),
        _misses(contexts.input.GetGroup(I::NoStrokeInput)) {}

  void Execute() override {
    for (const InputEntity& miss : _misses)
      for (const GameEntity& ball : _balls)
        for (const GameEntity& player : _contexts.game.GetEntitiesWithPlayer(miss.noStrokeInput().OwnerId))
          if (player.isLocalPlayer())
            _reports->MissedStroke(ball.isValidTrajectory(), IsVolley(ball.strokeContact().StrokeType));
  }

 private:
  match::Contexts& _contexts;
  const std::shared_ptr<MatchReports> _reports;
  const ecs::Group<GameEntity> _balls;
  const ecs::Group<InputEntity> _misses;
};

// Stores the players' stamina at the start of the latest rally.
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

// Reports energy drinks with the stamina that they can really add. The match applies them later in the same
// step.
class BoosterAnalyticsSystem final : public ecs::IExecuteSystem {
 public:
  BoosterAnalyticsSystem(match::Contexts& contexts, Reports analytics, Config config)
      : _contexts(contexts),
        _analytics(std::move(analytics)),
        _config(std::move(config)),
        _inputs(contexts.input.GetGroup(I::BoosterInput)),
        _states(contexts.gameState.GetGroup(S::Score)) {}

  void Execute() override {
    if (!_config->BoostersConfig) return;
    for (const InputEntity& input : _inputs) {
      const int32_t owner = input.boosterInput().OwnerId;
      for (const GameEntity& holder : _contexts.game.GetEntitiesWithBoosters(owner))
        for (const GameEntity& player : _contexts.game.GetEntitiesWithPlayer(owner))
          for (const match::PlayerBooster& booster : holder.boosters().EquippedBoosters)
            if (const auto* drink = _config->BoostersConfig->GetEnergyDrinkConfig(booster.BoosterId)) {
              Report(booster, drink->Effect(kEffect), player);
              break;
            }
    }
  }

 private:
  static constexpr const char* kEffect = "staminaIncrement";

  void Report(const match::PlayerBooster& drink, float increment, const GameEntity& player) const {
    const match::StaminaComponent& stamina = player.stamina();
    const float missing = stamina.MaxValue / player.staminaBuff().Multiplier - stamina.CurrentValue;
    const AffectedStat stat{kEffect, stamina.CurrentValue, std::max(0.f, std::min(increment, missing))};
    const match::Team team = player.team().Team;
    for (const GameStateEntity& state : _states)
      _analytics->PowerUpVar(drink.BoosterId, drink.InitialAmount - drink.ConsumedAmount, 1, stat, "Gameplay",
                             state.score().GetTeamScore(team), state.score().GetOpponentTeamScore(team));
  }

  match::Contexts& _contexts;
  const Reports _analytics;
  const Config _config;
  const ecs::Group<InputEntity> _inputs;
  const ecs::Group<GameStateEntity> _states;
};

// Stores whether the players' signature moves were triggered in this match.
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
    if (!analytics) return nullptr;
    if constexpr (std::is_constructible_v<System, match::Contexts&, Reports>)
      return std::make_shared<System>(build.Contexts, analytics);
    else
      return std::make_shared<System>(build.Contexts, analytics, build.Config);
  });
}

void RegisterAnalyticsSystems(match::SystemRegistry& registry) {
  static const match::FeatureOrder features[] = {
      {"AnalyticsSystems",
       "Analytics Systems",
       {"HitBallAnalyticsSystem", "ServeInputFingerprintAnalyticsSystem", "PointAnalyticsSystem",
        "MovementAnalyticsSystem", "MissedStrokeAnalyticsSystem", "StaminaAnalyticsSystem",
        "BoosterAnalyticsSystem", "SignatureMovesAnalyticsSystem"}}};
  RegisterFeatures(registry, features);
  Add<HitBallAnalyticsSystem>(registry);
  Add<ServeInputFingerprintAnalyticsSystem>(registry);
  Add<PointAnalyticsSystem>(registry);
  Add<MovementAnalyticsSystem>(registry);
  match::AddSystem<MissedStrokeAnalyticsSystem>(
      registry, [](match::MatchBuild& build) -> std::shared_ptr<MissedStrokeAnalyticsSystem> {
        const auto reports = build.Services.Find<MatchReports>();
        return reports ? std::make_shared<MissedStrokeAnalyticsSystem>(build.Contexts, reports) : nullptr;
      });
  Add<StaminaAnalyticsSystem>(registry);
  Add<BoosterAnalyticsSystem>(registry);
  Add<SignatureMovesAnalyticsSystem>(registry);
}

}  // namespace analytics
