#pragma once

#include "configuration/event_settings.h"
#include "engine/core/date_time.h"
#include "engine/core/event.h"
#include "platform/popups/popup_tool.h"

namespace json {
class Value;
}

namespace platform {

// What a journeys' service says of a player. The names are those of its JSON.
struct PlayerJourneyState {
  struct Action {
    std::string actionID;
    std::string payload;     // JSON, as its type wants it
    std::string actionType;  // "popup"
    bool execute = false;    // now; else it is only made ready
  };
  struct Counter {
    std::string eventName, counter;  // how often it happened, as text
  };
  struct Journey {
    std::string journeyId;
    std::vector<Counter> individualCounters, globalCounters;
  };

  std::optional<std::vector<std::string>> events;  // those that it wants to hear of; none: as before
  std::vector<Action> actions;
  std::vector<Journey> instanceStates;
};

// A popup that a step of a journey shows.
struct JourneyPopupAction {
  std::string PopupId;  // the popup tool's
  int32_t RetryCount = 0;
  std::string Id;  // the step's, at the service
  bool Execute = false;

  bool operator==(const JourneyPopupAction& other) const {
    return Id == other.Id && PopupId == other.PopupId;
  }
};

// What makes one journeys' client differ from another.
struct JourneyProfile {
  configuration::PlayerJourneyConfiguration settings;
  std::string playerId, accessToken;      // as its service knows him
  std::string address;                    // of the service
  std::filesystem::path folder;           // one each: all write files of the same names
  std::shared_ptr<IAnalytics> analytics;  // whose events it answers
  core::Ref<IPopupTool> popupTool;
  // Hands over what the service sends unasked on a route, as long as the connection lives.
  std::function<core::Connection(const std::string& route, std::function<void(const json::Value&)> take)>
      subscribe;
  std::function<void()> onReady;  // the first state is there
};

// Reports what journeys do, as far as operators want to know.
class PlayerJourneyAnalytics {
 public:
  explicit PlayerJourneyAnalytics(const JourneyProfile& profile)
      : _analytics(profile.analytics),
        _enabled(profile.settings.AnalyticsEventsEnabled.begin(),
                 profile.settings.AnalyticsEventsEnabled.end()) {}

  void SendEvent(const std::string& name, const AnalyticsParameters& parameters = {}) const {
    if (_enabled.contains(name)) _analytics->SendEvent(name, parameters);
  }

 private:
  const std::shared_ptr<IAnalytics> _analytics;
  const std::set<std::string> _enabled;
};

}  // namespace platform
