/*
 * Puts timing around the requests of a metagame client while keeping that client's interface. The
 * base class takes the wrapped client; this class adds the analytics object that receives the
 * durations and the settings that decide which routes are timed.
 */
#pragma once

#include "configuration/performance_settings.h"
#include "net/metagame/metagame_client_decorator.h"

namespace analytics {

class RudaraAnalytics;

// Reports how long requests to the back end take, for the routes that operators have chosen.
class MetagameClientAnalyticsDecorator final : public net::MetagameClientDecorator {
 public:
  using Settings = std::function<configuration::MetagameNetworkingAnalytics()>;  // read at each request

  // `settings` must hold a function, since each request calls it and an empty std::function throws
  // when called.
  MetagameClientAnalyticsDecorator(std::shared_ptr<net::IMetagameClient> client,
                                   std::shared_ptr<RudaraAnalytics> analytics, Settings settings)
      : MetagameClientDecorator(std::move(client)),
        _analytics(std::move(analytics)),
        _settings(std::move(settings)) {}

  using IMetagameClient::Request;
  void Request(const std::string& route, const net::JsonObject& parameters, int32_t timeout,
               net::SuccessCallback success, net::FailureCallback failure) override;
  void Request(const std::string& route, const net::JsonObject& parameters, net::SuccessCallback success,
               net::FailureCallback failure,
               std::shared_ptr<foundation::IStartupLoadingTimeAnalytics> timing) override;
  void SetHandler(std::shared_ptr<net::IMetagameClientHandler> handler) override;

 private:
  // Replaces both callbacks through the references, so it has to run before they are moved into
  // the client.
  void Track(const std::string& route, net::SuccessCallback& success, net::FailureCallback& failure) const;

  const std::shared_ptr<RudaraAnalytics> _analytics;
  const Settings _settings;
};

}  // namespace analytics
