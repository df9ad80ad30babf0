#pragma once

#include "engine/core/event.h"
#include "engine/core/task.h"
#include "ui/screens/mainhub/hub_context.h"

namespace core {
class SceneObject;
}
namespace metagame {
class MetagameBagsClient;
class MetagameHealthcheckClient;
class MetagameMaxedCardTradeClient;
class MetagameSeasonClient;
class MetagameShopClient;
class MetagameStringTradeClient;
}  // namespace metagame

namespace ui {

// Keeps the hub's data up to date: requests again whatever has expired, notices new signature moves, and
// shows when the connection is bad.
class HubUpkeep : public core::Object {
 public:
  explicit HubUpkeep(const HubRef& hub);
  ~HubUpkeep() override;

  void Update();                  // about once a second while the hub shows
  void SetActive(bool isActive);  // false while the hub is hidden; matches watch their own connection

 private:
  using Wildcards = std::map<std::string, int32_t>;

  void WatchConnection();
  void RefreshInventory();
  void RefreshTrades();
  bool IsTooEarly() const;
  void RefreshDay();
  core::Task<> RefreshClubCompetition();
  void OnItemUnlocked(const std::string& itemId);  // requests a new champion's offer, and saves their decks
  void CopyGearTo(const std::string& championId);

  const HubRef _hub;
  const std::shared_ptr<metagame::MetagameShopClient> _shop;
  const std::shared_ptr<metagame::MetagameBagsClient> _bags;
  const std::shared_ptr<metagame::MetagameMaxedCardTradeClient> _cardTrade;
  const std::shared_ptr<metagame::MetagameStringTradeClient> _stringTrade;
  const std::shared_ptr<metagame::MetagameHealthcheckClient> _healthcheck;
  const std::shared_ptr<metagame::MetagameSeasonClient> _season;
  // Random delay of the daily refresh, in seconds, so that not all players' requests come at midnight.
  const int64_t _dailyRefreshDelay;
  int64_t _cardTradeRefreshTime = 0, _stringTradeRefreshTime = 0;  // Unix seconds
  Wildcards _wildcards;         // the player had these when the last trade of cards was requested
  bool _isInventoryOld = true;  // true at first, to load it when the hub opens
  core::Task<> _inventory = core::Task<>::Completed();
  core::Connection _roadChanged;
  core::Ref<core::SceneObject> _connectionMonitor;
};

}  // namespace ui
