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
  core::Event<> Update;  // raised when the tests may have changed
  // Sets the parameters that tell the source which tests this device knows, in place of earlier ones. If
  // `update` is true, the source loads the tests again at once.
  virtual void AddCustomParameters(const NameValues& parameters, bool update) = 0;
};

// Stores every test that this player has been in.
class IABTestStore {
 public:
  virtual ~IABTestStore() = default;
  virtual void Save(const std::vector<ABTestTest>& tests) = 0;
  virtual std::vector<ABTestTest> Load() = 0;
  virtual void Clear() = 0;
};

// Lets a game replace parts of the platform's ABTest. Null members keep the platform's own.
struct ABTestOptions {
  // Sends an analytics event. Null: events aren't sent.
  std::function<void(const std::string& eventId, const json::Value& parameters)> LogEvent;
  std::shared_ptr<IABTestSource> Source;  // default: RemoteConfig
  std::shared_ptr<IABTestStore> Store;    // default: ABTestPreferences
  // Tells the experiments service which experiments the player is in.
  std::function<void(const std::string& url, const std::string& path, const std::string& body)> PostTracking;
};

}  // namespace platform
