#include <gtest/gtest.h>

#include "match/assembly/factory/client_systems.h"
#include "match/assembly/factory/match_world.h"
#include "match/assembly/factory/recorded_match.h"
#include "match/ecs/spare.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/rally_counter_component.h"
#include "match/model/components/score_component.h"
#include "match/model/game_context.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/netcode/client/fake_game_client.h"
#include "match/netcode/client/gameplay_analytics.h"
#include "match/netcode/client/gameplay_client.h"
#include "match/netcode/match_relay.h"
#include "match/netcode/netcode_systems.h"
#include "match/rules/rules_systems.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/receive/entity_copy_handler.h"
#include "match/simulation/receive/receive_strategy_wrapper.h"
#include "match/simulation/simulation_systems.h"
#include "match/simulation/systems/simulation_features.h"

namespace match {
namespace {

using testing::Content;

// A player who does in each tick what the record says.
class ScriptedInputSystem : public ecs::IExecuteSystem {
 public:
  ScriptedInputSystem(Contexts& contexts, const Replay& script, int32_t playerId)
      : _contexts(contexts), _script(script), _playerId(playerId) {}

  void Execute() override {
    for (const Replay::Input& input : _script.Inputs)
      std::visit([&](const auto& message) { Do(message, input.message.index()); }, input.message);
  }

 private:
  template <class Input>
  void Do(const Input& input, size_t type) {
    using I = InputMatcher;
    static const ecs::Holding<InputEntity> components[] = {
        I::BoosterInput, I::EmojiInput, I::ForfeitInput,     I::StrokeInput,
        I::MoveInput,    I::ThrowInput, I::ReceiveBallInput, I::TimeToOpponentStrikeInput,
        I::NoStrokeInput};
    if constexpr (!std::is_same_v<Input, std::monostate>) {
      const GameEntity& player = _contexts.game.GetEntitiesWithPlayer(_playerId).Single();
      if (input.OwnerId != _playerId || input.SimulationTick != player.clock().Tick) return;
      InputEntity& entity = _contexts.input.CreateEntity();
      ecs::Spare<Input> component(entity, components[type].component);
      *component = input;
      component.Add();
      const auto rally = _contexts.gameState.GetGroup(GameStateMatcher::RallyCounter);
      entity.AddRallyIdentifier(rally.Single().rallyCounter().Rally);
    }
  }

  Contexts& _contexts;
  const Replay& _script;
  const int32_t _playerId;
};

struct Overrides final : IGameplayAnalytics {
  void BallStateOverrideEvent(int32_t, int32_t remoteTick, int32_t, const std::string& message) override {
    Keep("ball", remoteTick, message);
  }
  void PlayerStateOverrideEvent(int32_t, int32_t remoteTick, int32_t, const std::string& message) override {
    Keep("player", remoteTick, message);
  }
  void ReportMoreThanTwoPlayersInMatch(int32_t) override { ADD_FAILURE(); }
  void SetTimeScaleMonitoringResults(float, float, float) override {}

  // What the client hadn't predicted at all, such as the opponent, is no divergence.
  void Keep(const std::string& what, int32_t tick, const std::string& message) {
    if (message != "Tick not found") divergences.push_back(what + " " + std::to_string(tick) + " " + message);
  }
  std::vector<std::string> divergences;
};

// A player's client with nobody to look at it.
struct Client {
  Client(const Replay& script, int32_t playerId)
      : id(playerId), match(script.MatchData), contexts(match.TimeScale, match.Seed) {
    transport->connected = true;
    RegisterClientFeatures(registry);
    RegisterSimulationFeatures(registry);
    RegisterSimulationSystems(registry);
    RegisterRulesSystems(registry);
    RegisterNetcodeSystems(registry);
    registry.Replace("PlayerInputSystems", [this, &script](MatchBuild& build) {
      auto inputs = std::make_shared<ecs::Feature>();
      inputs->Add(std::make_shared<ScriptedInputSystem>(build.Contexts, script, id));
      inputs->Add(registry.Make("PlayerMoveInputSanitizerSystem", build));
      return inputs;
    });
    const GameplayRemoteConfig& config = script.GameplayRemoteConfig;
    MatchBuild build{
        .Contexts = contexts,
        .Config = std::make_shared<GameplayConfig>(Content().Gameplay, config, TerrainType::Hard,
                                                   IntermissionParameters::Standard(config.FixedDeltaTime)),
        .RemoteConfig = std::make_shared<GameplayRemoteConfig>(config),
        .EntityCopy = std::make_shared<EntityCopyHandler>()};
    build.Services.Provide(std::make_shared<GameplayClient>(ConnectionInfo(), transport));
    build.Services.Provide<IGameplayAnalytics>(overrides);

    const auto rules = CreateOnlineRules(match, build.Config->Court);
    CreateGameStateEntity(match, rules, build);
    SetGameplayProfileInitialPositions(match, *rules);
    for (const PlayerGameplayProfile* profile : match.Profiles())
      CreateBasePlayer(*profile, match, build).isLocal(profile->Id == id);
    CreateBall(build);
    build.ReceiveStrategy = ReceiveStrategyWrapper::Create(registry, build);
    systems = registry.MakeFeature("", ClientSystemListsOf(ClientMatchKind::Tour).Fixed, build);
  }

