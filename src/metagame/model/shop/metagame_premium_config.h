#pragma once

#include "engine/core/ordered_map.h"

namespace configuration {
class IRuntimeConfiguration;
}
namespace json {
class Value;
}

namespace metagame {

// Which perks of the subscription are available and shown.
struct PremiumPerksConfig {
  bool FreeEntryEnabled = false, ShowBagReroll = false, ShowQuestReroll = false, ShowPremiumQuest = false,
       BagQueueEnabled = false, ShowExtraDeck = false, ShowFasterMaxedOutCooldown = false;
};

// The store's products for the subscription, by group of players. Products that a group lacks are those of
// the default group. An empty text means that the product isn't sold.
class PremiumPricing {
 public:
  struct Products {
    std::optional<std::string> weekly, weeklyFreeTrial, monthly;
  };
  using Groups = core::OrderedMap<std::string, Products>;

  explicit PremiumPricing(std::shared_ptr<const configuration::IRuntimeConfiguration> configuration,
                          Groups groups = {});

  std::string_view Group() const;  // the group whose prices this player sees
  const std::string& MonthlyProductSku() const { return *GroupProducts().monthly; }
  const std::string& WeeklyProductSku() const { return *GroupProducts().weekly; }
  const std::string& WeeklyFreeTrialProductSku() const { return *GroupProducts().weeklyFreeTrial; }
  std::string_view NameKey(std::string_view sku) const;  // "monthly", "weeklyFreeTrial", "weekly", "unknown"

 private:
  const Products& GroupProducts() const { return _groups.at(Group()); }

  std::shared_ptr<const configuration::IRuntimeConfiguration> _configuration;
  Groups _groups;  // always contains "default"
};

// The subscription.
class MetagamePremiumConfig {
 public:
  explicit MetagamePremiumConfig(std::shared_ptr<const configuration::IRuntimeConfiguration> configuration);

  void UpdateConfig(const json::Value& data);  // a document without content changes nothing

  bool AcquirePremiumEnabled = false;
  int32_t FreeTrialDays = 0, FreeEntryTicketsPerDay = 0, ExtraDecksQty = 0;
  PremiumPerksConfig PerksConfig;
  PremiumPricing Pricing;

  bool Enabled() const;
  bool FreeTrialEnabled() const { return !Pricing.WeeklyFreeTrialProductSku().empty(); }

 private:
  std::shared_ptr<const configuration::IRuntimeConfiguration> _configuration;
};

}  // namespace metagame
