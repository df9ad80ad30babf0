#include "platform/popups/popup_events.h"

#include "engine/core/dispatch_queue.h"
#include "engine/core/text.h"
#include "platform/popups/live_ops_log.h"

namespace platform {

const std::string& PopupEvents::UpdateLanguage(const std::function<std::string()>& getCurrentLanguageId) {
  CurrentLanguage = "en";
  if (getCurrentLanguageId) try {
      CurrentLanguage = getCurrentLanguageId();
    } catch (const std::exception& error) {
      LiveOpsLog::Error("Nobody knows the language for popups: {reason}", {error.what()});
      SendEvent("language-retrieve-failed");
    }
  return CurrentLanguage;
}

void PopupEvents::SendEvent(std::string_view name, IAnalytics::Parameters parameters) const {
  if (!_analytics) return;
  parameters.insert_or_assign("language", CurrentLanguage);
  parameters.insert_or_assign("sdk_version", _sdkVersion);
  parameters.insert_or_assign("renderer", CurrentChosenRenderer);
  for (auto& [key, value] : parameters)
    if (core::IsBlank(value)) value = "null-" + key;
  core::DispatchQueue::Post(
      [analytics = _analytics, event = _prefix + std::string(name), parameters = std::move(parameters)] {
        analytics->SendEvent(event, parameters);
      });
}

}  // namespace platform
