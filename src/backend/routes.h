#pragma once

#include "backend/players.h"
#include "backend/refusal.h"
#include "engine/core/task.h"

namespace backend {

struct ChatLogin;

// One player's connection. It belongs to a player from the moment a request has shown that player's token.
struct Session {
  uint64_t id = 0;
  std::string playerId, accessToken;
  std::string clientVersion;  // as the login says it
  // By whose version his game plays. Null: nobody has logged in.
  std::shared_ptr<const std::string> documents;
  std::string friendMatch;                     // for which he waits
  uint32_t address = 0;                        // from which he has connected
  bool isPlatforms = false;                    // not the game's own client, but the platform's, beside it
  std::shared_ptr<const ChatLogin> chatLogin;  // nobody else has it as long as this lives
};

// What a request brings: an object. Whatever is missing there, or isn't what it should be, is the asker's mistake.
class Parameters final : public json::Value {
 public:
  Parameters(json::Value object) : Value(std::move(object)) {}

  const std::string& Text(const char* key) const;
  std::vector<std::string> Texts(const char* key) const;  // each once
  int32_t Int(const char* key) const;
  bool Bool(const char* key) const;
  Parameters Object(const char* key) const;

 private:
  const json::Value& Get(const char* key, json::Kind kind) const;
};

// Whether a player's document has room for it: it is neither too large nor nested too deep.
bool IsKeepable(const json::Value& value);
// For what players send and the back end keeps as it is: a Refusal when it isn't keepable.
const json::Value& Keepable(const json::Value& sent);

// A request from a player's client.
struct Request {
  Session& session;
  Player* player = nullptr;  // who asks, by the token
  Parameters parameters;

  Player& Asker() const {
    if (!player) throw Refusal(foundation::TarrowCodes::Unauthorized, "log in first");
    return *player;
  }
};

// What clients may ask for: each handler adds its routes. It returns the answer's payload, or throws a
// Refusal.
class Routes {
 public:
  using Handler = std::function<json::Value(const Request&)>;

  void Add(std::string route, Handler handler) { _handlers[std::move(route)] = std::move(handler); }
  const std::unordered_map<std::string, Handler>& All() const { return _handlers; }
  const Handler* Find(const std::string& route) const {
    const auto found = _handlers.find(route);
    return found == _handlers.end() ? nullptr : &found->second;
  }

 private:
  std::unordered_map<std::string, Handler> _handlers;
};

}  // namespace backend
