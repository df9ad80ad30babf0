#include "match/assembly/local/local_match.h"

#include <gtest/gtest.h>

#include "engine/core/frame.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "match/assembly/client/match_factory.h"
#include "match/assembly/factory/recorded_match.h"
#include "match/assembly/factory/sandbox_match.h"
#include "match/assembly/local/local_match_factory.h"
#include "match/assembly/local/local_match_results.h"
#include "match/assembly/shipped_content.h"
#include "match/model/components/ball_score_override_component.h"
#include "match/model/components/boss_mode_giant_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/score_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/match_type.h"
#include "match/netcode/messages/prepare_match_message.h"
#include "match/rules/input/scripted_player.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/config/gameplay_content.h"
#include "match/simulation/config/rules.h"
#include "metagame/model/metagame_config_collection.h"

namespace match {
namespace {

struct LocalMatchTest : public ::testing::Test {
  void SetUp() override { core::Frame::Reset(); }
  void TearDown() override {
    client.reset();
    match.reset();
    core::Frame::Reset();
  }

  static LocalMatchOptions Options(int32_t seed) {
    LocalMatchOptions options;
    options.Seed = seed;
    options.Player.PlayerId = "ann";
    options.Player.AttributesWrapper = ShippedContent().Server.Gameplay->Presets.Get("maximum");
    options.Opponent = CreateLocalOpponent(ShippedContent(), "tutorial");
    return options;
  }
  void Begin(int32_t seed) {
    match = CreateLocalMatch(ShippedContent(), Options(seed));
    Connect();
  }
  void Connect(const OnboardLocalMatchConfiguration* guided = nullptr) {
    match->Client()->OnMatchEnded([this](const MatchEndedMessage& message) { ended = message; });
    match->Connect([this, guided](const MatchData& data) {
      static const MatchFactory factory{ClientMatchContent(ShippedContent().Server)};
      ClientMatch::Settings settings =
          guided ? OnboardClientSettings(*match, data, *guided) : match->ClientSettings(data);
      settings.Services.Provide<ISwipeSource>(player);
      settings.Services.Provide<ICourtView>(std::make_shared<testing::FakeCourtView>());
      client = factory.CreateClientMatch(std::move(settings));
      player->contexts = &client->Contexts();
      match->Client()->OnMatchStarted([this](const StartGameMessage&) { client->Loop().Start(); });
    });
  }

  void PlayToTheEnd() {
    for (int frame = 0; frame < 60 * 300 && !ended; ++frame) core::Frame::Step();
  }
  const EndMatchPlayerResult& Ann() const { return ended.value().Result.at("ann"); }
  const EndMatchPlayerResult& Bot() const {
    return ended.value().Result.at(std::string(PlayerGameplayProfile::BotId));
  }

