/*
 * Reports the life of offers, purchases, piggy banks and subscription popups to analytics. Two
 * channels run side by side: Log takes an event name with JSON keys, and Send takes typed catalog
 * messages such as the content impression. Static helpers build the key blocks that related events
 * share, and public methods merge their own values into them. Showing something creates an
 * impression id that is returned to the caller or kept in the purchase DTO, so it has to be shown
 * first for later click and purchase records to carry the same id.
 */
#include "analytics/catalog/content_impression.h"
#include "analytics/catalog/content_purchase_click.h"
#include "analytics/catalog/content_purchased.h"
#include "analytics/catalog/offer_displayed.h"
#include "analytics/purchase_analytics.h"
#include "analytics/reporting.h"
#include "foundation/security/unique_id.h"
#include "foundation/time/clock.h"
#include "metagame/model/rewards/reward_config.h"
#include "metagame/model/shop/offer.h"

namespace analytics {

// Each call makes a different id, so call it once per showing and pass the result on. A second
// call would split one showing into two unrelated impressions.
static std::string NewImpressionId() { return foundation::UniqueId::Generate().ToString(); }

// The enum's number is the index into the table, so the names must stay in the order of the enum's
// values; index 4 gives "HubButton". A value of 5 or more makes at() throw std::out_of_range, so a
// new kind needs its name added here. The returned view points at a string literal and stays valid
// after the local array is gone.
static std::string_view NameOf(catalog::ImpressionKind kind) {
  constexpr std::array<std::string_view, 5> names{"Invalid", "Store", "Popup", "Other", "HubButton"};
  return names.at(static_cast<size_t>(kind));
}

// Writes the player segmentation of an offer or a button.
static std::string StringfySegmentation(const json::Value* segmentation) {
  TextMap texts;
  // A null pointer or a value that is not a JSON object leaves the map empty, so the text is then
  // that of an empty dictionary. Members that are not strings are turned into text one by one.
  if (segmentation && segmentation->IsObject())
    for (const auto& [name, value] : segmentation->Members()) texts[name] = json::ToText(value);
  return StringfyDictionary(texts);
}

// Key block for offers known only by their summary, with no purchase pack behind them. The caller
// passes the collection in, so the signature moves and the cards come from the same reading. Kind
// and ProductKind both hold offer.Kind. TemplateId, ContentType and PurchaseLimit are found here
// but not in the block for full offers.
static json::Value ButtonKeys(const OfferSummary& offer, std::string_view location,
                              catalog::ImpressionKind kind, const PlayerFacts& player,
                              const PlayerCollection& owned) {
  return json::Object({{"AllPlayerSignatureMoves", StringfyDictionary(owned.SignatureMoves)},
                       {"HighestUnlockedTour", player.HighestTour},
                       {"PlayerCards", StringfyInventory(owned)},
                       {"PlayerHardCurrency", player.Gems},
                       {"PlayerSoftCurrency", player.Coins},
                       {"ContentType", offer.ContentType},
                       {"ImpressionKind", NameOf(kind)},
                       {"Kind", offer.Kind},
                       {"Location", location},
                       {"OfferId", offer.Id},
                       {"OfferName", offer.Name},
                       {"ProductKind", offer.Kind},
                       {"PurchaseLimit", offer.PurchaseLimit},
                       {"PurchaseNumber", offer.PurchaseNumber},
                       {"SecondsRemaining", offer.SecondsRemaining},
                       {"Segmentation", StringfySegmentation(offer.Segmentation)},
                       {"TemplateId", offer.TemplateId}});
}

// Key block for full offers, shared by their show, click, close, buy, contextual and bag reward
// events. The pack is dereferenced at once, so offer.Pack must not be null. Adding or renaming a
// key here changes all of those events together.
json::Value RudaraAnalytics::OfferKeys(const metagame::Offer& offer, std::string_view location,
                                       catalog::ImpressionKind kind, const PlayerFacts& player) const {
  const PlayerCollection owned = Collection();
  const metagame::PurchasePackData& pack = *offer.Pack;
  const json::Value& segmentation = offer.Metadata.Segmentation;
  // The reward text is built once because it is written under two keys, OfferContents and Content.
  // The product kind is likewise stored under both Kind and ProductKind, and the pack id under
  // OfferPackId and ProductID.
  const std::string contents = StringfyRewards(pack.Reward);
  const std::string_view productKind = core::Name(offer.Kind);
  return json::Object({{"PlayerHardCurrency", player.Gems},
                       {"PlayerSoftCurrency", player.Coins},
                       {"HighestUnlockedTour", player.HighestTour},
                       {"PlayerCards", StringfyInventory(owned)},
                       {"Location", location},
                       {"OfferId", offer.Id},
                       {"OfferName", offer.UniqueId},
                       {"OfferPackId", pack.Id},
                       {"OfferContents", contents},
                       {"OfferMetadata", segmentation.Size() ? json::Write(segmentation) : ""},
                       {"SecondsRemaining", offer.RemainingTime(*_services.Clock)},
                       {"SkuCode", pack.BuyInfo.Sku.empty() ? "none" : pack.BuyInfo.Sku},
                       {"GemsCost", pack.BuyInfo.HardCurrency},
                       {"SoftCost", pack.BuyInfo.SoftCurrency},
                       {"Segmentation", StringfySegmentation(&segmentation)},
                       {"Value", offer.Metadata.Value},
                       {"PurchaseNumber", offer.PurchaseCount},
                       {"Kind", productKind},
                       {"ImpressionKind", NameOf(kind)},
                       {"ProductKind", productKind},
                       {"ProductID", pack.Id},
                       {"Content", contents},
                       {"Price", Shop().PriceOf(pack.BuyInfo.Sku)},
                       {"RevenueType", "IAP"},
                       {"AllPlayerSignatureMoves", StringfyDictionary(owned.SignatureMoves)}});
}

// The product kind is tested before the currency, because a subscription paid with real money
// would otherwise be reported as IAP instead of SUB. For other kinds, Iap gives IAP and Hard gives
// GEMS. Whatever else Currency() returns ends up as FREE, so a new currency type needs its own
// case to be told apart.
static catalog::RevenueType RevenueTypeOf(const metagame::PurchasePackData& pack,
                                          metagame::ProductKind kind) {
  if (kind == metagame::ProductKind::Subscription) return catalog::RevenueType::SUB;
  switch (pack.BuyInfo.Currency()) {
    case metagame::BuyInfo::CurrencyType::Iap: return catalog::RevenueType::IAP;
    case metagame::BuyInfo::CurrencyType::Hard: return catalog::RevenueType::GEMS;
    default: return catalog::RevenueType::FREE;
  }
}

// Builds one typed content impression from a pack, with more detail the more is known. Without an
// offer it holds only pack data; with one it gains the template id; for special and remote offers
// it also gains value, segmentation and times. The impression id comes from the caller, who also
// returns it or received it from outside, so it must not be replaced here.
void RudaraAnalytics::SendImpression(const metagame::PurchasePackData& pack, std::string_view location,
                                     metagame::ProductKind productKind, catalog::ImpressionKind kind,
                                     std::string_view impressionId, const metagame::Offer* offer) {
  Send([&] {
    using enum catalog::RevenueType;
    const metagame::BuyInfo& price = pack.BuyInfo;
    // The product id is the store SKU and the product name is the pack's NameKey. The pack's own
    // Id does not appear in this message, unlike in the JSON keys of the same offer.
    catalog::ContentImpression shown{.impression_kind = kind,
                                     .location = std::string(location),
                                     .product_kind = std::string(core::Name(productKind)),
                                     .product_id = price.Sku,
                                     .product_name = pack.NameKey,
                                     .currency_content = GetCurrencies(pack.Reward),
                                     .revenue_type = RevenueTypeOf(pack, productKind),
                                     .impression_id = std::string(impressionId)};
    // Has to follow the construction of the message, because the call also takes item_content,
    // another field of that same message.
    shown.items = GetClaimableItems(pack.Reward, shown.item_content, true);
    // At most one price field is filled. A GEMS pack with HardCurrency 80 gets currency_price 80
    // and leaves price alone; IAP and SUB get price, parsed from the shop's text for the SKU; FREE
    // sets neither.
    if (shown.revenue_type == GEMS)
      shown.currency_price = price.HardCurrency;
    else if (shown.revenue_type != FREE)
      shown.price = ParsePrice(Shop().PriceOf(price.Sku));
    // Subscription popups pass no offer and end here. The early returns all give back the same
    // message type, which the lambda needs for its return type to be deduced.
    if (!offer) return shown;
    shown.template_id = offer->Metadata.TemplateId;
    // Other offer kinds keep only the template id. The fields below are filled for SpecialOffer
    // and RemoteOffer alone.
    if (offer->Kind != metagame::ProductKind::SpecialOffer &&
        offer->Kind != metagame::ProductKind::RemoteOffer)
      return shown;
    shown.offer_display_value = offer->Metadata.Value;
    // Segmentation that is not an object leaves player_segment empty instead of failing.
    if (offer->Metadata.Segmentation.IsObject())
      for (const auto& [name, value] : offer->Metadata.Segmentation.Members())
        shown.player_segment[name] = json::ToText(value);
    shown.offer_total_time = offer->ExpirationTime;
    shown.offer_time_left = offer->RemainingTime(*_services.Clock);
    return shown;
  });
}

// Common start of the piggy bank events that report the player's present balances. The open event
// does not use it, since it must put the earlier balances under the same two currency keys.
static json::Value PiggyBankPlayerKeys(const PlayerFacts& player) {
  return json::Object({{"HighestUnlockedTour", player.HighestTour},
                       {"Trophies", player.Trophies},
                       {"PlayerHardCurrency", player.Gems},
                       {"PlayerSoftCurrency", player.Coins}});
}

// Common path of the click and buy events. An empty percentageAndCost means the numbers are read
// from the shop; a given pair replaces both, so percentage and cost never come from different
// sources. The caller's extra keys are merged in last.
void RudaraAnalytics::SendPiggyBank(std::string_view event, std::string_view type, std::string_view location,
                                    std::optional<std::pair<int32_t, int32_t>> percentageAndCost,
                                    const json::Value& more) {
  Log(event, [&](const PlayerFacts& player) {
    // The shop is asked only when no pair was given; otherwise a default-constructed value takes
    // its place. That value must exist in both cases because value_or evaluates its argument even
    // when the optional is filled. With pair(100, 250) the record says PercentageComplete 100 and
    // PriceHard 250, whatever the shop holds.
    const ShopFacts::PiggyBankFacts bank = percentageAndCost ? ShopFacts::PiggyBankFacts() : Shop().PiggyBank;
    const auto [percentage, cost] =
        percentageAndCost.value_or(std::pair(bank.PercentageFull, bank.CostToOpen));
    return Merge({PiggyBankPlayerKeys(player),
                  json::Object({{"PercentageComplete", percentage},
                                {"Location", location},
                                {"PriceHard", cost},
                                {"PriceSoft", 0},
                                {"Type", type}}),
                  more});
  });
}

// Common path of the perk events. The bonus arrives as a function, so its text is put together
// only when the lambda runs. The wrappers' functions capture by reference and therefore must not
// be kept beyond this call.
void RudaraAnalytics::SubscriptionUsePerk(std::string_view location, std::string_view perk,
                                          const std::function<std::string()>& bonus) {
  Log("SubscriptionUsePerk", [&](const PlayerFacts& player) {
    return Merge({BattlePassKeys(player),
                  json::Object({{"Location", location}, {"PerkType", perk}, {"BonusAttained", bonus()}})});
  });
}

// Creates a message with everything that the three records of a purchase have in common.
template <class Message>
static Message ContentMessage(PurchaseAnalyticsDTO& purchase, const PlayerFacts& player) {
  // These three keys are written into the caller's own DTO, which is why it is not const, and they
  // remain there after the call. They must be set before the metadata is copied into the message
  // below. ImpressionId has to be filled by then too, or the metadata carries an empty one.
  purchase.Metadata.Set("TourId", player.HighestTourId);
  purchase.Metadata.Set("VipTier", player.VipTier);
  purchase.Metadata.Set("ImpressionId", purchase.ImpressionId);
  // The message is default-constructed and then assigned field by field, so one template serves
  // three types as long as they share these field names. Fields that only one type needs, such as
  // the transaction id, are left for the caller to set.
  Message message;
  message.impression_kind = purchase.ImpressionKind;
  message.location = purchase.Location;
  message.product_kind = purchase.ProductKind;
  message.product_id = purchase.ProductId;
  message.product_name = purchase.ProductName;
  message.items = purchase.Items;
  message.currency_content = purchase.CurrencyContent;
  message.price = purchase.Price;
  message.revenue_type = purchase.RevenueType;
  message.metadata = purchase.Metadata;
  message.item_content = purchase.ItemContent;
  return message;
}

// Start of all the double defeat events. HighestUnlockedTour holds HighestTourId here, while the
// offer blocks store HighestTour under that key, so take care when comparing values across events.
// The player's balances and the offer's own coins are kept apart: PlayerSoftCurrency is what the
// player has, SoftCurrencyOffered what is offered.
static json::Value DoubleDefeatKeys(const DoubleDefeatOffer& offer, const PlayerFacts& player) {
  return json::Object({{"HighestUnlockedTour", player.HighestTourId},
                       {"TotalTrophies", player.Trophies},
                       {"PlayerHardCurrency", player.Gems},
                       {"PlayerSoftCurrency", player.Coins},
                       {"Tour", offer.Tour},
                       {"EntryFee", offer.EntryFee},
                       {"SoftCurrencyOffered", offer.Coins},
                       {"Price", offer.Price}});
}

// Makes the id, lets the overload below do the reporting, and returns the id so the caller can
// attach it to what follows. Use the other overload when an id already exists for this showing.
std::string RudaraAnalytics::ShownOffer(const metagame::Offer& offer, std::string_view location,
                                        catalog::ImpressionKind impressionKind) {
  const std::string impressionId = NewImpressionId();
  ShownOffer(offer, location, impressionKind, impressionId);
  return impressionId;
}

void RudaraAnalytics::ShownOffer(const metagame::Offer& offer, std::string_view location,
                                 catalog::ImpressionKind impressionKind, std::string_view impressionId) {
  // One showing makes four reports: these two JSON events with equal keys, then the typed
  // OfferDisplayed, then the content impression. The impression id travels only in the last one.
  // OfferKeys runs once for each event that is built, so the two are separate readings of the
  // clock and the collection.
  for (const char* event : {"OfferShow", "ImpressionOfPaidContent"})
    Log(event, [&](const PlayerFacts& player) { return OfferKeys(offer, location, impressionKind, player); });
  Send([&](const PlayerFacts& player) {
    return catalog::OfferDisplayed{.player_id = player.PublicId,
                                   .offer_id = offer.Id,
                                   .offer_sku = offer.Pack->BuyInfo.Sku,
                                   .location = std::string(location),
                                   .metadata = offer.Metadata.Segmentation,
                                   .recommendation_id = offer.RecommendationId};
  });
  SendImpression(*offer.Pack, location, offer.Kind, impressionKind, impressionId, &offer);
}

bool RudaraAnalytics::IsOfferWithGachaTickets(const metagame::Offer& offer) {
  // Only the presence of the key is tested, not an amount. The pack must not be null.
  return offer.Pack->Reward.Tickets.contains("gacha_academy");
}

// Reports the hub button of a full offer with the kind fixed to HUB_BUTTON. Unlike a shown offer,
// it logs one JSON event and sends no OfferDisplayed.
std::string RudaraAnalytics::ShownOfferButton(const metagame::Offer& offer, std::string_view location) {
  constexpr auto kind = catalog::ImpressionKind::HUB_BUTTON;
  const std::string impressionId = NewImpressionId();
  Log("OfferBannerShow", [&](const PlayerFacts& player) { return OfferKeys(offer, location, kind, player); });
  SendImpression(*offer.Pack, location, offer.Kind, kind, impressionId, &offer);
  return impressionId;
}

// Same event name and id handling as the overload above, but a summary has no pack. The impression
// is therefore put together here instead of in SendImpression.
std::string RudaraAnalytics::ShownOfferButton(const OfferSummary& offer, std::string_view location) {
  constexpr auto kind = catalog::ImpressionKind::HUB_BUTTON;
  const std::string impressionId = NewImpressionId();
  Log("OfferBannerShow",
      [&](const PlayerFacts& player) { return ButtonKeys(offer, location, kind, player, Collection()); });
  Send([&] {
    // The offer's own id and name serve as product id and name because there is no SKU at hand.
    // The revenue type is fixed to FREE, and prices, items and currency content keep their
    // defaults.
    catalog::ContentImpression shown{.impression_kind = kind,
                                     .location = std::string(location),
                                     .product_kind = std::string(offer.Kind),
                                     .product_id = std::string(offer.Id),
                                     .product_name = std::string(offer.Name),
                                     .revenue_type = catalog::RevenueType::FREE,
                                     .impression_id = impressionId,
                                     .template_id = std::string(offer.TemplateId),
                                     .offer_time_left = offer.SecondsRemaining};
    // The pointer is checked first, since a summary may come without segmentation; player_segment
    // then stays empty.
    if (offer.Segmentation && offer.Segmentation->IsObject())
      for (const auto& [name, value] : offer.Segmentation->Members())
        shown.player_segment[name] = json::ToText(value);
    return shown;
  });
  return impressionId;
}

void RudaraAnalytics::ClickedOffer(const metagame::Offer& offer, std::string_view location,
                                   catalog::ImpressionKind impressionKind) {
  Log("OfferClick",
      [&](const PlayerFacts& player) { return OfferKeys(offer, location, impressionKind, player); });
}

// Both overloads log "OfferBannerClick", but with different key sets: a full offer brings Price
// and SkuCode, a summary brings TemplateId and ContentType. Code that reads this event has to
// accept either form.
void RudaraAnalytics::ClickedOfferButton(const metagame::Offer& offer, std::string_view location,
                                         catalog::ImpressionKind impressionKind) {
  Log("OfferBannerClick",
      [&](const PlayerFacts& player) { return OfferKeys(offer, location, impressionKind, player); });
}

void RudaraAnalytics::ClickedOfferButton(const OfferSummary& offer, std::string_view location,
                                         catalog::ImpressionKind impressionKind) {
  Log("OfferBannerClick", [&](const PlayerFacts& player) {
    return ButtonKeys(offer, location, impressionKind, player, Collection());
  });
}

void RudaraAnalytics::ClosedOffer(const metagame::Offer& offer, std::string_view location,
                                  catalog::ImpressionKind impressionKind) {
  Log("OfferClose",
      [&](const PlayerFacts& player) { return OfferKeys(offer, location, impressionKind, player); });
}

void RudaraAnalytics::PurchasedOfferWithIap(const metagame::Offer& offer, std::string_view transactionId,
                                            std::string_view location,
                                            catalog::ImpressionKind impressionKind) {
  // Uses the same block as the show and click events, so a purchase can be compared with them key
  // by key; the transaction id is the one addition.
  Log("OfferBuy", [&](const PlayerFacts& player) {
    return Merge({OfferKeys(offer, location, impressionKind, player),
                  json::Object({{"TransactionId", transactionId}})});
  });
}

void RudaraAnalytics::ContextualOfferCreated(const metagame::Offer& offer, int32_t actionId,
                                             std::string_view location,
                                             catalog::ImpressionKind impressionKind) {
  Log("ContextualOfferCreated", [&](const PlayerFacts& player) {
    return Merge(
        {OfferKeys(offer, location, impressionKind, player), json::Object({{"ActionId", actionId}})});
  });
}

void RudaraAnalytics::OpenOfferBagRewards(const metagame::Offer& offer,
                                          const metagame::MetagameBagPrize& prize, std::string_view location,
                                          catalog::ImpressionKind impressionKind) {
  Log("OpenOfferBagReward", [&](const PlayerFacts& player) {
    // SoftCurrency and HardCurrency are the amounts in the opened prize, whereas
    // PlayerSoftCurrency and PlayerHardCurrency from the offer block are the player's balances.
    return Merge({OfferKeys(offer, location, impressionKind, player),
                  json::Object({{"PlayerLeague", player.League},
                                {"PlayerLeagueId", player.LeagueId},
                                {"SoftCurrency", prize.SoftCurrency()},
                                {"HardCurrency", prize.HardCurrency},
                                {"Cards", StringfyCards(prize.Items)}})});
  });
}

// The opening and closing of this popup use the same keys with the kind fixed to POPUP. No
// impression id is created here; the milestones inside the popup get theirs separately.
void RudaraAnalytics::RollingOfferPopupShown(const OfferSummary& offer, std::string_view location) {
  Log("RollingOfferPopupShown", [&](const PlayerFacts& player) {
    return ButtonKeys(offer, location, catalog::ImpressionKind::POPUP, player, Collection());
  });
}

void RudaraAnalytics::RollingOfferPopupClosed(const OfferSummary& offer, std::string_view location) {
  Log("RollingOfferPopupClosed", [&](const PlayerFacts& player) {
    return ButtonKeys(offer, location, catalog::ImpressionKind::POPUP, player, Collection());
  });
}

// A milestone is a full offer, so it goes through the whole showing path with its four reports,
// and the caller receives the new impression id.
std::string RudaraAnalytics::RollingOfferMilestoneAvailable(const metagame::Offer& milestone,
                                                            std::string_view location) {
  return ShownOffer(milestone, location, catalog::ImpressionKind::POPUP);
}

void RudaraAnalytics::RollingOfferMilestonePurchaseRequest(std::string_view instanceID,
                                                           std::string_view milestoneID,
                                                           int32_t milestoneNumber) {
  Log("RollingOfferMilestonePurchaseRequest", [&] {
    return json::Object(
        {{"InstanceID", instanceID}, {"MilestoneID", milestoneID}, {"MilestoneNumber", milestoneNumber}});
  });
}

// Repeats the instance, milestone and number of the request event, which lets the two be matched,
// and adds the transaction id that exists only after success.
void RudaraAnalytics::RollingOfferMilestonePurchaseSuccess(std::string_view instanceID,
                                                           std::string_view milestoneID,
                                                           int32_t milestoneNumber,
                                                           std::string_view transactionID) {
  Log("RollingOfferMilestonePurchaseSuccess", [&] {
    return json::Object({{"InstanceID", instanceID},
                         {"MilestoneID", milestoneID},
                         {"MilestoneNumber", milestoneNumber},
                         {"TransactionID", transactionID}});
  });
}

void RudaraAnalytics::PurchaseCompleted(const metagame::IAPProduct& product, float actualPrice,
                                        std::string_view transactionId) {
  Log("PurchaseCompleted", [&] {
    return json::Object({{"productSku", product.ProductId},
                         {"price", product.Price},
                         {"actualPrice", actualPrice},
                         {"localizedPrice", product.LocalizedPrice},
                         {"transactionId", transactionId},
                         {"renewalPrice", product.RenewalPrice}});
  });
  SendRevenue(product, actualPrice, transactionId);
}

void RudaraAnalytics::PurchaseCompletedButProductsNotLoadedProperly(std::string_view sku) {
  Log("PurchaseCompletedButProductsNotLoadedProperly", [&] { return json::Object({{"productSku", sku}}); });
}

void RudaraAnalytics::ContentPurchaseResponse(std::string_view sku, std::string_view transactionId) {
  Log("ContentPurchaseResponse", [&] {
    return json::Object({{"productSku", sku}, {"transactionId", transactionId}});
  });
}

void RudaraAnalytics::SendIapSdkNotInitializedYet(std::string_view sku, std::string_view location,
                                                  const PurchaseExtraParams* more) {
  Log("IapSdkNotInitializedYet", [&] {
    const json::Value keys = json::Object({{"SKU", sku}, {"Location", location}});
    // A null pointer means the caller knows only SKU and location, and the four pack keys are then
    // absent rather than empty. Both returns must be a json::Value for the lambda's type to be
    // deduced.
    if (!more) return keys;
    return Merge({keys, json::Object({{"PackId", more->PackId},
                                      {"PackType", more->PackType},
                                      {"ImpressionKind", more->ImpressionKind},
                                      {"PurchaseSource", more->PurchaseSource}})});
  });
}

// The rewards are reported first, under the source "PendingOrder", and the claim itself last. The
// overload for reward lists keeps the same order.
void RudaraAnalytics::ClaimPendingOrder(std::string_view transactionId, const metagame::PackReward& reward) {
  ReceivedRewards(reward, "PendingOrder");
  Log("ClaimPendingOrder", [&] { return json::Object({{"TransactionId", transactionId}}); });
}

// Sorts a list of rewards into the reports that fit their category. Coins and gems are reported
// one reward at a time inside the loop, cards and boosters as groups after it, and the rest as one
// joined text. The pointers in the list must not be null. An empty list still produces the final
// claim record.
void RudaraAnalytics::ClaimPendingOrder(std::string_view transactionId,
                                        const std::vector<std::shared_ptr<metagame::Reward>>& rewards) {
  using enum metagame::RewardCategory;
  constexpr std::string_view kind = "PendingOrder";
  std::string others;
  for (const auto& reward : rewards) {
    const metagame::RewardCategory category = reward->Category();
    // One report per reward, not a sum: coin rewards of 100 and 50 make two calls, with 100 and
    // with 50.
    if (category == SoftCurrencyRewardCategory) CoinsVariation(reward->Quantity, kind);
    if (category == HardCurrencyRewardCategory) GemsVariation(reward->Quantity, kind);
    // Coins and gems have just been reported, and cards and boosters are collected after the loop.
    // Without this skip they would be reported a second time among the others. A category that
    // gets its own report must be added here as well.
    if (category == SoftCurrencyRewardCategory || category == HardCurrencyRewardCategory ||
        category == ItemRewardCategory || category == BoosterRewardCategory)
      continue;
    // The separator is written only between entries, so the text neither starts nor ends with it.
    // Rewards "a" with quantity 2 and "b" with quantity 1 give "a:2:<category>|b:1:<category>".
    if (!others.empty()) others += '|';
    others += reward->Id + ":" + std::to_string(reward->Quantity) + ":" + std::string(core::Name(category));
  }
  // The emptiness checks here and below keep claims without cards, boosters or other rewards from
  // producing blank variation records.
  if (const Prizes cards = PrizesOf(rewards, ItemRewardCategory); !cards.empty())
    SendCardVariation(kind, {}, cards);
  if (const Prizes boosters = PrizesOf(rewards, BoosterRewardCategory); !boosters.empty())
    SendRewardVariation("BoosterVar", "OfferReward", kind, StringfyCards(boosters));
  if (!others.empty()) SendRewardVariation("OtherRewards", "OfferReward", kind, others);
  Log("ClaimPendingOrder", [&] { return json::Object({{"TransactionId", transactionId}}); });
}

void RudaraAnalytics::ClaimPendingOrderFailed(std::string_view transactionId, std::string_view error) {
  Log("ClaimPendingOrderFailed", [&] {
    return json::Object({{"TransactionId", transactionId}, {"Error", error}});
  });
}

void RudaraAnalytics::DoubleDefeatOfferBannerShow(const DoubleDefeatOffer& offer) {
  Log("DoubleDefeatOfferBannerShow",
      [&](const PlayerFacts& player) { return DoubleDefeatKeys(offer, player); });
}

void RudaraAnalytics::DoubleDefeatOfferBannerClick(const DoubleDefeatOffer& offer) {
  Log("DoubleDefeatOfferBannerClick",
      [&](const PlayerFacts& player) { return DoubleDefeatKeys(offer, player); });
}

void RudaraAnalytics::DoubleDefeatOfferPopUpShow(const DoubleDefeatOffer& offer) {
  Log("DoubleDefeatOfferPopUpShow",
      [&](const PlayerFacts& player) { return DoubleDefeatKeys(offer, player); });
}

// Success and failure share the event name "DoubleDefeatOfferPopUpClick" and are told apart by
// Successful. Reason is present only on failure, whereas the piggy bank click writes it as an
// empty text on success.
void RudaraAnalytics::DoubleDefeatOfferPopUpClickSuccess(const DoubleDefeatOffer& offer) {
  Log("DoubleDefeatOfferPopUpClick", [&](const PlayerFacts& player) {
    return Merge({DoubleDefeatKeys(offer, player), json::Object({{"Successful", true}})});
  });
}

void RudaraAnalytics::DoubleDefeatOfferPopUpClickFail(const DoubleDefeatOffer& offer,
                                                      std::string_view reason) {
  Log("DoubleDefeatOfferPopUpClick", [&](const PlayerFacts& player) {
    return Merge(
        {DoubleDefeatKeys(offer, player), json::Object({{"Reason", reason}, {"Successful", false}})});
  });
}

void RudaraAnalytics::CurrencyOfferPopUpShow(std::string_view currencyOffered, int32_t currency,
                                             std::string_view location,
                                             const std::vector<std::string>& offeredSkus) {
  Log("CurrencyOfferPopUpShow", [&](const PlayerFacts& player) {
    return json::Object({{"HighestUnlockedTour", player.HighestTourId},
                         {"TotalTrophies", player.Trophies},
                         {"PlayerHardCurrency", player.Gems},
                         {"PlayerSoftCurrency", player.Coins},
                         {"CurrencyOffered", currencyOffered},
                         {"Currency", currency},
                         {"OfferedSkus", Stringfy(offeredSkus)},
                         {"Location", location}});
  });
}

// Repeats the keys of the popup's show event and adds the SKU that was chosen. The offered SKUs
// are passed again, so the choice can be read against its alternatives without looking up the
// earlier record.
void RudaraAnalytics::CurrencyOfferPopUpClick(std::string_view currencyOffered, int32_t currency,
                                              std::string_view location,
                                              const std::vector<std::string>& offeredSkus,
                                              std::string_view clickedSku) {
  Log("CurrencyOfferPopUpClick", [&](const PlayerFacts& player) {
    return json::Object({{"HighestUnlockedTour", player.HighestTourId},
                         {"TotalTrophies", player.Trophies},
                         {"PlayerHardCurrency", player.Gems},
                         {"PlayerSoftCurrency", player.Coins},
                         {"CurrencyOffered", currencyOffered},
                         {"Currency", currency},
                         {"Location", location},
                         {"OfferedSkus", Stringfy(offeredSkus)},
                         {"ClickedSku", clickedSku}});
  });
}

// Builds its own keys because it also reports Level and RemainingTime, which the click and buy
// path lacks. The shop facts are read once, so all the bank's values belong to one moment.
void RudaraAnalytics::PiggyBankShow(std::string_view type, std::string_view location) {
  Log("PiggyBankShow", [&](const PlayerFacts& player) {
    const ShopFacts::PiggyBankFacts bank = Shop().PiggyBank;
    return Merge({PiggyBankPlayerKeys(player), json::Object({{"PercentageComplete", bank.PercentageFull},
                                                             {"Level", bank.Level},
                                                             {"Location", location},
                                                             {"RemainingTime", bank.RemainingTime},
                                                             {"PriceHard", bank.CostToOpen},
                                                             {"PriceSoft", 0},
                                                             {"Type", type}})});
  });
}

void RudaraAnalytics::PiggyBankClick(std::string_view type, std::string_view location, bool successful,
                                     std::string_view reason) {
  // The empty braces leave out the percentage and cost pair, so both are taken from the shop at
  // this moment.
  SendPiggyBank("PiggyBankClick", type, location, {},
                json::Object({{"Successful", successful}, {"Reason", reason}}));
}

void RudaraAnalytics::PiggyBankClickSuccess(std::string_view type, std::string_view location) {
  PiggyBankClick(type, location, true, "");
}

// Takes the bank's numbers from the caller, so the record does not depend on what the shop reports
// by then. The event name and keys match the overload that reads the shop.
void RudaraAnalytics::PiggyBankClickSuccess(std::string_view type, std::string_view location,
                                            int32_t percentageFull, int32_t costToOpen) {
  SendPiggyBank("PiggyBankClick", type, location, std::pair(percentageFull, costToOpen),
                json::Object({{"Successful", true}, {"Reason", ""}}));
}

void RudaraAnalytics::PiggyBankBuy(std::string_view type, std::string_view location) {
  SendPiggyBank("PiggyBankBuy", type, location, {});
}

// The counterpart of the overload above for callers that hold the percentage and cost themselves.
// Neither buy event adds keys of its own.
void RudaraAnalytics::PiggyBankBuy(std::string_view type, std::string_view location, int32_t percentageFull,
                                   int32_t costToOpen) {
  SendPiggyBank("PiggyBankBuy", type, location, std::pair(percentageFull, costToOpen));
}

void RudaraAnalytics::IncrementPiggyBank() {
  Log("IncrementPiggyBank", [&](const PlayerFacts& player) {
    // Old and new percentage come from one reading, so the shop facts must already include the
    // increment when this is called. With PercentageBefore 40 and PercentageFull 55 the record
    // shows the step from 40 to 55.
    const ShopFacts::PiggyBankFacts bank = Shop().PiggyBank;
    return Merge(
        {PiggyBankPlayerKeys(player), json::Object({{"OldPercentageComplete", bank.PercentageBefore},
                                                    {"NewPercentageComplete", bank.PercentageFull},
                                                    {"Level", bank.Level},
                                                    {"PlayerCards", StringfyInventory(Collection())}})});
  });
}

// Call it after the rewards have been granted: the player facts and collection read here are
// written as the state afterwards, and the earlier balances come in as arguments. With gemsBefore
// 500 and a cost of 200, PlayerHardCurrency is 500 and PlayerHardCurrencyNew is 300 if nothing
// else changed.
void RudaraAnalytics::OpenPiggyBank(std::string_view location,
                                    const std::vector<metagame::BagItemPrize>& rewards, int64_t coinsBefore,
                                    int32_t gemsBefore, int32_t costToOpen, int32_t percentageFull,
                                    int64_t remainingTimeToExpire) {
  Log("OpenPiggyBank", [&](const PlayerFacts& player) {
    const PlayerCollection owned = Collection();
    // The earlier card text is worked out from the present collection and the rewards, both taken
    // from the same copy as the later one. Percentage, cost and time are the caller's values, but
    // Level is still read from the shop.
    return json::Object({{"HighestUnlockedTour", player.HighestTour},
                         {"Trophies", player.Trophies},
                         {"PlayerHardCurrency", gemsBefore},
                         {"PlayerSoftCurrency", coinsBefore},
                         {"PlayerCards", StringfyInventoryBefore(owned, rewards)},
                         {"PlayerCardsAfter", StringfyInventory(owned)},
                         {"PriceHard", costToOpen},
                         {"PriceSoft", 0},
                         {"Location", location},
                         {"Level", Shop().PiggyBank.Level},
                         {"PercentageComplete", percentageFull},
                         {"SecondsRemaining", remainingTimeToExpire},
                         {"PlayerHardCurrencyNew", player.Gems},
                         {"PlayerSoftCurrencyNew", player.Coins},
                         {"AcquiredCards", StringfyCards(rewards)}});
  });
}

// Logs the popup and, when a pack is known, sends an impression for it. The id is created and
// returned in either case, so with a null pack the caller holds an id for which no impression was
// sent.
std::string RudaraAnalytics::SubscriptionPopupShow(const metagame::PurchasePackData* pack,
                                                   std::string_view location, std::string_view eventSource,
                                                   EnumName popupKind, bool isAutoShow,
                                                   const ProPassPopup* popup) {
  const std::string impressionId = NewImpressionId();
  Log("SubscriptionPopupShow", [&](const PlayerFacts& player) {
    json::Value keys = Merge({BattlePassKeys(player), json::Object({{"Kind", popupKind},
                                                                    {"IsAutoShow", isAutoShow},
                                                                    {"Location", location},
                                                                    {"EventSource", eventSource}})});
    // Without popup details the layout keys are left out altogether, which differs from being
    // reported as false.
    if (!popup) return keys;
    keys.Set("IsRevamped", popup->IsRevamped);
    keys.Set("IsResized", popup->IsResized);
    // The weekly flag is written only for the revamped popup, so its absence means the question
    // did not apply.
    if (popup->IsRevamped) keys.Set("IsWeeklyPurchase", popup->IsWeeklyPurchase);
    return keys;
  });
  // The Subscription kind makes RevenueTypeOf return SUB whatever the pack's currency is, and the
  // price is then looked up by SKU. No offer is passed, so the message holds pack data only.
  if (pack)
    SendImpression(*pack, location, metagame::ProductKind::Subscription, catalog::ImpressionKind::POPUP,
                   impressionId);
  return impressionId;
}

void RudaraAnalytics::SubscriptionPopupClose(std::string_view location, EnumName popupKind, bool isAutoShow) {
  Log("SubscriptionPopupClose", [&](const PlayerFacts& player) {
    return Merge({BattlePassKeys(player),
                  json::Object({{"Kind", popupKind}, {"IsAutoShow", isAutoShow}, {"Location", location}})});
  });
}

// Each perk wrapper fixes the perk name and supplies the text for BonusAttained; here that is the
// tour's id alone.
void RudaraAnalytics::SubscriptionUseFreeEntryPerk(std::string_view location, std::string_view tourId) {
  SubscriptionUsePerk(location, "FreeEntryPerk", [&] { return std::string(tourId); });
}

// The bonus text is the old and the new card id joined by a bar: "c1" replaced by "c7" gives
// "c1|c7". The order matters to whoever splits it, and the quest reroll below follows it too.
void RudaraAnalytics::SubscriptionUseBagRerollPerk(std::string_view location, std::string_view oldCardId,
                                                   std::string_view newCardId) {
  SubscriptionUsePerk(location, "BagRerollPerk",
                      [&] { return std::string(oldCardId) + "|" + std::string(newCardId); });
}

void RudaraAnalytics::SubscriptionUseQuestRerollPerk(std::string_view location,
                                                     const metagame::Quest& oldQuest,
                                                     const metagame::Quest& newQuest) {
  SubscriptionUsePerk(location, "QuestRerollPerk",
                      [&] { return StringfyQuest(oldQuest) + "|" + StringfyQuest(newQuest); });
}

void RudaraAnalytics::SubscriptionUsePremiumQuestPerk(std::string_view location,
                                                      const metagame::Quest& premiumQuest) {
  SubscriptionUsePerk(location, "PremiumQuestPerk", [&] { return StringfyQuest(premiumQuest); });
}

// The three events of this popup carry the same player keys and differ only in their names, so a
// change to one set of keys belongs in all three.
void RudaraAnalytics::BlackFridayPopupShown() {
  Log("BlackFridayPopupShown", [&](const PlayerFacts& player) {
    return json::Object({{"PlayerId", player.PublicId},
                         {"TotalTrophies", player.Trophies},
                         {"HighestUnlockedTour", player.HighestTour}});
  });
}

void RudaraAnalytics::BlackFridayPopupClickedExit() {
  Log("BlackFridayPopupClickedExit", [&](const PlayerFacts& player) {
    return json::Object({{"PlayerId", player.PublicId},
                         {"TotalTrophies", player.Trophies},
                         {"HighestUnlockedTour", player.HighestTour}});
  });
}

void RudaraAnalytics::BlackFridayPopupClickedGoToExternalStoreButton() {
  Log("BlackFridayPopupClickedGoToExternalStoreButton", [&](const PlayerFacts& player) {
    return json::Object({{"PlayerId", player.PublicId},
                         {"TotalTrophies", player.Trophies},
                         {"HighestUnlockedTour", player.HighestTour}});
  });
}

// Call this before the click and purchase methods with the same DTO. An id that is already set is
// kept, so showing again reuses it; otherwise a new one is stored in the DTO, from where the later
// records pick it up.
std::string RudaraAnalytics::ContentImpressionShown(PurchaseAnalyticsDTO& purchase) {
  if (purchase.ImpressionId.empty()) purchase.ImpressionId = NewImpressionId();
  Send([&](const PlayerFacts& player) {
    // The shared builder puts the id into the metadata only. The impression message also has a
    // field for it, which is filled separately.
    auto shown = ContentMessage<catalog::ContentImpression>(purchase, player);
    shown.impression_id = purchase.ImpressionId;
    return shown;
  });
  return purchase.ImpressionId;
}

// The click message gets its impression id solely through the metadata, so the DTO must already
// have been through the impression step or have been given an id.
void RudaraAnalytics::ContentPurchaseClicked(PurchaseAnalyticsDTO& purchase) {
  Send([&](const PlayerFacts& player) {
    return ContentMessage<catalog::ContentPurchaseClick>(purchase, player);
  });
}

void RudaraAnalytics::ContentPurchased(PurchaseAnalyticsDTO& purchase) {
  using enum catalog::RevenueType;
  // The "first_iap" attribution event needs three things: an attribution service, a real money
  // purchase (IAP or SUB), and a player not yet known as a payer. Purchases with gems and free
  // content never trigger it. The payer state is read at this moment, so this method must run
  // before the player is marked as a payer, or the first purchase goes unreported there.
  if (_singular && (purchase.RevenueType == IAP || purchase.RevenueType == SUB) && !PlayerOrNobody().IsPayer)
    SendAttributionEvent("first_iap");
  // This record is sent for every revenue type, whether or not the attribution event was. The
  // transaction id is added here because it is not among the fields the three messages share.
  Send([&](const PlayerFacts& player) {
    auto purchased = ContentMessage<catalog::ContentPurchased>(purchase, player);
    purchased.transaction_id = purchase.TransactionId;
    return purchased;
  });
}

}  // namespace analytics
