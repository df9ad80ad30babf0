#include "match/assembly/server/gameplay_match_server.h"

#include "engine/core/log.h"
#include "engine/core/ref.h"
#include "foundation/metrics/metrics_reporters.h"
#include "match/assembly/data/match_token.h"
#include "match/assembly/factory/replay_match.h"
#include "match/assembly/matchmaking/equipped_strings.h"
#include "match/model/components/boosters_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/received_input_server_timestamp_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/model/replay_context.h"
#include "match/netcode/input_message.h"
#include "match/netcode/messages/bullseye_messages.h"
#include "match/netcode/messages/gameplay_features_cheat_message.h"
#include "match/netcode/messages/join_messages.h"
#include "match/netcode/messages/null_message.h"
#include "match/netcode/messages/prepare_match_message.h"
#include "match/netcode/messages/replay_match_ended_message.h"
#include "match/netcode/server/server_cheats.h"
#include "platform/modules/enrichers.h"

namespace match {

namespace {

constexpr std::string_view kTimeout = "timeout", kForceEquip = "force equip", kStart = "start",
                           kFirstForfeits = "first forfeits", kSecondForfeits = "second forfeits",
                           kEveryoneLeft = "everyone left", kAfterwards = "afterwards";

// How long an ended match stays on the server: longer than players can ask for a rematch.
constexpr double kSecondsAfterwards = 60;

// Counted from when both players have joined. After this time the match begins even if nobody is ready,
// because only matches that have begun end by themselves.
constexpr double kMostSecondsToGetReady = 60;

// Limits the inputs of each sender, because the match records them all. Honest clients send about thirty a
// second, or many at once after a pause.
constexpr double kInputsPerSecond = 100, kMaxInputsAtOnce = 1000;

// Limits the joins of each player, because the server tells both players of each. Honest games join once, and
// again after each loss of the connection.
constexpr double kJoinsPerSecond = 1, kMaxJoinsAtOnce = 20;

int32_t OwnerOf(const InputPayload& input) {
  return std::visit(
      [](const auto& message) -> int32_t {
        if constexpr (requires { message.Input.OwnerId; })
          return message.Input.OwnerId;
        else if constexpr (requires { message.OwnerId; })
          return message.OwnerId;
        else
          return -1;
      },
      input);
}

}  // namespace

GameplayMatchServer::GameplayMatchServer(std::shared_ptr<IMatchHost> host, const MatchServerTimes& times)
    : _host(std::move(host)), _times(times) {}

void GameplayMatchServer::CreateMatch(const ServerMatchContent& content, ServerMatch::Settings settings) {
  // These pointers don't own the server: it owns the match, whose systems refer back to it.
  const std::shared_ptr<void> nobody;
  settings.Services.Provide(std::shared_ptr<IGameplayMatchServer>(nobody, this));
  settings.Services.Provide(std::shared_ptr<IMatchRelay>(nobody, this));
  const auto recorded = settings.Services.Find<ReplayOutcome>();
  _cheats = settings.Services.Find<ServerCheats>();
  _match = std::make_unique<ServerMatch>(content, std::move(settings));
  for (const PlayerGameplayProfile* profile : Match().Profiles()) _progress[profile->Id];
  _logContext = std::make_unique<platform::MatchServerEnricher>(Match().MatchId, Match().PlayerIds());
  _match->Loop().OnFailure = [this](const std::exception& failure) {
    CancelMatch();  // first, so that players don't wait if the rest fails
    logging::Error("Match cancelled on exception: {matchId}", {Match().MatchId});
    logging::Error(failure, "[ECS Crash]");
    _host->UploadCrashedReplay(Match(), _match->Contexts());
  };
  if (recorded) EndOnRecordedResultAfterFailure(*_match, *recorded);
  _timers.Start(kTimeout, _times.MatchAbortTimeout, [this] {
    logging::Error("Match cancelled on timeout: {matchId}", {Match().MatchId});
    std::vector<std::string> missing;
    for (const PlayerGameplayProfile* profile : Match().Profiles())
      if (!_progress.at(profile->Id).hasJoined) missing.push_back(profile->PlayerId);
    CancelMatch(missing);
  });
}

void GameplayMatchServer::Update(double seconds) {
  const logging::Scope log(*_logContext);
  for (auto& [player, inputs] : _recentInputs) inputs = std::max(0.0, inputs - seconds * kInputsPerSecond);
  for (auto& [player, joins] : _recentJoins) joins = std::max(0.0, joins - seconds * kJoinsPerSecond);
  if (!_destroyable) _timers.Advance(seconds);  // once destroyable, only the back end's answer is awaited
}

const PlayerGameplayProfile* GameplayMatchServer::FindByToken(std::string_view accessToken) const {
  for (const PlayerGameplayProfile* profile : Match().Profiles())
    if (!profile->IsBot() && IsTokenOf(profile->AccessToken, Match().MatchId, accessToken)) return profile;
  return nullptr;
}

const PlayerGameplayProfile& GameplayMatchServer::Profile(int16_t gameId) const {
  return Match().P1.Id == gameId ? Match().P1 : Match().P2;
}

int64_t GameplayMatchServer::Count(bool Player::*done) const {
  return std::ranges::count_if(_progress, [&](const auto& player) { return player.second.*done; });
}

const PlayerGameplayProfile* GameplayMatchServer::FindPlayer(int32_t connectionId,
                                                             std::string_view purpose) const {
  const auto player = _players.find(connectionId);
  if (player != _players.end()) return &Profile(player->second);
  logging::Error("{purpose}: player connection ID {connectionId} not found, matchId = {matchId}",
                 {purpose, connectionId, Match().MatchId});
  return nullptr;
}

void GameplayMatchServer::Send(const Packet& packet, std::span<const int16_t> gameIds) {
  std::vector<int32_t> connections;
  for (const int16_t gameId : gameIds)
    if (const auto connection = _participants.find(gameId); connection != _participants.end())
      connections.push_back(connection->second);
  if (!connections.empty()) _host->Send(packet, connections);
}

void GameplayMatchServer::SendToAll(const Packet& packet) {
  std::vector<int32_t> connections;
  for (const auto& [gameId, connection] : _participants) connections.push_back(connection);
  if (!connections.empty()) _host->Send(packet, connections);
}

void GameplayMatchServer::SendToPlayers(const Packet& packet) {
  std::vector<int32_t> connections;
  for (const auto& [connection, gameId] : _players) connections.push_back(connection);
  if (!connections.empty()) _host->Send(packet, connections);
}

// Joining

void GameplayMatchServer::AddConnection(int16_t gameId, int32_t connectionId) {
  const logging::Scope log(*_logContext);
  double& recent = _recentJoins[gameId];
  // Refused joins don't count. Otherwise a game that keeps trying would never get in.
  if (recent + 1 > kMaxJoinsAtOnce) throw PacketError("more joins than any game needs");
  ++recent;
  if (_started) {
    SendToAll({GameplayMsg::JoinedMatch, BullseyeJoinedMessage()});
    OnResync.Raise(gameId);
  }
  if (const auto old = _participants.find(gameId); old != _participants.end()) _players.erase(old->second);
  _players[connectionId] = gameId;
  _participants[gameId] = connectionId;
  _timers.Kill(kEveryoneLeft);
}

void GameplayMatchServer::AddSpectatorConnection(int32_t connectionId) {
  const logging::Scope log(*_logContext);
  int16_t gameId = 3;  // the players are 1 and 2, also while they are away
  while (_participants.contains(gameId)) ++gameId;
  OnSpectatorJoin.Raise(gameId);
  PrepareMatchMessage prepare;
  for (const PlayerGameplayProfile* profile : Match().Profiles())
    prepare.GameIds[profile->PlayerId] = profile->Id;
  prepare.Seed = Match().Seed;
  SendTo(connectionId, {GameplayMsg::PrepareMatch, prepare});
  if (_started) OnResync.Raise(gameId);
  _participants[gameId] = connectionId;
  _spectators[connectionId] = gameId;
}

void GameplayMatchServer::ReceivedJoinMatch(int32_t connectionId, bool consumableSuggestionEnabled) {
  const logging::Scope log(*_logContext);
  const PlayerGameplayProfile* profile = FindPlayer(connectionId, "ReceivedJoinMatch");
  if (!profile) return;
  Player& player = _progress.at(profile->Id);
  player.hasJoined = true;
  _timers.Kill(ForfeitTimer(profile->Id));
  _suggestsConsumables |= consumableSuggestionEnabled;
  if (Count(&Player::hasJoined) == 2) {
    SendPrepareMatch();
    if (_timers.Kill(kTimeout) > 0) _timers.Start(kStart, kMostSecondsToGetReady, [this] { StartMatch(); });
  }
  if (!player.choice) player.choice = {StringOf(*profile), ""};
}

void GameplayMatchServer::SendPrepareMatch() {
  PrepareMatchMessage prepare;
  for (const PlayerGameplayProfile* profile : Match().Profiles())
    prepare.GameIds[profile->PlayerId] = profile->Id;
  prepare.Seed = Match().Seed;
  prepare.StartDelay = _suggestsConsumables ? static_cast<int32_t>(_times.ConsumableOfferDelay) : 0;
  for (const auto& [gameId, player] : _progress) {
    if (!player.choice) continue;
    prepare.ConsumableIds[gameId] = player.choice->ItemId;
    prepare.PackIds[gameId] = player.choice->PackId;
  }
  SendToPlayers({GameplayMsg::PrepareMatch, prepare});
}

// Strings

void GameplayMatchServer::ReceivedEquipped(int32_t connectionId, const EquippingMessage& choice) {
  const logging::Scope log(*_logContext);
  const PlayerGameplayProfile* profile = FindPlayer(connectionId, "ReceivedEquipped");
  if (!profile || choice.PlayerId != profile->Id) return;
  // The strings are settled. Repeats the answer, in case the player missed it.
  if (_equipped) return SendTo(connectionId, {GameplayMsg::Equipped, StringsInPlay<EquippedMessage>()});
  // An unknown string is ignored, because the choice is sent to both players.
  if (!choice.ItemId.empty() && !_host->WithString(*profile, choice.ItemId, choice.PackId)) {
    logging::Warning("{playerId} chose {itemId}, which is no string", {profile->PlayerId, choice.ItemId});
    return;
  }
  _progress.at(profile->Id).choice = {choice.ItemId, choice.PackId};
  logging::Information(
      "ReceivedEquipped connId={connectionId}, playerId={playerId}, matchId={matchId}, itemId={itemId}",
      {connectionId, profile->PlayerId, Match().MatchId, choice.ItemId});
  _timers.Start(kForceEquip, _times.ConsumableOfferTolerance, [this] { ForceEquipConsumable(); });
}

void GameplayMatchServer::ForceEquipConsumable() {
  _equipped = true;
  _timers.Kill(kForceEquip);
  for (const PlayerGameplayProfile* profile : Match().Profiles()) {
    std::optional<Choice>& choice = _progress.at(profile->Id).choice;
    if (!choice) {
      choice = {StringOf(*profile), ""};
    } else if (!profile->IsBot()) {
      if (auto changed = _host->WithString(*profile, choice->ItemId, choice->PackId))
        _match->ReplaceProfile(*std::move(changed));
    }
  }
  SendToPlayers({GameplayMsg::Equipped, StringsInPlay<EquippedMessage>()});
}

template <class Message>
Message GameplayMatchServer::StringsInPlay() const {
  Message message;
  for (const auto& [gameId, player] : _progress) {
    if (!player.choice) continue;
    message.PlayerItemIds[gameId] = player.choice->ItemId;
    message.PlayerPackIds[gameId] = player.choice->PackId;
  }
  return message;
}

// Starting

void GameplayMatchServer::ReceivedReadyForMatch(int32_t connectionId) {
  const logging::Scope log(*_logContext);
  const PlayerGameplayProfile* profile = FindPlayer(connectionId, "ReceivedReadyForMatch");
  // Ignored until both players have joined, so that nobody starts a match without their opponent.
  if (!profile || Count(&Player::hasJoined) < 2) return;
  const bool isFirst = Count(&Player::isReady) == 0;
  _progress.at(profile->Id).isReady = true;
  logging::Information(
      "ReceivedReadyForMatch connId={connectionId}, playerId={playerId}, matchId={matchId}, "
      "matchStarted={matchStarted}",
      {connectionId, profile->PlayerId, Match().MatchId, _started});
  if (_started) {
    SendTo(connectionId, {GameplayMsg::StartMatch, StartMessage()});
    RepeatEnd(connectionId);  // while a game loads its court, it ignores results
  } else if (isFirst) {
    _timers.Start(kStart,
                  _times.ConsumableOfferDelay + _times.ConsumableOfferTolerance + _times.MatchStartTimeout,
                  [this] { StartMatch(); });
  } else if (Count(&Player::isReady) == 2) {
    ForceStart();
  }
}

void GameplayMatchServer::ForceStart() {
  if (!_started) StartMatch();
}

void GameplayMatchServer::SetPaused(bool paused) {
  if (!_started || _destroyable) return;
  paused ? _match->Loop().Stop() : _match->Loop().Start();
}

void GameplayMatchServer::StartMatch() {
  _timers.Complete(kForceEquip);  // strings can't be changed from now on
  _started = _equipped = true;
  _timers.Kill(kStart);
  _timers.Kill(kTimeout);  // still runs in replays, which no player joins
  if (!_waitingRejoinChecks.empty())
    _host->Send({GameplayMsg::MatchRejoinCheck, StringsInPlay<MatchRejoinCheckResponseMessage>()},
                std::exchange(_waitingRejoinChecks, {}));
  _match->Loop().Start();
}

void GameplayMatchServer::SendStartGame() {
  SendToAll({GameplayMsg::StartMatch, StartMessage()});
  _host->Count("start_match.increment", Match());
}

// Includes the stats that cheats override, because the states sent to clients don't contain them.
StartGameMessage GameplayMatchServer::StartMessage() const {
  StartGameMessage message;
  if (_cheats)
    for (const auto& [gameId, stats] : _cheats->Stats) message.StatsOverrides[gameId] = stats;
  return message;
}

void GameplayMatchServer::ReceiveMatchRejoinCheck(int32_t connectionId) {
  const logging::Scope log(*_logContext);
  const PlayerGameplayProfile* profile = FindPlayer(connectionId, "ReceiveMatchRejoinCheck");
  if (!profile) return;
  logging::Information(
      "ReceiveMatchRejoinCheck connId={connectionId}, playerId={playerId}, matchId={matchId}, "
      "matchStarted={matchStarted}",
      {connectionId, profile->PlayerId, Match().MatchId, _started});
  if (_started)
    return SendTo(connectionId,
                  {GameplayMsg::MatchRejoinCheck, StringsInPlay<MatchRejoinCheckResponseMessage>()});
  if (std::ranges::find(_waitingRejoinChecks, connectionId) == _waitingRejoinChecks.end())
    _waitingRejoinChecks.push_back(connectionId);
  // Counts as ready, too: games of earlier releases that got ready while offline send nothing else.
  ReceivedReadyForMatch(connectionId);
}

// Playing

void GameplayMatchServer::ReceivedInputs(int32_t connectionId, InputMessage& message) {
  const logging::Scope log(*_logContext);
  // Spectators and players who have left get the id -1: their inputs are rejected.
  const auto player = _players.find(connectionId);
  const int16_t sender = player == _players.end() ? -1 : player->second;
  double& recent = _recentInputs[sender];
  recent += static_cast<double>(message.Inputs.size());
  if (recent > kMaxInputsAtOnce) throw PacketError("more inputs than anybody plays");
  std::erase_if(message.Inputs, [&](const InputPayload& input) {
    const int32_t owner = OwnerOf(input);
    const bool isForfeit = TypeOf(input) == InputMessageType::ForfeitInput;
    const bool isCheat = isForfeit && _cheats;  // lets developers make their opponent forfeit
    if (sender != -1 && (owner == sender || isCheat)) return false;
    foundation::MetricsReporters::ReportCount(
        "input_rejected.increment",
        {{"input", isForfeit ? "forfeitInputNotOwnedBySender" : "inputNotOwnedBySender"}}, 1);
    logging::Warning(
        "Rejected {inputType} not owned by sender: connId={connectionId}, senderId={senderId}, "
        "ownerId={ownerId}, matchId={matchId}",
        {core::Name(TypeOf(input)), connectionId, sender, owner, Match().MatchId});
    return true;
  });
  if (!message.Inputs.empty()) OnInputs.Raise(message);
}

void GameplayMatchServer::ReceivedCheats(const GameplayFeaturesCheatMessage& message) {
  const PlayerGameplayProfile* sender = FindByToken(message.AccessToken);
  if (!_cheats || !sender) return;
  const int16_t self = sender->Id, other = self == Match().P1.Id ? Match().P2.Id : Match().P1.Id;
  const auto isMeant = [](int32_t target, GameplayFeaturesCheatMessage::Target who) {
    return target == who || target == GameplayFeaturesCheatMessage::Everyone;
  };
  const auto add = [&](int32_t target, std::vector<int16_t>& players) {
    if (isMeant(target, GameplayFeaturesCheatMessage::Me)) players.push_back(self);
    if (isMeant(target, GameplayFeaturesCheatMessage::Opponent)) players.push_back(other);
  };

  if (message.StatsOverride) _cheats->Stats[self] = message.StatsOverrideInfo;
  if (message.HandicappedReach) _cheats->OnHandicapReach(self);
  if (message.SlowdownFactor > 0) _cheats->OnCustomSlowdownFactor(message.SlowdownFactor);
  std::vector<int16_t> learning;
  add(message.AddSignatureToTarget, learning);
  for (const int16_t gameId : learning)
    _cheats->SignatureMovesToAdd[gameId] = static_cast<SignatureMoveType>(message.WhichSignatureMoveToAdd);
  add(message.RemoveSignatureMoveToTarget, _cheats->SignatureMovesToRemove);
  add(message.AddTriggerToTarget, _cheats->TriggersToAdd);
  add(message.RemoveTriggerToTarget, _cheats->TriggersToRemove);
  add(message.MakeTargetMaxStackSmaller, _cheats->SmallerMaxStacks);
  if (const int32_t strongest = message.MakeTargetHaveStrongestDeck) {
    _cheats->DeckPowerForEveryone = strongest == GameplayFeaturesCheatMessage::Everyone;
    _cheats->StrongestDecks = {self, other};  // the strongest first
    if (strongest == GameplayFeaturesCheatMessage::Opponent) std::ranges::reverse(_cheats->StrongestDecks);
  }
}

void GameplayMatchServer::RemoveConnection(int32_t connectionId) {
  const logging::Scope log(*_logContext);
  if (const auto spectator = _spectators.find(connectionId); spectator != _spectators.end()) {
    const int16_t gameId = spectator->second;
    _spectators.erase(connectionId);
    _participants.erase(gameId);
    OnSpectatorLeft.Raise(gameId);
    return;
  }
  const auto player = _players.find(connectionId);
  if (player == _players.end()) return;
  const int16_t gameId = player->second;
  _players.erase(connectionId);
  _participants.erase(gameId);
  LeftMatchMessage left;
  left.PublicId = Profile(gameId).PlayerId;
  SendToAll({GameplayMsg::LeftMatch, left});
  if (Match().DisconnectionForfeitAllowed && !_ended)
    _timers.Start(ForfeitTimer(gameId), _times.MatchAutoForfeitTimeout,
                  [this, gameId] { ForfeitAbsentPlayer(gameId); });

  // A bot's connection stays until the match has ended, so whoever leaves a match against a bot loses it.
  if (!_players.empty()) return;
  if (_ended)
    _destroyable = _destroyable || Count(&Player::knowsResult) == 2;  // else somebody may still come for it
  else
    _timers.Start(kEveryoneLeft, _times.MatchAutoForfeitTimeout, [this] { EndByDisconnection(); });
}

// Each player has their own timer: a player who comes back stops only their own forfeit.
std::string_view GameplayMatchServer::ForfeitTimer(int16_t gameId) const {
  return gameId == Match().P1.Id ? kFirstForfeits : kSecondForfeits;
}

// Creates the input with which the player would forfeit, at the tick that they would have reached by now.
void GameplayMatchServer::ForfeitAbsentPlayer(int16_t gameId) {
  RudaraContexts& contexts = _match->Contexts();
  if (!contexts.gameState.GetGroup(GameStateMatcher::EndGame).IsEmpty()) return;
  const GameEntity& player = contexts.game.GetEntitiesWithPlayer(gameId).Single();
  const int32_t now = contexts.game.globalClockEntity()->clock().Tick;
  const int32_t tick = player.clock().Tick + now - player.receivedInputServerTimestamp().ServerTick + 1;
  InputEntity& input = contexts.input.CreateEntity();
  input.AddPreForfeitInput({tick, gameId});
  input.AddClock(tick);
  input.AddOwner(gameId);
  input.isWaiting(true);
  contexts.replay.CreateEntity().AddReplayInput(
      now, std::make_shared<InputMessage>(std::vector<InputPayload>{ForfeitInputComponent(tick, gameId)}));
}

// Ending

void GameplayMatchServer::UploadReplay(const ReplayOutcome& outcome) {
  _host->UploadReplay(Match(), _match->Contexts(), outcome);
}

void GameplayMatchServer::SendMatchEnd(MatchEnd end) {
  if (std::exchange(_ended, true)) return;
  _timers.Kill(kEveryoneLeft);  // whoever comes back within a minute finds the result

  const auto profileOf = [&](const MatchEnd::TeamResult& team) -> const PlayerGameplayProfile& {
    return Match().P1.Team == team.Team ? Match().P1 : Match().P2;
  };
  const auto hasForfeited = [&](const MatchEnd::TeamResult& team) {
    return std::ranges::find(end.Forfeiters, profileOf(team).Id) != end.Forfeiters.end();
  };
  const bool firstWins = end.Forfeiters.empty() ? end.Teams[0].Score > end.Teams[1].Score
                                                : hasForfeited(end.Teams[1]) && !hasForfeited(end.Teams[0]);
  const MatchEnd::TeamResult &winner = end.Teams[firstWins ? 0 : 1], &loser = end.Teams[firstWins ? 1 : 0];

  MatchResult result;
  result.Winner = profileOf(winner);
  result.Loser = profileOf(loser);
  result.WinnerPoints = winner.Score;
  result.LoserPoints = loser.Score;
  for (const int32_t gameId : end.Forfeiters) {
    result.ForfeiterIds.push_back(Profile(gameId).PlayerId);
    logging::Information("Match ended after {playerId} forfeited", {gameId});
  }
  result.IsDisconnection = !end.Forfeiters.empty();
  if (winner.FootballGoals && loser.FootballGoals)
    result.Goals = {*winner.FootballGoals, *loser.FootballGoals};
  result.End = std::move(end);
  Report(std::move(result));
}

void GameplayMatchServer::Report(MatchResult result) {
  result.MatchId = Match().MatchId;
  result.RematchCount = Match().RematchCount + 1;
  for (PlayerGameplayProfile* profile : {&result.Winner, &result.Loser})
    for (const GameEntity& player : _match->Contexts().game.GetEntitiesWithBoosters(profile->Id))
      profile->Boosters = player.boosters().EquippedBoosters;  // with the amounts used in the match
  _host->ReportResult(
      result, [self = core::Ref<GameplayMatchServer>(this)](std::optional<MatchEndedMessage> message) {
        if (!self) return;
        const logging::Scope log(*self->_logContext);
        if (!message) {
          logging::Error("Match {matchId} cancelled on match end rpc failure", {self->Match().MatchId});
          self->CancelMatch();
          return;
        }
        self->SendEnd({GameplayMsg::EndMatch, *message});
      });
  _host->Count("end_match.increment", Match());
}

void GameplayMatchServer::SendReplayMatchEnd(const ReplayMatchEndedMessage& message) {
  _ended = true;
  SendEnd({GameplayMsg::EndReplayMatch, message});
}

void GameplayMatchServer::SendEnd(Packet message) {
  _endMessage = std::move(message);
  SendToAll(*_endMessage);
  for (const auto& [connection, gameId] : _players) _progress.at(gameId).knowsResult = true;
  _timers.Start(kAfterwards, kSecondsAfterwards, [this] { _destroyable = true; });
}

void GameplayMatchServer::RepeatEnd(int32_t connectionId) {
  if (!_endMessage) return;
  SendTo(connectionId, *_endMessage);
  if (const auto player = _players.find(connectionId); player != _players.end())
    _progress.at(player->second).knowsResult = true;
}

// Ends a match that both players have left. The winner is random, so that leaving together doesn't pay.
void GameplayMatchServer::EndByDisconnection() {
  if (!std::exchange(_ended, true)) {
    const bool firstWins = _match->Contexts().random.Value() < 0.5f;
    MatchResult result;
    result.Winner = firstWins ? Match().P1 : Match().P2;
    result.Loser = firstWins ? Match().P2 : Match().P1;
    result.IsDisconnection = true;
    logging::Information("EndMatch by disconnection: {matchId}", {Match().MatchId});
    Report(std::move(result));
  }
  _match->Loop().Stop();
  _destroyable = true;
}

void GameplayMatchServer::CancelMatch(const std::vector<std::string>& missing) {
  if (_destroyable) return;
  SendToAll({GameplayMsg::CancelMatch, NullMessage()});
  _ended = true;
  _match->Loop().Stop();
  _destroyable = true;
  _host->ReportCancelled(Match(), missing);
}

}  // namespace match
