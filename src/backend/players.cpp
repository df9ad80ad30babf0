#include "backend/players.h"

#include <random>

#include "engine/core/files.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "foundation/security/crypto.h"
#include "foundation/values/generators.h"

namespace backend {

static std::string HashOf(std::string_view token) { return foundation::ToHex(foundation::Sha256(token)); }

// The first device's token, those of others, and one that nobody has used yet.
static constexpr const char *kFirst = "tokenHash", *kOthers = "otherTokenHashes",
                            *kOffered = "offeredTokenHash";

static std::vector<std::string> TokenHashesOf(const json::Value& data) {
  std::vector<std::string> hashes{data.At(kFirst).Text()};
  if (const json::Value& others = data[kOthers]; others.IsArray())
    for (const json::Value& hash : others.Items()) hashes.push_back(hash.Text());
  if (const json::Value& offered = data[kOffered]; offered.IsText()) hashes.push_back(offered.Text());
  return hashes;
}

Players::Players(std::filesystem::path folder, std::function<json::Value()> newPlayer)
    : _folder(std::move(folder)), _newPlayer(std::move(newPlayer)) {
  std::filesystem::create_directories(_folder);
  for (const auto& file : std::filesystem::directory_iterator(_folder))
    if (file.path().extension() == ".json") Read(file.path().stem());
}

Players::Entry* Players::Read(const std::string& id) {
  // Ids come from outside and become part of a path.
  if (id.empty() || !std::ranges::all_of(id, [](uint8_t c) { return std::isalnum(c) || c == '-'; }))
    return nullptr;
  std::error_code missing;
  const auto written = std::filesystem::last_write_time(File(id), missing);
  if (missing) {
    _players.erase(id);
    return nullptr;
  }
  const auto known = _players.find(id);
  if (known != _players.end() && known->second.written == written) return &known->second;

  Entry entry{{id, {}}, written};
  try {
    entry.player.data = json::ParseFile(File(id));
    for (const std::string& hash : TokenHashesOf(entry.player.data)) _idsByToken[hash] = id;
    const json::Value newPlayer = _newPlayer();
    for (const auto& [key, value] : newPlayer.Members())
      if (!entry.player.data.Contains(key)) entry.player.data.Set(key, value);
    if (const json::Value& inventory = newPlayer["inventory"];  // was there before the cards were
        inventory.Contains("items") && !entry.player.data["inventory"].Contains("items"))
      entry.player.data.Set("inventory", inventory);
  } catch (const core::Error& error) {
    logging::Error(error, "Unreadable player {file}", {File(id).string()});
    if (known == _players.end()) return nullptr;
    known->second.written = written;
    known->second.isUnreadable = true;
    return &known->second;
  }
  return &(_players[id] = std::move(entry));
}

Players::Created Players::Create() {
  const std::string token = foundation::RandomHex(32), id = foundation::GuidGenerator().GenerateId();
  json::Value data = _newPlayer();
  if (data.Size() == 0) throw core::OutOfRange("there is no document of what new players have");
  data.Set(kFirst, HashOf(token));
  data.Set("privateId", foundation::RandomHex(8));
  if (!data.Contains("name")) {
    std::random_device random;
    const std::string number = std::to_string(10'000 + random() % 10'000);
    data.Set("name", "player" + number.substr(1));  // by which clients know that nobody has chosen it
  }
  Entry& entry = _players[id] = {{id, std::move(data)}};
  _idsByToken[HashOf(token)] = id;
  if (_isChanging)
    _before.emplace(id, nullptr);
  else
    Write(entry);
  return {entry.player, token};
}

Player* Players::Find(const std::string& id) {
  // Once it belongs to a change, nobody exchanges it.
  if (_before.contains(id)) return &_players.at(id).player;
  Entry* entry = Read(id);
  if (!entry) return nullptr;
  if (_isChanging) _before.emplace(id, entry->player.data);
  return &entry->player;
}

Player* Players::FindByToken(std::string_view accessToken) {
  const std::string hash = HashOf(accessToken);
  const auto id = _idsByToken.find(hash);
  Player* player = id == _idsByToken.end() ? nullptr : Find(id->second);
  if (!player || !std::ranges::count(TokenHashesOf(player->data), hash)) return nullptr;
  if (_isChanging && player->data[kOffered] == json::Value(hash)) {
    json::Value others = player->data[kOthers].IsArray() ? player->data[kOthers] : json::Array();
    others.Add(hash);
    player->data.Set(kOthers, others);
    player->data.Remove(kOffered);
  }
  return player;
}

Player* Players::FindLinked(std::string_view provider, const std::string& userId) {
  const std::vector<Player*> found = FindLinked(provider, std::vector{userId});
  return found.empty() ? nullptr : found.front();
}

std::vector<Player*> Players::FindLinked(std::string_view provider, const std::vector<std::string>& userIds) {
  const std::set<std::string_view> wanted(userIds.begin(), userIds.end());
  std::vector<std::string> ids;
  for (const auto& [id, entry] : _players)
    if (const json::Value& user = entry.player.data["accounts"][provider];
        user.IsText() && wanted.contains(user.Text()))
      ids.push_back(id);
  std::vector<Player*> found;
  for (const std::string& id : ids)
    if (Player* const player = Find(id)) found.push_back(player);
  return found;
}

std::string Players::OfferToken(Player& player) {
  const std::string token = foundation::RandomHex(32);
  player.data.Set(kOffered, HashOf(token));
  _idsByToken[HashOf(token)] = player.id;
  return token;
}

void Players::ForgetTokens(Player& player) {
  player.data.Set(kFirst, "");
  player.data.Remove(kOthers);
  player.data.Remove(kOffered);
}

void Players::Write(Entry& entry) {
  const std::filesystem::path file = File(entry.player.id);
  if (std::exchange(entry.isUnreadable, false))  // somebody's work: he may want to mend it
    std::filesystem::rename(file, file.string() + ".unreadable");
  core::ReplaceFile(file, json::Write(entry.player.data, 2));
  entry.written = std::filesystem::last_write_time(file);
}

void Players::BeginChange() { _isChanging = true; }

void Players::Save() {
  std::vector<std::string> saved;
  try {
    for (const auto& [id, before] : _before) {
      Entry& entry = _players.at(id);
      if (entry.player.data == before) continue;
      Write(entry);
      saved.push_back(id);
    }
  } catch (...) {
    const auto before = _before;
    TakeBack();
    for (const std::string& id : saved)
      if (!before.at(id).IsNull())
        core::Guarded("Taking back a half-saved change", [&] { Write(_players.at(id)); });
    throw;
  }
  _before.clear();
  _isChanging = false;
}

void Players::TakeBack() {
  for (auto& [id, before] : _before) {
    Entry& entry = _players.at(id);
    if (before.IsNull()) {
      std::error_code none;  // it has a file only when saving failed half-way
      std::filesystem::remove(File(id), none);
      _idsByToken.erase(entry.player.data[kFirst].Text());
      _players.erase(id);
    } else if (!(entry.player.data == before)) {
      entry.player.data = std::move(before);
    }
  }
  _before.clear();
  _isChanging = false;
}

}  // namespace backend
