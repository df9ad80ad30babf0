#include "metagame/model/items/metagame_maxed_card_trade_config.h"

#include "engine/core/date_time.h"
#include "engine/core/fields.h"

namespace metagame {
namespace {

struct Option {
  int32_t rarity = -1, quantity = 0;
};
struct Fallback {
  std::string itemId;
  int32_t tradeOptionType = -1, quantity = 0;
};
struct Trades {
  core::TimeSpan refreshTime{}, premiumRefreshTime{}, refreshTimeTolerance{};
  std::vector<Option> minExceedingQuantity, tradeOptions;
  std::vector<Fallback> fallbackTradeOptions;
  std::vector<int32_t> claimsCostProgression;
};

}  // namespace
}  // namespace metagame

using json::Optional;

FIELDS(metagame::Option, {"rarity", &R::rarity, Optional}, {"quantity", &R::quantity, Optional})
FIELDS(metagame::Fallback, {"itemId", &R::itemId, Optional},
       {"tradeOptionType", &R::tradeOptionType, Optional}, {"quantity", &R::quantity, Optional})
FIELDS(metagame::Trades, {"refreshTime", &R::refreshTime, Optional},
       {"premiumRefreshTime", &R::premiumRefreshTime, Optional},
       {"refreshTimeTolerance", &R::refreshTimeTolerance, Optional},
       {"minExceedingQuantity", &R::minExceedingQuantity, Optional},
       {"tradeOptions", &R::tradeOptions, Optional},
       {"fallbackTradeOptions", &R::fallbackTradeOptions, Optional},
       {"claimsCostProgression", &R::claimsCostProgression, Optional})

namespace metagame {

namespace {

template <class E>
E KnownOr(int32_t value, E unknown) {
  return value >= 0 && value < static_cast<int32_t>(unknown) ? static_cast<E>(value) : unknown;
}

int32_t Seconds(core::TimeSpan span) { return static_cast<int32_t>(span / std::chrono::seconds(1)); }

std::vector<MaxedCardTradeOptionConfig> Options(const std::vector<Option>& document) {
  std::vector<MaxedCardTradeOptionConfig> options;
  for (const Option& option : document)
    options.push_back({MetagameMaxedCardTradeConfig::RarityFromInt(option.rarity), option.quantity});
  return options;
}

}  // namespace

ItemRarity MetagameMaxedCardTradeConfig::RarityFromInt(int32_t rarity) {
  return KnownOr(rarity, ItemRarity::UNKNOWN);
}
TradeOptionType MetagameMaxedCardTradeConfig::TradeOptionTypeFromInt(int32_t type) {
  return KnownOr(type, TradeOptionType::Unknown);
}

void MetagameMaxedCardTradeConfig::UpdateConfig(const json::Value& data) {
  if (data["content"].IsNull()) return;
  auto trades = json::Read<Trades>(data["content"], json::Complete, "maxed_card_trade");
  *this = {.RefreshTime = Seconds(trades.refreshTime),
           .PremiumRefreshTime = Seconds(trades.premiumRefreshTime),
           .RefreshTimeTolerance = Seconds(trades.refreshTimeTolerance),
           .MinExceedingQuantity = Options(trades.minExceedingQuantity),
           .TradeOptions = Options(trades.tradeOptions),
           .ClaimCostProgression = std::move(trades.claimsCostProgression)};
  for (Fallback& option : trades.fallbackTradeOptions)
    FallbackOptions.push_back(
        {std::move(option.itemId), TradeOptionTypeFromInt(option.tradeOptionType), option.quantity});
}

}  // namespace metagame
