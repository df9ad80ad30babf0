/*
 * Runs the notification center against a real back end on a local port, with a shell script in
 * place of the desktop's notification command. A test starts the program, which makes a device and
 * then a game platform on it, schedules notifications and steps frames until the expected effect
 * appears. Results are read from the two JSON files in the data folder, the script's output, the
 * recorded analytics and the server's counters. Ending the game keeps the device, while starting
 * the program replaces both, which is how restarts and taps are played through.
 */
#include "platform/notifications/notification_center.h"

#include "backend/controls.h"
#include "backend/database.h"
#include "backend/http/http_service.h"
#include "backend/http/httplib_server.h"
#include "backend/platform/platform_services.h"
#include "engine/core/engine_test.h"
#include "engine/core/environment.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/until.h"
#include "engine/device/secret_store.h"
#include "platform/api/recording_analytics.h"
#include "platform/notifications/device_notifications.h"
#include "platform/orvane_platform_builder.h"

namespace platform {
namespace {

// The order of the fields matters: the clock is built from controls, the service uses the counters
// and both of those, and the picture's address needs the service's port. Destruction runs the
// other way, so the platform and device go before the service.
struct NotificationCenterTest : core::EngineTest {
  const std::filesystem::path data = core::Folders::Data(), kept = data / "notifications.json",
                              cached = data / "ScheduledNotifications.json", desktop = data / "desktop";
  const core::Environment::Address usual = core::Environment::At("platform");
  const backend::Controls controls{data / "controls.json"};
  const backend::Clock clock{controls};
  // Atomic because the server's threads raise them while the test reads.
  std::atomic<int> registrations = 0, pictures = 0;
  const backend::HttpService service{
      "127.0.0.1", 0, [this](httplib::Server& server) {
        backend::AddPlatformServices(server, data / "backend", {}, controls, clock);
        server.Get("/bag.png", [this](const auto&, httplib::Response& response) {
          ++pictures;
          response.set_content("a picture", "image/png");
        });
        // The logger runs once the response is known, so refused registrations aren't counted.
        server.set_logger([this](const httplib::Request& request, const httplib::Response& response) {
          if (request.path == "/apps/courtfall_production/notifiers/gcm/device" && response.status == 200)
            ++registrations;
        });
      }};
  const std::string picture = "http://127.0.0.1:" + std::to_string(service.Port()) + "/bag.png";
  std::shared_ptr<device::ISecretStore> secrets = device::MakeSecretStore(data);
  std::shared_ptr<RecordingAnalytics> analytics = std::make_shared<RecordingAnalytics>();
  std::shared_ptr<DeviceNotifications> device;
  std::shared_ptr<IOrvanePlatform> platform;

  NotificationCenterTest() {
    core::Environment::Set("platform", {"platform.localhost", service.Port()});
    // Writes its arguments, each followed by a bar, to a side file and then renames it. A test
    // that finds .shown therefore finds it whole; the arguments a and b would leave a|b| in it.
    std::ofstream(desktop) << "#!/bin/sh\nprintf '%s|' \"$@\" > " << desktop.string() << ".new && mv "
                           << desktop.string() << ".new " << desktop.string() << ".shown";
    std::filesystem::permissions(desktop, std::filesystem::perms::owner_all);
  }
  ~NotificationCenterTest() override {
    // The platform is disposed while the service and the address it talks to are still there.
    End();
    core::Environment::Set("platform", usual);
  }

  // Starts the program, and then the game in it.
  void StartProgram(int32_t tapped = 0) {
    End();
    // Letting go first means the old device is released before the new one opens the same folder;
    // a plain assignment would build the new one first.
    device = nullptr;
    device = std::make_shared<DeviceNotifications>(data, tapped, desktop.string());
    device->RequestPermission().Forget();
    StartGame();
  }
  // Leaves the device alone, so what it has learned since the program began is carried into the
  // new game.
  void StartGame() {
    End();
    platform = OrvanePlatformBuilder({.ProjectId = "courtfall"}, secrets)
                   .WithAnalytics("app", {.CustomAnalytics = analytics})
                   .WithNotificationCenter(
                       {.UsePushNotifications = true, .ChannelData = {{"default", "General", "All of them"}}},
                       device)
                   .Build();
  }
  void End() {
    if (const auto old = std::exchange(platform, nullptr)) old->Dispose();
  }
  NotificationCenter& Center() const { return *platform->NotificationCenter; }
  static bool Until(const std::function<bool()>& reached) {
    return core::testing::Until(reached, [] { core::Frame::Step(0.1); });
  }

