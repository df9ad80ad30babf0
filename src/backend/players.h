#pragma once

#include "engine/core/json.h"

namespace backend {

class Database;
class PlayerIndex;

// All that is known of one player. Each handler keeps its data under its own keys.
struct Player {
  std::string id;  // public
  json::Value data;
};

// Returns the version of the documents that the player's game has loaded, for Documents::Reading.
std::string DocumentsVersionOf(const Player& player);
std::string GeneratePlayerName();  // such as "player1234"
// The VIP tier whose badge and border everybody sees. 0: the player is no VIP, or has switched that off.
int64_t ShownVipTier(const Player& player);

// An account accepts its first token and this many others, the latest.
inline constexpr size_t kMaxOtherTokens = 20;

// Players are rows of the database, which operators may edit at any time. They are read when needed, and stay
// in memory for a while. Change them only inside Services::Change, which saves them or takes everything back.
class Players {
 public:
  // `newPlayer` returns what players have from the start. Older documents get from it what they lack.
  // `hasRoomOnDisk` returns false while the disk is nearly full.
  Players(Database& database, std::function<json::Value()> newPlayer, std::function<bool()> hasRoomOnDisk);
  ~Players();

  struct Created {
    Player& player;
    std::string accessToken;
  };
  Created Create();

  Player* Find(const std::string& id);
  // Returns the player whom an access token identifies. Null if unknown or deleted.
  Player* FindByToken(std::string_view accessToken);
  // Like FindByToken, for requests that a client makes with its token: if this is the offered one, the account
  // accepts it from now on. Without that, the next offer would lock the device out. Call within a change.
  Player* UseToken(std::string_view accessToken);
  bool BelongedToDeletedAccount(std::string_view accessToken);
  // Finds the player whose account is linked to a login provider's user. Returns null if there is none.
  Player* FindLinked(std::string_view provider, const std::string& userId);
  std::vector<Player*> FindLinked(std::string_view provider, const std::vector<std::string>& userIds);
  // What others may see of a player, without reading the whole document: name, picture, trophies, win streak,
  // club and last visit, for friends also the Facebook id and until when challenges are muted, for their club
  // their request for cheers.
  std::optional<Player> Summary(const std::string& id) const;
  const PlayerIndex& Index();  // includes what the running change has done

  // Returns a token for another device of the player. Until it is accepted, the next one replaces it.
  std::string OfferToken(Player& player);
  void AcceptOfferedToken(Player& player);  // if there are too many other tokens, the oldest stops working
  // After this the player's tokens don't work any more, but BelongedToDeletedAccount still knows them.
  void ForgetTokens(Player& player);

  void BeginChange() { _isChanging = true; }
  // The player whose request makes the change: their document stays below 600 kB and 30,000 values, and below
  // 300 kB while the disk is full. Empty if there is none.
  void SetAsker(const std::string& id) { _asker = id; }
  const std::string& Asker() const { return _asker; }
  // Call before each draw of what players are given. From then on the asker's document may grow, or players
  // could fill it up to choose what they draw: all else would be refused. Instead, the first draw is refused if
  // the document is twice as large as allowed.
  void AdmitDraw();
  void Save();      // everybody changed since BeginChange
  void RollBack();  // undoes the change, even after Save
  void EndChange();
  bool IsChanging() const { return _isChanging; }

  void ReloadEdited();  // rereads players whom others have edited in the database
  // Returns those whom an operator has marked with "deletedAt" since the last call: the rest is up to the caller.
  std::set<std::string> TakeMarkedAsDeleted() { return std::exchange(_markedAsDeleted, {}); }
  // Returns those whose ban, club or devices an operator has edited since the last call.
  std::set<std::string> TakeWithEditedAccess() { return std::exchange(_withEditedAccess, {}); }
  void ForgetAll();         // not within a change; for when the database was replaced, or couldn't save
  void AddMissingFields();  // call when the document of new players has changed
  // Drops the least recently used players from memory, except those needed. Not within a change.
  void Forget(const std::function<bool(const std::string& id)>& isNeeded);

  // Imports a player from earlier versions' files. No-op if the player exists.
  void ImportFormer(const std::string& id, const json::Value& document);

 private:
  struct Entry {
    Player player;
    json::Value stored;  // the document in the database; null: not saved yet
    uint64_t lastUse = 0;
  };
  struct Before {  // a player as they were before the running change
    json::Value data, stored;
  };
  Player* FindByHash(const std::string& hash);  // of a token
  json::Value Read(const std::string& id) const;
  static json::Value Complete(json::Value document, const json::Value& newPlayer);
  void Store(const std::string& id, const json::Value& before, const json::Value& after);
  void CheckSize(const std::string& id, const std::string& document) const;

  Database& _database;
  const std::unique_ptr<PlayerIndex> _index;
  const std::function<json::Value()> _newPlayer;
  const std::function<bool()> _hasRoomOnDisk;
  std::unordered_map<std::string, Entry> _known;
  uint64_t _uses = 0;
  bool _isChanging = false;
  std::string _asker;
  bool _hasDrawn = false;                 // whether the running change has drawn prizes
  std::map<std::string, Before> _before;  // of everybody found since the change began
  std::set<std::string> _markedAsDeleted, _withEditedAccess;
};

}  // namespace backend
