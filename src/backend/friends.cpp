#include "backend/friends.h"

#include "backend/player_index.h"
#include "backend/services.h"

namespace backend {

Player* FindPerson(Players& players, const std::string& id) {
  Player* const player = players.Find(id);
  return player && !player->data.Contains("deletedAt") ? player : nullptr;
}

std::vector<std::string> ExistingPlayers(Players& players, std::vector<std::string> ids) {
  const PlayerIndex& index = players.Index();
  std::erase_if(ids, [&](const std::string& id) { return !index.Has(kTrophyBoard, id); });
  return ids;
}

std::vector<std::string> PlayerList::All() const {
  std::vector<std::string> ids;
  if (const json::Value& list = _player.data[_key]; list.IsArray())
    for (const json::Value& id : list.Items())
      if (id.IsText()) ids.push_back(id.Text());
  return ids;
}

bool PlayerList::Has(std::string_view id) const { return std::ranges::count(All(), id) > 0; }

bool PlayerList::Add(const std::string& id) {
  if (Has(id)) return false;
  json::Value list = _player.data[_key].IsArray() ? _player.data[_key] : json::Array();
  list.Add(id);
  _player.data.Set(_key, list);
  return true;
}

void PlayerList::Add(const std::vector<std::string>& ids) {
  constexpr size_t most = 5000, longest = 200;
  const std::vector<std::string> all = All();
  std::set<std::string> known(all.begin(), all.end());
  json::Value list = _player.data[_key].IsArray() ? _player.data[_key] : json::Array();
  for (const std::string& id : ids)
    if (list.Size() < most && id.size() <= longest && known.insert(id).second) list.Add(id);
  _player.data.Set(_key, list);
}

bool PlayerList::Remove(std::string_view id) {
  if (!Has(id)) return false;
  json::Value rest = json::Array();
  for (const std::string& other : All())
    if (other != id) rest.Add(other);
  _player.data.Set(_key, rest);
  return true;
}

std::vector<std::pair<std::string, int64_t>> PlayerTimes::All() const {
  std::vector<std::pair<std::string, int64_t>> times;
  if (const json::Value& all = _player.data[_key]; all.IsObject())
    for (const auto& [id, time] : all.Members())
      if (time.IsNumber()) times.emplace_back(id, time.Int());
  return times;
}

int64_t PlayerTimes::Of(std::string_view id) const {
  const json::Value& time = _player.data[_key][id];
  return time.IsNumber() ? time.Int() : 0;
}

void PlayerTimes::Set(const std::string& id, int64_t time) {
  json::Value all = _player.data[_key].IsObject() ? _player.data[_key] : json::Object();
  all.Set(id, time);
  _player.data.Set(_key, all);
}

void PlayerTimes::Remove(std::string_view id) {
  if (Of(id) == 0) return;
  json::Value all = _player.data[_key];
  all.Remove(id);
  _player.data.Set(_key, all);
}

const std::string& OpponentIn(const json::Value& challenge, const std::string& playerId) {
  const std::string& first = challenge.At("teamA")[0].At("publicId").Text();
  return first == playerId ? challenge.At("teamB")[0].At("publicId").Text() : first;
}

json::Value TakeChallenges(Player& player, const std::function<bool(const json::Value& challenge)>& test) {
  json::Value taken, rest = json::Array();
  const json::Value all = player.data[kChallenges];
  if (!all.IsArray()) return taken;
  for (const json::Value& challenge : all.Items())
    if (!test(challenge))
      rest.Add(challenge);
    else if (taken.IsNull())
      taken = challenge;
  if (!taken.IsNull()) player.data.Set(kChallenges, rest);
  return taken;
}

json::Value EndChallenges(Player& player, Player& other) {
  const auto end = [](Player& one, const Player& another) {
    return TakeChallenges(
        one, [&](const json::Value& challenge) { return OpponentIn(challenge, one.id) == another.id; });
  };
  const json::Value own = end(player, other), theirs = end(other, player);
  return own.IsNull() ? theirs : own;
}

void PushChallengeEnd(Services& services, const json::Value& challenge, const std::string& playerId,
                      const std::string& cancellerId) {
  services.push(playerId, "metagame.matchmakingHandler.friendMatchCancelled",
                json::Object({{"payload", json::Object({{"cancellerPublicId", cancellerId},
                                                        {"matchId", challenge["friendMatchId"]}})}}));
}

void PushFriendsChanged(const Services& services, const std::string& playerId) {
  services.push(playerId, "metagame.friendsHandler.friendListUpdated", json::Object());
}

int64_t FriendMatchesMutedUntil(const Player& player) {
  const json::Value& until = player.data[kMutedUntil];
  return until.IsNumber() ? until.Int() : 0;
}
void MuteFriendMatches(Player& player, int64_t until) { player.data.Set(kMutedUntil, until); }

}  // namespace backend
