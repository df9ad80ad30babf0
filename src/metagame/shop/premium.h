#pragma once

#include "configuration/runtime_configuration.h"
#include "metagame/caches/premium_cache.h"
#include "metagame/caches/season_cache.h"
#include "metagame/model/shop/metagame_premium_config.h"
#include "net/metagame/request_lanes.h"

namespace foundation {
class IClock;
}

namespace metagame {

ENUM(PremiumType, int32_t, Weekly, WeeklyFreeTrial, Monthly, Null = -1)

struct PremiumTypeExtensions {
  static std::string_view String(PremiumType type);         // "weekly_free_trial"
  static PremiumType ToPremiumType(std::string_view text);  // Null if unknown
};

// The player's pro pass.
class MetagamePremiumCache final : public IMetagamePremiumCacheReadonly {
 public:
  MetagamePremiumCache(std::shared_ptr<const foundation::IClock> clock,
                       std::shared_ptr<const MetagamePremiumConfig> config,
                       std::shared_ptr<const configuration::IRuntimeConfiguration> configuration)
      : _clock(std::move(clock)), _config(std::move(config)), _configuration(std::move(configuration)) {}

  void UpdateCache(const json::Value& data);
  void NotifyIfActiveChanged();  // call now and then: notifies observers when the subscription begins or ends

  int64_t Start = 0, End = 0;  // Unix seconds, both inclusive
  PremiumType Type = PremiumType::Null;
  bool PremiumOwnedByAnotherAccount = false;  // then it isn't active here

  bool IsEnabled() const override { return _config->Enabled(); }
  bool IsActive() const override;
  bool NeverHadPremium() const { return End == 0; }
  bool FreeTrialEnabled() const { return NeverHadPremium() && _config->FreeTrialEnabled(); }
  int64_t RemainingTime() const;  // seconds, not below 0

  PremiumPerksConfig Perks() const;  // shown even to players without the subscription
  bool IsBagQueueEnabled() const { return IsActive() && Perks().BagQueueEnabled; }
  bool ShowBagQueueForAllUsers() const;

 private:
  const std::shared_ptr<const foundation::IClock> _clock;
  const std::shared_ptr<const MetagamePremiumConfig> _config;
  const std::shared_ptr<const configuration::IRuntimeConfiguration> _configuration;
  bool _wasActive = false;  // at the last notification
};

class MetagamePremiumClient final {
 public:
  MetagamePremiumClient(std::shared_ptr<net::IMetagameClientQueue> queue,
                        std::shared_ptr<MetagamePremiumCache> premium,
                        std::shared_ptr<IMetagameSeasonCache> season)
      : _queue(std::move(queue)), _premium(std::move(premium)), _season(std::move(season)) {}

  // Returns whether another account owns the subscription.
  core::Task<bool> GetPremium();

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::shared_ptr<MetagamePremiumCache> _premium;
  const std::shared_ptr<IMetagameSeasonCache> _season;
};

}  // namespace metagame
