#include "backend/bags.h"
#include "backend/clubs/cheers.h"
#include "backend/draw.h"
#include "backend/events/daily_quests.h"
#include "backend/events/season_track.h"
#include "backend/handlers/handlers.h"
#include "backend/shop/piggy_banks.h"
#include "backend/wallet.h"
#include "engine/core/fields.h"

namespace backend {

using foundation::TarrowCodes;
using metagame::MetagameBagState;
using metagame::MetagameMatchBag;

namespace {

int32_t PositionIn(const BagList& bags, const Request& request) {
  const json::Value position = request.parameters["position"];
  if (position.GetKind() != json::Kind::Int || position.Int() < 0 || position.Int() >= std::ssize(bags))
    throw Refusal(TarrowCodes::BadRequest, "there is no such place");
  return static_cast<int32_t>(position.Int());
}

MetagameMatchBag LockedAt(const BagPlaces& places, int32_t index, const Clock& clock) {
  MetagameMatchBag bag = places.At(index);
  if (bag.GetBagState(clock) != MetagameBagState::BAG_READY_TO_OPEN)
    throw Refusal(TarrowCodes::Forbidden, "there is no locked bag");
  return bag;
}

// Replaces a card in a list by as many copies of another one.
void Exchange(json::Value& content, const char* list, const char* idKey, const json::Value& from,
              const std::string& to) {
  json::Value changed = json::Array();
  const json::Value entries = content[list];
  for (json::Value entry : entries.Items()) {
    if (entry[idKey] == from) entry.Set(idKey, to);
    changed.Add(std::move(entry));
  }
  content.Set(list, std::move(changed));
}

BagList::iterator FindOpening(BagList& openings, const Request& request) {
  return std::ranges::find_if(openings, [&](const json::Value& bag) {
    return bag["openingChestId"] == request.parameters["openingChestId"];
  });
}

int32_t CountCards(const Services& services, const json::Value& content) {
  const metagame::ItemConfigCollection& cards = *services.documents.Configs().ItemsConfig;
  int64_t count = 0;
  for (const json::Value& entry : content.Items())
    if (const std::string& id = entry["id"].Text(); cards.HasItem(id) && !cards.GetItemConfig(id).IsString())
      count += entry["quantity"].Int();
  return int32_t(count);
}

// Bags won in matches go to a limited number of places, where they are unlocked one after the other.
void AddMatchBags(Routes& routes, Services& services) {
  const auto secondsToOpen = [&](const MetagameMatchBag& bag) {
    return services.documents.Configs().BagsConfig->GetTotalSecondsToOpen(bag.Type);
  };

  routes.Add("metagame.chestHandler.getPlayerChests", [&](const Request& request) {
    Player& player = request.Asker();
    ExchangeUnknownBags(player, services);
    BagPlaces places(player, services.clock);
    places.RenewSpeedUps();
    places.Save();
    return json::Object({{"chests", player.data["chests"]}});
  });

  routes.Add("metagame.chestHandler.matchChestSeen", [&](const Request& request) {
    BagPlaces places(request.Asker(), services.clock);
    const int32_t index = PositionIn(places, request);
    if (!places.At(index).IsEmpty) places[index].Set("isNew", false);
    places.Save();
    return json::Object();
  });

  routes.Add("metagame.chestHandler.startUnlockingMatchChest",
             [&services, secondsToOpen](const Request& request) {
               BagPlaces places(request.Asker(), services.clock);
               MetagameMatchBag bag = LockedAt(places, PositionIn(places, request), services.clock);
               if (places.Find(MetagameBagState::BAG_OPENING))
                 throw Refusal(TarrowCodes::Forbidden, "another bag is being unlocked");
               bag.UnlockAt = services.clock.Now() + secondsToOpen(bag);
               places.SetTimes(bag);
               places.Save();
               return json::Object({{"lockedUntil", Clock::ToText(bag.UnlockAt)}});
             });

  // Subscribers may queue one bag behind the one that is being unlocked.
  routes.Add("metagame.chestHandler.addChestToQueue", [&services, secondsToOpen](const Request& request) {
    if (!services.documents.Configs().PremiumConfig->PerksConfig.BagQueueEnabled ||
        !Wallet(request.Asker()).HasPremium(services.clock))
      throw Refusal(TarrowCodes::Forbidden, "only for subscribers");
    BagPlaces places(request.Asker(), services.clock);
    MetagameMatchBag bag = LockedAt(places, PositionIn(places, request), services.clock);
    const auto opening = places.Find(MetagameBagState::BAG_OPENING);
    if (!opening) throw Refusal(TarrowCodes::Forbidden, "no bag is being unlocked");
    if (auto waiting = places.Find(MetagameBagState::BAG_QUEUED)) {
      waiting->Dequeue();
      places.SetTimes(*waiting);
    }
    bag.Enqueue(opening->UnlockAt, opening->UnlockAt + secondsToOpen(bag));
    places.SetTimes(bag);
    places.Save();
    return json::Object({{"startUnlockingAt", Clock::ToText(bag.Queue.StartUnlockingAt)},
                         {"lockedUntil", Clock::ToText(bag.UnlockAt)}});
  });

  routes.Add("metagame.chestHandler.openMatchChest", [&](const Request& request) {
    Player& player = request.Asker();
    const int32_t index = PositionIn(BagPlaces(player, services.clock), request);
    CheerRequest::Forget(services, player, index);
    const bool isReady = BagPlaces(player, services.clock).At(index).GetBagState(services.clock) ==
                         MetagameBagState::BAG_COLLECT;
    const json::Value opening =
        OpenMatchBag(player, services, index, request.parameters["forceOpen"] == json::Value(true));
    if (!isReady) DailyQuests(player, services).Count({{"ForceOpenChests"}});
    return opening;
  });

  routes.Add("metagame.chestHandler.openPendingChest", [&](const Request& request) {
    Player& player = request.Asker();
    BagList pending(player, "pendingChests");
    // After buying a bag, clients name no position: they mean the last one.
    const bool isLast = !request.parameters.Contains("position") && !pending.empty();
    const int32_t index = isLast ? static_cast<int32_t>(pending.size()) - 1 : PositionIn(pending, request);
    const MetagameMatchBag bag = MetagameMatchBag::Read(index, pending[index]);
    pending.erase(pending.begin() + index);
    pending.Save();
    return OpenBag(player, services, bag);
  });
}

// A free bag comes back after some time, a victory bag once enough points are won. The next one belongs to
// the highest tour that the player has reached.
void AddRecurringBags(Routes& routes, Services& services) {
  const auto openNext = [&services](Player& player, const char* list, const metagame::BagConfig& config,
                                    int64_t interval, const auto& read) {
    BagList bags(player, list);
    const auto bag =
        std::ranges::min_element(bags, {}, [&](const json::Value& bag) { return read(bag).UnlockAt; });
    if (bag == bags.end() || !read(*bag).IsReadyToOpen(services.clock))
      throw Refusal(TarrowCodes::Forbidden, "there is no bag yet");
    const std::string tour = read(*bag).TourId, next = services.clock.TimestampIn(interval),
                      nextTour = Wallet(player).HighestTour(services).TourId;
    bag->Set("tour", nextTour);
    bag->Set("unavailableUntil", next);
    bag->Set("isNew", true);
    bag->Set("tours", json::Object());  // points won so far, by tour
    bags.Save();
    const char* const type = config.Type == metagame::BagConfigType::FreeBag ? "free" : "victory";
    json::Value opening = OpenBag(player, services, config, type, tour, 0);
    opening.Set("nextUnavailableUntil", next);
    opening.Set("nextTour", nextTour);
    return opening;
  };
  routes.Add("metagame.chestHandler.openFreeChest", [&services, openNext](const Request& request) {
    const metagame::FreeBagConfig& bag = services.documents.Configs().BagsConfig->GetFreeBagConfig();
    return openNext(request.Asker(), "freeChests", bag, bag.ClaimInterval, metagame::MetagameFreeBag::Read);
  });
  routes.Add("metagame.chestHandler.openVictoryChest", [&services, openNext](const Request& request) {
    const metagame::VictoryBagConfig& bag = services.documents.Configs().BagsConfig->GetVictoryBagConfig();
    const int64_t interval = services.documents.Content("economy").At("secondsBetweenVictoryBags").Int();
    json::Value opening =
        openNext(request.Asker(), "victoryChests", bag, interval, [&](const json::Value& data) {
          return metagame::MetagameVictoryBag::Read(bag.PointsToUnlock, data);
        });
    SeasonTrack(request.Asker(), services).AddPoints(bag.RewardTrackClaimScore);
    return opening;
  });
}

// Players see what an open bag holds before they get it, and may have some of its cards drawn again.
void AddOpenBags(Routes& routes, Services& services) {
  // Grants what the player was shown. Clients that missed the answer ask again, but nothing is given twice.
  routes.Add("metagame.chestHandler.applyOpeningChestRewards", [&](const Request& request) {
    Player& player = request.Asker();
    BagList openings(player, "openingChestQueue");
    const auto opening = FindOpening(openings, request);
    if (opening == openings.end()) return json::Object();
    const json::Value content = (*opening)["rewardContent"];
    const std::string type = metagame::MetagameOpeningBag::Read(*opening).ContentType;
    openings.erase(opening);
    openings.Save();
    FillPiggyBank(services, player, type);
    Wallet(player).Grant(services, content);
    DailyQuests(player, services)
        .Count({{"OpenChests"}, {"CollectCards", "", CountCards(services, content)}});
    return json::Object();
  });

  routes.Add("metagame.chestHandler.rerollItem", [&](const Request& request) {
    BagList openings(request.Asker(), "openingChestQueue");
    const auto opening = FindOpening(openings, request);
    if (opening == openings.end()) throw Refusal(TarrowCodes::NotFound, "there is no such bag");
    const auto bag = metagame::MetagameOpeningBag::Read(*opening);
    const auto find = [&](const std::string& card) {
      return std::ranges::find(bag.Reward.Items, card, &metagame::BagItemPrize::Id);
    };
    const std::string& id = request.parameters.Text("itemID");
    const auto prize = find(id);
    if (prize == bag.Reward.Items.end()) throw Refusal(TarrowCodes::NotFound, "the bag has no such card");
    if (bag.RerollsLeft < 1) throw Refusal(TarrowCodes::Forbidden, "no rerolls are left");

    const metagame::ItemConfig& old = services.documents.Configs().ItemsConfig->GetItemConfig(id);
    auto others =
        old.IsString() ? StringsInBags(services) : CardsInBags(services, old.MetagameInfo.Rarity, bag.TourId);
    std::erase_if(others, [&](const auto* card) { return find(card->Id) != bag.Reward.Items.end(); });
    if (others.empty()) throw Refusal(TarrowCodes::Forbidden, "there is no other card");
    json::Value swapped = (*opening)["swapped"];  // what the player has swapped away in this bag
    if (!swapped.IsArray()) swapped = json::Array();
    RemoveUnlessAll(others, [&](const auto* card) {
      return std::ranges::count(swapped.Items(), json::Value(card->Id)) > 0;
    });
    swapped.Add(id);
    const std::string& drawn = others[services.random.Next() % others.size()]->Id;
    json::Value reward = (*opening)["reward"];
    Exchange(reward, "items", "itemID", id, drawn);
    opening->Set("reward", std::move(reward));
    Exchange(*opening, "rewardContent", "id", id, drawn);
    opening->Set("rerollsLeft", bag.RerollsLeft - 1);
    opening->Set("swapped", std::move(swapped));
    openings.Save();
    return json::Object({{"itemID", drawn}, {"quantity", prize->Quantity}});
  });
}

}  // namespace

void AddBagHandler(Routes& routes, Services& services) {
  AddMatchBags(routes, services);
  AddRecurringBags(routes, services);
  AddOpenBags(routes, services);
}

}  // namespace backend
