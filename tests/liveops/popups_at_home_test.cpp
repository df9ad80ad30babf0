#include "backend/controls.h"
#include "backend/http/http_service.h"
#include "backend/platform/platform_services.h"
#include "configuration/test_client_config.h"
#include "engine/core/environment.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/until.h"
#include "engine/ui/canvas.h"
#include "foundation/client/web_view.h"
#include "liveops/popup_offer_executor.h"
#include "liveops/rudara_liveops_tools.h"
#include "platform/api/identification.h"
#include "platform/api/recording_analytics.h"
#include "platform/orvane_platform.h"
#include "ui/kit/web_page_view.h"
#include "ui/screens/mainhub/hub_test.h"
#include "ui/screens/offers/paying_player.h"

namespace liveops {
namespace {

// A player on the home screen, with popups written by operators.
class PopupsAtHomeTest : public ui::HubTest {
 protected:
  PopupsAtHomeTest() {
    for (const char* id : {"a", "b", "c"}) Write(id, "", "<a href='popuptool://close'>x</a>");
    Write("sale",
          R"("category":"CATEGORY_PERSONAL_OFFER","offers":[{"id":"welcome","initialSupply":1,"supply":1,
                     "sku":"com.orvaneworks.courtfall.welcome"}])",
          "<button id='trigger-offer-1'>{{offer-price-1}}</button>");
    Write("invitation", "", "<a href='popuptool://features?target=dailychallenges'>Go</a>");
    std::filesystem::create_directories(content / "liveops");
    core::ReplaceFile(content / "liveops" / "rules.json", "{}");
    foundation::EngineMainThreadDispatcher::Initialize();
    core::Environment::Set("platform", {"platform.localhost", service.Port()});

    services->Store = ui::OpenStore(*services->Configs, payer);
    Start();
    Show();
  }

  void Write(const std::string& id, const std::string& about, const std::string& button) {
    const auto folder = content / "popups" / id;
    std::filesystem::create_directories(folder);
    core::ReplaceFile(folder / "popup.json", about.starts_with('{') ? about : "{" + about + "}");
    core::ReplaceFile(folder / "en.html", "<body><p style='height: 20%'>" + id +
                                              "</p><div style='top: 50%; height: 20%'>" + button + "</div>");
  }
  void Start(std::shared_ptr<IPopupBlocker> blocker = std::make_shared<PopupBlocker>()) {
    tools = core::Make<RudaraLiveopsTools>(services, std::make_shared<LiveopsPopupOfferExecutor>(services),
                                           std::move(blocker));
    services->LiveopsTools = tools;
  }

  void Ask(const std::vector<std::string>& ids) {
    tools->PopupTool()->UpdatePopupList(ids);
    for (const std::string& id : ids) tools->PopupTool()->ShowPopup(id);
  }
  std::string Shown() const { return t.Shown("Popup canvas") ? t.Read("Popup canvas/p") : ""; }
  void WaitFor(const std::string& popup) const {
    t.Until([&] { return Shown() == popup; }, 10);
  }

  const std::filesystem::path content = core::Folders::Data() / "content";
  const backend::Controls controls{content / "controls.json"};
  const backend::Clock clock{controls};
  const backend::HttpService service{
      "127.0.0.1", 0, [this](httplib::Server& server) {
        backend::AddPlatformServices(server, core::Folders::Data() / "services", content, controls, clock);
      }};
  const std::shared_ptr<ui::Payer> payer = std::make_shared<ui::Payer>();
  std::shared_ptr<RudaraLiveopsTools> tools;
};

TEST_F(PopupsAtHomeTest, ShowOneAfterTheOther) {
  Ask({"a", "b", "c"});
  WaitFor("a");
  for (const char* next : {"b", "c", ""}) {
    t.Click("Popup canvas/a");
    t.Step(0.45);
    EXPECT_EQ(Shown(), "");
    WaitFor(next);
  }
}

TEST_F(PopupsAtHomeTest, StayAwayWhereTheGameWantsNone) {
  Start(std::make_shared<AlwaysOnPopupBlocker>());
  Ask({"a"});
  tools->UnblockPopups();
  t.Step(5);
  EXPECT_EQ(Shown(), "");
}

