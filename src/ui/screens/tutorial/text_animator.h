#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/tween.h"
#include "engine/ui/painter.h"

namespace ui {

class Text;

// Types the text on its object letter by letter. The layout doesn't change meanwhile.
class TextAnimator : public core::Behaviour, public MeshEffect {
 public:
  int CharactersPerSecond = 60;

  void AnimateShow(std::function<void()> onComplete);  // ignored while typing
  void ForceShowText();                                // shows all at once, and doesn't call `onComplete`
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
