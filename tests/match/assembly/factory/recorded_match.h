/*
 * Runs a server match step by step, without a network, to record a bot match or to play a replay
 * back. RecordBotMatch lets two bots play and extracts the Replay; Rerun builds a server from a
 * replay, which Watch or ExpectSameCourse then steps. MatchEndListener receives what the match
 * reports and raises `ended`, the flag on which RunToItsEnd stops.
 */
#pragma once

#include <gtest/gtest.h>

#include "match/assembly/factory/replay_match.h"
#include "match/model/contexts.h"
#include "match/netcode/match_relay.h"
#include "match/netcode/messages/packet.h"
#include "match/netcode/messages/replay_match_ended_message.h"
#include "match/netcode/replay/replay_capture.h"
#include "match/netcode/replay/replay_serializer.h"
#include "match/netcode/replay/replay_snapshot_codec.h"
#include "match/rules/i_gameplay_match_server.h"
#include "match/rules/replay_divergence_stats.h"
#include "match/simulation/config/content_reader.h"
#include "match/simulation/config/gameplay_content.h"
#include "metagame/model/metagame_config_collection.h"

namespace match::testing {

// Loaded on the first call and shared from then on. The path is relative, so tests must run from
// the directory that holds `content`.
inline const ServerMatchContent& MatchContent() {
  static const auto content = ServerMatchContent::Load("content");
  return content;
}

inline const metagame::ItemConfigCollection& Items() {
  // Static, because the returned reference points into this collection.
  static const auto configs = metagame::MetagameConfigCollection::Offline();
  return *configs.ItemsConfig;
}

struct MatchEndListener final : core::Object, IGameplayMatchServer {
  void SendStartGame() override {}
  void UploadReplay(const ReplayOutcome& recorded) override { outcome = recorded; }
  void SendMatchEnd(MatchEnd) override { ended = true; }
  // The one place where scores and forfeits are filled; after the other endings both maps stay
  // empty.
  void SendReplayMatchEnd(const ReplayMatchEndedMessage& message) override {
    scores = message.scores;
    forfeited = message.forfeited;
    ended = true;
  }
  void SendMatchCancel() override { ended = cancelled = true; }

  ReplayOutcome outcome;
  core::OrderedMap<Team, int32_t> scores;
  core::OrderedMap<Team, bool> forfeited;
  bool ended = false, cancelled = false;
};

inline void RunToItsEnd(const ServerMatch& match, const MatchEndListener& server) {
  // The limit turns a match that never ends into a failed assertion instead of a hang. The
  // assertion leaves just this function, so the caller goes on.
  for (int step = 0; !server.ended && step < 50'000; ++step) match.Loop().Step();
  ASSERT_TRUE(server.ended);
}

// Returns the settings of a short match between two bots.
inline ServerMatch::Settings BotMatch(int32_t seed) {
  const ContentReader levels =
      ContentReader(json::ParseFile("content/metagame/bots.json"), "bots.json").At("botsPerSkill");
  ServerMatch::Settings settings;
  settings.Match.Seed = seed;
  settings.Match.PointsToWinGame = 3;
  for (PlayerGameplayProfile* player : {&settings.Match.P1, &settings.Match.P2}) {
    const bool first = player == &settings.Match.P1;
    player->Id = first ? 1 : 2;
    player->Team = first ? Team::A : Team::B;
    player->PlayerId = PlayerGameplayProfile::BotId;
    player->AttributesWrapper = MatchContent().Gameplay->Presets.Get("average");
    settings.Bots.emplace_back(player->Id, levels.At("medium")).StrokeConfig->PlayAgainstBot();
  }
  return settings;
}

// `playBeginning` may run a part of the match and change its course.
inline Replay RecordBotMatch(int32_t seed,
                             const std::function<void(const ServerMatch&)>& playBeginning = nullptr) {
  ServerMatch::Settings settings = BotMatch(seed);
  settings.Match.ForfeitAllowed = true;
  const auto server = std::make_shared<MatchEndListener>();
  settings.Services.Provide<IGameplayMatchServer>(server);
  settings.Services.Provide(std::make_shared<ReplayCapture>(ReplayCapture{true, true}));
  // Copied before the next line moves the settings away; ExtractReplay needs it at the end.
  const GameplayRemoteConfig config = settings.RemoteConfig;
  ServerMatch match(MatchContent(), std::move(settings));
  if (playBeginning) playBeginning(match);
  RunToItsEnd(match, *server);
  return ExtractReplay(match.Contexts(), match.Match(), config, server->outcome);
}

// Stands in for the server's connections to its players.
struct MatchRelay final : core::Object, IMatchRelay {
  void Send(const Packet& packet, std::span<const int16_t> gameIds) override {
    for (const int16_t id : gameIds) toPlayers[id].push_back(packet);
  }
  void SendToAll(const Packet& packet) override { toAll.push_back(packet); }
  std::map<int32_t, std::vector<Packet>> toPlayers;
  std::vector<Packet> toAll;
};

struct Watched {
  core::OrderedMap<Team, int32_t> Scores;
  ReplayDivergenceStats Stats;
};
// A server that plays back a replay.
struct Rerun {
  explicit Rerun(std::shared_ptr<Replay> replay) : Match(MatchContent(), Settings(std::move(replay))) {}

  const std::shared_ptr<MatchEndListener> Server = std::make_shared<MatchEndListener>();
  const std::shared_ptr<MatchRelay> Relay = std::make_shared<MatchRelay>();
  const std::shared_ptr<ReplayDivergenceStats> Stats = std::make_shared<ReplayDivergenceStats>();
  // Declared last, because members are initialized in this order and Settings() hands the three
  // pointers above to the match. Placed earlier, it would copy pointers that don't exist yet.
  ServerMatch Match;

 private:
  ServerMatch::Settings Settings(std::shared_ptr<Replay> replay) const {
    ServerMatch::Settings settings =
        ReplayMatchSettings(MatchContent(), Items(), std::move(replay), Stats, TerrainType::Hard);
    settings.Services.Provide<IGameplayMatchServer>(Server);
    settings.Services.Provide<IMatchRelay>(Relay);
    return settings;
  }
};
inline Watched Watch(std::shared_ptr<Replay> replay) {
  const Rerun rerun(std::move(replay));
  RunToItsEnd(rerun.Match, *rerun.Server);
  rerun.Match.Loop().Step();
  return {rerun.Server->scores, *rerun.Stats};
}

// Runs the match again from its inputs alone. Each rally must start in the same step and state as in the
// recording.
inline void ExpectSameCourse(const Replay& recorded) {
  const auto unaided = std::make_shared<Replay>(recorded);
  // With its snapshots, the run could be pulled back onto the recorded course, which would hide a
  // difference.
  unaided->Snapshots.clear();
  const Rerun rerun(unaided);
  int32_t tick = 0;
  for (const Replay::Snapshot& snapshot : recorded.Snapshots) {
    // `tick` counts the steps done over the whole replay: for snapshots at 100 and 250, it steps
    // 100 times, compares, steps 150 times more and compares again. Snapshots must be in order of
    // their ticks.
    for (; tick < snapshot.tick; ++tick) rerun.Match.Loop().Step();
    // Stops at the first difference, since the rallies after it would build on a wrong state.
    ASSERT_EQ(ReplaySnapshotCodec::Capture(rerun.Match.Contexts()), snapshot.data)
        << "rally " << snapshot.rally;
  }
}

}  // namespace match::testing
