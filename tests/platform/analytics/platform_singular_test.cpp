/*
 * Checks that PlatformSingular passes players, events and revenue to an attribution SDK, tells
 * analytics about it and keeps the attribution that comes back. RecordingSdk writes the calls that
 * matter as lines of text, so a test can compare their order as well as their arguments. It also
 * holds on to the attribution handler and the Firebase id task, which the test completes itself.
 * Stored attribution outlives an adapter, so a second one from Make starts with what the first was
 * told.
 */
#include "platform/analytics/platform_singular.h"

#include "engine/core/engine_test.h"
#include "engine/core/fields.h"
#include "engine/core/files.h"
#include "platform/api/recording_analytics.h"
#include "platform/api/recording_logger.h"
#include "platform/identity/facebook.h"
#include "platform/identity/quiet_facebook_sdk.h"

namespace platform {
namespace {

using Lines = std::vector<std::string>;

// Records its calls. Asynchronous ones end when the test says so.
struct RecordingSdk final : ISingularSdk {
  Lines calls;
  SingularSdkOptions options;
  std::function<void(const json::Value&)> attributed;
  core::CompletionSource<std::string> firebaseId;

  void Call(const std::string& name, std::initializer_list<json::Value> arguments = {}) {
    // Arguments become a JSON array, so a call reads like Event["Tour4",null] and one without
    // arguments like Initialize[].
    calls.push_back(name + json::Write(json::Array(arguments)));
  }
  Properties GetGlobalProperties() const override { return {}; }
  bool SetGlobalProperty(const std::string& key, const std::string& value, bool) override {
    Call("SetGlobalProperty", {key, value});
    return true;
  }
  void UnsetGlobalProperty(const std::string&) override {}
  void ClearGlobalProperties() override {}
  void InitializeSingularSDK(const SingularSdkOptions& given) override {
    options = given;
    Call("Initialize");
  }
  void SetCustomUserId(const std::string& id) override { Call("SetCustomUserId", {id}); }
  void UnsetCustomUserId() override { Call("UnsetCustomUserId"); }
  void SetSingularLinkHandler(std::function<void(const SingularLinkParams&)>) override {}
  void SetDeferredDeepLinkHandler(std::function<void(const std::string&)>) override {}
  void Event(const std::string& name, const json::Value& attributes) override {
    Call("Event", {name, attributes});
  }
  void CustomRevenue(const std::string& name, const std::string& currency, double amount,
                     const json::Value& attributes) override {
    Call("CustomRevenue", {name, currency, amount, attributes});
  }
  void SetSingularDeviceAttributionCallbackHandler(std::function<void(const json::Value&)> handler) override {
    attributed = std::move(handler);
  }
  void SetSingularSdidAccessorHandler(std::function<void(const std::string&)>) override {}
  std::string FacebookAnonymousId() override { return "anon"; }
  core::Task<std::string> FirebaseAppInstanceId() override { return firebaseId.GetTask(); }
};

struct PlatformSingularTest : core::EngineTest {
  const std::shared_ptr<Identification> identification = std::make_shared<Identification>();
  const std::shared_ptr<RecordingAnalytics> analytics = std::make_shared<RecordingAnalytics>();
  const std::shared_ptr<RecordingSdk> sdk = std::make_shared<RecordingSdk>();

