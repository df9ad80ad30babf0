/*
 * Takes players' inputs from the relay, stores them as waiting entities and releases them step by
 * step. CreateInputs checks a message, records what passed for the replay and hands the inputs to
 * Receive, which drops repeated ones and those of another rally. Later, Execute calls Release for
 * each player, which frees the inputs with the lowest tick still ahead of the player and passes
 * late ones to Discard. The clock and owner that Receive puts on an entity are what Release works
 * with, so an entity without them would never get its turn.
 */
#include "engine/core/event.h"
#include "foundation/metrics/metrics_reporters.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/rally_counter_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/replay_context.h"
#include "match/netcode/input_message.h"
#include "match/netcode/match_relay.h"
#include "match/netcode/server/add_relay_system.h"
#include "match/netcode/server/latest_tick.h"
#include "match/netcode/server/pre_inputs.h"
#include "match/netcode/server/received_input_check.h"
#include "match/netcode/server/server_input_config.h"
#include "match/simulation/systems/add_system.h"
#include "platform/modules/enrichers.h"

namespace match {

namespace {

// Keeps players' inputs until it is their turn: each step releases one tick's inputs per player, however far
// ahead that tick is. Inputs that come too late are answered with the player's state.
class ServerInputHandlerSystem : public ecs::IExecuteSystem {
 public:
  ServerInputHandlerSystem(Contexts& contexts, const std::shared_ptr<IMatchRelay>& relay,
                           const ServerInputConfig& config);
  void Execute() override;

  // Called between two steps. No message can make it fail.
  void CreateInputs(const InputMessage& message);
  void CreatePlayerStateResync(int16_t playerId);

 private:
  struct Kind;
  static const Kind kKinds[];

  // The rally is empty for messages that carry none, and is then neither compared nor stored.
  template <class Input>
  void Receive(const Kind& kind, const Input& input, std::optional<int32_t> rally);
  void Release(const GameEntity& player);
  void Discard(InputEntity& late, const GameEntity& player);
  void Warn(std::string_view text, logging::Values values) const;

