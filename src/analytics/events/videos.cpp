#include "analytics/reporting.h"

namespace analytics {

static json::Value FreeRewardVideoKeys(const PlayerFacts& player) {
  return json::Object({{"HighestUnlockedTour", player.HighestTourId},
                       {"TotalTrophies", player.Trophies},
                       {"PlayerHardCurrency", player.Gems},
                       {"PlayerSoftCurrency", player.Coins}});
}

void RudaraAnalytics::AdRewardedPlacementCreationStart(std::string_view placement) {
  Log("ads:rewarded_placement_creation_start", [&] { return json::Object({{"placement", placement}}); });
}

void RudaraAnalytics::AdRewardedPlacementCreationSuccess(std::string_view placement) {
  Log("ads:rewarded_placement_creation_success", [&] { return json::Object({{"placement", placement}}); });
}

void RudaraAnalytics::AdButtonImpression(std::string_view source, std::string_view context) {
  Log("AdButtonImpression", [&] { return json::Object({{"Source", source}, {"Context", context}}); });
}

void RudaraAnalytics::AdPrizesUpdateFailed(std::string_view source, std::string_view code,
                                           std::string_view message) {
  Log("AdPrizesUpdateFailed", [&] {
    return json::Object({{"Source", source}, {"Code", code}, {"Message", message}});
  });
}

void RudaraAnalytics::AdsViewingError(std::string_view context, std::string_view code,
                                      std::string_view error) {
  Log("AdsViewingError", [&] {
    return json::Object({{"Context", context}, {"Code", code}, {"Error", error}});
  });
}

void RudaraAnalytics::InGameAdImpression(std::string_view provider, std::string_view placement) {
  Log("ads:impression", [&] {
    return json::Object(
        {{"provider", provider}, {"type", "in_game"}, {"provider_placement_id", placement}, {"isRTB", 0}});
  });
}

void RudaraAnalytics::InGameAdEmpty(std::string_view provider, std::string_view placement) {
  Log("ads:empty", [&] {
    return json::Object({{"provider", provider}, {"type", "in_game"}, {"provider_placement_id", placement}});
  });
}

void RudaraAnalytics::SendRewardedVideoAdUnavailable() { Log("RewardedVideoAdUnavailable"); }

void RudaraAnalytics::SendOfferwallShow(std::string_view publicPlayerID, std::string_view placementName) {
  Log("OfferwallShow", [&] {
    return json::Object({{"publicPlayerID", publicPlayerID}, {"placementName", placementName}});
  });
}

void RudaraAnalytics::SendOfferwallDismiss(std::string_view publicPlayerID, std::string_view placementName) {
  Log("OfferwallDismiss", [&] {
    return json::Object({{"publicPlayerID", publicPlayerID}, {"placementName", placementName}});
  });
}

void RudaraAnalytics::ClickedGetFreeCoins() {
  Log("ClickedGetFreeCoins", [&](const PlayerFacts& player) { return FreeRewardVideoKeys(player); });
}

void RudaraAnalytics::ClickedGetFreeStrings() {
  Log("ClickedGetFreeStrings", [&](const PlayerFacts& player) { return FreeRewardVideoKeys(player); });
}

void RudaraAnalytics::ClickedGetWidgetFreeReward() {
  Log("ClickedGetWidgetFreeReward", [&](const PlayerFacts& player) { return FreeRewardVideoKeys(player); });
}

void RudaraAnalytics::SendWidgetFreeRewardBannerShow(std::string_view location, std::string_view lootType,
                                                     std::string_view lootId, int32_t lootQuantity) {
  Log("WidgetFreeRewardBannerShow", [&](const PlayerFacts& player) {
    return Merge(
        {BalanceKeys(location, player),
         json::Object({{"LootType", lootType}, {"LootId", lootId}, {"LootQuantity", lootQuantity}})});
  });
}

void RudaraAnalytics::SendWidgetFreeRewardBannerClick(std::string_view location, std::string_view lootType,
                                                      std::string_view lootId, int32_t lootQuantity) {
  Log("WidgetFreeRewardBannerClick", [&](const PlayerFacts& player) {
    return Merge(
        {BalanceKeys(location, player),
         json::Object({{"LootType", lootType}, {"LootId", lootId}, {"LootQuantity", lootQuantity}})});
  });
}

}  // namespace analytics
