#include "backend/backend.h"

#include <ranges>

#include "backend/call_printer.h"
#include "backend/channel_server.h"
#include "backend/client_version.h"
#include "backend/clubs/chat.h"
#include "backend/events/tournaments.h"
#include "backend/handlers/handlers.h"
#include "backend/http/country_service.h"
#include "backend/http/metrics_service.h"
#include "backend/http/object_storage.h"
#include "backend/http/time_service.h"
#include "backend/matches/matchmaker.h"
#include "backend/matches/room_scheduler.h"
#include "backend/platform/game_door.h"
#include "backend/platform/platform_services.h"
#include "backend/platform/snake_case.h"
#include "backend/remotes/remotes.h"
#include "backend/sent_json.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "net/metagame/failure.h"

namespace backend {

using foundation::TarrowCodes;
using net::Frame;

// Tokens, private words and what tells devices apart stay out of what is printed,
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

// and so does most of what is long.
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

class Backend::Implementation {
 public:
  explicit Implementation(Options options)
      : _options(std::move(options)),
        _services(_options.data, _options.content, _options.stack, _options.waitsForDisk,
                  _options.looksSeldom),
        _channel(
            _options.host, _options.port, _options.tls, _turns,
            [this](uint64_t session, uint32_t address, const Frame& frame) {
              OnFrame(session, address, frame);
            },
            [this](uint64_t session) { OnClosed(session); }),
        _roomScheduler(
            MakeRoomScheduler(_options.roomScheduler.host, _options.roomScheduler.port, _services.rooms)),
        _objectStorage(MakeObjectStorage(_options.objectStorage.host, _options.objectStorage.port,
                                         _options.data / "objects",
                                         {_options.storageAccessKey, _options.storageSecretKey},
                                         _services.controls, _services.clock, _options.bundles)),
        _timeService(MakeTimeService(_options.time.host, _options.time.port, _services.clock)),
        _countryService(MakeCountryService(_options.country.host, _options.country.port)),
        _metricsService(MakeMetricsService(_options.metrics.host, _options.metrics.port, _printer)),
        _platformService(std::make_unique<HttpService>(
            _options.platform.host, _options.platform.port, [this](httplib::Server& server) {
              AddPlatformServices(
                  server, _options.data, _options.content.parent_path(), _services.controls, _services.clock,
                  _gameDoor, {_objectStorage->Port(), _options.storageAccessKey, _options.storageSecretKey});
            })) {
    _services.documents.Begin([this] { CheckContent(_services); });
    for (const std::string& host : {_options.host, _options.platform.host})
      if (!host.starts_with("127.")) _services.controls.OpenToOthers();
    if (_options.hasChat) {
      const json::Value versions = _services.documents.Content("client_versions");
      _chat =
          std::make_unique<Chat>(_options.data / "chat", _options.chat, _options.chatHistory, _services.clock,
                                 !IsOlderVersion("1.0.0", versions.At("required").Text()));
      _services.chat = _chat.get();
    }
    AddHandlers(_routes, _services, *_matchmaker);
    _services.push = [this](const std::string& playerId, const std::string& route,
                            const json::Value& payload) {
      const auto sessions = _sessionsOf.find(playerId);
      if (sessions == _sessionsOf.end()) return;
      // Not before the answers whose changes aren't saved yet.
      _services.WhenSaved([this, ids = sessions->second, route, payload] {
        for (const uint64_t id : ids) {
          const auto session = _sessions.find(id);
          const bool isPlatforms = session != _sessions.end() && session->second.isPlatforms;
          _channel.Send(
              id, {Frame::Kind::Push, 0, route, json::Write(isPlatforms ? ToSnakeCase(payload) : payload)});
        }
      });
    };
    _services.sessionsOf = [this](const std::string& playerId) {
      std::vector<const Session*> his;
      if (const auto sessions = _sessionsOf.find(playerId); sessions != _sessionsOf.end())
        for (const uint64_t id : sessions->second | std::views::reverse)
          if (const Session& session = _sessions.at(id); !session.isPlatforms) his.push_back(&session);
      return his;
    };
    if (!_options.discovery) return;
    RegisterRemotes(_cluster, _services, *_matchmaker);
    const json::Value metadata = json::Object({{"stack", _options.stack}});
    _cluster.Initialize(_options.nats, *_options.discovery,
                        {_options.serverId, "metagame", json::Write(metadata), _options.host},
                        cluster::NativeLogLevel::Warn,
                        [this](cluster::ServiceDiscoveryAction action, const cluster::Server& server) {
                          _matchmaker->OnServer(action, server);
                        });
  }

  ~Implementation() {
    core::Guarded("Saving the last changes", [&] { _services.Commit(); });
    _gameDoor->Close();  // or the web services would wait for this thread
  }

