#pragma once

#include "engine/core/ordered_map.h"
#include "match/assembly/data/player_title.h"
#include "metagame/caches/metagame_cache.h"
#include "net/metagame/request_lanes.h"

namespace metagame {

struct RewardConfig;
using match::PlayerTitle;

// The titles that the game has, by id.
struct PlayerTitlesConfig {
  core::OrderedMap<std::string, PlayerTitle> Configs;

  static PlayerTitlesConfig Read(const json::Value& data);  // {"titlesConfig": …}
};

// The player's titles, of which he wears one or none beside his name.
class MetagamePlayerTitlesCache final : public MetagameCache<MetagamePlayerTitlesCache>, public core::Object {
 public:
  explicit MetagamePlayerTitlesCache(std::shared_ptr<net::IMetagameClientQueue> queue)
      : _queue(std::move(queue)) {}

  core::Task<> LoadTitles();                       // all that there are. Tells nobody
  void UpdateCache(const json::Value& inventory);  // the player's own. Tells nobody

  const std::vector<PlayerTitle>& OwnedTitles() const { return _owned; }
  const PlayerTitle& EquippedTitle() const;  // one with the empty UUID: none
  std::string EquippedTitleId() const;       // empty: none
  static bool IsEmptyTitle(std::string_view titleId);

  const PlayerTitle* TryGetTitleConfig(std::string_view titleId) const;  // null: unknown
  std::string GetTitleLocalization(std::string_view titleId) const;      // its text's key; empty: unknown

  void EarnTitle(const std::string& titleId);  // the back end has given it. The first one is worn at once
  // The back end's refusals are only logged.
  core::Task<> EquipTitle(std::string titleId);
  core::Task<> UnequipTitle();

  // Is given each title as a reward, once, as soon as it is known.
  void SetRewardConfigs(std::function<void(const RewardConfig&)> add);

 private:
  void RegisterRewards();
  void Wear(const PlayerTitle* title);  // null: none

  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  PlayerTitlesConfig _all;
  std::vector<PlayerTitle> _owned;
  std::function<void(const RewardConfig&)> _addReward;
  std::set<std::string> _rewards;
};

}  // namespace metagame
