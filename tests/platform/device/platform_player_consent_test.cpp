/*
 * Checks when a player is asked for consent to data collection, and how an answer is kept, taken
 * over from an older one and passed on to listeners and analytics. Start stands for one start of
 * the game: it builds a new consent object with its own PreferencesProvider, so what a later start
 * knows has outlived the object before it. The order of starts within a test therefore matters.
 */
#include "platform/device/platform_player_consent.h"

#include "engine/core/engine_test.h"
#include "platform/api/recording_analytics.h"
#include "platform/api/recording_logger.h"

namespace platform {
namespace {

using Status = DataCollectionConsentStatus;

struct PlayerConsentTest : core::EngineTest {
  std::shared_ptr<DeviceRecord> device = std::make_shared<DeviceRecord>();

  // Writes the country into the shared device record before the object is built, so the last call
  // decides the country for that record.
  std::unique_ptr<PlatformPlayerConsent> Start(const std::string& country, Status legacy = Status::Unknown) {
    device->Region.CountryCode = country;
    return std::make_unique<PlatformPlayerConsent>(std::make_shared<RecordingLogger>(), device,
                                                   std::make_shared<foundation::PreferencesProvider>(),
                                                   legacy);
  }
};

TEST_F(PlayerConsentTest, OnlyRegulatedCountriesAsk) {
  EXPECT_EQ(Start("DE")->ConsentStatus(), Status::Unknown);
  EXPECT_TRUE(Start("DE")->IsConsentRequestRequired());
  // Country codes are compared with regard to case, so "de" doesn't count as Germany, and neither
  // does an unknown, empty country.
  for (const char* country : {"US", "de", ""})
    EXPECT_FALSE(Start(country)->IsConsentRequestRequired()) << country;
  EXPECT_EQ(Start("US")->ConsentStatus(), Status::NotApplicable);
  EXPECT_EQ(Start("DE")->ConsentStatus(), Status::NotApplicable);  // remembered
  EXPECT_TRUE(Start("DE")->IsConsentRequestRequired());  // but the player has moved, and has yet to be asked
}

TEST_F(PlayerConsentTest, AnAnswerIsToldOnceAndKept) {
  auto consent = Start("DE");
  std::vector<std::string> told;
  const auto required = consent->OnConsentRequestRequired.Add([&] { told.push_back("required"); });
  const auto listener =
      consent->OnConsentStatusUpdated([&](Status status) { told.emplace_back(core::Name(status)); });
  // Adding the listeners tells them nothing yet. "required" comes after this point, ahead of the
  // first answer. The repeated consent below adds no second "Granted", as the status doesn't
  // change.
  EXPECT_TRUE(told.empty());
  consent->ConsentToDataCollection();
  consent->ConsentToDataCollection();
  consent->ForbidDataCollection();
  EXPECT_EQ(told, (std::vector<std::string>{"required", "Granted", "Denied"}));
  EXPECT_EQ(Start("DE")->ConsentStatus(), Status::Denied);
}

TEST_F(PlayerConsentTest, AnOlderAnswerHoldsFromTheFirstStart) {
  EXPECT_EQ(Start("DE", Status::Granted)->ConsentStatus(), Status::Granted);
  // The older answer is taken over once. Later starts ignore it.
  EXPECT_EQ(Start("DE", Status::Denied)->ConsentStatus(), Status::Granted);
}

TEST_F(PlayerConsentTest, AnalyticsHearOfAGrant) {
  const auto analytics = std::make_shared<RecordingAnalytics>();
  auto consent = Start("DE", Status::Granted);
  // The grant was taken over before analytics were enabled, yet it is still reported. The refusal
  // that follows adds no event.
  consent->EnableAnalytics(analytics);
  consent->ForbidDataCollection();
  EXPECT_EQ(analytics->Events,
            std::vector<std::string>{R"(UserDataConsent {"type":"AdvertisingIDForTargetedAds"})"});
}

}  // namespace
}  // namespace platform
