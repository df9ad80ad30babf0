#include "backend/events/minigames.h"

#include "backend/events/daily_quests.h"
#include "backend/events/event_calendar.h"
#include "backend/events/free_kick.h"
#include "backend/events/pop_a_barrel.h"
#include "backend/inventory.h"
#include "backend/refusal.h"
#include "backend/routes.h"
#include "backend/wallet.h"
#include "configuration/remote_configuration.h"
#include "engine/core/fields.h"
#include "foundation/values/generators.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/reward_config.h"

namespace backend {

using foundation::TarrowCodes;
using Amounts = core::OrderedMap<std::string, int32_t>;

constexpr const char *kPopABarrel = "pop_a_barrel", *kPassOrigin = "free_kick_pass";  // origin of pass bags
constexpr struct {
  std::string_view type, quest;  // `quest` counts matches of this type
} kMinigames[] = {{kPopABarrel, "PlayPopABarrelMatches"}, {"free_kick", "PlayFreeKickMatches"}};

// Returns the wallet's id for a prize that clients only know by its kind.
static std::string IdOf(const metagame::MilestoneReward& reward, std::string_view tour) {
  using enum metagame::RewardKind;
  if (!reward.FixedRewardID.empty()) return reward.FixedRewardID;
  if (const auto id = metagame::MetagameBoostersConfig::WildcardNamed(reward.RewardGroup); !id.empty())
    return std::string(id);
  switch (reward.RewardKind) {
    case Coins: return "softCurrency";
    case Gems: return "hardCurrency";
    case Chest:
      return metagame::BagRewardConfig::CreateBagRewardId(metagame::BagConfigType::MatchBag, tour,
                                                          reward.RewardGroup);
    case ItemCommon:
    case ItemRare:
    case ItemEpic: return std::string(metagame::RewardKindToType(reward.RewardKind));
    case EnergyDrinks: return std::string(metagame::MetagameBoostersConfig::kEnergyDrinkBoosterId);
    case DoubleSPs: return std::string(metagame::MetagameBoostersConfig::kDoubleSPBoosterId);
    default: return reward.RewardGroup;  // a racket string, champion or outfit
  }
}

static json::Value EntriesOf(const std::vector<metagame::MilestoneReward>& rewards, std::string_view tour) {
  json::Value entries = json::Array();
  for (const metagame::MilestoneReward& reward : rewards)
    entries.Add(json::Object({{"id", IdOf(reward, tour)}, {"quantity", reward.Amount}}));
  return entries;
}

Minigame::Minigame(Services& services, Player& player, const std::string& type, bool isLoading)
    : _services(services), _player(player), _type(type), _rules(services.documents.Content("minigames")) {
  if (std::ranges::none_of(kMinigames, [&](const auto& one) { return one.type == type; }))
    throw Refusal(TarrowCodes::NotFound, "there is no minigame " + type);
  _state = player.data["minigames"][type];
  if (!_state.IsObject()) _state = json::Object();
  if (const int64_t today = services.clock.Now() / 86400; _state["day"] != json::Value(today)) {
    _state.Set("day", today);
    Wallet wallet(player);
    wallet.Add(type, std::max<int64_t>(_rules.At("dailyTickets").Int() - wallet.Balance(type), 0));
    Save();
  }
  if (const std::string event = FindEvent(services, type).id; _state["event"] != json::Value(event)) {
    if (!_state["event"].IsNull() && GiveUnclaimed() && !isLoading) TellToLoad();
    KeepUnpaidPass();
    _state.Set("event", event);
    _state.Set("points", 0);
    _state.Set("claimed", 0);
    _state.Remove("pass");  // "match" stays: an open match goes on
    Save();
  }
  ReadProgression();
}

void Minigame::ReadProgression() {
  _progression.CurrentXP = static_cast<int32_t>(_state.At("points").Int());
  _progression.Milestones = json::Read<std::vector<metagame::MinigameMilestone>>(
      Rule("milestones"), json::Lenient, "minigames/" + _type);
  for (metagame::MinigameMilestone& milestone : _progression.Milestones)
    milestone.Claimed = milestone.RequiredXP <= _state.At("claimed").Int();
}

void Minigame::Check() {
  for (int32_t level = 0; level <= _progression.GetLevelCount(); ++level)
    if (const json::Value& price = _rules.At("entryTokensPerLevel")[std::to_string(level)];
        !price.IsNumber() || price.Int() < 1)
      throw core::Format("minigames/entryTokensPerLevel: there is no price for level " +
                         std::to_string(level) + " of " + _type + ". A match costs one ticket or more");
  Wallet(_player).Add(_type, EntryTickets());  // the daily ones may not suffice: other documents give more
  Begin();
  _type == kPopABarrel ? CheckBarrels() : CheckFreeKick();
  _state.Set("points", std::numeric_limits<int32_t>::max());
  _state.Set("claimed", -1);
  _state.Set("pass", json::Parse(R"({"score": 2147483647, "paidUnlocked": true})"));
  GiveUnclaimed();
}

// Throws if a barrel holds a prize that doesn't exist, or if a golden clock is over at once.
void Minigame::CheckBarrels() {
  for (const int32_t rounds : {1, 2})
    if (GoldenClockOf(Rule("match").At("goldenClockOptions"), rounds).MatchTimeSeconds <= 0)
      throw core::Format("minigames/pop_a_barrel/match/goldenClockOptions: a clock needs matchTimeSeconds");
  Wallet wallet(_player);
  // Strings are copies of the one that the player has equipped, or wildcards, so they always exist.
  for (const metagame::MilestoneReward& prize : PrizesInBarrels(_rules.At(kPopABarrel)))
    if (prize.RewardKind != metagame::RewardKind::Strings)
      wallet.Grant(_services, EntriesOf({prize}, wallet.HighestTour(_services).TourId), "minigame");
}

void Minigame::CheckFreeKick() const {
  DescribePass();
  Rule("points").At("goals").Int();
  const json::Value match = Rule("match");
  if (match.At("totalBalls") != json::Value(match.At("stages").Size()))
    throw core::Format("minigames/free_kick/match/totalBalls: each ball has one of the stages");
}

void Minigame::Join(Services& services, Player& player, bool isLoading) {
  for (const auto& [type, quest] : kMinigames) Minigame(services, player, std::string(type), isLoading);
}

bool Minigame::HasDailyTickets(const Services& services, const Player& player, const std::string& type) {
  return player.data["minigames"][type]["day"] != json::Value(services.clock.Now() / 86400) ||
         Wallet::BalanceOf(player, type) >= services.documents.Content("minigames").At("dailyTickets").Int();
}

void Minigame::Save() {
  json::Value all = _player.data["minigames"];
  if (!all.IsObject()) all = json::Object();
  all.Set(_type, _state);
  _player.data.Set("minigames", all);
}

json::Value Minigame::Template() const {
  metagame::MinigameProgression progression = _progression;  // a copy, to fill in the rewards' ids
  const std::string& tour = Wallet(_player).HighestTour(_services).TourId;
  for (metagame::MinigameMilestone& milestone : progression.Milestones)
    for (metagame::MilestoneReward& reward : milestone.Rewards) reward.FixedRewardID = IdOf(reward, tour);
  json::Value answer = json::Object({{"playerProgression", json::From(progression)},
                                     {"entryTokensPerLevel", _rules.At("entryTokensPerLevel")}});
  const json::Value events = VisibleEvents(_services).At("OngoingEvents");
  for (const json::Value& event : events.Items())
    if (event.At("Type").Text() == _type) answer.Set("eventItem", event);
  if (_type == kPopABarrel) return answer;
  answer.Set("characterID", Character());
  answer.Set("pass", DescribePass());
  return answer;
}

// The character that everybody plays in this event.
std::string Minigame::Character() const {
  return FindEvent(_services, _type).PickByTurn(Rule("champions")).Text();
}

json::Value Minigame::Start() {
  constexpr int64_t hour = 3600;  // a match that can't be played doesn't block the event for longer
  if (!_state["match"].IsNull() && SecondsSinceStart(_state["match"]) < hour) {
    json::Value answer = Rejoin(), match = answer["matchData"], metadata = match["metadata"];
    metadata.Remove("consumedBoosters");  // a client that starts a match would report them again
    match.Set("metadata", std::move(metadata));
    answer.Set("matchData", std::move(match));
    return answer;
  }
  if (!IsEventOpen(_services, _player, _type))
    throw Refusal(TarrowCodes::Forbidden, "this event isn't open to you");
  return Begin();
}

int64_t Minigame::EntryTickets() const {
  return _rules.At("entryTokensPerLevel").At(std::to_string(_progression.GetPlayerLevel())).Int();
}

json::Value Minigame::Begin() {
  Wallet(_player).Pay(_type, EntryTickets());
  return Open(_type == kPopABarrel ? PopABarrelMatch(_rules.At(_type))
                                   : FreeKickMatch(_rules.At(_type), Character()));
}

json::Value Minigame::Continue(int32_t extraRounds) {
  if (_state["finished"]["mayContinue"] != json::Value(true))
    throw Refusal(TarrowCodes::Forbidden, "there is no match to prolong");
  const json::Value shown = _state["finished"]["goldenClockOptions"];
  const match::GoldenClockLevelAdjustments clock =
      GoldenClockOf(shown.IsNull() ? Rule("match").At("goldenClockOptions") : shown, extraRounds);
  Wallet(_player).Pay("hardCurrency", clock.EntryCostHardCurrency);
  json::Value match = GoldenClockMatch(_rules.At(_type), clock);
  match.Set("price", clock.EntryCostHardCurrency);
  return Open(std::move(match));
}

json::Value Minigame::Open(json::Value match) {
  match.Set("matchId", foundation::GuidGenerator().GenerateId());
  match.Set("startedAt", _services.clock.Now());
  if (_type == kPopABarrel) {
    const std::vector<match::PlayerItem> cards = Inventory(_player, _services).Lineup(0);
    const auto string = std::ranges::find(cards, match::ItemType::STRING, &match::PlayerItem::Type);
    match.Set("metadata", json::Object({{"equippedString", string == cards.end() ? "" : string->Id},
                                        {"currentStamina", -1}}));  // -1: the character's own stamina
    // Throws if operators made a mistake, so that it costs the player no ticket.
    match::PopABarrelMatchData::Read(match);
  }
  _state.Set("match", std::move(match));
  _state.Remove("finished");
  Save();
  return json::Object({{"matchData", _state["match"]}});
}

// Returns the open match, or the result of the last one: a returning player may not have heard it.
json::Value Minigame::Rejoin() {
  const json::Value finished = _state["finished"];
  if (finished.IsObject())
    return json::Object({{"matchData", finished["match"]}, {"finishedMatch", finished["answer"]}});
  json::Value match = _state["match"];
  if (match.IsNull()) return json::Object();
  // From now on the client counts used boosters from zero.
  match.Set("usedBefore", match["metadata"]["consumedBoosters"]);
  _state.Set("match", match);
  Save();
  return json::Object({{"matchData", std::move(match)}});
}

int64_t Minigame::SecondsSinceStart(const json::Value& match) const {
  return _services.clock.Now() - match["startedAt"].Int();
}

// Returns the open match, updated with a client's report.
json::Value Minigame::Reported(const json::Value& report) const {
  json::Value match = _state["match"];
  for (const char* part : {"result", "validation", "metadata", "gameTicks"})
    if (report.Contains(part)) match.Set(part, report[part]);
  if (_type != kPopABarrel) {
    CountGoals(match, SecondsSinceStart(match));  // throws for reports that a returning client couldn't read
    return match;
  }
  try {
    json::Value metadata = match["metadata"];
    auto used = json::Read<Amounts>(match["usedBefore"], json::Lenient, "usedBefore");
    const auto reported =
        json::Read<Amounts>(metadata["consumedBoosters"], json::Lenient, "consumedBoosters");
    for (const auto& [id, count] : reported) used[id] += std::max(count, 0);
    metadata.Set("consumedBoosters", json::From(used));
    metadata.Set("equippedString", _state["match"]["metadata"]["equippedString"]);
    match.Set("metadata", std::move(metadata));
    match::PopABarrelMatchData::Read(match);  // throws for reports that a returning client couldn't read
    return match;
  } catch (const core::Error& error) {
    throw Refusal(TarrowCodes::BadRequest, error.what());
  }
}

void Minigame::Track(const json::Value& report) {
  CheckKeepable(report);
  if (_state["match"].IsNull()) throw Refusal(TarrowCodes::NotFound, "no match is open");
  _state.Set("match", Reported(report));
  Save();
}

json::Value Minigame::Finish(const json::Value& report) {
  CheckKeepable(report);
  const json::Value id = report["matchId"];
  // A client that hasn't heard the answer asks again.
  if (!id.IsNull() && _state["finished"]["match"]["matchId"] == id) return Finished();
  if (_state["match"].IsNull() || _state["match"]["matchId"] != id)
    throw Refusal(TarrowCodes::NotFound, "this match isn't open");

  const json::Value match = Reported(report);
  const bool isPopABarrel = _type == kPopABarrel,
             isProlonged = match["goldenClockMatch"] == json::Value(true);
  json::Value answer = isPopABarrel ? FinishPopABarrel(match) : FinishFreeKick(match);
  _state.Set("points", _progression.CurrentXP + answer["matchXP"].Int());
  json::Value left = json::Object({{"goldenClockMatch", isProlonged}});
  for (const char* part : {"matchId", "metadata"}) left.Set(part, match[part]);
  json::Value finished = json::Object({{"match", std::move(left)},
                                       {"answer", std::move(answer)},
                                       {"mayContinue", isPopABarrel && !isProlonged}});
  if (match.Contains("goldenClockOptions")) finished.Set("goldenClockOptions", match["goldenClockOptions"]);
  _state.Set("finished", std::move(finished));
  _state.Remove("match");
  Save();
  for (const auto& [type, quest] : kMinigames)
    if (type == _type && !isProlonged) DailyQuests(_player, _services).Count({{quest}});
  return Finished();
}

json::Value Minigame::Finished() const {
  const json::Value answer = _state["finished"]["answer"];
  return json::Object(
      {{"finishedMatch", answer}, {"boostersReward", BoostersReward(_services, answer["matchRewards"])}});
}

json::Value Minigame::FinishFreeKick(const json::Value& match) {
  const int32_t goals = CountGoals(match, SecondsSinceStart(match));
  FreeKickPass pass = Pass();
  pass.Earn(goals);
  _state.Set("pass", pass.State());
  return json::Object({{"matchXP", goals * Rule("points").At("goals").Int()},
                       {"matchRewards", json::Array()},
                       {"freeKickData", json::Object({{"goals", goals}})}});
}

FreeKickPass Minigame::Pass() const {
  return FreeKickPass(Rule("pass"), _state["event"].Text(), _state["pass"]);
}

json::Value Minigame::DescribePass() const {
  const std::string& tour = Wallet(_player).HighestTour(_services).TourId;
  return Pass().Describe([&](const metagame::MilestoneReward& reward) { return IdOf(reward, tour); });
}

json::Value Minigame::ClaimPass(std::string_view instanceId, bool isPaid) {
  FreeKickPass pass = Pass();
  const std::vector<metagame::MilestoneReward> rewards = pass.Claim(instanceId, isPaid);
  _state.Set("pass", pass.State());
  Save();
  Wallet wallet(_player);
  return wallet.Grant(_services, EntriesOf(rewards, wallet.HighestTour(_services).TourId), kPassOrigin);
}

// Keeps the pass of the event that has ended, as a payment for it may still be confirmed.
void Minigame::KeepUnpaidPass() {
  json::Value pass = _state["pass"];
  _state.Remove("formerPass");
  if (pass.IsNull() || pass["paidUnlocked"] == json::Value(true)) return;
  pass.Set("lastClaimedFreeScore", pass["score"]);  // these prizes were given at the event's end
  _state.Set("formerPass", json::Object({{"event", _state["event"]}, {"pass", std::move(pass)}}));
}

void Minigame::UnlockPass(std::string_view sku, std::string_view event) {
  if (const json::Value former = _state["formerPass"]; former["event"] == json::Value(event)) {
    FreeKickPass pass(Rule("pass"), std::string(event), former["pass"]);
    pass.Unlock(sku);
    if (GivePrizesOf(pass)) {
      _state.Remove("formerPass");
      Save();
      return TellToLoad();
    }
  }
  FreeKickPass pass = Pass();
  pass.Unlock(sku);
  _state.Set("pass", pass.State());
  Save();
}

json::Value Minigame::FinishPopABarrel(const json::Value& match) {
  const std::string string = match["metadata"]["equippedString"].Text();
  Inventory inventory(_player, _services);
  PopABarrelOutcome outcome = PopABarrelOutcome::Of(match, match["result"], SecondsSinceStart(match));
  // Copies of an unlimited string would be worth nothing.
  const std::string prize(inventory.IsUnlimited(string) ? metagame::MetagameBoostersConfig::kWildcardStringId
                                                        : string);
  for (metagame::MilestoneReward& reward : outcome.Loot)
    if (reward.RewardKind == metagame::RewardKind::Strings) reward.FixedRewardID = prize;

  const auto& remote = _services.documents.Settings().PopABarrelConfiguration;
  if (remote.StringsEnabled && match["goldenClockMatch"] != json::Value(true)) inventory.UseUp(string);
  for (const auto& [id, count] : json::Read<Amounts>(match["metadata"]["consumedBoosters"]))
    inventory.UseUp(id, count);
  inventory.Save();

  Wallet wallet(_player);
  const json::Value won =
      wallet.Grant(_services, EntriesOf(outcome.Loot, wallet.HighestTour(_services).TourId), "minigame");
  outcome.Data.HardCurrencyCost = static_cast<int32_t>(match["price"].IsNull() ? 0 : match["price"].Int());
  return json::Object({{"matchXP", outcome.XP},
                       {"matchRewards", won},
                       {"popABarrelData", json::From(outcome.Data, {.naming = json::Naming::LowerCamel})}});
}

// Returns the unclaimed rewards up to `points`, and marks them as claimed.
json::Value Minigame::TakeUpTo(int32_t points) {
  const std::string& tour = Wallet(_player).HighestTour(_services).TourId;
  json::Value rewards = json::Array();
  for (const metagame::MinigameMilestone& milestone : _progression.Milestones) {
    if (milestone.Claimed || milestone.RequiredXP > points) continue;
    _state.Set("claimed", milestone.RequiredXP);
    const json::Value entries = EntriesOf(milestone.Rewards, tour);
    for (const json::Value& entry : entries.Items()) rewards.Add(entry);
  }
  return rewards;
}

json::Value Minigame::ClaimUpTo(int32_t points) {
  if (points > _progression.CurrentXP) throw Refusal(TarrowCodes::Forbidden, "that isn't reached yet");
  const json::Value rewards = TakeUpTo(points);
  if (rewards.Size() == 0) throw Refusal(TarrowCodes::AlreadyClaimed, "there is nothing to claim");
  Save();
  return Wallet(_player).Grant(_services, rewards, "minigame");
}

// Grants what the player reached in the last event and didn't claim. Returns false if there was nothing.
bool Minigame::GiveUnclaimed() {
  ReadProgression();
  Wallet wallet(_player);
  const json::Value milestones = TakeUpTo(_progression.CurrentXP);
  wallet.Grant(_services, milestones, "minigame");
  const bool hasPassPrizes = _type != kPopABarrel && GivePrizesOf(Pass());
  return milestones.Size() > 0 || hasPassPrizes;
}

bool Minigame::GivePrizesOf(const FreeKickPass& pass) {
  Wallet wallet(_player);
  const json::Value prizes = EntriesOf(pass.Unclaimed(), wallet.HighestTour(_services).TourId);
  wallet.Grant(_services, prizes, kPassOrigin);
  return prizes.Size() > 0;
}

// Makes the player's open game load what they have been given.
void Minigame::TellToLoad() const {
  _services.push(_player.id, "metagame.onLateMatchResult", json::Object());
}

}  // namespace backend
