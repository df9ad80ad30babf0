#pragma once

#include "foundation/client/key_input_handler.h"
#include "foundation/client/native_web_view.h"

namespace ui {

class RectTransform;

// Shows web pages in the game's own looks: their words, and their links as buttons. Scripts don't run.
class WebPageView final : public foundation::PageFetcher {
 public:
  explicit WebPageView(Settings settings);
  ~WebPageView() override;

  void Show(bool fade, float duration) override;
  void Hide(bool fade, float duration) override;
  void EvaluateJavaScript(const std::string&, std::function<void(const std::string&)> onDone) override {
    onDone("1");
  }

 protected:
  void ShowPage(const std::string& html) override;

 private:
  void OnBackKey();
  void FadeTo(float alpha, bool fade, float duration);

  core::Ref<core::SceneObject> _panel;
  core::Ref<RectTransform> _content;
  std::vector<core::Connection> _links;
  core::Ref<core::RunningRoutine> _fading;
  foundation::KeyInputHandler _keys;
  core::Connection _keysStep;
};

}  // namespace ui
