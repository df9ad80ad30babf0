/*
 * Times requests to the back end on their way to the wrapped client. Both Request overloads first
 * let Track swap the caller's callbacks for timed ones, then move the results into the client's
 * matching overload. Whichever callback the client runs reports the seconds since Track ran and
 * then hands the reply to the caller's own callback.
 */
#include "analytics/metagame_client_analytics_decorator.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/time.h"
#include "net/metagame/metagame_client_handler.h"

namespace analytics {

void MetagameClientAnalyticsDecorator::Request(const std::string& route, const net::JsonObject& parameters,
                                               int32_t timeout, net::SuccessCallback success,
                                               net::FailureCallback failure) {
  Track(route, success, failure);
  _client->Request(route, parameters, timeout, std::move(success), std::move(failure));
}

void MetagameClientAnalyticsDecorator::Request(
    const std::string& route, const net::JsonObject& parameters, net::SuccessCallback success,
    net::FailureCallback failure, std::shared_ptr<foundation::IStartupLoadingTimeAnalytics> timing) {
  Track(route, success, failure);
  _client->Request(route, parameters, std::move(success), std::move(failure), std::move(timing));
}

// The handler's callbacks get this decorator as their client, not the client that it wraps.
void MetagameClientAnalyticsDecorator::SetHandler(std::shared_ptr<net::IMetagameClientHandler> handler) {
  // A null handler gets no proxy and reaches the client as null.
  if (handler) handler = std::make_shared<net::MetagameClientHandlerProxy>(std::move(handler), *this);
  _client->SetHandler(std::move(handler));
}

void MetagameClientAnalyticsDecorator::Track(const std::string& route, net::SuccessCallback& success,
                                             net::FailureCallback& failure) const {
  const configuration::MetagameNetworkingAnalytics settings = _settings();
  // With the setting off or the route not listed, the caller's callbacks stay as they were and
  // nothing is reported.
  if (!settings.Enable ||
      std::ranges::find(settings.RoutesWhitelist, route) == settings.RoutesWhitelist.end())
    return;
  // The start time is taken here and copied into both callbacks. 1.2349 seconds become
  // floor(1234.9) / 1000 = 1.234.
  const auto seconds = [start = core::Time::Real()] {  // rounded down to milliseconds
    return static_cast<float>(std::floor((core::Time::Real() - start) * 1000) / 1000);
  };
  // The lambda owns copies of the route and the analytics pointer, because a reply may come after
  // this call has returned. An empty callback from the caller is allowed: the duration is still
  // reported.
  success = [analytics = _analytics, route, seconds, success = std::move(success)](const auto& payload) {
    analytics->MetagameRequestSuccessDuration(route, seconds());
    if (success) success(payload);
  };
  failure = [analytics = _analytics, route, seconds, failure = std::move(failure)](const auto& error) {
    analytics->MetagameRequestFailureDuration(route, seconds(),
                                              json::Object({{"msg", error.Msg}, {"code", error.Code}}));
    if (failure) failure(error);
  };
}

}  // namespace analytics