  std::shared_ptr<LocalMatch> match;
  std::shared_ptr<ClientMatch> client;
  std::shared_ptr<testing::ScriptedPlayer> player = std::make_shared<testing::ScriptedPlayer>();
  std::optional<MatchEndedMessage> ended;
};

TEST_F(LocalMatchTest, IsPreparedInTheFourthPass) {
  Begin(4);
  for (int pass = 1; pass <= 3; ++pass) {
    core::Frame::Step();
    EXPECT_EQ(client, nullptr) << pass;
  }
  core::Frame::Step();
  ASSERT_NE(client, nullptr);
  EXPECT_EQ(client->Match().FindProfile("ann")->Id, 1);
  EXPECT_EQ(client->Match().FindProfile(PlayerGameplayProfile::BotId)->Id, 2);
  EXPECT_EQ(client->Match().PointsToWinGame, 5);
}

TEST_F(LocalMatchTest, ThePlayerServesFirstAndMayWin) {
  Begin(6);
  core::Frame::Step(1.0 / 60, 10);
  EXPECT_TRUE(client->Contexts().game.GetEntitiesWithPlayer(1).Single().hasServer());
  PlayToTheEnd();
  EXPECT_EQ(Ann().Score, 5);
  EXPECT_LT(Bot().Score, 5);
  EXPECT_EQ(Ann().TrophiesDelta, 5);
}

TEST_F(LocalMatchTest, WhoeverDoesNothingLoses) {
  player->isPlaying = false;
  Begin(4);
  PlayToTheEnd();
  EXPECT_EQ(Ann().Score, 0);
  EXPECT_EQ(Bot().Score, 5);
  EXPECT_EQ(Ann().TrophiesDelta, 0);
}

TEST_F(LocalMatchTest, GoesOnAfterAPause) {
  Begin(6);
  core::Frame::Step(1.0 / 60, 900);
  const logging::Capture log;
  match->Client()->Disconnect();
  core::Frame::Step(1.0 / 60, 60);
  match->Client()->ForceDisconnect();
  core::Frame::Step(1.0 / 60, 60);
  bool knowsOfStart = false;
  match->Client()->OnMatchRejoinCheckReceived([&](const auto&, const auto&) { knowsOfStart = true; });
  match->Client()->SendMatchRejoinCheck();  // as after a pause during which the match began
  PlayToTheEnd();
  EXPECT_TRUE(knowsOfStart);
  EXPECT_EQ(Ann().Score, 5);
}

TEST_F(LocalMatchTest, MayBeDestroyedBeforeItsClient) {
  Begin(6);
  core::Frame::Step(1.0 / 60, 100);
  const std::shared_ptr<GameplayMatchServer> server = match->Server();
  match.reset();
  const int32_t tick = server->Contexts().game.globalClockEntity()->clock().Tick;
  core::Frame::Step(1.0 / 60, 100);
  EXPECT_EQ(server->Contexts().game.globalClockEntity()->clock().Tick, tick);
}

TEST_F(LocalMatchTest, MayHaveCardsThatAreNewerThanTheProgram) {
  const std::string card = "a card of tomorrow";
  const json::Value characters = json::ParseFile("content/metagame/characters.json");
  const json::Value cards = json::Object({{card, characters.Members().begin()->value}});
  const auto documents =
      std::make_shared<metagame::MetagameConfigCollection>(*ShippedContent().Server.Configs);
  documents->ItemsConfig = std::make_shared<metagame::ItemConfigCollection>();
  documents->ItemsConfig->UpdateConfig(json::Object({{"content", cards}}));
  const MatchFactory factory = MatchFactory(ClientMatchContent(ShippedContent().Server),
                                            std::make_shared<LocalMatchContent>(ShippedContent()))
                                   .WithDocuments(documents);
  LocalMatchOptions options = Options(4);
  options.Player.EquippedItems = {{.Id = card}};
  match = CreateLocalMatch(*factory.Local(), std::move(options));
  client = factory.CreateClientMatch(match->ClientSettings(match->Server()->Match()));
  EXPECT_EQ(client->LocalPlayer().EquippedItems.at(0).Id, card);
}

TEST_F(LocalMatchTest, ReplaysAreWatched) {
  const logging::Capture log;
  const auto replay = std::make_shared<Replay>(testing::RecordBotMatch(1));
  match = core::Make<LocalMatch>(
      ShippedContent().Server,
      ReplayMatchSettings(ShippedContent().Server, *ShippedContent().Items, replay,
                          std::make_shared<ReplayDivergenceStats>(), TerrainType::Hard),
      nullptr);
  Connect();
  std::optional<ReplayMatchEndedMessage> result;
  match->Client()->OnReplayMatchEnded([&](const ReplayMatchEndedMessage& message) { result = message; });
  for (int frame = 0; frame < 60 * 300 && !result; ++frame) core::Frame::Step();
  // Unlike the recorded outcome, the result leaves out points beyond those that a win takes.
  const int32_t toWin = client->Contexts()
                            .gameState.GetGroup(GameStateMatcher::Rules)
                            .Single()
                            .rules()
                            .Rules->PointsToWinGame();
  EXPECT_EQ(result.value().scores.at(Team::A), std::min(replay->RecordedOutcome.scoreTeamA, toWin));
  core::Frame::Step(1.0 / 60, 10);
  const ScoreComponent& seen =
      client->Contexts().gameState.GetGroup(GameStateMatcher::Score).Single().score();
  EXPECT_EQ(seen.ScoreTeamA, replay->RecordedOutcome.scoreTeamA);
  EXPECT_EQ(seen.ScoreTeamB, replay->RecordedOutcome.scoreTeamB);
  EXPECT_EQ(log.Lines(), std::vector<std::string>());  // a viewer sends no inputs
}

TEST_F(LocalMatchTest, SandboxesAreWatched) {
  MatchData data;
  for (PlayerGameplayProfile* one : {&data.P1, &data.P2}) {
    const bool first = one == &data.P1;
    one->Id = first ? 1 : 2;
    one->Team = first ? Team::A : Team::B;
    one->PlayerId = first ? "ann" : "ben";
    one->AttributesWrapper = ShippedContent().Server.Gameplay->Presets.Get("average");
  }
  const auto script = std::make_shared<Replay>();
  match = core::Make<LocalMatch>(ShippedContent().Server,
                                 SandboxMatchSettings(data, script, TerrainType::Hard), nullptr);
  Connect();
  core::Frame::Step(1.0 / 60, 5);
  match->Server()->SendStartGame();  // in a sandbox, no rally starts the game
  const auto place = [](RudaraContexts& contexts) {
    return contexts.game.GetEntitiesWithPlayer(1).Single().position().Position;
  };
  StateOverrider overrider(match->Server()->Contexts(), script);
  const core::Vector3 start = place(client->Contexts()), target = start + core::Vector3{1, 0, 0};
  for (const int32_t tick : {5, 50}) script->Inputs.push_back({tick, MoveInputComponent{tick, 1, target}});
  core::Frame::Step(1.0 / 60, 60 * 4);
  EXPECT_LT(Distance(place(match->Server()->Contexts()), target), 0.2f);
  EXPECT_LT(Distance(place(client->Contexts()), target), 0.2f);
  overrider.ClearState();
  overrider.ForceBroadcast();
  core::Frame::Step(1.0 / 60, 60);
  EXPECT_EQ(place(client->Contexts()), start);
}

// The player serves every point, and the bot's points don't count.
TEST_F(LocalMatchTest, AGuidedMatchIsWonAndPaidByTheTutorial) {
  const auto config = OnboardLocalServerMatchConfiguration::GetShortMatchConfig();
  LocalMatchOptions options = Options(4);
  options.Player.Mu = 25;
  int finished = 0;
  options.Report = OnboardMatchResults(100, [&](const auto& answered) {
    ++finished;
    answered(ReadTutorialReward(json::Parse(
        R"({"reward": {"trophies": 7, "softCurrency": 300, "chest": {"position": 2, "subType": "wood"}}})")));
  });
  match = CreateOnboardLocalMatch(ShippedContent(), std::move(options), config);
  match->Server()
      ->Contexts()
      .gameState.GetGroup(GameStateMatcher::StartWithoutRally)
      .Single()
      .isStartWithoutRally(false);  // as the tutorial does
  Connect(&config);
  core::Frame::Step(1.0 / 60, 4);
  SetupOnboardLocalClientMatch(client->Contexts(), *match, config);
  PlayToTheEnd();
  for (RudaraContexts* half : {&match->Server()->Contexts(), &client->Contexts()}) {
    const Rules& rules = *half->gameState.GetGroup(GameStateMatcher::Rules).Single().rules().Rules;
    for (const int32_t points : {0, 1}) EXPECT_EQ(rules.GetServer(points, 0), 1);
    EXPECT_EQ(half->game.GetEntitiesWithPlayer(1).Single().ballScoreOverride().Value, 90);
  }
  EXPECT_EQ(Ann().Score, 2);
  EXPECT_EQ(Bot().Score, 0);
  EXPECT_EQ(Ann().Trophies, 7);
  EXPECT_EQ(Ann().Mu, 25);
  EXPECT_EQ(Ann().SoftCurrency, 400);
  EXPECT_EQ(Ann().Prize.BagType, "wood");
  EXPECT_EQ(finished, 1);
}

// The first ball comes from the bot, and waits because the player does nothing yet.
TEST_F(LocalMatchTest, TheScoreTutorialGivesTimeForTheFirstStroke) {
  auto config = OnboardLocalServerMatchConfiguration::GetFakeMatchConfig();
  config.ExtraFreezeTime = 3;
  match = CreateScoreTutorialMatch(ShippedContent(), Options(4), config);
  player->isPlaying = false;
  Connect(&config);
  const auto until = [](const std::function<bool()>& holds) {
    for (int frame = 0; frame < 60 * 60 && !holds(); ++frame) core::Frame::Step();
    return holds();
  };
  ASSERT_TRUE(until([&] { return client != nullptr; }));
  SetupOnboardLocalClientMatch(client->Contexts(), *match, config);
  const GameEntity &here = client->Contexts().game.GetEntitiesWithPlayer(1).Single(),
                   &there = match->Server()->Contexts().game.GetEntitiesWithPlayer(1).Single();
  ASSERT_TRUE(until([&] { return here.hasStrokeContact() && there.hasStrokeContact(); }));
  const int32_t contact = there.strokeContact().StrokeTick;
  EXPECT_TRUE(until([&] { return here.isMissedStroke() || there.isMissedStroke(); }));
  EXPECT_GT(here.clock().Tick, contact + 60);
}

// If nobody grants the reward, the match must not end without notice.
TEST_F(LocalMatchTest, IsCancelledWhenItsResultIsRefused) {
  LocalMatchOptions options = Options(4);
  options.Report = [](const auto&, const MatchResult& result, const auto& answered) {
    EXPECT_EQ(result.Loser.TourId, "Tour1");  // as the back end expects
    answered(std::nullopt);
  };
  player->isPlaying = false;
  match = CreateLocalMatch(ShippedContent(), std::move(options));
  Connect();
  bool cancelled = false;
  const logging::Capture log;
  match->Client()->OnMatchCancelled([&] { cancelled = true; });
  for (int frame = 0; frame < 60 * 300 && !cancelled; ++frame) core::Frame::Step();
  EXPECT_TRUE(cancelled);
}

// Client and server each count the giant's hit targets and must agree. One target is hit by a ball that the
// giant doesn't reach.
TEST_F(LocalMatchTest, AGiantShrinksWhereShotsHitTheirTargets) {
  MatchData data = CreateLocalMatch(ShippedContent(), Options(52))->Server()->Match();
  BossModeGiantComponent giant{.InitialScale = 2, .MaxRallyTargets = 1};
  for (int target = 0; target < 3; ++target) giant.Targets.push_back({{0, 8}, 6});
  giant.InitialStats = {{"Stamina", 2.f}, {"Agility", 1.5f}};
  giant.FinalStats = {{"Stamina", 0.5f}};
  data.MatchType = MatchType::MatchTypeBossMode;
  match = HostMatch(ShippedContent(), data, nullptr);
  // A boss without a giant's settings is a normal opponent.
  EXPECT_EQ(match->ClientSettings(data).Kind, ClientMatchKind::BossMode);
  data.Giant = giant;
  const float stamina = data.P2.AttributesWrapper.Physics->Stamina;
  match = HostMatch(ShippedContent(), data, nullptr);
  Connect();
  const auto giantOf = [](RudaraContexts& contexts) -> GameEntity& {
    return contexts.game.GetEntitiesWithPlayer(2).Single();
  };
  RudaraContexts& server = match->Server()->Contexts();
  const auto isServing = [&] { return !server.game.GetGroup(GameMatcher::Server).IsEmpty(); };
  for (int frame = 0; frame < 60 * 5; ++frame) core::Frame::Step();
  EXPECT_FALSE(isServing());  // the giant is still growing
  for (int frame = 0; frame < 60; ++frame) core::Frame::Step();
  EXPECT_TRUE(isServing());

  int32_t mostAtOnce = 0, last = 0;
  for (int frame = 0; frame < 60 * 300 && !ended; ++frame) {
    core::Frame::Step();
    const int32_t hits = giantOf(server).bossModeGiant().TargetsHit;
    mostAtOnce = std::max(mostAtOnce, hits - std::exchange(last, hits));
  }
  ASSERT_TRUE(ended);
  EXPECT_EQ(mostAtOnce, 1);
  for (RudaraContexts* half : {&server, &client->Contexts()}) {
    const GameEntity& him = giantOf(*half);
    EXPECT_EQ(him.bossModeGiant().TargetsHit, 3);
    EXPECT_EQ(him.bossModeGiant().CurrentScale(), 1);
    EXPECT_FLOAT_EQ(him.gameplayAttributes().CharacterAttributes->Stamina(), stamina / 2);
  }
}

}  // namespace
}  // namespace match
