#include "backend/backend.h"

#include <ranges>

#include "backend/bans.h"
#include "backend/call_printer.h"
#include "backend/channel_server.h"
#include "backend/client_version.h"
#include "backend/clubs/chat.h"
#include "backend/clubs/clubs.h"
#include "backend/events/season_end.h"
#include "backend/events/tournaments.h"
#include "backend/handlers/handlers.h"
#include "backend/http/country_service.h"
#include "backend/http/metrics_service.h"
#include "backend/http/object_storage.h"
#include "backend/http/time_service.h"
#include "backend/matches/matchmaker.h"
#include "backend/matches/room_scheduler.h"
#include "backend/platform/main_thread_gate.h"
#include "backend/platform/platform_services.h"
#include "backend/platform/snake_case.h"
#include "backend/remotes/remotes.h"
#include "backend/sent_json.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "foundation/security/storage_key.h"
#include "net/metagame/failure.h"

namespace backend {

using foundation::TarrowCodes;
using net::Frame;

// Masks what must not be printed: tokens, passwords, private messages and what identifies a device.
static json::Value WithoutSecrets(json::Value value) {
  if (!value.IsObject()) return value;
  const json::Value original = value;
  for (const auto& [key, member] : original.Members()) {
    std::string lower = key;
    std::ranges::transform(lower, lower.begin(), [](uint8_t c) { return std::tolower(c); });
    constexpr std::string_view kPrivate[] = {"adid", "fiu", "agerange", "message"};
    const bool isSecret = lower.find("token") != std::string::npos ||
                          lower.find("password") != std::string::npos ||
                          std::ranges::find(kPrivate, lower) != std::end(kPrivate);
    value.Set(key, isSecret ? json::Value("...") : WithoutSecrets(member));
  }
  return value;
}

// Returns a request's parameters for printing: without secrets, long values cut short.
static json::Value Printable(const json::Value& parameters) {
  constexpr size_t longest = 1 << 10;
  json::Value printable = WithoutSecrets(parameters);
  for (const auto& [key, value] : parameters.Members()) {
    const json::Value& parameter = printable[key];
    const std::string text = parameter.IsText() ? parameter.Text() : json::Write(parameter);
    if (text.size() > longest) printable.Set(key, text.substr(0, longest) + "...");
  }
  return printable;
}

static json::Value ParametersOf(const Frame& frame) try {
  const json::Value parameters = frame.body.empty() ? json::Value() : ParseSent(frame.body, frame.route);
  return parameters.IsObject() ? parameters : json::Object();
} catch (const core::Format& error) {
  throw Refusal(TarrowCodes::BadRequest, error.what());
}

// Fills in the object storage's key if the operator has chosen none.
static Options WithStorageKey(Options options) {
  if (foundation::StorageKey::FromSettings(options.storageAccessKey, options.storageSecretKey))
    return options;
  const auto own = foundation::StorageKey::ReadOrMake(options.data);
  options.storageAccessKey = own.access;
  options.storageSecretKey = own.secret;
  return options;
}

class Backend::Implementation {
 public:
  explicit Implementation(Options options)
      : _options(WithStorageKey(std::move(options))),
        _services(_options.data, _options.content, _options.stack, _options.waitsForDisk,
                  _options.checksRarely),
        _channel(
            _options.host, _options.port, _options.tls, _turns,
            [this](uint64_t session, uint32_t address, const Frame& frame) {
              OnFrame(session, address, frame);
            },
            [this](uint64_t session) { OnClosed(session); }),
        _roomScheduler(
            MakeRoomScheduler(_options.roomScheduler.host, _options.roomScheduler.port, _services.rooms)),
        _objectStorage(MakeObjectStorage(
            _options.objectStorage.host, _options.objectStorage.port, _options.data / "objects",
            {_options.storageAccessKey, _options.storageSecretKey}, _services.controls, _services.clock,
            _options.bundles, _options.content.parent_path() / "notifications")),
        _timeService(MakeTimeService(_options.time.host, _options.time.port, _services.clock)),
        _countryService(MakeCountryService(_options.country.host, _options.country.port)),
        _metricsService(MakeMetricsService(_options.metrics.host, _options.metrics.port, _printer)),
        _platformService(std::make_unique<HttpService>(
            _options.platform.host, _options.platform.port, [this](httplib::Server& server) {
              AddPlatformServices(server, _options.data, _options.content.parent_path(), _services.controls,
                                  _services.clock, _gate,
                                  {_objectStorage->Port(), _options.storageAccessKey,
                                   _options.storageSecretKey, core::Environment::ForGames("objectStorage")});
            })) {
    _services.documents.Begin([this] { CheckContent(_services); });
    StoreCycleLengths(_services);
    // Listening on loopback alone isn't enough: a proxy on this machine may forward others' requests.
    if (!_options.isForThisMachine || !_options.host.starts_with("127.") ||
        !_options.platform.host.starts_with("127."))
      _services.controls.OpenToOthers();
    if (_options.hasChat) StartChat();
    AddHandlers(_routes, _services, *_matchmaker);
    _services.push = [this](const std::string& playerId, const std::string& route,
                            const json::Value& payload) { Push(playerId, route, payload); };
    _services.sessionsOf = [this](const std::string& playerId) { return GameSessionsOf(playerId); };
    if (_options.discovery) JoinCluster();
  }

