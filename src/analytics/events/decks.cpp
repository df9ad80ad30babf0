#include "analytics/reporting.h"

namespace analytics {

static json::Value RecommendationKeys(const DeckRecommendationAnalyticsContext& context,
                                      const PlayerFacts& player) {
  return json::Object({{"DeckRecommendationSessionId", context.SessionId},
                       {"Source", context.Source},
                       {"CharacterID", context.CharacterId},
                       {"HighestUnlockedTour", player.HighestTour}});
}

void RudaraAnalytics::ShowCompareCardInfo(std::string_view, std::string_view) {}

void RudaraAnalytics::ShowCardInfo(std::string_view) {}

void RudaraAnalytics::EquippedNewCard(std::string_view, std::string_view, std::string_view, bool, int32_t) {}

void RudaraAnalytics::EquippedNewSkin(std::string_view skinId, std::string_view location) {
  Log("EquippedNewSkin", [&] {
    return json::Object({{"PlayerSkin", FormatEmptyId(skinId)}, {"Location", location}});
  });
}

void RudaraAnalytics::ClickedSkinExtraButton(std::string_view skinId) {
  Log("ClickedSkinExtraButton", [&] { return json::Object({{"SkinId", FormatEmptyId(skinId)}}); });
}

void RudaraAnalytics::SendApplyDeckRecommendation(std::string_view,
                                                  const std::vector<metagame::PlayerItemInfo>&,
                                                  std::string_view, int32_t, int32_t,
                                                  const std::vector<std::string>&,
                                                  const DeckRecommendationApplyDetails*) {}

void RudaraAnalytics::SendDeckCopy(const DeckCopy&) {}

void RudaraAnalytics::DeckRecommendationOpened(const DeckRecommendationAnalyticsContext&, int32_t, int32_t,
                                               bool, std::span<const DeckRecommendationTabStats>) {}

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

void RudaraAnalytics::DeckRecommendationClosed(const DeckRecommendationVisit&) {}

}  // namespace analytics
