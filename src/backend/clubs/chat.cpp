#include "backend/clubs/chat.h"

#include <openssl/evp.h>
#include <pwd.h>
#include <unistd.h>

#include "backend/clubs/chat_history.h"
#include "backend/clubs/chat_users.h"
#include "backend/http/httplib_server.h"
#include "cluster/brokers.h"
#include "engine/core/files.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "foundation/security/crypto.h"
#include "net/mqtt/mqtt.h"

namespace backend {

namespace {

constexpr const char* kControl = "$CONTROL/dynamic-security/v1";
constexpr const char* kRooms[] = {"chat/rudara/#", "chat/courtfall/#"};  // topics of clubs, of the platform
constexpr size_t kLargestPacket = 64 << 10;  // the broker hangs up on whoever sends more
constexpr size_t kPasswordBytes = 24;
constexpr std::string_view kGames = "rudara:";  // begins the names of games' logins

std::string TopicOf(const std::string& clubId) { return "chat/rudara/room/club/" + clubId; }

json::Value Allow(const char* what, const std::string& topic) {
  return json::Object({{"acltype", what}, {"topic", topic}, {"allow", true}});
}

json::Value DeleteClient(const std::string& user) {
  return json::Object({{"command", "deleteClient"}, {"username", user}});
}

json::Value OnlyRole(const std::string& name) { return json::Array({json::Object({{"rolename", name}})}); }

// Throws if the broker would hang up on the back end because of this text.
void CheckSize(const std::string& text) {
  constexpr size_t head = 1 << 10;  // leaves room for the topic
  if (text.size() + head > kLargestPacket) throw core::Argument("this is too much for the chat");
}

// Returns a password's hash in the format of the broker's file.
std::string HashOf(const std::string& password, const std::string& salt, int iterations) {
  std::array<uint8_t, 64> hash;
  PKCS5_PBKDF2_HMAC(password.data(), static_cast<int>(password.size()),
                    reinterpret_cast<const uint8_t*>(salt.data()), static_cast<int>(salt.size()), iterations,
                    EVP_sha512(), hash.size(), hash.data());
  return foundation::ToBase64({reinterpret_cast<const char*>(hash.data()), hash.size()});
}

// Returns a login in the format of the broker's file.
json::Value ClientOf(const std::string& user, const std::string& password, const std::string& role) {
  const std::string salt = foundation::RandomHex(6);
  // As few as possible, because the broker hashes each password that strangers try, and passes on no message
  // meanwhile. The passwords are too long to be guessed anyway.
  constexpr int iterations = 1;
  return json::Object({{"username", user},
                       {"clientid", user},  // or this user could disconnect others
                       {"password", HashOf(password, salt, iterations)},
                       {"salt", foundation::ToBase64(salt)},
                       {"iterations", iterations},
                       {"roles", OnlyRole(role)}});
}

// Whether this is the password of a login in the broker's file.
bool Opens(const std::string& password, const json::Value& client) {
  return client["password"] == json::Value(HashOf(password, foundation::FromBase64(client.At("salt").Text()),
                                                  static_cast<int>(client.At("iterations").Int())));
}

// Returns the password of a game's own login. It is derived from the access token, because a restarted back
// end knows only the hash: once the game logs in, the password can be derived again.
std::string PasswordOf(const std::string& user, const std::string& topic, const std::string& accessToken) {
  return foundation::ToHex(foundation::HmacSha256(accessToken, "chat " + user + " " + topic));
}

// Returns the logins of an earlier run. The broker's file may be broken after a power cut: then there are
// none, and players register again.
json::Value FormerLogins(const std::filesystem::path& file) {
  json::Value logins = json::Object();
  if (const auto text = core::ReadFile(file))
    core::Guarded("The chat's logins", [&] { logins = json::Parse(*text, file.string()); });
  return logins;
}

std::string SecurityPlugin() {
  for (const auto& folder : std::filesystem::directory_iterator("/usr/lib"))
    if (const auto file = folder.path() / "mosquitto_dynamic_security.so"; std::filesystem::exists(file))
      return file;
  throw core::InvalidOperation("mosquitto's dynamic security plugin isn't installed");
}

}  // namespace

Chat::Chat(std::filesystem::path folder, const Options::Place& broker, const Options::Place& history,
           const Clock& clock, bool letsGamesPublish, const ClubOf& clubOf)
    : _folder(std::move(folder)),
      _clock(clock),
      _brokerPort(broker.port ? broker.port : cluster::FreePort()),
      _password(foundation::RandomHex(kPasswordBytes)),
      _letsGamesPublish(letsGamesPublish),
      _history(std::make_shared<ChatHistory>(_folder / "history", clock)),
      _users(std::make_unique<ChatUsers>(*this, _folder / "rooms.json", FormerLogins(_folder / "logins.json"),
                                         clock)) {
  _historyService = std::make_unique<HttpService>(
      history.host, history.port, [history = _history](httplib::Server& server) {
        server.set_payload_max_length(1 << 10);
        server.Get("/history/(.+)",
                   [history](const auto& request, auto& response) { history->Get(request, response); });
      });
  TakeOverLogins(clubOf);
  if (cluster::Answers(_brokerPort))
    throw core::InvalidOperation("port " + std::to_string(_brokerPort) + " is taken: the chat needs it");
  const passwd* user = getpwuid(geteuid());
  // The back end itself connects by loopback. So if players have another address, the broker listens on all.
  const char* const address = broker.host == "127.0.0.1" ? " 127.0.0.1" : " 0.0.0.0";
  core::ReplaceFile(_folder / "mosquitto.conf",
                    "listener " + std::to_string(_brokerPort) + address +
                        "\nallow_anonymous false\nconnection_messages false\nset_tcp_nodelay true\n"
                        "retain_available false\nmax_packet_size " +
                        std::to_string(kLargestPacket) + "\nuser " + (user ? user->pw_name : "mosquitto") +
                        "\nplugin " + SecurityPlugin() + "\nplugin_opt_config_file " +
                        (_folder / "logins.json").string() + "\n");
  StartBroker();
}

Chat::~Chat() {
  if (_client) _client->Disconnect();
}

uint16_t Chat::HistoryPort() const { return _historyService->Port(); }

json::Value Chat::RoleOf(const std::string& topic) const {
  json::Value rules = json::Array({Allow("publishClientReceive", topic), Allow("subscribeLiteral", topic)});
  if (_letsGamesPublish) rules.Add(Allow("publishClientSend", topic));
  return json::Object({{"rolename", topic}, {"acls", rules}});
}

// Keeps the logins of an earlier run: if each running game needed a new one, the broker would pass on no
// message for half a minute. Players who have left the club or are banned are left out, as that may have
// happened while the back end was off.
void Chat::TakeOverLogins(const ClubOf& clubOf) {
  const json::Value clients = FormerLogins(_folder / "logins.json")["clients"];
  if (!clients.IsArray()) return;
  for (const json::Value& client : clients.Items()) {
    const std::string& user = client.At("username").Text();
    const size_t number = user.rfind(':');
    if (!user.starts_with(kGames) || number < kGames.size()) continue;
    const std::string player = user.substr(kGames.size(), number - kGames.size()),
                      topic = TopicOf(clubOf(player));
    if (client["roles"] == OnlyRole(topic)) _logins[player][user] = {{user, "", topic}, client};
  }
}

// Writes the file from which the broker reads at its start who may do what. All logins stay valid.
void Chat::WriteLogins() const {
  const std::filesystem::path file = _folder / "logins.json";
  json::Value clients = ChatUsers::OwnLogins(FormerLogins(file)), roles = _users->Roles();
  json::Value rules = json::Array();
  for (const char* topic : {"$CONTROL/dynamic-security/#", kRooms[0], kRooms[1]})
    for (const char* what : {"publishClientSend", "publishClientReceive", "subscribePattern"})
      rules.Add(Allow(what, topic));
  clients.Add(ClientOf("backend", _password, "backend"));
  roles.Add(json::Object({{"rolename", "backend"}, {"acls", rules}}));
  std::set<std::string> rooms;
  for (const auto& [player, logins] : _logins)
    for (const auto& [user, known] : logins) {
      const ChatLogin& login = known.login;
      clients.Add(known.stored.IsNull() ? ClientOf(user, login.password, login.topic) : known.stored);
      if (rooms.insert(login.topic).second) roles.Add(RoleOf(login.topic));
    }
  const json::Value others = json::Object({{"publishClientSend", false},
                                           {"publishClientReceive", false},
                                           {"subscribe", false},
                                           {"unsubscribe", true}});
  core::ReplaceFile(
      file,
      json::Write(json::Object({{"defaultACLAccess", others}, {"clients", clients}, {"roles", roles}})));
}

void Chat::StartBroker() {
  _isCutOff = true;
  _orders.clear();
  // Repeats messages that the last broker didn't confirm, as it may have hung. Each is repeated only once,
  // because it may have crashed the broker.
  std::vector<Message> unheard;
  for (auto& [id, message] : std::exchange(_unconfirmed, {}))
    if (!std::exchange(message.isRepeated, true)) unheard.push_back(std::move(message));
  _unsent.insert(_unsent.begin(), std::move_iterator(unheard.begin()), std::move_iterator(unheard.end()));
  WriteLogins();
  // Unsent orders aren't needed any more: the broker reads all logins from the file.
  std::erase_if(_unsent, [](const Message& message) { return message.topic == kControl; });
  _broker = cluster::ChildProcess({"mosquitto", "-c", (_folder / "mosquitto.conf").string()},
                                  _folder / "mosquitto.log");
  _broker.WaitForPort(_brokerPort, "mosquitto");
  _client = net::MqttClientFactory::CreateClient("backend", "backend", _password);
  _client->PublishArrived = [this](const net::PublishArrivedArgs& args) {
    _history->Remember(args.Topic, args.Payload);
    return true;
  };
  _connected = _client->Connected.Add([this] {
    for (const char* rooms : kRooms) _client->Subscribe(rooms, net::QoS::AtLeastOnce);
    for (Message& message : std::exchange(_unsent, {})) Tell(std::move(message));
  });
  _answered = _client->Answered.Add([this](int32_t message) {
    _unconfirmed.erase(message);
    if (const auto order = _orders.extract(message)) order.mapped()();
  });
  _isCutOff = false;
  _cutOff = _client->Disconnected.Add([this] { _isCutOff = true; });
  _client->InitClient("127.0.0.1", _brokerPort, nullptr, [this](net::NetWorkState state) {
    _isCutOff = state != net::NetWorkState::CONNECTING;
  });
}

void Chat::EnableTls(const Options::Place& place, const std::filesystem::path& certificate,
                     const std::filesystem::path& key) {
  if (cluster::Answers(place.port))
    throw core::InvalidOperation("port " + std::to_string(place.port) + " is taken: the chat needs it");
  const std::filesystem::path file = _folder / "mosquitto.conf";
  core::ReplaceFile(file, core::ReadFile(file).value() + "listener " + std::to_string(place.port) + " " +
                              place.host + "\ncertfile " + std::filesystem::absolute(certificate).string() +
                              "\nkeyfile " + std::filesystem::absolute(key).string() + "\n");
  RestartBroker();
}

void Chat::Order(const json::Value& commands, std::function<void()> done) {
  const std::string order = json::Write(json::Object({{"commands", commands}}));
  CheckSize(order);
  if (!_client->IsConnected()) return;
  _orders[_client->Publish(kControl, order, net::QoS::AtLeastOnce, false)] = std::move(done);
}

void Chat::Revive() {
  const int64_t now = _clock.SteadyInMilliseconds();
  if (now < _nextCheck) return;
  _nextCheck = now + 2000;
  _users->CloseExpired();
  DropUnusedLogins();
  if (const size_t memory = _broker.Memory(); memory > MostMemory())
    logging::Error("The chat's broker uses {memory} bytes of memory, and is started again", {memory});
  else if (_broker.IsRunning() ? !_isCutOff : cluster::Answers(_brokerPort))
    return;
  else
    logging::Error(
        "The chat's broker has ended, hangs, or has hung up on the back end, and is started again");
  core::Guarded("chat", [this] { RestartBroker(); });
}

// Returns how many bytes the broker may use. It never frees some of what clients make it remember, so a
// modified game could fill the machine's memory.
size_t Chat::MostMemory() const {
  constexpr size_t usual = 500'000'000, forLogin = 100'000;
  size_t most = usual;
  for (const auto& [player, logins] : _logins) most += logins.size() * forLogin;
  return most;
}

void Chat::RestartBroker(std::chrono::milliseconds pause) {
  _client->Disconnect();
  _broker.Kill();
  std::this_thread::sleep_for(pause);
  StartBroker();
}

void Chat::Tell(Message message) {
  CheckSize(message.text);
  if (_client->IsConnected())
    _unconfirmed[_client->Publish(message.topic, message.text, net::QoS::AtLeastOnce, false)] =
        std::move(message);
  else
    _unsent.push_back(std::move(message));
}

void Chat::Say(const std::string& clubId, const std::string& message) { Tell({TopicOf(clubId), message}); }

bool Chat::HasHistory(const std::string& clubId) const { return _history->Has(TopicOf(clubId)); }

void Chat::RevokeAccess(const std::string& playerId) {
  const auto logins = _logins.extract(playerId);
  if (!logins) return;
  json::Value commands = json::Array();
  for (const auto& [user, login] : logins.mapped()) {
    _history->RevokeAccess(user);
    commands.Add(DeleteClient(user));
  }
  Tell({kControl, json::Write(json::Object({{"commands", commands}}))});
}

// Whenever a login is added or removed, the broker writes all logins and rooms to its file, and passes on no
// message meanwhile. So this keeps logins few, and removes only some at a time.
void Chat::DropUnusedLogins() {
  constexpr int64_t keptSeconds = 3600;
  constexpr size_t mostAtOnce = 4;
  const int64_t now = _clock.Steady();
  json::Value commands = json::Array();
  std::set<std::string> left;  // rooms of dropped logins, if nobody else uses them
  for (auto player = _logins.begin(); player != _logins.end();) {
    for (auto& [user, known] : player->second)
      if (!known.holder.expired())
        known.unusedSince = 0;
      else if (known.unusedSince == 0)
        known.unusedSince = now;
    std::erase_if(player->second, [&](const auto& login) {
      const auto& [user, known] = login;
      if (known.unusedSince == 0 || now - known.unusedSince < keptSeconds || commands.Size() == mostAtOnce)
        return false;
      _history->RevokeAccess(user);
      commands.Add(DeleteClient(user));
      left.insert(known.login.topic);
      return true;
    });
    player = player->second.empty() ? _logins.erase(player) : std::next(player);
  }
  if (left.empty()) return;
  for (const auto& [player, logins] : _logins)
    for (const auto& [user, known] : logins) left.erase(known.login.topic);
  for (const std::string& room : left)
    commands.Add(json::Object({{"command", "deleteRole"}, {"rolename", room}}));
  Tell({kControl, json::Write(json::Object({{"commands", commands}}))});
}

Chat::Login Chat::Authorize(const std::string& playerId, const std::string& clubId,
                            const std::string& accessToken, const Login& former) {
  auto& logins = _logins[playerId];
  const auto isOthers = [&](const std::string& user) {
    const Login holder = logins[user].holder.lock();
    return holder && holder != former;
  };
  const std::string shared = std::string(kGames) + playerId, topic = TopicOf(clubId);
  const bool hasOwnLogin = !accessToken.empty();
  std::string user = shared;
  if (hasOwnLogin)
    for (int number = 0; isOthers(user = shared + ":" + std::to_string(number));) ++number;
  const std::string password =
      hasOwnLogin ? PasswordOf(user, topic, accessToken) : foundation::RandomHex(kPasswordBytes);
  // Keeps a login if possible: for each new one the broker rewrites all logins and delays messages.
  KnownLogin& known = logins[user];
  known.unusedSince = 0;
  if (const json::Value stored = std::exchange(known.stored, {});
      !stored.IsNull() && Opens(password, stored)) {
    known.login.password = password;
    _history->LetIn(user, topic, password);
  }
  // A game's own login is only reused with the same access token. Another device needs a new password:
  // support may have taken the former device, which knows the old one, out of the account.
  if (hasOwnLogin ? known.login.password == password : known.login.topic == topic) {
    if (former && known.holder.lock() == former) return former;
    if (hasOwnLogin) {
      const Login login = std::make_shared<ChatLogin>(known.login);
      known.holder = login;
      return login;
    }
  }

  known.login = {user, password, topic};
  const Login login = std::make_shared<ChatLogin>(known.login);
  known.holder = login;
  json::Value role = RoleOf(topic);
  role.Set("command", "createRole");
  const json::Value commands =
      json::Array({role, DeleteClient(user),
                   json::Object({{"command", "createClient"},
                                 {"username", user},
                                 {"clientid", user},  // or this user could disconnect others
                                 {"password", login->password},
                                 {"roles", OnlyRole(topic)}})});
  _history->LetIn(user, topic, login->password);
  Tell({kControl, json::Write(json::Object({{"commands", commands}}))});
  return login;
}

}  // namespace backend
