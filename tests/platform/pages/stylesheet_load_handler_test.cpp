#include "platform/pages/stylesheet_load_handler.h"

#include "engine/core/engine_test.h"
#include "engine/core/files.h"
#include "platform/pages/html_document.h"

namespace platform {
namespace {

TEST(StylesheetLoadHandler, CompletesAddresses) {
  EXPECT_EQ(
      StylesheetLoadHandler::CorrectRelativeUrls(
          "a{b:url('img/a.png')} c{d:URL(data:image/png,1)} e{f:url()} g{h:url(x", "http://a.b/css/site.css"),
      "a{b:url(http://a.b/css/img/a.png)} c{d:URL(data:image/png,1)} e{f:url()} g{h:url(x");
}

using StylesheetsTest = core::EngineTest;

TEST_F(StylesheetsTest, ComeFromTheHostOrFromThePagesFolder) {
  core::ReplaceFile(core::Folders::Data() / "a.css", "p{}");
  HtmlDocument page({100, 100}, {.Folder = core::Folders::Data()});
  std::string problem;
  const core::Connection errors =
      page.RenderError.Add([&](const HtmlErrorEventArgs& error) { problem = error.Message; });
  const core::Connection host = page.StylesheetLoad.Add([](HtmlStylesheetLoadEventArgs& question) {
    if (question.Src == "own") question.SetStyleSheet = "h1{}";
    if (question.Src == "other") question.SetSrc = "a.css";
  });
  StylesheetLoadHandler loader(page);
  const std::pair<const char*, const char*> cases[] = {
      {"own", "h1{}"}, {"other", "p{}"}, {"a.css", "p{}"}, {"../a.css", ""}};
  for (const auto& [src, text] : cases) EXPECT_EQ(loader.LoadStylesheet(src, {}).Get(), text);
  EXPECT_EQ(problem, "No stylesheet found by path: ../a.css");
}

}  // namespace
}  // namespace platform
