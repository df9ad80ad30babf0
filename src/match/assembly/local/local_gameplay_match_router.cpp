/*
 * Stands in for the network between clients and a match server in the same process. Messages that
 * arrive through the loopback become calls to the match server, and its answers go back as
 * deferred packets. The handlers are installed for the router's whole lifetime, but until there is
 * a match server, only health checks are answered. AddBots and ReportResult don't test for one, so
 * they may be called only once it exists.
 */
#include "match/assembly/local/local_gameplay_match_router.h"

#include "match/netcode/input_message.h"
#include "match/netcode/local/loopback.h"
#include "match/netcode/messages/join_messages.h"
#include "match/netcode/messages/null_message.h"

namespace match {

namespace {

// Serves both to install and to remove the handlers, so the two can't diverge. A code added here
// also needs a case in Receive, or its message would be read as an input.
constexpr GameplayMsg kHandled[] = {GameplayMsg::JoinMatch,
                                    GameplayMsg::JoinSpectatorMatch,
                                    GameplayMsg::PreparingMatch,
                                    GameplayMsg::ReadyForMatch,
                                    GameplayMsg::Input,
                                    GameplayMsg::GameplayFeaturesCheat,
                                    GameplayMsg::MatchRejoinCheck,
                                    GameplayMsg::Healthcheck};

}  // namespace

LocalGameplayMatchRouter::LocalGameplayMatchRouter(std::shared_ptr<Loopback> loopback,
                                                   LocalMatchReport report)
    : _loopback(std::move(loopback)), _report(std::move(report)) {
  for (const GameplayMsg code : kHandled) {
    // The handler captures this router, so it must not outlive it; the destructor removes it.
    _loopback->ServerHandlers.Set(code, [this, code](const NetworkMessage& message) {
      const int32_t sender = message.Conn->ConnectionId();
      if (code == GameplayMsg::Healthcheck)
        Send({code, NullMessage()}, {&sender, 1});
      else if (_matchServer)
        Receive(code, sender, message);
      // Sent even if the message was dropped for lack of a match server.
      return HandlerResult(200, "");
    });
  }
}

LocalGameplayMatchRouter::~LocalGameplayMatchRouter() {
  for (const GameplayMsg code : kHandled) _loopback->ServerHandlers.Remove(code);
}

// Bots send no messages, so their connection and their join are made here. The connection must be
// added first, because ReceivedJoinMatch identifies the player by it alone.
void LocalGameplayMatchRouter::AddBots() {
  for (const PlayerGameplayProfile* profile : _matchServer->Match().Profiles()) {
    if (!profile->IsBot()) continue;
    const int32_t connection = _loopback->ConnectionPool.CreateBotConnection()->ConnectionId();
    _matchServer->AddConnection(profile->Id, connection);
    _matchServer->ReceivedJoinMatch(connection, false);
  }
}

void LocalGameplayMatchRouter::Receive(GameplayMsg code, int32_t sender, const NetworkMessage& message) {
  switch (code) {
    case GameplayMsg::JoinMatch: return Join(sender, message.ReadMessage<JoinMatchMessage>().AccessToken);
    case GameplayMsg::JoinSpectatorMatch: return _matchServer->AddSpectatorConnection(sender);
    case GameplayMsg::PreparingMatch: return _matchServer->PreparingMatch(sender);
    case GameplayMsg::ReadyForMatch:
      _matchServer->ReceivedReadyForMatch(sender);
      return _matchServer->ForceStart();  // bots are always ready
    case GameplayMsg::MatchRejoinCheck: return _matchServer->ReceiveMatchRejoinCheck(sender);
    case GameplayMsg::GameplayFeaturesCheat: return;  // ignored: only development servers apply cheats
    // Input is the only code that gets here: the handler answers Healthcheck itself, and the other
    // codes have cases above.
    default: auto inputs = message.ReadMessage<InputMessage>(); _matchServer->ReceivedInputs(sender, inputs);
  }
}

void LocalGameplayMatchRouter::Join(int32_t connectionId, const std::string& accessToken) {
  const PlayerGameplayProfile* profile = _matchServer->FindByToken(accessToken);
  // An unknown token is answered to its sender alone, and no connection is added to the match.
  if (!profile) {
    Send({GameplayMsg::JoinMatchError, GameplayErrorMessage(404, "Match not found")}, {&connectionId, 1});
    return;
  }
  _matchServer->AddConnection(profile->Id, connectionId);
  _matchServer->ReceivedJoinMatch(connectionId, false);  // false: local matches offer no strings
}

void LocalGameplayMatchRouter::Send(const Packet& packet, std::span<const int32_t> connectionIds) {
  // Nothing may reach a client in the step that sent it, so packets are deferred here and in the connection.
  for (const int32_t id : connectionIds) {
    if (id == 0) continue;  // bots
    // The connection is looked up now and the packet is copied, since the packet may be gone when
    // the deferred call runs. The ids are read only during this loop, so callers may pass the
    // address of a local variable.
    _loopback->Defer(
        [connection = _loopback->ConnectionPool.FindConnection(id), packet] { connection->Send(packet); });
  }
}

// Hands `answered` on to the report function, which is then responsible for calling it.
void LocalGameplayMatchRouter::ReportResult(const MatchResult& result,
                                            std::function<void(std::optional<MatchEndedMessage>)> answered) {
  _report(_matchServer->Match(), result, std::move(answered));
}

}  // namespace match
