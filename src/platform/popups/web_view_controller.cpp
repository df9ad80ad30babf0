/*
 * Drives a native web view that is created at the first load, and turns its events into loaded,
 * failed, message and close events for the owner. A page counts as loaded half a second after it
 * finishes, unless it fails first. Since the answers to scripts and delays come late, each
 * remembers the value of _load it began with and does nothing once that has changed.
 */
#include "platform/popups/web_view_controller.h"

#include "engine/core/delay.h"
#include "engine/http/url.h"
#include "engine/ui/canvas.h"
#include "foundation/client/web_view.h"
#include "platform/popups/live_ops_log.h"

namespace platform {

static constexpr const char* kUnknownError = "unknown-webview-error";

void WebViewController::SetupWebView() {
  constexpr float kOverEverything = 32767;
  _host = &ui::Canvas::Create("Popup page", kOverEverything).GetObject();
  foundation::INativeWebView::Settings settings;
  settings.host = _host;
  settings.schemes = {"popuptool", "http", "https"};
  settings.schemes.insert(settings.schemes.end(), _schemes.begin(), _schemes.end());
  settings.backButton = true;
  _webView = foundation::WebView::CreateNative(settings);
  _webView->CleanCache();
  _webView->PageFinished.Add<&WebViewController::OnPageFinished>(this);
  _webView->PageErrorReceived.Add<&WebViewController::OnPageError>(this);
  _webView->MessageReceived.Add<&WebViewController::Tell>(this);
  _webView->ShouldClose.Add<&WebViewController::TellClose>(this);
  _events->SendEvent("webview-setup-success");
}

void WebViewController::Load(const std::filesystem::path& page) {
  if (!_webView) SetupWebView();
  _isLoading = true;
  // Makes the pending image check and delay of the previous page stale. If load 3 has finished and
  // a new one begins within the half second, _load is 4 and the delay of 3 reports nothing.
  ++_load;
  _webView->Load("file://" + http::PercentEncoded(page.string(), "/"));
}

void WebViewController::OnPageFinished(int32_t status, const std::string& address) {
  _isLoading = false;
  if (status != 200) {
    LiveOpsLog::Warning("The page {page} answers {status}", {address, status});
    return Fail(kUnknownError);
  }
  const uint32_t load = _load;
  // The answer is text, so anything but "0", even an empty answer, counts as a failure. `self` is
  // tested because the controller may be gone by then.
  const auto check = [self = core::Ref<WebViewController>(this), load](const std::string& missing) {
    if (self && load == self->_load && missing != "0") self->Fail("img-failed-to-load");
  };
  _webView->EvaluateJavaScript(
      "[...document.getElementsByTagName('img')].filter(x => !x.complete || !x.naturalHeight).length", check);
  // Leaves the image check time to answer. If it fails within the half second, Fail changes _load
  // and OnPageLoaded isn't raised.
  core::Delay(0.5).Then(this, [this, load] {
    if (load == _load) OnPageLoaded();
  });
}

void WebViewController::OnPageError(int32_t, const std::string& message) { Fail(message); }

void WebViewController::Fail(const std::string& reason) {
  _isLoading = false;
  // Ends this load before the event goes out, so its check and delay don't report a second
  // outcome.
  ++_load;
  OnPageFailedToLoad(reason);
}

void WebViewController::Show() {
  // Without an earlier Load there is no web view, and the caller hears of it as a failed page.
  if (!_webView) return Fail(kUnknownError);
  _isVisible = true;
  _webView->Show(true, 0.4f);
}

void WebViewController::Hide() {
  if (!_webView) return;
  _isVisible = false;
  _webView->Hide(false, 0.4f);
}

void WebViewController::Dispose() {
  // Silences whatever still waits for the old web view. A later Load sets up a new view and host.
  ++_load;
  _webView = nullptr;
  _isLoading = _isVisible = false;
  if (_host) _host->Destroy();
}

void WebViewController::Run(const std::string& script) const {
  if (_webView) _webView->EvaluateJavaScript(script, [](const std::string&) {});
}

bool WebViewController::InsertOfferAction(int32_t offerIndex) {
  const std::string offer = std::to_string(offerIndex);
  Run("document.getElementById('trigger-offer-" + offer +
      "').addEventListener('click', () => { location.href = 'popuptool://buyoffer?offerIndex=" + offer +
      "' })");
  return true;
}

// Offers count from 1. EnableOffer(2, 3) enables the second and disables the first and third; an
// index outside the range, such as 0, disables all of them.
bool WebViewController::EnableOffer(int32_t offerIndex, int32_t numberOffers) {
  for (int32_t offer = 1; offer <= numberOffers; ++offer)
    Run("document.getElementById('trigger-offer-" + std::to_string(offer) +
        "').disabled = " + (offer == offerIndex ? "false" : "true") + ";");
  return true;
}

}  // namespace platform
