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
  std::string clientVersion;  // as sent with the login
  // The version of the documents that the player's game uses. Null before the login.
  std::shared_ptr<const std::string> documents;
  bool isStarting = false;                     // the game has logged in, but hasn't loaded its player yet
  std::string friendMatch;                     // id of the friend match that the player waits for
  uint32_t address = 0;                        // of the client
  bool isPlatformClient = false;               // the platform's client, which runs beside the game's own
  std::shared_ptr<const ChatLogin> chatLogin;  // reserved for this session as long as it lives
};

// A request's parameters, a JSON object. Getters throw a Refusal if a member is missing or of another kind.
class Parameters final : public json::Value {
 public:
  Parameters(json::Value object) : Value(std::move(object)) {}

  const std::string& Text(const char* key) const;
  std::vector<std::string> Texts(const char* key) const;  // without duplicates, 5,000 at most
  int32_t Int(const char* key) const;
  bool Bool(const char* key) const;
  Parameters Object(const char* key) const;

 private:
  const json::Value& Get(const char* key, json::Kind kind) const;
};

// Whether a value is small and flat enough to be stored in a player's document.
bool IsKeepable(const json::Value& value);
// Returns `sent`, or throws a Refusal if it isn't keepable. For what players send and documents keep.
const json::Value& CheckKeepable(const json::Value& sent);

// A request from a player's client.
struct Request {
  Session& session;
  Player* player = nullptr;  // known by the token; null: not logged in
  Parameters parameters;

  Player& Asker() const {
    if (!player) throw Refusal(foundation::TarrowCodes::Unauthorized, "log in first");
    return *player;
  }
};

// The requests that clients may make; each handler file adds its own. A Handler returns the answer's payload,
// or throws a Refusal to explain why there is none.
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
