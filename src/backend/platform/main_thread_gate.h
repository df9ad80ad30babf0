#pragma once

#include "backend/turns.h"
#include "engine/core/json.h"

namespace backend {

class Routes;
struct Services;

// Runs the web services' work on the main thread, which owns the game's data. Each request waits there for
// its turn. If its token is known from a login or an earlier request, it waits among those of its player.
// With an unknown token it waits among newcomers, or anybody could gain turns by inventing tokens. All
// requests without a token from one address wait as if a single player had sent them.
class MainThreadGate {
 public:
  MainThreadGate(Services& services, const Routes& routes,
                 std::shared_ptr<FairQueue> turns = std::make_shared<FairQueue>())
      : services(services), routes(routes), _turns(std::move(turns)) {}

  Services& services;    // only within Enter
  const Routes& routes;  // the game's own

  // Runs the work on the main thread, inside Services::ChangeInBatch, and returns or throws what it does.
  // Throws an HttpRefusal if the main thread is busy for too long, or if Close was called.
  json::Value Enter(const std::function<json::Value()>& work);

  // Returns whether the token is this player's, or nullopt if no player has the id.
  std::optional<bool> IsPlayersToken(const std::string& playerId, const std::string& token);
  // Returns a token for another device of the player. Empty if no player has the id.
  std::string OfferToken(const std::string& playerId);

  // Notes a player's token, so that requests with it don't wait among those of newcomers.
  void Remember(const std::string& token, const std::string& playerId);

  // Call on the main thread, before waiting for the web services' threads.
  void Close();

 private:
  json::Value Enter(const std::string& token, const std::function<json::Value()>& work);

  const std::shared_ptr<FairQueue> _turns;
  std::mutex _mutex;
  std::condition_variable _wake;
  bool _isClosed = false;
  std::unordered_map<std::string, std::string> _playersByToken;  // known from logins and earlier requests
};

}  // namespace backend
