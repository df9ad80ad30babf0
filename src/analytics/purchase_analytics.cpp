/*
 * Turns packs, offers, subscriptions and banks into one kind of purchase report, and remembers
 * which impression belongs to which content. Packs, offers, subscriptions and badges go through
 * FromPurchasePack, which works out revenue type, price and contents from the pack. The banks
 * start from FromPopup, which assumes a store purchase, and fill in contents themselves. Each
 * factory then adds the metadata of its own product.
 */
#include "analytics/purchase_analytics.h"

#include "metagame/model/shop/offer.h"

namespace analytics {

using metagame::BuyInfo;
using Amounts = PurchaseAnalyticsDTO::Amounts;

// Returns true only for the call that starts the presentation. Further calls while _isPresented is
// set return false and keep the ids gathered so far.
bool ContentImpressionLog::BeginPresentation() {
  if (std::exchange(_isPresented, true)) return false;
  _impressionIdsByContentId.clear();
  return true;
}

// Calls logImpression only if no id is stored for the content, and keeps what it returns. An empty
// result counts as no id, so the next call logs again. The returned reference points into the log
// and ends when BeginPresentation clears it, so copy the id to keep it longer.
const std::string& ContentImpressionLog::ImpressOnce(const std::string& contentId,
                                                     const std::function<std::string()>& logImpression) {
  std::string& id = _impressionIdsByContentId[contentId];
  if (id.empty()) id = logImpression();
  return id;
}

// Overwrites an earlier id for the same content, unlike ImpressOnce, which keeps it.
void ContentImpressionLog::Record(const std::string& contentId, std::string impressionId) {
  _impressionIdsByContentId[contentId] = std::move(impressionId);
}

// Looks up with find rather than [], so asking about unknown content adds no entry; it gets an
// empty string.
std::string ContentImpressionLog::ImpressionIdFor(const std::string& contentId) const {
  const auto id = _impressionIdsByContentId.find(contentId);
  return id == _impressionIdsByContentId.end() ? std::string() : id->second;
}

double ParsePrice(std::string_view priceText) {
  // Drops leading dollar signs. For text that is empty or all dollar signs find_first_not_of gives
  // npos, which min turns into the full length, leaving an empty view.
  priceText.remove_prefix(std::min(priceText.find_first_not_of('$'), priceText.size()));
  double price = 0;
  // Reads the longest number at the start and ignores what follows: "$4.99 USD" gives 4.99. On
  // failure from_chars leaves `price` alone, so the result is 0.
  std::from_chars(priceText.data(), priceText.data() + priceText.size(), price);
  return price;
}

double GetNormalizedIAPPrice(std::string_view priceText) {
  constexpr double rounding = 1e-6;  // 19.99 * 100 gives a little less than 1999
  // Cuts to whole cents instead of rounding: 4.999 becomes 499.9, then 499, then 4.99. The small
  // addition only lifts products that fall just short of a whole cent.
  return std::trunc(ParsePrice(priceText) * 100 + rounding) / 100;
}

// Returns the reward's contents as text and adds the same amounts to `contents`. Counted entries
// read like "id: 2"; skins and titles appear as the bare id and count as 1. Amounts are added to
// what the map already holds, so an id found in two lists is summed there but listed twice in the
// text. Currencies are left to GetCurrencies.
std::vector<std::string> GetClaimableItems(const metagame::PackReward& reward, Amounts& contents,
                                           bool withTitles) {
  std::vector<std::string> items;
  const auto addCounted = [&](const metagame::PackReward::Amounts& amounts) {
    for (const auto& [id, amount] : amounts) {
      items.push_back(id + ": " + std::to_string(amount));
      contents[id] += amount;
    }
  };
  const auto addSingle = [&](const std::vector<std::string>& ids) {
    for (const std::string& id : ids) {
      items.push_back(id);
      ++contents[id];
    }
  };
  addCounted(reward.Chests);
  addSingle(reward.Skins);
  if (withTitles) addSingle(reward.Titles);
  addCounted(reward.Items);
  addCounted(reward.Boosters);
  addCounted(reward.Tickets);
  return items;
}

// Lists the three currencies even when their amount is 0.
Amounts GetCurrencies(const metagame::PackReward& reward) {
  return {{"HardCurrency", reward.HardCurrency},
          {"SoftCurrency", reward.SoftCurrency},
          {"BullseyeTickets", reward.BullseyeTickets}};
}

static catalog::RevenueType RevenueOf(const BuyInfo& price, metagame::ProductKind kind) {
  using enum catalog::RevenueType;
  // Checked before the currency, so a subscription is SUB however its price is set.
  if (kind == metagame::ProductKind::Subscription) return SUB;
  switch (price.Currency()) {
    case BuyInfo::CurrencyType::Iap: return IAP;
    // A price of 0 gems counts as free, and so does a token cost of 0 below.
    case BuyInfo::CurrencyType::Hard: return price.HardCurrency > 0 ? GEMS : FREE;
    case BuyInfo::CurrencyType::Token: return price.TokenCurrency.Cost > 0 ? TOKENS : FREE;
    case BuyInfo::CurrencyType::Soft: return REVENUE_TYPE_INVALID;
    default: return FREE;
  }
}

PurchaseAnalyticsDTO PurchaseAnalyticsDTO::FromPurchasePack(
    const metagame::PurchasePackData& pack, std::string_view priceText, std::string_view location,
    metagame::ProductKind kind, catalog::ImpressionKind impressionKind, std::string_view impressionId) {
  const BuyInfo& price = pack.BuyInfo;
  PurchaseAnalyticsDTO purchase;
  // Fills ItemContent as well as Items. The false leaves the pack's titles out of both.
  purchase.Items = GetClaimableItems(pack.Reward, purchase.ItemContent, false);
  purchase.CurrencyContent = GetCurrencies(pack.Reward);
  purchase.RevenueType = RevenueOf(price, kind);
  // A product with a store id takes its price from the displayed text, whatever its revenue type.
  // Otherwise it is the gem price, or else soft currency if above 0, or else the token cost. With
  // no soft currency and a token cost of 30 the price is 30; max keeps a negative cost from being
  // reported.
  if (!price.Sku.empty())
    purchase.Price = GetNormalizedIAPPrice(priceText);
  else if (purchase.RevenueType == catalog::RevenueType::GEMS)
    purchase.Price = price.HardCurrency;
  else
    purchase.Price = std::max(0, price.SoftCurrency > 0 ? price.SoftCurrency : price.TokenCurrency.Cost);
  purchase.ImpressionKind = impressionKind;
  purchase.Location = location;
  purchase.ProductId = price.Sku;
  purchase.ProductKind = core::Name(kind);
  purchase.ProductName = pack.NameKey;
  purchase.ImpressionId = impressionId;
  return purchase;
}

// offer.Pack must not be null, as it is dereferenced at once.
PurchaseAnalyticsDTO PurchaseAnalyticsDTO::FromOffer(const metagame::Offer& offer, std::string_view priceText,
                                                     int64_t secondsRemaining, std::string_view location,
                                                     catalog::ImpressionKind impressionKind) {
  PurchaseAnalyticsDTO purchase =
      FromPurchasePack(*offer.Pack, priceText, location, offer.Kind, impressionKind);
  const json::Value& segmentation = offer.Metadata.Segmentation;
  // Replaces Metadata as a whole, so fields added by a caller must be set afterwards. Empty
  // segmentation is written as an empty string, not as an empty JSON value.
  purchase.Metadata = json::Object({{"OfferId", offer.Id},
                                    {"OfferName", offer.UniqueId},
                                    {"OfferPackId", offer.Pack->Id},
                                    {"OfferMetadata", segmentation.Size() ? json::Write(segmentation) : ""},
                                    {"PurchaseNumber", offer.PurchaseCount},
                                    {"RecommendationId", offer.RecommendationId},
                                    {"OfferTotalTime", offer.ExpirationTime},
                                    {"OfferTimeLeft", secondsRemaining},
                                    {"OfferDisplayValue", offer.Metadata.Value},
                                    {"TemplateId", offer.Metadata.TemplateId}});
  return purchase;
}

PurchaseAnalyticsDTO PurchaseAnalyticsDTO::FromSubscription(
    const std::string& sku, std::string_view priceText, std::string_view location, std::string_view period,
    std::string_view popupKind, bool isAutoShow, bool isFree) {
  // A stand-alone pack lets subscriptions share FromPurchasePack. The sku serves as name and store
  // id, so a non-empty one makes the price come from priceText. The pack has no reward set.
  const metagame::PurchasePackData pack{.NameKey = sku, .MinTour = "Tour1", .BuyInfo = {.Sku = sku}};
  PurchaseAnalyticsDTO purchase = FromPurchasePack(
      pack, priceText, location, metagame::ProductKind::Subscription, catalog::ImpressionKind::POPUP);
  // Only the revenue type changes; Price still holds the amount parsed from priceText.
  if (isFree) purchase.RevenueType = catalog::RevenueType::FREE;  // a trial: the first payment comes later
  purchase.Metadata = json::Object({{"ClickType", period}, {"Kind", popupKind}, {"IsAutoShow", isAutoShow}});
  return purchase;
}

PurchaseAnalyticsDTO PurchaseAnalyticsDTO::FromPiggyBank(std::string_view sku, std::string_view priceText,
                                                         const PiggyBankOnSale& bank,
                                                         std::string_view location) {
  PurchaseAnalyticsDTO purchase = FromPopup(sku, priceText, location, metagame::ProductKind::PiggyBank);
  // Rewards of the same kind add up: two Hard rewards of 50 and 30 give 80 HardCurrency. Others
  // are counted as items under their SubType, or under their Type when the SubType is empty.
  for (const metagame::PiggyBankReward& reward : bank.Rewards)
    if (reward.Type == metagame::PiggyBankRewardType::Hard)
      purchase.CurrencyContent["HardCurrency"] += reward.Amount;
    else if (reward.Type == metagame::PiggyBankRewardType::Soft)
      purchase.CurrencyContent["SoftCurrency"] += reward.Amount;
    else
      purchase.ItemContent[reward.SubType.empty() ? reward.Type : reward.SubType] += reward.Amount;
  purchase.Metadata = json::Object({{"Level", bank.Level},
                                    {"IsFull", bank.IsFull},
                                    {"PercentageFull", bank.PercentageFull},
                                    {"BagType", bank.BagType},
                                    {"CostToOpen", bank.CostToOpen}});
  return purchase;
}

PurchaseAnalyticsDTO PurchaseAnalyticsDTO::FromCoinsPiggyBank(std::string_view sku,
                                                              std::string_view priceText,
                                                              const CoinsBankOnSale& bank,
                                                              std::string_view location) {
  PurchaseAnalyticsDTO purchase = FromPopup(sku, priceText, location, metagame::ProductKind::SavingsBackpack);
  // The bank pays out soft currency alone, so the map is assigned as a whole and ItemContent stays
  // as FromPopup left it.
  purchase.CurrencyContent = {{"SoftCurrency", bank.SoftCurrency}};
  purchase.Metadata = json::Object({{"Multiplier", bank.Multiplier},
                                    {"MaxedOut", bank.MaxedOut},
                                    {"TimesBought", bank.TimesBought},
                                    {"TemplateId", bank.PackId}});
  return purchase;
}

PurchaseAnalyticsDTO PurchaseAnalyticsDTO::FromChampionsBadge(const metagame::PurchasePackData& pack,
                                                              std::string_view priceText,
                                                              std::string_view location, bool isLastChance) {
  PurchaseAnalyticsDTO purchase = FromPurchasePack(
      pack, priceText, location, metagame::ProductKind::ChampionBadge, catalog::ImpressionKind::POPUP);
  // FromPurchasePack sets no metadata, so this is the only field.
  purchase.Metadata.Set("WasLastChance", isLastChance);
  return purchase;
}

// Common start for products sold in a popup without a pack. It sets the revenue type to IAP
// without checking the price, and leaves name, contents and metadata for the caller to fill.
PurchaseAnalyticsDTO PurchaseAnalyticsDTO::FromPopup(std::string_view sku, std::string_view priceText,
                                                     std::string_view location, metagame::ProductKind kind) {
  PurchaseAnalyticsDTO purchase;
  purchase.Price = GetNormalizedIAPPrice(priceText);
  purchase.ImpressionKind = catalog::ImpressionKind::POPUP;
  purchase.Location = location;
  purchase.ProductId = sku;
  purchase.ProductKind = core::Name(kind);
  purchase.RevenueType = catalog::RevenueType::IAP;
  return purchase;
}

}  // namespace analytics
