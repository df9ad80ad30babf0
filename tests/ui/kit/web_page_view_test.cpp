#include "ui/kit/web_page_view.h"

#include "engine/core/engine_test.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"
#include "engine/ui/scroll_view.h"
#include "foundation/client/web_view.h"

namespace ui {

namespace {

using WebPageViewTest = core::EngineTest;

TEST_F(WebPageViewTest, PlayersReadAPageAndAnswerIt) {
  using foundation::WebView;
  std::shared_ptr<WebPageView> page;
  const auto original = std::exchange(
      WebView::CreateNative, [&](const auto& settings) { return page = core::Make<WebPageView>(settings); });
  Canvas& screen = Canvas::Create("Inbox");
  const auto inbox = WebView::Builder()
                         .WithHostObject(screen.GetObject())
                         .WithSupportedSchemes({"rudara-claim"})
                         .WithOptions({WebView::OpenLinksInExternalBrowser})  // the back key works by default
                         .Build();
  std::string claimed, opened;
  const core::Connection listening = inbox->OnMessageReceived.Add(
      [&](const foundation::WebViewMessage& message) { claimed = message.Path + message.Args.at("id"); });
  inbox->Open();
  page->OpenInBrowser = [&](const std::string& url) { opened = url; };
  page->LoadHtml(
      "<h1>News</h1><a href='rudara-claim://gift?id=7'>Claim</a>"
      "<a href='https://a.example/b'>More</a><a href='file:///etc/passwd'>No</a>");
  Driver t;
  t.Step();
  EXPECT_FALSE(t.Shown("WebPage"));
  inbox->Show(true, 0.2f);
  t.Step(0.5);
  t.Click("Claim");
  EXPECT_EQ(claimed, "gift7");
  t.Click("More");
  t.Click("No");
  EXPECT_EQ(opened, "https://a.example/b");
  page->Load("http://127.0.0.1:1/first");
  page->Load("http://127.0.0.1:1/second");
  t.Press(input::Key::Back);
  EXPECT_EQ(page->Url(), "http://127.0.0.1:1/first");
  int closed = 0;
  const core::Connection closing = inbox->OnClose.Add([&] { ++closed; });
  t.Press(input::Key::Back);
  EXPECT_EQ(closed, 1);
  t.Step(0.5);
  EXPECT_FALSE(t.Shown("WebPage"));
  WebView::CreateNative = original;
}

TEST_F(WebPageViewTest, LinksLeadToPlacesOnThePage) {
  Canvas& screen = Canvas::Create("Inbox");
  const auto page =
      core::Make<WebPageView>(foundation::INativeWebView::Settings{.host = &screen.GetObject()});
  page->LoadHtml(
      "<body style='margin:0'><a href='#rules'>Rules</a><div style='height:1000vh'></div><p id=Rules>Be "
      "fair</p>"
      "<a style='position:fixed;top:0;left:200px;display:block' href='#top'>Top</a></body>");
  page->Show(false, 0);
  Driver t;
  t.Step(0.1);
  const ScrollView& view = t.Get<ScrollView>("WebPage/view");
  t.Click("Rules");
  t.Step(0.5);
  EXPECT_EQ(view.Position(), view.End());
  EXPECT_GT(view.End().y, 5 * view.GetRect().Rect().height);
  t.Click("Top");  // the link stays in sight
}

}  // namespace
}  // namespace ui
