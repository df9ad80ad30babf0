#pragma once

#include "engine/core/json.h"

namespace backend {

class Database;
class PlayerIndex;

// All that is known of one player. Handlers keep their own things under their own keys.
struct Player {
  std::string id;  // public
  json::Value data;
};

std::string DocumentsOf(const Player& player);  // by whose version his game plays: see Documents::Reading
std::string AutomaticName();                    // by which clients know that nobody has chosen it

// An account is opened by its first token and by as many others, the latest.
inline constexpr size_t kMostOtherTokens = 20;

// A row each in the database, which operators may edit at any time. Whoever is asked for is read and stays in memory for
// a while. What changes players runs inside Services::Change, which saves them or takes everything back.
class Players {
 public:
  // `newPlayer` says what players have from the start, and what those lack that were written before it existed.
  Players(Database& database, std::function<json::Value()> newPlayer);
  ~Players();

  struct Created {
    Player& player;
    std::string accessToken;
  };
  Created Create();

  Player* Find(const std::string& id);
  Player* FindByToken(std::string_view accessToken);  // who asks
  bool IsOfDeleted(std::string_view accessToken);     // whether it has opened an account that is gone
  // Whose account is linked to a login provider's player; null: nobody's.
  Player* FindLinked(std::string_view provider, const std::string& userId);
  std::vector<Player*> FindLinked(std::string_view provider, const std::vector<std::string>& userIds);
  // What anybody sees of him, without reading the rest: his name, picture, trophies, wins in a row, club and last visit.
  std::optional<Player> Summary(const std::string& id) const;
  const PlayerIndex& Index();  // knows also what the running change has done

  // For one more device of a player. Until it is used the next one replaces it.
  std::string OfferToken(Player& player);
  void ForgetTokens(Player& player);  // nobody gets in any more; IsOfDeleted goes on knowing them

  void BeginChange() { _isChanging = true; }
  // By whose request the change is made: his own document stays below a megabyte. Empty: nobody's.
  void SetAsker(const std::string& id) { _asker = id; }
  const std::string& Asker() const { return _asker; }
  void Save();      // everybody who has changed since then
  void TakeBack();  // all of that, also when it is saved
  void EndChange();
  bool IsChanging() const { return _isChanging; }

  void FollowEdits();  // by others, to the database
  void ForgetAll();    // not within a change: the database has others now, or what was saved is lost
  void CompleteAll();  // what new players have has changed
  // Lets go of those who were asked for longest ago. Not within a change.
  void Forget(const std::function<bool(const std::string& id)>& isNeeded);

  // From before there was a database: null when he is known already.
  void TakeOver(const std::string& id, const json::Value& document);

 private:
  struct Entry {
    Player player;
    json::Value stored;  // as the database has him; null: not yet
    uint64_t lastUse = 0;
  };
  struct Before {  // the change
    json::Value data, stored;
  };
  Player* FindByHash(const std::string& hash);  // of a token
  json::Value Read(const std::string& id) const;
  static json::Value Complete(json::Value document, const json::Value& newPlayer);
  void Store(const std::string& id, const json::Value& before, const json::Value& after);
  void CheckSize(const std::string& id, size_t size) const;

  Database& _database;
  const std::unique_ptr<PlayerIndex> _index;
  const std::function<json::Value()> _newPlayer;
  std::unordered_map<std::string, Entry> _known;
  uint64_t _uses = 0;
  bool _isChanging = false;
  std::string _asker;
  std::map<std::string, Before> _before;  // of everybody found since the change began
};

}  // namespace backend