  ~Implementation() {
    core::Guarded("Saving the last changes", [&] { _services.Commit(); });
    _gate->Close();  // otherwise the web services' threads would wait for this one
  }

  uint16_t Port() const { return _channel.Port(); }
  uint16_t RoomSchedulerPort() const { return _roomScheduler->Port(); }
  uint16_t ObjectStoragePort() const { return _objectStorage->Port(); }
  uint16_t MetricsPort() const { return _metricsService->Port(); }
  uint16_t TimePort() const { return _timeService->Port(); }
  uint16_t CountryPort() const { return _countryService->Port(); }
  uint16_t PlatformPort() const { return _platformService->Port(); }
  Services& GetServices() { return _services; }
  void Update() {  // if one step fails, the others still run
    core::Guarded("Finding matches", [&] { _matchmaker->Update(); });
    if (_chat) core::Guarded("Starting the chat again", [&] { _chat->Revive(); });
    _channel.LimitStrangers(_services.controls.MaxAnonymousConnections(2000),
                            _services.controls.MaxAnonymousConnections(INT64_MAX));
    if (std::exchange(_lastSecond, _services.clock.Now()) == _services.clock.Now()) return;
    core::Guarded("Telling of tournaments", [&] { PushSettledRounds(); });
    core::Guarded("Ending the grand tour's season", [&] { _seasonEnd.Update(); });
    // Each change picks up edited documents first. This empty one does so even while no requests come.
    core::Guarded("Looking for documents", [&] { _services.Change([] { return true; }); });
    for (const std::string& id : _services.players.TakeMarkedAsDeleted())
      core::Guarded("Deleting an account", [&] { Delete(id); });
    for (const std::string& id : _services.players.TakeWithEditedAccess())
      core::Guarded("Ending a player's logins", [&] { EndLogins(id); });
    _services.documents.Forget(_services.clock.Steady());
    core::Guarded("Keeping the documents", [&] { _services.documents.Keep(); });
    _services.players.Forget([&](const std::string& id) { return _sessionsOf.contains(id); });
  }

