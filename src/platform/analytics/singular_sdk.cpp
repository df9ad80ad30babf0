/*
 * Implements the attribution SDK without any network: calls that change or report something become
 * analytics events, and global properties live in a map. Starting it also starts a delayed task
 * that reads an answer from the data folder and passes it to the attribution handler. That handler
 * has to be registered before the delay ends, or the answer is dropped.
 */
#include "platform/analytics/singular_sdk.h"

#include "engine/core/delay.h"
#include "engine/core/fields.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"

namespace platform {

namespace {

class LocalSingularSdk final : public ISingularSdk, public core::Object {
 public:
  explicit LocalSingularSdk(std::shared_ptr<IAnalytics> analytics) : _analytics(std::move(analytics)) {}

  Properties GetGlobalProperties() const override { return _properties; }
  bool SetGlobalProperty(const std::string& key, const std::string& value, bool overrideExisting) override {
    // A refused change isn't reported to analytics either.
    if (!overrideExisting && _properties.contains(key)) return false;
    _properties[key] = value;
    Tell("SetGlobalProperty", {{"key", key}, {"value", value}});
    return true;
  }
  void UnsetGlobalProperty(const std::string& key) override {
    _properties.erase(key);
    Tell("UnsetGlobalProperty", {{"key", key}});
  }
  void ClearGlobalProperties() override {
    _properties.clear();
    Tell("ClearGlobalProperties");
  }

  void InitializeSingularSDK(const SingularSdkOptions&) override {
    Tell("InitializeSingularSDK");
    // Not awaited, so the start returns without waiting for the attribution.
    DeliverAttribution().Forget();
  }
  void SetCustomUserId(const std::string& id) override { Tell("SetCustomUserId", {{"id", id}}); }
  void UnsetCustomUserId() override { Tell("UnsetCustomUserId"); }

  // No links come from this SDK: device::Links has those that open the game.
  void SetSingularLinkHandler(std::function<void(const SingularLinkParams&)>) override {}
  void SetDeferredDeepLinkHandler(std::function<void(const std::string&)>) override {}
  // The handler is dropped, so PlatformSingular's log line with the SDID doesn't appear with this
  // SDK.
  void SetSingularSdidAccessorHandler(std::function<void(const std::string&)>) override {}

  void Event(const std::string& name, const json::Value& attributes) override {
    Tell("Event", {{"name", name}, {"args", attributes}});
  }
  void CustomRevenue(const std::string& eventName, const std::string& currency, double amount,
                     const json::Value& attributes) override {
    Tell("CustomRevenue",
         {{"name", eventName}, {"currency", currency}, {"amount", amount}, {"args", attributes}});
  }
  // Replaces any earlier handler; only the one set when the answer arrives is called.
  void SetSingularDeviceAttributionCallbackHandler(std::function<void(const json::Value&)> handler) override {
    _attributed = std::move(handler);
  }

  // Empty ids make PlatformSingular skip the matching global properties, while its events about
  // them still go out.
  std::string FacebookAnonymousId() override { return {}; }
  core::Task<std::string> FirebaseAppInstanceId() override {
    co_await core::RealDelay(0);
    co_return "";
  }

 private:
  // Gives calls the prefix "attribution:", which keeps them apart from the "singular:" events that
  // SingularAnalytics sends for the same actions.
  void Tell(const std::string& call, std::initializer_list<json::Member> parameters = {}) const {
    if (_analytics) _analytics->LogEvent("attribution:" + call, json::Object(parameters));
  }

  core::Task<> DeliverAttribution() {
    co_await core::RealDelay(1);
    const auto file = core::Folders::Data() / "attribution-answer.json";
    const auto answer = core::ReadFile(file);
    // Without the file or a handler nothing happens, and the attribution stays as it was loaded
    // from the preferences.
    if (answer && _attributed) _attributed(json::Parse(*answer, file.string()));
  }

  const std::shared_ptr<IAnalytics> _analytics;
  Properties _properties;
  std::function<void(const json::Value&)> _attributed;
};

}  // namespace

// The analytics may be null: the SDK then still keeps properties and delivers the attribution, but
// reports no calls.
std::shared_ptr<ISingularSdk> MakeLocalSingularSdk(std::shared_ptr<IAnalytics> analytics) {
  return core::Make<LocalSingularSdk>(std::move(analytics));
}

}  // namespace platform
