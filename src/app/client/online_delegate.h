#pragma once

#include "app/client/local_server.h"
#include "engine/core/json.h"
#include "engine/core/task.h"
#include "match/assembly/client/client_match.h"

namespace metagame {
struct MetagameConfigCollection;
}
namespace ui {
class MatchFrame;
}

namespace app {

class ShownSearch;

// A match of the scene "OnlineScene".
struct OnlineScene {
  struct Player {
    std::string name, skillLevel;  // skillLevel: a level in bots.json, only for bots
    int32_t deckLevel = 0;
    std::vector<std::string> deck;  // ids of cards
    std::map<std::string, int32_t> boosters;
    std::string skin;  // empty: none
  };
  std::string tourId = "Tour1";
  double slowdownFactor = 1;
  bool emulateMatchmaking = false;  // shows the screen of the search
  double matchmakingTime = 0;       // seconds
  bool playAsPlayerB = false;
  int32_t pointsToWinMatch = 5;
  bool alternateServe = true;
  int16_t fixedServingPlayer = 1;  // who always serves if alternateServe is false: player 1 or 2
  std::string arena;               // id of the tour whose arena is used; empty: that of tourId
  Player player, bot;

  static OnlineScene Read(const json::Value& fields);
};

// Runs the player's program and a real match server in one process, for development. They talk over the
// network, without a back end.
class OnlineDelegate : public LocalServer {
 public:
  explicit OnlineDelegate(OnlineScene scene);

  const std::string& TourId() const { return _scene.tourId; }
  core::Task<match::ClientMatch::Settings> FindMatch(ui::MatchFrame& frame);  // call again for each match

 private:
  // Sets the scene's rules and arena. Server and client must have the same.
  void SetRules(match::MatchData& match, match::TerrainType& terrain, core::Services& services) const;

  const OnlineScene _scene;
  const std::shared_ptr<const metagame::MetagameConfigCollection> _configCollection;
};

}  // namespace app
