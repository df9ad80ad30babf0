#include "analytics/catalog/main_hub_widget_clicked.h"
#include "analytics/reporting.h"

namespace analytics {

static json::Value FreeRewardVideoKeys(const PlayerFacts& player) {
  return json::Object({{"HighestUnlockedTour", player.HighestTourId},
                       {"TotalTrophies", player.Trophies},
                       {"PlayerHardCurrency", player.Gems},
                       {"PlayerSoftCurrency", player.Coins}});
}

static json::Value StringsKeys(std::string_view location, const PlayerFacts& player) {
  json::Value keys = json::Object({{"PlayerHardCurrency", player.Gems},
                                   {"PlayerSoftCurrency", player.Coins},
                                   {"HighestUnlockedTour", player.HighestTourId}});
  if (!location.empty()) keys.Set("Location", location);
  return keys;
}

static json::Value TabKeys(std::string_view location, const PlayerFacts& player) {
  return json::Object({{"Location", location},
                       {"PlayerTrophies", player.Trophies},
                       {"PlayerHardCurrency", player.Gems},
                       {"PlayerSoftCurrency", player.Coins},
                       {"PlayerLeague", player.League}});
}

// What an offer of strings has given, or would give.
static json::Value GainKeys(const PlayerCollection& owned, const metagame::BagItemPrize& gained) {
  const std::span<const metagame::BagItemPrize> prizes(&gained, 1);
  return json::Object({{"PlayerCards", StringfyInventoryBefore(owned, prizes)},
                       {"Delta", StringfyCards(prizes)},
                       {"PlayerCardsAfter", StringfyInventory(owned)}});
}

static json::Value NoStringsKeys(std::string_view location, std::string_view ranOutId,
                                 std::string_view recommendedId, const PlayerFacts& player,
                                 const PlayerCollection& owned) {
  return Merge({StringsKeys(location, player), json::Object({{"PlayerCards", StringfyInventory(owned)},
                                                             {"RanOutString", ranOutId},
                                                             {"RecommendedString", recommendedId}})});
}

static json::Value StringsLeftKeys(const PlayerFacts& player, const PlayerCollection& owned) {
  return Merge({StringsKeys({}, player), json::Object({{"PlayerCards", StringfyInventory(owned)}})});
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
        {StringsKeys(location, player),
         json::Object({{"LootType", lootType}, {"LootId", lootId}, {"LootQuantity", lootQuantity}})});
  });
}

void RudaraAnalytics::SendWidgetFreeRewardBannerClick(std::string_view location, std::string_view lootType,
                                                      std::string_view lootId, int32_t lootQuantity) {
  Log("WidgetFreeRewardBannerClick", [&](const PlayerFacts& player) {
    return Merge(
        {StringsKeys(location, player),
         json::Object({{"LootType", lootType}, {"LootId", lootId}, {"LootQuantity", lootQuantity}})});
  });
}

void RudaraAnalytics::SendMatchmakingStringEquipped(std::string_view equippedStringId,
                                                    std::string_view previousStringId, bool hasStringFilter,
                                                    std::string_view location) {
  Log("MatchmakingStringEquipped", [&](const PlayerFacts& player) {
    return Merge({StringsKeys("Matchmaking", player), json::Object({{"EquippedStringId", equippedStringId},
                                                                    {"PreviousStringId", previousStringId},
                                                                    {"HasStringFilter", hasStringFilter},
                                                                    {"EquippedStringLocation", location}})});
  });
}

void RudaraAnalytics::SendNoStringsPopUpShow(std::string_view location, std::string_view ranOutId,
                                             std::string_view recommendedId) {
  Log("NoStringsPopUpShow", [&](const PlayerFacts& player) {
    return NoStringsKeys(location, ranOutId, recommendedId, player, Collection());
  });
}

void RudaraAnalytics::SendNoStringsPopUpClose(std::string_view location, std::string_view ranOutId,
                                              std::string_view recommendedId) {
  Log("NoStringsPopUpClose", [&](const PlayerFacts& player) {
    return NoStringsKeys(location, ranOutId, recommendedId, player, Collection());
  });
}

void RudaraAnalytics::SendNoStringsPopUpClick(std::string_view location, int32_t gems,
                                              std::string_view purchasedId, int32_t purchasedPackQuantity,
                                              std::string_view ranOutId, std::string_view recommendedId) {
  Log("NoStringsPopUpClick", [&](const PlayerFacts& player) {
    return Merge({StringsKeys(location, player), json::Object({{"PriceHard", gems}}),
                  GainKeys(Collection(), {std::string(purchasedId), purchasedPackQuantity}),
                  json::Object({{"RanOutString", ranOutId}, {"RecommendedString", recommendedId}})});
  });
}

