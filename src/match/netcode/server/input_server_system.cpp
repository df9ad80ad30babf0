/*
 * Decides for each released input whether it fits the state of the match, then approves or rejects
 * it. Execute deals with boosters, emojis and forfeits separately and hands the other kinds to
 * Judge, each with its own condition. Judge finds the player, tests the condition, and calls
 * either Approve, or Reject followed by a substitute identity input. The conditions also call
 * InputTickValid, which updates the player's tick statistics as a side effect, so the order of
 * their terms decides which inputs are counted there.
 */
#include "foundation/metrics/metrics_reporters.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/boosters_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/match_stats_invalid_tick_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/received_input_server_timestamp_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/team_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_kinds.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"
#include "match/netcode/messages/input_message_type.h"
#include "match/netcode/server/latest_tick.h"
#include "match/netcode/server/pre_inputs.h"
#include "match/netcode/server/server_input_config.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/config/i_metagame_boosters_config.h"
#include "match/simulation/systems/add_system.h"
#include "platform/modules/enrichers.h"

namespace match {

namespace {

// Approves the inputs whose turn has come, if they make sense in the present state of the point. After a
// rejected input, the server still simulates the player up to its tick, and sends them their state.
class InputServerSystem : public ecs::IExecuteSystem {
 public:
  // `boosters` may be null.
  InputServerSystem(Contexts& contexts, const ServerInputConfig& config,
                    std::shared_ptr<const IMetagameBoostersConfig> boosters);
  void Execute() override;

  // Returns whether the client's clock can have reached this tick. Updates the player's statistics about it.
  bool InputTickValid(int32_t clientSimulationTick, int32_t playerId);

 private:
  struct Kind;
  static const Kind kBooster, kStroke, kNoStroke, kMove, kThrow, kReceiveBall, kTimeToOpponentStrike;

  const ecs::Group<InputEntity>& Released(InputMessageType type) const {
    return _inputs[static_cast<size_t>(type)];
  }
  void JudgeBoosters();
  template <InputMessageType type, class Condition>
  void Judge(const Kind& kind, const Condition& makesSense);
  void Approve(const Kind& kind, InputEntity& input);
  void Reject(const Kind& kind, const InputEntity& input, int32_t playerId, int32_t simulationTick);
  void UpdateInvalidTickStats(int32_t playerId, int32_t clientSimulationTick, int64_t latestTick);

  Contexts& _contexts;
  const LatestTick _latestTick;
  // If false, impossible ticks still enter the statistics, but no input is rejected because of
  // them.
  const bool _rejectsImpossibleTicks;
  const std::shared_ptr<const IMetagameBoostersConfig> _boostersConfig;
  // Attached to the log line of a rejection, to tell which match it came from.
  const platform::FieldEnricher _match;
  const std::vector<ecs::Group<InputEntity>> _inputs;  // by InputMessageType
  const ecs::Group<GameEntity> _balls;
  const ecs::Group<TimeoutEntity> _strokableFlights;
  const ecs::Group<GameStateEntity> _decidedRally, _serve;
};

// What the log and the metrics call a kind of input. The two are independent: Name appears in the
// log text, while the tag tells the counters apart.
struct InputServerSystem::Kind {
  std::string_view Name;  // in the log
  foundation::MetricsReporters::Tags Tags;

