/*
 * Shows pages of HTML in a scroll column and checks that their links, videos and fonts lead where
 * they should. Clicks arrive through LinkClicked and are gathered in one string. Pictures and
 * video addresses may come late, so the tests hold back the answers and look at the page before
 * and after.
 */
#include "ui/kit/page_area.h"

#include "backend/http/httplib_server.h"
#include "engine/core/engine_test.h"
#include "engine/core/environment.h"
#include "engine/core/until.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"
#include "ui/kit/page_looks.h"
#include "ui/theme/widgets.h"

namespace ui {
namespace {

class PageAreaTest : public core::EngineTest {
 protected:
  RectTransform& rect =
      RectTransform::Create("Page", &theme::CreateScrollColumn(Canvas::Create("Screen")).content);
  PageArea& page = rect.GetObject().Add<PageArea>();
  std::string clicked;
  const core::Connection clicks =
      page.LinkClicked.Add([&](platform::HtmlLinkClickedEventArgs& click) { clicked += click.Link; });
};

// A late picture breaks the first link into two lines. Another one removes the second line.
TEST_F(PageAreaTest, LinksLeadToTheirOwnAddressesWhateverMoves) {
  // Keeps copies of the requests, so that a picture can be delivered later through the callback,
  // even more than once.
  std::vector<platform::HtmlImageLoadEventArgs> questions;
  const core::Connection asked = page.ImageLoad.Add([&](platform::HtmlImageLoadEventArgs& question) {
    // Tells the page that the picture is supplied here.
    question.Handled = true;
    questions.push_back(question);
  });
  page.SetHtml(
      "<body style='margin:0'><a href='x://first'>one <img src=p> two</a><br><a "
      "href='x://second'>other</a></body>");
  Driver t;
  t.Step();
  ASSERT_EQ(questions.size(), 1u);
  // Returns the buttons in use. Inactive children are left out, as a button that isn't needed can
  // stay in the page.
  const auto buttons = [&] {
    std::vector<const RectTransform*> shown;
    for (core::Transform& child : rect.Children())
      if (child.GetObject().IsActive()) shown.push_back(static_cast<RectTransform*>(&child));
    return shown;
  };
  const auto before = buttons();
  ASSERT_EQ(before.size(), 2u);
  // A picture only 10 narrower than the page leaves no room for the words beside it, so the first
  // link spreads over several lines and needs more buttons.
  questions[0].Callback({.Image = std::make_shared<render::Texture>(int(rect.Rect().width) - 10, 50)});
  t.Step();
  EXPECT_GT(buttons().size(), 2u);
  // The second link must keep the very same button while the first one changes.
  EXPECT_EQ(std::ranges::count(buttons(), before[1]), 1) << "a finger may be on it";
  t.Click("other");
  EXPECT_EQ(clicked, "x://second");
  // A small picture brings the link back to one line, and the page must return to the buttons it
  // had at first.
  questions[0].Callback({.Image = std::make_shared<render::Texture>(10, 10)});
  t.Step();
  EXPECT_EQ(buttons(), before);
  t.Click("other");
  EXPECT_EQ(clicked, "x://secondx://second");
}

TEST_F(PageAreaTest, AVideoOpensItsOwnAddressHoweverLateThatIsKnown) {
  // Atomic, because the server's thread reads it while the test sets it.
  std::atomic<bool> mayAnswer = false;
  httplib::Server site;
  site.Get("/feeds/.*", [&](const httplib::Request&, httplib::Response& response) {
    core::testing::Until([&] { return mayAnswer.load(); }, [] {});
    response.set_content(R"("link":[{"href":"http://a.b/watch"}])", "application/json");
  });
  // Closes each connection after one request, so that stopping the server doesn't wait for idle
  // ones.
  site.set_keep_alive_max_count(1);
  // Sends the page's requests to the local server. It has to be set before SetHtml, which creates
  // the video.
  core::Environment::Set("platform", {"127.0.0.1", uint16_t(site.bind_to_any_port("127.0.0.1"))});
  std::thread thread([&] { site.listen_after_bind(); });
  page.SetHtml("<iframe width=300 height=200 src='http://www.youtube.com/embed/ID'></iframe>");
  Driver t;
  t.Step();
  auto& video = static_cast<RectTransform&>(rect.Children()[0]);
  // Clicks the video and returns only the address opened by this click.
  const auto press = [&] {
    clicked.clear();
    video.GetObject().Get<Button>()->Click();
    return clicked;
  };
  // Until the answer is there, a click opens the address from the page.
  EXPECT_EQ(press(), "http://www.youtube.com/embed/ID");
  mayAnswer = true;
  // Clicks again after each frame, since the answer arrives at an unknown moment.
  EXPECT_TRUE(core::testing::Until([&] { return press() == "http://a.b/watch"; }, [&] { t.Step(); }));
  // Ends listen_after_bind, without which join would wait forever.
  site.stop();
  thread.join();
}

TEST(PageFonts, AreFoundByTheirNames) {
  Font regular({}), bold({});
  PageFonts fonts;
  fonts.AddFontFamily("Own", {.Regular = &regular, .Bold = &bold});
  fonts.AddFontFamilyMapping("arial", "own");
  EXPECT_TRUE(fonts.IsFontExists("OWN") && fonts.IsFontExists("Arial"));
  EXPECT_FALSE(fonts.IsFontExists("default"));
  EXPECT_EQ(&fonts.GetFont({.Family = "own", .Bold = true}), &bold);
  // The family has no italic font, so its regular one is used.
  EXPECT_EQ(&fonts.GetFont({.Family = "arial", .Italic = true}), &regular);
  // An unknown family gets the game's bold font.
  EXPECT_EQ(&fonts.GetFont({.Family = "other"}), &Font::Bold());
  EXPECT_EQ(&GamePageFonts().GetFont({.Family = "default", .Bold = true}), &Font::Black());
}

}  // namespace
}  // namespace ui