void RudaraAnalytics::SendFreeStringsBannerShow(std::string_view location, std::string_view itemId,
                                                int32_t itemQuantity) {
  Log("FreeStringsBannerShow", [&](const PlayerFacts& player) {
    return Merge({StringsKeys(location, player),
                  json::Object({{"PlayerCards", StringfyInventory(Collection())},
                                {"Content", std::string(itemId) + ":" + std::to_string(itemQuantity)}})});
  });
}

void RudaraAnalytics::SendFreeStringsBannerClick(std::string_view location, std::string_view itemId,
                                                 int32_t itemQuantity) {
  Log("FreeStringsBannerClick", [&](const PlayerFacts& player) {
    const json::Value gain = GainKeys(Collection(), {std::string(itemId), itemQuantity});
    return Merge({StringsKeys(location, player), gain, json::Object({{"Content", gain["Delta"]}})});
  });
}

void RudaraAnalytics::SendNylonStringsThreshold() {
  Log("NylonStringsThreshold",
      [&](const PlayerFacts& player) { return StringsLeftKeys(player, Collection()); });
}

void RudaraAnalytics::SendTotalStringsThreshold() {
  Log("TotalStringsThreshold",
      [&](const PlayerFacts& player) { return StringsLeftKeys(player, Collection()); });
}

void RudaraAnalytics::SendPlayerHasNoStrings() {
  Log("PlayerHasNoStrings", [&](const PlayerFacts& player) { return StringsLeftKeys(player, Collection()); });
}

void RudaraAnalytics::PriorityPopUpShown(std::string_view name, EnumName trigger, bool isForced) {
  Log("PopUpShown", [&] {
    return json::Object({{"popup_name", name}, {"trigger", trigger}, {"is_forced", isForced}});
  });
}

void RudaraAnalytics::PopUpInteraction(std::string_view name, std::string_view action) {
  Log("PopUpInteraction", [&] { return json::Object({{"popup_name", name}, {"action", action}}); });
}

void RudaraAnalytics::ShowRatingPopUp(std::string_view location, int32_t victories) {
  Log("ShowRatingPopUp", [&] { return json::Object({{"Location", location}, {"Victories", victories}}); });
}

void RudaraAnalytics::ClickedRatingPopUp(bool pressedYes) {
  Log("ClickedRatingPopUp", [&] { return json::Object({{"PressedYes", pressedYes}}); });
}

void RudaraAnalytics::SendBackButtonQuit() { Log("BackButtonQuit"); }

void RudaraAnalytics::SendWhatsNewNotificationButtonShown(std::string_view newsPath) {
  Log("WhatsNewNotificationButtonShown", [&] {
    return json::Object({{"NewsPath", newsPath}, {"Locale", Locale()}});
  });
}

void RudaraAnalytics::SendWhatsNewNotificationButtonPressed(std::string_view newsPath) {
  Log("WhatsNewNotificationButtonPressed", [&] {
    return json::Object({{"NewsPath", newsPath}, {"Locale", Locale()}});
  });
}

void RudaraAnalytics::ClickedHome(std::string_view location) {
  Log("ClickedHome", [&](const PlayerFacts& player) {
    const PlayerCollection owned = Collection();
    return Merge(
        {TabKeys(location, player), json::Object({{"AvailableFreeBags", owned.FreeBags},
                                                  {"NumberOfWinsToGetVictoryBag", owned.PointsToVictoryBag},
                                                  {"HasAnyBagBeingOpened", owned.IsBagOpening},
                                                  {"BagSlotsAvailable", owned.EmptyBagSlots}})});
  });
}

void RudaraAnalytics::ClickedSocial(std::string_view location) {
  Log("EnteredSocialTab", [&](const PlayerFacts& player) { return TabKeys(location, player); });
}

void RudaraAnalytics::ClickedEvents(std::string_view location, bool hasAvailableTournament,
                                    bool hasSignedTournament, std::optional<int64_t> secondsRemaining) {
  Log("EnteredEventsTab", [&](const PlayerFacts& player) {
    json::Value keys = TabKeys(location, player);
    keys.Remove("PlayerLeague");
    return Merge({keys, json::Object({{"HasAvailableTournament", hasAvailableTournament},
                                      {"HasSignedTournament", hasSignedTournament},
                                      {"SecondsRemaining", OrNull(secondsRemaining)}})});
  });
}

void RudaraAnalytics::ClickedDeck(std::string_view location, int32_t deckPower) {
  Log("ClickedDeck", [&](const PlayerFacts& player) {
    return Merge({TabKeys(location, player), json::Object({{"PlayerCards", StringfyInventory(Collection())},
                                                           {"DeckPower", deckPower}})});
  });
}

void RudaraAnalytics::ClickedInbox(std::string_view location) {
  Log("EnteredNewsTab", [&](const PlayerFacts& player) { return TabKeys(location, player); });
}

