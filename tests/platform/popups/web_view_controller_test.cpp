/*
 * Checks how a web view controller turns what its native page reports into loaded and failed
 * events, without a browser. The fixture swaps the factory for native views, so the controller
 * drives a fake page that notes addresses and scripts. The test ends a page's loading by hand with
 * a status, then steps frames before it reads the outcomes.
 */
#include "platform/popups/web_view_controller.h"

#include "engine/core/engine_test.h"
#include "foundation/client/web_view.h"

namespace platform {
namespace {

// A browser whose page says what the test sets.
struct SpokenPage final : foundation::INativeWebView {
  std::string MissingPictures = "0", Address;
  std::vector<std::string> Scripts;

  void Load(const std::string& url) override { Address = url; }
  void LoadHtml(const std::string&) override {}
  void CleanCache() override {}
  void Show(bool, float) override {}
  void Hide(bool, float) override {}
  std::string Url() const override { return Address; }
  bool CanGoBack() const override { return false; }
  void GoBack() override {}
  // The answer comes before this call returns, so the result of a script needs no waiting.
  void EvaluateJavaScript(const std::string& script,
                          std::function<void(const std::string&)> onDone) override {
    Scripts.push_back(script);
    onDone(MissingPictures);
  }
};

struct PopupWebViewTest : core::EngineTest {
  PopupWebViewTest() {
    foundation::WebView::CreateNative = [this](const auto&) { return page = core::Make<SpokenPage>(); };
  }
  ~PopupWebViewTest() override { foundation::WebView::CreateNative = original; }

  // Members are set up before the constructor's body runs, so this holds the real factory before
  // it is replaced.
  const decltype(foundation::WebView::CreateNative) original = foundation::WebView::CreateNative;
  std::shared_ptr<SpokenPage> page;
};

TEST_F(PopupWebViewTest, APageIsLoadedOnceItsPicturesAre) {
  const auto events = std::make_shared<PopupEvents>("popuptool:", "1", nullptr);
  const auto view = core::Make<WebViewController>(events, std::vector<std::string>{});
  std::vector<std::string> outcomes;
  const core::Connection loaded = view->OnPageLoaded.Add([&] { outcomes.push_back("loaded"); });
  const core::Connection failed =
      view->OnPageFailedToLoad.Add([&](const std::string& reason) { outcomes.push_back(reason); });
  // Loads one page to its end and returns the reported outcome. A "loaded" that comes before a
  // frame has passed gives "too early", and a second outcome adds " and more", so a plain match
  // proves exactly one report. Without a report, at(0) throws and the test fails.
  const auto load = [&](int32_t status, const char* missing) {
    outcomes.clear();
    view->Load("/popups/a/index.html");
    page->MissingPictures = missing;
    page->PageFinished(status, page->Address);
    EXPECT_FALSE(view->IsLoading());
    const bool isEarly = !outcomes.empty() && outcomes[0] == "loaded";
    core::Frame::Step(0.3, 3);
    return isEarly ? "too early" : outcomes.at(0) + (outcomes.size() > 1 ? " and more" : "");
  };
  EXPECT_EQ(load(200, "0"), "loaded");
  EXPECT_EQ(page->Address, "file:///popups/a/index.html");
  EXPECT_EQ(load(200, "2"), "img-failed-to-load");
  EXPECT_EQ(load(404, "0"), "unknown-webview-error");

  page->Scripts.clear();
  view->EnableOffer(2, 2);
  EXPECT_EQ(page->Scripts,
            (std::vector<std::string>{"document.getElementById('trigger-offer-1').disabled = true;",
                                      "document.getElementById('trigger-offer-2').disabled = false;"}));
  view->Show();
  EXPECT_TRUE(view->IsVisible());
  view->Dispose();
  EXPECT_FALSE(view->IsVisible() || view->IsInitialized());
  view->Show();
  EXPECT_EQ(outcomes.back(), "unknown-webview-error");
}

}  // namespace
}  // namespace platform
