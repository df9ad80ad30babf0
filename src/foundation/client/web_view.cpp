#include "foundation/client/web_view.h"

#include "engine/core/json.h"
#include "engine/core/log.h"
#include "foundation/device/current_device.h"

namespace foundation {

bool WebView::IsSupported() {
  if (CurrentDevice().apiLevel > 20) return true;
  logging::Information("WebView is disabled!");
  return false;
}

void WebView::Open() {
  if (!IsSupported()) return;
  if (!_native) Create();
  OnOpen();
}

void WebView::Create() {
  _native = CreateNative(_settings);
  _native->PageStarted.Add<&WebView::TellStart>(this);
  _native->PageFinished.Add<&WebView::PageFinished>(this);
  _native->PageErrorReceived.Add<&WebView::PageFailed>(this);
  if (OnMessageReceived.HasHandlers()) _native->MessageReceived.Add<&WebView::Tell>(this);
  _native->KeyCodeReceived.Add<&WebView::TellKey>(this);
  _native->ShouldClose.Add<&WebView::Close>(this);
}

void WebView::Load(const std::string& url, const Parameters& query) {
  if (!IsSupported() || !_native) return;
  if (!_cacheEnabled) _native->CleanCache();
  std::string parameters;
  for (const auto& [name, value] : query)
    parameters.append(parameters.empty() ? "" : "&").append(name).append("=").append(value);
  _native->Load(url + "?" + parameters);
}

void WebView::Show(bool fade, float duration) {
  if (!IsSupported() || !_native || std::exchange(_isShowing, true)) return;
  _native->Show(fade, duration);
  OnShow();
}

void WebView::Hide() {
  if (!IsSupported() || !_native || !std::exchange(_isShowing, false)) return;
  _native->Hide(false, 0.4f);
  OnHide();
}

void WebView::Close() {
  if (!IsSupported() || !_native) return;
  Hide();
  if (std::exchange(_native, nullptr)) OnClose();
}

bool WebView::CanGoBack() const { return IsSupported() && _native && _native->CanGoBack(); }

void WebView::GoBack() {
  if (IsSupported() && _native) _native->GoBack();
}

void WebView::PageFinished(int32_t status, const std::string& url) {
  if (status != 200) {
    logging::Warning("Failed with status {status} to load {url}", {status, url});
    return OnPageLoadFail(url);
  }
  json::Value parameters = json::Object();
  for (const auto& [name, value] : _javascriptParameters) parameters.Set(name, value);
  const auto finish = [self = core::Ref<WebView>(this), url](const std::string& resultCode) {
    if (resultCode != "0") logging::Information("Failed to add placeholders to WebView.");
    logging::Information("Showing WebView instance for url {url}", {url});
    if (self) self->OnPageLoad(url);
  };
  _native->EvaluateJavaScript("main(" + json::Write(parameters) + ");", finish);
}

void WebView::PageFailed(int32_t code, const std::string& message) {
  if (!_native) return;  // closed while the page was on its way
  logging::Warning("Failed with status {status} to load {url} with message: {message}",
                   {code, _native->Url(), message});
  OnPageLoadFail("");
}

WebView::Builder& WebView::Builder::WithHostObject(core::SceneObject& object) {
  _settings.host = &object;
  return *this;
}
WebView::Builder& WebView::Builder::WithSupportedSchemes(const std::vector<std::string>& schemes) {
  _settings.schemes.insert(_settings.schemes.end(), schemes.begin(), schemes.end());
  return *this;
}
WebView::Builder& WebView::Builder::WithJavascriptParameters(std::map<std::string, std::string> parameters) {
  _javascriptParameters = std::move(parameters);
  return *this;
}
WebView::Builder& WebView::Builder::WithOptions(std::initializer_list<Options> options) {
  int32_t all = None;
  for (const Options option : options) all |= option;
  _settings.spinner = all & ShowLoadingSpinner;
  _settings.bounces = all & EnableBounceEffect;
  _settings.zooms = all & EnableZoom;
  _settings.verticalScrollbar = all & EnableVerticalScrollbar;
  _settings.horizontalScrollbar = all & EnableHorizontalScrollbar;
  _settings.externalLinks = all & OpenLinksInExternalBrowser;
  _settings.backButton = all & EnableBackButton;
  return *this;
}
WebView::Builder& WebView::Builder::WithBackKey(bool heard) {
  _settings.hearsBackKey = heard;
  return *this;
}
WebView::Builder& WebView::Builder::WithBackgroundColor(core::Color color) {
  _settings.background = color;
  return *this;
}
WebView::Builder& WebView::Builder::WithCacheEnabled(bool enabled) {
  _cacheEnabled = enabled;
  return *this;
}

std::shared_ptr<WebView> WebView::Builder::Build() const {
  struct Made : WebView {};
  const std::shared_ptr<WebView> view = core::Make<Made>();
  view->_settings = _settings;
  view->_javascriptParameters = _javascriptParameters;
  view->_cacheEnabled = _cacheEnabled;
  return view;
}

}  // namespace foundation