void RudaraAnalytics::ClickedNews(std::string_view path) {
  Log("OpenedNews", [&](const PlayerFacts& player) {
    return json::Object({{"Path", path},
                         {"PlayerTrophies", player.Trophies},
                         {"PlayerHardCurrency", player.Gems},
                         {"PlayerSoftCurrency", player.Coins},
                         {"PlayerLeague", player.League}});
  });
}

void RudaraAnalytics::ClickedClaim(std::string_view path) {
  Log("OpenedClaim", [&](const PlayerFacts& player) {
    return json::Object({{"Path", path},
                         {"PlayerTrophies", player.Trophies},
                         {"PlayerHardCurrency", player.Gems},
                         {"PlayerSoftCurrency", player.Coins},
                         {"PlayerLeague", player.League}});
  });
}

void RudaraAnalytics::EnteredInboxPopup(int32_t unreadCount) {
  Log("EnteredInboxPopup", [&] { return json::Object({{"UnreadCount", unreadCount}}); });
}

void RudaraAnalytics::ClickedDialogs(std::string_view location, std::string_view prizeKind,
                                     int32_t prizePosition) {
  Log("ClickedDialogs", [&](const PlayerFacts& player) {
    return Merge(
        {BattlePassKeys(player),
         json::Object({{"Prize", prizeKind}, {"PrizePosition", prizePosition}, {"Location", location}})});
  });
}

void RudaraAnalytics::ClickedCenterMainMenu() { Log("ClickedCenterMainMenu"); }

void RudaraAnalytics::ClickedEnterBattleLog() { Log("ClickedEnterBattleLog"); }

void RudaraAnalytics::ClickedCloseBattleLog() { Log("ClickedCloseBattleLog"); }

void RudaraAnalytics::PressedMainHubWidget(const MainHubWidget& widget) {
  Send([&](const PlayerFacts& player) {
    return catalog::HomeScreenClick{.player_info = CreatePlayerInfo(player),
                                    .widget_name = std::string(widget.Name),
                                    .player_max_tour = widget.PlayerMaxTour,
                                    .widget_state = std::string(widget.State),
                                    .widget_notification_badge = std::string(widget.NotificationBadge),
                                    .widget_order_rank = widget.OrderRank,
                                    .widget_text = std::string(widget.Text),
                                    .widget_progress_bar = widget.ProgressBar};
  });
}

void RudaraAnalytics::ReplaySaw(std::string_view replayId) {
  Log("ReplaySaw", [&] { return json::Object({{"ReplayId", replayId}}); });
}

void RudaraAnalytics::ReplayShared(std::string_view replayId, std::string_view channel) {
  Log("ReplayShared", [&] { return json::Object({{"ReplayId", replayId}, {"Channel", channel}}); });
}

void RudaraAnalytics::ReplayEnded(int32_t amountOfWrongRallies, bool hasFinished, std::string_view matchId,
                                  std::string_view matchType) {
  Log("ReplayEnded", [&] {
    return json::Object({{"amountOfWrongRallies", amountOfWrongRallies},
                         {"hasFinished", hasFinished},
                         {"matchId", matchId},
                         {"matchType", matchType}});
  });
}

void RudaraAnalytics::OpenedPromotionalDeepLink(std::string_view url) {
  logging::Debug("Sending event for Deeplink of promotional event! URL={url}", {url});
  Log("PromoDeeplink", [&] { return json::Object({{"DeepLinkURL", url}}); });
}

void RudaraAnalytics::SendDeepLinkNavigationExecuted(std::string_view category, std::string_view target) {
  Log("DeepLinkNavigationExecuted", [&](const PlayerFacts& player) {
    return json::Object({{"Category", category}, {"Target", target}, {"PublicPlayerID", player.PublicId}});
  });
}

void RudaraAnalytics::SendDeepLinkNavigationFailed(std::string_view category, std::string_view target,
                                                   std::string_view errorType,
                                                   std::string_view errorMessage) {
  Log("DeepLinkNavigationFailed", [&](const PlayerFacts& player) {
    return json::Object({{"Category", category},
                         {"Target", target},
                         {"ErrorType", errorType},
                         {"ErrorMessage", errorMessage},
                         {"PublicPlayerID", player.PublicId}});
  });
}

void RudaraAnalytics::SendAchievementUnlocked(std::string_view achievementID, std::string_view platform) {
  Log("GameCenterAchievementUnlocked", [&](const PlayerFacts& player) {
    return json::Object(
        {{"AchievementID", achievementID}, {"PublicPlayerID", player.PublicId}, {"Platform", platform}});
  });
}

void RudaraAnalytics::SendGameStatsReported(const TextMap& stats) {
  Log("GameStatsReported", [&](const PlayerFacts& player) {
    json::Value event = json::Object({{"PublicPlayerID", player.PublicId}});
    for (const auto& [name, value] : stats) event.Set(name, value);
    return event;
  });
}

}  // namespace analytics
