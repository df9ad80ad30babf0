#pragma once

#include "backend/turns.h"
#include "engine/core/json.h"

namespace backend {

class Routes;
struct Services;

// The way of the web services' threads to the game, which belongs to the main thread. Callers wait there in turn. Who asks
// is the player who has logged in with this token, or asked with it before. Games ask for some things without one: all of
// that from an address waits as if one player asked. Other tokens are newcomers', or each made-up one would be a player.
class GameDoor {
 public:
  GameDoor(Services& services, const Routes& routes, std::shared_ptr<Turns> turns = std::make_shared<Turns>())
      : services(services), routes(routes), _turns(std::move(turns)) {}

  Services& services;    // only within Enter
  const Routes& routes;  // the game's own

  // Runs the work on the main thread, inside Services::ChangeWithOthers, and returns what it returns or throws. When the
  // main thread doesn't come to it, or the door has been closed, nothing happens and a HttpRefusal says so.
  json::Value Enter(const std::function<json::Value()>& work);

  // Whether a player has the id, and logs in with the token. None: no player has it.
  std::optional<bool> IsPlayersToken(const std::string& playerId, const std::string& token);
  // For one more device of his. Empty: no player has the id.
  std::string OfferToken(const std::string& playerId);

  // A player's token: with it his requests don't wait among those of newcomers.
  void Remember(const std::string& token, const std::string& playerId);

  // From the main thread, before the web services' threads are awaited.
  void Close();

 private:
  json::Value Enter(const std::string& token, const std::function<json::Value()>& work);

  const std::shared_ptr<Turns> _turns;
  std::mutex _mutex;
  std::condition_variable _wake;
  bool _isClosed = false;
  std::unordered_map<std::string, std::string> _playersByToken;  // as far as they have come before
};

}  // namespace backend
