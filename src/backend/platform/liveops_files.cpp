#include "backend/platform/liveops_files.h"

#include <unicode/regex.h>

#include "backend/platform/page_keys.h"
#include "backend/references.h"
#include "backend/shop/offers.h"
#include "engine/core/fields.h"
#include "engine/core/files.h"
#include "engine/core/json_limit.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/unknown_members.h"
#include "platform/api/rule_set.h"

FIELDS(backend::JourneyPlan::Step, {"count", &R::count}, {"popup", &R::popup}, {"campaign", &R::campaign})
FIELDS(backend::JourneyPlan, {"event", &R::event}, {"steps", &R::steps})

namespace backend {

namespace {

namespace fs = std::filesystem;
using Criteria = platform::ApiConfig::Criteria;

template <class Record>
void RequireId(const std::vector<Record>& records, int32_t id, int32_t rule, const char* kind) {
  if (std::ranges::find(records, id, &Record::id) == records.end())
    throw core::Format("rules.json, rule " + std::to_string(rule) + ": there is no " + kind + " " +
                       std::to_string(id));
}

// False for values that this game's clients don't know. Clients take a criteria with such a value as met, so
// a rule for a few players would reach all.
bool HasValue(const std::string& word) {
  constexpr const char* known =
      R"(!(event\..+|random\.(double|percentage)|system\.(platform|bundle|timestamp)|)"
      R"(counter\.(days|sessions)\.[0-9]+\.(actions\.[0-9]+|triggers\.[^.]+)))";
  UErrorCode error = U_ZERO_ERROR;
  if (word.starts_with('!'))
    return icu::RegexMatcher(icu::UnicodeString::fromUTF8(known), icu::UnicodeString::fromUTF8(word), 0,
                             error)
        .matches(error);
  return !word.starts_with('~') && !word.starts_with('*');
}

// Throws unless the operation compares two values, each of which may have $LENGTH, $MAX or $MIN in front.
void CheckOperation(const Criteria& criteria) {
  const std::string place = "rules.json, criteria " + std::to_string(criteria.id);
  int values = 0, comparisons = 0;
  for (const std::string& word : criteria.operation) {
    if (word.size() < 2 || !word.starts_with('$')) {
      if (!HasValue(word)) throw core::Format(place + ": the game has no value " + word);
      ++values;
      continue;
    }
    const auto known = std::ranges::find(Criteria::Operators, word);
    if (known == std::end(Criteria::Operators)) throw core::Format(place + ": there is no operator " + word);
    comparisons += known >= std::ranges::find(Criteria::Operators, "$GT");
  }
  if (values != 2 || comparisons != 1)
    throw core::Format(place + ": \"" + core::Join(criteria.operation, " ") +
                       "\" doesn't compare two values");
}

void CheckPopup(const PopupFiles& popups, const std::string& place, const std::string& id) {
  if (popups.Find(id).IsNull() && !popups.IsLeftOut(id))
    throw core::Format(place + ": there is no popup " + id);
}

json::Value Content(const fs::path& file) {
  return fs::exists(file) ? json::ParseFile(file) : json::Object();
}

}  // namespace

// Skips files that the last back end of this process has already checked: tests start hundreds of back ends.
void LiveopsFiles::CheckNewPageKeys() const {
  static std::mutex mutex;
  static Written checked;
  const std::scoped_lock lock(mutex);
  if (checked == _written) return;
  CheckPageKeys(_content);
  checked = _written;
}

LiveopsFiles::LiveopsFiles(const fs::path& content, const Clock& clock, std::chrono::milliseconds pause)
    : _content(content),
      _clock(clock),
      _pause(pause),
      _written(FindFiles()),
      _set(std::make_shared<const Set>(Read([](const core::Error& error) {
        logging::Error(error, "What has this mistake is left out until it is mended");
      }))) {
  CheckNewPageKeys();
}

LiveopsFiles::Written LiveopsFiles::FindFiles() const {
  Written files;
  std::error_code missing;
  for (const char* folder : {"liveops", "popups", "mail"})
    for (const auto& file : fs::recursive_directory_iterator(_content / folder, missing))
      if (const auto type = file.path().extension(); type == ".json" || type == ".html" || type == ".css")
        files[file.path()] = file.last_write_time(missing);
  const fs::path store = _content / "metagame" / "store.json";  // has the packs that popups sell
  files[store] = fs::last_write_time(store, missing);
  return files;
}

std::shared_ptr<const LiveopsFiles::Set> LiveopsFiles::Get() {
  const std::scoped_lock lock(_mutex);
  const auto now = std::chrono::steady_clock::now();
  if (now < _nextCheck) return _set;
  _nextCheck = now + _pause;
  if (Written written = FindFiles(); written != _written) {
    _written = std::move(written);
    CheckPageKeys(_content);
    try {
      _set = std::make_shared<const Set>(Read([](const core::Error&) { throw; }));
    } catch (const core::Error& error) {
      logging::Error(error, "The changes of rules, journeys and popups aren't taken over");
    }
  }
  return _set;
}

static void CheckRules(const json::Value& written, const PopupFiles& popups) {
  const auto rules = json::Read<platform::ApiConfig>(written, json::Lenient, "rules.json");
  for (const auto& trigger : rules.triggers)
    for (const auto& rule : trigger.rules.value_or(std::vector<platform::ApiConfig::Rule>())) {
      for (const auto& criteria : rule.criteria) RequireId(rules.criteria, criteria.id, rule.id, "criteria");
      RequireId(rules.actions, rule.action.id, rule.id, "action");
    }
  for (const Criteria& criteria : rules.criteria) CheckOperation(criteria);
  for (const auto& action : rules.actions) {
    const std::string place = "rules.json, action " + std::to_string(action.id);
    const json::Value payload = json::ParseUnlimited(action.payload, place);
    if (action.type == platform::ApiConfig::Action::Popup)
      CheckPopup(popups, place, json::ToText(payload["popupId"]));
  }
}

LiveopsFiles::Set LiveopsFiles::Read(const std::function<void(const core::Error&)>& onMistake) const {
  // Reads one file or journey. If it has a mistake, it is left out, unless `onMistake` throws.
  const auto read = [&](const std::function<void()>& part) {
    try {
      const json::UnknownMembers unknown;
      part();
      CheckMembers(unknown.places);
    } catch (const core::Error& error) {
      onMistake(error);
    }
  };
  json::Value store = json::Object();
  read([&] { store = Content(_content / "metagame" / "store.json"); });
  Set set{json::Object(), {}, {_content / "popups", store, _clock, onMistake}};
  read([&] {
    const json::Value rules = Content(_content / "liveops" / "rules.json");
    CheckRules(rules, set.popups);
    set.rules = rules;
  });
  json::Value journeys = json::Object();
  read([&] { journeys = Content(_content / "liveops" / "journeys.json"); });
  for (const auto& [id, plan] : journeys.Members())
    read([&, id = id, plan = plan] {
      const auto journey = json::Read<JourneyPlan>(plan, json::Lenient, "journeys.json/" + id);
      for (const JourneyPlan::Step& step : journey.steps)
        CheckPopup(set.popups, "journeys.json, " + id, step.popup);
      set.journeys[id] = journey;
    });
  return set;
}

}  // namespace backend
