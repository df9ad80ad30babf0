/*
 * Checks where the pictures of a page come from, how they are kept and what is shown if they fail
 * or come late, with a data folder and a small HTTP server in the same process. Tests put the
 * server's answer into `picture` and `status`, show a page and read its height: the usual picture
 * is 40 high, so a height of 40 means that it has arrived. The number of requests tells whether a
 * kept copy was used. A picture may come after the first layout, so pages are laid out again once
 * they ask for a refresh.
 */
#include "platform/pages/image_load_handler.h"

#include "backend/http/httplib_server.h"
#include "engine/core/engine_test.h"
#include "engine/core/files.h"
#include "engine/core/until.h"
#include "foundation/security/crypto.h"
#include "platform/pages/html_document.h"
#include "platform/pages/text_graphics.h"
#include "platform/pages/video_description.h"

namespace platform {
namespace {

TEST(ImageLoadHandler, NamesKeptPicturesByTheirAddress) {
  // The query goes before the extension, so the name still ends with the picture's type, and
  // `.png` is added where the address has none.
  const std::pair<const char*, const char*> cases[] = {{"http://a.b/c/logo.png", "_logo.png"},
                                                       {"http://a.b/c/photo.jpg?w=1", "_photo_w=1.jpg"},
                                                       {"http://a.b/c/image?id=5", "_image_id=5.png"},
                                                       {"http://a.b/c/image", "_image.png"}};
  for (const auto& [address, end] : cases) {
    const std::string name = ImageLoadHandler::GetLocalfileName(address);
    EXPECT_TRUE(name.ends_with(end)) << name;
    EXPECT_NE(name, ImageLoadHandler::GetLocalfileName(std::string(address).replace(7, 1, "x")));
  }
  const std::string longer = "http://a.b/a-very-long-name-for-a-picture-";
  EXPECT_NE(ImageLoadHandler::GetLocalfileName(longer + "1.png"),
            ImageLoadHandler::GetLocalfileName(longer + "2.png"));
}

// Runs a server for the length of a test. It answers any path with the same content, and only the
// ending `.png` makes it claim to be an image.
class PagePicturesTest : public core::EngineTest {
 protected:
  PagePicturesTest() {
    render::Texture(30, 40).SavePng(folder / "a.png");
    server.Get("/(.*)", [this](const httplib::Request& request, httplib::Response& response) {
      // Taken before the request is counted, so a test that holds the lock sees neither a count
      // nor an answer until it lets go.
      const std::lock_guard lock(answering);
      ++requests;
      response.status = status;
      response.set_content(picture, request.path.ends_with(".png") ? "image/png" : "text/html");
    });
    server.set_keep_alive_max_count(1);  // otherwise stopping would wait for open connections
    // The port is bound before the thread starts, so the address is known at once. Waiting until
    // the server runs keeps a test from asking, or stopping it, too early.
    address = "http://127.0.0.1:" + std::to_string(server.bind_to_any_port("127.0.0.1"));
    thread = std::thread([this] { server.listen_after_bind(); });
    while (!server.is_running()) std::this_thread::yield();
  }
  ~PagePicturesTest() override {
    // The thread uses members of this object, so it has to end before they are destroyed.
    server.stop();
    thread.join();
  }

  // The page's heights before and after its picture was loaded, which may happen at once, and any problem.
  struct Shown {
    float before, after;
    std::string problem;
  };
  // Makes a new page for each call, so only the cache folder can carry a picture from one call to
  // the next.
  Shown Show(const std::string& src) {
    HtmlDocument page({100, 100}, {.Folder = folder, .Cache = folder / "cache"});
    Shown shown;
    bool isComplete = false;
    const core::Connection refresh = page.Refresh.Add([&](bool) { isComplete = true; });
    const core::Connection errors =
        page.RenderError.Add([&](const HtmlErrorEventArgs& error) { shown.problem = error.Message; });
    page.SetHtml("<body style='margin:0'><img src='" + src + "'></body>");
    shown.before = page.PerformLayout(100, graphics).y;
    // A picture that was there for the first layout may not cause a refresh any more, so a height
    // of 40 ends the waiting too.
    EXPECT_TRUE(
        core::testing::Until([&] { return isComplete || !shown.problem.empty() || shown.before == 40; }));
    shown.after = page.PerformLayout(100, graphics).y;
    return shown;
  }

