/*
 * Builds and sends analytics events for quests, the battle pass, champion badges, the academy, the
 * wheel, wildcards, champion selection and returning players. Static helpers turn game objects
 * into JSON fragments, which the methods join with Merge inside a lambda given to Log;
 * WildcardPopupSeen passes a typed catalog struct to Send instead. Lambdas that need player data
 * take a PlayerFacts argument, while season and collection data come from Season, SeasonOrNone and
 * Collection. Quest lists go through SendQuests and wheel events through LogWheel, so a change in
 * either reaches all the events behind it. The lambdas capture locals and arguments by reference,
 * so they are valid only until the enclosing method returns.
 */
#include "analytics/catalog/impression_metadata.h"
#include "analytics/catalog/wildcards_pop_up_seen.h"
#include "analytics/reporting.h"
#include "foundation/security/unique_id.h"
#include "metagame/model/events/gacha.h"
#include "metagame/model/items/metagame_item_info.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/bag_item_prize.h"
#include "metagame/model/rewards/reward_config.h"
#include "metagame/model/shop/offer.h"

namespace analytics {

// Returns a name such as "DailyQuestsShow".
static std::string QuestsEventName(metagame::QuestType type, std::string_view suffix) {
  using enum metagame::QuestType;
  // The suffix goes straight after the family prefix, so Lifetime with "Progress" gives
  // "OnboardingQuestsProgress".
  const auto name = [&](const char* prefix) { return std::string(prefix).append(suffix); };
  switch (type) {
    case Premium: return name("PremiumQuests");
    case Lifetime:
    // Both lifetime types share one prefix, so the event name alone doesn't tell a LifetimeTest
    // quest from a Lifetime one.
    case LifetimeTest: return name("OnboardingQuests");
    case Daily: return name("DailyQuests");
    case Seasonal:
    case SeasonalPremium: return name("SeasonalQuests");
    // Other types give an empty string rather than a bare suffix such as "Show".
    default: return {};
  }
}

// Identifies the quest in the progress, completion and claim events. The seasonId is the quest's
// own value, without the fallback to the current season that QuestNavigationClicked applies.
static json::Value QuestKeys(const metagame::Quest& quest) {
  return json::Object({{"QuestId", quest.Id},
                       {"QuestName", quest.TemplateId},
                       {"QuestLevel", metagame::QuestUtils::QuestDifficultyToString(quest.Difficulty)},
                       {"seasonId", quest.SeasonId}});
}

// Describes the main reward only, as picked by QuestRewards, so any further rewards of the quest
// don't appear in the event.
static json::Value QuestRewardKeys(const metagame::Quest& quest) {
  const metagame::QuestRewards& rewards = quest.Rewards;
  return json::Object(
      {{"RewardKind", metagame::QuestUtils::QuestRewardTypeToString(rewards.GetMainRewardType())},
       {"RewardAmount", rewards.GetMainRewardAmount()}});
}

// Parameters of events about players whom a quest, or the bag of points, has led to another screen.
static json::Value QuestNavigationKeys(std::string_view seasonId, std::string_view templateId,
                                       const json::Value& quest, std::string_view category,
                                       std::string_view target, const PlayerFacts& player) {
  // The outer object keeps category and target together under a single "destination" key. Without
  // it, Merge would mix them in with the quest's own keys.
  const json::Value destination =
      json::Object({{"destination", json::Object({{"category", category}, {"target", target}})}});
  // The quest keys and the destination are written out as one QuestParams value. For a bag with 30
  // of 100 points it holds score 30, targetScore 100 and the nested destination, while the battle
  // pass keys stay at the top level of the event.
  return Merge(
      {BattlePassKeys(player), json::Object({{"PublicPlayerID", player.PublicId},
                                             {"SeasonID", seasonId},
                                             {"QuestTemplateID", templateId},
                                             {"QuestParams", json::Write(Merge({quest, destination}))}})});
}

// Takes the collection as a parameter instead of fetching it, so that GachaFinishedEvent can use
// one and the same snapshot here and for its own level lookup.
static json::Value AcademyKeys(const metagame::GachaInstance& academy, const PlayerFacts& player,
                               const PlayerCollection& owned) {
  using enum metagame::GachaCharacterPosition;
  const metagame::GachaLevel& level = academy.CurrentLevel();
  // Read once, so the reported count and the playerHasEnoughTickets flag agree. Holding exactly
  // the entry fee is enough: with a fee of 3, 3 tickets give true and 2 give false.
  const int32_t tickets = owned.TokensOf("gacha_academy");
  return json::Object({{"HighestUnlockedTour", player.HighestTour},
                       {"PlayerLeague", player.League},
                       {"playerHasEnoughTickets", tickets >= academy.EntryFee()},
                       {"AcademyTickets", tickets},
                       {"AllPlayerSignatureMoves", StringfyDictionary(owned.SignatureMoves)},
                       {"AcademySeasonID", academy.GachaInstanceInformation.Id},
                       {"AcademyFeaturedCharacter", level.GetFeaturedCharacterId(MiddleCharacter)},
                       {"AcademyFeaturedLeftCharacter", level.GetFeaturedCharacterId(LeftCharacter)},
                       {"AcademyFeaturedRightCharacter", level.GetFeaturedCharacterId(RightCharacter)}});
}

static json::Value AcademyProgressKeys(const metagame::GachaInstance& academy) {
  const metagame::PlayerGachaInformation& player = academy.PlayerGachaInformation;
  // Counts down as draws are made: with MaxDraws 10 and 7 draws, 3 tries are left. It reaches 0
  // when Draws equals MaxDraws, which is the condition GachaFinishedEvent reports as IsPityRule.
  return json::Object({{"TriesLeftToPityRule", academy.CurrentLevel().MaxDraws - player.Draws},
                       {"AcademyLevel", player.Level},
                       {"AcademyLevelDrawCount", player.Draws}});
}

// Returns −1 if the player doesn't own the move.
static int32_t SignatureMoveLevel(const PlayerCollection& owned, std::string_view id) {
  const auto move = owned.SignatureMoves.find(id);
  // Level 0 is a move the player owns, so a missing move needs a value below it.
  // GachaFinishedEvent and SignatureMoveLevelVar both rely on -1 to recognise a newly unlocked
  // move.
  return move == owned.SignatureMoves.end() ? -1 : move->second;
}

// Describes what a spin costs. The order of the tests matters, because the first match decides the
// entry type and which price keys are present.
static json::Value WheelPriceKeys(const Wheel& wheel) {
  json::Value keys = json::Object();
  const auto type = [&](std::string_view name) { keys.Set("EntryType", name); };
  // Tested before the currency, so a free wheel that still has a currency and a price reports
  // "Free" and no amount spent.
  if (wheel.IsFree) {
    type("Free");
  } else if (wheel.Currency == "Soft") {
    type("SoftCurrency");
    // Soft and hard currency amounts go under different keys, so a reader has to look at
    // EntryType, or at which key is present, to find the price.
    keys.Set("SCSpent", wheel.Price);
  } else if (wheel.Currency == "Hard") {
    type("HardCurrency");
    keys.Set("HCSpent", wheel.Price);
  } else if (wheel.Currency == "Cash" || !wheel.Sku.empty()) {
    // A wheel with a Sku counts as a real-money purchase even if its currency isn't "Cash". A
    // "Soft" or "Hard" wheel never gets this far, so a Sku on one of those is not reported.
    type("IAP");
    keys.Set("SkuCode", wheel.Sku);
    keys.Set("SkuPrice", wheel.SkuPrice);
  } else {
    // Keeps EntryType present when neither the currency nor the Sku says how the spin is paid for.
    type("unspecified");
  }
  // Added after the branches because it doesn't depend on the entry type, so free wheels report it
  // too.
  keys.Set("NumberOfJackpotSlots", wheel.JackpotSlots);
  return keys;
}

// Common path of the wheel events. The keys in more are specific to one event, and withPrice
// decides whether the WheelPriceKeys are added, including EntryType and the number of jackpot
// slots.
void RudaraAnalytics::LogWheel(std::string_view event, int64_t cooldownTime, const Wheel& wheel,
                               bool withPrice, const json::Value& more) {
  Log(event, [&](const PlayerFacts& player) {
    // HighestUnlockedTour is filled from HighestTourId here, but from HighestTour in the academy,
    // battle pass and wildcard cap events. Without a price, an empty json::Value takes the last
    // place in the list, so Merge has to accept a value that adds no keys.
    return Merge({json::Object({{"HighestUnlockedTour", player.HighestTourId},
                                {"PlayerLeague", player.League},
                                {"IsPayingUser", player.IsPayer},
                                {"TriggerType", wheel.IsAfterMatch ? "AfterMatch" : "LogIn"},
                                {"SeasonId", wheel.SeasonId},
                                {"WheelId", wheel.WheelId},
                                {"WheelSegmentationConfigId", wheel.SegmentId},
                                {"CooldownTime", cooldownTime}}),
                  more, withPrice ? WheelPriceKeys(wheel) : json::Value()});
  });
}

void RudaraAnalytics::SendQuests(metagame::QuestType type, const std::vector<metagame::Quest>& quests) {
  // No event is sent for an empty list, so a missing show event can mean that the player has no
  // quests of that type.
  if (quests.empty()) return;
  // The whole list goes out as one event with a single QuestStatus value, not as one event per
  // quest.
  Log(QuestsEventName(type, "Show"), [&] { return json::Object({{"QuestStatus", StringfyQuests(quests)}}); });
}

// Player state shared by the battle pass and quest navigation events. Unlike the static helpers,
// this function has external linkage, so renaming it or changing its keys can affect callers in
// other source files.
json::Value BattlePassKeys(const PlayerFacts& player) {
  return json::Object({{"PlayerHardCurrency", player.Gems},
                       {"PlayerSoftCurrency", player.Coins},
                       {"HighestUnlockedTour", player.HighestTour},
                       {"IsSubscriber", player.IsSubscriber},
                       {"LastMilestoneUnlocked", player.LastMilestoneUnlocked},
                       {"LastMilestoneClaimed", player.LastMilestoneClaimed}});
}

// Fills the typed counterpart of the player keys in the JSON events. The league comes from
// LeagueId here, where the JSON events use League, and the trophies are sent as text. Designated
// initialisers must follow the order in which catalog::PlayerInfo declares its fields, so a new
// field has to be put in the matching place.
catalog::PlayerInfo CreatePlayerInfo(const PlayerFacts& player) {
  return {.highest_unlocked_tour = player.HighestTour,
          .player_hard_currency = player.Gems,
          .player_soft_currency = player.Coins,
          .is_subscriber = player.IsSubscriber,
          .player_league = player.LeagueId,
          .player_trophies = std::to_string(player.Trophies),
          .club_id = player.ClubId,
          .club_league = player.ClubDivision};
}

// Flattens the prize into one list, the items first and then the boosters. Entries with the same
// id are not added up, and a prize with neither gives an empty list.
std::vector<catalog::RewardItem> ConvertRewardItems(const metagame::MetagameBagPrize& prize) {
  std::vector<catalog::RewardItem> items;
  // Loops over pointers because a braced list of the containers themselves would copy both of
  // them.
  for (const Prizes* prizes : {&prize.Items, &prize.Boosters})
    for (const metagame::BagItemPrize& won : *prizes)
      items.push_back({.quantity = won.Quantity, .item_id = won.Id});
  return items;
}

// The part that all badge events have in common. The two last chance events send it with nothing
// added.
static json::Value ChampionBadgeKeys(const ChampionBadge& badge) {
  return json::Object(
      {{"BadgeLevel", badge.Level}, {"ABTestGroup", badge.ABTestGroup}, {"TourId", badge.TourId}});
}

// Converts "ClosedCardInfo" to "closed_card_info", and an empty name to "unknown".
static std::string SnakeCase(std::string_view name) {
  std::string text;
  for (const char c : name) {
    // The empty check keeps an underscore from being put before the first letter. Each later
    // capital gets its own, so a run of capitals is split up: "HUDCap" becomes "h_u_d_cap". The
    // casts matter because isupper and tolower have undefined behaviour for negative char values.
    if (std::isupper(static_cast<unsigned char>(c)) && !text.empty()) text += '_';
    text += static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
  }
  return text.empty() ? "unknown" : text;
}

// Used directly by the deferred and skipped events, which are given only a rarity and so carry no
// Origin or RunId.
static json::Value WildcardCapKeys(metagame::ItemRarity rarity, const PlayerFacts& player) {
  return json::Object({{"Rarity", SnakeCase(core::Name(rarity))},
                       {"HighestUnlockedTour", player.HighestTour},
                       {"TotalTrophies", player.Trophies}});
}
// Used when a nudge exists, which includes the tutorial events. It extends the rarity overload, so
// a key added there appears in both groups.
static json::Value WildcardCapKeys(const WildcardCapNudge& nudge, const PlayerFacts& player) {
  return Merge({WildcardCapKeys(nudge.Rarity, player),
                json::Object({{"Origin", SnakeCase(core::Name(nudge.Origin))}, {"RunId", nudge.RunId}})});
}

// Gives the shown and closed events the same payload. The champion and the wildcard have keys of
// their own, separate from the list of rewards.
static json::Value WelcomeBackKeys(const WelcomeBackGifts& gifts) {
  // Formats one reward as its id and quantity, so 50 of "gold" becomes "gold:50". Stringfy uses it
  // for the elements of the list.
  const auto write = [](const metagame::BagItemPrize& reward) {
    return reward.Id + ":" + std::to_string(reward.Quantity);
  };
  return json::Object({{"characterID", gifts.ChampionId},
                       {"characterQuantity", gifts.ChampionQuantity},
                       {"isUpgrade", gifts.IsChampionUpgrade},
                       {"wildcardID", gifts.WildcardId},
                       {"wildcardQuantity", gifts.WildcardQuantity},
                       {"rewards", Stringfy(gifts.Rewards, write)}});
}

void RudaraAnalytics::QuestsShow(metagame::QuestType type) {
  // Leaves before any season data is read, since that is only looked up here when the module
  // exists.
  if (!_services.Module) return;
  // Filtering happens on a local list, so erasing the other quest types doesn't change the
  // season's data.
  std::vector<metagame::Quest> quests = SeasonOrNone().ActiveQuests;
  // Compares exact types, so Lifetime and LifetimeTest are separate lists here even though their
  // events share a name.
  std::erase_if(quests, [&](const metagame::Quest& quest) { return quest.Type != type; });
  SendQuests(type, quests);
}

// The quest must already hold its new score, because the change is worked out from it: with
// previousScore 3 and a Score of 5, DeltaScore is 2. Calling this before the quest is updated
// would report no progress.
void RudaraAnalytics::QuestsProgress(const metagame::Quest& quest, int32_t previousScore) {
  Log(QuestsEventName(quest.Type, "Progress"), [&] {
    return Merge({QuestKeys(quest), json::Object({{"PreviousScore", previousScore},
                                                  {"DeltaScore", quest.Score - previousScore},
                                                  {"CurrentScore", quest.Score},
                                                  {"CompletionScore", quest.TargetScore},
                                                  {"CompletionStatus", quest.Completed()}})});
  });
}

// Reports the target as CompletionScore, not the score actually reached, together with the main
// reward.
void RudaraAnalytics::QuestCompletion(const metagame::Quest& quest) {
  Log(QuestsEventName(quest.Type, "Completion"), [&] {
    return Merge(
        {QuestKeys(quest), json::Object({{"CompletionScore", quest.TargetScore}}), QuestRewardKeys(quest)});
  });
}

// Carries no scores, only what identifies the quest and its main reward.
void RudaraAnalytics::QuestsClaimReward(const metagame::Quest& quest) {
  Log(QuestsEventName(quest.Type, "ClaimReward"), [&] {
    return Merge({QuestKeys(quest), QuestRewardKeys(quest)});
  });
}

void RudaraAnalytics::ShowQuests() {
  using enum metagame::QuestType;
  // Each type is sent on its own, so a player with both Lifetime and LifetimeTest quests produces
  // two "OnboardingQuestsShow" events. Types without active quests send nothing.
  for (const metagame::QuestType type : {Daily, Lifetime, LifetimeTest, Premium}) QuestsShow(type);
  // Seasonal quests are kept in a list of their own, so they bypass the filter in QuestsShow and
  // need their own check of the module. Passing Seasonal for the whole list is enough, as
  // SeasonalPremium maps to the same event name.
  if (_services.Module) SendQuests(Seasonal, SeasonOrNone().SeasonalQuests);
}

// Reports a tap that leads from a quest to another screen. The quest keys are in lower camel case
// here and differ from those of QuestKeys, because they are nested inside QuestParams.
void RudaraAnalytics::QuestNavigationClicked(const metagame::Quest& quest,
                                             std::string_view destinationCategory,
                                             std::string_view destinationTarget) {
  Log("QuestNavigationClicked", [&](const PlayerFacts& player) {
    using metagame::QuestUtils;
    json::Value parameters = json::Object();
    // The quest's parameters get an object of their own, so their names can't clash with keys such
    // as "id" or "score".
    for (const auto& [name, value] : quest.Parameters) parameters.Set(name, value);
    const json::Value keys =
        json::Object({{"id", quest.Id},
                      {"class", NullIfEmpty(QuestUtils::QuestTypeToString(quest.Type))},
                      {"difficulty", NullIfEmpty(QuestUtils::QuestDifficultyToString(quest.Difficulty))},
                      {"score", quest.Score},
                      {"targetScore", quest.TargetScore},
                      {"parameters", parameters}});
    // The quest's own season wins, and the current season is used only when the quest has none.
    return QuestNavigationKeys(quest.SeasonId.empty() ? Season().Id : quest.SeasonId, quest.TemplateId, keys,
                               destinationCategory, destinationTarget, player);
  });
}

void RudaraAnalytics::PointsBagNavigationClicked(int32_t points, int32_t pointsToUnlock,
                                                 std::string_view destinationCategory,
                                                 std::string_view destinationTarget) {
  // Deliberately shares the event name with QuestNavigationClicked. The fixed template id
  // "PointsBag" tells the two apart, and QuestParams has only the score, the target and the
  // destination because no quest is involved.
  Log("QuestNavigationClicked", [&](const PlayerFacts& player) {
    return QuestNavigationKeys(Season().Id, "PointsBag",
                               json::Object({{"score", points}, {"targetScore", pointsToUnlock}}),
                               destinationCategory, destinationTarget, player);
  });
}

// The points are reported exactly as the caller passes them, so deltaPoints has to match the
// difference between the other two. Only the next target and the collected rewards are read from
// the season, which means they reflect the track at the time the event is built.
void RudaraAnalytics::BattlePassProgress(EnumName pointsSource, int32_t previousPoints, int32_t deltaPoints,
                                         int32_t currentPoints, bool milestoneCompleted) {
  Log("BattlePassProgress", [&](const PlayerFacts& player) {
    // Copies the track, so it stays valid even if Season returns a temporary.
    const metagame::RewardsTrack track = Season().Track;
    return Merge({BattlePassKeys(player),
                  json::Object({{"Source", pointsSource},
                                {"PreviousPoints", previousPoints},
                                {"DeltaPoints", deltaPoints},
                                {"CurrentPoints", currentPoints},
                                {"NextRewardPoints", track.TargetScore()},
                                {"MilestoneCompleted", milestoneCompleted},
                                {"CollectedRewards", StringfyRewards(track.GetCollectedRewards())}})});
  });
}

void RudaraAnalytics::EnteredBattlePassScreen() {
  Log("EnteredBattlePassScreen", [&](const PlayerFacts& player) {
    // One snapshot supplies the quests and the prizes, so the lists in the event describe the same
    // moment.
    const SeasonFacts season = Season();
    std::vector<metagame::Quest> incomplete;
    // NewChallenges stays empty unless the season has an unseen quest. If it has one, all active
    // quests that aren't completed are listed, not just the unseen ones.
    if (season.HasUnseenQuest) {
      incomplete = season.ActiveQuests;
      std::erase_if(incomplete, [](const metagame::Quest& quest) { return quest.Completed(); });
    }
    return Merge({BattlePassKeys(player),
                  json::Object({{"NewChallenges", StringfyQuests(incomplete)},
                                {"ChallengesToClaim", StringfyQuests(season.ActiveQuests)},
                                {"PrizesToClaim", StringfyRewards(season.Track.GetRewardsToClaim())}})});
  });
}

void RudaraAnalytics::ClickedBattlePassTab(std::string_view tab) {
  Log("ClickedBattlePassTab", [&](const PlayerFacts& player) {
    return Merge({BattlePassKeys(player), json::Object({{"Tab", tab}})});
  });
}

void RudaraAnalytics::BattlePassClaimPrize(const metagame::PackReward& claimedReward) {
  Log("BattlePassClaimPrize", [&](const PlayerFacts& player) {
    // The points come from the track here, unlike in BattlePassProgress, where the caller supplies
    // them. CollectedRewards also reflects the track at this moment, so the order of claiming and
    // calling decides whether the claimed reward is in it.
    const metagame::RewardsTrack track = Season().Track;
    return Merge({BattlePassKeys(player),
                  json::Object({{"CurrentPoints", track.Score},
                                {"NextRewardPoints", track.TargetScore()},
                                {"ClaimedReward", StringfyRewards(claimedReward)},
                                {"CollectedRewards", StringfyRewards(track.GetCollectedRewards())}})});
  });
}

void RudaraAnalytics::ChampionBadgeReceived(const ChampionBadge& badge, std::string_view location) {
  Log("ChampionBadgeReceived", [&] {
    return Merge({ChampionBadgeKeys(badge), json::Object({{"Location", location}})});
  });
}

// Intended and fulfilled amounts are separate values, so a grant that was only partly carried out
// stays visible. Nothing here derives them from the gems before and after, so the caller must pass
// a consistent set.
void RudaraAnalytics::ChampionBadgeGemsReceived(const ChampionBadge& badge, int32_t gemsBefore,
                                                int32_t gemsAfter, int32_t deltaGemsIntended,
                                                int32_t deltaGemsFulfilled, std::string_view location) {
  Log("ChampionBadgeGemsReceived", [&] {
    return Merge({ChampionBadgeKeys(badge), json::Object({{"GemsBefore", gemsBefore},
                                                          {"GemsAfter", gemsAfter},
                                                          {"DeltaGemsIntended", deltaGemsIntended},
                                                          {"DeltaGemsFulfilled", deltaGemsFulfilled},
                                                          {"Location", location}})});
  });
}

// Has the same payload as ChampionBadgeReceived and ChampionBadgeFilled, so only the event name
// says which stage was reached.
void RudaraAnalytics::ChampionBadgeHalfMilestoneReached(const ChampionBadge& badge,
                                                        std::string_view location) {
  Log("ChampionBadgeHalfMilestoneReached", [&] {
    return Merge({ChampionBadgeKeys(badge), json::Object({{"Location", location}})});
  });
}

void RudaraAnalytics::ChampionBadgeFilled(const ChampionBadge& badge, std::string_view location) {
  Log("ChampionBadgeFilled", [&] {
    return Merge({ChampionBadgeKeys(badge), json::Object({{"Location", location}})});
  });
}

// Sends the pop-up event and, if a pack is on offer, an impression for that pack. The returned id
// is the one given to the impression, so a caller can connect later actions with it.
std::string RudaraAnalytics::ChampionBadgePopupOpened(const metagame::PurchasePackData* pack,
                                                      const ChampionBadge& badge, std::string_view location) {
  // Generated before the pack is checked, so the caller gets an id even when no impression goes
  // out. The id isn't part of the ChampionBadgePopupOpened event itself.
  const std::string impressionId = foundation::UniqueId::Generate().ToString();
  Log("ChampionBadgePopupOpened", [&] {
    return Merge({ChampionBadgeKeys(badge), json::Object({{"Location", location}})});
  });
  // A null pack means that the pop-up has nothing to sell, and only the impression is left out.
  if (pack)
    SendImpression(*pack, "MainScreen", metagame::ProductKind::ChampionBadge, catalog::ImpressionKind::POPUP,
                   impressionId);
  return impressionId;
}

void RudaraAnalytics::ChampionBadgeLastChanceSeen(const ChampionBadge& badge) {
  Log("ChampionBadgeLastChanceSeen", [&] { return ChampionBadgeKeys(badge); });
}

void RudaraAnalytics::ChampionBadgeLastChanceLost(const ChampionBadge& badge) {
  Log("ChampionBadgeLastChanceLost", [&] { return ChampionBadgeKeys(badge); });
}

void RudaraAnalytics::EnterGachaMainScreenEvent(const metagame::GachaInstance& academy,
                                                bool isTicketsButtonEnabled) {
  // The gacha methods send event names that say "Academy". Those strings are what receivers see,
  // so renaming a method must not change them.
  Log("EnterAcademyMainScreen", [&](const PlayerFacts& player) {
    return Merge({AcademyKeys(academy, player, Collection()),
                  json::Object({{"AcademyBuyTicketsButtonEnabled", isTicketsButtonEnabled}})});
  });
}

void RudaraAnalytics::GachaTicketsButtonClickedEvent(const metagame::GachaInstance& academy,
                                                     bool ticketsPurchaseEnabled) {
  Log("AcademyTicketsButtonClicked", [&](const PlayerFacts& player) {
    return Merge({AcademyKeys(academy, player, Collection()),
                  json::Object({{"TicketsPurchaseEnabled", ticketsPurchaseEnabled}})});
  });
}

void RudaraAnalytics::GachaTicketsBundlePopUpSeenEvent(const metagame::GachaInstance& academy) {
  Log("AcademyTicketsBundlePopUpSeen",
      [&](const PlayerFacts& player) { return AcademyKeys(academy, player, Collection()); });
}

void RudaraAnalytics::PlayGachaButtonClickedEvent(const metagame::GachaInstance& academy) {
  // This event and AcademyFinished are the only ones with the AcademyProgressKeys, so they show
  // the player's level and draw count at both ends of a play.
  Log("PlayAcademyButtonClicked", [&](const PlayerFacts& player) {
    return Merge({AcademyKeys(academy, player, Collection()), json::Object({{"SeasonAcademyCount", 0}}),
                  AcademyProgressKeys(academy)});
  });
}

// Must be called after the prize has been added to the collection, because the level found there
// is reported as the level after the draw. The level and ticket count from before the draw can't
// be recovered at that point, so the caller passes them in.
void RudaraAnalytics::GachaFinishedEvent(const metagame::GachaInstance& academy,
                                         const metagame::DrawGachaPrizeResult& draw, int32_t rowsLocked,
                                         int32_t ticketsBefore, int32_t signatureMoveLevelBefore) {
  Log("AcademyFinished", [&](const PlayerFacts& player) {
    // The same snapshot feeds AcademyKeys and the level lookup below, so they can't disagree.
    const PlayerCollection owned = Collection();
    const metagame::GachaPrize& prize = draw.GachaPrize;
    const bool isMove = prize.PrizeType == metagame::GachaPrizeType::SignatureMove;
    // AcademyTicketsAfter is calculated, not read from the collection: 5 tickets before and a fee
    // of 2 give 3. AcademyTickets, from AcademyKeys, is the count in the collection. IsPityRule is
    // true when the draw count has reached exactly MaxDraws.
    json::Value keys = Merge({AcademyKeys(academy, player, owned), AcademyProgressKeys(academy),
                              json::Object({{"AcademyTicketsBefore", ticketsBefore},
                                            {"AcademyTicketsAfter", ticketsBefore - academy.EntryFee()},
                                            {"AcademyInteractionID", draw.InteractionID},
                                            {"IsPityRule", academy.CurrentLevel().MaxDraws ==
                                                               academy.PlayerGachaInformation.Draws},
                                            {"RewardTier", prize.Tier},
                                            {"RewardID", prize.PrizeID},
                                            {"RewardType", core::Name(prize.PrizeType)},
                                            {"RewardQuantity", prize.Amount},
                                            {"BagTour", prize.ChestTour},
                                            {"SignatureMoveEarned", isMove},
                                            {"RowsLocked", rowsLocked}})});
    // For other prizes the three move keys below are absent instead of being false or -1.
    if (!isMove) return keys;
    const int32_t level = SignatureMoveLevel(owned, prize.PrizeID);
    // Going from -1 to 0 is an unlock, while going from 0 to 1 is an upgrade and gives false.
    keys.Set("SignatureMoveUnlocked", signatureMoveLevelBefore == -1 && level == 0);
    keys.Set("SignatureMoveLevelBefore", signatureMoveLevelBefore);
    keys.Set("SignatureMoveLevelAfter", level);
    return keys;
  });
}

// Sends one event for each signature move in a claimed reward, and none if the reward has no
// moves. The reward must already be in the collection, since the earlier level is worked out
// backwards from the current one.
void RudaraAnalytics::SignatureMoveLevelVar(std::string_view academyId,
                                            const metagame::PackReward& claimedReward) {
  for (const auto& move : claimedReward.SignatureMoves)
    Log("SignatureMoveLevelVar", [&](const PlayerFacts& player) {
      const PlayerCollection owned = Collection();
      // Subtracts the gained amount from the current level: level 3 after a gain of 2 gives 1
      // before. Level 0 after a gain of 1 gives -1, which reports an unlock. The lower bound keeps
      // a larger gain, such as 5 at level 1, from giving -4, so the test for -1 still works.
      const int32_t level = SignatureMoveLevel(owned, move.first), before = std::max(-1, level - move.second);
      // Documents and its SignatureMovesConfig must both be set before a move is reported. The
      // reference points into data reached through owned, so it is only used inside this lambda.
      const auto& moves = *owned.Documents->SignatureMovesConfig;
      return json::Object({{"HighestUnlockedTour", player.HighestTour},
                           {"PlayerLeague", player.League},
                           {"AcademySeasonID", academyId},
                           {"SignatureMoveID", move.first},
                           {"CharacterID", moves.GetSignatureMoveConfig(move.first).CharacterItemId},
                           {"SignatureMoveUnlocked", before == -1},
                           {"SignatureMoveLevelBefore", before},
                           {"SignatureMoveLevelAfter", level}});
    });
}

// The price is left out, so this event has no EntryType or jackpot slot count.
void RudaraAnalytics::WheelStartScreenEntered(int64_t cooldownTime, const Wheel& wheel) {
  LogWheel("wheel:start-screen-entered", cooldownTime, wheel, false);
}

void RudaraAnalytics::WheelSkipped(int64_t cooldownTime, const Wheel& wheel, bool isTicketDiscarded) {
  LogWheel("wheel:spin-skipped", cooldownTime, wheel, false,
           json::Object({{"isTicketDiscarded", isTicketDiscarded}}));
}

void RudaraAnalytics::WheelSpinFinished(int64_t cooldownTime, const Wheel& wheel, bool isJackpot,
                                        const WheelPrize& prize) {
  // Copied into a string of its own because the lines below may replace or edit the id. The
  // categories exclude one another, so at most one of the changes applies, and other prizes keep
  // their id.
  std::string id(prize.Id);
  // Coins and gems are reported under the game's general currency reward ids, whatever id the
  // wheel gave the prize.
  if (prize.Category == "coins") id = metagame::RewardIds::kSoftCurrencyRewardId;
  if (prize.Category == "gems") id = metagame::RewardIds::kHardCurrencyRewardId;
  // Bag ids have their colons replaced, so "gold:3" is reported as "gold|3". Anyone comparing
  // PrizeID with a bag's own id has to allow for this.
  if (prize.Category == "bags") std::ranges::replace(id, ':', '|');
  LogWheel("wheel:spin-finished", cooldownTime, wheel, true,
           json::Object({{"IsJackpot", isJackpot},
                         {"PrizeID", id},
                         {"PrizeQuantity", prize.Quantity},
                         {"PrizeType", prize.Category}}));
}

void RudaraAnalytics::PremiumWheelPopUpShow(int64_t cooldownTime, const Wheel& wheel) {
  LogWheel("wheel:premium-daily-wheel-pop-up-show", cooldownTime, wheel, true);
}

void RudaraAnalytics::WheelPremiumWheelPopUpClosed(int64_t cooldownTime, const Wheel& wheel) {
  LogWheel("wheel:premium-daily-wheel-pop-up-closed", cooldownTime, wheel, true);
}

void RudaraAnalytics::WheelError(int64_t cooldownTime, const Wheel& wheel, std::string_view errorType) {
  // The event name is the same for all errors, so the cause can only be read from ErrorType.
  LogWheel("wheel:disconnected", cooldownTime, wheel, true, json::Object({{"ErrorType", errorType}}));
}

void RudaraAnalytics::WheelLeaveToMainHubAfterPremium(int64_t cooldownTime, const Wheel& wheel) {
  LogWheel("wheel:wheel-leave-main-hub", cooldownTime, wheel, false);
}

// The wallet amount and the cap are reported as passed, without a check that the cap was in fact
// reached.
void RudaraAnalytics::WildcardCapNudgeShown(const WildcardCapNudge& nudge, std::string_view boosterId,
                                            int32_t walletAmount, int32_t cap,
                                            std::string_view targetItemId) {
  Log("WildcardCapNudgeShown", [&](const PlayerFacts& player) {
    return Merge({WildcardCapKeys(nudge, player), json::Object({{"BoosterId", boosterId},
                                                                {"WalletAmount", walletAmount},
                                                                {"Cap", cap},
                                                                {"TargetItemId", targetItemId}})});
  });
}

void RudaraAnalytics::WildcardCapNudgeCtaClicked(const WildcardCapNudge& nudge,
                                                 std::string_view targetItemId) {
  Log("WildcardCapNudgeCtaClicked", [&](const PlayerFacts& player) {
    return Merge({WildcardCapKeys(nudge, player), json::Object({{"TargetItemId", targetItemId}})});
  });
}

// Has no TargetItemId, unlike the shown and clicked events; RunId and Origin are still there to
// match it with them.
void RudaraAnalytics::WildcardCapNudgeDismissed(const WildcardCapNudge& nudge) {
  Log("WildcardCapNudgeDismissed", [&](const PlayerFacts& player) { return WildcardCapKeys(nudge, player); });
}

// Takes the number of owned cards of the rarity in place of a target item, since no nudge is
// passed for this event.
void RudaraAnalytics::WildcardCapNudgeDeferred(metagame::ItemRarity rarity, std::string_view boosterId,
                                               int32_t walletAmount, int32_t cap,
                                               int32_t ownedCardsOfRarity) {
  Log("WildcardCapNudgeDeferred", [&](const PlayerFacts& player) {
    return Merge(
        {WildcardCapKeys(rarity, player), json::Object({{"BoosterId", boosterId},
                                                        {"WalletAmount", walletAmount},
                                                        {"Cap", cap},
                                                        {"OwnedCardsOfRarity", ownedCardsOfRarity}})});
  });
}

// Has the payload of the deferred event plus a Reason, which is the enum name in snake case.
// Renaming an enumerator would therefore change the reported text.
void RudaraAnalytics::WildcardCapNudgeSkipped(WildcardCapNudgeSkipReason reason, metagame::ItemRarity rarity,
                                              std::string_view boosterId, int32_t walletAmount, int32_t cap,
                                              int32_t ownedCardsOfRarity) {
  Log("WildcardCapNudgeSkipped", [&](const PlayerFacts& player) {
    return Merge(
        {WildcardCapKeys(rarity, player), json::Object({{"Reason", SnakeCase(core::Name(reason))},
                                                        {"BoosterId", boosterId},
                                                        {"WalletAmount", walletAmount},
                                                        {"Cap", cap},
                                                        {"OwnedCardsOfRarity", ownedCardsOfRarity}})});
  });
}

void RudaraAnalytics::WildcardCapTutorialStepReached(const WildcardCapNudge& nudge, std::string_view step,
                                                     std::string_view targetItemId) {
  // The event name lacks the "Reached" of the method name, so a search for one won't find the
  // other.
  Log("WildcardCapTutorialStep", [&](const PlayerFacts& player) {
    return Merge(
        {WildcardCapKeys(nudge, player), json::Object({{"Step", step}, {"TargetItemId", targetItemId}})});
  });
}

void RudaraAnalytics::WildcardCapTutorialCompleted(const WildcardCapNudge& nudge,
                                                   std::string_view targetItemId, int32_t stepsSeen) {
  Log("WildcardCapTutorialCompleted", [&](const PlayerFacts& player) {
    return Merge({WildcardCapKeys(nudge, player),
                  json::Object({{"TargetItemId", targetItemId}, {"StepsSeen", stepsSeen}})});
  });
}

// Reports both the step and the reason. The step is sent as passed, while the reason is converted
// to snake case.
void RudaraAnalytics::WildcardCapTutorialAbandoned(const WildcardCapNudge& nudge, std::string_view step,
                                                   WildcardCapTutorialAbandonReason reason) {
  Log("WildcardCapTutorialAbandoned", [&](const PlayerFacts& player) {
    return Merge({WildcardCapKeys(nudge, player),
                  json::Object({{"Step", step}, {"Reason", SnakeCase(core::Name(reason))}})});
  });
}

// Sent as a typed struct, so the player data comes from CreatePlayerInfo. The booster type goes
// out as its number, which means that reordering or renumbering the enum would change the meaning
// of the reported values.
void RudaraAnalytics::WildcardPopupSeen(match::BoosterType boosterType) {
  Send([&](const PlayerFacts& player) {
    return catalog::WildcardsPopUpSeen{.player_info = CreatePlayerInfo(player),
                                       .booster_type = static_cast<int64_t>(boosterType)};
  });
}

// The tour is supplied by the caller, not taken from PlayerFacts, so it can differ from the one in
// other events if the caller passes an older value.
void RudaraAnalytics::SendStarChampionSelectionScreen(std::string_view highestUnlockedTour,
                                                      std::string_view grandTourSeasonId) {
  Log("StarChampionSelectionScreen", [&] {
    return json::Object(
        {{"highestUnlockedTour", highestUnlockedTour}, {"grandTourSeasonId", grandTourSeasonId}});
  });
}

// Needs the prior champion's id from the caller, which therefore has to save it before applying
// the new selection.
void RudaraAnalytics::SendApplyStarChampionSelection(std::string_view priorStarChampionId,
                                                     std::string_view newStarChampionId,
                                                     std::string_view highestUnlockedTour,
                                                     std::string_view grandTourSeasonId) {
  Log("ApplyStarChampionSelection", [&] {
    return json::Object({{"priorStarChampionId", priorStarChampionId},
                         {"newStarChampionId", newStarChampionId},
                         {"highestUnlockedTour", highestUnlockedTour},
                         {"grandTourSeasonId", grandTourSeasonId}});
  });
}

void RudaraAnalytics::SendClickedOnChampionMainHub(std::string_view currentCharacterID) {
  Log("ClickedOnChampionMainHub", [&] { return json::Object({{"currentCharacterID", currentCharacterID}}); });
}

void RudaraAnalytics::SendClickedChampionTab(std::string_view currentCharacterID) {
  Log("ClickedChampionTab", [&] { return json::Object({{"currentCharacterID", currentCharacterID}}); });
}

// This event and the three after it have the same payload, the current champion and the one being
// looked at, and are told apart by name alone.
void RudaraAnalytics::SendClickedSelectChampionTab(std::string_view currentCharacterID,
                                                   std::string_view targetCharacterID) {
  Log("ClickedSelectChampionTab", [&] {
    return json::Object(
        {{"currentCharacterID", currentCharacterID}, {"targetCharacterID", targetCharacterID}});
  });
}

void RudaraAnalytics::SendClickedEquipmentChampionTab(std::string_view currentCharacterID,
                                                      std::string_view targetCharacterID) {
  Log("ClickedEquipmentChampionTab", [&] {
    return json::Object(
        {{"currentCharacterID", currentCharacterID}, {"targetCharacterID", targetCharacterID}});
  });
}

void RudaraAnalytics::SendClickedSelectInsideChampion(std::string_view currentCharacterID,
                                                      std::string_view targetCharacterID) {
  Log("ClickedSelectInsideChampion", [&] {
    return json::Object(
        {{"currentCharacterID", currentCharacterID}, {"targetCharacterID", targetCharacterID}});
  });
}

void RudaraAnalytics::SendClickedBackInsideChampion(std::string_view currentCharacterID,
                                                    std::string_view targetCharacterID) {
  Log("ClickedBackInsideChampion", [&] {
    return json::Object(
        {{"currentCharacterID", currentCharacterID}, {"targetCharacterID", targetCharacterID}});
  });
}

void RudaraAnalytics::SendWelcomeBackPopupShown(const WelcomeBackGifts& gifts) {
  Log("WelcomeBackPopupShown", [&] { return WelcomeBackKeys(gifts); });
}

void RudaraAnalytics::SendWelcomeBackPopupClosed(const WelcomeBackGifts& gifts) {
  Log("WelcomeBackPopupClosed", [&] { return WelcomeBackKeys(gifts); });
}

void RudaraAnalytics::SendAchievementUnlocked(std::string_view achievementID, std::string_view platform) {
  // The name mentions Game Center for every platform, so the Platform key is what tells them
  // apart.
  Log("GameCenterAchievementUnlocked", [&](const PlayerFacts& player) {
    return json::Object(
        {{"AchievementID", achievementID}, {"PublicPlayerID", player.PublicId}, {"Platform", platform}});
  });
}

void RudaraAnalytics::SendGameStatsReported(const TextMap& stats) {
  Log("GameStatsReported", [&](const PlayerFacts& player) {
    // The stats are added at the top level beside PublicPlayerID, so no stat should use that name.
    // An empty map still sends an event, with only the player's id.
    json::Value event = json::Object({{"PublicPlayerID", player.PublicId}});
    for (const auto& [name, value] : stats) event.Set(name, value);
    return event;
  });
}

}  // namespace analytics