 private:
  void StartChat() {
    const json::Value versions = _services.documents.Content("client_versions");
    // Asks the database itself: summaries don't show yet what operators have edited while the back end was
    // off, and loading thousands of players would take too long.
    const auto clubOf = [this](const std::string& playerId) {
      Player player{playerId, {}};
      _services.database.Run(
          "SELECT iif(json_valid(document), json_object('clubId', json_extract(document, '$.clubId'), "
          "'ban', json_extract(document, '$.ban')), 'null') FROM players WHERE id = ?",
          {playerId}, [&](const Database::Row& row) { player.data = json::Parse(row.Text(0), playerId); });
      return IsBanned(player, _services.clock) ? "" : ClubIdOf(player);
    };
    _chat =
        std::make_unique<Chat>(_options.data / "chat", _options.chat, _options.chatHistory, _services.clock,
                               !IsOlderVersion("1.0.0", versions.At("required").Text()), clubOf);
    _services.chat = _chat.get();
  }

  void Delete(const std::string& playerId) {
    _services.Change([&] {
      if (Player* const player = _services.players.Find(playerId)) DeleteAccount(_services, *player);
      return true;
    });
  }

  // Ends a player's logins to the chat, and the connections' logins whose access token opens no account any
  // more. Games that may still log in do so by themselves.
  void EndLogins(const std::string& playerId) {
    if (_chat) _chat->RevokeAccess(playerId);
    const auto sessions = _sessionsOf.find(playerId);
    if (sessions == _sessionsOf.end()) return;
    for (const uint64_t id : std::set(sessions->second)) {
      const Session& session = _sessions.at(id);
      if (_services.players.FindByToken(session.accessToken)) continue;
      const bool isPlatformClient = session.isPlatformClient;
      OnClosed(id);  // the connection itself stays, as one without login
      _sessions[id].isPlatformClient = isPlatformClient;
    }
  }

  // Joins the cluster, where match servers find this back end and it finds them.
  void JoinCluster() {
    RegisterRemotes(_cluster, _services, *_matchmaker);
    const json::Value metadata = json::Object({{"stack", _options.stack}});
    _cluster.Initialize(_options.nats, *_options.discovery,
                        {_options.serverId, "metagame", json::Write(metadata), _options.host},
                        cluster::NativeLogLevel::Warn,
                        [this](cluster::ServiceDiscoveryAction action, const cluster::Server& server) {
                          _matchmaker->OnServer(action, server);
                        });
  }

  void Push(const std::string& playerId, const std::string& route, const json::Value& payload) {
    const auto sessions = _sessionsOf.find(playerId);
    if (sessions == _sessionsOf.end()) return;
    // A push must not overtake answers that still wait for their changes to be saved.
    _services.WhenSaved([this, ids = sessions->second, route, payload] {
      for (const uint64_t id : ids) {
        const auto session = _sessions.find(id);
        const bool isPlatformClient = session != _sessions.end() && session->second.isPlatformClient;
        _channel.Send(id, {Frame::Kind::Push, 0, route,
                           json::Write(isPlatformClient ? ToSnakeCase(payload) : payload)});
      }
    });
  }

  // Returns the connections of a player's open games, the latest first.
  std::vector<const Session*> GameSessionsOf(const std::string& playerId) const {
    std::vector<const Session*> games;
    if (const auto sessions = _sessionsOf.find(playerId); sessions != _sessionsOf.end())
      for (const uint64_t id : sessions->second | std::views::reverse)
        if (const Session& session = _sessions.at(id); !session.isPlatformClient) games.push_back(&session);
    return games;
  }

  // When a round of a tournament is settled, all clients are told, and ask how it ended.
  void PushSettledRounds() {
    const int64_t settled = Tournaments::CountSettledRounds(_services);
    if (std::exchange(_settledRounds, settled).value_or(settled) != settled)
      PushToAll("tournament.roundQualification");
  }

  // Spreads the pushes over time, because each game asks for all changes as soon as it gets one.
  void PushToAll(const char* route) {
    constexpr double pause = 0.02;
    double delay = 0;
    for (const auto& [id, session] : _sessions) {
      if (session.isPlatformClient) continue;
      _channel.Send(id, {Frame::Kind::Push, 0, route, "{}"}, delay);
      delay += pause;
    }
  }

