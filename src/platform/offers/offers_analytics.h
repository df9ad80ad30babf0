#pragma once

#include "platform/api/analytics.h"

namespace platform {

// Reports to analytics what becomes of offers.
class OffersAnalytics {
 public:
  static constexpr std::string_view BuilderCreatedWithSuccess =
                                        "popupoffers:offers:builder_created_with_success",
                                    OffersModuleCreatedWithSuccess =
                                        "popupoffers:offers:offers_module_created_with_success",
                                    OffersGameExecutorNull = "popupoffers:offers:offers_game_executor_null",
                                    SdkCreatedWithSuccess = "popupoffers:offers:sdk_created_with_success",
                                    SDKInitializing = "popupoffers:offers:sdk_start_initialization",
                                    TimeToInitializeLiveopsModule =
                                        "popupoffers:offers:time_to_initialize_liveops_module",
                                    TimeToInitializeLiveopsSDK =
                                        "popupoffers:offers:time_to_initialize_liveops_sdk",
                                    OnGetOffersSucceeded = "liveops_sdk:offers:on_get_offers_succeeded",
                                    GetOfferSuccess = "liveops_sdk:offers:get_offer_success",
                                    OfferValid = "liveops_sdk:offers:offer_valid",
                                    OnGetOffersFailed = "liveops_sdk:offers:on_get_offers_failed";

  // Sends all events, or only those in `allowList`. No-op if `analytics` is null.
  explicit OffersAnalytics(std::shared_ptr<IAnalytics> analytics,
                           std::optional<std::set<std::string, std::less<>>> allowList = std::nullopt)
      : _analytics(std::move(analytics)), _allowList(std::move(allowList)) {}

  void SendEvent(std::string_view eventId, AnalyticsParameters parameters = {}) const;

  void SendGetOffersSuccess(const std::string& message, size_t offersCount) const;
  void SendGetOfferSuccess(const std::string& offerId) const;
  void SendOfferValid(const std::string& offerId, bool enabled, bool valid, const std::string& message) const;
  void SendGetOffersError(const std::string& errorMessage) const;

 private:
  const std::shared_ptr<IAnalytics> _analytics;
  const std::optional<std::set<std::string, std::less<>>> _allowList;
};

}  // namespace platform
