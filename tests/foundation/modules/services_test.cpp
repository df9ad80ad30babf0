/*
 * Tests the services around the game with the outside world replaced: network answers, popups,
 * opened links and the analytics SDK are all supplied by the tests. Much of the work waits for a
 * later frame, so the tests step frames by hand and check the state before and after. Statics such
 * as the singletons and the network transport outlive a test, so those that are replaced or
 * created are put back or reset. Inbox builds on Services and adds a queue of prepared answers.
 */
#include "engine/core/application.h"
#include "engine/core/engine_test.h"
#include "engine/core/log.h"
#include "engine/core/scene.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "foundation/device/build_info.h"
#include "foundation/metrics/facebook_analytics.h"
#include "foundation/modules/mailbox.h"
#include "foundation/modules/panic_system.h"
#include "foundation/modules/player_profile.h"
#include "foundation/modules/popup_tool_root.h"
#include "foundation/network/secure_networking.h"
#include "foundation/network/url_opener.h"
#include "foundation/tasks/engine_main_thread_dispatcher.h"

using namespace foundation;

namespace {
using Texts = std::vector<std::string>;
struct Services : core::EngineTest {
  Services() { EngineMainThreadDispatcher::Initialize(); }
};
}  // namespace

TEST_F(Services, AManagerIsMadeOnceAndOutlivesScenes) {
  core::Scene& menu = core::Scene::Create("Menu");
  // Instance makes the manager on the first call. It must not end up in the menu scene, whose
  // unloading would take it along.
  PopupToolRoot* const root = PopupToolRoot::Instance();
  ASSERT_TRUE(root);
  EXPECT_EQ(root->GetObject().name, "foundation.PopupToolRoot");
  EXPECT_EQ(&core::Scene::Active(), &menu);
  menu.Unload();
  EXPECT_EQ(PopupToolRoot::Instance(), root);

  logging::Capture log;
  core::SceneObject::Create("another").Add<PopupToolRoot>();
  EXPECT_TRUE(log.Contains("Duplicated manager"));
  // Drops the static instance, which would otherwise reach into the next test.
  PopupToolRoot::Reset();
  EXPECT_FALSE(PopupToolRoot::IsValid());
}

struct Referee : AutoLoadSingleton<Referee> {
  CLONEABLE(Referee)
};

TEST_F(Services, ATemplateIsCopiedWithoutHoldingAFrameUp) {
  const auto create = [] {
    const core::Task<> created = Referee::CreateAsync();
    // Creation has begun but has to wait for later frames, so a caller can't use the instance
    // straight after the call.
    EXPECT_FALSE(Referee::IsValid());
    for (int frames = 0; frames < 3; ++frames) core::Frame::Step();
    return created;
  };
  EXPECT_TRUE(create().HasFailed());  // nobody provides a template yet
  // The template is found under the class name, and the copy takes that name instead of
  // "original".
  core::Resources::Provide<core::SceneObject>("Referee", [] {
    std::shared_ptr<core::SceneObject> original = core::SceneObject::CreateTemplate("original");
    original->Add<Referee>();
    return original;
  });
  EXPECT_FALSE(create().HasFailed());
  ASSERT_TRUE(Referee::IsValid());
  EXPECT_EQ(Referee::Instance()->GetObject().name, "Referee");
  Referee::Reset();
}

TEST_F(Services, ABuildIsNewOnItsFirstRunOnly) {
  // Spaces around names and values are dropped, the first of two equal names wins (2.3.1, not 9),
  // and the blank line and the "x" without a colon are skipped.
  const auto data = BuildInfoData::Parse(
      "[BuildInfo]\nAppVersion: 2.3.1 \nBuildNumber:1234\n\nAppVersion : 9\nIsRetail: true\nx");
  EXPECT_EQ(data.AppVersion, "2.3.1");
  EXPECT_EQ(data.BuildNumber, "1234");
  EXPECT_TRUE(data.IsRetail);
  EXPECT_EQ(BuildInfoData::Parse(data.ToText()).ToText(), data.ToText());
  for (const char* text : {"", "BuildInfo", "[BuildInfo]\nIsRetail: maybe"})
    EXPECT_THROW(BuildInfoData::Parse(text), core::Format) << text;

  BuildInfo::Initialize();
  EXPECT_NE(BuildInfo::BuildNumber(), "");
  EXPECT_TRUE(BuildInfo::HasBuildNumberChanged());
  // The first Initialize remembered the build number, so the second one finds it unchanged.
  BuildInfo::Initialize();
  EXPECT_FALSE(BuildInfo::HasBuildNumberChanged());
}

