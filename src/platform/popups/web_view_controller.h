#pragma once

#include "platform/pages/i_web_view_controller.h"
#include "platform/popups/popup_events.h"

namespace platform {

// Shows pages in the system's web view, all over the screen.
class WebViewController final : public IWebViewController {
 public:
  // Links with one of the schemes are reported as messages, like the popups' own links and those to other
  // pages.
  WebViewController(std::shared_ptr<PopupEvents> events, std::vector<std::string> schemes)
      : _events(std::move(events)), _schemes(std::move(schemes)) {}
  ~WebViewController() override { Dispose(); }

  std::string_view Name() const override { return "WebViewController"; }

  void Load(const std::filesystem::path& page) override;
  void Show() override;
  void Hide() override;
  void Dispose() override;

  bool IsLoading() const override { return _isLoading; }
  bool IsInitialized() const override { return _webView != nullptr; }
  bool IsVisible() const override { return _isVisible; }

  bool InsertOfferAction(int32_t offerIndex) override;
  bool EnableOffer(int32_t offerIndex, int32_t numberOffers) override;

 private:
  void SetupWebView();
  void Run(const std::string& script) const;
  void Tell(const foundation::WebViewMessage& message) { OnMessageReceived(message); }
  void TellClose() { OnExternalCloseCalled(); }
  void OnPageFinished(int32_t status, const std::string& address);
  void OnPageError(int32_t code, const std::string& message);
  void Fail(const std::string& reason);

  const std::shared_ptr<PopupEvents> _events;
  const std::vector<std::string> _schemes;
  std::shared_ptr<foundation::INativeWebView> _webView;
  core::Ref<core::SceneObject> _host;
  bool _isLoading = false, _isVisible = false;
  uint32_t _load = 0;  // counts the loads; late events of earlier ones are ignored
};

}  // namespace platform
