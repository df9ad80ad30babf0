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

// What a journeys' service says of a player. The names are those of its JSON.
struct PlayerJourneyState {
  struct Action {
    static constexpr std::string_view Popup = "popup", CrossPromoReward = "crossPromoReward";

    std::string actionID;
    std::string payload;  // JSON, as its type wants it
    std::string actionType;
    bool execute = false;  // now; else it is only made ready
    bool operator==(const Action&) const = default;
  };
  struct Counter {
    std::string eventName, counter;  // how often it happened, as text
    std::string groupBy, groupId;    // among whom, if not among all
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

  std::optional<std::vector<std::string>> events;  // those that it wants to hear of; none: as before
  std::vector<Action> actions;
  std::vector<Journey> instanceStates;
};

// What an action's payload has under a name, in any letter case.
std::string TextInPayload(const json::Value& payload, std::string_view name);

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
  std::string playerId, accessToken;  // as its service knows him
  std::string address;                // of the service
  std::string version = "2.1.3";      // of the client, as the service knows it
  // Asks through the platform, whose service knows games by their tenants. Null: it asks by itself.
  std::shared_ptr<IPlatformNetworking> networking;
  std::string tenantId;
  bool polls = true;            // else it asks for the player's state when it is told to
  bool reportsAll = false;      // else what operators have switched on
  bool reportsAnswers = false;  // requests are reported once they are answered, else as they go out
  bool confirmsAgain = false;   // what was confirmed before, if the service names it once more
  std::string actionText = "ActionId:{0} Payload:{1} Type:{2} Execute:{3}";  // in reports
  std::filesystem::path folder;           // one each: all write files of the same names
  std::shared_ptr<IAnalytics> analytics;  // whose events it answers
  core::Ref<IPopupTool> popupTool;
  // Hands over what the service sends unasked on a route, as long as the connection lives.
  using Take = std::function<void(const PlayerJourneyState&)>;
  std::function<core::Connection(const std::string& route, Take take)> subscribe;
  std::function<void()> onReady;  // the first state is there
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