  void OnClosed(uint64_t id) {
    const auto session = _sessions.extract(id);
    if (!session) return;
    const std::string& player = session.mapped().playerId;
    MoveSession(id, player, "");
    // The player may be back already, on another connection.
    if (!session.mapped().isPlatformClient && _services.sessionsOf(player).empty())
      _matchmaker->Leave(player);
    _seasonEnd.End(player);
  }

  // Moves a connection from one player to another. An empty id means nobody.
  void MoveSession(uint64_t session, const std::string& former, const std::string& playerId) {
    if (former == playerId) return;
    if (const auto sessions = _sessionsOf.find(former); sessions != _sessionsOf.end()) {
      sessions->second.erase(session);
      if (sessions->second.empty()) _sessionsOf.erase(sessions);
    }
    if (playerId.empty()) return;
    _sessionsOf[playerId].insert(session);
    _channel.Trust(session, playerId);
  }

  void OnFrame(uint64_t id, uint32_t address, const Frame& frame) {
    Session& session = _sessions[id];
    session.id = id;
    session.address = address;
    if (frame.kind == Frame::Kind::Handshake) return LogIn(session, frame);
    const json::Value control = WithTimes(_services.controls.Answer(frame.route), _services.clock);
    const std::string former = session.playerId;
    json::Value answer = Answer(session, frame, control);
    if (session.playerId != former) _seasonEnd.End(former);
    if (frame.kind != Frame::Kind::Request || control["silent"] == json::Value(true)) return;
    answer.Remove("delay");
    const json::Value& delay = control["delay"];
    SendWhenSaved(session, frame.id, answer, delay.IsNumber() ? delay.Real() : 0);
  }

  // Serves a request, or returns the answer that an operator has set for it in `control`. Exceptions become
  // answers, too.
  json::Value Answer(Session& session, const Frame& frame, const json::Value& control) {
    json::Value parameters = json::Object(), answer;
    try {
      parameters = ParametersOf(frame);
      if (session.isPlatformClient) parameters = FromSnakeCase(parameters);
      answer = control.Contains("code")
                   ? control
                   : _services.ChangeInBatch([&] { return Serve(session, frame.route, parameters); });
    } catch (const Refusal& refusal) {
      answer = json::Object({{"code", refusal.code}, {"msg", refusal.what()}});
      if (!refusal.payload.IsNull()) answer.Set("payload", refusal.payload);
    } catch (const std::exception& error) {
      logging::Error(error, "{route} has failed", {frame.route});
      answer = json::Object({{"code", TarrowCodes::Internal}, {"msg", error.what()}});
    }
    _printer.Print(CrowdOf(session.address, session.playerId), [&] {
      return json::Object({{"time", Clock::ToText(_services.clock.Now())},
                           {"route", frame.route},
                           {"player", session.playerId},
                           {"parameters", Printable(parameters)},
                           {"code", answer["code"]}});
    });
    return answer;
  }

  void SendWhenSaved(const Session& session, uint32_t request, const json::Value& answer, double delay) {
    const auto write = [request, isPlatformClient = session.isPlatformClient](const json::Value& answer) {
      return isPlatformClient ? BareAnswer(request, answer)
                              : Frame{Frame::Kind::Response, request, "", json::Write(answer)};
    };
    const auto send = [this, id = session.id, delay](Frame frame) {
      _channel.Send(id, std::move(frame), delay);
    };
    // Serialized now, while the answer is in the processor's cache: other requests come before it is saved.
    _services.WhenSaved(
        [send, written = write(answer)]() mutable { send(std::move(written)); },
        [send, write] {
          send(write(json::Object({{"code", TarrowCodes::Internal}, {"msg", "nothing could be saved"}})));
        });
  }

  // The platform's clients log in with their handshake. Without a valid token, their requests are refused.
  void LogIn(Session& session, const Frame& frame) {
    const json::Value options = ParseSent(frame.body, "handshake");
    if (!options["accountID"].IsText()) return;
    session.isPlatformClient = true;
    _services.Change([&] {
      const json::Value& token = options["securityToken"];
      const Player* player = token.IsText() ? _services.players.UseToken(token.Text()) : nullptr;
      if (!player || player->id != options["accountID"].Text()) return false;
      MoveSession(session.id, std::exchange(session.playerId, player->id), player->id);
      session.accessToken = token.Text();
      return true;
    });
  }

