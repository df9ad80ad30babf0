#pragma once

#include "engine/core/json.h"

namespace backend {

class Routes;
struct Services;

// The way of the web services' threads to the game, which belongs to the main thread.
class GameDoor {
 public:
  GameDoor(Services& services, const Routes& routes) : services(services), routes(routes) {}

  Services& services;    // only within Enter
  const Routes& routes;  // the game's own

  // Runs the work on the main thread, inside Services::ChangeWithOthers, and returns what it returns or throws. When the
  // main thread doesn't come to it, or the door has been closed, nothing happens and a HttpRefusal says so.
  json::Value Enter(const std::function<json::Value()>& work);

  // Whether a player has the id, and logs in with the token. None: no player has it.
  std::optional<bool> IsPlayersToken(const std::string& playerId, const std::string& token);
  // For one more device of his. Empty: no player has the id.
  std::string OfferToken(const std::string& playerId);

  // From the main thread, before the web services' threads are awaited.
  void Close();

 private:
  std::mutex _mutex;
  std::condition_variable _wake;
  bool _isClosed = false;
};

}  // namespace backend
