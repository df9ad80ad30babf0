/*
 * Keeps the player's bags as JSON lists inside the player's document, from the win of a bag to the
 * drawing of its contents. Each operation copies a list out, edits the copy and writes it back
 * with Save; an edit without Save is lost. A match win picks a bag type and fills a free place.
 * Opening takes the bag out of its place, draws its reward and appends the result to
 * "openingChestQueue", while the player's wallet stays as it is. Times and bag states are judged
 * by the clock of the services.
 */
#include "backend/bags.h"

#include "backend/draw.h"
#include "backend/events/player_league.h"
#include "backend/refusal.h"
#include "backend/wallet.h"
#include "engine/core/fields.h"
#include "engine/core/numbers.h"
#include "foundation/time/date_extensions.h"
#include "foundation/values/generators.h"
#include "metagame/model/leagues/league_info.h"

namespace backend {

using foundation::TarrowCodes;
using metagame::MetagameBagState;
using metagame::MetagameMatchBag;

// NextWonBag returns this type and PutWonBag compares with it, so both must use the same text.
static constexpr std::string_view kTutorialBag = "tutorial";

// Copies the list out of the document. Anything but an array, such as a missing list, gives an
// empty one.
BagList::BagList(Player& player, const char* name) : _player(player), _name(name) {
  const json::Value bags = player.data.At("chests")[name];
  if (bags.IsArray()) assign(bags.Items().begin(), bags.Items().end());
}

// Reads "chests" afresh and replaces only this list, so other lists saved since construction
// survive. Two BagList objects for the same name would overwrite each other: the last Save wins.
void BagList::Save() {
  json::Value chests = _player.data.At("chests"), bags = json::Array();
  for (const json::Value& bag : *this) bags.Add(bag);
  chests.Set(_name, std::move(bags));
  _player.data.Set("chests", std::move(chests));
}

void ExchangeUnknownBags(Player& player, const Services& services) {
  const metagame::MetagameBagsConfig& known = *services.documents.Configs().BagsConfig;
  const std::string& tour = Wallet(player).HighestTour(services).TourId;
  // Compares the list with its state before the change, so that an untouched list isn't written.
  const auto edit = [&](const char* name, const auto& change) {
    BagList bags(player, name);
    const std::vector<json::Value> before = bags;
    std::ranges::for_each(bags, change);
    if (bags != before) bags.Save();
  };

  const auto kindOf = [&](const json::Value& bag) {
    return known.GetMatchBagConfigWithType(bag["subType"].Text());
  };
  // A bag can open only if its kind is known and has prizes under the key that PrizeKeyOf gives,
  // the same key that OpenBag later draws with.
  const auto canOpen = [&](const json::Value& bag) {
    const metagame::MatchBagConfig* const kind = kindOf(bag);
    return kind && kind->PrizePerTour.contains(kind->PrizeKeyOf(MetagameMatchBag::Read(0, bag)));
  };
  for (const char* name : {"matchChests", "pendingChests"})
    edit(name, [&](json::Value& bag) {
      if (!bag["subType"].IsText()) return;  // a free place
      // The order keeps as much of the bag as possible: an unknown kind becomes silver, then a bag
      // without prizes for its tour moves to the highest tour, and only if its kind has none there
      // either does it become silver too.
      if (!kindOf(bag)) bag.Set("subType", metagame::MetagameBagType::Silver);
      if (!canOpen(bag)) bag.Set("tour", tour);
      if (!canOpen(bag)) bag.Set("subType", metagame::MetagameBagType::Silver);
    });

  // These bags have no subtype to exchange, so only the tour is checked against the prizes.
  const auto moveUnknown = [&](const metagame::BagConfig& kind) {
    return [&](json::Value& bag) {
      if (!kind.PrizePerTour.contains(json::ToText(bag["tour"]))) bag.Set("tour", tour);
    };
  };
  edit("freeChests", moveUnknown(known.GetFreeBagConfig()));
  edit("victoryChests", moveUnknown(known.GetVictoryBagConfig()));
}

// The result is a separate record: changing it doesn't change the place until SetTimes stores its
// times.
MetagameMatchBag BagPlaces::At(int32_t index) const {
  if (index < 0 || index >= std::ssize(*this))
    throw core::OutOfRange("there is no place " + std::to_string(index) + " for won bags");
  return MetagameMatchBag::Read(index, (*this)[index]);
}

std::optional<MetagameMatchBag> BagPlaces::Find(MetagameBagState state) const {
  for (int32_t i = 0; i < std::ssize(*this); ++i)
    if (MetagameMatchBag bag = At(i); bag.GetBagState(_clock) == state) return bag;
  return {};
}

// Changes the list in memory only; the caller must call Save. "queue" is removed first, so a bag
// that has left the queue keeps no trace of it.
void BagPlaces::SetTimes(const MetagameMatchBag& bag) {
  json::Value& place = (*this)[bag.BagIndex];
  place.Set("lockedUntil", Clock::ToText(bag.UnlockAt));
  place.Remove("queue");
  if (bag.Queue.AddedToQueue)
    place.Set("queue", json::Object({{"addedToQueue", true},
                                     {"startUnlockingAt", Clock::ToText(bag.Queue.StartUnlockingAt)}}));
}

int64_t BagPlaces::Hasten(int32_t index, int64_t seconds) {
  MetagameMatchBag bag = At(index);
  // Saves no more than the time left, and nothing if that has run out. With 300 seconds left, a
  // request for 1800 returns 300 and the bag opens now. `seconds` must not be negative, as clamp
  // needs ordered bounds.
  const int64_t sooner = std::clamp<int64_t>(bag.UnlockAt - _clock.Now(), 0, seconds);
  bag.UnlockAt -= sooner;
  // The waiting bag can start only when this one is done, so its times are worked out again from
  // the new end.
  if (auto waiting = Find(MetagameBagState::BAG_QUEUED)) {
    waiting->UpdateUnlockingTimeForQueuedBag(bag.UnlockAt);
    SetTimes(*waiting);
  }
  SetTimes(bag);
  return sooner;
}

void BagPlaces::RenewSpeedUps() {
  for (json::Value& place : *this) {
    const json::Value refresh = place["speedUpRefreshTime"];
    // Each place has its own period, which ends 86400 seconds after its last renewal and not at
    // midnight. A place without a refresh time is renewed at once.
    if (refresh.IsText() && foundation::SecondsSinceStringDate(refresh.Text()) > _clock.Now()) continue;
    place.Set("todaySpeedUpCount", 0);
    place.Set("speedUpRefreshTime", _clock.TimestampIn(86400));
  }
}

// Renews first, so that counts from a finished period don't add to the sum. The renewal too needs
// a Save to last.
int32_t BagPlaces::CountSpeedUpsToday() {
  RenewSpeedUps();
  int32_t count = 0;
  for (int32_t i = 0; i < static_cast<int32_t>(size()); ++i) count += At(i).TodaySpeedUpCount;
  return count;
}

void BagPlaces::PutWonBag(int32_t index, const std::string& type, std::string_view tour) {
  Put(index, json::Object({{"occupied", true},
                           {"tour", tour},
                           {"tutorialId", type == kTutorialBag ? "v2_gameplay_match_tutorial" : ""},
                           {"subType", type},
                           {"isNew", true},
                           {"lockedUntil", Clock::ToText(MetagameMatchBag::kLocked)},
                           {"speedUpCount", 0}}));
}

// The daily speed-up count and its refresh time belong to the place, not to the bag. They are
// carried over, so emptying or refilling a place doesn't restart the daily count.
void BagPlaces::Put(int32_t index, json::Value bag) {
  json::Value& place = (*this)[index];
  if (bag.IsNull()) bag = json::Object({{"occupied", false}});
  for (const char* ofThePlace : {"todaySpeedUpCount", "speedUpRefreshTime"})
    bag.Set(ofThePlace, place[ofThePlace]);
  place = std::move(bag);
}

// Clients expect another name for the id in each kind of prize, hence `idKey`: two of item "a"
// become {"itemID": "a", "quantity": 2}.
static json::Value PrizesOf(const metagame::PackReward::Amounts& amounts, const char* idKey) {
  json::Value prizes = json::Array();
  for (const auto& [id, quantity] : amounts) prizes.Add(json::Object({{idKey, id}, {"quantity", quantity}}));
  return prizes;
}

json::Value OpenBag(Player& player, Services& services, const metagame::BagConfig& bag,
                    std::string_view contentType, std::string_view tour, int32_t rerolls,
                    std::string_view tutorial) {
  // `tutorial` replaces the tour only as the key of the draw; the stored opening still names the
  // tour.
  metagame::PackReward reward = Draw(services, bag, tutorial.empty() ? tour : tutorial);
  // The league multiplies soft currency alone. This must come before the opening is built, so that
  // the amount shown and the amount granted to the trial copy agree.
  reward.SoftCurrency =
      core::RoundToInt32(reward.SoftCurrency * PlayerLeague(player, services).Info().RewardMultiplier);
  Player trial = player;  // a copy: granting to it tells what wildcards above their cap become
  const json::Value opening =
      json::Object({{"openingChestId", foundation::GuidGenerator().GenerateId()},
                    {"tour", tour},
                    {"contentType", contentType},
                    {"rerollsLeft", rerolls},
                    {"reward", json::Object({{"softCurrency", reward.SoftCurrency},
                                             {"hardCurrency", reward.HardCurrency},
                                             {"items", PrizesOf(reward.Items, "itemID")},
                                             {"boosters", PrizesOf(reward.Boosters, "boosterID")},
                                             {"tickets", PrizesOf(reward.Tickets, "ticketID")}})},
                    {"rewardContent", Wallet(trial).Grant(services, reward)}});
  BagList openings(player, "openingChestQueue");
  openings.push_back(opening);
  openings.Save();
  return opening;
}

json::Value OpenBag(Player& player, Services& services, const MetagameMatchBag& bag) {
  const metagame::MetagameBagsConfig& bags = *services.documents.Configs().BagsConfig;
  const metagame::MatchBagConfig* const config = bags.GetMatchBagConfigWithType(bag.Type);
  if (!config) throw Refusal(TarrowCodes::NotFound, "there are no bags " + bag.Type + " any more");
  // The prize key goes in as `tutorial`, so it decides the contents if it isn't empty.
  return OpenBag(player, services, *config, bag.Type, bag.TourId,
                 bags.GetChestsRerolls(bag.TourId, bag.Rerolls), config->PrizeKeyOf(bag));
}

json::Value OpenMatchBag(Player& player, Services& services, int32_t index, bool isForced) {
  const metagame::MetagameBagsConfig& bags = *services.documents.Configs().BagsConfig;
  BagPlaces places(player, services.clock);
  const MetagameMatchBag bag = places.At(index);
  // The state is taken before anything changes: the price and the queue below depend on it, and
  // the place is emptied later.
  const MetagameBagState state = bag.GetBagState(services.clock);
  if (state == MetagameBagState::BAG_EMPTY) throw Refusal(TarrowCodes::NotFound, "there is no bag");
  if (state != MetagameBagState::BAG_COLLECT) {
    if (!isForced) throw Refusal(TarrowCodes::Forbidden, "the bag is locked");
    Wallet(player).Pay("hardCurrency", metagame::GetHardCurrencyAmountToForceOpen(
                                           bags.GetMatchChestAccelerationCosts(), state, bag.UnlockAt,
                                           bags.GetTotalSecondsToOpen(bag.Type), services.clock));
  }
  // A bag that was still opening frees its turn early, so the queued one starts now. In other
  // states the queue keeps its times.
  if (auto waiting = places.Find(MetagameBagState::BAG_QUEUED);
      waiting && state == MetagameBagState::BAG_OPENING) {
    waiting->UpdateUnlockingTimeForQueuedBag(services.clock.Now());
    places.SetTimes(*waiting);
  }
  places.Put(index, nullptr);
  places.Save();
  return OpenBag(player, services, bag);
}

// Returns the type of the bag that the player has won. Only the first win brings the tutorial's bag, whatever
// the player's game reports about the tutorial: this bag opens within seconds.
static std::string NextWonBag(const Player& player, const Services& services) {
  const json::Value step = player.data["tutorials"]["v2_metagame_upgrade_tutorial"]["step"];
  const int64_t wins = player.data.At("numberOfWins").Int();
  // The win must already be counted in "numberOfWins" here: the first one has the number 1.
  if (wins < 2 && (!step.IsNumber() || step.Int() < 1)) return std::string(kTutorialBag);
  const json::Value won = services.documents.Content("economy").At("wonBags");
  const int64_t every = won.At("special").At("every").Int();
  // The check for a positive `every` also prevents a division by zero; 0 turns special bags off.
  if (every > 0 && wins % every == 0) return won.At("special").At("type").Text();
  const std::span sequence = won.At("sequence").Items();
  if (sequence.empty()) throw core::OutOfRange("economy/wonBags/sequence has no bag");
  // A special win uses up its turn in the sequence. With `every` 5 and four entries, win 4 takes
  // index 3, win 5 is special and win 6 takes index 1, so index 0 is skipped.
  return sequence[(wins - 1) % sequence.size()].Text();
}

std::optional<MetagameMatchBag> AddWonBag(Player& player, Services& services, std::string_view tour) {
  BagPlaces places(player, services.clock);
  const auto free = places.Find(MetagameBagState::BAG_EMPTY);
  // With no free place the document stays unchanged and the win brings no bag.
  if (!free) return {};
  places.PutWonBag(free->BagIndex, NextWonBag(player, services), tour);
  places.Save();
  return places.At(free->BagIndex);
}

void AddVictoryPoints(Player& player, Services& services, std::string_view tour, int32_t points) {
  const int32_t full = services.documents.Configs().BagsConfig->GetVictoryBagConfig().PointsToUnlock;
  BagList bags(player, "victoryChests");
  std::vector<metagame::MetagameVictoryBag> states;
  for (const json::Value& bag : bags) states.push_back(metagame::MetagameVictoryBag::Read(full, bag));
  // `states` has the order of `bags`, so the index returned here fits both.
  for (const auto& [bag, amount] : metagame::DistributeVictoryPoints(states, points, services.clock)) {
    if (amount == 0) continue;
    json::Value tours = bags[bag].At("tours");
    const json::Value before = tours[tour];
    // Points add up per tour within a bag: 3 stored and 2 new ones make 5.
    tours.Set(tour, (before.IsNull() ? 0 : before.Int()) + amount);
    bags[bag].Set("tours", std::move(tours));
  }
  bags.Save();
}

}  // namespace backend
