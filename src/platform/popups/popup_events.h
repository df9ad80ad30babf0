#pragma once

#include "platform/api/analytics.h"

namespace platform {

// Sends the analytics events of one of the tools that show popups, with that tool's prefix and version.
class PopupEvents {
 public:
  PopupEvents(std::string prefix, std::string sdkVersion, std::shared_ptr<IAnalytics> analytics)
      : _prefix(std::move(prefix)), _sdkVersion(std::move(sdkVersion)), _analytics(std::move(analytics)) {}

  // Both are sent with every event.
  std::string CurrentLanguage = "en", CurrentChosenRenderer;

  // Asks the game for its language and keeps it. "en" if the game can't say.
  const std::string& UpdateLanguage(const std::function<std::string()>& getCurrentLanguageId);

  // SendEvent("load-popup-success", {{"popup_id", id}}). The event arrives in the next frame, because a
  // listener may ask for the next popup.
  void SendEvent(std::string_view name, IAnalytics::Parameters parameters = {}) const;

 private:
  const std::string _prefix, _sdkVersion;
  const std::shared_ptr<IAnalytics> _analytics;  // may be null
};

}  // namespace platform
