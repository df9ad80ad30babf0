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
    std::string name, skillLevel;  // of a bot: "supereasy", "easy", "medium" or "hard"
    int32_t deckLevel = 0;
    std::vector<std::string> deck;  // ids of cards
    std::map<std::string, int32_t> boosters;
    std::string skin;  // empty: none
  };
  std::string tourId = "Tour1";
  double slowdownFactor = 1;
  bool emulateMatchmaking = false;  // with the search's screen
  double matchmakingTime = 0;       // seconds
  bool playAsPlayerB = false;
  int32_t pointsToWinMatch = 5;
  bool alternateServe = true;
  int16_t fixedServingPlayer = 1;  // otherwise: player 1 or 2
  std::string arena;               // of another tour; empty: the tour's own
  Player player, bot;

  static OnlineScene Read(const json::Value& fields);
};

// A development root in which the player's program and a real match server run side by side, over the network but
// without a back end.
class OnlineDelegate : public LocalServer {
 public:
  explicit OnlineDelegate(OnlineScene scene);

  const std::string& TourId() const { return _scene.tourId; }
  core::Task<match::ClientMatch::Settings> FindMatch(ui::MatchFrame& frame);  // once more for each match

 private:
  // The scene's rules and place. Server and client must have the same.
  void SetRules(match::MatchData& match, match::TerrainType& terrain, core::Services& services) const;

  const OnlineScene _scene;
  const std::shared_ptr<const metagame::MetagameConfigCollection> _configCollection;
};

}  // namespace app
