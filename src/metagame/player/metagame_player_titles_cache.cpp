/*
 * Keeps the known player titles and the ones that this player owns, and tracks which is worn.
 * LoadTitles fills the known ones, UpdateCache replaces the owned ones from an inventory, and
 * EarnTitle adds to them locally. Equipping and unequipping wait for the back end's consent before
 * they change the owned titles. Known titles are also registered as rewards, whichever of
 * LoadTitles and SetRewardConfigs comes first.
 */
#include "metagame/player/metagame_player_titles_cache.h"

#include "engine/core/fields.h"
#include "foundation/values/string_extensions.h"
#include "metagame/model/rewards/reward_config.h"
#include "net/metagame/request_options.h"
#include "platform/modules/logger.h"

namespace metagame {

static PlayerTitle ReadTitle(const json::Value& data) {
  if (data.Size() == 0) throw core::Format("a title without members");
  return json::Read<PlayerTitle>(data, json::Lenient, "title");
}

PlayerTitlesConfig PlayerTitlesConfig::Read(const json::Value& data) {
  PlayerTitlesConfig titles;
  for (const json::Member& member : data.At("titlesConfig").Members()) {
    PlayerTitle title = ReadTitle(member.value);
    // The member's key is the id, whatever the value itself says.
    title.Id = member.key;
    titles.Configs.insert_or_assign(member.key, std::move(title));
  }
  return titles;
}

core::Task<> MetagamePlayerTitlesCache::LoadTitles() {
  const json::Value answer = co_await _queue->RequestOffQueueAsync("metagame.titlesHandler.getTitlesConfig");
  // Read builds a separate config, so an error while reading leaves the earlier titles in place.
  _all = PlayerTitlesConfig::Read(answer);
  RegisterRewards();
}

void MetagamePlayerTitlesCache::UpdateCache(const json::Value& inventory) {
  const json::Value* const titles = inventory.Find("titles");
  if (!titles) return;
  // Cleared before the type is checked, so a value that isn't a list leaves no owned titles,
  // whereas an inventory without "titles" keeps them.
  _owned.clear();
  if (!titles->IsArray())
    return platform::Logger::LogError("Owned titles are not a list: {titles}", {json::Write(*titles)});
  // The try is inside the loop, so one unreadable title is logged and skipped while the others are
  // kept.
  for (const json::Value& title : titles->Items()) try {
      _owned.push_back(ReadTitle(title));
    } catch (const core::Error& error) {
      platform::Logger::LogError(error, "Failed to parse owned title {title}", {json::Write(title)});
    }
}

const PlayerTitle& MetagamePlayerTitlesCache::EquippedTitle() const {
  // Static, since a reference is returned even if nothing is worn. EquippedTitleId turns this
  // placeholder's id into an empty string.
  static const PlayerTitle none{.Id = std::string(foundation::kEmptyUuid), .IsEquipped = true};
  const auto worn = std::ranges::find(_owned, true, &PlayerTitle::IsEquipped);
  return worn == _owned.end() ? none : *worn;
}

std::string MetagamePlayerTitlesCache::EquippedTitleId() const {
  const std::string& id = EquippedTitle().Id;
  return IsEmptyTitle(id) ? "" : id;
}

bool MetagamePlayerTitlesCache::IsEmptyTitle(std::string_view titleId) {
  return titleId.empty() || titleId == foundation::kEmptyUuid;
}

const PlayerTitle* MetagamePlayerTitlesCache::TryGetTitleConfig(std::string_view titleId) const {
  const auto title = _all.Configs.find(titleId);
  return title == _all.Configs.end() ? nullptr : &title->second;
}

std::string MetagamePlayerTitlesCache::GetTitleLocalization(std::string_view titleId) const {
  const PlayerTitle* const title = TryGetTitleConfig(titleId);
  return title ? title->LocalizationKey : "";
}

void MetagamePlayerTitlesCache::EarnTitle(const std::string& titleId) {
  if (titleId.empty() || std::ranges::count(_owned, titleId, &PlayerTitle::Id)) return;
  const PlayerTitle* const known = TryGetTitleConfig(titleId);
  PlayerTitle title = known ? *known : PlayerTitle{.Id = titleId};
  // Worn at once if nothing else is; this also overwrites the flag copied from the known title.
  title.IsEquipped = EquippedTitleId().empty();
  _owned.push_back(std::move(title));
  NotifyObservers();
}

// Compares addresses, so wanted has to point into _owned itself. A pointer to a copy would take
// every title off, just as null does.
void MetagamePlayerTitlesCache::Wear(const PlayerTitle* wanted) {
  for (PlayerTitle& title : _owned) title.IsEquipped = &title == wanted;
  NotifyObservers();
}

core::Task<> MetagamePlayerTitlesCache::EquipTitle(std::string titleId) {
  const json::Value wish = json::Object({{"titleId", titleId}});
  try {
    co_await _queue->RequestAsync("metagame.titlesHandler.equipTitle", wish, net::kMayFail);
  } catch (const net::MetagameClientResponseException&) {
    co_return;  // already logged
  }
  // Searched after the wait, since UpdateCache may have rebuilt _owned in the meantime and an
  // earlier pointer would dangle.
  const auto title = std::ranges::find(_owned, titleId, &PlayerTitle::Id);
  if (title == _owned.end())
    platform::Logger::LogError("Equipped title {id} is not in the owned titles", {titleId});
  else
    Wear(&*title);
}

core::Task<> MetagamePlayerTitlesCache::UnequipTitle() {
  try {
    co_await _queue->RequestAsync("metagame.titlesHandler.unequipTitle", json::Object(), net::kMayFail);
  } catch (const net::MetagameClientResponseException&) {
    co_return;
  }
  Wear(nullptr);
}

void MetagamePlayerTitlesCache::SetRewardConfigs(std::function<void(const RewardConfig&)> add) {
  _addReward = std::move(add);
  // Forgets what the previous receiver got, so the new one is given the titles that are already
  // loaded.
  _rewards.clear();
  RegisterRewards();
}

void MetagamePlayerTitlesCache::RegisterRewards() {
  if (!_addReward) return;
  // The insertion succeeds only for a new id, so loading the titles again doesn't add a reward
  // twice.
  for (const auto& [id, title] : _all.Configs)
    if (_rewards.insert(id).second) _addReward({id, RewardCategory::TitleRewardCategory, {}});
}

}  // namespace metagame
