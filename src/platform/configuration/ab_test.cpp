#include "platform/configuration/ab_test.h"

#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "engine/core/preferences.h"
#include "foundation/network/secure_networking.h"
#include "platform/http/platform_service_hosts.h"
#include "platform/service_url.h"

namespace platform {

static constexpr const char *Known = "ABTest.KnowTests", *IsClosed = "Qel.ABTests.DisableTestsForUser";

using Tests = std::vector<ABTestTest>;

static Tests Load() try {
  const std::string stored = core::Preferences::GetText(Known);
  return stored.empty() ? Tests() : json::Read<Tests>(json::Parse(stored));
} catch (const core::Error& error) {
  logging::Error(error, "The known tests can't be read and start anew");
  core::Preferences::Delete(Known);
  return {};
}

static void Save(const Tests& tests) {
  core::Preferences::SetText(Known, json::Write(json::From(tests)));
  core::Preferences::Save();
}

static ABTestTest& FindOrAdd(Tests& tests, const ABTestTest& test) {
  const auto known = std::ranges::find(tests, test.name, &ABTestTest::name);
  return known == tests.end() ? tests.emplace_back(test) : *known;
}

ABTest::ABTest(ABTestOptions options, std::shared_ptr<RemoteConfig> remoteConfig)
    : _options(std::move(options)), _remoteConfig(std::move(remoteConfig)) {
  _remoteConfig->ConfigChanged.Add<&ABTest::Update>(this);
  TellConfiguration(Load());
}

Tests ABTest::GetTests() const try {
  const json::Value section = _remoteConfig->Get("QelABTests");
  return section.IsObject() ? json::Read<ABTestConfig>(section).tests : Tests();
} catch (const core::Error& error) {
  logging::Error(error, "The tests can't be read");
  return {};
}

void ABTest::DisableNewTests() {
  core::Preferences::SetInt(IsClosed, 1);
  core::Preferences::Save();
}
void ABTest::ResetDisableNewTests() {
  core::Preferences::Delete(IsClosed);
  core::Preferences::Save();
}

void ABTest::DisableSpecificTest(const std::string& testName) {
  Tests known = Load();
  FindOrAdd(known, {.name = testName, .version = 1}).Burn();
  Save(known);
}

void ABTest::Update() {
  const Tests tests = GetTests();
  if (tests.empty()) return;
  Tests known = Load();
  bool isAnyBurnt = false;
  for (const ABTestTest& test : tests) {
    const size_t count = known.size();
    ABTestTest& own = FindOrAdd(known, test);
    if (known.size() == count) {
      std::tie(own.version, own.group, own.state) = std::tie(test.version, test.group, test.state);
    } else if (core::Preferences::Has(IsClosed)) {
      own.Burn();
      isAnyBurnt = true;
    }
  }
  Save(known);
  const json::Value section = _remoteConfig->Get("SegXPTracking");
  const auto tracking = section.IsObject() ? json::Read<SegXPTracking>(section) : SegXPTracking();
  Report(known, tracking);
  TellConfiguration(known);
  if (isAnyBurnt) _remoteConfig->ForceUpdate();
  Track(known, tracking);
}

void ABTest::Report(const Tests& tests, const SegXPTracking& tracking) const {
  if (!_options.LogEvent) return;
  for (const ABTestTest& test : tests) {
    if (!test.IsTrackable()) continue;
    json::Value parameters =
        json::Object({{"name", test.name}, {"version", test.version}, {"group", test.FormattedGroup()}});
    if (test.isSegxpExperiment && !tracking.trackingKey.empty())
      parameters.Set(tracking.trackingKey, tracking.trackingValue);
    _options.LogEvent("ABTestAttribution", parameters);
  }
}

void ABTest::TellConfiguration(const Tests& tests) const {
  NameValues parameters;
  for (const ABTestTest& test : tests)
    if (!test.IsFinished()) parameters.emplace_back("abt[" + test.name + "]", std::to_string(test.version));
  _remoteConfig->SetCustomParameters("tests", std::move(parameters));
}

void ABTest::Track(const Tests& tests, const SegXPTracking& tracking) const {
  json::Value names = json::Array();
  for (const ABTestTest& test : tests)
    if (test.isSegxpExperiment) names.Add(test.name);
  if (tracking.trackingValue.empty() || names.Items().empty()) return;
  foundation::SecureNetworking::Post(
      {.url = ServiceUrl(PlatformServiceHosts().ExperimentsHost),
       .path = "/api/v1/experiments/trackings",
       .content =
           json::Write(json::Object({{"tracking_id", tracking.trackingValue}, {"experiment_slugs", names}}))})
      .Forget();
}

}  // namespace platform
