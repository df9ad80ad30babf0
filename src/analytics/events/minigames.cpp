/*
 * Reports what players do in the training camp, free kick, barrel and can machine minigames.
 * Training and free kick events go through Log as a name with a JSON body; barrel and machine
 * events go through Send as typed catalog messages, except the ad entry, which uses Log. Several
 * machine events start from RunMessage, which reads the provider's state at the time of sending,
 * and then add their own fields. Ticket, deck and booster figures come from Collection(), so
 * whether a call is made before or after a charge decides what they mean.
 */
#include "analytics/catalog/lucky_can_machine_card_clicked.h"
#include "analytics/catalog/lucky_can_machine_continued.h"
#include "analytics/catalog/lucky_can_machine_entered.h"
#include "analytics/catalog/lucky_can_machine_leveled_up.h"
#include "analytics/catalog/lucky_can_machine_lost.h"
#include "analytics/catalog/lucky_can_machine_pop_up_seen.h"
#include "analytics/catalog/lucky_can_machine_retry_limit_exceeded.h"
#include "analytics/catalog/lucky_can_machine_won.h"
#include "analytics/catalog/pop_a_barrel_finished.h"
#include "analytics/catalog/pop_a_barrel_milestone_claimed.h"
#include "analytics/catalog/pop_a_barrel_pressed_enter.h"
#include "analytics/catalog/pop_a_barrel_pressed_start.h"
#include "analytics/reporting.h"
#include "foundation/time/clock.h"
#include "metagame/model/events/events_list.h"
#include "metagame/model/items/metagame_boosters_config.h"
#include "metagame/model/minigames/minigame_progression.h"
#include "metagame/tower/tower_of_fortune_provider.h"