  Contexts& _contexts;
  const LatestTick _latestTick;
  const ecs::Group<GameEntity> _players;
  const ecs::Group<GameStateEntity> _runningGame;
  const platform::FieldEnricher _matchId;
  // Declared last, so that the members which the handlers use are initialised before the handlers
  // are added.
  const core::Connection _onInputs, _onResync;
};

// The values are passed without names, so the placeholders must keep the order in which Receive
// lists them: player, global tick, input tick, input rally, server rally.
std::string WrongRally(const std::string& kind) {
  return "Ignore wrong rally pre " + kind +
         " input for player {playerId} at global tick {globalTick}, sim tick {simulationTick} and rally "
         "{inputRally}. Server rally {serverRally}";
}
std::string Duplicated(const std::string& kind) {
  return "Ignore duplicated pre " + kind +
         " input for player {playerId} at global tick {globalTick}, sim tick {simulationTick}";
}

// Returns the entity's number and the names of its components.
std::string Describe(const InputEntity& entity, const InputContext& context) {
  // An opening bracket at the end of the text means that no name has been added yet, so no comma
  // is needed. For entity 7 with components A and B the result is Entity_7(A, B).
  std::string text = "Entity_" + std::to_string(entity.CreationIndex()) + "(";
  const auto names = context.Kind().componentNames;
  for (uint32_t component = 0; component < names.size(); ++component)
    if (entity.Has(component)) text.append(text.back() == '(' ? "" : ", ").append(names[component]);
  return text + ")";
}

struct ServerInputHandlerSystem::Kind {
  std::string WrongRally, Duplicated;  // texts for the log; Duplicated is empty if several may wait
};

// By InputMessageType.
const ServerInputHandlerSystem::Kind ServerInputHandlerSystem::kKinds[] = {
    {WrongRally("energy drink"), Duplicated("energy drink")},
    {"", ""},
    {"", ""},
    {WrongRally("stroke"), Duplicated("stroke")},
    {WrongRally("move"), ""},
    {WrongRally("throw"), ""},
    {WrongRally("receive ball"), ""},
    {WrongRally("time to opponent strike"), ""},
    {WrongRally("no stroke"), Duplicated("no stroke")},
};

ServerInputHandlerSystem::ServerInputHandlerSystem(Contexts& contexts,
                                                   const std::shared_ptr<IMatchRelay>& relay,
                                                   const ServerInputConfig& config)
    : _contexts(contexts),
      _latestTick(contexts, config),
      _players(contexts.game.GetGroup(GameMatcher::Player)),
      _runningGame(contexts.gameState.GetGroup(
          GameStateMatcher::AllOf(GameStateMatcher::GameState, GameStateMatcher::RallyCounter)
              .NoneOf(GameStateMatcher::EndGame))),
      _matchId(std::map<std::string, std::string>{{"matchId", config.MatchId}}),
      _onInputs(relay->OnInputs.Add([this](InputMessage& message) { CreateInputs(message); })),
      _onResync(relay->OnResync.Add([this](int16_t playerId) { CreatePlayerStateResync(playerId); })) {}

// Adds the match id to the entry through the enricher, so the texts themselves need not contain
// it.
void ServerInputHandlerSystem::Warn(std::string_view text, logging::Values values) const {
  if (logging::IsEnabled(logging::Level::Warning))
    logging::Write(logging::Level::Warning, text, {values.begin(), values.size()}, nullptr, &_matchId);
}

void ServerInputHandlerSystem::CreateInputs(const InputMessage& message) {
  // Only the number of rows is checked. Their order must follow InputMessageType by hand, because
  // the type is used as the index below.
  static_assert(std::size(kKinds) == kInputKinds);
  const int32_t globalTick = _contexts.game.globalClockEntity()->clock().Tick;
  // The limit never lies behind the server's own tick, even when the estimate from elapsed time
  // does.
  const int64_t latestTick = std::max<int64_t>(_latestTick.Get(), globalTick);
  const auto recorded = std::make_shared<InputMessage>();
  recorded->Inputs.reserve(message.Inputs.size());
  for (const InputPayload& payload : message.Inputs) {
    const InputMessageType type = TypeOf(payload);
    // A fault costs only this one input; the rest of the message is still handled. Checking inside
    // the loop lets the limit on pending inputs see those stored a moment ago.
    if (const char* fault = FindFault(payload, _contexts, latestTick)) {
      static const foundation::MetricsReporters::Tags refused = {{"input", "refused"}};
      foundation::MetricsReporters::ReportCount("input_rejected.increment", refused, 1);
      Warn("Refuse input of type {inputType} at global tick {globalTick}: it is {fault}",
           {type, globalTick, fault});
      continue;
    }
    // Recorded before the checks that follow, so the replay also holds inputs that are then
    // ignored because no game is running, the rally is wrong or they are duplicates.
    recorded->Inputs.push_back(payload);
    // Emojis are accepted even when no game is running.
    if (_runningGame.IsEmpty() && type != InputMessageType::EmojiInput) continue;
    std::visit(
        [&]<class Message>(const Message& received) {
          const Kind& kind = kKinds[static_cast<size_t>(type)];
          if constexpr (requires { received.Rally; })
            Receive(kind, received.Input, received.Rally);
          else if constexpr (!std::same_as<Message, std::monostate>)
            Receive(kind, received, std::nullopt);
        },
        payload);
  }
  if (!recorded->Inputs.empty()) _contexts.replay.CreateEntity().AddReplayInput(globalTick, recorded);
}

template <class Input>
void ServerInputHandlerSystem::Receive(const Kind& kind, const Input& input, std::optional<int32_t> rally) {
  const int32_t globalTick = _contexts.game.globalClockEntity()->clock().Tick;
  const int32_t owner = input.OwnerId, tick = input.SimulationTick;
  const ecs::Group<InputEntity> pending = decltype(KindOf(input))::PreInputsOf(owner, _contexts.input);
  // An input of the same kind for the same tick is dropped without a warning. With a stroke
  // waiting for tick 40, another for 40 ends here, while one for 41 goes on and is reported as
  // duplicated. A second move for 41 would be kept, as moves have no such text.
  for (const InputEntity& other : pending)
    if (other.clock().Tick == tick) return;
  if (rally) {
    // Single needs a running game. CreateInputs lets nothing but emojis through without one.
    const int32_t serverRally = _runningGame.Single().rallyCounter().Rally;
    if (*rally != serverRally) return Warn(kind.WrongRally, {owner, globalTick, tick, *rally, serverRally});
  }
  if (!kind.Duplicated.empty() && !pending.IsEmpty()) return Warn(kind.Duplicated, {owner, globalTick, tick});

  InputEntity& entity = CreatePreInput(_contexts.input, input);
  entity.AddReceivedInputServerTimestamp(globalTick);
  // Release compares this copy of the tick, not the one in the input's own component.
  entity.AddClock(tick);
  entity.AddOwner(owner);
  if (rally) entity.AddRallyIdentifier(*rally);
  entity.isWaiting(true);
}

// Asks for the player's state at once: the input is created approved and without an owner, so it
// does not pass through Release. The replay gets the request with the current global tick.
void ServerInputHandlerSystem::CreatePlayerStateResync(int16_t playerId) {
  CreateResyncInput(_contexts.input, playerId);
  _contexts.replay.CreateEntity().AddReplayResync(_contexts.game.globalClockEntity()->clock().Tick, playerId);
}

void ServerInputHandlerSystem::Execute() {
  for (const GameEntity& player : _players) Release(player);
}

// For a player at tick 10 with inputs for 9, 12, 12 and 15, the first is discarded, both for 12
// are released and 15 goes on waiting. It takes two passes, because the lowest tick is known only
// after all inputs have been seen.
void ServerInputHandlerSystem::Release(const GameEntity& player) {
  const ecs::Group<InputEntity> inputs = _contexts.input.GetEntitiesWithOwner(player.player().Id);
  const int32_t now = player.clock().Tick;
  int32_t next = INT32_MAX;
  for (InputEntity& input : inputs) {
    // A reference, so that moving a late forfeit changes the clock itself. The forfeit gets now +
    // 1, the lowest tick that can be released, and so is freed in this very step.
    int32_t& tick = input.clock().Tick;
    // A forfeit counts even if it is late, because a player who has just returned is behind the server.
    if (tick <= now && input.hasPreForfeitInput()) tick = input.preForfeitInput().SimulationTick = now + 1;
    if (tick <= now)
      Discard(input, player);
    else
      next = std::min(next, tick);
  }
  for (InputEntity& input : inputs)
    if (input.clock().Tick == next) input.isWaiting(false);
}

void ServerInputHandlerSystem::Discard(InputEntity& late, const GameEntity& player) {
  const int32_t now = player.clock().Tick, id = player.player().Id;
  // Has to come before Destroy, since the text is made from the entity's components.
  Warn(
      "Discard input {inputType} for player {playerId} at sim tick {simTick}, because server is already at "
      "sim tick {serverTick}",
      {Describe(late, _contexts.input), id, late.clock().Tick, now});
  // Uses the player's current tick instead of the late one, so the player is not simulated any
  // further for this answer.
  CreateIdentityInput(_contexts.input, now, id);
  late.Destroy();
}

}  // namespace

// Without a ServerInputConfig among the services, Of supplies the default values.
void RegisterServerInputHandlerSystem(SystemRegistry& registry) {
  AddRelaySystem<ServerInputHandlerSystem>(registry, ServerInputConfig::Of);
}

}  // namespace match
