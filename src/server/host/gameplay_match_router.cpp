#include "server/host/gameplay_match_router.h"

#include "engine/core/log.h"
#include "foundation/metrics/metrics_reporters.h"
#include "foundation/network/tarrow_codes.h"
#include "match/assembly/factory/bullseye_server_match.h"
#include "match/model/match_type.h"
#include "match/netcode/input_message.h"
#include "match/netcode/messages/connection_api.h"
#include "match/netcode/messages/gameplay_features_cheat_message.h"
#include "match/netcode/messages/join_messages.h"
#include "match/netcode/messages/null_message.h"
#include "match/netcode/server/server_cheats.h"
#include "protos/create_match_response.pb.h"
#include "server/host/gameplay_server.h"
#include "server/host/hosted_match.h"
#include "server/host/minigame_match_server.h"

namespace server {

using foundation::MetricsReporters;
using foundation::TarrowCodes;
using match::GameplayMsg;
using match::NetworkMessage;

namespace {

constexpr int32_t kSuccess = 200, kForbidden = 403, kNotFound = 404, kError = 500;
const std::string kMatchNotFound = "Match not found";

// The name of each type of match in the log.
std::string_view NameOf(std::string_view matchType) {
  if (matchType == match::MatchType::MatchTypeTournament) return "Tournament Match";
  if (matchType == match::MatchType::MatchTypeBlitz) return "Blitz Match";
  if (matchType == match::MatchType::MatchTypeFriend) return "Friendly Match";
  if (matchType == match::MatchType::MatchTypePartyMatch) return "Party match";
  return "Match";
}

}  // namespace

const GameplayMatchRouter::Route GameplayMatchRouter::kRoutes[] = {
    {GameplayMsg::JoinMatch, &GameplayMatchRouter::JoinMatch},
    {GameplayMsg::JoinSpectatorMatch, &GameplayMatchRouter::JoinSpectatorMatch},
    {GameplayMsg::PreparingMatch, &GameplayMatchRouter::PreparingMatch},
    {GameplayMsg::ReadyForMatch, &GameplayMatchRouter::ReadyForMatch},
    {GameplayMsg::Input, &GameplayMatchRouter::Input},
    {GameplayMsg::GameplayFeaturesCheat, &GameplayMatchRouter::GameplayFeaturesCheat},
    {GameplayMsg::Healthcheck, &GameplayMatchRouter::Healthcheck},
    {GameplayMsg::Equipped, &GameplayMatchRouter::Equipped},
    {GameplayMsg::MatchRejoinCheck, &GameplayMatchRouter::MatchRejoinCheck}};

GameplayMatchRouter::GameplayMatchRouter(MatchEnvironment environment, match::ServerMatchContent content,
                                         metagame::MetagameConfigCollection configs, Settings settings)
    : _environment(std::move(environment)), _content(std::move(content)), _settings(std::move(settings)) {
  UpdateMetagameConfig(std::move(configs));
  GameplayServer& server = *_environment.Server;
  for (const Route& route : kRoutes)
    server.RegisterHandler(route.code, [this, &route](const NetworkMessage& message) {
      return (this->*route.handler)(message);
    });
  server.OnDisconnectedHandler.Add<&GameplayMatchRouter::OnDisconnected>(this);
  server.SetupMatchTags([self = core::Ref<GameplayMatchRouter>(this)](int32_t connectionId) {
    return self ? self->GetTags(connectionId) : match::MatchTags();
  });
}

GameplayMatchRouter::~GameplayMatchRouter() {
  for (const Route& route : kRoutes) _environment.Server->UnregisterHandler(route.code);
}

void GameplayMatchRouter::UpdateMetagameConfig(metagame::MetagameConfigCollection configs) {
  _content.Configs = std::make_shared<metagame::MetagameConfigCollection>(std::move(configs));
}

void GameplayMatchRouter::Update(double seconds) {
  std::vector<std::string> over;
  for (const auto& [id, match] : _matches) {
    match->Update(seconds);
    if (match->CanBeDestroyed()) over.push_back(id);
  }
  for (const std::string& id : over) DestroyMatchServer(id);
}

// Matches

protos::CreateMatchResponse GameplayMatchRouter::Create(const std::string& matchId, std::string_view name,
                                                        const std::function<void()>& create) {
  protos::CreateMatchResponse response;
  if (_isClosed) {
    response.set_code(std::string(TarrowCodes::Maintenance));
    response.set_msg("the server is about to end");
    return response;
  }
  if (HasMatch(matchId)) {
    logging::Error(std::string(name) + " {matchId} already exists", {matchId});
    response.set_code(std::string(TarrowCodes::Conflict));
    return response;
  }
  try {
    if (matchId.empty()) throw core::Argument("a match needs an id");
    create();
  } catch (const std::exception& error) {
    logging::Error(error, "Could not create match {matchId}", {matchId});
    DestroyMatchServer(matchId);
    response.set_code(std::string(TarrowCodes::Internal));
    response.set_msg(error.what());
    return response;
  }

  response.set_code(std::string(TarrowCodes::OK));
  const match::NetworkingConfig& connection = _environment.Server->ConnectionConfig;
  response.set_pingtimeout(connection.PingTimeout);
  response.set_resendtimeout(connection.ResendTimeout);
  response.set_ackdelay(connection.AckDelay);
  response.set_allcosttimeout(connection.AllCostTimeout);
  response.set_maxconnectionattempt(connection.MaxConnectionAttempt);
  response.set_maxcombinedreliablemessagesize(connection.MaxCombinedReliableMessageSize);
  response.set_maxsentmessagequeuesize(connection.MaxSentMessageQueueSize);
  response.set_minupdatetimeout(connection.MinUpdateTimeout);
  response.set_disconnecttimeout(connection.DisconnectTimeout);
  const match::GameplayRemoteConfig& timing = _environment.Server->GameplayRemoteConfig;
  response.set_maxttl(timing.MaxTTL);
  response.set_fixeddeltatime(timing.FixedDeltaTime);
  response.set_generallatencytolerance(timing.GeneralLatencyTolerance);
  response.set_receivelatencytolerance(timing.ReceiveLatencyTolerance);
  response.set_stroketimetolerance(timing.StrokeTimeTolerance);
  response.set_minstroketime(timing.MinStrokeTime);
  response.set_connectionapi(std::string(core::Name(match::ConnectionAPI::ReliableUdp)));
  return response;
}

protos::CreateMatchResponse GameplayMatchRouter::ReceivedCreateMatch(
    const match::MatchmakingData& matchmaking) {
  const std::string& type = matchmaking.Match.MatchType;
  const auto create = [&] {
    if (type == match::MatchType::MatchTypeNormal || type == match::MatchType::MatchTypeBot ||
        type == match::MatchType::MatchTypeClubSlam)
      MetricsReporters::ReportCount("match_server_create.increment", {}, 1);
    const metagame::MetagameConfigCollection& configs = *_content.Configs;
    match::ServerMatch::Settings settings;
    settings.Match =
        match::MatchDataFactory::CreateServerMatchData(matchmaking, *configs.MatchesConfig, _settings.Region);
    settings.Bots = matchmaking.BotProfiles;
    settings.RemoteConfig = _environment.Server->GameplayRemoteConfig;
    settings.InputConfig = _settings.InputConfig;
    settings.Terrain = configs.TourConfig->GetTerrainTypeByTourId(settings.Match.TourId);
    settings.Services.Provide(std::make_shared<match::StuckMatchLimits>(_settings.StuckMatches));
    settings.Services.Provide(std::make_shared<match::ReplayCapture>(_settings.ReplayCapture));
    if (_settings.IsDevelopment) settings.Services.Provide(std::make_shared<match::ServerCheats>());
    if (_settings.ChangeMatch) _settings.ChangeMatch(settings);
    const auto match = core::Make<HostedMatch>(_environment, configs, _content, std::move(settings),
                                               _settings.Times, matchmaking.RoomIndex);
    Add(match);
    for (const int32_t bot : match->JoinBots()) _connections[bot] = match->MatchId();
  };
  return Create(matchmaking.Match.MatchId, NameOf(type), create);
}

protos::CreateMatchResponse GameplayMatchRouter::ReceivedCreateMinigameMatch(
    const match::MinigameCreateMatchArg& minigame) {
  const auto create = [&] {
    if (minigame.MinigameMatchType != "super_bullseye")
      throw core::Argument("there is no minigame \"" + minigame.MinigameMatchType + "\"");
    const auto match =
        core::Make<MinigameMatchServer>(_environment, minigame, _settings.MinigameDisconnectedTimeout);
    match->SetGame(match::CreateBullseyeServerMatch(_content, _environment.Server->GameplayRemoteConfig,
                                                    minigame, *match));
    Add(match);
  };
  return Create(minigame.MatchId, "Bullseye Match", create);
}

void GameplayMatchRouter::Add(MatchPtr match) {
  _matches[match->MatchId()] = match;
  _unjoined.insert(match->MatchId());
  OnMatchCreated(match->RoomIndex(), match->MatchId());
}

void GameplayMatchRouter::CancelMatchServer(const std::string& matchId) {
  if (IBaseGameplayMatchServer* match = Find(matchId)) match->CancelMatch();
}

void GameplayMatchRouter::CancelMatches() {
  for (const auto& [id, match] : _matches) match->CancelMatch();
}

void GameplayMatchRouter::DestroyMatchServer(const std::string& matchId) {
  const auto entry = _matches.extract(matchId);
  if (!entry) return;
  const logging::Scope log(entry.mapped()->LogContext());
  logging::Information("Match {matchId} is over", {matchId});
  if (_unjoined.erase(entry.key()) > 0 && !_settings.Address.empty())
    logging::Warning("Nobody has joined match {matchId}; players were sent to {address}",
                     {entry.key(), _settings.Address});
  MetricsReporters::ReportCount("match_server_destroy.increment", {}, 1);
  std::erase_if(_connections, [&](const auto& connection) {
    const auto& [id, matchId] = connection;
    if (matchId != entry.key()) return false;
    _spectators.erase(id);
    if (id > 0) _environment.Server->ConnectionPool().FindConnection(id)->SetInMatch(false);
    return true;
  });
  OnMatchDestroyed(entry.mapped()->RoomIndex(), entry.key());
}

// Connections

IBaseGameplayMatchServer* GameplayMatchRouter::Find(const std::string& matchId) const {
  const auto found = _matches.find(matchId);
  return found == _matches.end() ? nullptr : found->second.get();
}

const std::string& GameplayMatchRouter::FindMatchForConnection(int32_t connectionId) const {
  static const std::string none;
  const auto found = _connections.find(connectionId);
  return found == _connections.end() ? none : found->second;
}

match::MatchTags GameplayMatchRouter::GetTags(int32_t connectionId) const {
  const IBaseGameplayMatchServer* match = Find(FindMatchForConnection(connectionId));
  if (!match) return {};
  match::MatchTags tags = match->Tags();
  if (connectionId > 0) tags.AddLoggingTag("playerId", match->FindPlayerId(connectionId));
  return tags;
}

void GameplayMatchRouter::Enter(match::INetworkConnection& connection, const std::string& matchId) {
  _connections[connection.ConnectionId()] = matchId;
  connection.SetInMatch(true);
}

void GameplayMatchRouter::Leave(int32_t connectionId) {
  const auto binding = _connections.extract(connectionId);
  if (!binding) return;
  _spectators.erase(connectionId);
  if (IBaseGameplayMatchServer* match = Find(binding.mapped())) match->RemoveConnection(connectionId);
}

void GameplayMatchRouter::OnDisconnected(const std::shared_ptr<match::INetworkConnection>& connection) {
  Leave(connection->ConnectionId());
}

// After a loss of the network, players come with a new connection, while the old one still seems alive.
void GameplayMatchRouter::DropOldConnection(IBaseGameplayMatchServer& match, int32_t connectionId) {
  const std::string player = match.FindPlayerId(connectionId);
  const auto old = std::ranges::find_if(_connections, [&](const auto& other) {
    return other.first > 0 && other.first != connectionId && other.second == match.MatchId() &&
           match.FindPlayerId(other.first) == player;
  });
  if (player.empty() || old == _connections.end()) return;
  const int32_t id = old->first;
  Leave(id);
  _environment.Server->ConnectionPool().FindConnection(id)->SetInMatch(false);
}

// Messages

match::HandlerResult GameplayMatchRouter::JoinMatch(const NetworkMessage& message) {
  const auto join = message.ReadMessage<match::JoinMatchMessage>();
  const int32_t connection = message.Conn->ConnectionId();
  IBaseGameplayMatchServer* match = Find(join.MatchId);
  if (!match || !match->CanConnect(join.AccessToken)) {
    const std::string error = join.MatchId.empty() ? "Match ID is null" : kMatchNotFound;
    logging::Error(error + ": {matchId}", {join.MatchId});
    message.Conn->Send(GameplayMsg::JoinMatchError, match::GameplayErrorMessage(kNotFound, error));
    return {kNotFound, error};
  }
  // A player who is in another match, or has only watched this one so far, leaves that first.
  if (FindMatchForConnection(connection) != join.MatchId || match->FindPlayerId(connection).empty())
    Leave(connection);
  _isReached = true;
  _unjoined.erase(join.MatchId);
  match->AddConnection(join.AccessToken, connection);
  Enter(*message.Conn, join.MatchId);
  DropOldConnection(*match, connection);
  match->ReceivedJoinMatch(connection, join.ConsumableSuggestionEnabled);
  return {kSuccess, ""};
}

match::HandlerResult GameplayMatchRouter::JoinSpectatorMatch(const NetworkMessage& message) {
  const auto join = message.ReadMessage<match::JoinSpectatorMessage>();
  const int32_t connection = message.Conn->ConnectionId();
  IBaseGameplayMatchServer* match = Find(join.MatchId);
  const bool isFull = std::ssize(_spectators) >= _settings.MaxSpectators && !_spectators.contains(connection);
  if (!match || !match->CanBeWatched() || isFull) {
    logging::Error("Player couldn't join match {matchId} as spectator. Error: {errorCode}",
                   {join.MatchId, kNotFound});
    message.Conn->Send(GameplayMsg::JoinSpectatorMatchError,
                       match::GameplayErrorMessage(kNotFound, kMatchNotFound));
    return {kNotFound, kMatchNotFound};
  }
  // Games open a new connection for each match. Joining once more over the same one would only keep the
  // server busy, because it sends newcomers all states of a match.
  if (!FindMatchForConnection(connection).empty()) return {kForbidden, ""};
  match->AddSpectatorConnection(connection);
  Enter(*message.Conn, join.MatchId);
  _spectators.insert(connection);
  return {kSuccess, ""};
}

match::HandlerResult GameplayMatchRouter::HandOver(
    const NetworkMessage& message, std::string_view failure,
    const std::function<void(IBaseGameplayMatchServer&)>& take) {
  const std::string& matchId = FindMatchForConnection(message.Conn->ConnectionId());
  IBaseGameplayMatchServer* match = Find(matchId);
  if (!match) {
    logging::Error(std::string(failure) + " {matchId}. Error: {errorCode}", {matchId, kNotFound});
    return {kNotFound, kMatchNotFound};
  }
  take(*match);
  return {kSuccess, ""};
}

match::HandlerResult GameplayMatchRouter::PreparingMatch(const NetworkMessage& message) {
  const int32_t sender = message.Conn->ConnectionId();
  if (FindMatchForConnection(sender).empty()) return {kError, ""};
  return HandOver(message, "Error preparing for match", [&](auto& match) { match.PreparingMatch(sender); });
}

match::HandlerResult GameplayMatchRouter::ReadyForMatch(const NetworkMessage& message) {
  return HandOver(message, "Error getting ready for match",
                  [&](auto& match) { match.ReceivedReadyForMatch(message.Conn->ConnectionId()); });
}

match::HandlerResult GameplayMatchRouter::MatchRejoinCheck(const NetworkMessage& message) {
  return HandOver(message, "Error getting match started check",
                  [&](auto& match) { match.ReceiveMatchRejoinCheck(message.Conn->ConnectionId()); });
}

match::HandlerResult GameplayMatchRouter::Input(const NetworkMessage& message) {
  if (_spectators.contains(message.Conn->ConnectionId())) return {kForbidden, ""};
  return HandOver(message, "Error receiving inputs for match", [&](auto& match) {
    auto inputs = message.ReadMessage<match::InputMessage>();
    match.ReceivedInputs(message.Conn->ConnectionId(), inputs);
  });
}

match::HandlerResult GameplayMatchRouter::Equipped(const NetworkMessage& message) {
  const auto choice = message.ReadMessage<match::EquippingMessage>();
  IBaseGameplayMatchServer* match = Find(choice.MatchId);
  if (!match || !match->CanConnect(choice.AccessToken) ||
      !match->ReceivedEquipped(message.Conn->ConnectionId(), choice)) {
    logging::Error("Match {matchId} not found", {choice.MatchId});
    return {kNotFound, kMatchNotFound};
  }
  return {kSuccess, ""};
}

// Only development servers apply cheats.
match::HandlerResult GameplayMatchRouter::GameplayFeaturesCheat(const NetworkMessage& message) {
  const auto cheat = message.ReadMessage<match::GameplayFeaturesCheatMessage>();
  IBaseGameplayMatchServer* match = Find(cheat.MatchId);
  if (!match) {
    logging::Error("Match {matchId} not found.", {cheat.MatchId});
    return {kNotFound, "Match {matchId} not found."};
  }
  if (!match->CanConnect(cheat.AccessToken)) {
    logging::Error("You're not allowed to join the match {matchId}.", {cheat.MatchId});
    return {kForbidden, "You're not allowed to join the match {matchId}."};
  }
  match->ReceivedCheats(cheat);
  if (cheat.CancelMatch && _settings.IsDevelopment) match->CancelMatch();
  return {kSuccess, ""};
}

match::HandlerResult GameplayMatchRouter::Healthcheck(const NetworkMessage& message) {
  message.Conn->Send(GameplayMsg::Healthcheck, match::NullMessage());
  return {kSuccess, ""};
}

}  // namespace server
