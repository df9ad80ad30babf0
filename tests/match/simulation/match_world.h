#pragma once

#include <gtest/gtest.h>

#include "configuration/runtime_configuration.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/player_items_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/score_component.h"
#include "match/model/components/seed_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_state_context.h"
#include "match/model/input_context.h"
#include "match/model/timeout_context.h"
#include "match/simulation/config/attributes_wrapper.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/config/gameplay_remote_config.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/receive/entity_copy_handler.h"
#include "match/simulation/receive/receive_strategy_wrapper.h"
#include "match/simulation/simulation_systems.h"
#include "match/simulation/systems/match_build.h"
#include "match/simulation/systems/simulation_features.h"
#include "match/simulation/trajectory/trajectory_math.h"

namespace match::testing {

// The attributes of an average right-hander. Tests change what they are about before they add the player.
inline AttributesWrapper AveragePlayer() {
  AttributesWrapper player{std::make_shared<PhysicsAttributes>(), std::make_shared<DeckDependentAttributes>(),
                           std::make_shared<SkillsAttributes>(),
                           std::make_shared<CharacterSkillsAttributes>()};
  PhysicsAttributes& physics = *player.Physics;
  physics.Stamina = 100;
  physics.MaxShotSpeed = 30;
  physics.CharacterSpeed = 4;
  physics.Height = 1.8f;
  physics.Reach = 1.1f;
  physics.VerticalReachFactor = 1.5f;
  physics.ForwardSpeedMultiplier = 1;
  physics.BackwardSpeedMultiplier = 0.85f;
  physics.BallScoreAttributes = {.ReceivingAngleScoreConstant = 1, .ReceivingInputScoreConstant = 1};
  physics.ForehandAttributes = physics.BackhandAttributes = physics.ServeAttributes =
      physics.VolleyAttributes = {1, 1};
  DeckDependentAttributes& deck = *player.DeckDependent;
  deck.ResponseTime = 1.7f;
  deck.UnableToSwing = 0.64f;
  deck.MinRecoverTime = 1.2f;
  deck.MaxRecoverTime = 2.3f;
  deck.ReceiveTimeSurplusThreshold = 1.6f;
  deck.MaxPenalizedHandicapTime = 2.7f;
  deck.MaxScoreHandicapScorePenalty = 78;
  deck.MinLongCatchScoreOverride = deck.MinQuickCatchScoreOverride = 40;
  deck.MaxLongCatchScoreOverride = deck.MaxQuickCatchScoreOverride = 70;
  return player;
}

inline const std::shared_ptr<const GameplayContent>& Content() {
  static const auto content = GameplayContent::Load(
      "content/gameplay", std::make_shared<configuration::ReleaseRuntimeConfiguration>());
  return content;
}

// A match on a hard court with the shipped balance, stepped by hand. It runs the systems or features that the
// test names, in that order. As on a client, all clocks tick together and inputs live for one step.
class MatchWorld {
 public:
  // `extend` registers systems of other layers.
  explicit MatchWorld(std::initializer_list<const char*> systems, int32_t seed = 7,
                      const std::function<void(SystemRegistry&, core::Services&)>& extend = nullptr)
      : contexts(1, seed), remoteConfig(std::make_shared<GameplayRemoteConfig>()) {
    config = std::make_shared<GameplayConfig>(Content(), *remoteConfig, TerrainType::Hard,
                                              IntermissionParameters::Standard(contexts.time.FixedStep));
    rules = std::make_shared<Rules>(7, std::make_unique<FixedServer>(1, Team::A),
                                    std::make_unique<AdDeuceServeSideRule>(),
                                    std::make_unique<FixedCourtSideRule>(), config->Court, true);

    gameState.isGameState(true);
    gameState.AddRules(rules);
    gameState.AddScore(0, 0, {}, {}, {}, {}, {}, 0);
    gameState.AddCourtTerrain(config->Terrain);
    AddClock(gameState);

    SystemRegistry registry;
    RegisterSimulationFeatures(registry);
    RegisterSimulationSystems(registry);
    MatchBuild build{.Contexts = contexts,
                     .Config = config,
                     .RemoteConfig = remoteConfig,
                     .EntityCopy = std::make_shared<EntityCopyHandler>(),
                     .SignatureMovesMayChange = true};  // players are added after the systems are created
    if (extend) extend(registry, build.Services);
    build.ReceiveStrategy = ReceiveStrategyWrapper::Create(registry, build);
    _clocks = registry.MakeFeature("", std::array<SystemId, 1>{"ClockSystem"}, build);
    _systems = registry.MakeFeature("", std::vector<SystemId>(systems.begin(), systems.end()), build);
  }

