/*
 * Holds the current trade offer as the back end last sent it, plus the changes that the game
 * applies ahead of an answer. UpdateCache parses a document, stores it, lets the subclass react
 * and then notifies observers; the getters read the stored trade, or an empty one before the first
 * update. The shared base works out expiry, locking and the next cost, while the subclasses supply
 * the cost list and the tolerance. The string variant also tracks whether its trade is hidden,
 * which depends on the inventory and the settings.
 */
#include "metagame/inventory/card_trade_cache.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/fields.h"
#include "foundation/time/clock.h"
#include "foundation/time/date_extensions.h"
#include "foundation/values/string_extensions.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/items/metagame_maxed_card_trade_config.h"

namespace metagame {
namespace {

// Carries the two dates as text during parsing. UpdateCache converts them, and storing the result
// in _trade keeps just the PlayerMaxedCardTrade part.
struct TradeDocument : PlayerMaxedCardTrade {
  std::string validUntil, validUntilPremium;
};

}  // namespace
}  // namespace metagame

using json::Optional;

FIELDS(metagame::PlayerMaxedCardTradeOption, {"id", &R::Id, Optional}, {"itemId", &R::ItemId, Optional},
       {"quantity", &R::Quantity, Optional}, {"tradeOptionType", &R::TradeOptionType, Optional})
FIELDS(metagame::TradeDocument, {"playerItemId", &R::PlayerItemId, Optional},
       {"playerItemQuantity", &R::PlayerItemQuantity, Optional}, {"tradeCost", &R::TradeCost, Optional},
       {"validUntil", &R::validUntil, Optional}, {"validUntilPremium", &R::validUntilPremium, Optional},
       {"locked", &R::Locked, Optional}, {"tradeClaims", &R::TradeClaims, Optional},
       {"hasMaxedCard", &R::HasMaxedCard, Optional}, {"paidWithWildcards", &R::PaidWithWildcards, Optional},
       {"wildcardBoosterId", &R::WildcardBoosterId, Optional}, {"pending", &R::Pending, Optional},
       {"tradeOptions", &R::TradeOptions, Optional})

