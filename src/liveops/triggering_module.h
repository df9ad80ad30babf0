#pragma once

#include "liveops/liveops_analytics.h"
#include "platform/rules/trigger_listener.h"

namespace liveops {

// Reports the player's analytics events to the live operations' service, but only events that a module has
// registered. The service may push actions to the game in return, which are put into the queue.
class TriggeringModule final : public ILiveopsModule, public std::enable_shared_from_this<TriggeringModule> {
 public:
  explicit TriggeringModule(const LiveopsOptions& options);
  ~TriggeringModule() override;

  std::string ModuleName() const override { return "Triggering"; }
  core::Task<bool> Initialize(const LiveopsOptions& options, core::CancelToken token) override;
  void RegistryEvent(const std::string& eventName, const std::string& source);

 private:
  core::Task<> Evaluate(std::string eventName, platform::AnalyticsParameters parameters);
  void HandleAction(const json::Value& push) const;

  const AnalyticsWrapper _analytics;
  const std::string _address, _apiToken, _playerId;
  const std::shared_ptr<net::IMetagameClient> _client;
  const std::shared_ptr<QueueModule> _queue;
  std::optional<platform::TriggerListener> _listener;
  std::set<std::string> _events;
};

}  // namespace liveops
