#include "backend/events/prize_wheels.h"

#include "backend/refusal.h"
#include "backend/wallet.h"
#include "configuration/remote_configuration.h"
#include "engine/core/fields.h"
#include "foundation/security/unique_id.h"
#include "metagame/model/metagame_config_collection.h"

FIELDS(backend::WheelWedge, {json::BaseFields<metagame::WheelPrize>()}, {"weight", &R::weight},
       {"jackpot", &R::jackpot})
FIELDS(backend::WheelDocument::Wheel, {"id", &R::id}, {"productSku", &R::productSku}, {"wedges", &R::wedges})
FIELDS(backend::WheelDocument, {"id", &R::id}, {"name", &R::name}, {"description", &R::description},
       {"segment", &R::segment}, {"metadata", &R::metadata}, {"free", &R::free}, {"premium", &R::premium})

namespace backend {

using foundation::TarrowCodes;

constexpr const char *kPrizeWheels = "prizeWheels", *kSoldWedges = "soldWedges";

// Renames members, as answers to spins have other names for them.
static json::Value ToSpinFormat(const json::Value& value, bool isReward = false) {
  static const std::map<std::string_view, std::string_view> names{
      {"description", "Description"}, {"name", "Name"},     {"wheels", "Wheels"}, {"type", "Type"},
      {"tickets", "Tickets"},         {"wedges", "Wedges"}, {"price", "Price"},   {"sku", "SKU"},
      {"price_point", "PricePoint"},  {"weight", "Weight"}, {"reward", "Reward"}, {"quantity", "Quantity"},
      {"category", "Category"}};
  if (value.IsArray()) {
    json::Value list = json::Array();
    for (const json::Value& item : value.Items()) list.Add(ToSpinFormat(item));
    return list;
  }
  if (!value.IsObject()) return value;
  json::Value object = json::Object();
  for (const auto& [key, member] : value.Members()) {
    const auto name = names.find(key);
    const std::string_view word = isReward && key == "id" ? "ID" : name == names.end() ? key : name->second;
    object.Set(word, ToSpinFormat(member, key == "reward"));
  }
  return object;
}

PrizeWheels::PrizeWheels(Services& services, Player& player)
    : _services(services),
      _player(player),
      _document(json::Read<WheelDocument>(services.documents.Content("wheel"), json::Lenient, "wheel")) {
  const json::Value kept = player.data[kPrizeWheels];
  if (!kept.IsObject()) return;
  _free = json::Read<std::vector<std::string>>(kept["free"]);
  _premium = json::Read<std::vector<std::string>>(kept["premium"]);
  _nextFree = kept.At("nextFree").Int();
  if (const json::Value& sold = player.data[kSoldWedges]; sold.IsObject())
    _wedges = json::Read<decltype(_wedges)>(sold, json::Lenient, kSoldWedges);
}

void PrizeWheels::Save() {
  _player.data.Set(kPrizeWheels, json::Object({{"free", json::From(_free)},
                                               {"premium", json::From(_premium)},
                                               {"nextFree", _nextFree}}));
  std::erase_if(_wedges, [&](const auto& sold) { return !std::ranges::count(_premium, sold.first); });
  _wedges.empty() ? void(_player.data.Remove(kSoldWedges))
                  : _player.data.Set(kSoldWedges, json::From(_wedges));
}

// Paid tickets spin the wheel that the player was shown. Older tickets without one spin the current wheel.
WheelDocument::Wheel PrizeWheels::SoldWith(const std::string& ticket,
                                           const WheelDocument::Wheel& wheel) const {
  WheelDocument::Wheel sold = wheel;
  if (const auto wedges = _wedges.find(ticket); wedges != _wedges.end()) sold.wedges = wedges->second;
  return sold;
}

// Bags are those of the player's tour, unless operators name another.
metagame::WheelPrize PrizeWheels::PrizeOf(const WheelWedge& wedge) const {
  metagame::WheelPrize prize = wedge;
  if (prize.Id.empty()) prize.Id = prize.Category;
  if (prize.Category == "bags" && prize.GetRewardID() != prize.Id)
    prize.Id = metagame::BagRewardConfig::CreateBagRewardId(
        metagame::BagConfigType::MatchBag, Wallet(_player).BagTour(_services).TourId, prize.Id);
  return prize;
}

json::Value PrizeWheels::Describe(const WheelWedge& wedge) const {
  return json::Object({{"type", wedge.jackpot ? "WEDGE_TYPE_SPECIAL" : "WEDGE_TYPE_REGULAR"},
                       {"weight", wedge.weight},
                       {"reward", json::From(PrizeOf(wedge))}});
}

json::Value PrizeWheels::Describe(const WheelDocument::Wheel& wheel,
                                  const std::vector<std::string>& tickets) const {
  const bool isFree = wheel.productSku.empty();
  json::Value wedges = json::Array();
  const WheelDocument::Wheel next = tickets.empty() ? wheel : SoldWith(tickets.front(), wheel);
  for (const WheelWedge& wedge : next.wedges) wedges.Add(Describe(wedge));
  json::Value entry = json::Object({{"id", wheel.id},
                                    {"type", isFree ? "WHEEL_TYPE_FREE" : "WHEEL_TYPE_PREMIUM"},
                                    {"tickets", json::From(tickets)},
                                    {"wedges", wedges}});
  if (isFree) return entry;
  const metagame::IAPProduct& product = _services.documents.Configs().ShopConfig->Skus().at(wheel.productSku);
  entry.Set("price", json::Object({{"type", "CURRENCY_TYPE_CASH"},
                                   {"sku", wheel.productSku},
                                   {"price_point", std::ceil(product.Price)},
                                   {"multiplier", 1}}));
  return entry;
}

json::Value PrizeWheels::Group() {
  constexpr int64_t day = 86'400;
  if (const int64_t now = _services.clock.Now(); now >= _nextFree) {
    if (_free.empty()) _free.push_back(foundation::UniqueId::Generate().ToString());
    _nextFree = (now / day + 1) * day;
    Save();
  }
  return json::Object(
      {{"id", _document.id},
       {"name", _document.name},
       {"description", _document.description},
       {"game_id", std::to_string(_services.documents.Settings().LiveopsSDKConfiguration.RudaraGameID)},
       {"segment_id", _document.segment},
       {"manual", true},
       {"metadata", _document.metadata},
       {"free_ticket_reset_time", Clock::ToText(_nextFree)},
       {"wheels", json::Array({Describe(_document.free, _free), Describe(_document.premium, _premium)})}});
}

json::Value PrizeWheels::Answer() { return json::Object({{"grouped_wheels", json::Array({Group()})}}); }

void PrizeWheels::Take(std::vector<std::string>& tickets, const std::string& ticket) {
  const auto found = std::ranges::find(tickets, ticket);
  if (found == tickets.end()) throw Refusal(TarrowCodes::Forbidden, "the player has no such ticket");
  tickets.erase(found);
}

const WheelWedge& PrizeWheels::Draw(const WheelDocument::Wheel& wheel) {
  double sum = 0;
  for (const WheelWedge& wedge : wheel.wedges) sum += wedge.weight;
  double at = _services.random.NextDouble() * sum;
  const WheelWedge* drawn = nullptr;
  for (const WheelWedge& wedge : wheel.wedges) {
    if (wedge.weight <= 0) continue;
    drawn = &wedge;
    if ((at -= wedge.weight) < 0) break;
  }
  if (!drawn) throw core::OutOfRange("wheel: no wedge of " + wheel.id + " has a weight");
  return *drawn;
}

json::Value PrizeWheels::Spin(const std::string& group, const std::string& wheel, const std::string& ticket) {
  const bool isFree = wheel == _document.free.id;
  if (group != _document.id || !(isFree || wheel == _document.premium.id))
    throw Refusal(TarrowCodes::NotFound, "there is no such wheel");
  Take(isFree ? _free : _premium, ticket);
  const WheelDocument::Wheel spun = SoldWith(ticket, isFree ? _document.free : _document.premium);
  const WheelWedge& wedge = Draw(spun);
  const json::Value reward = ToSpinFormat(Describe(wedge));
  Wallet(_player).Grant(_services, PrizeOf(wedge).AsPackReward(), "wheel");
  Save();
  return json::Object({{"updatedGroupedWheel", ToSpinFormat(Group())},
                       {"drawnIndex", &wedge - spun.wedges.data()},
                       {"rewardedWedge", reward}});
}

void PrizeWheels::DiscardFreeTicket(const std::string& wheel, const std::string& ticket) {
  if (wheel != _document.free.id) throw Refusal(TarrowCodes::NotFound, "there is no such wheel");
  Take(_free, ticket);
  Save();
}

void PrizeWheels::AddPremiumTicket(const std::string& ticket, const std::string& sku) {
  if (sku != _document.premium.productSku)
    throw Refusal(TarrowCodes::Forbidden, "something else was paid for");
  foundation::UniqueId id;
  if (!foundation::UniqueId::TryParse(ticket, id))
    throw Refusal(TarrowCodes::BadRequest, "that is no ticket");
  _premium.push_back(ticket);
  _wedges[ticket] = _document.premium.wedges;
  Save();
}

void PrizeWheels::Check() {
  Answer();
  for (const WheelDocument::Wheel* wheel : {&_document.free, &_document.premium}) {
    Draw(*wheel);
    for (const WheelWedge& wedge : wheel->wedges) {
      const metagame::PackReward prize = PrizeOf(wedge).AsPackReward();
      if (prize.Entries().empty()) throw core::Format("there is no kind of prizes " + wedge.Category);
      for (const auto& [card, count] : prize.Items)  // throws for random cards: clients must know the card
        _services.documents.Configs().ItemsConfig->GetItemConfig(card);
      Wallet(_player).Grant(_services, prize);
    }
  }
}

}  // namespace backend
