/*
 * Checks what PlatformAnalytics adds to the storing of events: a blocklist, identifiers that
 * follow the player, session lengths and news about tracking consent. Make builds it from the
 * fixture's shared identification, consent, telemetry and blocklist, so a test changes one of
 * these and reads the effect, often from the batch files through Stored.
 */
#include "platform/analytics/platform_analytics.h"

#include "engine/core/application.h"
#include "engine/core/engine_test.h"
#include "engine/core/files.h"
#include "platform/api/recording_logger.h"
#include "platform/api/recording_telemetry.h"

namespace platform {
namespace {

struct Consent final : ITrackingTransparency {
  // Keeps the listeners, so a test decides when and how often the status is resolved.
  std::vector<Listener> listeners;
  TrackingTransparencyStatus Status() const override { return TrackingTransparencyStatus::Pending; }
  const std::string& AdvertisementId() const override { return id; }
  void OnStatusResolved(Listener listener) override { listeners.push_back(std::move(listener)); }
  std::string id;
};

struct PlatformAnalyticsTest : core::EngineTest {
  const std::shared_ptr<Identification> identification = std::make_shared<Identification>();
  const std::shared_ptr<Consent> consent = std::make_shared<Consent>();
  RecordingTelemetry telemetry;
  const std::shared_ptr<AnalyticsEventBlocklist> blocklist = AnalyticsEventBlocklist::Load();
  const std::filesystem::path folder = core::Folders::Data() / "own";

  PlatformAnalyticsTest() {
    identification->ProjectId = "courtfall";
    identification->Player.AccountId = "maya";
  }
  std::shared_ptr<PlatformAnalytics> Make(const AnalyticsOptions& options = {}) {
    const PlatformAnalytics::Services services{identification, consent, std::make_shared<RecordingLogger>(),
                                               telemetry.CreateHistogram("session", {}, {}, {}, {})};
    return core::Make<PlatformAnalytics>(options, services, folder, blocklist);
  }
  std::string Stored(int batch) const {
    return core::ReadFile(folder / (std::to_string(batch) + ".jsonl")).value();
  }
};

TEST_F(PlatformAnalyticsTest, BlockedEventsReachNobody) {
  const auto analytics = Make();
  blocklist->AddBlockedEventId("Secret");
  analytics->SendEvent("Secret");
  // Blocking goes by the exact id, so the lower-case event is stored while "Secret" isn't.
  analytics->SendEvent("secret");
  EXPECT_EQ(Stored(1).find("Secret"), std::string::npos);
  EXPECT_NE(Stored(1).find("secret"), std::string::npos);
  EXPECT_EQ(blocklist->BlockedEventIds(), std::set<std::string>{"Secret"});
}

TEST_F(PlatformAnalyticsTest, OnlyThePlatformSaysWhoPlays) {
  const auto analytics = Make();
  // The platform's own account id wins over this value, a blank name is left out, and build goes
  // in as given.
  analytics->SetIdentifier("QelPlayerId", "somebody");
  analytics->SetIdentifier(" ", "nothing");
  analytics->SetIdentifier("build", "7");
  analytics->SendEvent("first");
  EXPECT_NE(Stored(1).find(R"({"headers":{"MavAccountId":"maya","QelPlayerId":"maya","build":"7"}})"),
            std::string::npos)
      << Stored(1);
  // A new player changes the headers, which closes batch 1, so the second event lands in 2.jsonl.
  identification->Player.AccountId = "ann";
  identification->PlayerUpdated(identification->Player);
  analytics->SendEvent("second");
  EXPECT_NE(Stored(2).find(R"("QelPlayerId":"ann")"), std::string::npos) << Stored(2);
}

TEST_F(PlatformAnalyticsTest, SessionsAreMeasuredAndConsentIsToldOnceKnown) {
  const auto analytics = Make();
  core::Frame::Step(3);
  // Pausing closes the session, and its 3 seconds are recorded as 3000 milliseconds.
  core::Application::SetPaused(true);
  core::Application::SetPaused(false);
  ASSERT_EQ(telemetry.Entries.size(), 1);
  EXPECT_NEAR(telemetry.Entries[0].value, 3000, 1);
  std::vector<bool> told;
  analytics->AddTrackingConsentListener([&](bool isGranted) { told.push_back(isGranted); });
  // The analytics object has registered itself by now. Both resolutions are passed on, Granted as
  // true and Denied as false; nothing was told while the status was pending.
  consent->listeners.at(0)(TrackingTransparencyStatus::Granted);
  consent->listeners.at(0)(TrackingTransparencyStatus::Denied);
  EXPECT_EQ(told, (std::vector<bool>{true, false}));
}

}  // namespace
}  // namespace platform
