#pragma once

#include "analytics/player_facts.h"
#include "analytics/rudara_analytics.h"
#include "platform/api/recording_analytics.h"
#include "session/player_collection.h"
#include "ui/framework/client_services.h"

namespace ui {

// Records what a session's screens report from now on.
struct ScreenReports {
  explicit ScreenReports(ClientServices& services) {
    services.Analytics = std::make_shared<analytics::RudaraAnalytics>(analytics::AnalyticsServices{
        .Module = module,
        .Configuration = services.Configuration,
        .Clock = services.Clock,
        .Collection = [session = Services(&services)] {
          return session::ReadPlayerCollection(*session->Caches, session->Configs);
        }});
  }

  // Returns these parameters of all events with this name, such as "settings True False, settings True True,
  // ".
  std::string Of(const std::string& event, std::initializer_list<const char*> parameters) const {
    std::string all;
    for (const std::string& sent : module->Events) {
      if (!sent.starts_with(event + " ")) continue;
      const json::Value values = json::Parse(sent.substr(event.size() + 1));
      for (const char* separator = ""; const char* parameter : parameters)
        all += std::exchange(separator, " ") + values[parameter].Text();
      all += ", ";
    }
    return all;
  }

  const std::shared_ptr<platform::RecordingAnalytics> module =
      std::make_shared<platform::RecordingAnalytics>();
};

}  // namespace ui
