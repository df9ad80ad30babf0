#pragma once

#include "foundation/client/native_web_view.h"

namespace foundation {

// A web page over the game, such as the inbox. Once a page has loaded, its function `main` is called with the
// JavaScript parameters. The page answers by opening addresses with the supported schemes.
class WebView : public core::Object {
 public:
  enum Options : int32_t {
    None = 0,
    ShowLoadingSpinner = 1,
    EnableBounceEffect = 2,
    EnableZoom = 4,
    EnableVerticalScrollbar = 8,
    EnableHorizontalScrollbar = 16,
    OpenLinksInExternalBrowser = 32,
    EnableBackButton = 50,  // a mask: each of the options 2, 16 and 32 also enables the back button
  };
  using Parameters = std::vector<std::pair<std::string, std::string>>;
  class Builder;

  static bool IsSupported();  // without support the operations do nothing

  // Messages are received only if this has a handler when the page opens.
  core::Event<const WebViewMessage&> OnMessageReceived;
  core::Event<const std::string&> OnPageWillLoad, OnPageLoad;
  core::Event<const std::string&> OnPageLoadFail;  // the address; empty if there was no answer
  core::Event<> OnOpen, OnShow, OnHide, OnClose;
  core::Event<int32_t> OnKeyCodeReceived;

  void Open();
  void Load(const std::string& url, const Parameters& query);
  void Show(bool fade, float duration);
  void Hide();
  void Close();
  bool CanGoBack() const;
  void GoBack();

  static inline std::function<std::shared_ptr<INativeWebView>(const INativeWebView::Settings&)> CreateNative =
      [](const INativeWebView::Settings& settings) { return core::Make<PageFetcher>(settings); };

 private:
  friend class Builder;
  WebView() = default;
  void Create();
  void PageFinished(int32_t status, const std::string& url);
  void PageFailed(int32_t code, const std::string& message);
  void Tell(const WebViewMessage& message) { OnMessageReceived(message); }
  void TellStart(const std::string& url) { OnPageWillLoad(url); }
  void TellKey(int32_t code) { OnKeyCodeReceived(code); }

  INativeWebView::Settings _settings;
  std::map<std::string, std::string> _javascriptParameters;
  bool _cacheEnabled = false, _isShowing = false;
  std::shared_ptr<INativeWebView> _native;  // null while no page is open
};

class WebView::Builder {
 public:
  Builder& WithHostObject(core::SceneObject& object);
  Builder& WithSupportedSchemes(const std::vector<std::string>& schemes);
  Builder& WithJavascriptParameters(std::map<std::string, std::string> parameters);
  Builder& WithOptions(std::initializer_list<Options> options);
  Builder& WithBackKey(bool heard);  // false: the screen around the page handles the key
  Builder& WithBackgroundColor(core::Color color);
  Builder& WithCacheEnabled(bool enabled);
  std::shared_ptr<WebView> Build() const;

 private:
  INativeWebView::Settings _settings;
  std::map<std::string, std::string> _javascriptParameters;
  bool _cacheEnabled = false;
};

}  // namespace foundation