  const std::filesystem::path folder = core::Folders::Data();
  testing::TextGraphics graphics;
  httplib::Server server;
  std::mutex answering;  // whoever holds it delays the answers
  std::thread thread;
  std::string address, picture;
  std::atomic<int> requests = 0, status = 200;
};

TEST_F(PagePicturesTest, ComeFromWhereThePageSays) {
  picture = *core::ReadFile(folder / "a.png");
  for (const std::string& src :
       {std::string("a.png"), "data:image/png;base64," + foundation::ToBase64(picture), address + "/a.png"}) {
    const Shown shown = Show(src);
    EXPECT_EQ(shown.after, 40) << src << shown.problem;
  }
  EXPECT_EQ(requests, 1);
  EXPECT_EQ(Show(address + "/a.png").after, 40);
  EXPECT_EQ(requests, 1) << "it was kept";
  // Makes the kept files two days old, which is enough for the page to ask again. The server now
  // fails, but the old copy is still shown, so the height stays 40 while the requests go up to 2.
  for (const auto& kept : std::filesystem::directory_iterator(folder / "cache"))
    std::filesystem::last_write_time(kept.path(),
                                     std::filesystem::file_time_type::clock::now() - std::chrono::days(2));
  status = 500;
  EXPECT_EQ(Show(address + "/a.png").after, 40);
  EXPECT_EQ(requests, 2) << "there may be a new one";
}

TEST_F(PagePicturesTest, TheFirstLayoutMayWaitForThem) {
  picture = *core::ReadFile(folder / "a.png");
  HtmlDocument page({100, 100}, {.Folder = folder});
  // With this set, one layout has to be enough for both pictures, the downloaded one and the one
  // from the folder: 40 + 40 = 80.
  page.AvoidAsyncImagesLoading = true;
  page.SetHtml("<body style='margin:0'><img src='" + address + "/a.png'><br><img src=a.png></body>");
  EXPECT_EQ(page.PerformLayout(100, graphics).y, 80);
}

TEST_F(PagePicturesTest, HostsMayShowAPartOfOne) {
  HtmlDocument page({100, 100});
  const auto sheet = std::make_shared<render::Texture>(30, 40);
  // Marks the upper left pixel of the part that is shown: row 12 from above is row 39 - 12 = 27
  // from below. In the part, which is 10 high, it becomes row 9.
  sheet->SetPixel(5, 39 - 12, core::Color::White);  // textures count rows from below, `Rectangle` from above
  const core::Connection asked = page.ImageLoad.Add([&](HtmlImageLoadEventArgs& question) {
    question.Callback({.Image = sheet, .Rectangle = {5, 12, 20, 10}});
  });
  page.SetHtml("<body style='margin:0'><div style='background-image:url(a)'><img src=a></div></body>");
  EXPECT_EQ(page.PerformLayout(100, graphics).y, 10);
  page.PerformPaint(graphics);
  EXPECT_EQ(graphics.Calls,
            (std::vector<std::string>{"picture 0 0 100 10", "part 0 0 100 10", "picture 0 0 20 10"}));
  ASSERT_NE(graphics.Drawn, nullptr);
  // The part has to be a texture of its own, 20 wide instead of the sheet's 30, or the background
  // would repeat the whole sheet.
  EXPECT_EQ(graphics.Drawn->Width(), 20) << "it repeats";
  EXPECT_EQ(graphics.Drawn->GetPixel(0, 9), core::Color::White);
}

TEST_F(PagePicturesTest, MissingOnesLeaveAFrame) {
  picture = "no picture";
  const std::pair<std::string, const char*> cases[] = {
      {"gone.png", "Unable to load local resource: gone.png"},
      {"../secret.png", "Unable to load local resource: ../secret.png"},
      {"data:image/png,%00", "no picture in data:image/png,%00"},
      {address + "/a.png", "no picture in"},
      {address + "/page", "not image content type: text/html"}};
  for (const auto& [src, problem] : cases) {
    const Shown shown = Show(src);
    EXPECT_NE(shown.problem.find(problem), std::string::npos) << shown.problem;
    EXPECT_FLOAT_EQ(shown.after, 20 * 1.14f + 4);
  }
  render::Texture(30, 40).SavePng(folder / "b.png");
  // The address is the one that has just sent something broken. If that had been kept, the page
  // would show the frame again instead of a height of 40.
  picture = *core::ReadFile(folder / "b.png");
  EXPECT_EQ(Show(address + "/a.png").after, 40) << "a broken one isn't kept";
}

TEST(VideoDescription, HasRoomForATitleAlsoWithoutAPicture) {
  const auto vimeo = VideoDescription::ReadVimeo(R"([{"title":"A match"}])"),
             youtube = VideoDescription::ReadYoutube(R"({"media$thumbnail":[]})");
  EXPECT_EQ(vimeo.Width + vimeo.Height, "100px75px");
  EXPECT_EQ(youtube.Width + youtube.Height, "120px90px");
}

// Videos are only described if an operator has set a service for that.
TEST_F(PagePicturesTest, StandForVideos) {
  picture = R"({"media$title":{"$t":"A \"match\""},"media$thumbnail":[{"url":"http:\/\/a.b\/default.jpg"},)"
            R"({"url":"http:\/\/a.b\/hqdefault.jpg"}],"link":[{"href":"http:\/\/a.b\/watch"}]})";
  // The server's address has to come first: the comparison of all calls below needs a recorder
  // that is still empty, while the round without a service only looks at the last call.
  for (const std::string& service : {address, std::string()}) {
    HtmlDocument page({600, 100}, {.Videos = {.Youtube = service}});
    bool isDescribed = false;
    std::string asked;
    const core::Connection refresh = page.Refresh.Add([&](bool) { isDescribed = true; });
    const core::Connection pictures = page.ImageLoad.Add([&](HtmlImageLoadEventArgs& question) {
      asked = question.Src;
      // With a service, a question without an address stays unanswered, so the page has no picture
      // until the description names one.
      if (!asked.empty() || service.empty())
        question.Callback({.Image = std::make_shared<render::Texture>(48, 36)});
    });
    // Holds back the server's answer, so the page can be painted while the description is still on
    // its way.
    std::unique_lock wait(answering);
    page.SetHtml("<body style='margin:0'><iframe src='http://www.youtube.com/embed/ID?x=1'></iframe></body>");
    page.PerformLayout(600, graphics);
    if (service.empty()) {
      EXPECT_EQ(page.GetLinkAt({5, 5}), "http://www.youtube.com/embed/ID?x=1");
      page.SetHtml(
          "<body style='margin:0'><iframe src='http://www.youtube.com/embed/ID' width=100 height=60 "
          "style='display:block'></iframe>");
      page.PerformLayout(600, graphics);
      page.PerformPaint(graphics);
      EXPECT_EQ(graphics.Calls.back(), "polygon 41 20 20 10") << "it plays";
      continue;
    }
    page.PerformPaint(graphics);
    EXPECT_EQ(graphics.Calls, (std::vector<std::string>{"frame 0 0 20 22.8", "frame 3 3 13 14"}))
        << "it is being described";
    wait.unlock();
    EXPECT_TRUE(core::testing::Until([&] { return isDescribed || !asked.empty(); }));
    EXPECT_EQ(page.PerformLayout(600, graphics), core::Vector2(600, 360));
    page.PerformPaint(graphics);
    EXPECT_EQ(asked, "http://a.b/hqdefault.jpg");
    EXPECT_EQ(page.GetLinkAt({5, 5}), "http://a.b/watch");
    // The calls of both paints are in the list, so the title is searched for. Its escaped quotes
    // have become plain ones.
    EXPECT_NE(std::ranges::find(graphics.Calls, "A \"match\" 3 3"), graphics.Calls.end());
  }
  EXPECT_EQ(requests, 1);
}

TEST_F(PagePicturesTest, AreRequestedOnceAndMayArriveAfterThePageIsGone) {
  auto page = std::make_unique<HtmlDocument>(CssCanvas{100, 100});
  std::vector<HtmlImageLoadEventArgs> questions;
  int refreshes = 0;
  const core::Connection refresh = page->Refresh.Add([&](bool changesLayout) { refreshes += changesLayout; });
  const core::Connection asked = page->ImageLoad.Add([&](HtmlImageLoadEventArgs& question) {
    // Tells the page that an answer will come later. The copy in `questions` keeps the callback
    // usable after the event and even after the page.
    question.Handled = true;
    questions.push_back(question);
  });
  page->SetHtml(
      "<body style='margin:0;background-image:url(a)'><img src='a'><img src='b'><img "
      "src='a'><br>text</body>");
  page->PerformLayout(100, graphics);
  // The background and two of the images share the address `a`, so four uses lead to two
  // questions.
  ASSERT_EQ(questions.size(), 2u) << "each once";
  questions[0].Callback({.Image = std::make_shared<render::Texture>(10, 70)});
  EXPECT_EQ(refreshes, 1);
  page->PerformLayout(100, graphics);
  page->PerformPaint(graphics);
  EXPECT_EQ(graphics.Calls.back(), "text 0 70");
  // The second picture arrives when its page no longer exists. The callback must notice that and
  // do nothing, so the number of refreshes stays 1.
  page = nullptr;
  questions[1].Callback({.Image = std::make_shared<render::Texture>(10, 70)});
  EXPECT_EQ(refreshes, 1);
}

}  // namespace
}  // namespace platform
