/*
 * Filters the analytics events of the live operations and measures times for them. SendEvent picks
 * the allow list, drops what isn't on it, adds the SDK's version and hands the rest to analytics.
 */
#include "liveops/liveops_analytics.h"

namespace liveops {

// The events that analytics get by default. Those of the queue and of triggers aren't among them.
static bool IsAllowedByDefault(const std::string& eventId) {
  static const std::set<std::string_view> events{
      "liveops_sdk:builder_created_with_success",
      "liveops_sdk:metagame_client_not_received_on_liveops_options",
      "liveops_sdk:queue_manager_initialized_with_success",
      "liveops_sdk:sdk_created_with_success",
      "liveops_sdk:sdk_disabled_by_config",
      "liveops_sdk:sdk_start_initialization",
      "liveops_sdk:time_to_initialize_liveops_module",
      "liveops_sdk:time_to_initialize_liveops_sdk",
      "liveops_sdk:triggering_system_initialized_with_success",
      "liveops_sdk:try_build_without_valid_options",
      "liveops_sdk:wheel_controller_null",
      "liveops_sdk:wheel_module_created_with_success"};
  // The last colon matters: liveops_sdk:wheel_controller_null lacks this prefix and passes only
  // because the set lists it.
  return eventId.starts_with("liveops_sdk:wheel:") || events.contains(eventId);
}

AnalyticsWrapper::AnalyticsWrapper(const LiveopsOptions& options)
    : _analytics(options.Analytics), _allowList(options.AnalyticsWhiteList) {}

// A list in the options replaces the defaults instead of adding to them, so an empty list lets
// nothing through. Without analytics the event is dropped silently.
void AnalyticsWrapper::SendEvent(const std::string& eventId, platform::AnalyticsParameters parameters) const {
  const bool isAllowed =
      _allowList ? std::ranges::count(*_allowList, eventId) > 0 : IsAllowedByDefault(eventId);
  if (!isAllowed || !_analytics) return;
  parameters["sdk_version"] = "1.2.0-alpha.2";
  _analytics->SendEvent(eventId, parameters);
}

std::string ReportedTime::ToText() const {
  // After 2345 ms the text is 345, and after 45 ms it is 45, without padding.
  const auto time = std::chrono::steady_clock::now() - _start;
  return std::to_string(std::chrono::duration_cast<std::chrono::milliseconds>(time).count() % 1000);
}

}  // namespace liveops