  static Frame BareAnswer(uint32_t request, const json::Value& answer) {
    if (net::IsSuccess(answer["code"].Text()))
      return {Frame::Kind::Response, request, "", json::Write(ToSnakeCase(answer["payload"]))};
    const json::Value error = json::Object(
        {{"code", answer["code"]}, {"msg", answer["msg"]}, {"metadata", ToSnakeCase(answer["payload"])}});
    return {Frame::Kind::Error, request, "", json::Write(error)};
  }

  json::Value Serve(Session& session, std::string route, json::Value parameters) {
    if (session.isPlatformClient && session.playerId.empty())
      throw Refusal(TarrowCodes::Unauthorized, "log in first");
    ReplaceDeletedAccount(route, parameters);
    const bool hasToken = Identify(session, route, parameters);
    LeaveDeletedAccount(session, route);
    const std::string asker = session.playerId;
    Player* const player = _services.players.Find(asker);
    if (player) _services.Admit(*player);
    const Documents::Reading reading(_services.documents, session.documents ? *session.documents
                                                          : player          ? DocumentsVersionOf(*player)
                                                                            : "");
    const json::Value payload = AnswerOnce(player, parameters, [&] {
      // Unknown routes get an empty success, because a refusal would make clients restart.
      const auto* handler = _routes.Find(route);
      return handler ? (*handler)({session, player, parameters}) : json::Object();
    });
    MoveSession(session.id, asker, session.playerId);  // the request may have created an account
    if (hasToken || session.playerId != asker) _gate->Remember(session.accessToken, session.playerId);
    if (player && route != kHealthCheck) NoteVisit(*player);
    return json::Object({{"code", TarrowCodes::OK}, {"payload", payload}});
  }

  // A device whose account was deleted asks for a new account instead of logging in.
  void ReplaceDeletedAccount(std::string& route, json::Value& parameters) {
    if (route != kLogin) return;
    for (const char* key : kTokenKeys) {
      if (!_services.players.BelongedToDeletedAccount(json::ToText(parameters[key]))) continue;
      parameters.Remove(key);
      route = kCreation;
      return;
    }
  }

  // Players and operators may delete an account while games have it open. Refusals make these games restart
  // and log in. Until then, their sessions stay with the deleted account: support may have moved its token to
  // another account, which these games don't show yet.
  void LeaveDeletedAccount(Session& session, const std::string& route) {
    if (session.playerId.empty() || route == kHealthCheck) return;  // games don't restart if it is refused
    const Player* const player = _services.players.Find(session.playerId);
    if (!player || !player->data.Contains("deletedAt")) return;
    if (route != kCreation) throw Refusal(TarrowCodes::Unauthorized, "the account was deleted");
    MoveSession(session.id, std::exchange(session.playerId, ""), "");
    session.accessToken.clear();
  }

  // Gives the session to the player whose access token is in the request, as nothing else identifies players.
  // Without a token, returns false and leaves the session as it is.
  bool Identify(Session& session, const std::string& route, const json::Value& parameters) {
    bool hasToken = false;
    for (const char* key : kTokenKeys) {
      const json::Value& token = parameters[key];
      if (!token.IsText() || token.Text().empty()) continue;
      const Player* player = _services.players.UseToken(token.Text());
      if (!player) throw Refusal(TarrowCodes::Unauthorized, "unknown access token");
      // Support may have moved the token to another account. An open game switches to it at its next login.
      const bool isLogin = session.playerId.empty() || route == kLogin;
      if (isLogin || session.accessToken != token.Text())
        MoveSession(session.id, std::exchange(session.playerId, player->id), player->id);
      session.accessToken = token.Text();
      hasToken = true;
    }
    return hasToken;
  }

