#include "analytics/reporting.h"

namespace analytics {

static std::string_view TrueOrFalse(bool value) { return value ? "True" : "False"; }

void RudaraAnalytics::BuyUpgrade(std::string_view, int32_t, int32_t, std::string_view, const json::Value&) {}

void RudaraAnalytics::CancelBuyUpgrade(std::string_view, int32_t, int32_t, std::string_view, std::string_view,
                                       const json::Value&) {}

void RudaraAnalytics::BuyCard(std::string_view, int32_t, std::string_view, bool, int32_t) {}

void RudaraAnalytics::CancelBuyCard(std::string_view, int32_t, std::string_view, std::string_view) {}

void RudaraAnalytics::BuyConsumable(std::string_view, int32_t, int32_t, std::string_view, bool) {}

void RudaraAnalytics::CancelBuyConsumable(std::string_view, int32_t, std::string_view, std::string_view) {}

void RudaraAnalytics::BuyBag(std::string_view, int32_t, std::string_view) {}

void RudaraAnalytics::CancelBuyBag(std::string_view, int32_t, std::string_view, std::string_view) {}

void RudaraAnalytics::BuyBagForcedOpen(std::string_view, int32_t, std::string_view) {}

void RudaraAnalytics::CancelBuyBagForcedOpen(std::string_view, int32_t, std::string_view, std::string_view) {}

void RudaraAnalytics::BuyCoins(std::string_view, int32_t, std::string_view) {}

void RudaraAnalytics::CancelBuyCoins(std::string_view, int32_t, std::string_view, std::string_view) {}

void RudaraAnalytics::BuyGems(std::string_view, std::string_view) {}

void RudaraAnalytics::CancelBuyBooster(std::string_view, int32_t, std::string_view, std::string_view) {}

void RudaraAnalytics::GiftCardVar(std::string_view, int32_t) {}

void RudaraAnalytics::ClaimFreeGift(int32_t coins, int32_t gems, std::string_view itemId,
                                    std::string_view chestKey) {
  Log("ClaimFreeGift", [&] {
    return json::Object({{"SoftCurrency", coins},
                         {"HardCurrency", gems},
                         {"ItemId", itemId},
                         {"Chest", chestKey},
                         {"Kind", "ShopFreeGift"}});
  });
}

void RudaraAnalytics::StoreContents() {}

void RudaraAnalytics::EnteredStore(std::string_view) {}

void RudaraAnalytics::OpenBuyCardsToolTip(std::string_view) {}

void RudaraAnalytics::CoinsVariation(int64_t, std::string_view, const json::Value&) {}

void RudaraAnalytics::GemsVariation(int32_t, std::string_view, const json::Value&) {}

void RudaraAnalytics::TrophiesVariation(int32_t balanceAfter, int32_t delta) {
  Log("TrophyVar", [&] {
    return json::Object({{"BalanceAfter", balanceAfter}, {"Delta", delta}, {"Tour", _intMemory.Get("tour")}});
  });
}

void RudaraAnalytics::LogTokenVariation(int32_t delta, std::string_view tokenKind, int32_t balanceBefore) {
  Log("PlayerTokenVar", [&](const PlayerFacts& player) {
    return json::Object({{"playerMaxTour", player.HighestTour},
                         {"playerLeague", player.League},
                         {"playerTrophies", std::to_string(player.Trophies)},
                         {"ticketType", tokenKind},
                         {"delta", delta},
                         {"balanceBefore", balanceBefore},
                         {"balanceAfter", balanceBefore + delta}});
  });
}

void RudaraAnalytics::ConvertedGemsToCoins(int32_t coins, int32_t missingCoins, int32_t gemsCost,
                                           std::string_view location) {
  Log("ConvertedGemsToCoins", [&](const PlayerFacts& player) {
    return json::Object({{"Location", location},
                         {"PlayerTrophies", player.Trophies},
                         {"PlayerHardCurrency", player.Gems},
                         {"PlayerSoftCurrency", player.Coins},
                         {"PlayerLeague", player.League},
                         {"Coins", coins},
                         {"MissingCoins", missingCoins},
                         {"GemsCost", gemsCost}});
  });
}

void RudaraAnalytics::CoinsPiggyBankCurrencyReceived(std::string_view tourId, int32_t currencyBefore,
                                                     int32_t currencyAfter, float fillMultiplier,
                                                     std::string_view location) {
  Log("ChampionBadgeGemsReceived", [&] {
    return json::Object({{"CurrencyBefore", currencyBefore},
                         {"CurrencyAfter", currencyAfter},
                         {"TourId", tourId},
                         {"FillMultiplier", fillMultiplier},
                         {"Location", location}});
  });
}

void RudaraAnalytics::MaxedCardTradeAvailablePopupSeen() { Log("MaxedCardTradeAvailablePopupSeen"); }

void RudaraAnalytics::MaxedCardTradeAvailablePopupClosed() { Log("MaxedCardTradeAvailablePopupClosed"); }

void RudaraAnalytics::MaxedCardTradeAvailablePopupGoToStoreClicked() {
  Log("MaxedCardTradeAvailablePopupGoToStoreClicked");
}

void RudaraAnalytics::MaxedCardTradeOpenConfirmationPopupSeen() {
  Log("MaxedCardTradeOpenConfirmationPopupSeen");
}

void RudaraAnalytics::MaxedCardTradeOpenConfirmationPopupClosed() {
  Log("MaxedCardTradeOpenConfirmationPopupClosed");
}

void RudaraAnalytics::MaxedCardTradeOpenConfirmationPopupTrade(bool success, std::string_view reason,
                                                               bool paidWithWildcards) {
  Log("MaxedCardTradeOpenConfirmationPopupTrade", [&] {
    return json::Object({{"Success", TrueOrFalse(success)},
                         {"Reason", reason},
                         {"PaidWithWildcards", TrueOrFalse(paidWithWildcards)}});
  });
}

void RudaraAnalytics::MaxedCardTradeOpenConfirmationPopupTradeClicked() {
  Log("MaxedCardTradeOpenConfirmationPopupTradeClicked");
}

void RudaraAnalytics::MaxedCardTradeInfoPopupSeen() { Log("MaxedCardTradeInfoPopupSeen"); }

void RudaraAnalytics::RefreshMaxedCardTradePopupSeen() { Log("RefreshMaxedCardTradePopupSeen"); }

void RudaraAnalytics::RefreshMaxedCardTradeClicked(bool success, int32_t gems, std::string_view reason) {
  Log("RefreshMaxedCardTradeClicked", [&] {
    return json::Object({{"Success", TrueOrFalse(success)}, {"HardCurrencyCost", gems}, {"Reason", reason}});
  });
}

void RudaraAnalytics::MaxedCardTradeConfirmation(bool success, std::string_view reason) {
  Log("MaxedCardTradeConfirmation", [&] {
    return json::Object({{"Success", TrueOrFalse(success)}, {"Reason", reason}});
  });
}

void RudaraAnalytics::StringTradeAvailablePopupSeen() { Log("StringTradeAvailablePopupSeen"); }

void RudaraAnalytics::StringTradeAvailablePopupClosed() { Log("StringTradeAvailablePopupClosed"); }

void RudaraAnalytics::StringTradeAvailablePopupGoToStoreClicked() {
  Log("StringTradeAvailablePopupGoToStoreClicked");
}

void RudaraAnalytics::StringTradeOpenConfirmationPopupSeen() { Log("StringTradeOpenConfirmationPopupSeen"); }

void RudaraAnalytics::StringTradeOpenConfirmationPopupClosed() {
  Log("StringTradeOpenConfirmationPopupClosed");
}

void RudaraAnalytics::StringTradeOpenConfirmationPopupTrade(bool success, std::string_view reason) {
  Log("StringTradeOpenConfirmationPopupTrade", [&] {
    return json::Object({{"Success", TrueOrFalse(success)}, {"Reason", reason}});
  });
}

void RudaraAnalytics::StringTradeOpenConfirmationPopupTradeClicked() {
  Log("StringTradeOpenConfirmationPopupTradeClicked");
}

void RudaraAnalytics::StringTradeInfoPopupSeen() { Log("StringTradeInfoPopupSeen"); }

void RudaraAnalytics::RefreshStringTradePopupSeen() { Log("RefreshStringTradePopupSeen"); }

void RudaraAnalytics::RefreshStringTradeClicked(bool success, int32_t gems, std::string_view reason) {
  Log("RefreshStringTradeClicked", [&] {
    return json::Object({{"Success", TrueOrFalse(success)}, {"HardCurrencyCost", gems}, {"Reason", reason}});
  });
}

void RudaraAnalytics::StringTradeConfirmation(bool success, std::string_view reason) {
  Log("StringTradeConfirmation", [&] {
    return json::Object({{"Success", TrueOrFalse(success)}, {"Reason", reason}});
  });
}

void RudaraAnalytics::RedeemCode(std::string_view, std::string_view) {}

void RudaraAnalytics::PurchasedOfferWithCurrency(const metagame::PackReward&, EnumName, int32_t, int32_t) {}

void RudaraAnalytics::PurchaseCardsWithGemsShow(std::string_view publicPlayerID) {
  Log("InventoryPurchaseCardsWithGemsPopupShow", [&] {
    return json::Object({{"publicPlayerID", publicPlayerID}});
  });
}

}  // namespace analytics