  uint16_t Port() const { return _channel.Port(); }
  uint16_t RoomSchedulerPort() const { return _roomScheduler->Port(); }
  uint16_t ObjectStoragePort() const { return _objectStorage->Port(); }
  uint16_t MetricsPort() const { return _metricsService->Port(); }
  uint16_t CountryPort() const { return _countryService->Port(); }
  uint16_t PlatformPort() const { return _platformService->Port(); }
  Services& GetServices() { return _services; }
  void Update() {  // whatever fails, the others go on
    core::Guarded("Finding matches", [&] { _matchmaker->Update(); });
    if (_chat) core::Guarded("Starting the chat again", [&] { _chat->Revive(); });
    _channel.LimitStrangers(_services.controls.MostStrangers(500),
                            _services.controls.MostStrangers(INT64_MAX));
    if (std::exchange(_lastSecond, _services.clock.Now()) == _services.clock.Now()) return;
    core::Guarded("Telling of tournaments", [&] { TellOfTournaments(); });
    // Each change looks for new documents first, and others may be long in coming.
    core::Guarded("Looking for documents", [&] { _services.Change([] { return true; }); });
    _services.documents.Forget(_services.clock.Steady());
    core::Guarded("Keeping the documents", [&] { _services.documents.Keep(); });
    _services.players.Forget([&](const std::string& id) { return _sessionsOf.contains(id); });
  }

 private:
  // A round is settled: clients ask how it ended.
  void TellOfTournaments() {
    const int64_t settled = Tournaments::CountSettledRounds(_services);
    if (std::exchange(_settledRounds, settled).value_or(settled) != settled)
      PushToAll("tournament.roundQualification");
  }

  // One after the other: each game asks for all that has changed as soon as it hears of it.
  void PushToAll(const char* route) {
    constexpr double pause = 0.02;
    double delay = 0;
    for (const auto& [id, session] : _sessions) {
      if (session.isPlatforms) continue;
      _channel.Send(id, {Frame::Kind::Push, 0, route, "{}"}, delay);
      delay += pause;
    }
  }

  void OnClosed(uint64_t id) {
    const auto session = _sessions.extract(id);
    if (!session) return;
    const std::string& player = session.mapped().playerId;
    Belong(id, player, "");
    // He may be back already, by another connection.
    if (!session.mapped().isPlatforms && _services.sessionsOf(player).empty()) _matchmaker->Leave(player);
  }

  // From one player to another; empty: nobody.
  void Belong(uint64_t session, const std::string& former, const std::string& playerId) {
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
    const json::Value control = _services.controls.Answer(frame.route);
    json::Value parameters = json::Object(), answer;
    try {
      parameters = ParametersOf(frame);
      if (session.isPlatforms) parameters = FromSnakeCase(parameters);
      answer = control.Contains("code")
                   ? control
                   : _services.ChangeWithOthers([&] { return Serve(session, frame.route, parameters); });
    } catch (const Refusal& refusal) {
      answer = json::Object({{"code", refusal.code}, {"msg", refusal.what()}});
      if (!refusal.payload.IsNull()) answer.Set("payload", refusal.payload);
    } catch (const std::exception& error) {
      logging::Error(error, "{route} has failed", {frame.route});
      answer = json::Object({{"code", TarrowCodes::Internal}, {"msg", error.what()}});
    }
    _printer.Print(CrowdOf(address, session.playerId), [&] {
      return json::Object({{"time", Clock::ToText(_services.clock.Now())},
                           {"route", frame.route},
                           {"player", session.playerId},
                           {"parameters", Printable(parameters)},
                           {"code", answer["code"]}});
    });
    if (frame.kind != Frame::Kind::Request || control["silent"] == json::Value(true)) return;
    answer.Remove("delay");
    const json::Value& delay = control["delay"];
    const double seconds = delay.IsNumber() ? delay.Real() : 0;
    const auto write = [request = frame.id, isPlatforms = session.isPlatforms](const json::Value& answer) {
      return isPlatforms ? BareAnswer(request, answer)
                         : Frame{Frame::Kind::Response, request, "", json::Write(answer)};
    };
    // Written at once: when all is saved, others' requests have taken the processor's cache.
    _services.WhenSaved(
        [this, id, seconds, written = write(answer)]() mutable {
          _channel.Send(id, std::move(written), seconds);
        },
        [this, id, seconds, write] {
          const json::Value lost =
              json::Object({{"code", TarrowCodes::Internal}, {"msg", "nothing could be saved"}});
          _channel.Send(id, write(lost), seconds);
        });
  }

