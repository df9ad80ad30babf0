#include "backend/shop/store_check.h"

#include "backend/references.h"
#include "backend/shop/offers.h"
#include "backend/shop/store.h"
#include "backend/times.h"
#include "engine/core/unknown_members.h"
#include "foundation/time/date_extensions.h"
#include "metagame/model/items/metagame_boosters_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/shop/rolling_offer.h"

namespace backend {
namespace {

// What these packs sell isn't in their reward: the pass, and the gems of champions' badges.
constexpr std::string_view kWithoutReward[] = {"store/subscriptionPacks", "store/championBadgePacks"};

// Checks all packs in `value`, at any depth.
void CheckPacks(const json::Value& value, const std::string& place) {
  if (value.IsArray())
    for (const json::Value& item : value.Items()) CheckPacks(item, place);
  if (!value.IsObject()) return;
  for (const auto& [key, member] : value.Members()) {
    if (key == "packId") throw core::Format(place + ": only a packInfo can have a packId");
    if (key != "packInfo") {
      CheckPacks(member, place + "/" + key);
      continue;
    }
    const std::string id = json::ToText(member["packId"]);
    if (id.empty()) throw core::Format(place + ": a pack has no packId");
    const json::UnknownMembers unknown;
    const auto pack = metagame::PurchasePackData::Read(member);
    CheckMembers(unknown.places);
    using enum metagame::BuyInfo::CurrencyType;
    const json::Value& price = member["buyInfo"];
    const auto currency = pack.BuyInfo.Currency();
    if (place.starts_with("store/rollingOffers")) {
      if (currency != Iap && currency != None)
        throw core::Format(place + ": " + id + " must cost money or nothing");
    } else if (currency == None && !price.Contains("hardCurrency") && !price.Contains("softCurrency")) {
      throw core::Format(place + ": " + id + " has no price. It is a gift with \"hardCurrency\": 0");
    }
    const metagame::RewardList rewards = pack.Reward.Entries();
    const bool isEmpty =
        std::ranges::none_of(rewards, [](const auto& reward) { return reward->Quantity > 0; });
    if (isEmpty && !std::ranges::count(kWithoutReward, place))
      throw core::Format(place + ": " + id + " has nothing in its reward");
  }
}

// Screens show one thing for each deal: copies of one card or, as a gift, also coins, gems or a bag.
void CheckDeal(const json::Value& entry) {
  const auto deal = metagame::PlayerStoreDeal::Read(entry);
  const metagame::PackReward& reward = *deal.Reward;
  const bool isOneThing = reward.Entries().size() == 1;
  const int32_t cards = reward.ItemReward().Quantity, bags = reward.ChestReward().Quantity;
  if (deal.IsGift()) {
    if (!isOneThing || (!reward.HasCurrency() && cards < 1 && bags != 1))
      throw core::Format(deal.PackId + ": a gift is either coins, gems, one kind of card or one bag");
  } else if (!isOneThing || (deal.IsBulkPack ? cards < 1 : cards != 1)) {
    throw core::Format(deal.PackId + ": a deal for gems sells a single card");
  }
  if (!deal.IsBulkPack && deal.PurchaseInitialPrice != deal.Cost)
    throw core::Format(deal.PackId + ": it costs " + std::to_string(deal.Cost) + " by its buyInfo, and " +
                       std::to_string(deal.PurchaseInitialPrice) + " by its initialPurchasePrice");
}

// Clients skip entries of these sections that they can't read, so each entry is checked.
constexpr std::pair<const char*, void (*)(const json::Value&)> kEntries[] = {
    {"itemPacks", &CheckDeal},
    {"segmentedPacks", [](const json::Value& entry) { metagame::Offer::ReadRemote(entry); }},
    {"dynamicRewardOffersPacks", [](const json::Value& entry) { metagame::Offer::ReadRemote(entry); }},
    {"specialPacks", [](const json::Value& entry) { metagame::Offer::ReadWelcome(entry); }}};

// Throws for packs that are free, as players may buy any number of them, and for packs that cost anything but
// gems, as the shop shows no other price. Only the bullseye's tickets may cost money. Also throws for packs
// that are sold from a certain tour on, unless they have drinks: the shop shows no lock on others.
void CheckPrices(const metagame::ShopStock& stock) {
  const auto check = [&](const metagame::ShopPacks& packs) {
    for (const auto& [id, pack] : packs) {
      const metagame::BuyInfo& price = pack->BuyInfo;
      const bool costsMoney = &packs == &stock.BullseyeTickets && !price.Sku.empty();
      if (price.HardCurrency == 0 && !costsMoney)
        throw core::Format("store: the pack " + id +
                           " has no price in gems, though players may buy any number");
      if (price.SoftCurrency != 0 || !price.TokenCurrency.IsEmpty())
        throw core::Format("store: the pack " + id + " can only cost gems");
      if (&packs != &stock.Boosters && !pack->MinTour.empty())
        throw core::Format("store: the pack " + id +
                           " can't have a minTour, as the shop shows it to everybody");
    }
  };
  for (const auto* tours : {&stock.Coins, &stock.Bags})
    for (const auto& [tour, packs] : *tours) check(packs);
  for (const auto* packs : {&stock.Consumables, &stock.Boosters, &stock.Tickets, &stock.BullseyeTickets})
    check(*packs);
}

// Throws for packs with goods that the shop doesn't show.
void CheckGoods(const metagame::ShopStock& stock) {
  const auto check = [](const metagame::ShopPacks& packs, const char* goods, const auto& isShown) {
    for (const auto& [id, pack] : packs)
      if (!isShown(pack->Reward)) throw core::Format("store: the pack " + id + " may only have " + goods);
  };
  using Reward = metagame::PackReward;
  const auto isMoney = [](const Reward& reward) {
    return std::ssize(reward.Entries()) == reward.HasSoftCurrency() + reward.HasHardCurrency();
  };
  for (const auto& [tour, packs] : stock.Coins) check(packs, "coins and gems", isMoney);
  for (const auto* packs : {&stock.Gems, &stock.GemsPromotions}) check(*packs, "coins and gems", isMoney);
  if (stock.GemUpsell) check({{stock.GemUpsell->Pack->Id, stock.GemUpsell->Pack}}, "coins and gems", isMoney);
  for (const auto& [tour, packs] : stock.Bags)
    check(packs, "one bag", [](const Reward& reward) {
      return reward.Entries().size() == 1 && reward.ChestReward().Quantity == 1;
    });
  check(stock.Boosters, "energy drinks", [](const Reward& reward) {
    return reward.Entries().size() == 1 &&
           reward.BoosterReward().Id == metagame::MetagameBoostersConfig::kEnergyDrinkBoosterId;
  });
}

// Throws for packs of gems that have no product to pay for, or lack the value by which games choose them.
void CheckGems(const metagame::ShopStock& stock) {
  const auto check = [](const metagame::PurchasePackData& pack) {
    if (pack.BuyInfo.Currency() != metagame::BuyInfo::CurrencyType::Iap)
      throw core::Format("store: the pack " + pack.Id + " needs a productSku, as gems are sold for money");
  };
  for (const auto* packs : {&stock.GemsPromotions, &stock.GemsPlusPromotions})
    for (const auto& [id, pack] : *packs) check(*pack);
  if (stock.GemUpsell) check(*stock.GemUpsell->Pack);
  for (const auto& [id, pack] : stock.GemsPlusPromotions)
    if (!pack->Metadata["baseOfferValue"].IsNumber())
      throw core::Format("store/gemPlusPromotionPacks: " + id + " has no baseOfferValue in its metadata");
}

// Players must find everything in the shop, also those of a new tour.
void CheckTour(const Services& services, const json::Value& store, const std::string& tour) {
  if (CoinsPerGem(services, tour) <= 0)
    throw core::Format("store/goldPerGem: a gem is worth more than nothing");
  if (store["goldPacks"][tour].Size() == 0) throw core::Format("store/goldPacks: there is none for " + tour);
  if (!store["chestPacks"].Contains(tour))
    throw core::Format("store/chestPacks: " + tour + " is missing. An empty list sells no bags there");
}

// Throws if a subscription brings no days. Screens announce the trial's length from premium.json, but players
// get the pack's: both must agree.
void CheckSubscriptions(const metagame::ShopStock& stock, int32_t shownTrialDays) {
  for (const auto& [id, pack] : stock.Subscriptions) {
    const json::Value& days = pack->Metadata["premiumDays"];
    if (!days.IsNumber() || days.Int() < 1)
      throw core::Format("store/subscriptionPacks: " + id + " needs premiumDays above 0 in its metadata");
    if (pack->Metadata["premiumType"] == json::Value("weekly_free_trial") &&
        days != json::Value(shownTrialDays))
      throw core::Format("store/subscriptionPacks: " + id + " has premiumDays " + json::ToText(days) +
                         ", but premium.json has freeTrialDays " + std::to_string(shownTrialDays));
  }
}

// Throws if a product of the pass or of champions' badges belongs to no pack. Players would pay and get
// nothing, as packs say what a product gives.
void CheckProducts(const Documents& documents, const metagame::ShopStock& stock) {
  const auto check = [](const char* document, const std::string& sku, const char* section,
                        const metagame::ShopPacks& packs) {
    const bool isGiven = sku.empty() || std::ranges::any_of(packs, [&](const auto& pack) {  // empty: not sold
                           return pack.second->BuyInfo.Sku == sku;
                         });
    if (!isGiven)
      throw core::Format(std::string("store/") + section + ": no pack has the product " + sku + ", which " +
                         document + " sells");
  };
  const json::Value premium = documents.Content("premium"), groups = premium["productsPerTestGroup"];
  const auto checkPass = [&](const json::Value& products) {
    for (const auto& [kind, sku] : products.Members())
      check("premium.json", sku.Text(), "subscriptionPacks", stock.Subscriptions);
  };
  checkPass(premium.At("products"));
  for (const auto& [group, products] : groups.Members()) checkPass(products);
  for (const auto& [group, tours] : documents.Configs().ChampionBadgeConfig->TourChampionBadgesPerGroup)
    for (const auto& [tour, levels] : tours)
      for (const metagame::ChampionBadge& badge : levels.Badges)
        check("champion_badge.json", badge.ProductSKU, "championBadgePacks", stock.ChampionBadges);
}

// Throws if a step that costs money shares its pack with another step: a payment names only the pack.
void CheckSteps(const json::Value& chain) {
  const json::Value steps = chain["milestones"];
  if (!steps.IsArray()) return;
  const auto packOf = [](const json::Value& step) { return json::ToText(step["packInfo"]["packId"]); };
  for (const json::Value& step : steps.Items())
    if (!json::ToText(step["packInfo"]["buyInfo"]["productSku"]).empty() &&
        std::ranges::count(steps.Items(), packOf(step), packOf) > 1)
      throw core::Format("store/rollingOffers/" + json::ToText(chain["id"]) + ": another step has the pack " +
                         packOf(step) + ", too, so nobody could get past it");
}

// Checks the steps of chains of offers, and when the chains come and go. A start relative to now, such as
// "<+2d>", would never come.
void CheckChains(const json::Value& chains, const Clock& clock) {
  if (!chains.IsArray()) return;
  for (const json::Value& chain : chains.Items()) {
    CheckSteps(chain);
    const auto check = [&](const char* member, const json::Value& time) {
      try {
        foundation::ParseStringDate(json::ToText(time));
      } catch (const core::Format& error) {
        throw core::Format("store/rollingOffers/" + json::ToText(chain["id"]) + "/" + member + ": " +
                           error.what());
      }
    };
    const json::Value& start = chain["start"];
    if (!start.IsNull() && start != json::Value("<now>")) check("start", start);
    check("end", WithTimes(chain["end"], clock));
  }
}

}  // namespace

void CheckStore(Services& services, Player& player) {
  const json::Value document = services.documents.Content("store");
  for (const auto& [section, value] : document.Members())
    if (!IsStoreSection(section)) throw core::Format("store/" + section + ": there is no such section");
  CheckPacks(document, "store");
  for (const metagame::TourConfig& tour : services.documents.Configs().TourConfig->GetTours(true))
    if (!tour.IsPractice) CheckTour(services, document, tour.TourId);

  const json::Value store = StoreFor(services, player);
  for (const auto& [section, packs] : store.Members()) {
    std::set<std::string> ids;
    if (!packs.IsArray()) continue;
    for (const json::Value& entry : packs.Items())
      if (const json::Value& pack = entry["packInfo"];
          pack.IsObject() && !ids.insert(json::ToText(pack["packId"])).second)
        throw core::Format("store/" + section + ": there are two packs " + json::ToText(pack["packId"]));
  }
  for (const auto& [section, check] : kEntries) try {
      if (store[section].IsNull()) continue;
      for (const json::Value& entry : store[section].Items()) check(entry);
    } catch (const core::Error& error) {
      throw core::Format(std::string("store/") + section + ": " + error.what());
    }
  if (const json::Value& pack = store["tourPack"]; !pack.IsNull())
    metagame::Offer::ReadArena(pack, *services.documents.Configs().TourConfig);
  const Purchase purchase(services, player);
  CheckPrices(purchase.Stock());
  CheckGoods(purchase.Stock());
  CheckGems(purchase.Stock());
  CheckProducts(services.documents, purchase.Stock());
  CheckSubscriptions(purchase.Stock(), services.documents.Configs().PremiumConfig->FreeTrialDays);
  CheckChains(document["rollingOffers"], services.clock);
  RollingOffersFor(services, player);
}

}  // namespace backend
