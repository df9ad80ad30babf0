#pragma once

#include "engine/core/event.h"
#include "platform/api/i_platform_networking.h"
#include "platform/api/service_records.h"

namespace platform {

// Says which experiments ("tests") the player takes part in.
class IABTestSource {
 public:
  virtual ~IABTestSource() = default;
  virtual ABTestConfig Get() = 0;
  core::Event<> Update;  // they may have changed
  // What the device knows of its tests, in place of what it said before; `update`: it can't wait.
  virtual void AddCustomParameters(const NameValues& parameters, bool update) = 0;
};

// Keeps the tests that this player has ever met.
class IABTestStore {
 public:
  virtual ~IABTestStore() = default;
  virtual void Save(const std::vector<ABTestTest>& tests) = 0;
  virtual std::vector<ABTestTest> Load() = 0;
  virtual void Clear() = 0;
};

// What a game does by itself. Null: the platform's own way.
struct ABTestOptions {
  std::function<void(const std::string& eventId, const json::Value& parameters)>
      LogEvent;                           // null: nobody hears
  std::shared_ptr<IABTestSource> Source;  // else the older remote configuration
  std::shared_ptr<IABTestStore> Store;    // else ABTestPreferences
  // Tells the service of experiments who takes part in which.
  std::function<void(const std::string& url, const std::string& path, const std::string& body)> PostTracking;
};

}  // namespace platform
