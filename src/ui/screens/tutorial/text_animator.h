#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/tween.h"
#include "engine/ui/painter.h"

namespace ui {

class Text;

// Types the text on its object letter by letter. The text has its room from the start.
class TextAnimator : public core::Behaviour, public MeshEffect {
 public:
  int CharactersPerSecond = 60;

  void AnimateShow(std::function<void()> onComplete);  // ignored while it types
  void ForceShowText();                                // all at once; `onComplete` isn't called then
  bool IsShowingAllText() const { return _isShowingAllText; }

  void ModifyMesh(std::span<Quad> letters) override;

 protected:
  void Awake() override;
  void OnDestroy() override;

 private:
  core::Ref<Text> _text;
  core::Ref<core::Tween> _typing;
  float _charactersToShow = 0;
  bool _isShowingAllText = false;
};

}  // namespace ui
