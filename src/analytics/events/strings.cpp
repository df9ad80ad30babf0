/*
 * Builds and logs the events about racket strings: equipping one, running out, the offers that
 * follow, and low or empty stock. Static helpers return groups of JSON keys, and the Send methods
 * merge them inside a lambda handed to Log, which supplies the PlayerFacts. Those lambdas capture
 * the string_view parameters by reference, so they are valid only while the Send call is still
 * running. Card inventories are taken from Collection() when the lambda runs, so the state of the
 * collection at that moment decides what is reported.
 */
#include "analytics/reporting.h"

namespace analytics {

// An empty location leaves the Location key out altogether instead of sending an empty string;
// StringsLeftKeys relies on this.
json::Value BalanceKeys(std::string_view location, const PlayerFacts& player) {
  json::Value keys = json::Object({{"PlayerHardCurrency", player.Gems},
                                   {"PlayerSoftCurrency", player.Coins},
                                   {"HighestUnlockedTour", player.HighestTourId}});
  if (!location.empty()) keys.Set("Location", location);
  return keys;
}

// The player's cards before and after gaining racket strings, and the strings gained.
static json::Value GainKeys(const PlayerCollection& owned, const metagame::BagItemPrize& gained) {
  // Wraps the single prize as a one-element span, since the Stringfy helpers take a list. The span
  // only points at gained and must not outlive it.
  const std::span<const metagame::BagItemPrize> prizes(&gained, 1);
  // The owned collection must already contain the prize, because it is reported unchanged as
  // PlayerCardsAfter and the earlier state is worked back from it. With 30 of a string owned after
  // gaining 10, PlayerCards stands for 20 and PlayerCardsAfter for 30.
  return json::Object({{"PlayerCards", StringfyInventoryBefore(owned, prizes)},
                       {"Delta", StringfyCards(prizes)},
                       {"PlayerCardsAfter", StringfyInventory(owned)}});
}

static json::Value NoStringsKeys(std::string_view location, std::string_view ranOutId,
                                 std::string_view recommendedId, const PlayerFacts& player,
                                 const PlayerCollection& owned) {
  return Merge({BalanceKeys(location, player), json::Object({{"PlayerCards", StringfyInventory(owned)},
                                                             {"RanOutString", ranOutId},
                                                             {"RecommendedString", recommendedId}})});
}

static json::Value StringsLeftKeys(const PlayerFacts& player, const PlayerCollection& owned) {
  return Merge({BalanceKeys({}, player), json::Object({{"PlayerCards", StringfyInventory(owned)}})});
}

void RudaraAnalytics::SendMatchmakingStringEquipped(std::string_view equippedStringId,
                                                    std::string_view previousStringId, bool hasStringFilter,
                                                    std::string_view location) {
  Log("MatchmakingStringEquipped", [&](const PlayerFacts& player) {
    // Location is fixed to Matchmaking here; the caller's location goes out separately as
    // EquippedStringLocation.
    return Merge({BalanceKeys("Matchmaking", player), json::Object({{"EquippedStringId", equippedStringId},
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
    // Does not reuse NoStringsKeys, because PlayerCards must here be the inventory before the
    // purchase, which GainKeys works out. Call this once the purchased pack is in the collection.
    return Merge({BalanceKeys(location, player), json::Object({{"PriceHard", gems}}),
                  GainKeys(Collection(), {std::string(purchasedId), purchasedPackQuantity}),
                  json::Object({{"RanOutString", ranOutId}, {"RecommendedString", recommendedId}})});
  });
}

void RudaraAnalytics::SendFreeStringsBannerShow(std::string_view location, std::string_view itemId,
                                                int32_t itemQuantity) {
  Log("FreeStringsBannerShow", [&](const PlayerFacts& player) {
    // Nothing has been granted when the banner is shown, so PlayerCards is the current inventory.
    // Content joins id and quantity, so 5 of an item called nylon gives nylon:5.
    return Merge({BalanceKeys(location, player),
                  json::Object({{"PlayerCards", StringfyInventory(Collection())},
                                {"Content", std::string(itemId) + ":" + std::to_string(itemQuantity)}})});
  });
}

void RudaraAnalytics::SendFreeStringsBannerClick(std::string_view location, std::string_view itemId,
                                                 int32_t itemQuantity) {
  Log("FreeStringsBannerClick", [&](const PlayerFacts& player) {
    // The free strings must already be in the collection, as GainKeys requires. Its Delta text is
    // sent a second time as Content, the key the show event also uses.
    const json::Value gain = GainKeys(Collection(), {std::string(itemId), itemQuantity});
    return Merge({BalanceKeys(location, player), gain, json::Object({{"Content", gain["Delta"]}})});
  });
}

// Checks no threshold itself: the caller decides when stock is low enough. This event and the two
// below carry the same keys and differ only in name.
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

}  // namespace analytics
