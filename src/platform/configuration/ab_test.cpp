/*
 * Merges the experiments from a configuration source with those that the device remembers. When
 * the source signals a change, Update loads the known tests, merges and stores them, then reports
 * them to analytics, to the source and to the tracking service. Source, store and tracking call
 * can be replaced through the options; the defaults use the remote configuration, the preferences
 * and a web request. Known tests stay in the store even when the configuration stops listing them.
 */
#include "platform/configuration/ab_test.h"

#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "engine/core/preferences.h"
#include "foundation/network/secure_networking.h"
#include "foundation/values/stable_hash.h"
#include "platform/http/platform_service_hosts.h"
#include "platform/service_url.h"

namespace platform {

// Keys of data already on players' devices: a changed name would leave the stored tests or the
// flag unfound.
static constexpr const char *Known = "ABTest.KnowTests", *IsClosed = "Qel.ABTests.DisableTestsForUser",
                            *LastSavedHash = "Qel.ABTests.DefaultSerializer.LastSavedHash";

using Tests = std::vector<ABTestTest>;

// Nothing stored means no tests. Unreadable data is logged and cleared, in the second store as
// well, so that the next start does not meet it again.
Tests ABTestPreferences::Load() try {
  const std::string stored = core::Preferences::GetText(Known);
  return stored.empty() ? Tests() : json::Read<Tests>(json::Parse(stored));
} catch (const core::Error& error) {
  logging::Error(error, "The known tests can't be read and start anew");
  Clear();
  return {};
}

// Takes a copy in order to sort it by name: the tests b, a and a, b give the same hash.
static int32_t HashOf(Tests tests) {
  std::ranges::sort(tests, {}, &ABTestTest::name);
  std::string text;
  for (const ABTestTest& test : tests) text += test.ToString();
  return foundation::StableHash(text);
}

void ABTestPreferences::Save(const Tests& tests) {
  core::Preferences::SetText(Known, json::Write(json::From(tests)));
  // The hash describes what the second store was last given, so it is not written when there is
  // none.
  if (_remote) {
    _remote->Save(tests);
    core::Preferences::SetInt(LastSavedHash, HashOf(tests));
  }
  core::Preferences::Save();
}

void ABTestPreferences::Clear() {
  core::Preferences::Delete(Known);
  if (_remote) _remote->Clear();
}

namespace {

// Reads the tests from two sections of the older remote configuration.
class RemoteTests final : public IABTestSource, public core::Object {
 public:
  explicit RemoteTests(std::shared_ptr<RemoteConfig> config) : _config(std::move(config)) {
    _config->ConfigChanged.Add<&RemoteTests::Tell>(this);
  }

  // The tracking data comes from a section of its own and replaces whatever the first section held
  // for it.
  ABTestConfig Get() override {
    auto config = Read<ABTestConfig>("QelABTests");
    config.SegXPTracking = Read<SegXPTracking>("SegXPTracking");
    return config;
  }
  void AddCustomParameters(const NameValues& parameters, bool update) override {
    _config->SetCustomParameters("tests", parameters);
    if (update) _config->ForceUpdate();
  }

 private:
  // Passes the configuration's change on as this source's own Update event, to which ABTest
  // listens.
  void Tell() { Update(); }

  // A section that is no object gives defaults, and so does one that fails to read, after a log
  // entry. One broken section thus leaves the other usable.
  template <class T>
  T Read(const char* name) const try {
    const json::Value section = _config->Get(name);
    return section.IsObject() ? json::Read<T>(section) : T();
  } catch (const core::Error& error) {
    logging::Error(error, "The tests can't be read");
    return {};
  }