namespace analytics {

// Token id under which the barrel tickets are looked up. Enter, start and finish share it, so
// their ticket balances refer to the same token.
constexpr std::string_view kPopABarrelToken = "pop_a_barrel";

// Returns "id:quantity". Colons within an id are replaced: two of "a::b" give "a|b:2".
static std::string BarrelRewardText(std::string id, int32_t quantity) {
  // The search restarts from the front after each replacement and ends because "|" can never form
  // a new "::". Only pairs are replaced: "a:::b" becomes "a|:b", and the single colon in "a:b"
  // stays. The quantity therefore follows the last colon, not the first.
  for (size_t colons; (colons = id.find("::")) != std::string::npos;) id.replace(colons, 2, "|");
  return id + ":" + std::to_string(quantity);
}

// Returns how many floors away the next floor of a kind is, or −1 if there is none.
static int64_t LevelsTo(const metagame::TowerOfFortuneProvider& machine,
                        metagame::TowerOfFortuneFloorKind kind) {
  // The span covers just the one kind parameter, whose address is valid for the length of this
  // call.
  const std::optional<metagame::TowerOfFortuneFloor> floor = machine.GetNextFloorOfKind(std::span(&kind, 1));
  // A floor whose display number is -1 is treated like no floor at all. Otherwise the distance is
  // a difference of display numbers: from floor 3 to floor 7 gives 4. Without the check, a display
  // number of -1 would yield a meaningless negative distance.
  return floor && floor->DisplayFloorNumber != -1
             ? floor->DisplayFloorNumber - machine.GetCurrentFloor().DisplayFloorNumber
             : -1;
}

// Creates a message with everything that the events of a run have in common.
template <class Message>
static Message RunMessage(metagame::TowerOfFortuneProvider& machine, const PlayerFacts& player, int64_t now) {
  // The caller supplies the time, so that it can use the same instant for its own queries. Id,
  // entry count, level and distances all describe the machine as it stands now, so events must be
  // sent before the machine moves on to another state.
  Message message;
  message.player_info = CreatePlayerInfo(player);
  message.id = machine.GetCurrentPlaythroughId();
  message.entered_quantity = machine.GetEntryCount(now);
  message.levels_to_next_jackpot = LevelsTo(machine, metagame::TowerOfFortuneFloorKind::Lucky);
  message.levels_to_next_super_jackpot = LevelsTo(machine, metagame::TowerOfFortuneFloorKind::SuperLucky);
  // Fills level only for message types that have such a field. The check works because the type of
  // message depends on the template parameter; message types without the field still compile and
  // simply skip this.
  if constexpr (requires { message.level; }) message.level = machine.GetCurrentFloor().DisplayFloorNumber;
  return message;
}

static catalog::RewardItem RewardItemOf(const metagame::TowerOfFortuneReward& reward) {
  return {.quantity = reward.Amount, .item_id = reward.Id};
}

// Keeps the iteration order of the amounts, and an empty set gives an empty list.
static std::vector<catalog::RewardItem> RewardItemsOf(const Amounts& rewards) {
  std::vector<catalog::RewardItem> items;
  for (const auto& [id, amount] : rewards) items.push_back({.quantity = amount, .item_id = id});
  return items;
}

void RudaraAnalytics::TrainingCampEnter() {
  Log("EnteredTrainingCamp", [&](const PlayerFacts& player) {
    return json::Object({{"HighestUnlockedTour", player.HighestTour}, {"PlayerTrophies", player.Trophies}});
  });
}

// Takes the figures from the caller and marks the event with the reason "PressedExit". The pause
// variant sends the same event name, so Reason is what separates them.
void RudaraAnalytics::TrainingCampInterruptedOnExit(int64_t elapsedTime, int32_t totalPoints,
                                                    int32_t ballsWithPoints, int32_t ballsWithoutPoints) {
  Log("TrainingCampInterrupted", [&](const PlayerFacts& player) {
    return json::Object({{"HighestUnlockedTour", player.HighestTour},
                         {"PlayerTrophies", player.Trophies},
                         {"ElapsedTime", elapsedTime},
                         {"TotalPoints", totalPoints},
                         {"BallsWithPoints", ballsWithPoints},
                         {"BallsWithoutPoints", ballsWithoutPoints},
                         {"Reason", "PressedExit"}});
  });
}

// Has no arguments, so the four session figures come from _intMemory. They are only as recent as
// the last values stored under "ballsWithPoints", "ballsWithoutPoints", "totalPoints" and
// "elapsedTime"; those keys must match the ones used when storing.
void RudaraAnalytics::TrainingCampInterruptedOnApplicationPause() {
  Log("TrainingCampInterrupted", [&](const PlayerFacts& player) {
    return json::Object({{"HighestUnlockedTour", player.HighestTour},
                         {"PlayerTrophies", player.Trophies},
                         {"BallsWithPoints", _intMemory.Get("ballsWithPoints")},
                         {"BallsWithoutPoints", _intMemory.Get("ballsWithoutPoints")},
                         {"TotalPoints", _intMemory.Get("totalPoints")},
                         {"ElapsedTime", _intMemory.Get("elapsedTime")},
                         {"Reason", "ApplicationPause"}});
  });
}

// Sends the same figures as an interruption but under its own name and without Reason, so finished
// and broken-off sessions can be counted apart.
void RudaraAnalytics::TrainingCampEnd(int64_t elapsedTime, int32_t totalPoints, int32_t ballsWithPoints,
                                      int32_t ballsWithoutPoints) {
  Log("TrainingCampEnd", [&](const PlayerFacts& player) {
    return json::Object({{"HighestUnlockedTour", player.HighestTour},
                         {"PlayerTrophies", player.Trophies},
                         {"ElapsedTime", elapsedTime},
                         {"TotalPoints", totalPoints},
                         {"BallsWithPoints", ballsWithPoints},
                         {"BallsWithoutPoints", ballsWithoutPoints}});
  });
}

// Describes a single ball. The two positions are turned into text by Stringfy, while the speeds,
// distance and heights are passed on unchanged.
void RudaraAnalytics::TrainingCampHitBall(const TrainingBall& ball) {
  Log("TrainingCampHitBall", [&](const PlayerFacts& player) {
    return json::Object({{"PlayerId", player.PublicId},
                         {"MatchCount", player.TotalMatches},
                         {"BallSpeed", ball.Speed},
                         {"BallSpeedOut", ball.SpeedOut},
                         {"Distance", ball.Distance},
                         {"BallHeight", ball.Height},
                         {"BallRelativeHeight", ball.RelativeHeight},
                         {"PlayerPosition", Stringfy(ball.PlayerPosition)},
                         {"BallLandingPosition", Stringfy(ball.LandingPosition)},
                         {"BallLandedInbounds", ball.LandedInbounds},
                         {"BallPoints", ball.Points}});
  });
}

// Shares its fields with the closed event below, so a popup can be matched from opening to closing
// by instanceId, provided the caller passes the same id to both.
void RudaraAnalytics::SendBuyFreeKickPassPopupShown(std::string_view instanceId, std::string_view sku) {
  Log("BuyFreeKickPassPopupShown", [&] {
    return json::Object({{"instanceId", instanceId}, {"sku", sku}, {"productName", "FreeKickPass"}});
  });
}

void RudaraAnalytics::SendBuyFreeKickPassPopupClosed(std::string_view instanceId, std::string_view sku) {
  Log("BuyFreeKickPassPopupClosed", [&] {
    return json::Object({{"instanceId", instanceId}, {"sku", sku}, {"productName", "FreeKickPass"}});
  });
}

void RudaraAnalytics::SendFreeKickTutorialFinished(bool isForcedTutorial, bool wasSkipped,
                                                   const std::vector<std::string>& ballOutcomes) {
  Log("FreeKickTutorialFinished", [&] {
    json::Value outcomes = json::Array();
    // Each outcome keeps its place in the array, including those that NullIfEmpty handles, so an
    // index still matches the ball's turn.
    for (const std::string& outcome : ballOutcomes) outcomes.Add(NullIfEmpty(outcome));
    // The array is written out as JSON text, so BallOutcomes is one string. With no outcomes it is
    // the text of an empty array.
    return json::Object({{"IsForcedTutorial", isForcedTutorial},
                         {"WasSkipped", wasSkipped},
                         {"BallOutcomes", json::Write(outcomes)}});
  });
}

// tickets_balance is what the player holds on entering, with no cost taken off;
// PressedStartPopABarrel handles the cost.
void RudaraAnalytics::PressedEnterPopABarrel(const metagame::MinigameInstance& event) {
  Send([&](const PlayerFacts& player) {
    return catalog::PopABarrelPressedEnter{.player_max_tour = player.HighestTourId,
                                           .total_trophies = player.Trophies,
                                           .cycle_id = event.EventItem->Id,
                                           .tickets_balance = Collection().TokensOf(kPopABarrelToken),
                                           .total_points = event.PlayerProgression.CurrentXP};
  });
}

void RudaraAnalytics::PressedStartPopABarrel(const metagame::MinigameInstance& event) {
  Send([&](const PlayerFacts& player) {
    // Subtracted from the current balance to give tickets_after, so the event must be sent before
    // the tickets are taken. With 10 tickets and a cost of 3 it reports a delta of 3 and 7 left;
    // sent after the charge, it would report 4. The delta is the cost itself, without a minus
    // sign.
    const int32_t cost = event.GetEntryTokenCostForCurrentLevel();
    return catalog::PopABarrelPressedStart{.player_max_tour = player.HighestTourId,
                                           .total_trophies = player.Trophies,
                                           .cycle_id = event.EventItem->Id,
                                           .total_points = event.PlayerProgression.CurrentXP,
                                           .tickets_delta = cost,
                                           .tickets_after = Collection().TokensOf(kPopABarrelToken) - cost};
  });
}

// Expects to run after the match is settled: points, tickets and boosters are reported as they
// stand, with nothing added or subtracted here. This differs from PressedStartPopABarrel, which
// works out the balance ahead of the charge.
void RudaraAnalytics::PopABarrelFinished(const metagame::MinigameInstance& event,
                                         const metagame::MinigameFinishedMatch& match,
                                         int32_t consumedEnergyDrink) {
  Send([&](const PlayerFacts& player) {
    // One local collection serves the deck, boosters and tickets, so these figures agree with each
    // other. It must outlive the drinks iterator, which points into its boosters.
    const PlayerCollection owned = Collection();
    // The match must carry barrel data; value() throws std::bad_optional_access when it is empty,
    // and no event is then built.
    const metagame::PopABarrelData& data = match.PopABarrelData.value();
    const match::PopABarrelResult& result = data.PopABarrelResult;
    // The player may have no entry for energy drinks. The end iterator is then reported as 0 in
    // power_up_after instead of being dereferenced.
    const auto drinks = owned.Boosters.find(metagame::MetagameBoostersConfig::kEnergyDrinkBoosterId);
    const auto writeReward = [](const metagame::MinigameReward& reward) {
      return BarrelRewardText(reward.Id, reward.Quantity);
    };
    // Some fields are derived. Balls launched is the sum of barrel hits and missed balls, so 12
    // hits and 3 misses give 15, and string_with_bonus is true for any StringWithBonus other than
    // 0. Rewards are written as "id:quantity" with a comma as separator.
    return catalog::PopABarrelFinished{
        .player_max_tour = player.HighestTourId,
        .points_gained = match.MatchXP,
        .total_points_after = event.PlayerProgression.CurrentXP,
        .regular_time = data.TotalDuration,
        .golden_time = data.GoldenTime,
        .rewards_earned = Stringfy(match.MatchRewards, writeReward, ","),
        .opened_barrels = std::ssize(result.PoppedBarrels),
        .exploded_barrels = result.BrokenBarrelByBombCount,
        .bombs_on_opponent_court = result.BombsOnOpponentCourt,
        .diffused_bombs = result.SuccessfulBombs,
        .missed_bombs = result.MissedBombs,
        .game_level = event.PlayerProgression.GetPlayerVisualLevel(),
        .player_deck = StringfyDeck(owned.Deck, owned),
        .player_booster = StringfyDictionary(owned.Boosters),
        .string_with_bonus = data.StringWithBonus != 0,
        .string_bonus = data.StringStats,
        .game_counter = data.MatchCount,
        .cycle_id = event.EventItem->Id,
        .power_up_delta = consumedEnergyDrink,
        .power_up_after = drinks == owned.Boosters.end() ? 0 : drinks->second,
        .tickets_delta = event.GetEntryTokenCostForCurrentLevel(),
        .tickets_after = owned.TokensOf(kPopABarrelToken),
        .hard_currency_cost = data.HardCurrencyCost,
        .match_id = data.MatchId,
        .bombs_on_player_court = result.BombsOnPlayerCourt,
        .points_barrel_hit = data.BarrelHitXP,
        .points_bomb = data.BombHitXP,
        .points_barrel_open = data.BarrelBreakXP,
        .balls_on_barrels = result.SuccessfulBarrelHits,
        .balls_launched = result.SuccessfulBarrelHits + result.MissedBalls,
        .barrels_per_position = result.Stats.BarrelsPerPosition,
        .barrels_per_template = result.Stats.BarrelsPerTemplate,
        .barrels_per_template_position = result.Stats.BarrelsPerTemplatePosition,
        .points_golden_clock = data.PointsGoldenClock,
        .golden_clock_match_count = data.GoldenClockMatchCount};
  });
}

void RudaraAnalytics::PopABarrelMilestoneClaimed(const metagame::MinigameInstance& event,
                                                 const Rewards& rewards) {
  Send([&](const PlayerFacts& player) {
    const metagame::MinigameProgression& progression = event.PlayerProgression;
    // Rewards are reached through pointers here, unlike the match rewards in PopABarrelFinished,
    // and are dereferenced without a check, so none may be null.
    const auto write = [](const auto& reward) { return BarrelRewardText(reward->Id, reward->Quantity); };
    // The milestone number is the index plus one, so index 0 is reported as 1. The required points
    // belong to the level that is current when this is called, so a progression that has already
    // advanced gives the values of the next one.
    return catalog::PopABarrelMilestoneClaimed{
        .player_max_tour = player.HighestTourId,
        .milestone_required_points = progression.GetXpForCurrentLevel(),
        .total_points = progression.CurrentXP,
        .milestone_nuimber = progression.GetMilestoneIndex() + 1,
        .rewards_earned = Stringfy(rewards, write, ","),
        .cycle_id = event.EventItem->Id};
  });
}

// The entry count comes from the caller, not from GetEntryCount as in RunMessage, so no clock is
// needed. The amount, type and value of the cost become the fee, payment type and sku code.
void RudaraAnalytics::LuckyCanMachineEntered(metagame::TowerOfFortuneProvider& machine,
                                             const metagame::TowerOfFortuneCurrency& entryCost,
                                             int32_t entryCount) {
  Send([&](const PlayerFacts& player) {
    return catalog::LuckyCanMachineEntered{.player_info = CreatePlayerInfo(player),
                                           .id = machine.GetCurrentPlaythroughId(),
                                           .entered_quantity = entryCount,
                                           .entry_fee = entryCost.Amount,
                                           .payment_type = entryCost.Type,
                                           .sku_code = entryCost.Value};
  });
}

// Adds nothing to the shared fields. The floor number and distances are those of the floor current
// at the call, so calling before or after the climb changes what is reported.
void RudaraAnalytics::LuckyCanMachineLeveledUp(metagame::TowerOfFortuneProvider& machine) {
  Send([&](const PlayerFacts& player) {
    return RunMessage<catalog::LuckyCanMachineLeveledUp>(machine, player, _services.Clock->Now());
  });
}

void RudaraAnalytics::LuckyCanMachineCardClicked(
    metagame::TowerOfFortuneProvider& machine, const metagame::TowerOfFortuneReward& reward,
    const std::vector<metagame::TowerOfFortuneReward>& allRewards, bool isFirstTry) {
  Send([&](const PlayerFacts& player) {
    auto message = RunMessage<catalog::LuckyCanMachineCardClicked>(machine, player, _services.Clock->Now());
    // The cards are listed in the order given. The selected card is added separately and is not
    // checked against this list, so the caller must pass a matching pair.
    for (const metagame::TowerOfFortuneReward& card : allRewards)
      message.showed_cards.push_back(RewardItemOf(card));
    message.selected_card = RewardItemOf(reward);
    message.is_first_click = isFirstTry;
    return message;
  });
}

// The price is that of this one continue, while continue_count is the caller's own count and is
// not read from the machine, unlike number_of_continues in the won and lost events.
void RudaraAnalytics::LuckyCanMachineContinued(metagame::TowerOfFortuneProvider& machine,
                                               const metagame::TowerOfFortuneCurrency& continueCost,
                                               int32_t continuesCount) {
  Send([&](const PlayerFacts& player) {
    auto message = RunMessage<catalog::LuckyCanMachineContinued>(machine, player, _services.Clock->Now());
    message.price = continueCost.Amount;
    message.continue_count = continuesCount;
    message.payment_type = continueCost.Type;
    message.sku_code = continueCost.Value;
    return message;
  });
}

void RudaraAnalytics::LuckyCanMachineWon(metagame::TowerOfFortuneProvider& machine, int32_t reachedLevel,
                                         const Amounts& wonRewards) {
  Send([&](const PlayerFacts& player) {
    // Read once, so the entry count in RunMessage and the previous entry cost below refer to the
    // same instant. Two readings could fall on either side of a change that depends on time.
    const int64_t now = _services.Clock->Now();
    auto message = RunMessage<catalog::LuckyCanMachineWon>(machine, player, now);
    message.highest_level_played = reachedLevel;
    message.rewards_won = RewardItemsOf(wonRewards);
    message.number_of_continues = machine.GetContinuesCount();
    // There may be no previous entry cost; entry_payment_type then keeps the value it had in the
    // new message.
    if (const auto cost = machine.GetPreviousEntryCost(now)) message.entry_payment_type = cost->Type;
    // True only when the level reached equals the number of floors: 30 of 30 is true, 29 of 30 is
    // false.
    message.final_level_reached = reachedLevel == machine.GetNumberOfFloors();
    return message;
  });
}

// Mirrors LuckyCanMachineWon with the lost rewards, but leaves out final_level_reached. A change
// to the fields they share belongs in both.
void RudaraAnalytics::LuckyCanMachineLost(metagame::TowerOfFortuneProvider& machine, int32_t reachedLevel,
                                          const Amounts& lostRewards) {
  Send([&](const PlayerFacts& player) {
    const int64_t now = _services.Clock->Now();
    auto message = RunMessage<catalog::LuckyCanMachineLost>(machine, player, now);
    message.highest_level_played = reachedLevel;
    message.rewards_lost = RewardItemsOf(lostRewards);
    message.number_of_continues = machine.GetContinuesCount();
    if (const auto cost = machine.GetPreviousEntryCost(now)) message.entry_payment_type = cost->Type;
    return message;
  });
}

void RudaraAnalytics::LuckyCanMachinePopupSeen(metagame::TowerOfFortuneProvider& machine) {
  Send([&](const PlayerFacts& player) {
    const int64_t now = _services.Clock->Now();
    // The cost of the next entry, which can be missing. It is then reported as a fee of 0, so a
    // reader cannot tell a missing cost from an entry that costs nothing.
    const auto cost = machine.GetEntryCost(now);
    return catalog::LuckyCanMachinePopUpSeen{.player_info = CreatePlayerInfo(player),
                                             .entered_quantity = machine.GetEntryCount(now),
                                             .entry_fee = cost ? cost->Amount : 0};
  });
}

void RudaraAnalytics::LuckyCanMachineRetryLimitExceeded(std::string_view route, std::string_view errorCode,
                                                        std::string_view errorMessage) {
  Send([&](const PlayerFacts& player) {
    // The arguments are views into text owned by the caller. Copying them into strings lets the
    // message outlive that text, and the conversion has to be written out because C++ does not do
    // it implicitly.
    return catalog::LuckyCanMachineRetryLimitExceeded{.player_info = CreatePlayerInfo(player),
                                                      .error_code = std::string(errorCode),
                                                      .error_message = std::string(errorMessage),
                                                      .route = std::string(route)};
  });
}

void RudaraAnalytics::LuckyCanMachineEntryWithAds(metagame::TowerOfFortuneProvider& machine) {
  Log("lcmEntryWithAds", [&] {
    // Count and cost are asked for with the same time, as in LuckyCanMachinePopupSeen, and a
    // missing cost again becomes 0. No player facts or playthrough id are included.
    const int64_t now = _services.Clock->Now();
    const auto cost = machine.GetEntryCost(now);
    return json::Object(
        {{"enteredQuantity", machine.GetEntryCount(now)}, {"entryFee", cost ? cost->Amount : 0}});
  });
}

}  // namespace analytics
