#pragma once

#include "engine/core/json.h"

namespace backend {

// All that is known of one player. Handlers keep their own things under their own keys.
struct Player {
  std::string id;  // public
  json::Value data;
};

// One JSON file a player, named after the public id.
class Players {
 public:
  explicit Players(std::filesystem::path folder);

  struct Created {
    Player& player;
    std::string accessToken;
  };
  Created Create();

  Player* Find(const std::string& id);
  Player* FindByToken(std::string_view accessToken);  // who asks
  void Save(const Player& player) const;

 private:
  std::filesystem::path _folder;
  std::map<std::string, Player> _players;
  std::map<std::string, std::string, std::less<>> _idsByToken;  // tokens only as hashes
};

}  // namespace backend
