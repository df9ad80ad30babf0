#pragma once

#include "engine/core/json.h"

namespace backend {

// All that is known of one player. Handlers keep their own things under their own keys.
struct Player {
  std::string id;  // public
  json::Value data;
};

// One JSON file a player, named after the public id. Operators may edit these files at any time. What changes
// players runs inside Services::Change, which saves them or takes everything back.
class Players {
 public:
  // `newPlayer` says what players have from the start, and what files lack that were written before it
  // existed.
  Players(std::filesystem::path folder, std::function<json::Value()> newPlayer);

  struct Created {
    Player& player;
    std::string accessToken;
  };
  Created Create();

  Player* Find(const std::string& id);
  Player* FindByToken(std::string_view accessToken);  // who asks
  // Whose account is linked to a login provider's player; null: nobody's.
  Player* FindLinked(std::string_view provider, const std::string& userId);
  std::vector<Player*> FindLinked(std::string_view provider, const std::vector<std::string>& userIds);

  void ForEach(const std::function<void(const Player&)>& read) const {
    for (const auto& [id, entry] : _players) read(entry.player);
  }

  // For one more device of a player. Until it is used the next one replaces it.
  std::string OfferToken(Player& player);
  void ForgetTokens(Player& player);  // nobody gets in any more

  void BeginChange();
  void Save();      // everybody who changed since then
  void TakeBack();  // everything that changed since then
  bool IsChanging() const { return _isChanging; }

 private:
  struct Entry {
    Player player;
    std::filesystem::file_time_type written{};
    bool isUnreadable = false;  // as edited last: the player goes on as he was
  };

  std::filesystem::path File(const std::string& id) const { return _folder / (id + ".json"); }
  Entry* Read(const std::string& id);  // null when there is no such player
  void Write(Entry& entry);

  const std::filesystem::path _folder;
  const std::function<json::Value()> _newPlayer;
  std::map<std::string, Entry> _players;
  std::map<std::string, std::string, std::less<>> _idsByToken;  // tokens only as hashes
  bool _isChanging = false;
  std::map<std::string, json::Value>
      _before;  // of everybody found since the change began; null: created in it
};

}  // namespace backend
