#include "backend/shop/sold_goods.h"

#include "backend/shop/offers.h"
#include "backend/shop/store.h"
#include "foundation/security/crypto.h"
#include "metagame/model/events/wheel_prize.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/minigames/free_kick.h"
#include "metagame/model/shop/metagame_piggy_bank_config.h"

namespace backend {
namespace {

// Documents that are kept whole, and products that are kept from other documents.
constexpr const char* kSellers[] = {"piggy_bank", "coins_piggy_bank", "champion_badge"};
struct Product {
  const char* document;
  std::vector<const char*> place;
};
const Product kFreeKickPass{"minigames", {"free_kick", "pass", "paidProductSku"}},
    kWheel{"wheel", {"premium"}},
    kLegacyWheel{"wheel", {"premium", "productSku"}};  // older rows of `goods` hold only the sku

json::Value PartOf(const json::Value& document, const Product& product) {
  json::Value value = document;
  for (const char* key : product.place) value = json::Value(value)[key];
  return value;
}

json::Value WithPart(json::Value document, std::span<const char* const> place, const json::Value& part) {
  document.Set(place[0], place.size() == 1 ? part : WithPart(document[place[0]], place.subspan(1), part));
  return document;
}

bool IsForMoney(const json::Value& entry) { return !entry["packInfo"]["buyInfo"]["productSku"].IsNull(); }

// Returns the part of the store that is sold for money. Coins and gems are paid at once, so only orders for
// money can arrive late.
json::Value SoldForMoney(const json::Value& value) {
  if (value.IsArray()) {
    json::Value sold = json::Array();
    for (const json::Value& item : value.Items())
      if (json::Value part = SoldForMoney(item); !part.IsNull()) sold.Add(std::move(part));
    return sold.Size() > 0 ? sold : json::Value();
  }
  if (!value.IsObject()) return {};
  if (value.Contains("packInfo")) return IsForMoney(value) ? value : json::Value();
  json::Value sold = json::Object();
  for (const auto& [key, member] : value.Members())
    if (json::Value part = SoldForMoney(member); !part.IsNull()) sold.Set(key, std::move(part));
  if (sold.Size() == 0) return {};
  if (value.Contains("id")) sold.Set("id", value["id"]);  // a rolling offer's id
  return sold;
}

// Adds what today's document says of tours that were new after the sale: the player may be in one by now.
json::Value WithNewTours(json::Value sold, const json::Value& today,
                         const metagame::MetagameTourConfigs& tours) {
  if (!sold.IsObject() || !today.IsObject()) return sold;
  for (const auto& [key, value] : today.Members())
    if (sold.Contains(key))
      sold.Set(key, WithNewTours(sold[key], value, tours));
    else if (tours.IsListed(key))
      sold.Set(key, value);
  return sold;
}

bool Sells(const json::Value& goods, const Order& order) {
  if (order.packType == metagame::MetagamePiggyBankConfig::BagType)
    return goods["piggy_bank"]["iapToPiggyBankLevel"].Contains(order.sku);
  if (order.packType == metagame::FreeKickPassDto::PackType)
    return goods[kFreeKickPass.document] == json::Value(order.sku);
  if (metagame::WheelTicketOrder::FromPackType(order.packType)) {
    const json::Value wheel = goods[kWheel.document];
    return (wheel.IsText() ? wheel : wheel["productSku"]) == json::Value(order.sku);
  }
  const json::Value store = goods["store"];
  const json::Value* const pack = FindPackEntry(store, order.packId);
  if (!pack || (*pack)["packInfo"]["buyInfo"]["productSku"] != json::Value(order.sku)) return false;
  return !FindPackEntry(store["championBadgePacks"], order.packId) ||
         json::Write(goods["champion_badge"]).find(json::Write(order.sku)) != std::string::npos;
}

}  // namespace

void KeepSoldGoods(const Documents& documents, Database& database) {
  json::Value goods = json::Object({{"store", SoldForMoney(documents.Newest("store"))}});
  for (const char* seller : kSellers) goods.Set(seller, documents.Newest(seller));
  for (const Product* product : {&kFreeKickPass, &kWheel})
    goods.Set(product->document, PartOf(documents.Newest(product->document), *product));
  const std::string content = json::Write(goods), hash = foundation::ToHex(foundation::Sha1(content));
  // REPLACE gives a row a new rowid, so the highest rowid marks the latest goods.
  database.Run("REPLACE INTO goods VALUES (?, ?)", {hash, content});
  database.Run("REPLACE INTO sold VALUES (?, ?)", {documents.NewestVersion(), hash});
}

json::Value DocumentsForOrder(Services& services, const Order& order) {
  json::Value goods;
  const auto take = [&](const Database::Row& row) {
    if (!goods.IsNull()) return;
    if (json::Value some = json::Parse(row.Text(0), "goods"); Sells(some, order)) goods = std::move(some);
  };
  services.database.Run("SELECT content FROM goods JOIN sold ON hash = goods WHERE documents = ?",
                        {order.documents}, take);
  if (goods.IsNull())
    services.database.Run("SELECT content FROM goods WHERE instr(content, ?) ORDER BY goods.rowid DESC",
                          {order.sku}, take);
  if (goods.IsNull()) return goods;
  for (const char* seller : kSellers)
    goods.Set(seller, WithNewTours(goods[seller], services.documents.Content(seller),
                                   *services.documents.Configs().TourConfig));
  for (const Product* product : {&kFreeKickPass, goods[kWheel.document].IsText() ? &kLegacyWheel : &kWheel})
    goods.Set(product->document, WithPart(services.documents.Content(product->document), product->place,
                                          goods[product->document]));
  return goods;
}

}  // namespace backend
