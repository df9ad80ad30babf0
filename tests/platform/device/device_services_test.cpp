/*
 * Checks the services that tell the platform about the device: the program's pauses, frames and
 * memory warnings, the device description, the installed apps and the advertising id. The first
 * tests drive the static Application and look at what PlatformApplicationEvents passes on, which
 * PlatformDeviceInfo also uses to know when to read the device again. Readings of the real device
 * are replaced by functions, so a test decides what is found and when.
 */
#include <future>

#include "engine/core/application.h"
#include "engine/core/engine_test.h"
#include "platform/api/recording_analytics.h"
#include "platform/api/recording_logger.h"
#include "platform/device/platform_application_events.h"
#include "platform/device/platform_device_info.h"
#include "platform/device/tracking_transparency_service.h"

namespace platform {
namespace {

using core::Application;
using TrackingStatus = TrackingTransparencyStatus;

struct DeviceServicesTest : core::EngineTest {
  PlatformApplicationEvents events;
  // The paused state belongs to the whole program, so it is reset here in case a test ends while
  // paused.
  ~DeviceServicesTest() override { Application::SetPaused(false); }
};

TEST_F(DeviceServicesTest, EventsFollowTheProgramUntilDisposed) {
  std::string told;
  const auto back = events.ApplicationEnteredBackground.Add([&] { told += "background "; });
  const auto front = events.ApplicationEnteredForeground.Add([&] { told += "foreground "; });
  const auto frame = events.OnApplicationUpdate.Add([&] { told += "frame "; });
  Application::SetPaused(true);
  Application::SetPaused(false);
  core::Frame::Step();
  EXPECT_EQ(told, "background foreground frame ");
  // After Dispose the listeners are still registered, yet neither the pause nor the frame may
  // reach them.
  events.Dispose();
  Application::SetPaused(true);
  core::Frame::Step();
  EXPECT_EQ(told, "background foreground frame ");
}

TEST_F(DeviceServicesTest, LowMemoryIsReported) {
  std::vector<int32_t> levels;
  const auto listener = events.LowMemoryWarningReceived.Add([&](int32_t level) { levels.push_back(level); });
  // This warning comes before analytics is enabled, so the listener hears it but no event is
  // recorded.
  Application::LowMemory();
  const auto analytics = std::make_shared<RecordingAnalytics>();
  events.EnableAnalytics(analytics);
  Application::SetPaused(true);
  Application::LowMemory();
  // The same warning has level 15 while the program runs and 40 while it is paused. Just the
  // second one is in the analytics.
  EXPECT_EQ(levels, (std::vector<int32_t>{15, 40}));
  ASSERT_EQ(analytics->Events.size(), 1u);
  EXPECT_TRUE(analytics->Events[0].starts_with(R"(MemoryWarningReceived {"memory_level":"background",)"));
}

TEST_F(DeviceServicesTest, TheDeviceIsReadAgainInTheForeground) {
  device::Information device{.model = "phone", .language = "en"};
  // The reader captures the local by reference, so the change on the next line is there to be
  // found, but the language stays "en" until the program returns to the foreground.
  PlatformDeviceInfo info(events, {.deviceName = "card"}, [&] { return device; });
  device.language = "de";
  EXPECT_EQ(info.Region.LanguageCode, "en");
  Application::SetPaused(true);
  Application::SetPaused(false);
  EXPECT_EQ(info.Region.LanguageCode, "de");
  EXPECT_EQ(info.System.GPUName, "card");

  RecordingAnalytics analytics;
  // Enabling analytics reports the device at once, which is why an event can be read on the next
  // line.
  info.EnableAnalytics(analytics);
  EXPECT_TRUE(analytics.Events.at(0).ends_with(R"("androidDeviceGroupName":"Desktop phone"})"));
}

TEST_F(DeviceServicesTest, OnlyTheMakersAppsAreListed) {
  // Receives the app names the service looks for and returns the last and the first of them around
  // a foreign one, which must be left out of the result.
  const auto installed = [](const std::vector<std::string>& names) {
    return std::vector<std::string>{names.back(), "com.elsewhere.app", names.front()};
  };
  const PlatformDeviceInfo info(events, {}, device::Information::Read, installed);
  const auto apps = info.FetchInstalledOrvaneApps();
  ASSERT_EQ(apps.size(), 2u);
  EXPECT_EQ(apps[1], *MavAppsInfo::AppByProjectId("courtfall"));
}

TEST_F(DeviceServicesTest, TrackingIsGrantedByAnIdThatIsNotLimited) {
  const std::string none(TrackingTransparencyService::NoAdvertisementId);
  struct Case {
    TrackingTransparencyService::LookUp lookUp;
    TrackingStatus status;
    std::string id;
  };
  // A limited id is kept although tracking is denied. A blank id and a lookup that throws both end
  // as denied, with the constant for no id.
  const std::vector<Case> cases = {
      {[] { return AdvertisingId{"a-1"}; }, TrackingStatus::Granted, "a-1"},
      {[] {
         return AdvertisingId{"a-1", true};
       },
       TrackingStatus::Denied, "a-1"},
      {[] { return AdvertisingId{" "}; }, TrackingStatus::Denied, none},
      {[]() -> AdvertisingId { throw core::InvalidOperation("no such service"); }, TrackingStatus::Denied,
       none},
  };
  for (const Case& expected : cases) {
    PlatformThreading threading;
    // Holds the lookup back until the test has seen Pending and registered its listener. The
    // lookup must run on another thread, or waiting here would block the test, and once per case,
    // as a promise gives out its future a single time.
    std::promise<void> isAsked;
    TrackingTransparencyService tracking(threading, [&] {
      isAsked.get_future().wait();
      return expected.lookUp();
    });
    core::CompletionSource<TrackingStatus> told;
    EXPECT_EQ(tracking.Status(), TrackingStatus::Pending);
    tracking.OnStatusResolved([&](TrackingStatus status) { told.Complete(status); });
    isAsked.set_value();
    EXPECT_EQ(core::RunUntilEnded(told.GetTask()), expected.status);
    EXPECT_EQ(tracking.AdvertisementId(), expected.id);
    bool again = false;
    // Once the status is known, a new listener is called before OnStatusResolved returns, so no
    // frame is stepped here.
    tracking.OnStatusResolved([&](TrackingStatus) { again = true; });
    EXPECT_TRUE(again);
  }
}

}  // namespace
}  // namespace platform
