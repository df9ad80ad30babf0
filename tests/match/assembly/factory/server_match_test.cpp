#include "match/assembly/factory/server_match.h"

#include <gtest/gtest.h>

#include "engine/core/dispatch_queue.h"
#include "engine/core/json.h"
#include "match/assembly/factory/recorded_match.h"
#include "match/assembly/factory/skilled_player.h"
#include "match/ecs/entity_blueprint.h"
#include "match/model/components/football_rules_component.h"
#include "match/model/components/name_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/model/timeout_context.h"
#include "match/simulation/config/content_reader.h"
#include "match/simulation/config/gameplay_content.h"
#include "match/simulation/config/rules.h"

namespace match {
namespace {

ServerMatch::Settings TwoPeople() {
  ServerMatch::Settings settings;
  settings.Match.PointsToWinGame = 5;
  settings.Match.TourId = "Tour1";
  settings.Match.P1 = {.Id = 1, .PlayerId = "ann", .Team = Team::A, .Name = "Ann"};
  settings.Match.P2 = {.Id = 2, .PlayerId = "bob", .Team = Team::B};
  for (PlayerGameplayProfile* player : {&settings.Match.P1, &settings.Match.P2})
    player->AttributesWrapper = testing::MatchContent().Gameplay->Presets.Get("average");
  settings.Services.Provide<IGameplayMatchServer>(std::make_shared<testing::MatchEndListener>());
  return settings;
}

const GameEntity& PlayerOf(const ServerMatch& match, int32_t id) {
  return match.Contexts().game.GetEntitiesWithPlayer(id).Single();
}

TEST(ServerMatchTest, TheFirstServerStandsReadyToServe) {
  const struct {
    std::optional<std::string> named;
    bool isFootball;
    int16_t server;  // 0: drawn by lot
  } cases[] = {{"ann", false, 1}, {"bob", false, 2}, {{}, false, 0}, {{}, true, 0}};
  for (const auto& c : cases) {
    for (int32_t seed = 0; seed < 8; ++seed) {
      ServerMatch::Settings settings = TwoPeople();
      settings.Match.Seed = seed;
      settings.Match.ServeType.Server = c.named;
      if (c.isFootball) settings.Match.FootballGameplay.emplace();
      const ServerMatch match(testing::MatchContent(), std::move(settings));

      const auto states = match.Contexts().gameState.GetGroup(GameStateMatcher::Rules);
      const Rules& rules = *states.Single().rules().Rules;
      const int16_t server = rules.GetServer(0, 0);
      const Team team = server == 1 ? Team::A : Team::B;
      EXPECT_EQ(PlayerOf(match, server).position().Position, rules.GetServerPosition(0, 0, team)) << seed;
      EXPECT_EQ(server, c.server ? c.server : server);
    }
  }
}

// The far goal stands 2 metres inside the court's limits. This ball goes in, but would miss a goal at the
// limits.
TEST(ServerMatchTest, FootballHasAPitchOfItsOwn) {
  ServerMatch::Settings settings = TwoPeople();
  settings.Match.FootballGameplay.emplace();
  const ServerMatch match(testing::MatchContent(), std::move(settings));
  const auto states = match.Contexts().gameState.GetGroup(GameStateMatcher::FootballRules);
  EXPECT_TRUE(states.Single().footballRules().CheckIfBallHasReachedFootballGoal({0, 1, -10}, {0.092f, 0, 1}));
}

TEST(ServerMatchTest, BeginnersAreHelpedAndEverybodyHasAName) {
  ServerMatch::Settings settings = TwoPeople();
  settings.Match.P1.NumberOfMatches = 6;
  settings.Match.P2.NumberOfMatches = 7;
  const ServerMatch match(testing::MatchContent(), std::move(settings));
  EXPECT_TRUE(PlayerOf(match, 1).isRandomPolarIntersectionError());
  EXPECT_FALSE(PlayerOf(match, 2).isRandomPolarIntersectionError());
  EXPECT_EQ(PlayerOf(match, 1).name().Name, "Ann");
  EXPECT_EQ(PlayerOf(match, 2).name().Name, "opponent");
}

TEST(ServerMatchTest, RefusesABotThatIsNoPlayer) {
  ServerMatch::Settings settings = TwoPeople();
  const ContentReader bots(json::ParseFile("content/metagame/bots.json"), "bots.json");
  settings.Bots.emplace_back(int16_t{3}, bots.At("botsPerSkill").At("easy"));
  EXPECT_THROW(ServerMatch(testing::MatchContent(), std::move(settings)), core::Error);
}

class PlayedMatch {
 public:
  explicit PlayedMatch(ServerMatch::Settings settings) : _match(testing::MatchContent(), Provide(settings)) {}

