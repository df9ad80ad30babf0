/*
 * Turns the words of criteria into typed values. CriteriaFieldFetcher::Fetch chooses the source by
 * the first character: event parameters, counters and system values, the game, or the word itself.
 * Words, parameters and the game's values pass through CriteriaValue, so "5" is the number 5 in
 * each case. A nullopt makes CriteriaCalculator throw once it uses the operand, whereas null is an
 * empty value that it can compare. CriteriaFieldFetcherDelegator can take the game's place and
 * passes each question to the first module that knows the field.
 */
#include "engine/core/shared_random.h"
#include "engine/core/text.h"
#include "foundation/time/trusted_clock.h"
#include "platform/api/result.h"
#include "platform/popups/live_ops_log.h"
#include "platform/rules/criteria.h"

namespace platform {

namespace {

// Spaces around a word are ignored for booleans and numbers, so " TRUE " is true, but a text keeps
// them. A number that isn't finite stays a text.
json::Value CriteriaValue(const std::string& text) {
  const std::string_view word = core::Trim(text);
  for (const bool value : {true, false})
    if (core::EqualsIgnoringCase(word, value ? "true" : "false")) return value;
  const auto number = core::ParseNumber<double>(word);
  return number && std::isfinite(*number) ? json::Value(*number) : json::Value(text);
}

// Returns nullopt for lists and objects.
std::optional<json::Value> CriteriaValue(const json::Value& value) {
  // Null gives nullopt, too. FetchFromGame depends on that to go on when the game doesn't know a
  // field.
  if (value.IsText() || value.IsNumber() || value.IsBool()) return CriteriaValue(json::ToText(value));
  return std::nullopt;
}

json::Value WholeNumber(int64_t number) { return double(number); }

}  // namespace

CriteriaFieldFetcherDelegator& CriteriaFieldFetcherDelegator::Add(Module module) {
  _modules.push_back(std::move(module));
  return *this;
}

// Asks all modules even after one has agreed, since a conflict can only be found that way. The
// modules added first win. _modules keeps owning the result.
ILiveOpsCriteriaFieldFetcher* CriteriaFieldFetcherDelegator::FetcherFor(
    const std::string& description) const {
  std::vector<ILiveOpsCriteriaFieldFetcher*> fetchers;
  std::vector<std::string> names;
  for (const Module& module : _modules)
    if (module->CanFetchField(description)) {
      fetchers.push_back(module.get());
      names.push_back(detail::TypeName(typeid(*fetchers.back())));
    }
  if (fetchers.size() > 1)
    _analytics->SendEvent("ra:criteria-field-fetcher-conflict",
                          {{"fetchers", core::Join(names, ",")}, {"description", description}});
  return fetchers.empty() ? nullptr : fetchers.front();
}

json::Value CriteriaFieldFetcherDelegator::Fetch(const std::string& description) {
  auto* const fetcher = FetcherFor(description);
  return fetcher ? fetcher->Fetch(description) : json::Value();
}
json::Value CriteriaFieldFetcherDelegator::FetchArray(const std::string& description) {
  auto* const fetcher = FetcherFor(description);
  return fetcher ? fetcher->FetchArray(description) : json::Value();
}
// FetchFromGame passes only the first part of a path, so CanFetchField has to accept that name as
// well for the object to be found.
json::Value CriteriaFieldFetcherDelegator::AutoFetch(const std::string& name) {
  auto* const fetcher = FetcherFor(name);
  return fetcher ? fetcher->AutoFetch(name) : json::Value();
}

std::optional<json::Value> CriteriaFieldFetcher::Fetch(const std::string& description,
                                                       const TriggerEvent& event) const {
  // front() mustn't be called on an empty text.
  const char kind = description.empty() ? '\0' : description.front();
  if (kind == '!') return FetchInternal(std::string_view(description).substr(1), event);
  if (kind != '~' && kind != '*') return ReadText(description);

  std::optional<json::Value> found;
  if (_game && kind == '~') {
    found = FetchFromGame(description.substr(1));
  } else if (_game) {
    const json::Value items = _game->FetchArray(description.substr(1));
    // An empty list counts as found. An item that is no plain value becomes null below, so Length
    // still counts it.
    if (items.IsArray()) found = json::Array();
    for (size_t i = 0; i < items.Size(); ++i) found->Add(CriteriaValue(items[i]).value_or(nullptr));
  }
  if (!found)
    _events.SendProblem("ra:criteria-field-not-found",
                        {{"field", description}, {"trigger_name", event.EventName}});
  return found;
}

json::Value CriteriaFieldFetcher::ReadText(const std::string& text) const {
  json::Value value = CriteriaValue(text);
  if (!_groupsDigits || !value.IsText()) return value;
  // A comma groups digits only before the point and after a digit: "1,234.5" becomes 1234.5, while
  // "a,b" and "1.5,2" stay texts.
  const size_t whole = std::min(text.find('.'), text.size()), comma = text.find(',');
  if (comma >= whole || comma == 0 || !std::isdigit(uint8_t(text[comma - 1]))) return value;
  json::Value number = CriteriaValue(core::Replace(text.substr(0, whole), ",", "") + text.substr(whole));
  return number.IsNumber() ? number : value;
}

std::optional<json::Value> CriteriaFieldFetcher::FetchInternal(std::string_view description,
                                                               const TriggerEvent& event) const {
  const size_t point = description.find('.');
  if (point == description.npos) return std::nullopt;
  // Only the first point separates, so a parameter's name may contain more of them.
  const std::string_view accessor = description.substr(0, point), key = description.substr(point + 1);
  if (accessor == "event") {
    const auto parameter = event.Parameters.find(key);
    if (parameter != event.Parameters.end()) return ReadText(parameter->second);
    _events.SendProblem("ra:unknown-trigger-param",
                        {{"trigger_name", event.EventName}, {"param", std::string(key)}});
    // A missing parameter counts as empty, so the comparison goes on instead of throwing.
    return json::Value();
  }
  if (accessor == "counter") return FetchCounter(key);
  if (accessor == "random") {
    if (key == "double") return double(core::SharedRandom::Range(0, INT32_MAX)) / INT32_MAX;
    if (key == "percentage") return WholeNumber(core::SharedRandom::Range(0, 99));  // 0 to 98
  }
  if (accessor == "system") {
    if (key == "platform") return json::Value("android");
    if (key == "bundle") return json::Value(_bundleId);
    if (key == "timestamp") return WholeNumber(foundation::AppDateTime::UtcNow().UnixSeconds());
  }
  LiveOpsLog::Warning("Criteria ask for the unknown \"{field}\"", {description});
  return std::nullopt;
}

std::optional<json::Value> CriteriaFieldFetcher::FetchCounter(std::string_view key) const {
  const std::vector<std::string_view> parts = core::Split(key, '.');
  // Exactly four parts, such as "days", "0", "actions" and "7". An event whose name contains a
  // point gives more and isn't found.
  if (parts.size() != 4 || parts[3].empty()) return std::nullopt;
  const auto window = core::ParseNumber<int64_t>(parts[1]);
  const bool areDays = parts[0] == "days", areActions = parts[2] == "actions";
  if (!window || (!areDays && parts[0] != "sessions")) return std::nullopt;
  if (areActions) {
    const auto id = core::ParseNumber<int64_t>(parts[3]);
    if (!id) return std::nullopt;
    // Written out again, "07" becomes "7", the form in which StoreAction keeps its keys.
    const std::string action = std::to_string(*id);
    return WholeNumber(areDays ? _counters.CountActionsOverDays(action, *window)
                               : _counters.CountActionsOverSessions(action, *window));
  }
  if (parts[2] != "triggers") return std::nullopt;
  return WholeNumber(areDays ? _counters.CountEventsOverDays(parts[3], *window)
                             : _counters.CountEventsOverSessions(parts[3], *window));
}

// Asks the game for the field by its whole description. If the game doesn't know it, asks for the object that
// the first part names, and looks up the other parts in that object.
std::optional<json::Value> CriteriaFieldFetcher::FetchFromGame(const std::string& description) const {
  if (const auto field = CriteriaValue(_game->Fetch(description))) return field;
  const std::vector<std::string_view> path = core::Split(description, '.');
  json::Value value = path.size() > 1 ? _game->AutoFetch(std::string(path[0])) : json::Value();
  // Ends at a null on the way. CriteriaValue turns that into nullopt, as it does with an object or
  // a list at the end of the path.
  for (size_t i = 1; i < path.size() && !value.IsNull(); ++i) {
    const json::Value* const member = value.Find(path[i]);
    if (!member) {
      LiveOpsLog::Error("Criteria ask for {field}, which has no {part}", {description, path[i]});
      return std::nullopt;
    }
    // `member` points into `value`, so it is copied before `value` is overwritten.
    value = json::Value(*member);
  }
  return CriteriaValue(value);
}

}  // namespace platform
