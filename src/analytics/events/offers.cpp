#include "analytics/reporting.h"

namespace analytics {

static json::Value DoubleDefeatKeys(const DoubleDefeatOffer& offer, const PlayerFacts& player) {
  return json::Object({{"HighestUnlockedTour", player.HighestTourId},
                       {"TotalTrophies", player.Trophies},
                       {"PlayerHardCurrency", player.Gems},
                       {"PlayerSoftCurrency", player.Coins},
                       {"Tour", offer.Tour},
                       {"EntryFee", offer.EntryFee},
                       {"SoftCurrencyOffered", offer.Coins},
                       {"Price", offer.Price}});
}

std::string RudaraAnalytics::ShownOffer(const metagame::IOffer&, std::string_view, catalog::ImpressionKind) {
  return {};
}

void RudaraAnalytics::ShownOffer(const metagame::IOffer&, std::string_view, catalog::ImpressionKind,
                                 std::string_view) {}

std::string RudaraAnalytics::ShownOfferButton(const metagame::IOffer&, std::string_view) { return {}; }

std::string RudaraAnalytics::ShownOfferButton(const metagame::IOfferBasic&, std::string_view) { return {}; }

void RudaraAnalytics::ClickedOffer(const metagame::IOffer&, std::string_view, catalog::ImpressionKind) {}

void RudaraAnalytics::ClickedOfferButton(const metagame::IOffer&, std::string_view, catalog::ImpressionKind) {
}

void RudaraAnalytics::ClickedOfferButton(const metagame::IOfferBasic&, std::string_view,
                                         catalog::ImpressionKind) {}

void RudaraAnalytics::ClosedOffer(const metagame::IOffer&, std::string_view, catalog::ImpressionKind) {}

void RudaraAnalytics::PurchasedOfferWithIap(const metagame::IOffer&, std::string_view, std::string_view,
                                            catalog::ImpressionKind) {}

void RudaraAnalytics::ContextualOfferCreated(const metagame::IOffer&, int32_t, std::string_view,
                                             catalog::ImpressionKind) {}

void RudaraAnalytics::OpenOfferBagRewards(const metagame::IOffer&, const metagame::MetagameBagPrize&,
                                          std::string_view, catalog::ImpressionKind) {}

void RudaraAnalytics::RollingOfferPopupShown(const metagame::IOfferBasic&, std::string_view) {}

void RudaraAnalytics::RollingOfferPopupClosed(const metagame::IOfferBasic&, std::string_view) {}

std::string RudaraAnalytics::RollingOfferMilestoneAvailable(const metagame::IOffer&, std::string_view) {
  return {};
}

void RudaraAnalytics::RollingOfferMilestonePurchaseRequest(std::string_view instanceID,
                                                           std::string_view milestoneID,
                                                           int32_t milestoneNumber) {
  Log("RollingOfferMilestonePurchaseRequest", [&] {
    return json::Object(
        {{"InstanceID", instanceID}, {"MilestoneID", milestoneID}, {"MilestoneNumber", milestoneNumber}});
  });
}

void RudaraAnalytics::RollingOfferMilestonePurchaseSuccess(std::string_view instanceID,
                                                           std::string_view milestoneID,
                                                           int32_t milestoneNumber,
                                                           std::string_view transactionID) {
  Log("RollingOfferMilestonePurchaseSuccess", [&] {
    return json::Object({{"InstanceID", instanceID},
                         {"MilestoneID", milestoneID},
                         {"MilestoneNumber", milestoneNumber},
                         {"TransactionID", transactionID}});
  });
}

void RudaraAnalytics::PurchaseCompleted(const metagame::IAPProduct&, float, std::string_view) {}

void RudaraAnalytics::PurchaseCompletedButProductsNotLoadedProperly(std::string_view sku) {
  Log("PurchaseCompletedButProductsNotLoadedProperly", [&] { return json::Object({{"productSku", sku}}); });
}

void RudaraAnalytics::ContentPurchaseResponse(std::string_view sku, std::string_view transactionId) {
  Log("ContentPurchaseResponse", [&] {
    return json::Object({{"productSku", sku}, {"transactionId", transactionId}});
  });
}

void RudaraAnalytics::SendIapSdkNotInitializedYet(std::string_view, std::string_view,
                                                  const PurchaseExtraParams*) {}

void RudaraAnalytics::ClaimPendingOrder(std::string_view, const metagame::PackReward&) {}

void RudaraAnalytics::ClaimPendingOrder(std::string_view, const Rewards&) {}

void RudaraAnalytics::ClaimPendingOrderFailed(std::string_view transactionId, std::string_view error) {
  Log("ClaimPendingOrderFailed", [&] {
    return json::Object({{"TransactionId", transactionId}, {"Error", error}});
  });
}

void RudaraAnalytics::DoubleDefeatOfferBannerShow(const DoubleDefeatOffer& offer) {
  Log("DoubleDefeatOfferBannerShow",
      [&](const PlayerFacts& player) { return DoubleDefeatKeys(offer, player); });
}

void RudaraAnalytics::DoubleDefeatOfferBannerClick(const DoubleDefeatOffer& offer) {
  Log("DoubleDefeatOfferBannerClick",
      [&](const PlayerFacts& player) { return DoubleDefeatKeys(offer, player); });
}

void RudaraAnalytics::DoubleDefeatOfferPopUpShow(const DoubleDefeatOffer& offer) {
  Log("DoubleDefeatOfferPopUpShow",
      [&](const PlayerFacts& player) { return DoubleDefeatKeys(offer, player); });
}

void RudaraAnalytics::DoubleDefeatOfferPopUpClickSuccess(const DoubleDefeatOffer& offer) {
  Log("DoubleDefeatOfferPopUpClick", [&](const PlayerFacts& player) {
    return Merge({DoubleDefeatKeys(offer, player), json::Object({{"Successful", true}})});
  });
}

void RudaraAnalytics::DoubleDefeatOfferPopUpClickFail(const DoubleDefeatOffer& offer,
                                                      std::string_view reason) {
  Log("DoubleDefeatOfferPopUpClick", [&](const PlayerFacts& player) {
    return Merge(
        {DoubleDefeatKeys(offer, player), json::Object({{"Reason", reason}, {"Successful", false}})});
  });
}

void RudaraAnalytics::CurrencyOfferPopUpShow(std::string_view currencyOffered, int32_t currency,
                                             std::string_view location,
                                             const std::vector<std::string>& offeredSkus) {
  Log("CurrencyOfferPopUpShow", [&](const PlayerFacts& player) {
    return json::Object({{"HighestUnlockedTour", player.HighestTourId},
                         {"TotalTrophies", player.Trophies},
                         {"PlayerHardCurrency", player.Gems},
                         {"PlayerSoftCurrency", player.Coins},
                         {"CurrencyOffered", currencyOffered},
                         {"Currency", currency},
                         {"OfferedSkus", Stringfy(offeredSkus)},
                         {"Location", location}});
  });
}

void RudaraAnalytics::CurrencyOfferPopUpClick(std::string_view currencyOffered, int32_t currency,
                                              std::string_view location,
                                              const std::vector<std::string>& offeredSkus,
                                              std::string_view clickedSku) {
  Log("CurrencyOfferPopUpClick", [&](const PlayerFacts& player) {
    return json::Object({{"HighestUnlockedTour", player.HighestTourId},
                         {"TotalTrophies", player.Trophies},
                         {"PlayerHardCurrency", player.Gems},
                         {"PlayerSoftCurrency", player.Coins},
                         {"CurrencyOffered", currencyOffered},
                         {"Currency", currency},
                         {"Location", location},
                         {"OfferedSkus", Stringfy(offeredSkus)},
                         {"ClickedSku", clickedSku}});
  });
}

void RudaraAnalytics::PiggyBankShow(std::string_view, std::string_view) {}

void RudaraAnalytics::PiggyBankClick(std::string_view, std::string_view, bool, std::string_view) {}

void RudaraAnalytics::PiggyBankClickSuccess(std::string_view, std::string_view) {}

void RudaraAnalytics::PiggyBankClickSuccess(std::string_view, std::string_view, int32_t, int32_t) {}

void RudaraAnalytics::PiggyBankBuy(std::string_view, std::string_view) {}

void RudaraAnalytics::PiggyBankBuy(std::string_view, std::string_view, int32_t, int32_t) {}

void RudaraAnalytics::IncrementPiggyBank() {}

void RudaraAnalytics::OpenPiggyBank(std::string_view, const std::vector<metagame::BagItemPrize>&, int64_t,
                                    int32_t, int32_t, int32_t, int64_t) {}

std::string RudaraAnalytics::SubscriptionPopupShow(const metagame::PurchasePackData*, std::string_view,
                                                   std::string_view, EnumName, bool, const ProPassPopup*) {
  return {};
}

void RudaraAnalytics::SubscriptionPopupClose(std::string_view, EnumName, bool) {}

void RudaraAnalytics::SubscriptionUseFreeEntryPerk(std::string_view, std::string_view) {}

void RudaraAnalytics::SubscriptionUseBagRerollPerk(std::string_view, std::string_view, std::string_view) {}

void RudaraAnalytics::SubscriptionUseQuestRerollPerk(std::string_view, const metagame::Quest&,
                                                     const metagame::Quest&) {}

void RudaraAnalytics::SubscriptionUsePremiumQuestPerk(std::string_view, const metagame::Quest&) {}

void RudaraAnalytics::BlackFridayPopupShown() {
  Log("BlackFridayPopupShown", [&](const PlayerFacts& player) {
    return json::Object({{"PlayerId", player.PublicId},
                         {"TotalTrophies", player.Trophies},
                         {"HighestUnlockedTour", player.HighestTour}});
  });
}

void RudaraAnalytics::BlackFridayPopupClickedExit() {
  Log("BlackFridayPopupClickedExit", [&](const PlayerFacts& player) {
    return json::Object({{"PlayerId", player.PublicId},
                         {"TotalTrophies", player.Trophies},
                         {"HighestUnlockedTour", player.HighestTour}});
  });
}

void RudaraAnalytics::BlackFridayPopupClickedGoToExternalStoreButton() {
  Log("BlackFridayPopupClickedGoToExternalStoreButton", [&](const PlayerFacts& player) {
    return json::Object({{"PlayerId", player.PublicId},
                         {"TotalTrophies", player.Trophies},
                         {"HighestUnlockedTour", player.HighestTour}});
  });
}

std::string RudaraAnalytics::ContentImpressionShown(PurchaseAnalyticsDTO&) { return {}; }

void RudaraAnalytics::ContentPurchaseClicked(PurchaseAnalyticsDTO&) {}

void RudaraAnalytics::ContentPurchased(PurchaseAnalyticsDTO&) {}

}  // namespace analytics
