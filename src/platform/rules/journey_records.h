#pragma once

#include "configuration/event_settings.h"
#include "engine/core/date_time.h"
#include "engine/core/event.h"
#include "platform/popups/popup_service.h"
#include "platform/popups/popup_tool.h"

namespace platform {

class IPlatformNetworking;

enum class JourneyState : int32_t { Unknown, Eligible, PartOf, Finished };
enum class PopupState : int32_t { NotMatchingConditions, ToBeShown };

// What a journeys' service says about a player. The members have the names of its JSON.
struct PlayerJourneyState {
  struct Action {
    static constexpr std::string_view Popup = "popup", CrossPromoReward = "crossPromoReward";

    std::string actionID;
    std::string payload;  // JSON, as its type wants it
    std::string actionType;
    bool execute = false;  // true: do it now; false: only prepare it
    bool operator==(const Action&) const = default;
  };
  struct Counter {
    std::string eventName, counter;  // how often it happened, as text
    std::string groupBy, groupId;    // the group to which the count belongs; empty: everybody
  };
  struct PopupInstance {
    std::string popupId, actionId, state;
    PopupState ParsePopupState() const;
  };
  struct Journey {
    std::string journeyId;
    std::string state;  // a name or a number
    int32_t currentStepIndex = 0;
    std::vector<Counter> individualCounters, globalCounters;
    std::vector<PopupInstance> popups;
    JourneyState ParseJourneyState() const;
  };

  std::optional<std::vector<std::string>> events;  // those the service wants to get; nullopt: unchanged
  std::vector<Action> actions;
  std::vector<Journey> instanceStates;
};

// Returns a member of an action's payload, whatever the letter case of its name.
std::string TextInPayload(const json::Value& payload, std::string_view name);

// A popup that a step of a journey shows.
struct JourneyPopupAction {
  std::string PopupId;  // the popup's id in the popup tool
  int32_t RetryCount = 0;
  std::string Id;  // the action's id at the service
  bool Execute = false;

  bool operator==(const JourneyPopupAction& other) const {
    return Id == other.Id && PopupId == other.PopupId;
  }
};

// What makes one journeys' client differ from another.
struct JourneyProfile {
  configuration::PlayerJourneyConfiguration settings;
  std::string playerId, accessToken;  // as the journeys' service knows the player
  std::string address;                // of the service
  std::string version = "2.1.3";      // of the client, as the service knows it
  // Sends requests through the platform, whose service tells games apart by tenant. Null: the client sends
  // them itself.
  std::shared_ptr<IPlatformNetworking> networking;
  std::string tenantId;
  bool polls = true;                // false: asks for the player's state only when told to
  bool reportsAll = false;          // false: only what operators have switched on
  bool reportsAnswers = false;      // reports requests when they are answered, not when they are sent
  bool reportsPreparations = true;  // also reports popups that were read but aren't due yet
  bool confirmsAgain = false;       // confirms an action again if the service repeats it
  std::string actionText = "ActionId:{0} Payload:{1} Type:{2} Execute:{3}";  // in reports
  std::filesystem::path folder;           // one for each client, as file names are the same
  std::shared_ptr<IAnalytics> analytics;  // whose events it reacts to
  core::Ref<IPopupTool> popupTool;
  // Calls `take` for each push on a route, as long as the returned connection lives.
  using Take = std::function<void(const PlayerJourneyState&)>;
  std::function<core::Connection(const std::string& route, Take take)> subscribe;
  std::function<void()> onReady;  // the first state has arrived
};

// Reports what journeys do, as far as operators want to know.
class PlayerJourneyAnalytics {
 public:
  explicit PlayerJourneyAnalytics(const JourneyProfile& profile)
      : _analytics(profile.analytics),
        _enabled(profile.settings.AnalyticsEventsEnabled.begin(),
                 profile.settings.AnalyticsEventsEnabled.end()),
        _reportsAll(profile.reportsAll) {}

  void SendEvent(const std::string& name, const AnalyticsParameters& parameters = {}) const {
    if (_reportsAll || _enabled.contains(name)) _analytics->SendEvent(name, parameters);
  }
  void SendFailure(const std::string& name, const ApiError& error) const {
    SendEvent(name, {{"statusCode", std::to_string(error.StatusCode)},
                     {"error", error.what()},
                     {"exception", error.Exception}});
  }

 private:
  const std::shared_ptr<IAnalytics> _analytics;
  const std::set<std::string> _enabled;
  const bool _reportsAll;
};

}  // namespace platform
