#include "backend/players.h"

#include <random>

#include "backend/database.h"
#include "backend/friends.h"
#include "backend/player_index.h"
#include "backend/refusal.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "foundation/security/crypto.h"
#include "foundation/values/generators.h"

namespace backend {

constexpr size_t kMaxIdle = 1000;  // players without a connection that stay in memory
// Honest players have some 60 kB, and those who own everything some 230 kB and 8,500 values. Kept answers to
// repeated requests come on top.
constexpr size_t kLargestDocument = 600'000;
constexpr size_t kLargestOnFullDisk = 300'000;
constexpr size_t kMostValues = 30'000;  // short values take far more memory than space in the database

static std::string HashOfToken(std::string_view token) {
  return foundation::ToHex(foundation::Sha256(token));
}

// Members with the hashes of tokens: the first device's, those of other devices, one that nobody has used
// yet, and all that a deleted account had.
static constexpr const char *kFirst = "tokenHash", *kOthers = "otherTokenHashes",
                            *kOffered = "offeredTokenHash", *kFormer = "formerTokenHashes";

std::string DocumentsVersionOf(const Player& player) { return json::ToText(player.data["documents"]); }

std::string GeneratePlayerName() {
  std::random_device random;
  const std::string number = std::to_string(10'000 + random() % 10'000);
  return "player" + number.substr(1);
}

int64_t ShownVipTier(const Player& player) {
  const json::Value &tier = player.data["vipTier"], &vip = player.data["vip"];
  const bool isHidden = vip["isVIP"] == json::Value(true) && vip["enabled"] == json::Value(false);
  return isHidden || tier.GetKind() != json::Kind::Int ? 0 : tier.Int();
}

static json::Value SummaryOf(const json::Value& data) {
  json::Value summary = json::Object();
  for (const char* key : {"name", "providerUserPicURL", "winStreak", "clubId", "lastLogin", "cheerUpRequest"})
    if (data.Contains(key)) summary.Set(key, data[key]);
  if (const json::Value& trophies = data["balances"]["trophies"]; trophies.IsNumber())
    summary.Set("balances", json::Object({{"trophies", trophies}}));
  if (const json::Value& user = data["accounts"]["facebook"]; user.IsText())
    summary.Set("accounts", json::Object({{"facebook", user}}));
  // Always set: a summary without it was saved by a former release.
  summary.Set(kMutedUntil, data[kMutedUntil].IsNumber() ? data[kMutedUntil] : json::Value(0));
  return summary;
}

Players::Players(Database& database, std::function<json::Value()> newPlayer,
                 std::function<bool()> hasRoomOnDisk)
    : _database(database),
      _index(std::make_unique<PlayerIndex>(database)),
      _newPlayer(std::move(newPlayer)),
      _hasRoomOnDisk(std::move(hasRoomOnDisk)) {}
Players::~Players() = default;

// Null when there is no such player.
json::Value Players::Read(const std::string& id) const {
  json::Value document;
  _database.Run("SELECT document FROM players WHERE id = ?", {id},
                [&](const Database::Row& row) { document = json::Parse(row.Text(0), "player " + id); });
  return document;
}

json::Value Players::Complete(json::Value document, const json::Value& newPlayer) {
  for (const auto& [key, value] : newPlayer.Members())
    if (!document.Contains(key)) document.Set(key, value);
  if (const json::Value& inventory = newPlayer["inventory"];  // older inventories have no cards
      inventory.Contains("items") && !document["inventory"].Contains("items"))
    document.Set("inventory", inventory);
  json::Value gifts = document["compensations"];
  if (const json::Value& all = newPlayer["compensations"]; all.IsObject() && gifts.IsObject()) {
    for (const auto& [id, gift] : all.Members())  // also former ones: operators may have corrected them
      if (gifts[id] != gift) gifts.Set(id, gift);
    document.Set("compensations", std::move(gifts));
  }
  return document;
}

// Returns how many values a document has, or more if its texts contain punctuation.
static size_t CountValues(std::string_view document) {
  size_t values = 0;
  for (const char c : document) values += (c == ',') | (c == '[') | (c == '{');
  return values;
}

// Limits the size of the asking player's document. A document that is larger already must not grow.
void Players::CheckSize(const std::string& id, const std::string& document) const {
  if (id != _asker || _hasDrawn || document.size() <= kMostValues) return;
  const bool isLong = document.size() > kLargestOnFullDisk &&
                      document.size() > (_hasRoomOnDisk() ? kLargestDocument : kLargestOnFullDisk);
  const size_t values = CountValues(document);
  if (!isLong && values <= kMostValues) return;
  const std::string before = json::Write(_before.at(id).data);
  if ((isLong && document.size() > before.size()) || (values > kMostValues && values > CountValues(before)))
    throw Refusal(foundation::TarrowCodes::BadRequest, "this is too much to keep");
}

void Players::AdmitDraw() {
  if (_asker.empty() || _hasDrawn) return;
  const std::string document = json::Write(_before.at(_asker).data);
  if (document.size() > 2 * kLargestDocument || CountValues(document) > 2 * kMostValues)
    throw Refusal(foundation::TarrowCodes::BadRequest, "there is no room for prizes");
  _hasDrawn = true;
}

void Players::Store(const std::string& id, const json::Value& before, const json::Value& after) {
  const std::string document = json::Write(after);
  CheckSize(id, document);
  _database.Run(
      "INSERT INTO players VALUES (?, 1, ?, ?) ON CONFLICT DO UPDATE SET "
      "revision = revision + 1, summary = excluded.summary, document = excluded.document",
      {id, json::Write(SummaryOf(after)), document});
  _index->Update(id, before, after);
}

Players::Created Players::Create() {
  const std::string token = foundation::RandomHex(32), id = foundation::GuidGenerator().GenerateId();
  json::Value data = _newPlayer();
  if (data.Size() == 0) throw core::OutOfRange("there is no document of what new players have");
  data.Set(kFirst, HashOfToken(token));
  data.Set("privateId", foundation::RandomHex(8));
  if (!data.Contains("name")) data.Set("name", GeneratePlayerName());
  Entry& entry = _known[id] = {{id, data}, {}, ++_uses};
  if (_isChanging)
    _before.emplace(id, Before());
  else
    Store(id, {}, entry.stored = data);
  return {entry.player, token};
}

Player* Players::Find(const std::string& id) {
  auto known = _known.find(id);
  if (known == _known.end()) {
    Entry entry{{id, {}}};
    try {
      entry.stored = Read(id);
      if (entry.stored.IsNull()) return nullptr;
      entry.player.data = Complete(entry.stored, _newPlayer());
    } catch (const core::Error& error) {
      logging::Error(error, "Unreadable player {id}", {id});
      return nullptr;
    }
    known = _known.emplace(id, std::move(entry)).first;
  }
  Entry& entry = known->second;
  entry.lastUse = ++_uses;
  if (_isChanging) _before.try_emplace(id, entry.player.data, entry.stored);
  return &entry.player;
}

Player* Players::FindByHash(const std::string& hash) {
  Player* const player = Find(Index().FindByToken(hash));
  return player && std::ranges::count(TokenHashesOf(player->data), hash) ? player : nullptr;
}

bool Players::BelongedToDeletedAccount(std::string_view accessToken) {
  const Player* const player = FindByHash(HashOfToken(accessToken));
  return player && player->data.Contains("deletedAt");
}

Player* Players::FindByToken(std::string_view accessToken) {
  const std::string hash = HashOfToken(accessToken);
  Player* const player = FindByHash(hash);
  if (!player || player->data.Contains("deletedAt")) return nullptr;
  const json::Value& former = player->data[kFormer];
  const bool isFormer = former.IsArray() && std::ranges::count(former.Items(), json::Value(hash)) > 0;
  return isFormer ? nullptr : player;
}

Player* Players::UseToken(std::string_view accessToken) {
  Player* const player = FindByToken(accessToken);
  if (player && player->data[kOffered] == json::Value(HashOfToken(accessToken))) AcceptOfferedToken(*player);
  return player;
}

Player* Players::FindLinked(std::string_view provider, const std::string& userId) {
  const std::vector<Player*> found = FindLinked(provider, std::vector{userId});
  return found.empty() ? nullptr : found.front();
}

std::vector<Player*> Players::FindLinked(std::string_view provider, const std::vector<std::string>& userIds) {
  std::vector<Player*> found;
  for (const std::string& userId : std::set(userIds.begin(), userIds.end()))
    for (const std::string& id : Index().FindLinked(provider, userId))
      if (Player* const player = Find(id)) found.push_back(player);
  return found;
}

std::optional<Player> Players::Summary(const std::string& id) const {
  if (const auto known = _known.find(id); known != _known.end())
    return Player{id, SummaryOf(known->second.player.data)};
  std::optional<Player> summary;
  try {
    _database.Run("SELECT summary FROM players WHERE id = ?", {id}, [&](const Database::Row& row) {
      summary = Player{id, json::Parse(row.Text(0), "summary of " + id)};
    });
    return summary;
  } catch (const core::Error& error) {
    logging::Error(error, "The whole document of {player} is read", {id});
  }
  core::Guarded("Reading a player", [&] { summary = Player{id, SummaryOf(Read(id))}; });
  return summary;
}

const PlayerIndex& Players::Index() {
  if (_isChanging) Save();
  return *_index;
}

std::string Players::OfferToken(Player& player) {
  const std::string token = foundation::RandomHex(32);
  player.data.Set(kOffered, HashOfToken(token));
  return token;
}

void Players::AcceptOfferedToken(Player& player) {
  const json::Value offered = player.data[kOffered];
  if (!offered.IsText()) return;
  const json::Value before = player.data[kOthers].IsArray() ? player.data[kOthers] : json::Array();
  json::Value others = json::Array();
  for (const json::Value& other : before.Items().last(std::min(before.Size(), kMaxOtherTokens - 1)))
    others.Add(other);
  others.Add(offered);
  player.data.Set(kOthers, others);
  player.data.Remove(kOffered);
}

void Players::ForgetTokens(Player& player) {
  json::Value former = json::Array();
  for (const std::string& hash : TokenHashesOf(player.data)) former.Add(hash);
  player.data.Set(kFormer, former);
  player.data.Set(kFirst, "");
  player.data.Remove(kOthers);
  player.data.Remove(kOffered);
}

void Players::Save() {
  for (const auto& [id, before] : _before) {
    Entry& entry = _known.at(id);
    if (entry.player.data != entry.stored) Store(id, entry.stored, entry.player.data);
    entry.stored = entry.player.data;  // even if equal: comparing a shared tree takes no time
  }
}

void Players::EndChange() {
  _before.clear();
  _isChanging = _hasDrawn = false;
  _asker.clear();
}

void Players::RollBack() {
  for (auto& [id, before] : _before) {
    Entry& entry = _known.at(id);
    entry.player.data = std::move(before.data);
    entry.stored = std::move(before.stored);
    if (entry.player.data.IsNull()) _known.erase(id);
  }
  EndChange();
}

void Players::ReloadEdited() {
  std::vector<std::pair<std::string, std::string>> edited;
  _database.Run("SELECT id, document FROM edited", {},
                [&](const Database::Row& row) { edited.emplace_back(row.Text(0), row.Text(1)); });
  for (const auto& [id, formerly] : edited) {
    json::Value before, after;
    try {
      if (!formerly.empty()) before = json::Parse(formerly, "player " + id);
      after = Read(id);
    } catch (const core::Error& error) {
      logging::Error(error, "Unreadable player {id}: the former document stays", {id});
      after = before;
    }
    if (after.IsNull())
      _index->Update(id, before, after);
    else
      Store(id, before, after);
    if (const json::Value& token = after[kFirst];
        after.Contains("deletedAt") && token.IsText() && !token.Text().empty())
      _markedAsDeleted.insert(id);
    constexpr const char* access[] = {"ban", "clubId", kFirst, kOthers};
    if (!before.IsNull() &&
        std::ranges::any_of(access, [&](const char* key) { return before[key] != after[key]; }))
      _withEditedAccess.insert(id);
    if (const auto known = _known.find(id); known != _known.end()) {
      if (after.IsNull())
        _known.erase(known);
      else
        known->second = {{id, Complete(after, _newPlayer())}, after, known->second.lastUse};
    }
  }
  if (!edited.empty()) _database.Run("DELETE FROM edited");
}

void Players::ForgetAll() { _known.clear(); }

void Players::AddMissingFields() {
  const json::Value newPlayer = _newPlayer();
  for (auto& [id, entry] : _known) entry.player.data = Complete(entry.player.data, newPlayer);
}

void Players::Forget(const std::function<bool(const std::string& id)>& isNeeded) {
  if (_known.size() < 2 * kMaxIdle) return;
  std::vector<std::pair<uint64_t, std::string>> idle;
  for (const auto& [id, entry] : _known)
    if (!isNeeded(id)) idle.emplace_back(entry.lastUse, id);
  if (idle.size() <= kMaxIdle) return;
  const auto latest = idle.end() - kMaxIdle;
  std::ranges::nth_element(idle, latest);
  for (auto old = idle.begin(); old != latest; ++old) _known.erase(old->second);
}

void Players::ImportFormer(const std::string& id, const json::Value& document) {
  if (Read(id).IsNull()) Store(id, {}, document);
}

}  // namespace backend