TEST_F(PopupsAtHomeTest, WaitForTheHomeScreen) {
  // `Matches` is null at first, because a session creates it after its tools.
  const auto made = std::exchange(services->Matches, nullptr);
  Ask({"a"});
  services->Matches = made;
  matches->Play(ui::MatchSearch{}).Forget();
  tools->UnblockPopups();  // a screen above the match has closed
  t.Step(5);
  EXPECT_EQ(Shown(), "");
  matches->match.Complete();
  tools->UnblockPopups();
  WaitFor("a");
  tools->SetToolsActive(false);
  EXPECT_EQ(Shown(), "");
  Ask({"b"});
  tools->SetToolsActive(false);  // the game was paused meanwhile
  tools->SetToolsActive(true);
  t.Step(2);
  EXPECT_EQ(Shown(), "") << "until a screen unblocks them";
  tools->UnblockPopups();
  WaitFor("b");

  matches->Play(ui::MatchSearch{}).Forget();  // a friend's match begins
  tools->BlockPopups();
  EXPECT_EQ(Shown(), "");
}

TEST_F(PopupsAtHomeTest, WithATagShowTogetherButNotOverAMatch) {
  for (const char* id : {"a", "b"}) Write(id, R"("tags":["new"])", "<a href='popuptool://close'>x</a>");
  matches->Play(ui::MatchSearch{}).Forget();
  const auto downloading = tools->PopupTool()->DownloadPopupsWithTag("new");
  t.Until([&] { return downloading.IsEnded(); }, 10);
  EXPECT_EQ(downloading.Get(), 2);
  tools->PopupTool()->ShowPopupsWithTag("new");
  t.Step(5);
  EXPECT_EQ(Shown(), "");
  matches->match.Complete();
  tools->UnblockPopups();
  for (const char* next : {"a", "b"}) {
    WaitFor(next);
    t.Click("Popup canvas/a");
  }
  EXPECT_EQ(tools->PopupTool()->GetPendingPopupsByTag("new"), 0);
}

TEST_F(PopupsAtHomeTest, LeadIntoTheGame) {
  Ask({"invitation"});
  WaitFor("invitation");
  t.Click("Popup canvas/a");
  t.Until([&] { return t.Shown("BattlePassView"); });
}

// Popups may only open apps whose schemes operators have listed. The system finds the apps by their links.
TEST_F(PopupsAtHomeTest, LeadIntoTheMakersOtherApps) {
  const auto settings = std::make_shared<configuration::TestClientConfig>();
  settings->config.Liveops.gameSchemes = {"harborline"};
  services->ClientConfig = settings;
  Start();
  Write("sister", "", "<a href='harborline://shop?item=7'>Go</a>");
  const std::filesystem::path system = core::Folders::Data() / "system", opened = system / "opened";
  std::filesystem::create_directories(system);
  core::ReplaceFile(system / "xdg-open", "#!/bin/sh\nprintf %s \"$1\" > " + opened.string());
  std::filesystem::permissions(system / "xdg-open", std::filesystem::perms::owner_all);
  const std::string path = std::getenv("PATH");
  setenv("PATH", (system.string() + ":" + path).c_str(), 1);
  Ask({"sister"});
  WaitFor("sister");
  t.Click("Popup canvas/a");
  EXPECT_TRUE(core::testing::Until([&] { return core::ReadFile(opened) == "harborline://shop?item=7"; },
                                   [&] { t.Step(0.1); }));
  setenv("PATH", path.c_str(), 1);
}

TEST_F(PopupsAtHomeTest, SellALimitedOfferOnce) {
  const auto gems = [this] { return services->Caches->PlayerCache->HardCurrency(); };
  const int32_t before = gems();
  Ask({"sale"});
  WaitFor("sale");
  Ask({"a"});
  EXPECT_EQ(t.Read("Popup canvas/button"), "$1.99");
  payer->pays = false;
  t.Click("Popup canvas/button");
  t.Until([&] { return payer->asked == 1 && Shown() == "sale"; });
  EXPECT_EQ(gems(), before);

  payer->pays = true;
  t.Click("Popup canvas/button");
  t.Until([&] { return t.Shown("BagOpenView"); });
  EXPECT_GE(gems(), before + 500);
  t.Until([&] {
    EXPECT_NE(Shown(), "a") << "over the player's rewards";
    if (t.Shown("BagOpenView/Background")) t.Get<ui::Button>("BagOpenView/Background").Clicked();
    return !hub->Presenting();
  });
  WaitFor("a");
  t.Click("Popup canvas/a");

  for (const bool isRestarted : {false, true}) {
    if (isRestarted) Start();
    Ask({"sale"});
    Ask({"b"});
    WaitFor("b");  // the pack is bought already, so its popup is skipped
    t.Click("Popup canvas/a");
    t.Step(2);
    EXPECT_EQ(Shown(), "");
  }
  EXPECT_EQ(payer->asked, 2);

  const_cast<metagame::Player&>(services->Caches->PlayerCache->GetPlayer()).Save("token", "his-sister");
  Start();
  Ask({"sale"});
  WaitFor("sale");
}