  // All kinds share the same metric names and differ only in their tag.
  void Count(std::string_view metric) const { foundation::MetricsReporters::ReportCount(metric, Tags, 1); }
};

using System = InputServerSystem;
const System::Kind System::kBooster{"boosterInput", {{"input", "boosterInput"}}};
const System::Kind System::kStroke{"stroke", {{"input", "strokeInput"}}};
const System::Kind System::kNoStroke{"no stroke", {{"input", "noStrokeInput"}}};
const System::Kind System::kMove{"move", {{"input", "moveInput"}}};
const System::Kind System::kThrow{"throw", {{"input", "throwInput"}}};
const System::Kind System::kReceiveBall{"receive ball", {{"input", "receiveBallInput"}}};
const System::Kind System::kTimeToOpponentStrike{"time to opponent stroke",
                                                 {{"input", "timeToOpponentStrikeInput"}}};

// Inputs still marked Waiting are left out of the groups, so they aren't judged until that mark is
// gone. The other groups describe the point: flights that can be struck and haven't expired, a
// rally with a point, fault or let, and a serve that has a fixed timer.
InputServerSystem::InputServerSystem(Contexts& contexts, const ServerInputConfig& config,
                                     std::shared_ptr<const IMetagameBoostersConfig> boosters)
    : _contexts(contexts),
      _latestTick(contexts, config),
      _rejectsImpossibleTicks(config.RejectInputOnTickHackDetection),
      _boostersConfig(std::move(boosters)),
      _match(std::map<std::string, std::string>{
          {"region", config.Region}, {"tourId", config.TourId}, {"matchId", config.MatchId}}),
      _inputs(GroupsOfPreInputs(
          [&](auto preInput) { return contexts.input.GetGroup(preInput.NoneOf(InputMatcher::Waiting)); })),
      _balls(contexts.game.GetGroup(GameMatcher::Ball)),
      _strokableFlights(contexts.timeout.GetGroup(
          TimeoutMatcher::AllOf(TimeoutMatcher::FlightTimeout, TimeoutMatcher::Strokable)
              .NoneOf(TimeoutMatcher::Expired))),
      _decidedRally(contexts.gameState.GetGroup(
          GameStateMatcher::AnyOf(GameStateMatcher::Point, GameStateMatcher::Fault, GameStateMatcher::Let))),
      _serve(contexts.gameState.GetGroup(
          GameStateMatcher::AllOf(GameStateMatcher::Serve, GameStateMatcher::FixedTimer))) {}

void InputServerSystem::Execute() {
  using enum InputMessageType;
  JudgeBoosters();
  // Emojis and forfeits don't depend on the state of the point, so they are approved without a
  // condition, a metric or a tick check.
  for (InputEntity& emoji : Released(EmojiInput)) emoji.isApproved(true);
  for (InputEntity& forfeit : Released(ForfeitInput)) forfeit.isApproved(true);

  // Evaluated only when a condition reaches it, so a step without throw, receive or time inputs
  // doesn't ask for the single ball.
  const auto ball = [&]() -> const GameEntity& { return _balls.Single(); };
  // Shared by stroke and no-stroke inputs. The tick check stands last because it updates the
  // statistics: an input from a player who is neither receiving nor serving isn't counted there.
  const auto mayStrike = [&](const GameEntity& player, const auto& input) {
    return (player.hasReceiver() || player.hasServing()) && !_strokableFlights.IsEmpty() &&
           InputTickValid(input.SimulationTick, input.OwnerId);
  };
  Judge<StrokeInput>(kStroke, [&](const GameEntity& player, const StrokeInputComponent& input) {
    // With a contact at tick 100, an input for tick 97 passes, as 97 + 3 reaches 100, while one
    // for tick 96 is rejected. If the player has no stroke contact yet, this limit doesn't apply.
    constexpr int32_t mostEarly = 3;  // ticks; a client still waiting for a correction may strike this early
    return mayStrike(player, input) && (!player.hasStrokeContact() || input.SimulationTick + mostEarly >=
                                                                          player.strokeContact().StrokeTick);
  });
  Judge<NoStrokeInput>(kNoStroke, mayStrike);

  // A player whose movement is locked may still move while stroking, or if a stroke input of
  // theirs is present. That stroke input only has to exist; its approval isn't checked here.
  Judge<MoveInput>(kMove, [&](const GameEntity& player, const MoveInputComponent& input) {
    return (!player.isLockedMovement() || player.hasStroking() ||
            !_contexts.input.GetEntitiesWithPreStrokeInput(input.OwnerId).IsEmpty()) &&
           InputTickValid(input.SimulationTick, input.OwnerId);
  });
  // A throw needs a server who hasn't begun serving. Once the player or the ball has Serving,
  // another throw is rejected.
  Judge<ThrowInput>(kThrow, [&](const GameEntity& player, const ThrowInputComponent& input) {
    return player.hasServer() && !player.hasServing() && !ball().hasServing() && !player.isStroker() &&
           !_serve.IsEmpty() && InputTickValid(input.SimulationTick, input.OwnerId);
  });
  Judge<ReceiveBallInput>(
      kReceiveBall, [&](const GameEntity& player, const ReceiveBallInputComponent& input) {
        // The timeout is looked up by team, not by player. The test for a decided rally comes
        // after the tick check, so an input that fails only because the rally is decided still
        // counts in the tick statistics.
        return !_contexts.timeout.GetEntitiesWithReceivePositionTimeout(player.team().Team).IsEmpty() &&
               !player.isLockedMovement() && ball().isInGame() && ball().owner().Id != input.OwnerId &&
               InputTickValid(input.SimulationTick, input.OwnerId) && _decidedRally.IsEmpty();
      });
  Judge<TimeToOpponentStrikeInput>(
      kTimeToOpponentStrike, [&](const GameEntity& player, const TimeToOpponentStrikeInputComponent& input) {
        // Accepted only while the player has no such time yet. The server may send one before the
        // ball is in game.
        return (ball().isInGame() || player.hasServer()) && !player.hasTimeToOpponentStrike() &&
               InputTickValid(input.SimulationTick, input.OwnerId);
      });
}

// Energy drinks are the only boosters used in matches. The server doesn't answer rejected ones, because
// clients don't wait for an answer.
void InputServerSystem::JudgeBoosters() {
  // Without a configuration, the type of a booster can't be determined, so booster inputs stay as
  // they are, neither approved nor rejected.
  if (!_boostersConfig) return;
  const auto typeOf = [&](const std::string& id) {
    const BoosterConfig* config = _boostersConfig->GetBoosterConfig(id);
    return config ? std::optional(config->Type) : std::nullopt;
  };
  for (InputEntity& entity : Released(InputMessageType::BoosterActivationInput)) {
    const BoosterInputComponent& input = entity.preBoosterInput();
    for (const GameEntity& holder : _contexts.game.GetEntitiesWithBoosters(input.OwnerId)) {
      const PlayerBooster* drink =
          holder.boosters().GetPlayerBoosterByType(BoosterType::ENERGY_DRINK, typeOf);
      // A holder without an energy drink is passed over: the input gets no approval, log line or
      // metric from it.
      if (!drink) continue;
      // A timer that is present but expired no longer blocks. With an initial amount of 2 and 1
      // consumed, the input is then approved; with 2 consumed it is rejected, whatever the timer
      // says.
      const bool coolsDown = holder.hasFixedTimer() && !holder.isExpired();
      if (drink->ConsumedAmount < drink->InitialAmount && !coolsDown)
        Approve(kBooster, entity);
      else
        Reject(kBooster, entity, input.OwnerId, input.SimulationTick);
    }
  }
}

template <InputMessageType type, class Condition>
void InputServerSystem::Judge(const Kind& kind, const Condition& makesSense) {
  for (InputEntity& entity : Released(type)) {
    const auto& input = PreInputIn<InputKind<type>>(entity);
    kind.Count("input_received.increment");
    // Null is treated like a failed condition, so the conditions can rely on having a player.
    const GameEntity* player = _contexts.game.GetEntitiesWithPlayer(input.OwnerId).GetSingleEntity();
    if (player && makesSense(*player, input)) {
      Approve(kind, entity);
    } else {
      Reject(kind, entity, input.OwnerId, input.SimulationTick);
      // Takes the rejected input's place, with the same tick and owner. For identity inputs,
      // InputAckSystem requests the owner's state for the owner alone.
      CreateIdentityInput(_contexts.input, input.SimulationTick, input.OwnerId);
    }
  }
}

// Only sets the mark. Acting on the input is up to the systems that select approved inputs, such
// as InputAckSystem.
void InputServerSystem::Approve(const Kind& kind, InputEntity& input) {
  input.isApproved(true);
  kind.Count("input_approved.increment");
}

// Counts and logs, but leaves the input entity unchanged. A substitute input, where one is needed,
// is the caller's task.
void InputServerSystem::Reject(const Kind& kind, const InputEntity& input, int32_t playerId,
                               int32_t simulationTick) {
  kind.Count("input_rejected.increment");
  // Stands after the counter, so rejections are still counted when warnings are turned off.
  if (!logging::IsEnabled(logging::Level::Warning)) return;
  // In the log, -1 means that the input carries no tick of receipt.
  const int32_t received =
      input.hasReceivedInputServerTimestamp() ? input.receivedInputServerTimestamp().ServerTick : -1;
  // The values fill the placeholders of the message by position, so both must keep the same order.
  const logging::Value values[] = {kind.Name, playerId, _contexts.game.globalClockEntity()->clock().Tick,
                                   received, simulationTick};
  logging::Write(
      logging::Level::Warning,
      "Reject input of type {inputType} for player {playerId} at global tick {globalTick}, received "
      "at global tick {receivedAtGlobalTick}, sim tick {simulationTick}",
      values, nullptr, &_match);
}

// If the latest possible tick is 120, tick 120 is valid and 125 is 5 ahead. The latter enters the
// statistics either way, but returns false only if impossible ticks are to be rejected.
bool InputServerSystem::InputTickValid(int32_t clientSimulationTick, int32_t playerId) {
  const int64_t latestTick = _latestTick.Get();
  UpdateInvalidTickStats(playerId, clientSimulationTick, latestTick);
  return clientSimulationTick <= latestTick || !_rejectsImpossibleTicks;
}

void InputServerSystem::UpdateInvalidTickStats(int32_t playerId, int32_t clientSimulationTick,
                                               int64_t latestTick) {
  // A player without a statistics entity is simply not counted; the result of InputTickValid
  // doesn't depend on it.
  for (const GameStateEntity& entity : _contexts.gameState.GetEntitiesWithMatchStatsInvalidTick(playerId)) {
    MatchStatsInvalidTickComponent& stats = entity.matchStatsInvalidTick();
    if (clientSimulationTick <= latestTick) {
      ++stats.ValidInputCount;
      continue;
    }
    // At least 1, since ticks up to and including the latest one were handled above.
    const auto ahead = static_cast<int32_t>(clientSimulationTick - latestTick);
    // Compares the count before it is raised, so this is true only for the first invalid input.
    const bool isFirst = stats.InvalidInputCount++ == 0;
    stats.SumTicksAhead += ahead;
    if (isFirst) {
      stats.FirstTicksAhead = ahead;
      stats.FirstClientSimulationTick = clientSimulationTick;
    }
    // The first value is taken whatever the fields held before. Inputs 5, 2 and 9 ticks ahead give
    // a first of 5, a minimum of 2, a maximum and last of 9, and a sum of 16. The strict
    // comparisons keep the earliest client tick when values are equal.
    if (isFirst || ahead < stats.MinTicksAhead) {
      stats.MinTicksAhead = ahead;
      stats.MinTicksAheadClientSimulationTick = clientSimulationTick;
    }
    if (isFirst || ahead > stats.MaxTicksAhead) {
      stats.MaxTicksAhead = ahead;
      stats.MaxTicksAheadClientSimulationTick = clientSimulationTick;
    }
    stats.LastTicksAhead = ahead;
    stats.LastClientSimulationTick = clientSimulationTick;
  }
}

}  // namespace

void RegisterInputServerSystem(SystemRegistry& registry) {
  // A factory is needed here because the constructor takes the match's input and booster
  // configuration besides its contexts.
  AddSystem<InputServerSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<InputServerSystem>(build.Contexts, ServerInputConfig::Of(build),
                                               build.Config->BoostersConfig);
  });
}

}  // namespace match
