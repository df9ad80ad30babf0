#include "backend/events/bullseye.h"

#include "backend/draw.h"
#include "backend/events/event_calendar.h"
#include "backend/refusal.h"
#include "backend/shop/offers.h"
#include "backend/wallet.h"
#include "engine/core/fields.h"
#include "foundation/network/tarrow_codes.h"
#include "foundation/values/generators.h"
#include "metagame/model/items/item_names.h"
#include "metagame/model/leagues/metagame_leagues_config.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {
namespace {

// The prize for reaching a score.
struct Prize {
  int32_t score = 0;
  std::string bagType;
  int32_t softCurrency = 0, hardCurrency = 0;
  metagame::PackReward::Amounts items, fixedItems;  // card counts by rarity; racket string counts by id
};

}  // namespace
}  // namespace backend

FIELDS(backend::Prize, {"score", &R::score}, {"bagType", &R::bagType},
       {"softCurrency", &R::softCurrency, json::Optional}, {"hardCurrency", &R::hardCurrency, json::Optional},
       {"items", &R::items}, {"fixedItems", &R::fixedItems, json::Optional})

namespace backend {

using foundation::TarrowCodes;

constexpr const char *kBullseye = "bullseye", *kTicket = "bullseyeTicket";
constexpr int32_t kBallsPerRound = 3;

static int32_t IntIn(const json::Value& object, std::string_view key, int32_t otherwise = 0) {
  const json::Value& value = object[key];
  return value.IsNull() ? otherwise : json::Read<int32_t>(value, json::Strict, key);
}

static std::vector<Prize> PrizesIn(const json::Value& rules) {
  return json::Read<std::vector<Prize>>(rules.At("rewards"), json::Complete, "bullseye/rewards");
}

Bullseye::Bullseye(Services& services, Player& player)
    : _services(services),
      _player(player),
      _rules(services.documents.Content(kBullseye)),
      _state(player.data[kBullseye]) {
  const std::string event = FindEvent(services, kBullseye).id;
  if (_state.IsObject() && _state["event"] == json::Value(event)) return;
  if (_state.IsObject() && !PlaysExtraRounds()) {
    EndRun();  // the run's prize can still be claimed
    _state.Remove("latest");
  }
  json::Value next = json::Object({{"event", event}, {"freeTickets", _rules.At("freeTickets")}});
  for (const char* part : {"match", "run", "latest", "prizes"})
    if (!_state[part].IsNull()) next.Set(part, _state[part]);
  _state = std::move(next);
}

void Bullseye::Save() { _player.data.Set(kBullseye, _state); }

int64_t Bullseye::Tickets() const { return Wallet(_player).Balance(kTicket); }

void Bullseye::Check() const {
  PrizesIn(_rules);
  _rules.At("premiumMultiplier").Real();
  const json::Value& continues = _rules.At("continues");
  if (continues.Size() != 2 || continues[0].At("rounds").Size() != 1 || continues[1].At("rounds").Size() != 2)
    throw core::Format("bullseye/continues: games offer one more round, then two");
  for (const json::Value& choice : continues.Items())
    for (const json::Value& round : choice["rounds"].Items())
      if (round.Int() < 1 || round.Int() > _rules.At("rounds").Int())
        throw core::Format("bullseye/continues: there is no round " + json::ToText(round));
  for (const int32_t extraRounds : {1, 2})
    if (Cost(extraRounds) < 1) throw core::Format("bullseye/continues/gems: going on costs one gem or more");
  const json::Value sold = _services.documents.Content("store")["bullseyeTicketPacks"];
  for (const json::Value& pack : _rules.At("ticketPacks").Items())
    if (!FindPackEntry(sold, pack.Text()))
      throw core::Format("bullseye/ticketPacks: store/bullseyeTicketPacks has no pack " + pack.Text());
  Describe();
}

json::Value Bullseye::Describe() const {
  const CalendarEvent event = FindEvent(_services, kBullseye);
  json::Value rewards = json::Array();
  const int32_t best = IntIn(_state, "bestPrize", -1);
  for (int32_t index = 0; const json::Value& rule : _rules.At("rewards").Items()) {
    json::Value reward = rule;
    reward.Set("state", index++ <= best ? metagame::BullseyeRewards::StateClaim
                                        : metagame::BullseyeRewards::StateLocked);
    rewards.Add(std::move(reward));
  }
  json::Value bullseye = Update();
  bullseye.Set("ticketsFree", IntIn(_state, "freeTickets"));
  bullseye.Set("id", event.id);
  bullseye.Set("name", "Super Bullseye");
  bullseye.Set("hasPendingRewards", IntIn(_state["run"], "prize", -1) >= 0 || _state["prizes"].IsArray());
  for (const char* begin : {"startDate", "openDate"}) bullseye.Set(begin, Clock::ToText(event.start));
  bullseye.Set("closeDate", Clock::ToText(event.entryLimit));
  bullseye.Set("endDate", Clock::ToText(event.end));
  bullseye.Set("ticketPacks", _rules.At("ticketPacks"));
  bullseye.Set("rewards", std::move(rewards));
  json::Value answer = json::Object({{"bullseye", std::move(bullseye)}});
  if (!_state["latest"].IsNull()) answer.Set("latestMatchSummary", _state["latest"]);
  return answer;
}

json::Value Bullseye::Update() const {
  return json::Object({{"active", _state["active"] == json::Value(true)},
                       {"tickets", Tickets()},
                       {"matches", IntIn(_state["run"], "matches")},
                       {"highscore", IntIn(_state, "highscore")}});
}

// Matches

std::string Bullseye::OpenMatchId() const {
  const json::Value& match = _state["match"];
  return match.IsNull() ? "" : match["id"].Text();
}

bool Bullseye::PlaysExtraRounds() const { return IntIn(_state["match"], "extraRounds") > 0; }

// Whoever has tickets left can use them until the event ends, even after the entry limit.
void Bullseye::CheckMayPlay() const {
  if (!IsEventOn(_services, kBullseye)) throw Refusal(TarrowCodes::Forbidden, "the event is switched off");
  const metagame::MetagameConfigCollection& configs = _services.documents.Configs();
  const metagame::TourConfig& first =
      configs.TourConfig->GetTourById(configs.EventsConfig->MinBullseyeTourId);
  if (Wallet(_player).Balance("maxTrophies") < first.MinTrophies)
    throw Refusal(TarrowCodes::Forbidden, "you haven't reached this event");
  const CalendarEvent event = FindEvent(_services, kBullseye);
  if (_services.clock.Now() >= event.entryLimit && Tickets() < 1)
    throw Refusal(TarrowCodes::Forbidden, "the event is over");
}

Bullseye::Match Bullseye::Start() {
  CheckMayPlay();
  if (IntIn(_state, "freeTickets") < 1 && Tickets() < 1)
    throw Refusal(TarrowCodes::UnprocessableEntity, "there is no ticket");
  EndRun();
  _state.Set("active", true);
  return Open({});
}

Bullseye::Match Bullseye::Continue(int32_t extraRounds) {
  const json::Value run = _state["run"];
  // Players return to a match that still runs. So if the open match continues the run, it never began or its
  // server died, and the player may try again.
  if (run.IsNull() || (!OpenMatchId().empty() && !PlaysExtraRounds()))
    throw Refusal(TarrowCodes::Forbidden, "there is no run to go on with");
  if (IntIn(run, "prize", -1) + 1 >= std::ssize(_rules.At("rewards").Items()))
    throw Refusal(TarrowCodes::Forbidden, "the highest prize is won");
  const json::Value continues = Continues();
  const std::span<const json::Value> choices = continues.Items();
  if (extraRounds < 1 || extraRounds > std::ssize(choices))
    throw Refusal(TarrowCodes::BadRequest, "there is no such choice");
  if (Wallet(_player).Balance("hardCurrency") < Cost(extraRounds))
    throw Refusal(TarrowCodes::UnprocessableEntity, "there aren't enough gems");
  return Open({.extraRounds = json::Read<std::vector<int32_t>>(choices[size_t(extraRounds) - 1].At("rounds")),
               .score = IntIn(run, "score"),
               .roundStart = IntIn(run, "rounds"),
               .premiumMultiplier = _rules.At("premiumMultiplier").Real()});
}

// Returns the prices that players were shown when the run began, or else the current ones.
json::Value Bullseye::Continues() const {
  const json::Value& shown = _state["run"]["continues"];
  return shown.IsNull() ? _rules.At("continues") : shown;
}

// The price doubles each time that the run goes on.
int32_t Bullseye::Cost(int32_t extraRounds) const {
  const int32_t continued = std::clamp(IntIn(_state["run"], "matches") - 1, 0, 16);
  return static_cast<int32_t>(Continues()[size_t(extraRounds) - 1].At("gems").Int()) << continued;
}

Bullseye::Match Bullseye::Open(Match match) {
  match.id = foundation::GuidGenerator().GenerateId();
  const auto rounds = static_cast<int32_t>(match.extraRounds.size());
  _state.Set("match", json::Object({{"id", match.id},
                                    {"extraRounds", rounds},
                                    {"price", match.IsContinue() ? Cost(rounds) : 0}}));
  Save();
  return match;
}

int32_t Bullseye::RewardIndex(int32_t score) const {
  int32_t index = -1;
  for (const Prize& prize : PrizesIn(_rules))
    if (score >= prize.score) ++index;
  return index;
}

Bullseye::End Bullseye::EndMatch(const std::string& matchId, int32_t score) {
  const json::Value match = _state["match"];
  const bool isOpen = match["id"] == json::Value(matchId);
  // The player gave this match up, so it wins nothing.
  if (!isOpen && _state["run"]["last"] != json::Value(matchId)) return {.score = score};
  if (isOpen) {
    const int32_t extraRounds = IntIn(match, "extraRounds"), price = IntIn(match, "price");
    json::Value run = _state["run"], latest = _state["latest"];
    json::Value progress = json::Object({{"Score", score}, {"HardCurrencyCost", price}});
    if (extraRounds > 0) {
      Wallet(_player).Charge("hardCurrency", price);
      progress.Set("BallsUsed", extraRounds * kBallsPerRound);
      json::Value metadata = latest["MatchMetadata"], continues = metadata["ContinueProgress"];
      continues.Add(std::move(progress));
      metadata.Set("ContinueProgress", std::move(continues));
      latest.Set("MatchMetadata", std::move(metadata));
      latest.Set("ContinueCount", IntIn(latest, "ContinueCount") + 1);
      latest.Set("PremiumRoundsCount", IntIn(latest, "PremiumRoundsCount") + extraRounds);
    } else {
      const int32_t free = IntIn(_state, "freeTickets"), runs = IntIn(_state, "runs") + 1;
      free > 0 ? _state.Set("freeTickets", free - 1) : void(Wallet(_player).Add(kTicket, -1));
      _state.Set("runs", runs);
      run = json::Object({{"rounds", _rules.At("rounds")}, {"continues", _rules.At("continues")}});
      progress.Set("BallsUsed", _rules.At("rounds").Int() * kBallsPerRound);
      latest = json::Object({{"ContinueCount", 0},
                             {"PremiumRoundsCount", 0},
                             {"MatchMetadata", json::Object({{"MatchCount", runs},
                                                             {"EntryType", free > 0 ? "Free" : "PaidTicket"},
                                                             {"RegularProgress", std::move(progress)},
                                                             {"ContinueProgress", json::Array()}})}});
    }
    run.Set("last", matchId);
    run.Set("score", score);
    run.Set("matches", IntIn(run, "matches") + 1);
    run.Set("rounds", IntIn(run, "rounds") + extraRounds);
    run.Set("prize", RewardIndex(score));
    _state.Set("run", std::move(run));
    _state.Set("latest", std::move(latest));
    _state.Set("highscore", std::max(IntIn(_state, "highscore"), score));
    _state.Remove("match");
    Save();
  }
  return {.score = IntIn(_state["run"], "score"),
          .rewardIndex = IntIn(_state["run"], "prize"),
          .costs = {Cost(1), Cost(2)}};
}

// Prizes

// Ends the run and keeps its prize to be claimed. An open match that continues the run counts as given up.
void Bullseye::EndRun() {
  if (const int32_t prize = IntIn(_state["run"], "prize", -1); prize >= 0) {
    json::Value prizes = _state["prizes"].IsArray() ? _state["prizes"] : json::Array();
    prizes.Add(prize);
    _state.Set("prizes", std::move(prizes));
  }
  _state.Remove("run");
  if (PlaysExtraRounds()) _state.Remove("match");
}

json::Value Bullseye::Claim() {
  EndRun();
  const json::Value prizes = _state["prizes"];
  if (!prizes.IsArray()) throw Refusal(TarrowCodes::AlreadyClaimed, "there is nothing to claim");
  const std::span<const json::Value> waiting = prizes.Items();
  json::Value others = json::Array();
  for (const json::Value& prize : waiting.first(waiting.size() - 1)) others.Add(prize);
  others.Size() > 0 ? _state.Set("prizes", std::move(others)) : void(_state.Remove("prizes"));
  const std::vector<Prize> all = PrizesIn(_rules);
  const auto index = std::min<int64_t>(waiting.back().Int(), std::ssize(all) - 1);
  // The prize may be from an earlier week. For this week's best, only this week's high score counts.
  const int64_t ofThisWeek = std::min<int64_t>(index, RewardIndex(IntIn(_state, "highscore")));
  _state.Set("bestPrize", std::max<int64_t>(IntIn(_state, "bestPrize", -1), ofThisWeek));
  Save();

  const Prize& prize = all.at(size_t(index));
  Wallet wallet(_player);
  metagame::PackReward reward{.HardCurrency = prize.hardCurrency, .SoftCurrency = prize.softCurrency};
  std::map<metagame::ItemRarity, int32_t> rarities;
  for (const auto& [rarity, count] : prize.items)
    rarities[metagame::MetagameItemRarityExtensions::GetRarity(rarity)] = count;
  reward.Items = DrawCards(_services, std::move(rarities), wallet.HighestTour(_services).TourId);
  for (const auto& [id, quantity] : prize.fixedItems) reward.Items[id] += quantity;
  json::Value items = json::Array();
  for (const auto& [id, quantity] : reward.Items)
    items.Add(json::Object({{"itemID", id}, {"quantity", quantity}}));
  const json::Value content = wallet.Grant(_services, reward, kBullseye);
  return json::Object({{"rewardBagType", prize.bagType},
                       {"hasPendingRewards", _state["prizes"].IsArray()},
                       {"rewardContent", content},
                       {"reward", json::Object({{"softCurrency", reward.SoftCurrency},
                                                {"hardCurrency", reward.HardCurrency},
                                                {"items", std::move(items)}})}});
}

}  // namespace backend
