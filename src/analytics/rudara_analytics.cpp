#include "analytics/rudara_analytics.h"

#include "analytics/catalog/message.h"
#include "analytics/event_texts.h"
#include "analytics/milestone_tracker.h"
#include "analytics/player_facts.h"
#include "analytics/reporting.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/application.h"
#include "foundation/time/clock.h"
#include "platform/analytics/platform_singular.h"
#include "platform/api/analytics.h"
#include "platform/modules/logger.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace analytics {

using platform::Logger;
using platform::ObservabilityToolsWrapper;

RudaraAnalytics::RudaraAnalytics(AnalyticsServices services) : _services(std::move(services)) {
  if (_services.Module) core::Application::LowMemory.Add<&RudaraAnalytics::LogDeviceMemoryLow>(this);
}
RudaraAnalytics::~RudaraAnalytics() = default;

void RudaraAnalytics::Log(std::string_view event) {
  Log(event, [] { return json::Object(); });
}

void RudaraAnalytics::LogBuilt(std::string_view event, BuildParameters build, const void* parameters,
                               bool forceLog) {
  if (!_services.Module) return;
  if (_services.Configuration->RemoteConfiguration().IsDeprecatedAnalyticEvent(event)) return;
  try {
    LogEvent({std::string(event), build(parameters, *this)}, forceLog);
  } catch (const std::exception& error) {
    logging::Error(error, "The analytics event {event} could not be reported", {event});
  }
}

void RudaraAnalytics::LogEvent(EventInfo event, bool forceLog) {
  if (forceLog || AllowAnalyticsObservabilityLogs || Logger::ShouldLog(platform::LogLevel::Debug))
    ObservabilityToolsWrapper::Log("Event: " + event.Name + " - Timed: False\nParams:\n" +
                                   DictionaryToString(event.Parameters));
  if (_isRecording) {
    if (!event.Parameters.Contains("__timestamp__"))
      event.Parameters.Set("__timestamp__", _services.Clock->Now());
    _recorded.push_back(std::move(event));
    return;
  }
  OnEventSubmit(event);
  _services.Module->LogEvent(event.Name, event.Parameters);
}

void RudaraAnalytics::SendRecordedEvents() {
  if (_isRecording) return;
  for (const EventInfo& event : std::exchange(_recorded, {}))
    Log(event.Name, [&] { return event.Parameters; });
}

void RudaraAnalytics::SendEvent(catalog::MessageRef message) {
  if (Logger::ShouldLog(platform::LogLevel::Debug))
    ObservabilityToolsWrapper::Log("Event: " + std::string(message.type.name) + "\nParams:\n" +
                                   catalog::ToText(message));
  if (_services.Configuration->RemoteConfiguration().IsDeprecatedAnalyticEvent(message.type.name)) return;
  if (OnEventSubmit.HasHandlers())
    OnEventSubmit({std::string(message.type.fullName), catalog::ToParameters(message), true});
  _services.Module->Send(message);
}

void RudaraAnalytics::SendAttributionEvent(std::string_view name) {
  if (_singular) _singular->SendEvent(std::string(name));
}

void RudaraAnalytics::LogWithPlayerId(std::string_view event) {
  Log(event, [](const PlayerFacts& player) { return json::Object({{"PlayerId", player.PublicId}}); });
}

template <class Facts>
static Facts Ask(const std::function<Facts()>& source) {
  return source ? source() : Facts();
}

// Returns empty facts if they aren't available.
template <class Facts>
static Facts TryAsk(const std::function<Facts()>& source) {
  try {
    return Ask(source);
  } catch (const std::exception& error) {
    logging::Error(error, "Analytics don't know the player");
    return {};
  }
}

PlayerFacts RudaraAnalytics::Player() const { return Ask(_services.Player); }
PlayerFacts RudaraAnalytics::PlayerOrNobody() const { return TryAsk(_services.Player); }
PlayerCollection RudaraAnalytics::Collection() const { return Ask(_services.Collection); }
ShopFacts RudaraAnalytics::Shop() const { return Ask(_services.Shop); }
SeasonFacts RudaraAnalytics::Season() const { return Ask(_services.Season); }
SeasonFacts RudaraAnalytics::SeasonOrNone() const { return TryAsk(_services.Season); }
ClubSlamFacts RudaraAnalytics::ClubSlam() const { return Ask(_services.ClubSlam); }

json::Value RudaraAnalytics::StoredText(std::string_view name) const {
  return OrNull(_stringMemory.Get(name));
}

std::string RudaraAnalytics::Region(const PlayerFacts& player) const {
  return *_stringMemory.TryGet("region", player.MatchmakingRegion);
}

void RudaraAnalytics::StartTimer(std::string_view timestamp) {
  if (_services.Clock) _longMemory.Set(timestamp, _services.Clock->NowInMilliseconds());
}

float RudaraAnalytics::SecondsSince(std::string_view timestamp) const {
  return static_cast<float>(MillisecondsSince(timestamp)) / 1000;
}

int64_t RudaraAnalytics::MillisecondsSince(std::string_view timestamp) const {
  const int64_t start = _longMemory.Get(timestamp);
  return start ? _services.Clock->NowInMilliseconds() - start : 0;
}

}  // namespace analytics
