#include "match/assembly/local/local_match.h"

#include <gtest/gtest.h>

#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "match/assembly/local/local_match_client.h"
#include "match/assembly/local/local_match_factory.h"
#include "match/model/components/player_component.h"
#include "match/model/components/score_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/rules/input/input_world.h"

namespace match {
namespace {

const LocalMatchContent& Content() {
  static const auto content = LocalMatchContent::Load("content");
  return content;
}

// Serves, and answers every ball with a swipe to the side where the opponent isn't.
class ScriptedPlayer : public ISwipeSource {
 public:
  std::vector<RawInput> Consume() override {
    if (contexts && isPlaying && _step == 0 && Wants()) _step = 1;
    if (_step == 0) return {};
    const core::Vector2 from{270, 300}, to{270 + 60 * side, 560};
    switch (_step++) {
      case 1:
        _finger.Begin(from);
        _finger.Move(core::Lerp(from, to, 0.5f), 0.05f);
        break;
      case 2: _finger.End(to, 0.05f); break;
      case 3: _step = 0;
    }
    return _finger.Consume();
  }

  Contexts* contexts = nullptr;
  bool isPlaying = true;
  float side = 0;

 private:
  bool Wants() {
    const GameEntity& player = contexts->game.GetEntitiesWithPlayer(1).Single();
    return player.hasServer() || player.hasStrokeContact();
  }

  testing::ScriptedFinger _finger;
  int _step = 0;
};

struct LocalMatchTest : public ::testing::Test {
  void SetUp() override { core::Frame::Reset(); }
  void TearDown() override {
    client.reset();
    match.reset();
    core::Frame::Reset();
  }

  void Begin(LocalMatchOptions options = {}) {
    options.Seed = 4;
    options.Player.PlayerId = "ann";
    options.Opponent = CreateLocalOpponent(Content(), "tutorial");
    match = CreateLocalMatch(Content(), std::move(options));
    match->Client()->OnMatchEnded([this](const MatchEndedMessage& message) { ended = message; });
    match->Connect([this](const MatchData& data) {
      core::Services services;
      services.Provide<ISwipeSource>(player);
      services.Provide<ICourtView>(std::make_shared<testing::FakeCourtView>());
      client = core::Make<LocalMatchClient>(Content(), *match, data, std::move(services));
      player->contexts = &client->Contexts();
    });
  }

  std::shared_ptr<LocalMatch> match;
  std::shared_ptr<LocalMatchClient> client;
  std::shared_ptr<ScriptedPlayer> player = std::make_shared<ScriptedPlayer>();
  std::optional<MatchEndedMessage> ended;
};

TEST_F(LocalMatchTest, IsPreparedInTheFourthPassAndThePlayerServesFirst) {
  Begin();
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

TEST_F(LocalMatchTest, WhoeverDoesNothingLoses) {
  player->isPlaying = false;
  Begin();
  for (int frame = 0; frame < 60 * 600 && !ended; ++frame) core::Frame::Step();
  ASSERT_TRUE(ended);
  EXPECT_EQ(ended->Result.at("ann").Score, 0);
  EXPECT_EQ(ended->Result.at(std::string(PlayerGameplayProfile::BotId)).Score, 5);
}

}  // namespace
}  // namespace match
