#pragma once

#include "foundation/client/key_input_handler.h"
#include "foundation/client/native_web_view.h"

namespace platform {
struct HtmlLinkClickedEventArgs;
class HtmlImageLoadEventArgs;
struct HtmlStylesheetLoadEventArgs;
class IWebViewController;
}  // namespace platform

namespace ui {

class PageArea;

// Shows web pages without a browser, drawn like the game's own screens (platform/pages). Scripts don't run.
// Instead, {{key}} is replaced by the texts that the game passes to the page's function "main" as "langDict".
// The game's own pages are local files and shown as popups: their pictures lie beside them, and their buttons
// have actions of their own.
class WebPageView final : public foundation::PageFetcher {
 public:
  explicit WebPageView(Settings settings);
  ~WebPageView() override;

  void CleanCache() override;
  void Show(bool fade, float duration) override;
  void Hide(bool fade, float duration) override;
  void EvaluateJavaScript(const std::string& script, std::function<void(const std::string&)> onDone) override;

 protected:
  void ShowPage(const std::string& html) override;
  void ShowFile(const std::filesystem::path& file) override;

 private:
  void Draw(const std::string& html);
  void OnLinkClicked(platform::HtmlLinkClickedEventArgs& click);
  void OnImageLoad(platform::HtmlImageLoadEventArgs& question);
  void OnStylesheetLoad(platform::HtmlStylesheetLoadEventArgs& question);
  void OnBackKey();
  void ClosePopup();
  void OnPopupLoaded();
  void OnPopupFailed(const std::string& reason) { PageErrorReceived(0, reason); }
  void OnPopupClicked(const foundation::WebViewMessage& message) { Follow(message.RawMessage); }
  void FadeTo(float alpha, bool fade, float duration);

  std::string _html;  // before its texts are filled in
  core::Ref<core::SceneObject> _panel;
  core::Ref<PageArea> _page;
  std::shared_ptr<platform::IWebViewController> _popup;  // shows the page if it is a local file; else null
  core::Ref<core::RunningRoutine> _fading;
  foundation::KeyInputHandler _keys;
  core::Connection _keysStep;
};

}  // namespace ui