  // Player 1 of team A stands on the negative half, player 2 of team B on the positive one.
  GameEntity& AddPlayer(int32_t id, core::Vector3 position,
                        const AttributesWrapper& attributes = AveragePlayer()) {
    GameEntity& player = contexts.game.CreateEntity();
    player.AddPlayer(id, {});
    player.AddTeam(id == 1 ? Team::A : Team::B);
    player.AddPosition(position);
    player.AddStrokeSeed(id);
    player.AddRallyPlayerStrokeCounter(0);
    player.AddPlayerItems({});
    player.AddBias(80, 5, 50);
    attributes.Apply(player, Content()->CharacterCurves, contexts.game.seed().Seed);
    AddClock(player);
    return player;
  }

  // Adds a ball in play, as if struck by `owner`.
  GameEntity& AddBall(int32_t owner, core::Vector3 position, core::Vector3 velocity) {
    GameEntity& ball = contexts.game.CreateEntity();
    ball.AddBall(1, 0, config->Parameters.BallRadius());
    ball.AddOwner(owner);
    ball.isInGame(true);
    const float netX = config->TrajectoryMath->GetXAxisIntersectionX(velocity, position);
    ball.AddFlightState(position, velocity, config->Terrain->GetRestitution(-5), config->WorldConstants, 1,
                        config->Parameters.BallRadius(), rules->GetNetHeight(netX),
                        config->Court->GetVisibleNetBounds(), StrokeType::Forehand,
                        {config->Parameters.BallRadius(), 1},
                        {config->Parameters.LetRestitution(), config->Parameters.LetFriction()});
    AddClock(ball);
    return ball;
  }

  // Creates an input for the next step.
  InputEntity& Input() { return contexts.input.CreateEntity(); }
  void Strike(int32_t player) {
    Input().AddStrokeInput(NextTick(), player, {1, {}, {}, 1, {}, 0, 0, 1, 1, 1});
  }
  void Receive(int32_t player) { Input().AddReceiveBallInput(NextTick(), player, 1); }
  int32_t NextTick() const { return gameState.clock().Tick + 1; }

  // The player swings from now on and meets the ball two ticks later.
  void Swing(GameEntity& player, StrokeType type = StrokeType::Forehand) {
    const int32_t now = gameState.clock().Tick;
    player.AddStroking(player.player().Id, now, 11, now + 2, type, {}, {}, {}, 1, 1, 1, 1, 1);
  }

  void Step(int32_t steps = 1) {
    for (; steps > 0; --steps) {
      _clocks->Execute();
      _systems->Cleanup();
      _systems->Execute();
      for (InputEntity& input : contexts.input.GetEntities()) input.Destroy();
    }
  }

  RudaraContexts contexts;
  std::shared_ptr<GameplayRemoteConfig> remoteConfig;
  std::shared_ptr<GameplayConfig> config;
  std::shared_ptr<Rules> rules;
  GameStateEntity& gameState = contexts.gameState.CreateEntity();

 private:
  template <class E>
  static void AddClock(E& entity) {
    entity.AddClock(0);
    entity.isClockable(true);
  }

  std::shared_ptr<ecs::Feature> _clocks, _systems;
};

}  // namespace match::testing