TEST(SecureNetworking, BuildsRequestsAsTheServicesExpectThem) {
  const auto url = [](const char* path, std::optional<http::Headers> query = {}) {
    SecureNetworking::Request request{.url = "http://base", .path = path};
    request.queryParameters = query;
    return SecureNetworking::CreateRequest(request, "GET").url;
  };
  // A path with a leading slash loses its trailing one, while a path without keeps it.
  EXPECT_EQ(url("/api/items/"), "http://base/api/items");
  EXPECT_EQ(url("api/items/"), "http://base/api/items/");
  EXPECT_EQ(url("//"), "http://base/");
  // The second "a" has an empty value and is left out, and the first one stays.
  EXPECT_EQ(url("a", http::Headers{{"a", "1"}, {"a", ""}, {"b", "x y&"}}), "http://base/a?a=1&b=x%20y%26");
  // A query that is present but empty still leaves its question mark, unlike no query at all.
  EXPECT_EQ(url("a", http::Headers{}), "http://base/a?");

  SecureNetworking::Request request{.url = "http://base/", .login = "me"};
  // A login without a password adds no Authorization header.
  EXPECT_EQ(SecureNetworking::CreateRequest(request, "GET").headers.size(), 1u);
  request.password = "pass";
  request.headers = {{"content-type", "text/plain"}, {"X", "1"}, {"X", "2"}};
  // The caller's content type replaces the default whatever its case, under the usual spelling.
  // The credentials are "me:pass" in Base64, and of the two X headers the last one counts.
  EXPECT_EQ(
      SecureNetworking::CreateRequest(request, "GET").headers,
      (http::Headers{{"Content-Type", "text/plain"}, {"Authorization", "Basic bWU6cGFzcw=="}, {"X", "2"}}));
}

namespace {

// A mailbox service whose answers the test provides.
struct Inbox : Services {
  // Used up from the front, one for each request. When none is left, a default response is
  // returned.
  std::vector<http::Response> answers;
  std::vector<std::pair<int, std::string>> requests;  // second and URL of each request
  const decltype(SecureNetworking::Transport) original = SecureNetworking::Transport;

  Inbox() {
    SecureNetworking::Transport = [this](const http::Request& request) {
      // Adding 0.5 before cutting off the fraction rounds to the nearest second, as steps of 0.1
      // don't add up exactly.
      requests.emplace_back(int(core::Time::UnscaledNow() + 0.5), request.url);
      core::CompletionSource<http::Response> source;
      http::Response answer;
      if (!answers.empty()) {
        answer = answers.front();
        answers.erase(answers.begin());
      }
      // Completed before the task is handed out, so a caller can go on without waiting for a
      // frame.
      source.Complete(answer);
      return source.GetTask();
    };
  }
  ~Inbox() override { SecureNetworking::Transport = original; }

  static http::Response Answer(int32_t status, std::string body = "") {
    http::Response answer;
    answer.status = status;
    answer.body = std::move(body);
    return answer;
  }
  static Texts New(const Mailbox& mailbox) {
    Texts ids;
    for (const Mailbox::Mail& mail : mailbox.GetMails())
      if (mail.isNew) ids.push_back(mail.id);
    return ids;
  }
};

// Of these six, e has no type and f no release time, and the mailbox keeps only the other four.
constexpr const char* kMails = R"([{"id":"a","type":"news","releaseEpoch":100},
  {"id":"b","type":"news","releaseEpoch":250}, {"id":"c","type":"gift","releaseEpoch":90},
  {"id":"d","type":"news","releaseEpoch":300}, {"id":"e","releaseEpoch":7}, {"id":"f","type":"news"}])";

}  // namespace

