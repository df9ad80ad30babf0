#pragma once

#include "backend/backend.h"
#include "backend/controls.h"
#include "backend/http/http_service.h"
#include "cluster/child_process.h"
#include "engine/core/event.h"

namespace net {
class IMqtt;
}

namespace backend {

class ChatHistory;
class ChatUsers;

// A game's login to the chat of its player's club. It is reserved for one connection, as long as that keeps
// the pointer.
struct ChatLogin {
  std::string user, password, topic;
};

// The clubs' chat rooms: an MQTT broker that lets each player only into their own club's room, and a web
// service with what was said there:
//
//   GET /history/<topic>?userid=<id>&limit=<count>  ->  [{"payload", "topic", "timestamp"}], the latest first
//
// The platform's chat has its rooms here, too: see ChatUsers.
class Chat {
 public:
  using ClubOf = std::function<std::string(const std::string& playerId)>;  // empty: none, or banned
  // `letsGamesPublish`: games of the first release publish their players' words themselves, under any name.
  Chat(std::filesystem::path folder, const Options::Place& broker, const Options::Place& history,
       const Clock& clock, bool letsGamesPublish, const ClubOf& clubOf);
  ~Chat();

  uint16_t BrokerPort() const { return _brokerPort; }
  uint16_t HistoryPort() const;

  using Login = std::shared_ptr<const ChatLogin>;
  // Lets a player's game into the club's room. `former` is the login that its connection has. An unused login
  // is kept for the player's next connection, up to an hour, also if the back end restarts. For games of the
  // first release, `accessToken` is empty: all of a player's games then share one login, which only the
  // latest can use.
  Login Authorize(const std::string& playerId, const std::string& clubId, const std::string& accessToken,
                  const Login& former);
  void RevokeAccess(const std::string& playerId);                   // all games of the player, at once
  void Say(const std::string& clubId, const std::string& message);  // published by the back end itself
  bool HasHistory(const std::string& clubId) const;                 // also of a club that has ended
  // Starts the broker again when it is lost or uses too much memory, and drops logins that nobody uses any
  // more. Call it now and then.
  void Revive();
  void RestartBroker(std::chrono::milliseconds pause = {});

  // Makes the broker listen with TLS, too. Call it before players come, as the broker restarts.
  void EnableTls(const Options::Place& place, const std::filesystem::path& certificate,
                 const std::filesystem::path& key);

  ChatUsers& Users() { return *_users; }
  // For any thread but the main one, as it may wait for the disk.
  std::shared_ptr<const ChatHistory> History() const { return _history; }
  // Sends commands to the broker's security plugin. `done` is called once they are carried out, and dropped
  // if the broker is away. Throws core::Argument if the commands are too long for the broker.
  void Order(const json::Value& commands, std::function<void()> done);

 private:
  void StartBroker();
  json::Value RoleOf(const std::string& topic) const;  // what members of the club may do in its room
  void TakeOverLogins(const ClubOf& clubOf);
  void WriteLogins() const;
  size_t MostMemory() const;
  struct Message {
    std::string topic, text;
    bool isRepeated = false;
  };
  void Tell(Message message);
  void DropUnusedLogins();

  struct KnownLogin {  // to the broker
    ChatLogin login;
    // The login as the broker's file had it when the back end started. Null once the password is known.
    json::Value stored;
    std::weak_ptr<const ChatLogin> holder;  // null while no connection has it
    int64_t unusedSince = 0;                // steady time in seconds; 0: not noticed yet
  };

  const std::filesystem::path _folder;
  const Clock& _clock;
  const uint16_t _brokerPort;
  const std::string _password;  // the back end's own
  const bool _letsGamesPublish;
  const std::shared_ptr<ChatHistory> _history;
  std::unique_ptr<HttpService> _historyService;
  cluster::ChildProcess _broker;
  std::map<std::string, std::map<std::string, KnownLogin>> _logins;  // by player and user
  int64_t _nextCheck = 0;                                            // steady time in milliseconds
  std::shared_ptr<net::IMqtt> _client;
  core::Connection _connected, _cutOff, _answered;
  bool _isCutOff = false;                            // stays true, as `_client` connects only once
  std::map<int32_t, std::function<void()>> _orders;  // sent but not confirmed
  const std::unique_ptr<ChatUsers> _users;
  std::map<int32_t, Message> _unconfirmed;  // sent but not confirmed
  std::vector<Message> _unsent;             // to be sent once there is a connection
};

}  // namespace backend
