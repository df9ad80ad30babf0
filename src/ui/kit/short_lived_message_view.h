#pragma once

#include "engine/core/ref.h"
#include "ui/framework/view.h"

namespace ui {

class Group;
class RectTransform;
class Text;

// A text that lies over the screen for a moment and removes itself. It takes the place of earlier ones that it
// would cover.
class ShortLivedMessageView : public CanvasView {
 public:
  // `height` is the text's place on the screen, from 0 at the bottom to 1 at the top. Long texts stay for
  // `secondsPerLetter` per letter; with 0, all texts stay equally long.
  static ShortLivedMessageView& Create(std::string name, float height, float secondsPerLetter = 0);

  // `callback` is called once the text has faded.
  void Setup(const std::string& message, std::function<void()> callback);
  static float GetFadeAnimationTime();  // in seconds, for a short text
  void DestroyView() { Destroy(); }

 protected:
  void Start() override;

 private:
  void ReplaceOthers();
  void OnFadeOut();

  core::Ref<RectTransform> _strip;
  core::Ref<Text> _textMessage;
  core::Ref<Group> _group;
  std::function<void()> _callback;
  float _secondsPerLetter = 0;
};

}  // namespace ui
