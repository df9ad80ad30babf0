/*
 * Plays a word's entrance, slow rise and fade, then deactivates its object and calls back. Each
 * Play resets position, scale and alpha, so it can interrupt an earlier run.
 */
#include "presentation/hud/word_animation.h"

#include "engine/core/scene_object.h"
#include "engine/ui/enclosures.h"

namespace presentation {

using core::Vector3;

// Remembers the resting place before Play moves the object; each replay starts from it.
void WordAnimation::Awake() { _place = GetTransform().LocalPosition(); }

void WordAnimation::Play(std::function<void()> onEnd) {
  constexpr float come = 0.22f, go = 0.25f;
  core::SceneObject& object = GetObject();
  object.SetActive(true);
  if (_running) _running->Kill();

  core::Transform& words = GetTransform();
  ui::Group& group = *object.Get<ui::Group>();
  words.SetLocalPosition(_place);
  words.SetLocalScale(Vector3::One * 0.3f);
  group.alpha = 0;
  const Vector3 top = _place + Vector3{0, rise, 0};
  // With a rest of 1 s, the word is opaque at 0.11 s, full size at 0.22 s and fades from 1.22 to
  // 1.47 s, rising throughout.
  _running = &core::Sequence::Create(*this)
                  .Append(core::TweenLocalScale(words, Vector3::One, come).Eased(core::Ease::OutBack, 2.6f))
                  .Join(core::TweenTo(group, group.alpha, 1, come / 2))
                  .Join(core::TweenLocalPosition(words, top, come + restSeconds + go))
                  .Insert(come + restSeconds, core::TweenTo(group, group.alpha, 0, go))
                  .OnEnd([this, onEnd = std::move(onEnd)] {
                    GetObject().SetActive(false);
                    if (onEnd) onEnd();
                  });
}

}  // namespace presentation