  PlatformSingularTest() {
    identification->Player.AccountId = "maya";
    // Two different ids, so the recorded iu and fiu show which came from the current install and
    // which from the first.
    identification->CurrentInstall.GameInstallId = "install";
    identification->FirstInstall.GameInstallId = "device";
  }
  std::shared_ptr<PlatformSingular> Make(std::shared_ptr<Facebook> facebook = nullptr) const {
    return core::Make<PlatformSingular>(identification, std::make_shared<RecordingLogger>(),
                                        std::move(facebook), analytics, sdk);
  }
};

TEST_F(PlatformSingularTest, ReportsThePlayerAndTheirEvents) {
  // Has to be there before Make, since the key is read at the start; of the two entries,
  // Production is taken.
  core::ReplaceFile(
      core::Folders::Data() / "attribution-keys.json",
      R"({"Production":{"key":"live","secret":"a"},"Development":{"key":"test","secret":"b"}})");
  const auto singular = Make();
  EXPECT_EQ(sdk->options.SingularAPIKey, "live");
  identification->Player.AccountId = "ann";
  identification->PlayerUpdated(identification->Player);
  // The start doesn't wait for this id; once known, it is set as a property and reported with an
  // event.
  sdk->firebaseId.Complete("fire");
  singular->SendEvent("Tour4");
  singular->SendCustomRevenueEvent("sale", "EUR", 4.5, json::Object({{"sku", 7}}));
  // Both install properties are set before Initialize. A player's id is set only after an unset,
  // even for maya, who has no predecessor.
  EXPECT_EQ(sdk->calls,
            (Lines{R"(SetGlobalProperty["iu","install"])", R"(SetGlobalProperty["fiu","device"])",
                   "Initialize[]", "UnsetCustomUserId[]", R"(SetCustomUserId["maya"])", "UnsetCustomUserId[]",
                   R"(SetCustomUserId["ann"])", R"(SetGlobalProperty["firebaseAppInstanceId","fire"])",
                   R"(Event["ConfigureFirebaseAppInstanceId",null])", R"(Event["Tour4",null])",
                   R"(CustomRevenue["sale","EUR",4.5,{"sku":7}])"}));
  // Analytics gets its parameters as text: the amount 4.5 as "4.5" and the attributes as JSON
  // inside a string.
  EXPECT_EQ(
      analytics->Events,
      (Lines{
          "singular:Initialize {}",
          R"(singular:ConfigureFirebaseAppInstanceId {"appInstanceId":"fire","init":"automatic"})",
          R"(singular:Event {"name":"Tour4"})",
          R"(singular:CustomRevenueEvent {"name":"sale","currency":"EUR","amount":"4.5","args":"{\"sku\":7}"})"}));
}

// Provides the anonymous id before attribution has started, and more than once.
struct FacebookWithApp final : QuietFacebookSdk {
  void Init(std::function<void()> onInitComplete, std::function<void(bool)>) override { onInitComplete(); }
  bool IsInitialized() const override { return true; }
  std::optional<std::string> AppId() const override { return "1234"; }
};

TEST_F(PlatformSingularTest, TheAnonymousIdIsToldOnceAfterTheStart) {
  const auto facebook =
      core::Make<Facebook>(std::make_shared<RecordingLogger>(), std::make_shared<FacebookWithApp>());
  const auto singular = Make(facebook);
  facebook->Init(nullptr);
  EXPECT_EQ(sdk->options.FacebookAppId, "1234");
  // The property is the very first call, ahead of the start, whereas the event comes last.
  // Offering the id again adds no second event.
  EXPECT_EQ(sdk->calls.front(), R"(SetGlobalProperty["fbAnon","anon"])");
  EXPECT_EQ(sdk->calls.back(), R"(Event["ConfigureFBAnon",null])");
  EXPECT_EQ(std::ranges::count(sdk->calls, sdk->calls.back()), 1);
}

TEST_F(PlatformSingularTest, ReadsWhoWonThePlayer) {
  struct Case {
    const char *answer, *campaign, *id, *source, *creative;
  };
  const auto singular = Make();
  // One adapter gets all answers in turn, so an empty expectation also shows that nothing is left
  // of the answer before, such as the id 77 in the second case. campaign_name comes before
  // campaign, but only if it is text: 5 is passed over for Autumn. With no name at all, the id 78
  // serves as the campaign. In passthrough, the part before the underscore picks the field:
  // source_partner replaces adnet with partner, campaign_Fair and creative_c5 fill theirs, and
  // else_where changes nothing.
  for (
      const Case& c :
      {Case{
           R"({"network":"adnet","campaign_name":"Spring","campaign":"x","campaign_id":"77","creative":"c3"})",
           "Spring", "77", "adnet", "c3"},
       {R"({"campaign_name":5,"campaign":"Autumn","creative_id":"c4"})", "Autumn", "", "", "c4"},
       {R"({"campaign_id":"78","network":"adnet","passthrough":"source_partner"})", "78", "78", "partner",
        ""},
       {R"({"network":"adnet","passthrough":"campaign_Fair"})", "Fair", "", "adnet", ""},
       {R"({"network":"adnet","passthrough":"creative_c5"})", "", "", "adnet", "c5"},
       {R"({"network":"adnet","passthrough":"else_where"})", "", "", "adnet", ""}}) {
    sdk->attributed(json::Parse(c.answer));
    EXPECT_EQ(singular->AttributionCampaign(), c.campaign) << c.answer;
    EXPECT_EQ(singular->AttributionCampaignId(), c.id) << c.answer;
    EXPECT_EQ(singular->AttributionSource(), c.source) << c.answer;
    EXPECT_EQ(singular->AttributionCreative(), c.creative) << c.answer;
    EXPECT_EQ(singular->AttributionData(), c.answer);
  }
}

TEST_F(PlatformSingularTest, AttributionStaysKnownAndOnlyNewsAreTold) {
  const json::Value answer = json::Object({{"network", "adnet"}});
  // expected serves both as the number of changes and as the sign that nothing is stored yet. Two
  // equal answers make one change at the first start and none at the second.
  for (const int expected : {1, 0}) {  // the second start already knows the attribution
    const auto singular = Make();
    EXPECT_EQ(singular->AttributionSource(), expected ? "" : "adnet");
    int changes = 0;
    const core::Connection changed = singular->AttributionChanged().Add([&] { ++changes; });
    sdk->attributed(answer);
    sdk->attributed(answer);
    EXPECT_EQ(changes, expected);
    // Analytics hears of an answer even if it changes nothing, unlike the listeners of
    // AttributionChanged.
    EXPECT_EQ(analytics->Events.back(),
              R"(singular:AttributionReceived {"source":"adnet","rawData":"{\"network\":\"adnet\"}"})");
    // Text where an object belongs is reported as an error and leaves the known attribution as it
    // was.
    sdk->attributed("no object");
    EXPECT_NE(analytics->Events.back().find("processing_received_data"), std::string::npos);
    EXPECT_EQ(singular->AttributionSource(), "adnet");
  }
}

TEST_F(PlatformSingularTest, TheLocalSdkTellsAnalyticsAndReadsTheAnswerFromAFile) {
  core::ReplaceFile(core::Folders::Data() / "attribution-answer.json",
                    R"({"network":"adnet","campaign_name":"Spring","passthrough":"source_partner"})");
  // No SDK is given, so the adapter uses its local one, whose events reach analytics under
  // "attribution:" rather than "singular:".
  const auto singular =
      core::Make<PlatformSingular>(identification, std::make_shared<RecordingLogger>(), nullptr, analytics);
  singular->SendEvent("Tour4");
  EXPECT_EQ(analytics->Events.back(), R"(attribution:Event {"name":"Tour4"})");
  // The answer comes about one second after the start: 0.9 is too early, 0.9 + 0.2 = 1.1 is
  // enough.
  core::Frame::Step(0.9);
  EXPECT_EQ(singular->AttributionSource(), "");
  core::Frame::Step(0.2);
  EXPECT_EQ(singular->AttributionSource(), "partner");
  EXPECT_EQ(singular->AttributionCampaign(), "Spring");
}

}  // namespace
}  // namespace platform
