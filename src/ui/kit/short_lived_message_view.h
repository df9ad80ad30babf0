#pragma once

#include "engine/core/ref.h"
#include "ui/framework/view.h"

namespace ui {

class Group;
class Text;

// A text that lies over the screen for a moment and removes itself.
class ShortLivedMessageView : public CanvasView {
 public:
  // `height` is where it stands on the screen, from 0 at the bottom to 1.
  // Long texts stay longer where nothing hurries the reader: `secondsALetter`.
  static ShortLivedMessageView& Create(std::string name, float height, float secondsALetter = 0);

  void Setup(const std::string& message, std::function<void()> callback);  // called once it has faded
  static float GetFadeAnimationTime();                                     // seconds, of a short text
  void DestroyView() { Destroy(); }

 protected:
  void Start() override;

 private:
  void OnFadeOut();

  core::Ref<Text> _textMessage;
  core::Ref<Group> _group;
  std::function<void()> _callback;
  float _secondsALetter = 0;
};

}  // namespace ui
