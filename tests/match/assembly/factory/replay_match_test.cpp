#include "match/assembly/factory/replay_match.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "match/model/contexts.h"
#include "match/netcode/messages/replay_match_ended_message.h"
#include "match/netcode/replay/replay_capture.h"
#include "match/netcode/replay/replay_serializer.h"
#include "match/rules/gameplay_match_server.h"
#include "match/rules/replay_divergence_stats.h"
#include "match/simulation/config/content_reader.h"
#include "match/simulation/config/gameplay_content.h"

namespace match {
namespace {

const ServerMatchContent& Content() {
  static const auto content = ServerMatchContent::Load("content");
  return content;
}

struct Server final : core::Object, IGameplayMatchServer {
  void SendStartGame() override {}
  void UploadReplay(const ReplayOutcome& recorded) override { outcome = recorded; }
  void SendMatchEnd(MatchEnd) override { ended = true; }
  void SendReplayMatchEnd(const ReplayMatchEndedMessage& message) override {
    scores = message.scores;
    ended = true;
  }
  void SendMatchCancel() override { ended = true; }

  ReplayOutcome outcome;
  core::OrderedMap<Team, int32_t> scores;
  bool ended = false;
};

void Run(ServerMatch& match, const Server& server) {
  for (int step = 0; !server.ended && step < 50'000; ++step) match.Loop().Step();
  ASSERT_TRUE(server.ended);
}

// Two bots' match, as a file.
std::vector<uint8_t> Record(int32_t seed) {
  const ContentReader levels =
      ContentReader(json::ParseFile("content/gameplay/bots.json"), "bots.json").At("levels");
  ServerMatch::Settings settings;
  settings.Match.Seed = seed;
  settings.Match.PointsToWinGame = 3;
  for (PlayerGameplayProfile* player : {&settings.Match.P1, &settings.Match.P2}) {
    const bool first = player == &settings.Match.P1;
    player->Id = first ? 1 : 2;
    player->Team = first ? Team::A : Team::B;
    player->PlayerId = PlayerGameplayProfile::BotId;
    player->AttributesWrapper = Content().Gameplay->Presets.Get("average");
    settings.Bots.emplace_back(player->Id, levels.At("medium"))
        .StrokeConfig->SetDecisionWeight(BotStrokeDecisionType::ReturnBall, 0.1);
  }
  const auto server = std::make_shared<Server>();
  settings.Services.Provide<IGameplayMatchServer>(server);
  settings.Services.Provide(std::make_shared<ReplayCapture>(ReplayCapture{true, true}));
  const GameplayRemoteConfig config = settings.RemoteConfig;
  ServerMatch match(Content(), std::move(settings));
  Run(match, *server);
  return ReplaySerializer::Serialize(ExtractReplay(match.Contexts(), match.Match(), config, server->outcome));
}

struct Watched {
  core::OrderedMap<Team, int32_t> Scores;
  ReplayDivergenceStats Stats;
};
Watched Watch(std::shared_ptr<Replay> replay) {
  const auto server = std::make_shared<Server>();
  const auto stats = std::make_shared<ReplayDivergenceStats>();
  ServerMatch::Settings settings =
      ReplayMatchSettings(Content(), std::move(replay), stats, TerrainType::Hard);
  settings.Services.Provide<IGameplayMatchServer>(server);
  ServerMatch match(Content(), std::move(settings));
  Run(match, *server);
  match.Loop().Step();
  return {server->scores, *stats};
}

TEST(ReplayMatch, RunsAsItWasRecorded) {
  for (const int32_t seed : {1, 2, 3}) {
    const Replay replay = *ReplaySerializer::Parse(Record(seed), std::nullopt);
    ASSERT_GE(replay.Snapshots.size(), 3u);
    ASSERT_FALSE(replay.InputStates.empty());
    Replay unaided = replay;
    unaided.Snapshots.clear();
    for (const Replay* version : {&replay, static_cast<const Replay*>(&unaided)}) {
      const Watched watched = Watch(std::make_shared<Replay>(*version));
      EXPECT_EQ(watched.Scores.at(Team::A), replay.RecordedOutcome.scoreTeamA);
      EXPECT_EQ(watched.Scores.at(Team::B), replay.RecordedOutcome.scoreTeamB);
      EXPECT_EQ(watched.Stats.WrongRallies, 0) << seed;
      EXPECT_TRUE(watched.Stats.Finished);
    }
  }
}

TEST(ReplayMatch, IsPulledBackOntoItsCourse) {
  const auto replay = std::make_shared<Replay>(*ReplaySerializer::Parse(Record(1), std::nullopt));
  const size_t dropped = std::erase_if(replay->Inputs, [](const Replay::Input& input) {
    return std::holds_alternative<StrokeInputComponent>(input.message) && input.tick % 2 == 0;
  });
  ASSERT_GT(dropped, 0u);
  const ReplayOutcome outcome = replay->RecordedOutcome;
  const Watched watched = Watch(replay);
  EXPECT_GT(watched.Stats.WrongRallies, 0);
  EXPECT_EQ(watched.Scores.at(Team::A), outcome.scoreTeamA);
  EXPECT_EQ(watched.Scores.at(Team::B), outcome.scoreTeamB);
}

// Whatever a file holds, it is an error or a match that can be run.
TEST(ReplayMatch, SurvivesDamagedFiles) {
  const logging::Capture log;
  const std::vector<uint8_t> file = Record(1);
  core::SeededRandom random(5);
  const auto server = std::make_shared<Server>();
  int played = 0;
  for (int round = 0; round < 100; ++round) {
    std::vector<uint8_t> damaged = file;
    for (int i = 0; i < 8; ++i)
      damaged[static_cast<size_t>(random.Next()) % file.size()] = static_cast<uint8_t>(random.Next());
    try {
      const auto replay = ReplaySerializer::Parse(damaged, std::nullopt);
      if (!replay) continue;
      ServerMatch::Settings settings =
          ReplayMatchSettings(Content(), std::make_shared<Replay>(*replay),
                              std::make_shared<ReplayDivergenceStats>(), TerrainType::Hard);
      settings.Services.Provide<IGameplayMatchServer>(server);
      ServerMatch match(Content(), std::move(settings));
      for (int step = 0; step < 400; ++step) match.Loop().Step();
      ++played;
    } catch (const std::exception&) {
    }
  }
  EXPECT_GT(played, 50);
}

}  // namespace
}  // namespace match
