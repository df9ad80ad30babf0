#pragma once

#include "platform/api/analytics.h"

namespace platform {

// Reports what popups do, under the names and with the version that its tool is known by.
class PopupEvents {
 public:
  PopupEvents(std::string prefix, std::string sdkVersion, std::shared_ptr<IAnalytics> analytics)
      : _prefix(std::move(prefix)), _sdkVersion(std::move(sdkVersion)), _analytics(std::move(analytics)) {}

  // Both are said with every event.
  std::string CurrentLanguage = "en", CurrentChosenRenderer;

  // What the game says now, or "en" where it has nothing to say, or fails.
  const std::string& UpdateLanguage(const std::function<std::string()>& getCurrentLanguageId);

  // SendEvent("load-popup-success", {{"popup_id", id}}). It arrives in the next frame: whoever hears of it may
  // ask for the next popup.
  void SendEvent(std::string_view name, IAnalytics::Parameters parameters = {}) const;

 private:
  const std::string _prefix, _sdkVersion;
  const std::shared_ptr<IAnalytics> _analytics;  // may be null
};

}  // namespace platform
