/*
 * Packs the state of a running match into bytes and puts it back. Capture writes the players, the
 * balls, the game state and the rally lengths; Apply must read them in the same order. Apply first
 * reads the whole snapshot into temporary entities and local variables, checking the clocks on the
 * way, and only then overwrites the match, so data that can't be read throws before the match is
 * touched.
 */
#include "match/netcode/replay/replay_snapshot_codec.h"

#include "match/model/components/ball_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/game_state_remote_state_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/rally_counter_component.h"
#include "match/model/components/score_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/remote_state_context.h"
#include "match/netcode/apply_serve_state.h"
#include "match/netcode/messages/byte_reader.h"
#include "match/netcode/messages/byte_writer.h"
#include "match/serializer/entity_network_serializer.h"
#include "match/simulation/server/remote_state_util.h"

namespace match {

namespace {

constexpr size_t kMaxSize = 0xFFFF;  // replay files store a snapshot's size in 16 bits
constexpr int64_t kMaxTicksApart = 10'000;

// The recorded state of one player or ball, kept in a temporary entity until it is applied.
class ReadEntity {
 public:
  // The id precedes the entity's fields in the data. It is read first because _id is declared
  // before _state, so the order of these members matters.
  ReadEntity(INetworkReader& reader, RemoteStateContext& context, const WorldConstants& world)
      : _id(reader.ReadInt16()), _state(&context.CreateEntity()) {
    EntityNetworkSerializer::Deserialize(*_state, reader, world);
  }
  // Takes the entity over and leaves the other without one. When the vector of ReadEntity grows,
  // the old elements are destroyed, and without this they would destroy entities still in use.
  ReadEntity(ReadEntity&& other) noexcept : _id(other._id), _state(std::exchange(other._state, nullptr)) {}
  ~ReadEntity() {
    if (_state) _state->Destroy();
  }

  int32_t Id() const { return _id; }
  const RemoteStateEntity& State() const { return *_state; }
  // Overwrites every entity of the group. For an id that the match doesn't have the group is
  // empty, and the recorded state goes unused.
  void Overwrite(const ecs::Group<GameEntity>& entities) const {
    for (GameEntity& entity : entities) EntityNetworkSerializer::Overwrite(entity, *_state);
  }

 private:
  const int32_t _id;
  RemoteStateEntity* _state;
};

std::vector<ReadEntity> ReadEntities(INetworkReader& reader, Contexts& contexts,
                                     const WorldConstants& world) {
  std::vector<ReadEntity> entities;
  // A count of zero or less reads no entities.
  for (int16_t left = reader.ReadInt16(); left > 0; --left) {
    const RemoteStateEntity& state = entities.emplace_back(reader, contexts.remoteState, world).State();
    // CheckTick needs the clock, so an entity without one is refused rather than applied
    // unchecked.
    if (!state.hasClock()) throw PacketError("a replay's snapshot without a clock");
    ReplaySnapshotCodec::CheckTick(state.clock().Tick, contexts);
  }
  return entities;
}

// Asks for all the components that Capture and Apply access, so neither has to check for them one
// by one.
ecs::Group<GameStateEntity> GameStates(Contexts& contexts) {
  using S = GameStateMatcher;
  return contexts.gameState.GetGroup(S::AllOf(S::GameState, S::Score, S::RallyCounter, S::Clock));
}

}  // namespace

// Returns nullopt if there is no complete game state yet, or if the result is too large for a
// replay file.
std::optional<std::vector<uint8_t>> ReplaySnapshotCodec::Capture(Contexts& contexts) {
  const auto gameStates = GameStates(contexts);
  if (gameStates.IsEmpty()) return std::nullopt;

  ByteWriter writer;
  const auto players = contexts.game.GetGroup(GameMatcher::Player);
  writer.Write(static_cast<int16_t>(players.Count()));
  for (const GameEntity& player : players) {
    writer.Write(static_cast<int16_t>(player.player().Id));
    EntityNetworkSerializer::Serialize(player, writer);
  }
  const auto balls = contexts.game.GetGroup(GameMatcher::Ball);
  writer.Write(static_cast<int16_t>(balls.Count()));
  for (const GameEntity& ball : balls) {
    writer.Write(static_cast<int16_t>(ball.ball().Id));
    EntityNetworkSerializer::Serialize(ball, writer);
  }

  const GameStateEntity& gameState = *gameStates.begin();
  writer.Write(RemoteStateUtil::CreateGameStateRemoteState(gameState));
  // The rally lengths follow the game state as a list of their own, with a 16-bit count; Apply
  // restores them from there.
  const std::deque<int32_t>& rallyLengths = gameState.score().RallyLengths;
  writer.Write(static_cast<int16_t>(rallyLengths.size()));
  for (const int32_t length : rallyLengths) writer.Write(length);

  // Exactly 65,535 bytes still fit; one more and the snapshot is given up.
  if (writer.Bytes().size() > kMaxSize) return std::nullopt;
  return writer.ToArray();
}

void ReplaySnapshotCodec::CheckTick(int32_t tick, Contexts& contexts) {
  const int32_t now = contexts.game.globalClockEntity()->clock().Tick;
  // The difference is taken in 64 bits, since a tick read from a file may be near the limits of
  // 32. With the clock at 12,000, ticks from 2,000 to 22,000 pass.
  if (std::abs(int64_t{tick} - now) > kMaxTicksApart)
    throw PacketError("a replay's clocks jump to tick " + std::to_string(tick));
}

// Returns whether the score had differed from the recorded one, which the caller counts as a rally
// that went wrong.
bool ReplaySnapshotCodec::Apply(std::span<const uint8_t> data, Contexts& contexts,
                                const WorldConstants& world) {
  ByteReader reader(data);
  const std::vector<ReadEntity> players = ReadEntities(reader, contexts, world);
  const std::vector<ReadEntity> balls = ReadEntities(reader, contexts, world);
  const auto recorded = reader.ReadMessage<GameStateRemoteStateComponent>();
  std::deque<int32_t> rallyLengths;
  for (int16_t left = reader.ReadInt16(); left > 0; --left) rallyLengths.push_back(reader.ReadInt32());

  for (const ReadEntity& player : players) player.Overwrite(contexts.game.GetEntitiesWithPlayer(player.Id()));
  for (const ReadEntity& ball : balls) ball.Overwrite(contexts.game.GetEntitiesWithBall(ball.Id()));

  bool scoreChanged = false;
  for (GameStateEntity& gameState : GameStates(contexts)) {
    ScoreComponent& score = gameState.score();
    // Must come before the assignments below, after which the scores are equal.
    scoreChanged |= score.ScoreTeamA != recorded.ScoreTeamA || score.ScoreTeamB != recorded.ScoreTeamB;
    score.ScoreTeamA = recorded.ScoreTeamA;
    score.ScoreTeamB = recorded.ScoreTeamB;
    score.RallyLengths = rallyLengths;
    gameState.rallyCounter() = {recorded.Rally, recorded.OfficialRally};
    // Sets the game state's own clock only. The global clock is corrected by the caller, once this
    // has succeeded.
    gameState.clock().Tick = recorded.SimulationTick;
    ApplyServeState(gameState, recorded);
  }
  return scoreChanged;
}

}  // namespace match
