#include "ui/screens/tutorial/text_animator.h"

#include "engine/core/scene_object.h"
#include "engine/ui/text.h"

namespace ui {

void TextAnimator::Awake() {
  _text = GetObject().Get<Text>();
  _text->AddEffect(*this);
}

void TextAnimator::OnDestroy() {
  if (_text) _text->RemoveEffect(*this);
}

void TextAnimator::AnimateShow(std::function<void()> onComplete) {
  if (_typing) return;
  constexpr float kPause = 0.5f;
  const auto characters = float(_text->Layout().CharacterCount());
  _charactersToShow = 0;
  _isShowingAllText = false;
  _typing = &core::Sequence::Create(*this)
                 .Wait(kPause)
                 .Append(core::TweenTo(*this, _charactersToShow, characters,
                                       characters / float(CharactersPerSecond)))
                 .InRealTime()
                 .OnEnd([this, onComplete = std::move(onComplete)] {
                   _isShowingAllText = true;
                   if (onComplete) onComplete();
                 });
}

void TextAnimator::ForceShowText() {
  if (_typing) _typing->Kill();
  _isShowingAllText = true;
}

void TextAnimator::ModifyMesh(std::span<Quad> letters) {
  if (_isShowingAllText) return;
  for (Quad& letter : letters)
    if (float(letter.character) >= std::floor(_charactersToShow))
      for (core::Color& corner : letter.colors) corner.a = 0;
}

}  // namespace ui
