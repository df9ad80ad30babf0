#include "analytics/reporting.h"
#include "metagame/model/items/metagame_item_info.h"
#include "metagame/model/rewards/bag_item_prize.h"

namespace analytics {

json::Value BattlePassKeys(const PlayerFacts& player) {
  return json::Object({{"PlayerHardCurrency", player.Gems},
                       {"PlayerSoftCurrency", player.Coins},
                       {"HighestUnlockedTour", player.HighestTour},
                       {"IsSubscriber", player.IsSubscriber},
                       {"LastMilestoneUnlocked", player.LastMilestoneUnlocked},
                       {"LastMilestoneClaimed", player.LastMilestoneClaimed}});
}

static json::Value ChampionBadgeKeys(const ChampionBadge& badge) {
  return json::Object(
      {{"BadgeLevel", badge.Level}, {"ABTestGroup", badge.ABTestGroup}, {"TourId", badge.TourId}});
}

// "ClosedCardInfo" gives "closed_card_info", a value without a name "unknown".
static std::string SnakeCase(std::string_view name) {
  std::string text;
  for (const char c : name) {
    if (std::isupper(static_cast<unsigned char>(c)) && !text.empty()) text += '_';
    text += static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
  }
  return text.empty() ? "unknown" : text;
}

static json::Value WildcardCapKeys(metagame::ItemRarity rarity, const PlayerFacts& player) {
  return json::Object({{"Rarity", SnakeCase(core::Name(rarity))},
                       {"HighestUnlockedTour", player.HighestTour},
                       {"TotalTrophies", player.Trophies}});
}
static json::Value WildcardCapKeys(const WildcardCapNudge& nudge, const PlayerFacts& player) {
  return Merge({WildcardCapKeys(nudge.Rarity, player),
                json::Object({{"Origin", SnakeCase(core::Name(nudge.Origin))}, {"RunId", nudge.RunId}})});
}

static json::Value WelcomeBackKeys(const WelcomeBackGifts& gifts) {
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

void RudaraAnalytics::QuestsShow(metagame::QuestType) {}

void RudaraAnalytics::QuestsProgress(const metagame::Quest&, int32_t) {}

void RudaraAnalytics::QuestCompletion(const metagame::Quest&) {}

void RudaraAnalytics::QuestsClaimReward(const metagame::Quest&) {}

void RudaraAnalytics::ShowQuests() {}

void RudaraAnalytics::QuestNavigationClicked(const metagame::Quest&, std::string_view, std::string_view) {}

void RudaraAnalytics::PointsBagNavigationClicked(int32_t, int32_t, std::string_view, std::string_view) {}

void RudaraAnalytics::BattlePassProgress(EnumName, int32_t, int32_t, int32_t, bool) {}

void RudaraAnalytics::EnteredBattlePassScreen() {}

void RudaraAnalytics::ClickedBattlePassTab(std::string_view tab) {
  Log("ClickedBattlePassTab", [&](const PlayerFacts& player) {
    return Merge({BattlePassKeys(player), json::Object({{"Tab", tab}})});
  });
}

void RudaraAnalytics::BattlePassClaimPrize(const metagame::PackReward&) {}

void RudaraAnalytics::ChampionBadgeReceived(const ChampionBadge& badge, std::string_view location) {
  Log("ChampionBadgeReceived", [&] {
    return Merge({ChampionBadgeKeys(badge), json::Object({{"Location", location}})});
  });
}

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

std::string RudaraAnalytics::ChampionBadgePopupOpened(const metagame::PurchasePackData*, const ChampionBadge&,
                                                      std::string_view) {
  return {};
}

void RudaraAnalytics::ChampionBadgeLastChanceSeen(const ChampionBadge& badge) {
  Log("ChampionBadgeLastChanceSeen", [&] { return ChampionBadgeKeys(badge); });
}

void RudaraAnalytics::ChampionBadgeLastChanceLost(const ChampionBadge& badge) {
  Log("ChampionBadgeLastChanceLost", [&] { return ChampionBadgeKeys(badge); });
}

void RudaraAnalytics::EnterGachaMainScreenEvent(bool) {}

void RudaraAnalytics::GachaTicketsButtonClickedEvent(bool) {}

void RudaraAnalytics::GachaTicketsBundlePopUpSeenEvent() {}

void RudaraAnalytics::PlayGachaButtonClickedEvent() {}

void RudaraAnalytics::GachaFinishedEvent(const metagame::DrawGachaPrizeResult&, int32_t, int32_t, int32_t) {}

void RudaraAnalytics::SignatureMoveLevelVar(const metagame::PackReward&) {}

void RudaraAnalytics::WheelStartScreenEntered(int64_t, const Wheel&) {}

void RudaraAnalytics::WheelSkipped(int64_t, const Wheel&, bool) {}

void RudaraAnalytics::WheelSpinFinished(int64_t, const Wheel&, bool, const WheelPrize&) {}

void RudaraAnalytics::PremiumWheelPopUpShow(int64_t, const Wheel&) {}

void RudaraAnalytics::WheelPremiumWheelPopUpClosed(int64_t, const Wheel&) {}

void RudaraAnalytics::WheelError(int64_t, const Wheel&, std::string_view) {}

void RudaraAnalytics::WheelLeaveToMainHubAfterPremium(int64_t, const Wheel&) {}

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

void RudaraAnalytics::WildcardCapNudgeDismissed(const WildcardCapNudge& nudge) {
  Log("WildcardCapNudgeDismissed", [&](const PlayerFacts& player) { return WildcardCapKeys(nudge, player); });
}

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

void RudaraAnalytics::WildcardCapTutorialAbandoned(const WildcardCapNudge& nudge, std::string_view step,
                                                   WildcardCapTutorialAbandonReason reason) {
  Log("WildcardCapTutorialAbandoned", [&](const PlayerFacts& player) {
    return Merge({WildcardCapKeys(nudge, player),
                  json::Object({{"Step", step}, {"Reason", SnakeCase(core::Name(reason))}})});
  });
}

void RudaraAnalytics::WildcardPopupSeen(match::BoosterType) {}

void RudaraAnalytics::SendStarChampionSelectionScreen(std::string_view highestUnlockedTour,
                                                      std::string_view grandTourSeasonId) {
  Log("StarChampionSelectionScreen", [&] {
    return json::Object(
        {{"highestUnlockedTour", highestUnlockedTour}, {"grandTourSeasonId", grandTourSeasonId}});
  });
}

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

}  // namespace analytics