  testing::MatchRelay& Relay() const { return *_relay; }
  bool HasEnded() const { return _server->ended; }
  void Step() {
    _match.Loop().Step();
    core::DispatchQueue::Run();
  }
  void StepWhole() {
    _match.Contexts().time.StepsLeft = 0;
    Step();
  }

  // Returns what was sent since the last call.
  std::vector<uint8_t> Messages() {
    std::vector<uint8_t> bytes;
    const auto add = [&](std::vector<Packet>& packets) {
      for (const Packet& packet : std::exchange(packets, {})) {
        const auto body = packet.Bytes();
        bytes.insert(bytes.end(), body.begin(), body.end());
      }
    };
    for (auto& [player, packets] : _relay->toPlayers) add(packets);
    add(_relay->toAll);
    return bytes;
  }

  std::string Describe() const {
    std::string text;
    const auto add = [&](auto& context) {
      for (const auto& entity : context.GetEntities()) {
        ecs::EntityBlueprint saved;
        saved.Save(entity);
        text += "\n" + std::to_string(entity.CreationIndex());
        for (const uint64_t word : entity.Components()) text += " " + std::to_string(word);
        for (const auto& [name, fields] : saved.savedComponents)
          if (name != "MatchStartTimestamp") text += " " + name + fields;  // from the real clock
      }
    };
    Contexts& contexts = _match.Contexts();
    add(contexts.game);
    add(contexts.gameState);
    add(contexts.input);
    add(contexts.timeout);
    MatchRandom random = contexts.random;
    return text + "\n" + std::to_string(random.Value()) + " " + std::to_string(contexts.time.Now);
  }

 private:
  ServerMatch::Settings Provide(ServerMatch::Settings& settings) const {
    settings.Services.Provide<IGameplayMatchServer>(_server);
    settings.Services.Provide<IMatchRelay>(_relay);
    return std::move(settings);
  }

  const std::shared_ptr<testing::MatchEndListener> _server = std::make_shared<testing::MatchEndListener>();
  const std::shared_ptr<testing::MatchRelay> _relay = std::make_shared<testing::MatchRelay>();
  ServerMatch _match;
};

// In quiet steps, the server runs only a few systems. Compared with full steps, each message must be sent in
// the same step, and all entities must end up the same.
TEST(ServerMatchTest, QuietStepsLeaveNothingOut) {
  for (int32_t seed = 1; seed <= 6; ++seed) {
    SCOPED_TRACE(seed);
    const auto settings = [&] {
      ServerMatch::Settings match = testing::BotMatch(seed);
      if (seed % 2 == 0) {
        match.RemoteConfig = GameplayRemoteConfig::Online();
        match.Bots.pop_back();  // a person who never does anything
      }
      if (seed > 3) {
        testing::EquipWithEverySkill(match.Match.P1);
        match.Match.FootballGameplay.emplace();
        match.Match.Giant = {
            .InitialScale = 2, .Targets = {{{0, 8}, 6}}, .InitialStats = {{"Agility", 1.5f}}};
      }
      return match;
    };
    PlayedMatch quiet(settings()), whole(settings());
    for (int32_t step = 0; step < 4000 && !whole.HasEnded(); ++step) {
      for (const PlayedMatch* match : {&quiet, &whole}) {
        if (step == 300) match->Relay().OnSpectatorJoin(3);
        if (step % 300 == 299) match->Relay().OnResync(1);
      }
      quiet.Step();
      whole.StepWhole();
      ASSERT_EQ(quiet.Messages(), whole.Messages()) << step;
      if (step % 7 != 0) continue;
      ASSERT_EQ(quiet.Describe(), whole.Describe()) << step;
    }
    EXPECT_EQ(quiet.HasEnded(), whole.HasEnded());
    EXPECT_EQ(quiet.Describe(), whole.Describe());
  }
}

}  // namespace
}  // namespace match
