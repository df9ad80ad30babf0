/*
 * Builds the parameters of events about cards, skins, copied decks and deck recommendations, and
 * hands them to Log under a fixed event name. Each method passes a lambda that returns a JSON
 * object; one that needs player-wide values takes a PlayerFacts argument, and one that needs card
 * counts or levels fetches a PlayerCollection itself. The lambdas capture the arguments by
 * reference, string views and spans included, so Log has to run them before the method returns.
 * The session id in the recommendation events ties the opening, tab views, taps and close of one
 * visit together.
 */
#include "analytics/reporting.h"
#include "engine/core/text.h"
#include "metagame/model/items/item_config_collection.h"

namespace analytics {

// Rounds to one decimal, halves to even.
static double Rounded(double seconds) { return std::nearbyint(seconds * 10) / 10; }

// ShowCardInfo and ShowCompareCardInfo both describe the viewed card through this helper, which
// keeps it under the same three keys in either case.
static json::Value CardKeys(const metagame::PlayerItemInfo& card) {
  return json::Object({{"CardName", card.ItemId}, {"Quantity", card.CopiesOwned}, {"CardLevel", card.Level}});
}

// Supplies the four keys shared by the open, tab, tap, equip, popup and close events. The tour
// comes from the player facts and the other three from the context, so callers must pass the same
// context throughout a visit for its events to join up.
static json::Value RecommendationKeys(const DeckRecommendationAnalyticsContext& context,
                                      const PlayerFacts& player) {
  return json::Object({{"DeckRecommendationSessionId", context.SessionId},
                       {"Source", context.Source},
                       {"CharacterID", context.CharacterId},
                       {"HighestUnlockedTour", player.HighestTour}});
}

// Logs under the same event name as ShowCardInfo. The additional CurrentCard keys tell a
// comparison from a plain view, so their names must stay different from those in CardKeys.
void RudaraAnalytics::ShowCompareCardInfo(std::string_view itemId, std::string_view currentItemId) {
  Log("ShowCardInfo", [&] {
    // One collection serves both lookups, so the two cards are read from the same state.
    const PlayerCollection owned = Collection();
    const metagame::PlayerItemInfo current = owned.Card(currentItemId);
    return Merge({json::Object({{"CurrentCardName", currentItemId},
                                {"CurrentCardQuantity", current.CopiesOwned},
                                {"CurrentCardLevel", current.Level}}),
                  CardKeys(owned.Card(itemId))});
  });
}

void RudaraAnalytics::ShowCardInfo(std::string_view itemId) {
  Log("ShowCardInfo", [&] { return CardKeys(Collection().Card(itemId)); });
}

// Both deckIndex and ActiveDeck must be valid positions in DeckCharacters, because at() throws on
// a bad one. A negative index becomes a huge size_t in the cast, so it fails the same bounds
// check.
void RudaraAnalytics::EquippedNewCard(std::string_view itemId, std::string_view oldItemId,
                                      std::string_view location, bool isAutomatic, int32_t deckIndex) {
  Log("EquippedNewCard", [&](const PlayerFacts& player) {
    const PlayerCollection owned = Collection();
    const metagame::PlayerItemInfo card = owned.Card(itemId), old = owned.Card(oldItemId);
    // This reference points into owned, which must therefore live until the object is built.
    // Characters are compared by id and not by deck position: with ActiveDeck 0 and deckIndex 2,
    // EditingActiveCharacter is still true when both positions hold the same id.
    const std::string& character = owned.DeckCharacters.at(static_cast<size_t>(deckIndex));
    return json::Object({{"EquippedCardName", itemId},
                         {"EquippedCardQuantity", card.CopiesOwned},
                         {"EquippedCardLevel", card.Level},
                         {"PlayerDeck", StringfyDeck(owned.Deck, owned)},
                         {"PlayerSkin", FormatEmptyId(owned.DeckSkin)},
                         {"OldCardName", oldItemId},
                         {"OldCardQuantity", old.CopiesOwned},
                         {"OldCardLevel", old.Level},
                         {"Location", location},
                         {"Auto", isAutomatic},
                         {"CardType", core::Name(owned.Items().GetItemConfig(itemId).MetagameInfo.Type)},
                         {"PlayerTrophies", player.Trophies},
                         {"TourId", player.HighestTourId},
                         {"CharacterId", character},
                         {"EditingActiveCharacter",
                          character == owned.DeckCharacters.at(static_cast<size_t>(owned.ActiveDeck))}});
  });
}

// The skin id passes through FormatEmptyId, like the other skin values in these events, so a skin
// is written the same way whichever event reports it.
void RudaraAnalytics::EquippedNewSkin(std::string_view skinId, std::string_view location) {
  Log("EquippedNewSkin", [&] {
    return json::Object({{"PlayerSkin", FormatEmptyId(skinId)}, {"Location", location}});
  });
}

void RudaraAnalytics::ClickedSkinExtraButton(std::string_view skinId) {
  Log("ClickedSkinExtraButton", [&] { return json::Object({{"SkinId", FormatEmptyId(skinId)}}); });
}

// A null details is a valid call and yields just the base keys. The character id is taken from the
// argument even when details carries a context of its own.
void RudaraAnalytics::SendApplyDeckRecommendation(
    std::string_view recommendation, const std::vector<metagame::PlayerItemInfo>& recommendedItems,
    std::string_view characterId, int32_t characterDeckIndex, int32_t deckIndex,
    const std::vector<std::string>& copiedItems, const DeckRecommendationApplyDetails* details) {
  Log("ApplyDeckRecommendation", [&] {
    const PlayerCollection owned = Collection();
    // Limits CardsChanged to equipment: if three of four copied ids pass IsEquipment, the value is
    // 3. An id that appears twice is counted twice.
    const auto isEquipment = [&](const std::string& id) {
      return owned.Items().GetItemConfig(id).IsEquipment();
    };
    const json::Value keys =
        json::Object({{"Recommendation", recommendation},
                      {"RecommendedItems", StringfyDeck(recommendedItems, owned)},
                      {"CharacterID", characterId},
                      {"CharDeckIndex", characterDeckIndex},
                      {"DeckIndex", deckIndex},
                      {"CardsChanged", std::ranges::count_if(copiedItems, isEquipment)}});
    // This test must come before details is dereferenced below. The lambda declares no return
    // type, so both returns have to produce a json::Value.
    if (!details) return keys;
    // SecondsSinceOpen is sent in tenths. With the default rounding mode, 12.25 becomes 122.5,
    // then the even 122, and is sent as 12.2, while 12.75 becomes 127.5, then 128, and is sent as
    // 12.8.
    return Merge({keys, json::Object({{"DeckRecommendationSessionId", details->Context.SessionId},
                                      {"Source", details->Context.Source},
                                      {"PowerBefore", details->PowerBefore},
                                      {"RecommendedPower", details->RecommendedPower},
                                      {"PowerAfter", details->PowerAfter},
                                      {"MissingUpgrades", details->MissingUpgrades},
                                      {"ConfirmedWithoutUpgrades", details->ConfirmedWithoutUpgrades},
                                      {"SecondsSinceOpen", Rounded(details->SecondsSinceOpen)},
                                      {"TabsSeenCount", details->TabsSeen}})});
  });
}

// The outcome travels in Successful, so a count of completed copies has to filter on that key. The
// opponent's deck is formatted against the local player's collection, just like the player's own.
void RudaraAnalytics::SendDeckCopy(const DeckCopy& copy) {
  Log("CopyDeck", [&] {
    const PlayerCollection owned = Collection();
    return json::Object({{"PlayerDeck", StringfyDeck(copy.PlayerItems, owned)},
                         {"PlayerSkin", FormatEmptyId(copy.PlayerSkin)},
                         {"OpponentDeck", StringfyDeck(copy.ItemsToCopy, owned)},
                         {"OpponentSkin", FormatEmptyId(copy.OpponentSkin)},
                         {"Index", copy.ToIndex},
                         {"OpponentId", copy.OpponentId},
                         {"Successful", copy.IsSuccessful}});
  });
}

// Produces one flat object and not a nested list of tabs: seven fixed keys plus three for each
// tab. Two tabs give 13 keys, and an empty span leaves the seven.
void RudaraAnalytics::DeckRecommendationOpened(const DeckRecommendationAnalyticsContext& context,
                                               int32_t deckIndex, int32_t currentDeckPower,
                                               bool lineupBadgeSeen,
                                               std::span<const DeckRecommendationTabStats> tabs) {
  Log("DeckRecommendationOpen", [&](const PlayerFacts& player) {
    json::Value keys =
        Merge({RecommendationKeys(context, player), json::Object({{"DeckIndex", deckIndex},
                                                                  {"CurrentDeckPower", currentDeckPower},
                                                                  {"LineupBadgeSeen", lineupBadgeSeen}})});
    for (const DeckRecommendationTabStats& tab : tabs) {
      // The tab's name is the key prefix, so a Tab of "X" gives XDeckPower, XIsCurrentDeck and
      // XMissingUpgrades. Names must differ between tabs, since equal names would address the same
      // keys.
      keys.Set(tab.Tab + "DeckPower", tab.Power);
      keys.Set(tab.Tab + "IsCurrentDeck", tab.IsCurrentDeck);
      keys.Set(tab.Tab + "MissingUpgrades", tab.MissingUpgrades);
    }
    return keys;
  });
}

// Sends the cost of the missing upgrades beside the player's coins, so one event shows whether the
// player could pay: a cost of 500 against 300 coins is 200 short.
void RudaraAnalytics::DeckRecommendationTabViewed(const DeckRecommendationAnalyticsContext& context,
                                                  const DeckRecommendationTabStats& tab) {
  Log("DeckRecommendationTabView", [&](const PlayerFacts& player) {
    return Merge(
        {RecommendationKeys(context, player), json::Object({{"Tab", tab.Tab},
                                                            {"TabIndex", tab.TabIndex},
                                                            {"DeckPower", tab.Power},
                                                            {"IsCurrentDeck", tab.IsCurrentDeck},
                                                            {"MissingUpgrades", tab.MissingUpgrades},
                                                            {"MissingUpgradeCoins", tab.MissingUpgradeCoins},
                                                            {"PlayerCoins", player.Coins}})});
  });
}

// Both flags are the caller's view at the moment of the tap; neither is looked up again here.
void RudaraAnalytics::DeckRecommendationCardTapped(const DeckRecommendationAnalyticsContext& context,
                                                   std::string_view tab, std::string_view cardId,
                                                   bool canUpgrade, bool inCurrentDeck) {
  Log("DeckRecommendationCardTap", [&](const PlayerFacts& player) {
    return Merge({RecommendationKeys(context, player), json::Object({{"Tab", tab},
                                                                     {"CardName", cardId},
                                                                     {"CanUpgrade", canUpgrade},
                                                                     {"InCurrentDeck", inCurrentDeck}})});
  });
}

void RudaraAnalytics::DeckRecommendationCardEquipped(const DeckRecommendationAnalyticsContext& context,
                                                     std::string_view tab, std::string_view cardId) {
  Log("DeckRecommendationCardEquip", [&](const PlayerFacts& player) {
    return Merge({RecommendationKeys(context, player), json::Object({{"Tab", tab}, {"CardName", cardId}})});
  });
}

// One event covers both answers to the popup, and Choice tells them apart. Counting how often the
// popup was answered therefore needs no second event name.
void RudaraAnalytics::DeckRecommendationMissingUpgradesAnswered(
    const DeckRecommendationAnalyticsContext& context, std::string_view tab, int32_t missingUpgrades,
    bool applied) {
  Log("DeckRecommendationMissingUpgradesPopup", [&](const PlayerFacts& player) {
    return Merge(
        {RecommendationKeys(context, player), json::Object({{"Tab", tab},
                                                            {"MissingUpgrades", missingUpgrades},
                                                            {"Choice", applied ? "Apply" : "Cancel"}})});
  });
}

// TabsSeen is joined with commas, so a tab name that contains a comma would blur the list, while
// TabsSeenCount comes from the container and stays exact. AppliedTab falls back to empty text when
// nothing was applied; Applied states that case outright.
void RudaraAnalytics::DeckRecommendationClosed(const DeckRecommendationAnalyticsContext& context,
                                               const DeckRecommendationVisit& visit) {
  Log("DeckRecommendationClose", [&](const PlayerFacts& player) {
    return Merge(
        {RecommendationKeys(context, player), json::Object({{"LastTab", visit.LastTab},
                                                            {"TabsSeen", core::Join(visit.TabsSeen, ",")},
                                                            {"TabsSeenCount", visit.TabsSeen.size()},
                                                            {"Applied", visit.AppliedTab.has_value()},
                                                            {"AppliedTab", visit.AppliedTab.value_or("")},
                                                            {"DurationSeconds", Rounded(visit.Seconds)},
                                                            {"UpgradesDone", visit.Upgrades},
                                                            {"CardTaps", visit.CardTaps}})});
  });
}

}  // namespace analytics