  // The markup characters in both texts show which of them the desktop command gets escaped.
  // Value() needs a successful Build, and DoNotShow makes a missing image an error when
  // scheduling.
  static std::shared_ptr<Notification> Make(core::DateTime date, const std::string& image = {}) {
    return NotificationBuilder::Create("Bag <1>", "Open & see")
        .WithDateTimeTrigger(date)
        .WithCustomId("BAG")
        .WithStyle(NotificationStyle::BigPictureStyle)
        .WithImageURL(image, NotificationImageFallback::DoNotShow)
        .Build()
        .Value();
  }
  static core::DateTime Later() { return core::DateTime::Now() + std::chrono::hours(1); }
  json::Value Kept() const { return json::ParseFile(kept)["notifications"]; }
  std::vector<json::Value> Reported(const std::string& event) const {  // returns the parameters of each
    std::vector<json::Value> reported;
    // The space after the name keeps out events whose names merely begin with it, and the JSON
    // starts at the first brace.
    for (const std::string& line : analytics->Events)
      if (line.starts_with("notifications:" + event + " "))
        reported.push_back(json::Parse(line.substr(line.find('{'))));
    return reported;
  }
};

TEST_F(NotificationCenterTest, ATapThatStartsTheProgramIsReportedOnce) {
  StartProgram();
  const std::string id = Center().ScheduleLocalNotification(Make(Later())).Value();
  EXPECT_EQ(id, "1001");
  End();
  // The files are edited after game and device are gone, so neither can write over the change.
  device = nullptr;
  // Both values name the same moment: 1767225600000 milliseconds in notifications.json, and the
  // date as text in the cached file.
  for (const auto& [file, date] :
       {std::pair(kept, json::Value(1767225600000)), {cached, "2026-01-01T00:00:00Z"}}) {
    json::Value changed = json::ParseFile(file);  // becomes due while the program isn't running
    if (file == kept) {
      json::Value notification = changed["notifications"][0];
      notification.Set("fireTime", date);
      changed.Set("notifications", json::Array({notification}));
    } else {
      json::Value notification = changed[id];
      notification.Set("fireDate", date);
      changed.Set(id, notification);
    }
    core::ReplaceFile(file, json::Write(changed));
  }
  analytics->Events.clear();
  StartProgram(1001);
  EXPECT_EQ(Center().LastInteractedNotification()->CustomId, "BAG");
  // A second game in the same program must not report the tap again, or the list below would hold
  // more than two events.
  StartGame();

  std::vector<std::string> events;
  for (const std::string& event : analytics->Events)
    if (event.starts_with("notifications:NotificationO") || event.starts_with("notifications:NotificationD"))
      events.push_back(event.substr(0, event.find(' ')));
  EXPECT_EQ(events, (std::vector<std::string>{"notifications:NotificationOpened",
                                              "notifications:NotificationDelivered"}));
  for (const char* event : {"NotificationOpened", "NotificationDelivered"}) {
    const json::Value reported = Reported(event).at(0);
    EXPECT_EQ(reported["background"].Text(), "True");
    EXPECT_EQ(reported["delivery_date"].Text(), "2026-01-01T00:00:00Z");
    EXPECT_EQ(reported["custom_id"].Text(), "BAG");
  }
  EXPECT_EQ(Kept().Size(), 0u);
  EXPECT_EQ(core::ReadFile(cached), "{}");
}

TEST_F(NotificationCenterTest, ShowsOnTheDesktopWhileTheGameRuns) {
  StartProgram();
  std::vector<NotificationData> received;
  const core::Connection listening =
      Center().NotificationReceived.Add([&](const NotificationData& data) { received.push_back(data); });
  // Two equal addresses and a blank one: the first two share one request, so pictures is 1, and
  // the blank fails by itself without spoiling the others.
  const auto image = Center().PreloadRemoteImageURLs({picture, picture, " "});
  ASSERT_TRUE(Until([&] { return image[0].IsEnded() && image[1].IsEnded(); }));
  EXPECT_EQ(pictures, 1);
  EXPECT_STREQ(image[2].Get().Exception()->what(), "Empty URL");
  ASSERT_TRUE(Center().ScheduleLocalNotification(Make(core::DateTime::Now(), picture)).IsSuccessful());
  ASSERT_TRUE(
      Until([&] { return !received.empty() && std::filesystem::exists(desktop.string() + ".shown"); }));
  // The title is passed as it is, while the ampersand in the text is escaped.
  EXPECT_EQ(core::ReadFile(desktop.string() + ".shown"),
            "--app-name=Rudara|--icon=" + image[0].Get().Value() + "|--|Bag <1>|Open &amp; see|");
  EXPECT_EQ(core::ReadFile(image[0].Get().Value()), "a picture");
  EXPECT_EQ(Kept()[0]["pictureSummary"].Text(), "Open & see");
  EXPECT_EQ(received[0].Source, NotificationSource::Local);
  EXPECT_EQ(Reported("NotificationDelivered").at(0)["background"].Text(), "False");
  EXPECT_EQ(Reported("NotificationOpened").size(), 1u);
  EXPECT_EQ(core::ReadFile(cached), "{}");
  Center().ClearNotificationsFromStatusBar();
  EXPECT_EQ(Kept().Size(), 0u);
}

TEST_F(NotificationCenterTest, SchedulesAllOrNone) {
  StartProgram();
  const auto first = Make(Later()), second = Make(Later(), picture), third = Make(Later());
  // The picture of second was never loaded and its fallback is DoNotShow, so the batch fails as a
  // whole. By then first has been given its channel, but nothing is kept or reported.
  const auto scheduled = Center().ScheduleLocalNotifications({first, second, third});
  EXPECT_STREQ(scheduled.Exception()->what(), ("Missing notification image (" + picture + ")").c_str());
  EXPECT_EQ(first->ChannelId, "default");
  EXPECT_EQ(Kept().Size(), 0u);
  EXPECT_TRUE(Reported("BulkNotificationScheduled").empty());

  second->ImageFallback = NotificationImageFallback::ShowWithoutImage;
  const auto ids = Center().ScheduleLocalNotifications({first, second, third}).Value();
  EXPECT_EQ(Reported("BulkNotificationScheduled").at(0)["custom_ids"].Text(), "BAG,BAG,BAG");
  EXPECT_EQ(Kept().Size(), 3u);
  EXPECT_TRUE(Center().CancelScheduledNotification(ids[1]).IsSuccessful());
  // ids[1] is already cancelled and x is no id, which gives the two lines of the message; ids[0]
  // is cancelled all the same. Of three notifications one is left.
  EXPECT_STREQ(Center().CancelScheduledNotifications({ids[1], "x", ids[0]}).Exception()->what(),
               "Cannot cancel a notification that was not scheduled first!\nThe id parameter is invalid.\n");
  EXPECT_EQ(Kept().Size(), 1u);
  Center().CancelAllScheduledNotifications();
  EXPECT_EQ(Kept().Size(), 0u);
  // The first bulk event names just ids[2], so the partly failed call above sent none.
  EXPECT_EQ(Reported("BulkNotificationCanceled").at(0)["unique_ids"].Text(), ids[2]);
}

TEST_F(NotificationCenterTest, EachStartOfTheGameRegistersTheDeviceOnce) {
  StartProgram();
  for (int start = 1; start <= 11; ++start) {
    // Waiting before the next start ties each registration to one start: one from StartProgram and
    // ten from StartGame make 11.
    ASSERT_TRUE(Until([&] { return registrations >= start; }));
    if (start < 11) StartGame();
  }
  End();
  for (int frame = 0; frame < 10; ++frame) core::Frame::Step(0.1);
  EXPECT_EQ(registrations, 11);
  // Eleven registrations leave one row, under the same token that is kept on the device.
  std::vector<std::string> tokens;
  backend::Database::OpenOrRecreate(data / "backend" / "push_devices.db", "")
      ->Run("SELECT token FROM devices", {}, [&](const auto& row) { tokens.emplace_back(row.Text(0)); });
  EXPECT_EQ(tokens, std::vector{json::ParseFile(kept)["token"].Text()});
}

TEST_F(NotificationCenterTest, PlayersMayRefuse) {
  core::ReplaceFile(kept, R"({"permission":"denied","answer":"never","token":""})");
  StartProgram();
  std::vector<AuthorizationStatus> changes;
  const core::Connection listening =
      Center().AuthorizationChanged.Add([&](AuthorizationStatus status) { changes.push_back(status); });
  Center().RequestAuthorization();
  EXPECT_EQ(changes, std::vector{AuthorizationStatus::Denied});
  EXPECT_EQ(Reported("PermissionStatus").back()["dont_ask_again"].Text(), "True");
  EXPECT_FALSE(Center().ScheduleLocalNotification(Make(Later())).IsSuccessful());
  EXPECT_FALSE(std::filesystem::exists(desktop.string() + ".shown"));
}

TEST_F(NotificationCenterTest, ARepeatedNotificationComesUntilItIsCancelled) {
  StartProgram();
  std::atomic<int> deliveries = 0;
  device->Listen([&](const AndroidNotification&) { ++deliveries; });
  // Due now, then repeated. ShowInForeground is false, so deliveries reach the listener while the
  // desktop script never runs.
  const int32_t id = device->Schedule({.Channel = "default",
                                       .Title = "Quietly",
                                       .FireTime = core::DateTime::Now().UnixMilliseconds(),
                                       .RepeatInterval = 20,
                                       .ShowInForeground = false});
  ASSERT_TRUE(Until([&] { return deliveries >= 3; }));
  // A repeated notification counts as scheduled even after deliveries, because another is to come.
  EXPECT_EQ(device->Check(id), NotificationStatus::Scheduled);
  device->CancelPending(id);
  EXPECT_EQ(device->Check(id), NotificationStatus::Delivered);  // an earlier delivery is still on display
  EXPECT_FALSE(std::filesystem::exists(desktop.string() + ".shown"));
}

TEST_F(NotificationCenterTest, ATappedNotificationStillKnowsItsPicture) {
  StartProgram();
  const int32_t id = device->Schedule({.Channel = "default",
                                       .Picture = "/bag.png",
                                       .PictureIcon = "icon",
                                       .PictureTitle = "title",
                                       .PictureDescription = "description",
                                       .PictureSummary = "summary",
                                       .ShowPictureWhenCollapsed = true,
                                       .FireTime = core::DateTime::Now().UnixMilliseconds()});
  ASSERT_TRUE(Until([&] { return device->Check(id) == NotificationStatus::Delivered; }));
  End();
  // End has already dropped the platform, so this lets go of the old device, and the new one can
  // know the notification only from the files.
  device = nullptr;
  device = std::make_shared<DeviceNotifications>(data, id, desktop.string());
  const auto tapped = device->TakeLaunchNotification();
  ASSERT_TRUE(tapped);
  EXPECT_EQ(tapped->PictureIcon + tapped->PictureTitle + tapped->PictureDescription + tapped->PictureSummary,
            "icontitledescriptionsummary");
  EXPECT_TRUE(tapped->ShowPictureWhenCollapsed);
}

TEST_F(NotificationCenterTest, WhatTheFileHasWrongIsLeftOut) {
  // Two entries are wrong: the channel default has no name, and one notification's id is text
  // instead of a number. Both are logged and left out, while notification 7, due far in the
  // future, stays scheduled.
  core::ReplaceFile(kept, R"({"permission":"granted",
    "channels":[{"id":"default"},{"id":"old","name":"Old"}],
    "notifications":[{"id":"soon","channel":"default","title":"a","text":"b","fireTime":1},
                     {"id":7,"channel":"default","title":"a","text":"b","fireTime":9999999999999}]})");
  logging::Capture log;
  StartProgram();
  EXPECT_TRUE(log.Contains("soon") && log.Contains(R"({\"id\":\"default\"})"));
  EXPECT_EQ(Kept().Size(), 1u);
  EXPECT_EQ(device->Check(7), NotificationStatus::Scheduled);
  // The channel old was a complete entry, but the game's ChannelData names only default, so that
  // is the one channel left, with the game's name for it.
  const auto channels = device->Channels();
  ASSERT_EQ(channels.size(), 1u);
  EXPECT_EQ(channels[0].Name, "General");
}

}  // namespace
}  // namespace platform
