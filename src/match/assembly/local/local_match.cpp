/*
 * Runs a match server and a client in one process, joined by a loopback whose messages wait in a
 * queue. On each frame, the pass updates the server and then delivers what is queued. Connect
 * starts the pass, joins as the player or a spectator, and starts the match only after the caller
 * has built its side; Run starts the pass alone. Callbacks can destroy the match, so the code
 * tests a Ref to itself after them.
 */
#include "match/assembly/local/local_match.h"

#include "engine/core/frame.h"
#include "engine/core/guard.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "match/assembly/local/local_match_results.h"
#include "match/model/match_type.h"
#include "match/netcode/local/local_game_client.h"
#include "match/netcode/messages/join_messages.h"
#include "match/netcode/messages/prepare_match_message.h"
#include "match/simulation/config/content_reader.h"
#include "metagame/model/metagame_config_collection.h"

namespace match {

LocalMatchContent LocalMatchContent::Load(
    const std::filesystem::path& content,
    std::shared_ptr<const configuration::IRuntimeConfiguration> configuration) {
  const auto server = ServerMatchContent::Load(content, std::move(configuration));
  return {server, server.Configs->ItemsConfig, server.Configs->TourConfig};
}

// The initializers read the settings before the body moves them into CreateMatch. The members
// depend on one another in the order of their declaration: queue, loopback, router, then server
// and client.
LocalMatch::LocalMatch(const ServerMatchContent& content, ServerMatch::Settings settings,
                       LocalMatchReport report)
    : _remoteConfig(settings.RemoteConfig),
      _terrain(settings.Terrain),
      _isReplay(settings.Kind != ServerMatchKind::Tour),
      _later(std::make_shared<std::vector<std::function<void()>>>()),
      _loopback(core::Make<Loopback>([later = std::weak_ptr(_later)](std::function<void()> action, float) {
        // The float is ignored: messages wait for a pass and are not handled inside the call that
        // sends them.
        if (const auto queue = later.lock()) queue->push_back(std::move(action));
      })),
      _router(core::Make<LocalGameplayMatchRouter>(_loopback,
                                                   report ? std::move(report) : OfflineMatchResults())),
      _server(core::Make<GameplayMatchServer>(_router, MatchServerTimes())),
      _client(core::Make<GameplayClient>(ConnectionInfo(), std::make_shared<LocalGameClient>(_loopback))) {
  _server->CreateMatch(content, std::move(settings));
  _router->Setup(*_server);
  if (!_isReplay) _router->AddBots();
}

LocalMatch::~LocalMatch() { _server->CancelMatch(); }

void LocalMatch::Run() {
  _pass = core::Frame::Add(core::Phase::Animate, "local match", [this] { RunPass(); });
}

void LocalMatch::Connect(std::function<void(const MatchData&)> prepared) {
  Run();
  const core::Ref<LocalMatch> self(this);
  auto joined = [self, prepared = std::move(prepared)](const PrepareMatchMessage& message) {
    if (!self) return;
    // This is a copy. The seed and delay from the message go to the client's side, and the
    // server's match stays as it is.
    MatchData match = self->_server->Match();
    match.Seed = message.Seed;
    match.Delay = message.StartDelay;
    prepared(match);
    if (self) self->_server->ForceStart();
  };
  const auto refused = [](const GameplayErrorMessage& error) {
    logging::Error("Local match didn't connect to local server. {message}", {error.Message});
  };
  if (_isReplay)
    _client->ConnectAsSpectator(std::move(joined), refused);
  else
    _client->Connect(_server->Match().P1.AccessToken, nullptr, std::move(joined), refused, true);
}

ClientMatch::Settings LocalMatch::ClientSettings(const MatchData& match) const {
  // A replay takes precedence over the match type, so a recorded boss match gets Replay, not
  // BossMode.
  return {.Match = match,
          .PublicId = match.P1.PlayerId,
          .Client = _client,
          .RemoteConfig = _remoteConfig,
          .Terrain = _terrain,
          .Kind = _isReplay                                         ? ClientMatchKind::Replay
                  : match.MatchType == MatchType::MatchTypeBossMode ? ClientMatchKind::BossMode
                                                                    : ClientMatchKind::Tour,
          .IsLocal = true};
}

void LocalMatch::RunPass() {
  const core::Ref<LocalMatch> self(this);
  _server->Update(core::Time::Delta());
  // The exchange empties the queue first, so messages queued by these actions wait for the next
  // pass instead of growing the vector being walked. It also keeps the actions alive if one of
  // them destroys the match.
  for (const auto& action : std::exchange(*_later, {})) {
    if (!self) return;
    core::Guarded("a local match's message", action);
  }
}

}  // namespace match