  // Clients repeat some requests if the connection broke before the answer. These take effect only once, and
  // get the same answer again, even if the player has asked for something on another device meanwhile.
  static json::Value AnswerOnce(Player* player, const json::Value& parameters,
                                const std::function<json::Value()>& answer) {
    constexpr size_t uuid = 36;
    constexpr size_t mostFormer = 5;  // enough for what other devices ask for until the connection is back
    const json::Value& requestId = parameters["requestId"];
    if (!player || !requestId.IsText() || requestId.Text().size() != uuid) return answer();
    const json::Value former = player->data["formerAnswers"];
    json::Value known = json::Array({player->data["lastAnswer"]});  // the latest first
    for (size_t i = 0; i < former.Size() && known.Size() < mostFormer; ++i) known.Add(former[i]);
    for (const json::Value& each : known.Items())
      if (each["requestId"] == requestId) return each["payload"];
    const json::Value payload = answer();
    if (!IsKeepable(payload)) return payload;
    player->data.Set("lastAnswer", json::Object({{"requestId", requestId}, {"payload", payload}}));
    player->data.Set("formerAnswers", IsKeepable(known) ? known : json::Array());
    return payload;
  }

  // All requests count as visits, so that only players who were really away get the welcome-back gift. Health
  // checks don't, because games send them even while nobody plays.
  void NoteVisit(Player& player) const {
    constexpr int64_t day = 86'400;
    const json::Value& last = player.data["lastLogin"];
    if (!last.IsNumber() || _services.clock.Now() - last.Int() > day)
      player.data.Set("lastLogin", _services.clock.Now());
  }

  static constexpr const char *kLogin = "metagame.playerHandler.authenticate",
                              *kCreation = "metagame.playerHandler.create",
                              *kHealthCheck = "connector.healthCheckHandler.healthCheck";
  static constexpr const char* kTokenKeys[] = {"accessToken", "AccessToken"};  // clients use both

  const Options _options;
  Services _services;
  Routes _routes;
  const std::shared_ptr<FairQueue> _turns = std::make_shared<FairQueue>();
  const std::shared_ptr<MainThreadGate> _gate = std::make_shared<MainThreadGate>(_services, _routes, _turns);
  CallPrinter _printer{_options.print};
  std::map<uint64_t, Session> _sessions;
  std::unordered_map<std::string, std::set<uint64_t>> _sessionsOf;  // by player
  ChannelServer _channel;
  std::unique_ptr<HttpService> _roomScheduler, _objectStorage, _timeService, _countryService, _metricsService,
      _platformService;
  std::unique_ptr<Chat> _chat;
  cluster::TarrowCluster _cluster;
  const std::shared_ptr<Matchmaker> _matchmaker = core::Make<Matchmaker>(_services, _cluster);
  int64_t _lastSecond = 0;
  std::optional<int64_t> _settledRounds;  // number of settled tournament rounds at the last count
  SeasonEnd _seasonEnd{_services, [this](const std::string& id) { return _sessionsOf.contains(id); }};
};

Backend::Backend(Options options) : _implementation(std::make_unique<Implementation>(std::move(options))) {}
Backend::~Backend() = default;

uint16_t Backend::Port() const { return _implementation->Port(); }
uint16_t Backend::RoomSchedulerPort() const { return _implementation->RoomSchedulerPort(); }
uint16_t Backend::ObjectStoragePort() const { return _implementation->ObjectStoragePort(); }
uint16_t Backend::MetricsPort() const { return _implementation->MetricsPort(); }
uint16_t Backend::TimePort() const { return _implementation->TimePort(); }
uint16_t Backend::CountryPort() const { return _implementation->CountryPort(); }
uint16_t Backend::PlatformPort() const { return _implementation->PlatformPort(); }
void Backend::Update() { _implementation->Update(); }
Services& Backend::GetServices() { return _implementation->GetServices(); }

}  // namespace backend
