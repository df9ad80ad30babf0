#pragma once

#include "platform/popups/popup_tool.h"
#include "platform/rules/rules_profile.h"

namespace platform {

// Reacts to what players do as operators have planned it: with a popup, or with an action that the game
// itself carries out.
class RemoteActions final : public core::Object {
 public:
  RemoteActions(RulesProfile profile, core::Ref<IPopupTool> popupTool);  // null: popups can't show
  ~RemoteActions() override;

  void Dispose();  // saves the counters, so that the next object can read them at once

  using Trigger = ApiConfig::Trigger;
  using Action = ApiConfig::Action;

  void Poll();               // asks for the rules now, and again at intervals if the settings say so
  void EnableApiRequests();  // also resumes requests that Dispose has paused
  bool IsNetworkEnabled() const { return _isNetworkEnabled; }  // true after EnableApiRequests

  // The current rules, if there are any.
  bool IsInitialized() const { return _hasRules; }
  const core::OrderedMap<std::string, Trigger>& Triggers() const { return _triggers; }  // by event
  const core::OrderedMap<int32_t, Action>& Actions() const { return _actions; }

  bool SaveCounters();  // false: they were saved just before, or there are none

 private:
  using Rule = ApiConfig::Rule;

  void Initialize();
  core::Task<> PollLater();
  void ApplyRules(const ApiConfig& rules);
  void UpdatePopupIds(const std::vector<Action>& actions);
  void UpdatePopupList();
  void OnRulesFailed(const ApiError& error);
  std::string RuleIds() const;

  void OnEvent(const std::string& name, const AnalyticsParameters& parameters);
  void HandleTrigger(const Trigger& trigger, const TriggerEvent& event);
  bool Matches(const Trigger& trigger, const Rule& rule, const TriggerEvent& event) const;
  void Execute(const Action& action, int32_t ruleId, const TriggerEvent& event);
  void ExecutePopupAction(const Action& action, int32_t ruleId);
  void ShowPopup(int32_t actionId, const std::string& popupId, int32_t ruleId);
  void OnPopupShown(const ShowSuccessArgs& shown);
  std::string PayloadEnrichment(const std::string& payload, const TriggerEvent& event) const;

  void OnPause(bool) { SaveCounters(); }
  void WriteCounters() const;

  const RulesProfile _profile;
  const RulesEvents _events;
  const core::Ref<IPopupTool> _popupTool;

  core::OrderedMap<std::string, Trigger> _triggers;
  std::map<int32_t, ApiConfig::Criteria> _criteria;
  core::OrderedMap<int32_t, Action> _actions;
  core::OrderedMap<int32_t, std::string> _popupIds;  // by action id
  bool _hasRules = false, _isRefused = false, _isNetworkEnabled = false;

  std::vector<TriggerEvent> _earlyEvents;
  std::vector<std::string> _handled;              // events that are being handled
  std::map<int32_t, std::string> _waitingPopups;  // by action id; actions count once their popups show
  double _lastSave = -1e9;
  core::CancelSource _nextPoll;

  // Set by Initialize.
  std::optional<CounterStorage> _counters;
  std::optional<CriteriaFieldFetcher> _fields;
  std::optional<CriteriaCalculator> _calculator;
  std::optional<RulesApi> _api;
  std::optional<TriggerListener> _listener;
};

}  // namespace platform
