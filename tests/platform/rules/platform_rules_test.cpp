/*
 * Runs rules engines against local servers. One test adds a rule and a popup to a back end's
 * content and takes two engines, set up as the game's and the platform's, through two starts of a
 * device. The other points an engine at a server that answers with an error and measures the waits
 * between attempts. Both tests hold back until events or log lines show that an answer has come.
 */
#include "backend/http/http_service.h"
#include "backend/http/httplib_server.h"
#include "engine/core/dispatch_queue.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "metagame/online_platform.h"
#include "platform/api/recording_analytics.h"
#include "platform/api/recording_logger.h"
#include "platform/http/platform_networking.h"
#include "platform/rules/popup_screen.h"
#include "platform/rules/remote_actions.h"
#include "platform/service_url.h"

namespace platform {
namespace {

struct PlatformRulesTest : metagame::OnlineTest {
  const std::shared_ptr<RecordingAnalytics> analytics = std::make_shared<RecordingAnalytics>();

  bool Reports(const std::string& event) const {
    // The match is from the start and the blank ends the name, so "ra:get-rules-success" isn't
    // found inside "popupoffers:ra:get-rules-success". This tells the two engines apart.
    return std::ranges::any_of(analytics->Events,
                               [&](const std::string& sent) { return sent.starts_with(event + " "); });
  }
};

// The rules show a popup only once. The game's and the platform's engine each count for themselves.
TEST_F(PlatformRulesTest, TheGamesAndThePlatformsRulesCountForThemselves) {
  CopyContent();
  for (const char* folder : {"liveops", "popups/hello"})
    std::filesystem::create_directories(content.parent_path() / folder);
  core::ReplaceFile(content.parent_path() / "popups" / "hello" / "popup.json",
                    R"({"category":"CATEGORY_ANNOUNCEMENTS"})");
  // The popup is due on event E as long as action 7 wasn't counted within the last nine days, so
  // one remembered showing stops it. The payload is JSON within a JSON text, hence the escaped
  // quotes.
  core::ReplaceFile(
      content.parent_path() / "liveops" / "rules.json",
      R"({"triggers":[{"event_name":"E","rules":[{"id":1,"criteria":[{"id":1}],"action":{"id":7}}]}],
      "criteria":[{"id":1,"operation":["!counter.days.9.actions.7","$EQ","0"]}],
      "actions":[{"id":7,"type":"liveops-popup","payload":"{\"popupId\":\"hello\"}"}]})");
  StartBackend();
  const metagame::OnlinePlayer player(*backend);
  metagame::OnlinePlatform device(
      *backend, player, [&](auto& builder) { builder.WithAnalytics("", {.CustomAnalytics = analytics}); });

  const std::string address = ServiceUrl(PlatformServiceHosts().LiveopsHost);
  // Made outside the loop, so requests add up over both starts: a single "hello" at the end means
  // that the second start didn't ask again.
  const auto gamesPopups = core::Make<PopupScreen>(), platformsPopups = core::Make<PopupScreen>();
  for (int start = 0; start < 2; ++start) {
    core::Frame::Step();  // lets the previous start's rules engines end
    RulesProfile profile;
    profile.settings.enabled = true;
    profile.playerId = player.id;
    profile.identification = device->Identification;
    profile.analytics = analytics;
    profile.folder = device.Folder();
    profile.sessionFileType = {"Rules.Sessions", "Rules"};
    profile.ask = RulesApi::ServiceOfGame(address, "token", device->Identification->BundleId, player.id);
    // The engines get different folders, which keeps their stored counts apart.
    const auto games = core::Make<RemoteActions>(profile, gamesPopups),
               platforms = core::Make<RemoteActions>(
                   PlatformRulesProfile(device->NetworkClient, address, device->Identification, analytics,
                                        device.Folder() / "player"),
                   platformsPopups);
    // Event E has to wait until both engines have their rules, or there would be nothing to match
    // it with.
    ASSERT_TRUE(Until(
        [&] { return Reports("ra:get-rules-success") && Reports("popupoffers:ra:get-rules-success"); }));
    analytics->SendEvent("E");
    core::Frame::Step();
    for (const auto& popups : {gamesPopups, platformsPopups}) {
      EXPECT_EQ(popups->Asked, std::vector<std::string>{"hello"});
      popups->Show("hello");
    }
    // Otherwise the next start would take the old reports for its own and send its event too
    // early.
    analytics->Events.clear();
    device.Restart();
  }
}

TEST_F(PlatformRulesTest, RequestsAreRepeatedUntilThereIsAnAnswer) {
  const backend::HttpService service("127.0.0.1", 0, [](httplib::Server& server) {
    server.Get(".*", [](const httplib::Request&, httplib::Response& response) { response.status = 503; });
  });
  const auto networking = core::Make<PlatformNetworking>(std::make_shared<PlatformThreading>());
  const auto logger = std::make_shared<RecordingLogger>();
  networking->SetLogger(logger);
  std::vector<int> requests;
  const core::Connection sending = networking->OnRequest.Add([&](const NetworkRequest& request) {
    EXPECT_TRUE(request.Url.ends_with("/api/v1/tenants/courtfall:production/rules")) << request.Url;
    // The clock moves in steps of 0.1, so a request may fall just beside a full second; rounding
    // evens this out.
    requests.push_back(core::RoundToInt32(float(core::Time::UnscaledNow())));
  });
  const auto identification = std::make_shared<Identification>();
  identification->ProjectId = "courtfall";
  const logging::Capture log;
  const auto engine = core::Make<RemoteActions>(
      PlatformRulesProfile(networking, "http://127.0.0.1:" + std::to_string(service.Port()), identification,
                           analytics, core::Folders::Data()),
      nullptr);
  // Time only passes once each request's answer is logged.
  ASSERT_TRUE(
      core::testing::Until([&] { return requests.size() == 7; },
                           [&] { core::Frame::Step(logger->Lines->size() == requests.size() ? 0.1 : 0); }));
  // The waits are 1, 2, 4, 8, 16 and 30: they double until a limit of 30 cuts what would be 32.
  EXPECT_EQ(requests, (std::vector{0, 1, 3, 7, 15, 31, 61}));
}

}  // namespace
}  // namespace platform
