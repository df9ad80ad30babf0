/*
 * Turns menu taps, tab openings and deep links into analytics records. Most methods pass Log an
 * event name and, when there is data, a lambda that builds the JSON keys; the tab events start
 * from one shared block of player balances and merge their own keys into it. The main hub widget
 * goes through Send instead, as a typed catalog message. The lambdas capture arguments by
 * reference, so they are valid only until the reporting method returns.
 */
#include "analytics/catalog/main_hub_widget_clicked.h"
#include "analytics/reporting.h"

namespace analytics {

// The caller chooses the key that holds the place: tabs use "Location", while news and claim pages
// use "Path". TabKeys("Path", "a/b", player) gives {"Path": "a/b"} plus the four player values, so
// a change here alters every event built on it.
static json::Value TabKeys(const char* key, std::string_view place, const PlayerFacts& player) {
  return json::Object({{key, place},
                       {"PlayerTrophies", player.Trophies},
                       {"PlayerHardCurrency", player.Gems},
                       {"PlayerSoftCurrency", player.Coins},
                       {"PlayerLeague", player.League}});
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
    // One copy of the collection feeds all four bag values, so they describe the same moment.
    const PlayerCollection owned = Collection();
    return Merge({TabKeys("Location", location, player),
                  json::Object({{"AvailableFreeBags", owned.FreeBags},
                                {"NumberOfWinsToGetVictoryBag", owned.PointsToVictoryBag},
                                {"HasAnyBagBeingOpened", owned.IsBagOpening},
                                {"BagSlotsAvailable", owned.EmptyBagSlots}})});
  });
}

// The recorded name is "EnteredSocialTab", not the method name. The events, inbox, news and claim
// methods differ from their event strings in the same way, so search by the string.
void RudaraAnalytics::ClickedSocial(std::string_view location) {
  Log("EnteredSocialTab", [&](const PlayerFacts& player) { return TabKeys("Location", location, player); });
}

void RudaraAnalytics::ClickedEvents(std::string_view location, bool hasAvailableTournament,
                                    bool hasSignedTournament, std::optional<int64_t> secondsRemaining) {
  Log("EnteredEventsTab", [&](const PlayerFacts& player) {
    json::Value keys = TabKeys("Location", location, player);
    // This is the one tab event without the league. It is dropped from the local object, which is
    // why keys is not const and the shared block stays intact for the others.
    keys.Remove("PlayerLeague");
    // SecondsRemaining stays in the record even when the optional is empty; OrNull supplies the
    // value for that case.
    return Merge({keys, json::Object({{"HasAvailableTournament", hasAvailableTournament},
                                      {"HasSignedTournament", hasSignedTournament},
                                      {"SecondsRemaining", OrNull(secondsRemaining)}})});
  });
}

void RudaraAnalytics::ClickedDeck(std::string_view location, int32_t deckPower) {
  // The inventory text is built inside the lambda, so its cost arises only when Log runs it.
  Log("ClickedDeck", [&](const PlayerFacts& player) {
    return Merge(
        {TabKeys("Location", location, player),
         json::Object({{"PlayerCards", StringfyInventory(Collection())}, {"DeckPower", deckPower}})});
  });
}

void RudaraAnalytics::ClickedInbox(std::string_view location) {
  Log("EnteredNewsTab", [&](const PlayerFacts& player) { return TabKeys("Location", location, player); });
}

void RudaraAnalytics::ClickedNews(std::string_view path) {
  Log("OpenedNews", [&](const PlayerFacts& player) { return TabKeys("Path", path, player); });
}

void RudaraAnalytics::ClickedClaim(std::string_view path) {
  Log("OpenedClaim", [&](const PlayerFacts& player) { return TabKeys("Path", path, player); });
}

void RudaraAnalytics::EnteredInboxPopup(int32_t unreadCount) {
  Log("EnteredInboxPopup", [&] { return json::Object({{"UnreadCount", unreadCount}}); });
}

void RudaraAnalytics::ClickedDialogs(std::string_view location, std::string_view prizeKind,
                                     int32_t prizePosition) {
  // The player part comes from BattlePassKeys here, so these records do not have the same player
  // keys as the tab events.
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
    // Each text is copied into a std::string so the message owns it and does not depend on the
    // widget's lifetime. Designated initializers must follow the declaration order of the
    // message's fields, so reordering them stops compilation.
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

void RudaraAnalytics::OpenedPromotionalDeepLink(std::string_view url) {
  logging::Debug("Sending event for Deeplink of promotional event! URL={url}", {url});
  Log("PromoDeeplink", [&] { return json::Object({{"DeepLinkURL", url}}); });
}

void RudaraAnalytics::SendDeepLinkNavigationExecuted(std::string_view category, std::string_view target) {
  Log("DeepLinkNavigationExecuted", [&](const PlayerFacts& player) {
    return json::Object({{"Category", category}, {"Target", target}, {"PublicPlayerID", player.PublicId}});
  });
}

// Repeats the three keys of the executed event and adds the error type and message, so both
// outcomes can be compared by Category and Target.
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

}  // namespace analytics