  // The platform's clients show whose they are when they connect. Without the player's token nobody serves them.
  void LogIn(Session& session, const Frame& frame) {
    const json::Value options = ParseSent(frame.body, "handshake");
    if (!options["accountID"].IsText()) return;
    session.isPlatforms = true;
    _services.Change([&] {
      const json::Value& token = options["securityToken"];
      const Player* player = token.IsText() ? _services.players.FindByToken(token.Text()) : nullptr;
      if (!player || player->id != options["accountID"].Text()) return false;
      Belong(session.id, std::exchange(session.playerId, player->id), player->id);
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

  json::Value Serve(Session& session, const std::string& route, const json::Value& parameters) {
    if (session.isPlatforms && session.playerId.empty())
      throw Refusal(TarrowCodes::Unauthorized, "log in first");
    // Only a token says who asks.
    bool isVisit = false;
    for (const char* key : {"accessToken", "AccessToken"}) {
      const json::Value& token = parameters[key];
      if (!token.IsText() || token.Text().empty()) continue;
      const Player* player = _services.players.FindByToken(token.Text());
      if (!player && route == "metagame.playerHandler.authenticate" &&
          _services.players.IsOfDeleted(token.Text())) {  // he begins anew, on each of his devices
        json::Value newcomers = parameters;
        newcomers.Remove(key);
        return Serve(session, "metagame.playerHandler.create", newcomers);
      }
      if (!player) throw Refusal(TarrowCodes::Unauthorized, "unknown access token");
      // The support may have given it another account: an open game has that one from its next login on.
      const bool isLogin = session.playerId.empty() || route == "metagame.playerHandler.authenticate";
      if (isLogin || session.accessToken != token.Text())
        Belong(session.id, std::exchange(session.playerId, player->id), player->id);
      session.accessToken = token.Text();
      isVisit = true;
    }
    const std::string asker = session.playerId;
    Player* const player = _services.players.Find(asker);
    if (player) _services.Admit(*player);
    const Documents::Reading his(_services.documents, session.documents ? *session.documents
                                                      : player          ? DocumentsOf(*player)
                                                                        : "");
    const auto* handler = _routes.Find(route);
    // Some come once more when the connection was lost before their answer: they count once.
    constexpr size_t uuid = 36;
    const json::Value& requestId = parameters["requestId"];
    const bool mayComeAgain = player && requestId.IsText() && requestId.Text().size() == uuid;
    const bool isKnown = mayComeAgain && player->data["lastAnswer"]["requestId"] == requestId;
    // Nothing is served there yet. A refusal would make clients start again.
    const json::Value payload = isKnown   ? player->data["lastAnswer"]["payload"]
                                : handler ? (*handler)({session, player, parameters})
                                          : json::Object();
    if (mayComeAgain && !isKnown && IsKeepable(payload))
      player->data.Set("lastAnswer", json::Object({{"requestId", requestId}, {"payload", payload}}));
    Belong(session.id, asker, session.playerId);  // a new account
    if (isVisit || session.playerId != asker) _gameDoor->Remember(session.accessToken, session.playerId);
    if (player && isVisit) NoteVisit(*player);
    if (player && player->data.Contains("deletedAt")) LeaveAlone(player->id);
    return json::Object({{"code", TarrowCodes::OK}, {"payload", payload}});
  }

  // Whoever comes back after a long time gets a present, by whichever request he comes.
  void NoteVisit(Player& player) const {
    constexpr int64_t day = 86'400;
    const json::Value& last = player.data["lastLogin"];
    if (!last.IsNumber() || _services.clock.Now() - last.Int() > day)
      player.data.Set("lastLogin", _services.clock.Now());
  }

  // Nobody is this player any more.
  void LeaveAlone(const std::string& playerId) {
    const auto sessions = _sessionsOf.extract(playerId);
    if (!sessions) return;
    for (const uint64_t id : sessions.mapped()) {
      _sessions.at(id).playerId.clear();
      _sessions.at(id).accessToken.clear();
    }
  }

  const Options _options;
  Services _services;
  Routes _routes;
  const std::shared_ptr<Turns> _turns = std::make_shared<Turns>();
  const std::shared_ptr<GameDoor> _gameDoor = std::make_shared<GameDoor>(_services, _routes, _turns);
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
  std::optional<int64_t> _settledRounds;  // of tournaments
};

Backend::Backend(Options options) : _implementation(std::make_unique<Implementation>(std::move(options))) {}
Backend::~Backend() = default;

uint16_t Backend::Port() const { return _implementation->Port(); }
uint16_t Backend::RoomSchedulerPort() const { return _implementation->RoomSchedulerPort(); }
uint16_t Backend::ObjectStoragePort() const { return _implementation->ObjectStoragePort(); }
uint16_t Backend::MetricsPort() const { return _implementation->MetricsPort(); }
uint16_t Backend::CountryPort() const { return _implementation->CountryPort(); }
uint16_t Backend::PlatformPort() const { return _implementation->PlatformPort(); }
void Backend::Update() { _implementation->Update(); }
Services& Backend::GetServices() { return _implementation->GetServices(); }

}  // namespace backend
