#include "platform/rules/trigger_listener.h"

namespace platform {

namespace {
class TriggerLogger final : public IAnalyticsLogger {
 public:
  explicit TriggerLogger(TriggerListener::Listen listen) : _listen(std::move(listen)) {}
  void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool) override {
    _listen(eventId, parameters);
  }

 private:
  const TriggerListener::Listen _listen;
};
}  // namespace

TriggerListener::TriggerListener(std::shared_ptr<IAnalytics> analytics, Listen listen)
    : _analytics(std::move(analytics)), _logger(std::make_shared<TriggerLogger>(std::move(listen))) {
  _analytics->AddLogger(_logger);
}

TriggerListener::~TriggerListener() { _analytics->RemoveLogger(_logger); }

}  // namespace platform
