/*
 * Turns analytics events into popups or game actions, following rules that a service sends.
 * Initialize connects the rules, the popup tool, the application and analytics, then polls;
 * ApplyRules fills the lookup tables and replays events that came too early. After that OnEvent
 * finds the trigger for an event, HandleTrigger chooses the rules whose criteria hold, and Execute
 * posts their actions to the next frame. The counters of executed actions are also handed to the
 * field fetcher that the criteria use, and are written on pause, on quitting and on Dispose. If
 * the constructor stops early, the optional members stay empty.
 */
#include "platform/rules/remote_actions.h"

#include "engine/core/application.h"
#include "engine/core/delay.h"
#include "engine/core/dispatch_queue.h"
#include "engine/core/guard.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "platform/popups/live_ops_log.h"

namespace platform {

namespace {

// Builds a JSON object with an entry for each rule, in the order in which the rules were handled.
class RuleReport {
 public:
  // Add(7, x) and then Add(9, y) leave "7" : x,"9" : y in the text. Ids aren't compared here;
  // HandleTrigger skips repeated rules, so a key doesn't occur twice.
  void Add(int32_t ruleId, const json::Value& entry) {
    _entries += (_entries.empty() ? "\"" : ",\"") + std::to_string(ruleId) + "\" : " + json::Write(entry);
  }
  std::string Text() const { return "{" + _entries + "}"; }

