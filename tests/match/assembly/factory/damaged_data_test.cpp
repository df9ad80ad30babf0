/*
 * Runs damaged server packets, player inputs and replay snapshots through the code that decodes
 * them and, for states and snapshots, checks that no entities are left over. Traffic makes the
 * material: it records a match of bots, keeps its snapshots, then replays it on a ServerMatch for
 * 400 steps and collects what the relay was given for player 1. DamagedData offers that match's
 * contexts to the tests, which pass ReadDamaged a function for one kind of data.
 */
#include "match/assembly/factory/damaged_data.h"

#include "engine/core/log.h"
#include "match/assembly/factory/recorded_match.h"
#include "match/model/components/game_state_remote_state_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/history_context.h"
#include "match/model/remote_state_context.h"
#include "match/netcode/input_message.h"
#include "match/netcode/messages/byte_reader.h"
#include "match/netcode/replay/replay_snapshot_codec.h"
#include "match/netcode/server/received_input_check.h"
#include "match/serializer/entity_network_serializer.h"
#include "match/simulation/trajectory/world_constants.h"

namespace match {
namespace {

using testing::Bytes;
using testing::ReadDamaged;

// A rally of two bots, with everything that the server sends to a player.
struct Traffic {
  Traffic() {
    const Replay recorded = testing::RecordBotMatch(1);
    for (const Replay::Snapshot& snapshot : recorded.Snapshots) Snapshots.push_back(snapshot.data);
    ServerMatch::Settings settings =
        ReplayMatchSettings(testing::MatchContent(), testing::Items(), std::make_shared<Replay>(recorded),
                            std::make_shared<ReplayDivergenceStats>(), TerrainType::Hard);
    settings.Services.Provide<IGameplayMatchServer>(Server);
    settings.Services.Provide<IMatchRelay>(Relay);
    Match = std::make_unique<ServerMatch>(testing::MatchContent(), std::move(settings));
    for (int step = 0; step < 400; ++step) Match->Loop().Step();
    for (const Packet& packet : Relay->toPlayers[1])
      Packets.emplace_back(packet.Bytes().begin(), packet.Bytes().end());
  }
  const std::shared_ptr<testing::MatchRelay> Relay = std::make_shared<testing::MatchRelay>();
  const std::shared_ptr<testing::MatchEndListener> Server = std::make_shared<testing::MatchEndListener>();
  std::unique_ptr<ServerMatch> Match;
  std::vector<Bytes> Packets, Snapshots;
};

struct DamagedData : ::testing::Test {
  // Has to stay ahead of `contexts`, whose initialiser reaches into traffic.Match.
  Traffic traffic;
  RudaraContexts& contexts = traffic.Match->Contexts();
  const WorldConstants world{-9.8f, {0, -30, 0}};
  const logging::Capture log;
};

TEST_F(DamagedData, StatesFromTheServer) {
  ASSERT_GT(traffic.Packets.size(), 20u);
  // A copy of the real ball, for LogDiscrepancies to compare the damaged states with.
  HistoryEntity& predicted = contexts.history.CreateEntity();
  EntityNetworkSerializer::Overwrite(predicted, *contexts.game.GetGroup(GameMatcher::Ball).begin());
  const size_t before = contexts.remoteState.GetEntities().Count();
  int whole = 0;
  ReadDamaged(traffic.Packets, 20'000, [&](std::span<const uint8_t> bytes) {
    const Packet packet(bytes);
    ByteReader reader(packet.Body());
    // Game states are read as a message of their own instead of an entity, so they aren't counted
    // in `whole`.
    if (packet.Code() == GameplayMsg::StateChangeGameState) {
      reader.ReadMessage<GameStateRemoteStateComponent>();
      return;
    }
    if (packet.Code() == GameplayMsg::StateChangePlayer) reader.ReadBoolean();
    // If Deserialize throws, the Destroy below isn't reached. The count checked at the end then
    // holds only if the failed read removes the entity itself.
    RemoteStateEntity& state = contexts.remoteState.CreateEntity();
    EntityNetworkSerializer::Deserialize(state, reader, world);
    EntityNetworkSerializer::LogDiscrepancies(predicted, state);
    GameEntity& shown = contexts.game.CreateEntity();
    EntityNetworkSerializer::Overwrite(shown, state);
    shown.Destroy();
    state.Destroy();
    ++whole;
  });
  EXPECT_EQ(contexts.remoteState.GetEntities().Count(), before);
  // Guards against damage so heavy that almost nothing gets past the reader: of at least 20,000
  // rounds, more than 1000 must go through comparison and copying too.
  EXPECT_GT(whole, 1000);
}

TEST_F(DamagedData, InputsFromAPlayer) {
  std::vector<Bytes> examples;
  for (int32_t type = 0; type <= 8; ++type) {
    Bytes bytes(200);  // long enough for any kind of input; zeros mean empty texts
    bytes[0] = 2;
    bytes[4] = static_cast<uint8_t>(type);
    examples.push_back(bytes);
  }
  ReadDamaged(examples, 20'000, [&](std::span<const uint8_t> bytes) {
    // FindFault's verdict is of no interest here: it only has to cope with the values that
    // decoding lets through.
    for (const InputPayload& input : ByteReader(bytes).ReadMessage<InputMessage>().Inputs)
      FindFault(input, contexts, 100);
  });
}

TEST_F(DamagedData, SnapshotsOfReplays) {
  ASSERT_FALSE(traffic.Snapshots.empty());
  const size_t before = contexts.remoteState.GetEntities().Count();
  ReadDamaged(traffic.Snapshots, 5'000,
              [&](std::span<const uint8_t> bytes) { ReplaySnapshotCodec::Apply(bytes, contexts, world); });
  EXPECT_EQ(contexts.remoteState.GetEntities().Count(), before);
}

}  // namespace
}  // namespace match
