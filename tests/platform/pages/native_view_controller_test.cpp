#include "platform/pages/native_view_controller.h"

#include <future>

#include "backend/http/httplib_server.h"
#include "engine/core/dispatch_queue.h"
#include "engine/core/engine_test.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/render/screen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"
#include "engine/ui/image.h"
#include "platform/pages/damaged_page.h"
#include "platform/pages/dom_parser.h"

namespace platform {
namespace {

class NativeViewControllerTest : public core::EngineTest {
 protected:
  NativeViewControllerTest() {
    render::Screen::SetResolution(1000, 2000);
    render::Texture(200, 100).SavePng(folder / "wide.png");
    core::ReplaceFile(folder / "broken.png", "no picture");
  }

  // Loads a page. Returns "loaded" or why it failed.
  std::string Load(const std::string& html) {
    core::ReplaceFile(folder / "index.html", html);
    std::string outcome;
    const core::Connection loaded = view->OnPageLoaded.Add([&] { outcome = "loaded"; });
    const core::Connection failed =
        view->OnPageFailedToLoad.Add([&](const std::string& why) { outcome = why; });
    view->Load(folder / "index.html");
    while (outcome.empty()) {
      core::DispatchQueue::WaitForPost(std::chrono::seconds(10));
      core::Frame::Step();
    }
    return outcome;
  }

