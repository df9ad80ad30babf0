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

// The player's titles. One of them, or none, is shown beside the player's name.
class MetagamePlayerTitlesCache final : public MetagameCache<MetagamePlayerTitlesCache>, public core::Object {
 public:
  explicit MetagamePlayerTitlesCache(std::shared_ptr<net::IMetagameClientQueue> queue)
      : _queue(std::move(queue)) {}

  core::Task<> LoadTitles();                       // all titles of the game; doesn't notify observers
  void UpdateCache(const json::Value& inventory);  // the player's own; doesn't notify observers

  const std::vector<PlayerTitle>& OwnedTitles() const { return _owned; }
  const PlayerTitle& EquippedTitle() const;  // has the empty UUID if there is none
  std::string EquippedTitleId() const;       // empty if there is none
  static bool IsEmptyTitle(std::string_view titleId);

  const PlayerTitle* TryGetTitleConfig(std::string_view titleId) const;  // null if unknown
  std::string GetTitleLocalization(std::string_view titleId) const;      // text key; empty if unknown

  // Call this after the back end has given the title. Equips it if no other one is equipped.
  void EarnTitle(const std::string& titleId);
  // The back end's refusals are only logged.
  core::Task<> EquipTitle(std::string titleId);
  core::Task<> UnequipTitle();

  // Calls `add` once for each title of the game, as soon as the titles are loaded.
  void SetRewardConfigs(std::function<void(const RewardConfig&)> add);

 private:
  void RegisterRewards();
  void Wear(const PlayerTitle* title);  // null: no title

  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  PlayerTitlesConfig _all;
  std::vector<PlayerTitle> _owned;
  std::function<void(const RewardConfig&)> _addReward;
  std::set<std::string> _rewards;
};

}  // namespace metagame
