/*
 * Sits between the network server and the message handlers registered here. Initialize subscribes
 * to the network events and then listens; after that, each Update lets the network server deliver
 * what has come in and reports the counts gathered meanwhile. RegisterHandler wraps a handler so
 * that its results are counted and its refusals add up by connection. The error callbacks share
 * these refusal counts and raise them to the limit at once; the end of a connection drops them.
 */
#include "server/host/gameplay_server.h"

#include "foundation/metrics/metrics_reporters.h"
#include "platform/modules/enrichers.h"

namespace server {

using foundation::MetricsReporters;
using match::GameplayMsg;
using match::HandlerResult;
using match::MatchTags;
using match::NetworkingError;
using match::NetworkMessage;

GameplayServer::GameplayServer(std::shared_ptr<match::IServer> server,
                               match::NetworkingConfig connectionConfig,
                               const match::GameplayRemoteConfig& remoteConfig)
    : ConnectionConfig(std::move(connectionConfig)),
      GameplayRemoteConfig(remoteConfig),
      _server(std::move(server)) {
  // Reads the member, because the constructor's parameter has already been moved from.
  _server->Configure(ConnectionConfig);
}

void GameplayServer::Initialize(int32_t port) {
  _server->OnConnectedHandler.Add<&GameplayServer::OnConnected>(this);
  _server->OnConnectErrorHandler.Add<&GameplayServer::OnConnectError>(this);
  _server->OnDisconnectedHandler.Add<&GameplayServer::OnDisconnected>(this);
  _server->OnDataErrorHandler.Add<&GameplayServer::OnDataError>(this);
  _server->OnUnknownMessageTypeErrorHandler.Add<&GameplayServer::OnUnknownMessageType>(this);
  // Comes last, so that the callbacks above are in place before the first connection.
  if (!_server->Listen(port))
    throw core::InvalidOperation("can't listen on UDP port " + std::to_string(port) +
                                 ": another program has it, or it is reserved");
}

void GameplayServer::Update() {
  // An exception cuts this network update short but doesn't reach the caller, and what was counted
  // before it is still reported.
  try {
    _server->Update();
  } catch (const std::exception& error) {
    logging::Error(error, "Error on gameplay server update");
  }
  ReportHandled();
}

void GameplayServer::ReportHandled() {
  // The exchange empties the map before the first report, so each update counts from zero. Three
  // equal messages from connection 7 make one entry and one report with the value 3.
  for (auto& [handled, count] : std::exchange(_handled, {})) {
    count.tags.AddTag("messageType", std::string(GetMsgName(handled.code)));
    count.tags.AddTag("statusCode", std::to_string(handled.status));
    count.tags.AddTag("error", handled.error);
    MetricsReporters::ReportCount("vessa_game_handlers", count.tags.MetricTags,
                                  static_cast<double>(count.messages));
  }
}

void GameplayServer::CountHandled(const Handled& handled) {
  const auto [count, isFirst] = _handled.try_emplace(handled);
  // Tags are looked up just for the first of equal messages, and after its handler ran, so they
  // show what the handler changed.
  if (isFirst) count->second.tags = TagsFor(handled.connection);
  ++count->second.messages;
}

void GameplayServer::DisconnectAllClients() { _server->DisconnectAllConnections(); }

void GameplayServer::Stop() {
  DisconnectAllClients();
  _server->Stop();
}

void GameplayServer::SetupMatchTags(TagsOf getTags) {
  _getTags = std::move(getTags);
  ConnectionPool().SetupMatchTags(_getTags);
}

bool GameplayServer::IsIgnored(int32_t connection) const {
  const auto refusals = _refusals.find(connection);
  return refusals != _refusals.end() && refusals->second >= kMaxRefusals;
}

void GameplayServer::RegisterHandler(GameplayMsg code, Handler handler) {
  const auto counted = [this, code, handler = std::move(handler)](const NetworkMessage& message) {
    constexpr int32_t firstError = 400, tooMany = 429;
    const int32_t connection = message.Conn->ConnectionId();
    HandlerResult result(tooMany, "");
    // The 20th refusal in a row still comes from the handler; the next message gets 429 without
    // reaching it. A success before that resets the count. Afterwards only a disconnection does,
    // as no handler runs that could succeed.
    if (!IsIgnored(connection)) {
      result = handler(message);
      if (result.first < firstError)
        _refusals.erase(connection);
      else
        ++_refusals[connection];
    }
    CountHandled({connection, code, result.first, result.second});
    return result;
  };
  _server->RegisterHandler(code, counted);
}

void GameplayServer::Send(const match::Packet& packet, std::span<const int32_t> connectionIds) {
  for (const int32_t id : connectionIds) _server->FindConnection(id)->Send(packet);
}

void GameplayServer::OnConnected(ConnectionPtr connection) {
  MatchTags tags = TagsFor(connection->ConnectionId());
  tags.AddTag("status", "success");
  MetricsReporters::ReportCount("game_player_connected", tags.MetricTags, 1);
}

void GameplayServer::OnConnectError(int32_t connectionId, const NetworkingError& error) {
  MatchTags tags = TagsFor(connectionId);
  tags.AddTag("status", "error");
  tags.AddTag("code", std::to_string(error.Code));
  MetricsReporters::ReportCount("game_player_connected", tags.MetricTags, 1);
  const platform::FieldEnricher enricher(tags.LoggingTags);
  const logging::Scope scope(enricher);
  logging::Error("OnConnectError {msg}", {error.Message});
}

void GameplayServer::OnDisconnected(ConnectionPtr connection) {
  // A later connection with the same id must not inherit the refusals.
  _refusals.erase(connection->ConnectionId());
  // Counted before the handler below, which forgets the connection's match.
  MatchTags tags = TagsFor(connection->ConnectionId());
  tags.AddTag("status", "success");
  MetricsReporters::ReportCount("game_player_disconnected", tags.MetricTags, 1);
  connection->ReportDisconnectedMetrics(tags.MetricTags);
  OnDisconnectedHandler(connection);
}

void GameplayServer::OnDataError(ConnectionPtr connection, const NetworkingError& error) {
  // The first data error sets the limit below, so later ones from this connection end here without
  // another report or log line.
  if (IsIgnored(connection->ConnectionId())) return;
  if (const int32_t id = connection->ConnectionId(); id != 0)  // 0: an error of the socket itself
    _refusals[id] = kMaxRefusals;                              // ignores further data from this connection
  MatchTags tags = TagsFor(connection->ConnectionId());
  tags.AddTag("code", std::to_string(error.Code));
  MetricsReporters::ReportCount("game_data_error", tags.MetricTags, 1);
  const platform::FieldEnricher enricher(tags.LoggingTags);
  const logging::Scope scope(enricher);
  logging::Error("OnDataError {msg}", {error.Message});
  connection->Disconnect();  // no client of ours sends that
}

void GameplayServer::OnUnknownMessageType(ConnectionPtr connection, const NetworkingError& error) {
  if (!_getTags) return;  // there is no router yet, so every type is unknown
  if (IsIgnored(connection->ConnectionId())) return;
  // Set before disconnecting, so that messages still arriving from this connection are answered
  // with 429.
  _refusals[connection->ConnectionId()] = kMaxRefusals;
  const MatchTags tags = TagsFor(connection->ConnectionId());
  // The error's code serves as message type and as status: type 57 is counted with code 57 and
  // status 57.
  CountHandled(
      {connection->ConnectionId(), static_cast<GameplayMsg>(error.Code), error.Code, "unknown_message_type"});
  const platform::FieldEnricher enricher(tags.LoggingTags);
  const logging::Scope scope(enricher);
  logging::Error("Unknown message type received by game server");
  connection->Disconnect();
}

}  // namespace server
