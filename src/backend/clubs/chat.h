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

// With which a game enters its player's club. It is the asking connection's own, which gets the same one again.
struct ChatLogin {
  std::string user, password, topic;
  int brokerStarts = 0;  // until it was made
};

// The clubs' chat rooms: an MQTT broker that lets each player into the room of his club only, and what was
// said there:
//
//   GET /history/<topic>?userid=<id>&limit=<count>  ->  [{"payload", "topic", "timestamp"}], the latest first
//
// The platform's chat has its rooms here, too: see ChatUsers.
class Chat {
 public:
  // Games of the first release publish what their players say themselves, under any name.
  Chat(std::filesystem::path folder, const Options::Place& broker, const Options::Place& history,
       const Clock& clock, bool letsGamesPublish);
  ~Chat();

  uint16_t BrokerPort() const { return _brokerPort; }
  uint16_t HistoryPort() const;

  using Login = std::shared_ptr<const ChatLogin>;
  // Lets a player's game in. `former` is what its connection has. Games of the first release know only one login for all
  // that a player has open: there the latest counts.
  Login Authorize(const std::string& playerId, const std::string& clubId, bool hasOwnLogin,
                  const Login& former);
  void ShutOut(const std::string& playerId);                        // all his games, also who is connected
  void Say(const std::string& clubId, const std::string& message);  // notices of the back end's own
  void Revive();  // starts the broker again when it is lost; call it now and then
  void RestartBroker(std::chrono::milliseconds pause = {});

  // From now on the broker also listens with TLS. To be called before players come: it starts anew.
  void Secure(const Options::Place& place, const std::filesystem::path& certificate,
              const std::filesystem::path& key);

  ChatUsers& Users() { return *_users; }
  // For any thread but the main one, as it may wait for the disk.
  std::shared_ptr<const ChatHistory> History() const { return _history; }
  // For the broker's security. `done` is called once it has obeyed, and dropped when it is away.
  void Order(const json::Value& commands, std::function<void()> done);

 private:
  void StartBroker();
  void UpdateRoles();
  struct Message {
    std::string topic, text;
    bool isRepeated = false;
  };
  void Tell(Message message);

  const std::filesystem::path _folder;
  const uint16_t _brokerPort;
  const std::string _password;  // the back end's own
  const bool _letsGamesPublish;
  const std::shared_ptr<ChatHistory> _history;
  std::unique_ptr<HttpService> _historyService;
  cluster::ChildProcess _broker;
  int _brokerStarts = 0;
  std::map<std::string, std::map<std::string, std::weak_ptr<const ChatLogin>>> _logins;  // by player and user
  std::chrono::steady_clock::time_point _nextLook;
  std::shared_ptr<net::IMqtt> _client;
  core::Connection _connected, _cutOff, _answered;
  bool _isCutOff = false;                            // a client connects only once
  std::map<int32_t, std::function<void()>> _orders;  // those under way
  const std::unique_ptr<ChatUsers> _users;
  std::map<int32_t, Message> _told;  // until the broker confirms it
  std::vector<Message> _untold;      // until there is a connection
};

}  // namespace backend
