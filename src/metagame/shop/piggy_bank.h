#pragma once

#include "configuration/runtime_configuration.h"
#include "engine/core/task.h"
#include "metagame/caches/reward_claimer.h"
#include "metagame/model/player/lifetime_events.h"
#include "metagame/model/rewards/bag_prize.h"
#include "metagame/model/shop/piggy_bank_contents.h"
#include "metagame/player/metagame_player_cache.h"
#include "net/metagame/request_lanes.h"

namespace foundation {
class IClock;
}

namespace metagame {

// PartiallyFull: full enough to be bought.
ENUM(PiggyBankState, int32_t, Empty, PartiallyFull, Full)

// A bag whose contents grow with each other bag that the player opens. Once full, it waits for a while and
// then starts again empty, but only a limited number of times.
class MetagamePiggyBankCache final : public MetagameCache<MetagamePiggyBankCache>, public core::Object {
 public:
  struct Services {
    std::shared_ptr<const foundation::IClock> clock;
    std::shared_ptr<const MetagamePiggyBankConfig> config;
    std::shared_ptr<const MetagameTourConfigs> tours;
    std::shared_ptr<const MetagamePlayerCache> player;
    std::shared_ptr<const configuration::IRuntimeConfiguration> configuration;
    std::shared_ptr<IMetagameLifetimeEvents> seen;
  };
  // As the back end stores it. Times are Unix seconds.
  struct Bank {
    int32_t Score = 0, Level = 1, Resets = 0;
    std::string TourID;  // the tour whose prices and rewards apply
    int64_t StartedAt = 0;
    int64_t ExpiresAt = 0;  // 0 until it is full
  };

  explicit MetagamePiggyBankCache(Services services) : _services(std::move(services)) {}

  void UpdateCache(const json::Value& data);                // without a "piggyBank" the player has none
  bool AddPoints(const std::string& chestType);             // for opening a bag; false if there are none
  void ForceExpire();                                       // empties it
  void HandlePiggyBankExpired(int64_t scheduledExpiresAt);  // no-op if it now expires at another time

  const Bank& Current() const { return _bank; }
  bool IsFull() const;
  bool CanBeBought() const { return metagame::CanBeBought(*_services.config, Level(), _bank.Score); }
  PiggyBankState GetState() const;
  PiggyBankState GetStateBeforeAdd() const;
  float GetFillRate() const { return metagame::GetFillRate(Level(), _bank.Score); }
  int32_t GetPercentageFull() const;
  int32_t GetPercentageFullBeforeAdd() const;
  int64_t GetRemainingTimeToExpire() const;  // seconds, not below 0

  int32_t GetCostToOpen() const { return Level().CostToOpen; }
  const std::vector<PiggyBankReward>& GetMaxRewards() const { return Level().Rewards; }
  std::vector<PiggyBankReward> GetCurrentRewards() const {
    return metagame::GetCurrentRewards(Level(), _bank.Score);
  }
  std::string_view GetIAPByPiggyBankLevel() const {
    return _services.config->GetIAPByPiggyBankLevel(_bank.Level);
  }

  bool ShouldDisplayPiggyBank() const;
  bool HasReachedMinTour() const;
  bool HasOpenedAllPiggyBanks() const { return _bank.Level > _services.config->GetMaxLevel(); }
  bool HasReachedMaximumResets() const;

  // The popup that announces a full bank. It shows once for each full bank.
  bool ShouldTriggerAutomaticPopup() const;
  bool CanTriggerPiggyBankPopup() const;
  bool HasSeenOfferPopup() const;
  void SeenOfferPopup();

 private:
  const PiggyBank& Level() const { return _services.config->GetConfig(_bank.TourID, _bank.Level); }
  core::Task<> WaitForExpiry();

  const Services _services;
  bool _isInitialized = false;
  Bank _bank;
  int32_t _scoreBeforeAddPoints = 0;
};

struct OpenPiggyBankResponse {
  MetagameBagPrize Prizes;
  json::Value State;  // the whole answer

  static OpenPiggyBankResponse Read(const json::Value& answer);
};

class MetagamePiggyBankClient final {
 public:
  MetagamePiggyBankClient(std::shared_ptr<net::IMetagameClientQueue> queue,
                          std::shared_ptr<MetagamePiggyBankCache> bank,
                          std::shared_ptr<const IRewardClaimer> rewards)
      : _queue(std::move(queue)), _bank(std::move(bank)), _rewards(std::move(rewards)) {}

  // Callers must have taken the price from the player's gems.
  core::Task<OpenPiggyBankResponse> Open();

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::shared_ptr<MetagamePiggyBankCache> _bank;
  const std::shared_ptr<const IRewardClaimer> _rewards;
};

}  // namespace metagame