TEST_F(Inbox, TriesAgainLaterAndLaterUntilTheServiceIsBack) {
  Mailbox mailbox("rudara", {{"language", "pt"}}, "https://mail.example/v1");
  mailbox.LoadMails();  // does nothing, as nobody listens
  EXPECT_TRUE(requests.empty());
  int updates = 0;
  const core::Connection badge = mailbox.OnMailUpdate.Add([&](const auto&) { ++updates; });
  // 503 and 0 both lead to another try. The requests at seconds 0, 1 and 3 show waits of one and
  // then two seconds.
  answers = {Answer(503), Answer(0), Answer(200, kMails)};
  mailbox.LoadMails();
  core::Frame::Step(0.1, 100);
  ASSERT_EQ(requests.size(), 3u);
  EXPECT_EQ((std::array{requests[0].first, requests[1].first, requests[2].first}), (std::array{0, 1, 3}));
  EXPECT_EQ(updates, 1);
  EXPECT_TRUE(requests[0].second.starts_with("https://mail.example/v1/public/rudara/news?"));
  EXPECT_NE(requests[0].second.find("&language=pt&"), std::string::npos);
  EXPECT_TRUE(requests[0].second.ends_with("&fields=id%2Ctype%2CreleaseEpoch"));

  // None of these is tried again: three calls make three more requests, six in total. The mails
  // loaded before are kept and no update is announced.
  answers = {Answer(404), Answer(200, "no json"), Answer(200, "null")};
  for (int i = 0; i < 3; ++i) mailbox.LoadMails();
  core::Frame::Step(0.1, 100);
  EXPECT_EQ(requests.size(), 6u);
  EXPECT_EQ(updates, 1);
  EXPECT_EQ(mailbox.GetMails().size(), 4u);
  // The version at the end of the service address is not part of the page's address.
  EXPECT_EQ(mailbox.GetMainHtmlUri(), "https://mail.example/public/rudara/html");
}

TEST_F(Inbox, WhatWasSeenIsNoLongerNewAlsoInOtherMailboxes) {
  Mailbox mailbox("rudara", {}, "https://mail.example");
  const core::Connection badge = mailbox.OnMailUpdate.Add([](const auto&) {});
  answers = {Answer(200, kMails), Answer(200, kMails)};
  mailbox.LoadMails();
  EXPECT_EQ(New(mailbox), (Texts{"a", "b", "c", "d"}));
  // Given with the later mail first, so the order of reading must not matter. c stays new although
  // its release time of 90 is before both, so one latest time for all types would not be enough.
  mailbox.ReadMails({mailbox.GetMails()[1], mailbox.GetMails()[0]});
  EXPECT_EQ(New(mailbox), (Texts{"c", "d"}));

  Mailbox other("news", {}, "https://mail.example");
  const core::Connection listening = other.OnMailUpdate.Add([](const auto&) {});
  other.LoadMails();
  // The second mailbox has another name and loads its own copy, yet a and b already count as seen.
  EXPECT_EQ(New(other), (Texts{"c", "d"}));
}

namespace {

struct Popups : INativePopupHandler {
  Texts shown;
  // Kept so that the test can press a button whenever it likes, and from whichever thread.
  std::function<void(int32_t)> close;
  void Show(const std::string& title, const std::string& message, std::vector<std::string> buttons,
            std::function<void(int32_t)> onClosed) override {
    shown.push_back(title + "|" + message + "|" + core::Join(buttons, ","));
    close = std::move(onClosed);
  }
};
struct Opener : IUrlOpener {
  Texts opened;
  void OpenUrl(const std::string& url) override { opened.push_back(url); }
};

}  // namespace

