#include "backend/events/tower.h"

#include "backend/draw.h"
#include "backend/events/daily_quests.h"
#include "backend/events/event_calendar.h"
#include "backend/refusal.h"
#include "backend/wallet.h"
#include "configuration/remote_configuration.h"
#include "engine/core/fields.h"
#include "engine/core/numbers.h"
#include "foundation/values/generators.h"
#include "metagame/model/events/token_events.h"
#include "metagame/model/items/item_names.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/listed_prizes.h"
#include "metagame/model/rewards/reward_config_retriever.h"

namespace backend {

using metagame::ItemRarity;
using metagame::TowerOfFortuneFloor;
using metagame::TowerOfFortuneReward;

// What may be on a card.
struct TowerPrize {
  std::string id;  // "softCurrency", "match::silver"; "string" or a rarity: a random card
  float amountPerFloor = 0;
};

}  // namespace backend

FIELDS(backend::TowerPrize, {"id", &R::id}, {"amountPerFloor", &R::amountPerFloor})

namespace backend {

Tower::Tower(Services& services, Player& player)
    : _services(services), _player(player), _document(services.documents.Content("tower_of_fortune")) {
  const CalendarEvent event = FindEvent(services, "tower");
  json::Value data = _document.At("instance");
  data.Set("id", event.id);
  data.Set("startDate", Clock::ToText(event.start));
  data.Set("endDate", Clock::ToText(event.end));
  instance = metagame::TowerOfFortuneInstance::Read(data);
  if (const json::Value* kept = player.data.Find("towerOfFortune"))
    run = json::Read<metagame::TowerOfFortunePlayerStatus>(*kept);
}

json::Value Tower::Status() const { return json::From(run, {.enumNames = true}); }

json::Value Tower::Metadata() const {
  json::Value metadata = _document.At("metadata");
  metadata.Set(metagame::TowerOfFortuneCache::kPlayerRemainingTickets, Tickets());
  return metadata;
}

int64_t Tower::Tickets() const { return Wallet(_player).Balance(metagame::TowerOfFortuneCurrency::kTicket); }

void Tower::Begin() {
  const auto hasReached = [&](std::string_view tour) { return Wallet(_player).HasReached(tour, _services); };
  if (!metagame::IsTowerOpen(_services.documents.Settings(), hasReached))
    throw Refusal(foundation::TarrowCodes::Forbidden, "the tower isn't open to this player");
  constexpr int64_t day = 86400;
  const int64_t now = _services.clock.Now();
  run = {.PlaythroughId = foundation::GuidGenerator().GenerateId(),
         .InstanceId = instance.Id,
         .EntriesCount = run.RefreshEntriesCount(now),
         .GameState = metagame::TowerOfFortuneGameState::Playing,
         .EntryIntervalStartTime = core::DateTime::FromUnixSeconds(now),
         .NextEntryIntervalResetTime = core::DateTime::FromUnixSeconds((now / day + 1) * day)};
  Save();
  DailyQuests(_player, _services).Count({{"PlayTowerOfFortuneMatches"}});
}

// Throws if the advertisement names a prize that games don't know: they would close the tower.
static void CheckAdvertisement(const json::Value& metadata,
                               const metagame::MetagameConfigCollection& configs) {
  const std::string place = "tower_of_fortune/metadata";
  const auto announced = json::Read<std::vector<metagame::TowerOfFortuneAnnouncedPrize>>(
      metadata["announcedPrizes"], json::Lenient, place + "/announcedPrizes");
  std::vector<std::string> ids = json::Read<metagame::TowerOfFortuneHeaderData>(
                                     metadata["headerData"], json::Lenient, place + "/headerData")
                                     .RewardIds;
  for (const metagame::TowerOfFortuneAnnouncedPrize& prize : announced) ids.push_back(prize.Id);
  const metagame::RewardConfigRetriever known({std::shared_ptr<void>(), &configs});
  for (const std::string& id : ids)
    if (!known.HasRewardConfig(id)) throw core::Format(place + ": games know no prize " + id);
}

static void CheckCosts(const std::string& name, const metagame::TowerOfFortuneCosts& costs) {
  using Price = metagame::TowerOfFortuneCurrency;
  const std::string place = "tower_of_fortune/instance/" + name;
  if (costs.empty()) throw core::Format(place + ": there is none. If it costs nothing, its type is \"free\"");
  for (const Price& cost : costs)
    if (!std::ranges::count(
            std::array{Price::kFree, Price::kSoftCurrency, Price::kHardCurrency, Price::kTicket}, cost.Type))
      throw core::Format(place + "/type: nobody can pay with " + cost.Type);
}

void Tower::Check() const {
  const metagame::MetagameConfigCollection& configs = _services.documents.Configs();
  core::OrderedMap<std::string, int64_t> cards;
  for (int32_t floor = 1; floor <= instance.NumberOfFloors; ++floor)
    for (const TowerOfFortuneReward& card : Prizes(instance.FloorAt(floor))) cards[card.Id] += card.Amount;
  Wallet(_player).Grant(_services, metagame::PackOf(cards, configs));
  CheckAdvertisement(Metadata(), configs);
  CheckCosts("entryCosts", instance.EntryCosts);
  CheckCosts("continueCosts", instance.ContinueCosts);
  if (instance.EntryCosts.back().IsFree())
    throw core::Format(
        "tower_of_fortune/instance/entryCosts: the last can't be free, as it holds for all further climbs");
}

json::Value Tower::Finish(bool losesPrizes) {
  using enum metagame::TowerOfFortuneGameState;
  json::Value answer = json::Object();
  if (run.GameState == Finished) return answer;
  if (run.GameState == Playing && !losesPrizes) {
    const auto prizes = metagame::PackOf(run.Rewards, _services.documents.Configs());
    const json::Value granted = Wallet(_player).Grant(_services, prizes, "towerOfFortune");
    answer.Set("boostersReward", BoostersReward(_services, granted));
  }
  run.Rewards.clear();
  run.FinishedAt = core::DateTime::FromUnixSeconds(_services.clock.Now());
  if (run.InstanceId == instance.Id)
    run.SetStatusToFinished();
  else
    run.ResetStatusOnNewInstance();
  Save();
  return answer;
}

static void Pay(Player& player, const metagame::TowerOfFortuneCurrency& cost) {
  if (!cost.IsFree()) Wallet(player).Pay(cost.Type, cost.Amount);
}
void Tower::PayEntry(int32_t entries) const { Pay(_player, instance.GetEntryPrice(entries, Tickets())); }
void Tower::PayContinue() const { Pay(_player, instance.GetContinueCost(run.ContinuesUsed)); }

std::string Tower::ChooseId(const std::string& prize, int32_t amount) const {
  PrizeRandom& random = _services.random;
  const Wallet wallet(_player);
  if (prize == "string") {
    const auto strings = StringsInBags(_services);
    return strings.at(size_t(random.Next()) % strings.size())->Id;
  }
  if (prize.starts_with("match::")) return prize + "::" + wallet.BagTour(_services).TourId;
  const ItemRarity rarity = metagame::MetagameItemRarityExtensions::GetRarity(prize);
  if (rarity == ItemRarity::UNKNOWN) return prize;
  return DrawCards(_services, {{rarity, amount}}, 1, wallet.HighestTour(_services).TourId).begin()->first;
}

std::vector<TowerOfFortuneReward> Tower::Prizes(const TowerOfFortuneFloor& floor) const {
  constexpr size_t count = 3;
  const std::string kind(core::Name(floor.Kind));
  const auto prizes = json::Read<std::vector<TowerPrize>>(_document.At("prizes").At(kind), json::Complete,
                                                          "tower_of_fortune: prizes");
  if (prizes.size() != count) throw core::Format("tower_of_fortune: " + kind + " floors need three prizes");
  const float multiplier = instance.GetEntryMultiplier(run.EntriesCount);
  std::vector<TowerOfFortuneReward> cards;
  for (const auto& [id, amountPerFloor] : prizes) {
    const float wanted = amountPerFloor * static_cast<float>(floor.DisplayFloorNumber) * multiplier;
    const int32_t amount = std::max(core::RoundToInt32(wanted), 1);
    cards.push_back({.Id = ChooseId(id, amount), .Amount = amount});
    const metagame::PackReward pack =
        metagame::PackOf({{cards.back().Id, amount}}, _services.documents.Configs());
    if (pack.Entries().empty()) throw core::Format("tower_of_fortune: there is no prize " + id);
  }
  return cards;
}

std::vector<TowerOfFortuneReward> Tower::Deal() const {
  std::vector<TowerOfFortuneReward> cards = Prizes(instance.FloorAt(run.TowerLevel));
  if (!run.FloorFirstTryUsed) cards.push_back({.Id = std::string(TowerOfFortuneReward::kBomb)});
  for (size_t i = 0; i < cards.size(); ++i)
    std::swap(cards[i], cards[i + size_t(_services.random.Next()) % (cards.size() - i)]);
  return cards;
}

}  // namespace backend
