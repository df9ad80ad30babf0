#include "platform/pages/stylesheet_load_handler.h"

#include <arpa/inet.h>
#include <unistd.h>

#include "engine/core/engine_test.h"
#include "engine/core/files.h"
#include "engine/core/until.h"
#include "platform/pages/html_document.h"
#include "platform/pages/text_graphics.h"

namespace platform {
namespace {

TEST(StylesheetLoadHandler, CompletesAddresses) {
  EXPECT_EQ(StylesheetLoadHandler::CorrectRelativeUrls(
                "a{b:url('img/a.png')} b{b:url(\"b.png\")} c{d:URL(data:image/png,1)} e{f:url()} g{h:url(x",
                "http://a.b/css/site.css"),
            "a{b:url(http://a.b/css/img/a.png)} b{b:url(http://a.b/css/b.png)} c{d:URL(data:image/png,1)} "
            "e{f:url()} g{h:url(x");
}

using StylesheetsTest = core::EngineTest;

TEST_F(StylesheetsTest, ComeFromTheHostOrFromThePagesFolder) {
  core::ReplaceFile(core::Folders::Data() / "a.css", "p{color:red}");
  HtmlDocument page({100, 100}, {.Folder = core::Folders::Data()});
  std::string problem;
  const core::Connection errors =
      page.RenderError.Add([&](const HtmlErrorEventArgs& error) { problem = error.Message; });
  const core::Connection host = page.StylesheetLoad.Add([](HtmlStylesheetLoadEventArgs& question) {
    if (question.Src == "own") question.SetStyleSheet = "h1{color:red}";
    if (question.Src == "parsed")
      question.SetStyleSheetData = std::make_shared<CssData>(CssData::Parse("h2{color:red}"));
    if (question.Src == "other") question.SetSrc = "a.css";
  });
  StylesheetLoadHandler loader(page);
  const std::pair<const char*, const char*> cases[] = {
      {"own", "h1"}, {"parsed", "h2"}, {"other", "p"}, {"a.css", "p"}, {"../a.css", ""}};
  for (const auto& [src, element] : cases) {
    const CssData sheet = loader.LoadStylesheet(src, {}).Get();
    EXPECT_EQ(sheet.Blocks().empty() ? "" : sheet.Blocks().begin()->first, element);
  }
  EXPECT_EQ(problem, "No stylesheet found by path: ../a.css");
}

TEST_F(StylesheetsTest, PagesShowOnceTheirsAreThere) {
  HtmlDocument page({100, 100});
  const core::Connection host = page.StylesheetLoad.Add([](HtmlStylesheetLoadEventArgs& question) {
    if (question.Src == "first") question.SetStyleSheet = "p{margin:1px;padding:1px}";
    if (question.Src == "second") question.SetStyleSheet = "p{padding:3px}";
  });
  int refreshes = 0;
  const core::Connection refresh = page.Refresh.Add([&](bool) { ++refreshes; });
  page.SetHtml(
      "<link rel=StyleSheet href=first><style>p{margin:5px;padding:5px}</style>"
      "<link rel=stylesheet href=second><link rel=icon href=third><body style='margin:0'><p>a</p></body>");
  EXPECT_EQ(refreshes, 1);
  testing::TextGraphics graphics;
  page.PerformLayout(100, graphics);
  page.PerformPaint(graphics);
  EXPECT_EQ(graphics.Calls, std::vector<std::string>{"a 8 8"}) << "later ones count";

  // A server that never answers, and hangs up when closed.
  const int server = socket(AF_INET, SOCK_STREAM, 0);
  ASSERT_EQ(listen(server, 1), 0);
  sockaddr_in place{};
  socklen_t size = sizeof place;
  getsockname(server, reinterpret_cast<sockaddr*>(&place), &size);
  const std::string address = "http://127.0.0.1:" + std::to_string(ntohs(place.sin_port));
  page.SetHtml("<link rel=stylesheet href=" + address + "/a.css><p>a</p>");
  EXPECT_EQ(page.PerformLayout(100, graphics).y, 0);
  close(server);
  EXPECT_TRUE(core::testing::Until([&] { return refreshes == 2; })) << "without it, too";
  EXPECT_GT(page.PerformLayout(100, graphics).y, 0);
}

}  // namespace
}  // namespace platform
