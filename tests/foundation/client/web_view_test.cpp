/*
 * Drives a web view from both sides, as the game that opens it and as the page inside it. The
 * fixture swaps the factory for native views, so the test can reach the view behind the public
 * one, follow links in it and report page results. Listeners append to one string, which shows
 * both what was reported and in what order.
 */
#include "foundation/client/web_view.h"

#include "engine/core/engine_test.h"
#include "engine/core/log.h"

using namespace foundation;

namespace {

// Replaces the native web view by one that only fetches pages.
struct Web : core::EngineTest {
  std::shared_ptr<PageFetcher> native;
  // Saved before the constructor replaces the factory, and put back by the destructor, as the
  // factory is shared by later tests.
  const decltype(WebView::CreateNative) original = WebView::CreateNative;
  std::string events;
  std::vector<core::Connection> listeners;

  Web() {
    WebView::CreateNative = [this](const INativeWebView::Settings& settings) {
      return native = core::Make<PageFetcher>(settings);
    };
  }
  ~Web() override { WebView::CreateNative = original; }
};

TEST_F(Web, APageAndTheGameTalk) {
  const auto view = WebView::Builder()
                        .WithSupportedSchemes({"rudara-claim"})
                        .WithJavascriptParameters({{"title", "\"Hi\""}})
                        .WithOptions({WebView::EnableBounceEffect})
                        .Build();
  view->Show(true, 1);  // there is no page to show yet
  view->Open();
  // Nobody listens yet, so neither this message nor the Close below appears in the events checked
  // at the end.
  native->Follow("rudara-claim://early");
  view->Close();
  listeners.push_back(view->OnMessageReceived.Add(
      [&](const WebViewMessage& message) { events += message.Path + message.Args.at("id"); }));
  listeners.push_back(view->OnPageLoad.Add([&](const std::string& url) { events += " loaded " + url; }));
  listeners.push_back(view->OnPageLoadFail.Add([&](const std::string& url) { events += " failed " + url; }));
  listeners.push_back(view->OnClose.Add([&] { events += " closed"; }));
  view->Open();
  EXPECT_TRUE(native->settings.backButton);
  EXPECT_FALSE(native->settings.spinner);
  // Repeated arguments are joined with a comma after decoding: a%20b and c arrive as "a b,c".
  native->Follow("rudara-claim://gift?id=a%20b&id=c");
  native->PageFinished(200, "inbox");
  EXPECT_EQ(native->Scripts, (std::vector<std::string>{R"(main({"title":"\"Hi\""});)"}));
  logging::Capture log;
  native->PageFinished(404, "gone");
  // The error goes to the log while the listener gets an empty address, hence the two spaces
  // before "closed" in the expected events.
  native->PageErrorReceived(7, "no network");
  EXPECT_TRUE(log.Contains("no network"));
  view->Show(true, 1);
  EXPECT_TRUE(native->IsShown);
  native->ShouldClose();
  EXPECT_FALSE(native->IsShown);
  EXPECT_EQ(events, "gifta b,c loaded inbox failed gone failed  closed");
  EXPECT_FALSE(view->CanGoBack());
}

TEST_F(Web, AddressesCarryTheQuery) {
  const auto view = WebView::Builder().Build();
  view->Load("http://127.0.0.1:1/a", {});
  view->Open();
  view->Load("http://127.0.0.1:1/a", {});
  // The question mark is added even when there are no parameters.
  EXPECT_EQ(native->Url(), "http://127.0.0.1:1/a?");
  // The ã becomes its two UTF-8 bytes, C3 A3, and the space becomes %20. The question mark and the
  // percent sign stay as they are, so "2%20" is not encoded twice.
  view->Load("http://127.0.0.1:1/b", {{"x", "Jo\u00E3o 1?"}, {"y", "2%20"}});
  EXPECT_EQ(native->Url(), "http://127.0.0.1:1/b?x=Jo%C3%A3o%201?&y=2%20");
  view->GoBack();
  EXPECT_EQ(native->Url(), "http://127.0.0.1:1/a?");
  const std::string page = "http://127.0.0.1:1/news/today?x=1";
  for (const auto& [link, address] : {std::pair{"other", "http://127.0.0.1:1/news/other"},
                                      {"/top", "http://127.0.0.1:1/top"},
                                      {"?x=2", "http://127.0.0.1:1/news/today?x=2"},
                                      {"//127.0.0.2:1/a", "http://127.0.0.2:1/a"}}) {
    // Loaded anew in each round, because the link followed before has changed the address that
    // relative links start from.
    native->Load(page);
    native->Follow(link);
    EXPECT_EQ(native->Url(), address) << link;
  }
}

}  // namespace
