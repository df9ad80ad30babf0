/*
 * Builds the analytics events about offers. The public methods only put their parameters together,
 * with a common source, and SendEvent decides whether an event goes out and adds the SDK's
 * version.
 */
#include "platform/offers/offers_analytics.h"

namespace platform {

static constexpr const char* kOffersModule = "OFFERS_MODULE";

void OffersAnalytics::SendEvent(std::string_view eventId, AnalyticsParameters parameters) const {
  // Without an allow-list every event passes, while an empty list blocks them all.
  if (!_analytics || (_allowList && !_allowList->contains(eventId))) return;
  // Set last, so it replaces a value that a caller may have given under this key.
  parameters["sdk_version"] = "2.5.0";
  _analytics->SendEvent(std::string(eventId), parameters);
}

void OffersAnalytics::SendGetOffersSuccess(const std::string& message, size_t offersCount) const {
  SendEvent(OnGetOffersSucceeded,
            {{"message", message}, {"offers_count", std::to_string(offersCount)}, {"source", kOffersModule}});
}

void OffersAnalytics::SendGetOfferSuccess(const std::string& offerId) const {
  SendEvent(GetOfferSuccess, {{"offer_id", offerId}, {"source", kOffersModule}});
}

void OffersAnalytics::SendOfferValid(const std::string& offerId, bool enabled, bool valid,
                                     const std::string& message) const {
  // Parameters are text, so the two flags are written out as "True" or "False".
  SendEvent(OfferValid, {{"offer_id", offerId},
                         {"is_valid", valid ? "True" : "False"},
                         {"message", message},
                         {"enabled", enabled ? "True" : "False"},
                         {"source", kOffersModule}});
}

void OffersAnalytics::SendGetOffersError(const std::string& errorMessage) const {
  SendEvent(OnGetOffersFailed, {{"error_message", errorMessage}, {"source", kOffersModule}});
}

}  // namespace platform