 private:
  // Kept without the braces, so that a report without rules still gives {}.
  std::string _entries;
};

// For a holder with key k that counted 2 in time frame 3 of its sessions, the result is {"k":
// {"sessions": [{"timeFrameValue": 3, "countValue": 2}], "days": []}}.
json::Value CountersOf(const CounterStorage::Holders& holders) {
  const auto list = [](const std::vector<CounterStorage::Counter>& counters) {
    json::Value items = json::Array();
    for (const auto& [frame, count] : counters)
      items.Add(json::Object({{"timeFrameValue", frame}, {"countValue", count}}));
    return items;
  };
  json::Value all = json::Object();
  for (const auto& [key, holder] : holders)
    all.Set(key, json::Object({{"sessions", list(holder.sessions)}, {"days", list(holder.days)}}));
  return all;
}

template <class Map>
std::string KeysOf(const Map& map) {
  std::vector<std::string> keys;
  for (const auto& [key, value] : map) keys.push_back(std::to_string(key));
  return core::Join(keys, ",");
}

std::string EnabledRules(const configuration::RemoteActionsConfiguration& settings) {
  std::vector<std::string> enabled;
  for (const auto& [id, rule] : settings.rules)
    if (rule.enabled) enabled.push_back(id);
  return core::Join(enabled, ",");
}

}  // namespace

// `_events` reads `_profile`, not the parameter that has been moved from, so `_profile` must stay
// declared before it.
RemoteActions::RemoteActions(RulesProfile profile, core::Ref<IPopupTool> popupTool)
    : _profile(std::move(profile)),
      _events{_profile.eventPrefix, _profile.analytics},
      _popupTool(std::move(popupTool)) {
  _events.SendEvent("ra:sdk-initialization-start", {{"player_public_id", _profile.playerId},
                                                    {"rc_enabled_rules", EnabledRules(_profile.settings)}});
  // A null `ask` is what RulesApi::ServiceOfGame returns without a token. After this exit there is
  // no API, listener or counter storage: Poll does nothing, SaveCounters returns false and Dispose
  // returns at once.
  if (!_profile.settings.enabled || !_profile.ask) {
    const std::string cause =
        std::string("remote-actions initialization dismissed: ") +
        (_profile.settings.enabled ? "api token is not defined" : "disabled by remote-config");
    LiveOpsLog::Warning("{cause}", {cause});
    _events.SendEvent("ra:sdk-initialization-cancel",
                      {{"player_public_id", _profile.playerId}, {"cause", cause}});
    return;
  }
  Initialize();
  _events.SendEvent("ra:sdk-initialization-finish", {{"player_public_id", _profile.playerId}});
}

RemoteActions::~RemoteActions() { Dispose(); }

void RemoteActions::Dispose() {
  // The listener doubles as the sign that Initialize has run and Dispose hasn't, so a second call,
  // such as the destructor's, does nothing.
  if (!_listener) return;
  // This goes first, so that the reports sent below no longer come back through OnEvent.
  _listener.reset();
  _api->Pause();
  WriteCounters();
  // `_counters` isn't reset along with the tables, because actions already posted to the next
  // frame still store their counts there.
  _hasRules = false;
  _triggers.clear();
  _criteria.clear();
  _actions.clear();
  _popupIds.clear();
  _events.SendEvent("ra:dispose-sdk", {{"player_public_id", _profile.playerId}});
}

// The order matters: the fields need the counters, the calculator needs the fields, and the
// handlers use all of them. Polling comes last, when everything that can receive an answer is in
// place.
void RemoteActions::Initialize() {
  const int32_t session = NextSession(_profile.folder, _profile.sessionFileType);
  _counters.emplace(_profile.folder, _profile.settings.analyticsSettings.useSessionCount
                                         ? session
                                         : _profile.identification->SessionCount);
  _fields.emplace(_profile.fields, _profile.identification->BundleId, *_counters, _events,
                  _profile.groupsDigits);
  _calculator.emplace(*_fields, _events);
  _api.emplace(_profile.ask);
  _api->OnRules.Add<&RemoteActions::ApplyRules>(this);
  _api->OnFailure.Add<&RemoteActions::OnRulesFailed>(this);
  if (_popupTool) _popupTool->OnShowSuccess.Add<&RemoteActions::OnPopupShown>(this);
  core::Application::PauseChanged.Add<&RemoteActions::OnPause>(this);
  // Quitting writes directly, whereas a pause goes through SaveCounters and may be skipped when
  // the last save is recent.
  core::Application::Quitting.Add<&RemoteActions::WriteCounters>(this);
  _listener.emplace(_profile.analytics, [self = core::Ref<RemoteActions>(this)](
                                            const std::string& name, const AnalyticsParameters& parameters) {
    if (self) self->OnEvent(name, parameters);
  });
  Poll();
}

// Starts a request, unless one is under way, and with polling enabled plans the next call of
// itself through PollLater.
void RemoteActions::Poll() {
  if (!_api) return;
  _api->GetRules();
  if (_profile.onPoll) _profile.onPoll();
  if (_profile.settings.enablePollingOfGetRules) PollLater().Forget();
}

void RemoteActions::EnableApiRequests() {
  if (_api) _api->Resume();
  _isNetworkEnabled = true;
  _events.SendEvent("ra:enable-api-requests", {{"player_public_id", _profile.playerId}});
}

core::Task<> RemoteActions::PollLater() {
  // Each Poll plans a successor, so a call from outside would start a second series if the earlier
  // wait weren't cancelled here.
  _nextPoll.Cancel();
  _nextPoll = core::CancelSource();
  const auto waiting =
      core::Delay(std::max(_profile.settings.timeToPollGetRulesInSeconds, 1), _nextPoll.Token());
  co_await waiting;
  Poll();
}

// Replaces the rules as a whole; nothing of the previous set is merged. If two triggers share an
// event name, or two actions an id, the later one wins.
void RemoteActions::ApplyRules(const ApiConfig& rules) {
  _events.SendEvent("ra:get-rules-success");
  _triggers.clear();
  for (const Trigger& trigger : rules.triggers) _triggers.insert_or_assign(trigger.event_name, trigger);
  _criteria.clear();
  for (const ApiConfig::Criteria& criteria : rules.criteria) _criteria[criteria.id] = criteria;
  _actions.clear();
  for (const Action& action : rules.actions) _actions.insert_or_assign(action.id, action);
  UpdatePopupIds(rules.actions);
  // Must be set before the early events are replayed, or OnEvent would put them aside again.
  _hasRules = true;
  _events.SendEvent("ra:get-rules-success",
                    {{"player_public_id", _profile.playerId}, {"rule_ids", RuleIds()}});
  UpdatePopupList();
  // The exchange empties the member and gives the loop a list of its own, so events that arrive
  // during the replay can't disturb the iteration.
  for (const TriggerEvent& early : std::exchange(_earlyEvents, {}))
    OnEvent(early.EventName, early.Parameters);
  if (_profile.onRules) _profile.onRules();
}

// Maps action ids to popup ids: action 4 with the payload {"popupId": "sale"} gives 4 -> "sale".
// The try stands inside the loop, so an unreadable payload costs only its own action, which
// ExecutePopupAction later finds missing.
void RemoteActions::UpdatePopupIds(const std::vector<Action>& actions) {
  _popupIds.clear();
  for (const Action& action : actions) try {
      if (action.type == Action::Popup)
        _popupIds.Add(action.id, json::ToText(json::Parse(action.payload, "payload")["popupId"]));
    } catch (const core::Error& error) {
      LiveOpsLog::Error("The popup of action {action} can't be read: {reason}", {action.id, error.what()});
      _events.SendEvent("ra:popup-failed-deserialization",
                        {{"error", error.what()}, {"action_id", std::to_string(action.id)}});
    }
}

void RemoteActions::UpdatePopupList() {
  if (!_popupTool) return;
  // An empty list is only reported; the tool isn't called and isn't told to drop an earlier list.
  if (_popupIds.empty()) {
    return _events.SendEvent("ra:empty-popup-list", {{"player_public_id", _profile.playerId},
                                                     {"rc_enabled_rules", EnabledRules(_profile.settings)},
                                                     {"action_ids", KeysOf(_actions)},
                                                     {"rule_ids", RuleIds()}});
  }
  std::vector<std::string> popupIds;
  for (const auto& [action, popupId] : _popupIds) popupIds.push_back(popupId);
  _popupTool->UpdatePopupList(popupIds);
}

std::string RemoteActions::RuleIds() const {
  std::vector<std::string> ids;
  for (const auto& [event, trigger] : _triggers)
    for (const Rule& rule : trigger.rules.value_or(std::vector<Rule>()))
      ids.push_back(std::to_string(rule.id));
  return core::Join(ids, ",");
}

void RemoteActions::OnRulesFailed(const ApiError& error) {
  LiveOpsLog::Warning("There are no new rules: {reason} {exception}", {error.what(), error.Exception});
  _events.SendEvent("ra:get-rules-failed", {{"statusCode", std::to_string(error.StatusCode)},
                                            {"error", error.what()},
                                            {"exception", error.Exception}});
  // RulesApi also reports answers it couldn't read, with their success status. Those don't count
  // as refusals, so early events wait on for the next poll; a 403, for example, ends the waiting.
  _isRefused = error.StatusCode >= 300;
  if (_isRefused) _earlyEvents.clear();  // there won't be rules for them
  if (_profile.onRulesFailed) _profile.onRulesFailed(error.what());
}

// Until rules have arrived, events are kept or dropped, depending on the profile. Later ones count
// only if a trigger has their name and a list of rules, which HandleTrigger relies on when it
// dereferences that list.
void RemoteActions::OnEvent(const std::string& name, const AnalyticsParameters& parameters) {
  if (!_hasRules) {
    if (_profile.keepEarlyEvents && !_isRefused) _earlyEvents.push_back({name, parameters});
    return;
  }
  const auto known = _triggers.find(name);
  if (known == _triggers.end() || !known->second.rules) return;
  // A rule that reacts to reports about rules would trigger itself for ever.
  if (std::ranges::find(_handled, name) != _handled.end()) return;
  // Works as a stack, since handling one event can send others that come back here before it is
  // finished. Different names may nest; a name that is already on the stack is ignored.
  _handled.push_back(name);
  const Trigger trigger = known->second;  // a copy, as a listener may dispose of the rules
  core::Guarded(name, [&] { HandleTrigger(trigger, {name, parameters}); });
  _handled.pop_back();
}

// Goes through the rules in the order of the trigger. After the first executed action that isn't
// composable, only composable ones may follow. With rules 1 (not composable), 2 (not composable)
// and 3 (composable), all matching and enabled, 1 and 3 run, and 2 isn't even listed as eligible.
void RemoteActions::HandleTrigger(const Trigger& trigger, const TriggerEvent& event) {
  std::set<int32_t> seen;
  RuleReport eligible, executed;
  bool hasExecuted = false, isExclusiveDone = false;
  for (const Rule& rule : *trigger.rules) {
    const auto known = _actions.find(rule.action.id);
    if (known == _actions.end() || seen.contains(rule.id)) {
      LiveOpsLog::Error("Rule {rule} of {event} has no action, or stands there twice",
                        {rule.id, event.EventName});
      continue;
    }
    // Copied, because a listener to a report sent below may dispose of the rules and clear
    // `_actions`. The remaining rules then find no action and are skipped.
    const Action action = known->second;
    if (isExclusiveDone && !action.composable) continue;
    seen.insert(rule.id);
    const bool matches = Matches(trigger, rule, event), isEnabled = _profile.settings.IsRuleEnabled(rule.id);
    // Recorded before the decision, so the report also shows rules that failed, and whether the
    // criteria or the settings stopped them.
    eligible.Add(rule.id, json::Object({{"CriteriaMatch", matches}, {"RuleEnabled", isEnabled}}));
    if (!matches || !isEnabled) continue;
    Execute(action, rule.id, event);
    executed.Add(rule.id, json::Object({{"ActionId", action.id}, {"ActionType", action.type}}));
    hasExecuted = true;
    // Only an executed action closes the way for others; an exclusive rule that doesn't match or
    // is disabled leaves the next one its chance.
    isExclusiveDone = isExclusiveDone || !action.composable;
  }

  AnalyticsParameters report{{"trigger_id", std::to_string(trigger.id)},
                             {"trigger_event", trigger.event_name},
                             {"rules", eligible.Text()},
                             {"player_public_id", _profile.playerId.empty() ? "NULL" : _profile.playerId}};
  _events.SendEvent("ra:eligible-rules", report);
  if (!hasExecuted) return;
  // The second report reuses the first, with the executed actions in place of the eligible rules.
  report.erase("rules");
  report["actions"] = executed.Text();
  _events.SendEvent("ra:actions-executed", report);
}

// Criteria that are missing or malformed count as met.
bool RemoteActions::Matches(const Trigger& trigger, const Rule& rule, const TriggerEvent& event) const {
  const auto report = [&](std::string_view name, int32_t criteriaId) {
    _events.SendEvent(name, {{"trigger_id", std::to_string(trigger.id)},
                             {"trigger_event", trigger.event_name},
                             {"rule_id", std::to_string(rule.id)},
                             {"criteria_id", std::to_string(criteriaId)}});
  };
  bool matches = true;
  for (const auto [id] : rule.criteria) {
    const auto criteria = _criteria.find(id);
    if (criteria == _criteria.end()) {
      LiveOpsLog::Error("remote-actions unknown criteria ({0}) for rule ({1})", {id, rule.id});
      report("ra:error-missing-criteria", id);
    } else if (matches) {
      try {
        matches = _calculator->Calculate(event, criteria->second.operation);
      } catch (const MalformedCriteriaException& error) {
        LiveOpsLog::Error("remote-actions failed to calculate criteria ({0}) for rule ({1}): {2}",
                          {id, rule.id, error.what()});
        report("ra:error-malformed-criteria", id);
      }
    }
  }
  return matches;
}

// Acts in the next frame, because code that sends an event doesn't expect a popup to open meanwhile.
void RemoteActions::Execute(const Action& action, int32_t ruleId, const TriggerEvent& event) {
  if (action.type == Action::Popup) return ExecutePopupAction(action, ruleId);
  if (!_profile.custom) return;
  Action filled = action;
  // Filled in now and not in the posted code, because `event` is a reference that needn't outlive
  // this call.
  filled.payload = PayloadEnrichment(action.payload, event);
  core::DispatchQueue::Post([self = core::Ref<RemoteActions>(this), filled = std::move(filled)] {
    if (!self) return;
    self->_profile.custom(filled);
    // Checked again, because the game's handler may have destroyed this object. The action counts
    // only after the handler has returned.
    if (self) self->_counters->StoreAction(filled.id);
  });
}

void RemoteActions::ExecutePopupAction(const Action& action, int32_t ruleId) {
  const auto popup = _popupIds.find(action.id);
  // The first problem that applies is reported, in this order. Without one, `popup` is valid and
  // its id isn't empty.
  const char* const problem = popup == _popupIds.end() ? "ra:popup-action-not-found"
                              : popup->second.empty()  ? "ra:popup-id-is-null-or-empty"
                              : !_popupTool            ? "ra:popup-tool-not-initialized"
                                                       : nullptr;
  if (problem) {
    const auto& debug = _profile.settings.analyticsSettings;
    if (debug.enableDebug && debug.sendPopupActionEvents)
      _events.SendEvent(problem, {{"rule-id", std::to_string(ruleId)}});
    return;
  }
  core::DispatchQueue::Post(
      [self = core::Ref<RemoteActions>(this), actionId = action.id, popupId = popup->second, ruleId] {
        if (self) self->ShowPopup(actionId, popupId, ruleId);
      });
}

void RemoteActions::ShowPopup(int32_t actionId, const std::string& popupId, int32_t ruleId) try {
  _events.SendEvent("ra:rule-action-executed-" + std::to_string(ruleId));
  if (!_popupTool) return;
  // Noted before the call, so that OnPopupShown finds the action even if the tool reports success
  // from within ShowPopup.
  _waitingPopups[actionId] = popupId;
  _popupTool->ShowPopup(popupId);
} catch (const std::exception& error) {
  LiveOpsLog::Error("Error on show popup: {reason}", {error.what()});
  _events.SendEvent("ra:show-popup-error", {{"message", error.what()}});
}

// One showing counts for each action that waits for this popup: if actions 4 and 9 both wait for
// "sale", both are stored and removed. Popups that weren't requested here match nothing.
void RemoteActions::OnPopupShown(const ShowSuccessArgs& shown) {
  for (const auto& [actionId, popupId] : _waitingPopups)
    if (popupId == shown.PopupId) _counters->StoreAction(actionId);
  std::erase_if(_waitingPopups, [&](const auto& waiting) { return waiting.second == shown.PopupId; });
}

// Replaces each placeholder "$field$", quotes included, by the value of that field as JSON.
std::string RemoteActions::PayloadEnrichment(const std::string& payload, const TriggerEvent& event) const {
  const auto write = [](const json::Value& field) { return json::Write(json::ToText(field)); };
  std::string filled;
  std::string_view rest = payload;
  for (size_t start, end;
       (start = rest.find("\"$")) != rest.npos && (end = rest.find('"', start + 2)) != rest.npos;) {
    std::string_view words = rest.substr(start + 2, end - start - 2);
    if (!words.ends_with('$')) {  // plain text; its last quote may begin a placeholder
      filled += rest.substr(0, end);
      // The closing quote stays in `rest`. In "$5 off" the text 5 off doesn't end in a dollar
      // sign, so everything before that quote is copied and the search resumes at it. As `end` is
      // at least 2, each round makes progress.
      rest.remove_prefix(end);
      continue;
    }
    words.remove_suffix(1);
    filled += rest.substr(0, start);
    rest.remove_prefix(end + 1);
    const auto value = _fields->Fetch(std::string(words), event);
    if (!value) {
      filled += "null";
    } else if (value->IsArray()) {
      std::vector<std::string> items;
      for (const json::Value& item : value->Items()) items.push_back(write(item));
      // An empty list yields an array with one element, the text of a default value, rather than
      // an empty array.
      filled += "[" + (items.empty() ? write({}) : core::Join(items, ",")) + "]";
    } else {
      filled += write(*value);
    }
  }
  return filled.append(rest);
}

// Limits how often pauses cause writing: with a limit of 5000 ms, a call 3 seconds after the last
// save returns false. `_lastSave` starts far in the past, so the first call isn't held back.
bool RemoteActions::SaveCounters() {
  const double now = core::Time::UnscaledNow();
  if (!_counters || now - _lastSave < _profile.settings.counterStoreTTLMs / 1000.) return false;
  _lastSave = now;
  WriteCounters();
  return true;
}

// Needs `_counters`, which each caller ensures: SaveCounters tests it, and Dispose and the
// quitting handler act only after Initialize. The time measured covers the saving alone, not the
// report.
void RemoteActions::WriteCounters() const {
  const auto start = std::chrono::steady_clock::now();
  _counters->Save();
  const auto duration = std::chrono::steady_clock::now() - start;
  const auto& debug = _profile.settings.analyticsSettings;
  if (!debug.enableDebug || !debug.sendSaveCountersEvents) return;
  AnalyticsParameters report{
      {"player_public_id", _profile.playerId},
      {"duration", std::to_string(std::chrono::duration_cast<std::chrono::milliseconds>(duration).count())}};
  if (debug.sendCounterInfo) {
    report["action_counters"] = json::Write(CountersOf(_counters->Actions()));
    report["event_counters"] = json::Write(CountersOf(_counters->Events()));
  }
  _events.SendEvent("ra:counter-save", report);
}

}  // namespace platform