  void Step() {
    systems->Cleanup();
    systems->Execute();
  }

  const int32_t id;
  MatchData match;
  RudaraContexts contexts;
  SystemRegistry registry;
  std::shared_ptr<testing::FakeGameClient> transport = std::make_shared<testing::FakeGameClient>();
  std::shared_ptr<Overrides> overrides = std::make_shared<Overrides>();
  std::shared_ptr<ecs::Feature> systems;
};

std::string ScoreOf(Contexts& contexts) {
  const ScoreComponent& score = contexts.gameState.GetGroup(GameStateMatcher::Score).Single().score();
  return std::to_string(score.ScoreTeamA) + ":" + std::to_string(score.ScoreTeamB);
}

// Two clients play a recorded match through the real server. All three must simulate alike.
TEST(OnlineMatch, ClientsPredictWhatTheServerDecides) {
  Replay script = testing::RecordBotMatch(1);
  script.MatchData.P1.PlayerId = "ann";
  script.MatchData.P2.PlayerId = "bob";

  const auto listener = std::make_shared<testing::MatchEndListener>();
  const auto relay = std::make_shared<testing::MatchRelay>();
  ServerMatch::Settings settings{.Match = script.MatchData, .RemoteConfig = script.GameplayRemoteConfig};
  settings.Services.Provide<IGameplayMatchServer>(listener);
  settings.Services.Provide<IMatchRelay>(relay);
  settings.Services.Provide(std::make_shared<ReplayCapture>(ReplayCapture{.Snapshots = true}));
  ServerMatch server(Content(), std::move(settings));
  // Bots' strokes come from no swipe: the server can't compute them anew.
  const auto gameState = server.Contexts().gameState.GetGroup(GameStateMatcher::GameState);
  gameState.Single().isReplay(true);

  Client ann(script, 1), bob(script, 2);
  for (int step = 0; step < 20'000 && !gameState.Single().hasEndGame(); ++step) {
    server.Loop().Step();
    for (Client* client : {&ann, &bob}) {
      for (const Packet& packet : std::exchange(relay->toPlayers[client->id], {}))
        client->transport->Receive(packet);
      client->Step();
      for (const Packet& packet : std::exchange(client->transport->sent, {})) {
        ByteReader body(packet.Body());
        auto inputs = body.ReadMessage<InputMessage>();
        relay->OnInputs(inputs);
      }
    }
  }

  const ReplayOutcome& recorded = script.RecordedOutcome;
  Replay replay = ExtractReplay(server.Contexts(), server.Match(), script.GameplayRemoteConfig, recorded);
  ASSERT_GT(replay.MessageHistory.size(), 10u);
  replay.Inputs.clear();  // what they had sent is enough to run it again
  const testing::Watched watched = testing::Watch(std::make_shared<Replay>(replay));
  EXPECT_EQ(watched.Scores.at(Team::A), recorded.scoreTeamA);
  EXPECT_EQ(watched.Stats.WrongRallies, 0);

  EXPECT_EQ(ScoreOf(server.Contexts()),
            std::to_string(recorded.scoreTeamA) + ":" + std::to_string(recorded.scoreTeamB));
  for (Client* client : {&ann, &bob}) {
    for (const Packet& packet : relay->toPlayers[client->id]) client->transport->Receive(packet);
    client->Step();
    EXPECT_EQ(ScoreOf(client->contexts), ScoreOf(server.Contexts()));
    EXPECT_EQ(client->contexts.gameState.GetGroup(GameStateMatcher::EndGame).Count(), 1u);
    // Unlike people, bots answer a stroke in its own tick. When one can't reach the ball that ends the rally
    // on the server while the striker still pays for his last step.
    // After a serve the server lets the receiver walk everywhere a tick earlier than his client does, so that
    // he may plan to meet the ball elsewhere, where it has another score.
    for (const std::string& divergence : client->overrides->divergences)
      EXPECT_TRUE(divergence.ends_with(": Stamina") || divergence.ends_with(": BallReception") ||
                  divergence.ends_with(": BallScore"))
          << divergence;
  }
}

}  // namespace
}  // namespace match