TEST_F(PopupsAtHomeTest, ShowInTheSystemsWebViewAsWell) {
  const auto settings = std::make_shared<configuration::TestClientConfig>();
  settings->config.Liveops.useNativeRenderer = false;
  services->ClientConfig = settings;
  const auto original = std::exchange(foundation::WebView::CreateNative, [](const auto& settings) {
    return core::Make<ui::WebPageView>(settings);
  });
  std::filesystem::copy(core::Folders::Content() / "popups/welcome/goods.png", content / "popups/sale");
  Write("sale", core::ReadFile(content / "popups/sale/popup.json").value(),
        "<img src='{{goods}}'><button id='trigger-offer-1'>{{offer-price-1}}</button>");
  Start();
  Ask({"sale"});
  WaitFor("sale");
  Ask({"a"});
  t.Click("Popup canvas/button");
  t.Until([&] { return t.Shown("BagOpenView"); });
  t.Until([&] {
    if (t.Shown("BagOpenView/Background")) t.Get<ui::Button>("BagOpenView/Background").Clicked();
    return !hub->Presenting();
  });
  WaitFor("a");
  t.Press(input::Key::Back);
  t.Step(0.5);
  EXPECT_EQ(Shown(), "");
  tools->Dispose();
  foundation::WebView::CreateNative = original;
}

TEST_F(PopupsAtHomeTest, SayWhyTheirOfferCannotBeBought) {
  Write("forgery", R"("category":"CATEGORY_PERSONAL_OFFER","offers":[{"id":"x","sku":"x","supply":1}])",
        "<button id='trigger-offer-1'>{{offer-price-1}}</button>");
  const logging::Capture log;
  Ask({"forgery"});
  WaitFor("forgery");
  t.Click("Popup canvas/button");
  t.Until([&] { return t.Shown("ShortLivedMessage") && Shown() == "forgery"; });
  EXPECT_EQ(ui::Canvas::FrontToBack().front()->GetObject().name, "ShortLivedMessage");
}

// Only as much of a platform as is needed to hear what players do.
struct ListeningPlatform final : platform::IOrvanePlatform {
  ListeningPlatform() {
    Analytics = analytics;
    const auto identification = std::make_shared<platform::Identification>();
    identification->BundleId = "com.game";
    Identification = identification;
  }
  void Dispose() override {}
  const std::shared_ptr<platform::RecordingAnalytics> analytics =
      std::make_shared<platform::RecordingAnalytics>();
};

// Uses the rules that come with the game.
TEST_F(PopupsAtHomeTest, CongratulateOnTheThirdMatchOfADay) {
  // All popups that the rules name.
  for (const char* id : {"well-played", "gem-rush", "welcome", "harborline"})
    Write(id, "", "<a href='popuptool://close'>x</a>");
  core::ReplaceFile(content / "liveops" / "rules.json",
                    core::ReadFile(core::Folders::Content() / "liveops" / "rules.json").value());
  const auto platform = std::make_shared<ListeningPlatform>();
  services->OrvanePlatform = platform;
  for (int match = 1; match <= 5; ++match) {
    if (match % 2) {  // the game is started again
      tools->Dispose();
      t.Step(0.1);
      const size_t known = platform->analytics->Events.size();  // a quick answer may arrive before Start ends
      Start();
      t.Until([&] {
        const auto& events = platform->analytics->Events;
        return std::any_of(events.begin() + known, events.end(), [](const std::string& event) {
          return event.starts_with("ra:get-rules-success");
        });
      });
    }
    platform->analytics->SendEvent("MatchFinished", {{"MatchCount", std::to_string(match)}});
    if (match == 3) {
      WaitFor("well-played");
      t.Click("Popup canvas/a");
    }
    t.Step(3);
    EXPECT_EQ(Shown(), "") << match;
  }
}

}  // namespace
}  // namespace liveops
