#include "backend/shop/store_check.h"

#include "backend/references.h"
#include "backend/shop/offers.h"
#include "backend/shop/store.h"
#include "engine/core/unknown_members.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/shop/rolling_offer.h"

namespace backend {
namespace {

// Checks all packs in `value`, at any depth.
void CheckPacks(const json::Value& value, const std::string& place) {
  if (value.IsArray())
    for (const json::Value& item : value.Items()) CheckPacks(item, place);
  if (!value.IsObject()) return;
  for (const auto& [key, member] : value.Members()) {
    if (key != "packInfo") {
      CheckPacks(member, place + "/" + key);
      continue;
    }
    if (json::ToText(member["packId"]).empty()) throw core::Format(place + ": a pack has no packId");
    const json::UnknownMembers unknown;
    metagame::PurchasePackData::Read(member);
    CheckMembers(unknown.places);
  }
}

void CheckDeal(const json::Value& entry) {
  const auto deal = metagame::PlayerStoreDeal::Read(entry);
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

// Players may buy any number of these packs, so each needs a price. The other sections limit purchases.
void CheckPrices(const metagame::ShopStock& stock) {
  const auto check = [](const metagame::ShopPacks& packs) {
    for (const auto& [id, pack] : packs)
      if (pack->BuyInfo.Currency() == metagame::BuyInfo::CurrencyType::None)
        throw core::Format("store: the pack " + id + " has no price, though players may buy any number");
  };
  for (const auto* tours : {&stock.Coins, &stock.Bags})
    for (const auto& [tour, packs] : *tours) check(packs);
  for (const auto* packs : {&stock.Consumables, &stock.Boosters, &stock.Tickets, &stock.BullseyeTickets})
    check(*packs);
}

}  // namespace

void CheckStore(Services& services, Player& player) {
  const json::Value document = services.documents.Content("store");
  for (const auto& [section, value] : document.Members())
    if (!IsStoreSection(section)) throw core::Format("store/" + section + ": there is no such section");
  CheckPacks(document, "store");
  for (const metagame::TourConfig& tour : services.documents.Configs().TourConfig->GetTours(true))
    if (!tour.IsPractice && CoinsPerGem(services, tour.TourId) <= 0)
      throw core::Format("store/goldPerGem: a gem is worth more than nothing");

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
  CheckPrices(Purchase(services, player).Stock());
  RollingOffersFor(services, player);
}

}  // namespace backend