TEST_F(Services, OperatorsCanPutANoticeBeforeEverybody) {
  const auto popups = std::make_shared<Popups>();
  const auto opener = std::make_shared<Opener>();
  json::Value scope;
  // Reads scope by reference, so a change to it is what the next Refresh receives.
  const auto fetch = [&](std::string_view, const core::CancelToken&) {
    core::CompletionSource<json::Value> source;
    source.Complete(scope);
    return source.GetTask();
  };
  PanicSystem panic(fetch, NativePopups(popups), opener);
  // scope is still null here, which means there is no notice to show.
  panic.Refresh().Forget();
  scope = json::Parse(R"({"Enabled": [], "Title": "T"})");  // malformed
  panic.Refresh().Forget();
  EXPECT_TRUE(popups->shown.empty());

  scope = json::Parse(R"({"Enabled": true, "Title": "T", "Message": "M", "PositiveButton": "Go"})");
  panic.Refresh().Forget();
  EXPECT_EQ(popups->shown, Texts{"T|M|Go"});
  scope.Set("RedirectToUrl", "https://x.example");
  scope.Set("NegativeButton", "Stay");
  // Neither -1 nor 1, which is "Stay", opens the link; 0, the positive button, does. It comes
  // last, so that the check inside the loop holds in every round.
  for (const int32_t button : {-1, 1, 0}) {
    panic.Refresh().Forget();
    std::thread([&] { popups->close(button); }).join();  // the system answers on its own thread
    // Even after button 0 nothing is open yet: the answer is passed to the main thread and acted
    // on in the next frame.
    EXPECT_TRUE(opener->opened.empty());
    core::Frame::Step();
  }
  EXPECT_EQ(popups->shown.back(), "T|M|Go,Stay");
  EXPECT_EQ(opener->opened, Texts{"https://x.example"});
}

TEST_F(Services, APlayerIsAnnouncedOnce) {
  int changes = 0;
  const core::Connection listening = PlayerProfile::PlayerIdChanged.Add([&] { ++changes; });
  // The repeated id is no change, and the empty one is ignored, so p1 stays.
  for (const char* id : {"p1", "p1", ""}) PlayerProfile::SetPlayerId(id);
  EXPECT_EQ(changes, 1);
  EXPECT_EQ(PlayerProfile::PlayerId(), "p1");
}

TEST_F(Services, PurchasesAreReportedOnceWhoeverDoesIt) {
  struct Sdk : IFacebookEvents {
    // Changed by the test while it runs, to act out an SDK that starts late and one that takes
    // over the logging.
    bool isReady = false, logsItself = false;
    Texts calls;
    bool IsInitialized() const override { return isReady; }
    bool LogsEventsItself() const override { return logsItself; }
    void SetDataProcessingOptions(const std::vector<std::string>&) override { calls.push_back("options"); }
    void SetAdvertiserTracking(bool enabled) override { calls.push_back(enabled ? "track" : "don't track"); }
    void ActivateApp() override { calls.push_back("activated"); }
    void LogPurchase(float, const std::string& currency, const Parameters&) override {
      calls.push_back(currency);
    }
  };
  const auto sdk = std::make_shared<Sdk>();
  FacebookAnalytics analytics(sdk);
  analytics.SetTrackingConsent(true);
  analytics.Init([&] { sdk->calls.push_back("completed"); });
  analytics.Resume();
  // Consent and Init came before the SDK was ready, so they have to be held back until a later
  // frame finds it ready.
  core::Frame::Step();
  EXPECT_TRUE(sdk->calls.empty());
  sdk->isReady = true;
  core::Frame::Step();
  // The data options go first, before the caller hears of completion and before the consent is
  // passed on.
  EXPECT_EQ(sdk->calls, (Texts{"options", "completed", "track"}));

  analytics.LogPurchase(1, "EUR", {});
  sdk->logsItself = true;
  // Announces the changed flag, after which USD is left to the SDK so that the purchase is not
  // counted twice.
  sdk->SettingsChanged();
  analytics.LogPurchase(1, "USD", {});
  sdk->logsItself = false;
  sdk->SettingsChanged();
  analytics.DisableFbPurchaseLog = true;
  analytics.LogPurchase(1, "GBP", {});
  // USD was left out because the SDK logs by itself, and GBP because of DisableFbPurchaseLog, so
  // EUR is still the last call.
  EXPECT_EQ(sdk->calls.back(), "EUR");
}