  const std::shared_ptr<RemoteConfig> _config;
};

void PostTracking(const std::string& url, const std::string& path, const std::string& body) {
  // Nobody waits for the answer, so a failed request does not hold up the caller.
  foundation::SecureNetworking::Post({.url = url, .path = path, .content = body}).Forget();
}

}  // namespace

// The reference points into the vector, and adding a test may move its elements. Use it before the
// next call.
static ABTestTest& FindOrAdd(Tests& tests, const ABTestTest& test) {
  const auto known = std::ranges::find(tests, test.name, &ABTestTest::name);
  return known == tests.end() ? tests.emplace_back(test) : *known;
}

ABTest::ABTest(ABTestOptions options, std::shared_ptr<RemoteConfig> remoteConfig)
    : _options(std::move(options)) {
  // Fills the gaps in the options once, so that the other methods can use these three without a
  // check. LogEvent stays optional.
  if (!_options.Source) _options.Source = core::Make<RemoteTests>(std::move(remoteConfig));
  if (!_options.Store) _options.Store = std::make_shared<ABTestPreferences>();
  if (!_options.PostTracking) _options.PostTracking = PostTracking;
  _options.Source->Update.Add<&ABTest::Update>(this);
  // Tells the source of the tests from earlier sessions without forcing an update.
  TellSource(_options.Store->Load(), false);
}

Tests ABTest::GetTests() const { return _options.Source->Get().tests; }

void ABTest::DisableNewTests() {
  // The key's presence is what counts, not its value: Update asks Has, and the reset deletes the
  // key.
  core::Preferences::SetInt(IsClosed, 1);
  core::Preferences::Save();
}
void ABTest::ResetDisableNewTests() {
  core::Preferences::Delete(IsClosed);
  core::Preferences::Save();
}

void ABTest::DisableSpecificTest(const std::string& testName) {
  Tests known = _options.Store->Load();
  // A test not seen before is added first, with version 1, so there is an entry to burn. The
  // source hears of it at the next Update or start.
  FindOrAdd(known, {.name = testName, .version = 1}).Burn();
  _options.Store->Save(known);
}

void ABTest::Update() {
  // The reference keeps the returned configuration alive to the end of the method. The two names
  // bind by position to the members of ABTestConfig.
  const auto& [tests, tracking] = _options.Source->Get();
  // An empty configuration changes nothing: the known tests are neither erased nor reported again.
  if (tests.empty()) return;
  Tests known = _options.Store->Load();
  bool isAnyBurnt = false;
  for (const ABTestTest& test : tests) {
    // The size tells whether the test was new: with 3 known tests, it stays 3 for a known one and
    // becomes 4 for a new one.
    const size_t count = known.size();
    ABTestTest& own = FindOrAdd(known, test);
    if (known.size() == count) {
      // Takes over just these three from the configuration; the other fields keep their remembered
      // values.
      std::tie(own.version, own.group, own.state) = std::tie(test.version, test.group, test.state);
    } else if (core::Preferences::Has(IsClosed)) {
      own.Burn();
      isAnyBurnt = true;
    }
  }
  // Saved before the source is told. If a forced update leads back here, the burnt test is already
  // known and does not force another one.
  _options.Store->Save(known);
  Report(known, tracking);
  TellSource(known, isAnyBurnt);
  Track(known, tracking);
}

void ABTest::Report(const Tests& tests, const SegXPTracking& tracking) const {
  if (!_options.LogEvent) return;
  for (const ABTestTest& test : tests) {
    if (!test.IsTrackable()) continue;
    json::Value parameters =
        json::Object({{"name", test.name}, {"version", test.version}, {"group", test.FormattedGroup()}});
    // The configuration chooses the parameter's name, so an empty key must not be set.
    if (test.isSegxpExperiment && !tracking.trackingKey.empty())
      parameters.Set(tracking.trackingKey, tracking.trackingValue);
    _options.LogEvent("ABTestAttribution", parameters);
  }
}

// A test "shop" of version 2 becomes the parameter abt[shop] with the value "2". Finished tests
// are left out.
void ABTest::TellSource(const Tests& tests, bool update) const {
  NameValues parameters;
  for (const ABTestTest& test : tests)
    if (!test.IsFinished()) parameters.emplace_back("abt[" + test.name + "]", std::to_string(test.version));
  _options.Source->AddCustomParameters(parameters, update);
}

void ABTest::Track(const Tests& tests, const SegXPTracking& tracking) const {
  json::Value names = json::Array();
  for (const ABTestTest& test : tests)
    if (test.isSegxpExperiment) names.Add(test.name);
  // A request needs both a tracking id and at least one experiment.
  if (tracking.trackingValue.empty() || names.Items().empty()) return;
  _options.PostTracking(
      ServiceUrl(PlatformServiceHosts().ExperimentsHost), "/api/v1/experiments/trackings",
      json::Write(json::Object({{"tracking_id", tracking.trackingValue}, {"experiment_slugs", names}})));
}

}  // namespace platform
