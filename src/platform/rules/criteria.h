#pragma once

#include "engine/core/json.h"
#include "platform/rules/counter_storage.h"
#include "platform/rules/rules_events.h"
#include "platform/rules/trigger_listener.h"

namespace platform {

// What operators may ask the game in criteria and payloads. The methods return null for unknown fields.
class ILiveOpsCriteriaFieldFetcher {
 public:
  virtual ~ILiveOpsCriteriaFieldFetcher() = default;
  virtual json::Value Fetch(const std::string& description) = 0;       // a number, text or boolean
  virtual json::Value FetchArray(const std::string& description) = 0;  // a list of these
  virtual json::Value AutoFetch(const std::string& name) = 0;          // an object to look into: "~name.part"
};

// A part of the game that says which fields it knows.
class ILiveOpsCriteriaFieldFetcherModule : public ILiveOpsCriteriaFieldFetcher {
 public:
  virtual bool CanFetchField(const std::string& description) = 0;
};

// Lets several parts of the game answer together. The first that knows a field answers. If others know it,
// too, that is reported.
class CriteriaFieldFetcherDelegator final : public ILiveOpsCriteriaFieldFetcher {
 public:
  using Module = std::shared_ptr<ILiveOpsCriteriaFieldFetcherModule>;

  explicit CriteriaFieldFetcherDelegator(std::shared_ptr<IAnalytics> analytics,
                                         std::vector<Module> modules = {})
      : _analytics(std::move(analytics)), _modules(std::move(modules)) {}
  CriteriaFieldFetcherDelegator& Add(Module module);

  json::Value Fetch(const std::string& description) override;
  json::Value FetchArray(const std::string& description) override;
  json::Value AutoFetch(const std::string& name) override;

 private:
  ILiveOpsCriteriaFieldFetcher* FetcherFor(const std::string& description) const;  // null: nobody knows it

  const std::shared_ptr<IAnalytics> _analytics;
  std::vector<Module> _modules;
};

// Finds the values that words stand for:
//
//   !event.Tour                the triggering event's parameter
//   !random.percentage         a random number
//   !counter.days.0.actions.7  how often action 7 happened today; also with "sessions" and "triggers"
//   !system.platform           also "bundle" and "timestamp"
//   ~x, *x                     a value of the game's, or a list
//
// All other words stand for themselves.
class CriteriaFieldFetcher {
 public:
  CriteriaFieldFetcher(std::shared_ptr<ILiveOpsCriteriaFieldFetcher> game,  // null: the game has nothing
                       std::string bundleId, const CounterStorage& counters, const RulesEvents& events,
                       bool groupsDigits = false)  // "1,500" is a number, too
      : _game(std::move(game)),
        _bundleId(std::move(bundleId)),
        _counters(counters),
        _events(events),
        _groupsDigits(groupsDigits) {}

  // Returns a number, boolean or text, null for an empty value, or a list of these. nullopt if there is no
  // such field.
  std::optional<json::Value> Fetch(const std::string& description, const TriggerEvent& event) const;

 private:
  json::Value ReadText(const std::string& text) const;
  std::optional<json::Value> FetchInternal(std::string_view description, const TriggerEvent& event) const;
  std::optional<json::Value> FetchCounter(std::string_view key) const;
  std::optional<json::Value> FetchFromGame(const std::string& description) const;

  const std::shared_ptr<ILiveOpsCriteriaFieldFetcher> _game;
  const std::string _bundleId;
  const CounterStorage& _counters;
  const RulesEvents& _events;
  const bool _groupsDigits;
};

// Thrown for expressions that make no sense.
class MalformedCriteriaException : public core::Error {
 public:
  using Error::Error;
};

// Evaluates expressions such as {"!event.Level", "$GEQ", "5"} or {"$LENGTH", "*friends", "$GT", "0"}.
class CriteriaCalculator {
 public:
  CriteriaCalculator(const CriteriaFieldFetcher& fields, const RulesEvents& events)
      : _fields(fields), _events(events) {}

  bool Calculate(const TriggerEvent& event, const std::vector<std::string>& operation) const;

 private:
  const CriteriaFieldFetcher& _fields;
  const RulesEvents& _events;
};

}  // namespace platform