  const std::filesystem::path folder = core::Folders::Data();
  std::shared_ptr<NativeViewController> view = core::Make<NativeViewController>(
      PageLooks{.Fonts = {{"default", &ui::Font::Bold()}}, .SortingOrder = 1});
};

TEST_F(NativeViewControllerTest, EverythingHasAPlaceOfItsOwn) {
  struct Case {
    const char *style, *inside;
    core::Rect place;  // the image's place on a page of 1000 x 2000, from the upper left
  };
  const Case cases[] = {
      {"", "", {0, 0, 1000, 500}},
      {"height: 100%", "", {0, 0, 1000, 2000}},
      {"width: 50%; height: 30vh", "", {0, 0, 500, 600}},
      {"width: 40vw; height: 200px", "", {0, 0, 400, 0}},
      {"left: 30%; top: 12.5%; height: 50%", "", {300, 250, 700, 1000}},
      {"position: absolute; left: 0; right: 0; width: 50%; height: 10%", "", {250, 0, 500, 200}},
      {"position: absolute; left: 0; right: 0; top: 0; bottom: 0; width: 5%; height: 5%",
       "",
       {0, 0, 1000, 2000}},
      {"position: absolute; right: 10%; bottom: 10%; width: 30%", "", {600, 1650, 300, 150}},
      {"position: absolute; right: 10%; width: 30vw; height: 10vh", "", {600, 0, 300, 200}},
      {"width: 50%; max-width: 40%; height: 25%", "", {0, 0, 400, 400}},
      {"height: 50%; max-height: 25vh", "", {0, 0, 500, 500}},
      {"width: 50%", "text-align: center; vertical-align: middle", {250, 875, 500, 250}},
      {"width: 50%; height: 50%", "width: 50%; height: 50%; left: 10%", {100, 0, 250, 500}},
      {"width: 100%; left: 20%; height: 10%", "text-align: center", {100, 0, 800, 200}}};
  for (const auto& [style, inside, place] : cases) {
    ASSERT_EQ(
        Load("<body><div style='" + std::string(inside) + "'><img src=wide.png style='" + style + "'></div>"),
        "loaded");
    view->Show();
    core::Frame::Step();
    const ui::Driver t;
    const core::Rect shown = t.Find("Popup canvas/img").WorldRect(),
                     page = t.Find("Popup canvas/Page").WorldRect();
    EXPECT_EQ(page.Size(), ui::Canvas::ScreenSize());
    const float pixel = page.width / 1000;
    EXPECT_NEAR((shown.x - page.x) / pixel, place.x, 0.01) << style;
    EXPECT_NEAR((page.YMax() - shown.YMax()) / pixel, place.y, 0.01) << style;
    EXPECT_NEAR(shown.width / pixel, place.width, 0.01) << style;
    EXPECT_NEAR(shown.height / pixel, place.height, 0.01) << style;
  }
}

TEST_F(NativeViewControllerTest, PagesForUprightScreensFitIntoWideWindows) {
  render::Screen::SetResolution(2000, 1000);
  ASSERT_EQ(Load("<body><div style='width: 88vw; height: 106vw'><a style='height: 10%'>x</a></div>"),
            "loaded");
  view->Show();
  ui::Driver t;
  t.Step();
  const core::Rect page = t.Find("Popup canvas/Page").WorldRect(),
                   panel = t.Find("Popup canvas/Page/div").WorldRect();
  // Wide windows show a page as on a tablet of 750 x 1000. The panel takes 88% of its width.
  EXPECT_NEAR(panel.width / page.width, 0.33, 0.001);
  EXPECT_LT(panel.height, page.height);
}

TEST_F(NativeViewControllerTest, PagesSayWhatPlayersPress) {
  std::vector<std::string> messages;
  const core::Connection listening =
      view->OnMessageReceived.Add([&](const foundation::WebViewMessage& message) {
        messages.push_back(message.Scheme + ":" + message.Path);
      });
  ASSERT_EQ(Load(R"(<body><p style="height: 10%"><a href="popuptool://features?target=inbox">Inbox</a></p>
      <div style="top: 20%; height: 10%"><button id="main-trigger-offer-2">Buy</button></div>
      <h1 style="top: 40%; height: 10%"><button id="trigger-offer-2x">Nothing</button></h1>
      <h2 style="top: 60%; height: 10%"><button id="trigger-offer-1" disabled>No</button></h2>
      <h3 style="top: 80%; height: 10%"><a href="popuptool://buyoffer/?offerIndex=2">Buy</a></h3>
      <h4 style="top: 90%; height: 10%"><a href="popuptool://close/">Close</a></h4>)"),
            "loaded");
  EXPECT_FALSE(view->IsVisible());
  view->Show();
  ui::Driver t;
  t.Step();
  t.Click("p/a");
  t.Click("div/button");
  t.Click("h3/a");
  t.Click("h4/a");
  EXPECT_EQ(messages, (std::vector<std::string>{"popuptool:features", "popuptool:buyoffer",
                                                "popuptool:buyoffer", "popuptool:close/"}));
  t.Click("h1/button");
  EXPECT_EQ(messages.size(), 4);

  // Only the page gets the key, not the game behind it.
  int closed = 0, behind = 0;
  const core::Connection closing = view->OnExternalCloseCalled.Add([&] { ++closed; });
  foundation::KeyInputHandler game;
  game.EscapeKeyUp = [&] { ++behind; };
  const core::Connection keys = core::Frame::Add(core::Phase::Dispatch, "game", [&] { game.Update(); });
  t.Press(input::Key::Back);
  EXPECT_EQ(closed, 1);
  EXPECT_EQ(behind, 0);
  view->Hide();
  t.Press(input::Key::Back);
  EXPECT_EQ(closed, 1);
  EXPECT_EQ(behind, 1);
}

TEST_F(NativeViewControllerTest, SaysWhyAPageCantShow) {
  const std::pair<const char*, const char*> cases[] = {
      {"<body><img src=gone.png>", "Unable to load local resource: gone.png"},
      {"<body><img src=../index.html>", "Unable to load local resource: ../index.html"},
      {"<body><img src=http://127.0.0.1:1/a.png>", "Unable to load local resource: http://127.0.0.1:1/a.png"},
      {"<body><div style='left: 10px'>", "nothing can stand at \"10px\": places are percentages"},
      {"<div></div>", "a page's contents belong into its body"}};
  for (const auto& [html, reason] : cases) EXPECT_EQ(Load(html), reason);
  EXPECT_TRUE(Load("<body><img src=broken.png>").starts_with("no picture in broken.png"));
  EXPECT_FALSE(view->IsLoading());
  EXPECT_EQ(Load("<body>"), "loaded");
  EXPECT_FALSE(view->IsInitialized());

  view = core::Make<NativeViewController>(PageLooks{});
  EXPECT_EQ(Load("<body><p style='font-family: Arial'>Text</p>"), "missing-font-arial");
  EXPECT_EQ(Load("<body><span class=timer style='font-family: Arial'></span>"), "loaded");
  view->AddFont("arial", ui::Font::Bold());
  EXPECT_EQ(Load("<body><p style='font-family: Arial'>Text</p>"), "loaded");
}

TEST_F(NativeViewControllerTest, TellsWhatBecomesOfItsPage) {
  std::vector<std::string> told;
  const core::Connection connections[] = {
      view->OnPageLoaded.Add([&] { told.push_back("loaded"); }),
      view->OnShow.Add([&](const std::string& popupId) { told.push_back("shows " + popupId); }),
      view->OnHide.Add([&] { told.push_back("hidden"); }),
      view->OnWebViewDisposed.Add([&] { told.push_back("gone"); })};
  view->Show();
  std::vector<std::string> drawn;
  const auto draw = [&](const CustomConfig& custom, ui::RectTransform&) {
    drawn.push_back(custom.InternalText);
  };
  view->RegisterRenderer("x", draw);
  for (const char* id : {"first", "second"}) {
    view->PopupId = id;
    view->LoadHTMLString("<body><img src=wide.png><p custom-renderer=x>" + std::string(id) + "</p>", folder);
    while (view->IsLoading()) {
      core::DispatchQueue::WaitForPost(std::chrono::seconds(10));
      core::Frame::Step();
    }
    view->UnregisterRenderer("x");
  }
  EXPECT_GT(view->ThreadTime().count(), 0);
  EXPECT_GT(view->MainThreadTime().count(), 0);
  view->Show();
  view->Hide();
  view->Dispose();
  EXPECT_EQ(told, (std::vector<std::string>{"loaded", "gone", "loaded", "shows second", "hidden", "gone"}));
  EXPECT_EQ(drawn, std::vector<std::string>{"first"});
}

TEST_F(NativeViewControllerTest, PicturesFromTheWebAreKeptBesideThePage) {
  int asked = 0;
  httplib::Server server;
  server.Get(".*", [&, picture = core::ReadFile(folder / "wide.png").value()](const httplib::Request&,
                                                                              httplib::Response& response) {
    ++asked;
    response.set_content(picture, "image/png");
  });
  const std::string address = "http://127.0.0.1:" + std::to_string(server.bind_to_any_port("127.0.0.1"));
  std::thread serving([&] { server.listen_after_bind(); });
  const std::string page = "<body><img src=" + address + "/img/a%20b.png?v=1>",
                    own = "<body><img src=" + address + "/wide.png><img src=wide.png>",
                    index = "<body><img src=" + address + "/index.html>";
  for (const std::string& html : {page, page}) EXPECT_EQ(Load(html), "loaded");
  EXPECT_EQ(asked, 1);
  EXPECT_TRUE(std::filesystem::exists(folder / "img-a b.png"));
  for (const std::string& html : {own, own, index}) EXPECT_EQ(Load(html), "loaded");
  EXPECT_EQ(asked, 4) << "the page has files of these names";
  EXPECT_EQ(core::ReadFile(folder / "index.html"), index);
  server.stop();
  serving.join();
}

TEST_F(NativeViewControllerTest, DevelopersReadWhatAnObjectIs) {
  NativePopupRenderer::DebugMode = true;
  const std::string outcome = Load(
      "<body><div style='left: 30%; height: 25vh'><a href=x style='position: absolute; right: 10%; width: "
      "20%; background-image: url(wide.png)'>Go</a></div>");
  NativePopupRenderer::DebugMode = false;
  ASSERT_EQ(outcome, "loaded");
  view->Show();
  const ui::Driver t;
  EXPECT_EQ(t.Get<ObjectConfigViewer>("Page/div").ToString(), "div x 30% w 70% h 500px");
  const auto& link = t.Get<ObjectConfigViewer>("div/a");
  EXPECT_EQ(link.Components, (std::vector<std::string>{"image", "button"}));
  EXPECT_EQ(link.PositionX, "10% from the end");
}

TEST_F(NativeViewControllerTest, ASecondLoadLeavesTheFirstAlone) {
  core::ReplaceFile(folder / "second.html", "<body>");
  std::promise<void> refused;  // until this is set, the first load waits for its picture
  httplib::Server server;
  server.Get(".*",
             [picture = core::ReadFile(folder / "wide.png").value(), end = refused.get_future().share()](
                 const httplib::Request&, httplib::Response& response) {
               end.wait();
               response.set_content(picture, "image/png");
             });
  const std::string address = "http://127.0.0.1:" + std::to_string(server.bind_to_any_port("127.0.0.1"));
  std::thread serving([&] { server.listen_after_bind(); });
  const core::Connection loaded = view->OnPageFailedToLoad.Add([&](const std::string& why) {
    EXPECT_EQ(why, "webview is loading");
    EXPECT_TRUE(view->IsLoading());
  });
  core::DispatchQueue::Post([this] { view->Load(folder / "second.html"); });
  EXPECT_EQ(Load("<body><img src=" + address + "/late.png>"), "webview is loading");
  refused.set_value();
  while (view->IsLoading()) core::Frame::Step();
  EXPECT_TRUE(view->IsInitialized());
  server.stop();
  serving.join();
}

TEST_F(NativeViewControllerTest, CountsDown) {
  const std::pair<int64_t, const char*> cases[] = {
      {90'061, "1d 1h 1m 1s"}, {3'600, "1h 0s"}, {86'398, "23h 59m 58s"}, {0, "0s"}};
  for (const auto& [seconds, text] : cases) EXPECT_EQ(FormatTimer(std::chrono::seconds(seconds)), text);
  ASSERT_EQ(Load("<body><span class=timer endDateTime='2020-01-01T00:00:00Z'></span>"), "loaded");
  view->Show();
  core::Frame::Step();
  EXPECT_EQ(ui::Driver().Read("span/timer"), "0s");

  view->Countdown = std::chrono::seconds(65);
  ASSERT_EQ(Load("<body><p><span class=timer></span></p>"
                 "<h1><span class=timer timerFormat=seconds endTimeBehavior=hide></span></h1>"),
            "loaded");
  core::Frame::Step(100);  // time before the page is shown doesn't count
  view->Show();
  core::Frame::Step(0.5);
  const ui::Driver t;
  EXPECT_EQ(t.Read("p/span"), "1m 5s");
  core::Frame::Step(1);
  EXPECT_EQ(t.Read("h1/span"), "64");
  core::Frame::Step(65);
  EXPECT_FALSE(t.Shown("h1/span"));
  EXPECT_EQ(t.Read("p/span"), "0s");
}

// Any input is drawn or refused.
TEST_F(NativeViewControllerTest, SurvivesDamagedPages) {
  const std::string page = R"(<html><head><style>
body {text-align: center; vertical-align: middle; font-family: lato black; color: #0b1f4b}
.panel {width: 88vw; height: 106vw; background-image: url(wide.png)} .title, .play {position: absolute}
.title {left: 5%; top: 2%; width: 90%; height: 10%; font-size: 7vw; text-shadow: 0px 3px #0a2358}
.play {right: 5%; bottom: 2%; max-width: 50%; transform: rotate(-3.5deg)}</style></head><body>
<img src="wide.png" style="height: 100%"><div class="panel"><h1 class="title">WELL PLAYED!</h1>
<span class="timer" endDateTime="2030-01-01"></span><p custom-renderer="x">Coins</p>
<a class="play" href="popuptool://features?target=dailychallenges">QUESTS</a></div></body></html>)";
  const auto picture = render::Texture::Load(folder / "wide.png");
  const PageLooks looks{.CustomRenderers = {{"x", [](const CustomConfig&, ui::RectTransform&) {}}}};
  PagePictures pictures;
  const std::function<void(const std::list<ObjectConfig>&)> findPictures = [&](const auto& objects) {
    for (const ObjectConfig& object : objects) {
      if (object.Image) pictures[object.Image->Location] = {{picture, 0}};
      findPictures(object.Objects);
    }
  };
  const logging::Capture quiet;
  core::SeededRandom random(7);
  int drawn = 0;
  for (int i = 0; i < 1'000; ++i) {
    const std::string damaged = Damaged(page, random);
    std::list<ObjectConfig> objects;
    try {
      objects =
          CreateObjectConfigs(*DomParser({1000, 2000}).GenerateCssTree(damaged, "portrait"), {1000, 2000});
    } catch (const core::Format&) {
      continue;
    }
    findPictures(objects);
    core::SceneObject& popup = NativePopupRenderer(looks, pictures, {}).RenderPopup(objects, {1000, 2000});
    popup.SetActive(true);
    core::Frame::Step();
    popup.DestroyNow();
    ++drawn;
  }
  EXPECT_GT(drawn, 500);
}

}  // namespace
}  // namespace platform