namespace metagame {

namespace {

int64_t TimeOf(const std::string& date) {
  return date.empty() ? 0 : foundation::SecondsSinceStringDate(date);
}

}  // namespace

// Any trade

CardTradeCache::CardTradeCache(std::shared_ptr<const foundation::IClock> clock,
                               std::shared_ptr<const IMetagamePremiumCacheReadonly> premium)
    : _clock(std::move(clock)),
      _premium(std::move(premium)),
      _premiumChanged(_premium->AddCacheObserverCallback(
          [this](const IMetagamePremiumCacheReadonly&) {
            if (DependsOnPremium()) NotifyObservers();
          },
          true)) {}

const PlayerMaxedCardTrade& CardTradeCache::Trade() const {
  static const PlayerMaxedCardTrade none;
  return _trade ? *_trade : none;
}

void CardTradeCache::UpdateCache(const json::Value& data) {
  if (data.IsNull()) return;
  auto trade = json::Read<TradeDocument>(data, json::Complete, "trade");
  trade.ValidUntil = TimeOf(trade.validUntil);
  trade.ValidUntilPremium = TimeOf(trade.validUntilPremium);
  // The empty UUID stands for no card. It is cleared because the card variant's HasValidTrade
  // tests for an empty string.
  if (trade.PlayerItemId == foundation::kEmptyUuid) trade.PlayerItemId.clear();
  _trade = std::move(trade);
  OnTradeUpdated();
  NotifyObservers();
}

bool CardTradeCache::PlayerClaimedAllRefreshes() const {
  return Trade().TradeClaims >= std::ssize(ClaimCosts());
}

int64_t CardTradeCache::ExpirationTime() const {
  return PlayerIsPremium() ? Trade().ValidUntilPremium : Trade().ValidUntil;
}

bool CardTradeCache::TradeExpired() const {
  // With an expiry time of 1000 and a tolerance of 30, an open bag keeps the trade valid through
  // 1030; otherwise it is valid through 1000.
  return ExpirationTime() + (_inTradeProcess ? Tolerance() : 0) < _clock->Now();
}

int64_t CardTradeCache::TimeLeft() const {
  // The tolerance isn't counted as time left: at 1010 in that case the trade is still valid, but
  // the difference is -10 and becomes 0.
  return TradeExpired() ? 0 : std::max<int64_t>(ExpirationTime() - _clock->Now(), 0);
}

void CardTradeCache::SetInTradeProcess(bool inTradeProcess) {
  _inTradeProcess = inTradeProcess;
  NotifyObservers();
}

void CardTradeCache::ClaimTrade() {
  if (!_trade) return;
  _trade->Locked = true;
  ++_trade->TradeClaims;
  // The count is raised first, so it is the index of the next cost. With costs {0, 50, 100} the
  // first claim gives 50, and the third makes the count 3, where the check avoids reading past the
  // end.
  _trade->TradeCost = PlayerClaimedAllRefreshes() ? 0 : ClaimCosts()[_trade->TradeClaims];
}

void CardTradeCache::UnlockTrade() {
  if (_trade) _trade->Locked = false;
}

// Cards

bool MetagameMaxedCardTradeCache::HasValidTrade() const { return !Trade().PlayerItemId.empty(); }
bool MetagameMaxedCardTradeCache::PaidWithWildcards() const {
  return Trade().PaidWithWildcards && MetagameBoostersConfig::IsWildcard(Trade().WildcardBoosterId);
}
const std::vector<int32_t>& MetagameMaxedCardTradeCache::ClaimCosts() const {
  return _config->ClaimCostProgression;
}
int32_t MetagameMaxedCardTradeCache::Tolerance() const { return _config->RefreshTimeTolerance; }

// Strings

MetagameStringsTradeCache::MetagameStringsTradeCache(
    std::shared_ptr<const foundation::IClock> clock,
    std::shared_ptr<const IMetagamePremiumCacheReadonly> premium,
    std::shared_ptr<const configuration::IRuntimeConfiguration> configuration,
    std::shared_ptr<const PlayerInventoryCache> inventory, std::shared_ptr<const ItemConfigCollection> items)
    : CardTradeCache(std::move(clock), std::move(premium)),
      _configuration(std::move(configuration)),
      _inventory(std::move(inventory)),
      _items(std::move(items)),
      _inventoryChanged(_inventory->AddCacheObserverCallback(
          [this](const IPlayerInventoryCacheReadonly&) {
            // A change in the inventory can only hide the trade here; OnTradeUpdated is what shows
            // it again.
            if (Settings().Enabled && PlayerHasTradeData() && !HasEligibleString()) _isHidden = true;
          },
          true)) {}

const configuration::StringTradeConfiguration& MetagameStringsTradeCache::Settings() const {
  return _configuration->RemoteConfiguration().StringTradeConfiguration;
}

std::vector<const ItemConfig*> MetagameStringsTradeCache::GetEligibleStrings() const {
  std::vector<const ItemConfig*> eligible;
  for (const ItemConfig* string : _items->GetAllItemsOfType(ItemType::STRING))
    if (string->Id != ItemConfigCollection::ROOKIE_STRING_ID &&
        _inventory->GetCopiesOwned(string->Id) >= Settings().ExceedingQuantity &&
        !std::ranges::count(Settings().SpecialStringsNotAllowedToTrade, string->Id))
      eligible.push_back(string);
  return eligible;
}

bool MetagameStringsTradeCache::ShouldHaveTrade() const {
  if (!PlayerHasTradeData()) return HasEligibleString();
  // With a trade stored, another is wanted only if the old one was hidden and can't be made, and
  // the player has a string to give again and refreshes left.
  return !PlayerClaimedAllRefreshes() && HasEligibleString() && _isHidden && !PlayerHasTradeAvailable();
}

bool MetagameStringsTradeCache::IsFeatureVisibleOnStore() const {
  return Settings().Enabled && PlayerHasTradeData() && HasEligibleString();
}

int32_t MetagameStringsTradeCache::PlayerItemQuantity() const { return Settings().LoseQuantity; }

void MetagameStringsTradeCache::ClaimTrade() {
  // Confirm takes the payment before it calls this, so the strings given are already gone. If 10
  // copies are needed, 12 fall to 7 and no other string qualifies, the trade gets hidden.
  if (!HasEligibleString()) _isHidden = true;
  CardTradeCache::ClaimTrade();
}

void MetagameStringsTradeCache::OnNoEligibleStringToTrade() {
  if (!PlayerHasTradeData()) return;
  _isHidden = true;
  NotifyObservers();
}

const std::vector<int32_t>& MetagameStringsTradeCache::ClaimCosts() const {
  return Settings().ClaimCostProgression;
}
int32_t MetagameStringsTradeCache::Tolerance() const { return Settings().RefreshTimeToleranceInt(); }
bool MetagameStringsTradeCache::DependsOnPremium() const { return Settings().Enabled; }
void MetagameStringsTradeCache::OnTradeUpdated() {
  // The new trade is already stored, so ShouldHaveTrade takes its second path, and a trade with
  // HasMaxedCard set leaves the flag as it was.
  if (ShouldHaveTrade()) _isHidden = false;
}

}  // namespace metagame
