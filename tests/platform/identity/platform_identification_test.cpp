/*
 * Checks how sessions, installs and the player's account are kept between starts of the game.
 * Start loads the stored player from one folder and builds a new identification there, so calling
 * it again within a test is the next session. The clock is shared by all starts and is moved by
 * hand. The last test stands apart and compares two identifications in memory.
 */
#include "platform/identity/platform_identification.h"

#include "engine/core/engine_test.h"
#include "platform/api/recording_telemetry.h"
#include "platform/identity/identification_alternate_instrumentation.h"

namespace platform {
namespace {

struct Dates final : foundation::IDateGenerator {
  // Starts at 1,000 so that, with steps of 1,000, the time divided by 1,000 is also the number of
  // the session.
  int64_t now = 1'000;
  core::DateTime Now() const override { return core::DateTime::FromUnixSeconds(now); }
  int64_t NowUnixTimeInSeconds() const override { return now; }
};

struct NoTracking final : ITrackingTransparency {
  TrackingTransparencyStatus Status() const override { return TrackingTransparencyStatus::Denied; }
  const std::string& AdvertisementId() const override { return id; }
  // Drops the listener, so nothing under test may depend on being called back.
  void OnStatusResolved(Listener) override {}
  std::string id = "no-ad";
};

struct PlatformIdentificationTest : core::EngineTest {
  const std::filesystem::path folder = core::Folders::Data() / "Production-Data";
  const std::shared_ptr<Dates> dates = std::make_shared<Dates>();

  std::unique_ptr<PlatformIdentification> Start(DeviceIdentity device = {}) {
    PlatformPlayer player = PlayerStorage(folder).Load();
    auto identification = std::make_unique<PlatformIdentification>(
        OrvanePlatformOptions{"courtfall"}, folder, player, std::make_shared<NoTracking>(), device, dates);
    identification->Initialize();
    return identification;
  }
};

TEST_F(PlatformIdentificationTest, SessionsCountFromTheFirstInstall) {
  const auto first = Start();
  EXPECT_EQ(first->TenantId(), "courtfall:production");
  EXPECT_TRUE(first->IsFirstSession());
  EXPECT_FALSE(first->IsReinstall());
  // A first session has no earlier one, and uses its own start as the previous date.
  EXPECT_EQ(first->PreviousSessionStartDate.UnixSeconds(), 1'000);
  for (const int64_t now : {2'000, 3'000}) {
    dates->now = now;
    const auto next = Start();
    // At 2,000 this is session 2, with the previous session at 1,000. The device id and the first
    // install's time stay as the first start set them.
    EXPECT_EQ(next->SessionCount, now / 1'000);
    EXPECT_EQ(next->DeviceId(), first->DeviceId());
    EXPECT_EQ(next->CurrentSessionStartDate.UnixSeconds(), now);
    EXPECT_EQ(next->PreviousSessionStartDate.UnixSeconds(), now - 1'000);
    EXPECT_EQ(next->FirstInstall.GameInstallTimestamp, 1'000);
  }
}

TEST_F(PlatformIdentificationTest, WhatTheDeviceRemembersHolds) {
  EXPECT_EQ(Start({.deviceId = "device"})->DeviceId(), "device");
  // The same folder already holds the id "device" from the start above, but the first install that
  // the device reports takes precedence.
  const auto next =
      Start({.legacyInstallId = "now", .legacyFirstInstallId = "first", .legacyFirstInstallTimestamp = 5});
  EXPECT_EQ(next->DeviceId(), "first");
  EXPECT_EQ(next->FirstInstall.GameInstallTimestamp, 5);
  EXPECT_EQ(next->CurrentInstall.GameInstallId, "now");
  EXPECT_EQ(next->CurrentInstall.GameInstallTimestamp, 1'000);
  // The current install "now" differs from the first install "first", and that makes it a
  // reinstall.
  EXPECT_TRUE(next->IsReinstall());
}

TEST_F(PlatformIdentificationTest, ThePlayerFollowsTheAccount) {
  const auto identification = Start();
  std::vector<std::string> updates;
  const auto listener = identification->PlayerUpdated.Add([&](const PlatformPlayer& player) {
    updates.push_back(player.AccountId + player.AuthenticationToken);
  });
  identification->UpdatePlayer({.Id = "account", .SecurityToken = "-secret-token"});
  // Account id and token are joined into one string, so a single comparison shows that listeners
  // get both.
  EXPECT_EQ(updates, std::vector<std::string>{"account-secret-token"});
  EXPECT_EQ(PlayerStorage(folder).Load().AccountId, "account");
  // The account id is stored, but the token must not be in any file of the folder.
  for (const auto& entry : std::filesystem::directory_iterator(folder))
    EXPECT_EQ(core::ReadFile(entry.path())->find("secret-token"), std::string::npos) << entry.path();
}

TEST_F(PlatformIdentificationTest, ADamagedFileBeginsAnew) {
  const std::string device = Start()->DeviceId();
  // The JSON is well formed, but the count is text instead of a number. The whole file is then
  // given up, so the device gets a new id and counts from its first session again.
  core::ReplaceFile(folder / "platform_identification.json", R"({"sessionCount":"many"})");
  const auto next = Start();
  EXPECT_NE(next->DeviceId(), device);
  EXPECT_TRUE(next->IsFirstSession());
}

TEST_F(PlatformIdentificationTest, AnotherWayToIdentifyIsCompared) {
  RecordingTelemetry telemetry;
  const auto original = std::make_shared<Identification>();
  const auto alternate = std::make_shared<Identification>();
  const IdentificationAlternateInstrumentation instrumentation(telemetry, original, alternate);
  instrumentation.CheckFieldMismatch();
  alternate->SessionCount = 2;
  instrumentation.CheckFieldMismatch();
  const std::string comparison = "identification.refactor_migration_comparison";
  // The order matters: the matching check sends one entry, while the mismatching one names the
  // field first and then sends its result.
  EXPECT_EQ(telemetry.Entries,
            (std::vector<RecordingTelemetry::Entry>{
                {comparison, 1, {{"is_matching", "true"}}},
                {"identification.refactor_migration_mismatching_field", 1, {{"field", "SessionCount"}}},
                {comparison, 1, {{"is_matching", "false"}}}}));
}

}  // namespace
}  // namespace platform
