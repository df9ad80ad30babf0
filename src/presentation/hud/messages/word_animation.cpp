#include "presentation/hud/messages/word_animation.h"

#include "engine/core/scene_object.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/rect_transform.h"

namespace presentation {

using core::Vector3;

void WordAnimation::Awake() { _place = ui::RectTransform::Of(&GetTransform())->Offset(); }

void WordAnimation::Play() {
  constexpr float come = 0.22f, go = 0.25f;
  core::SceneObject& object = GetObject();
  object.SetActive(true);
  if (_running) _running->Kill();

  ui::RectTransform& words = *ui::RectTransform::Of(&GetTransform());
  ui::Group& group = *object.Get<ui::Group>();
  words.SetLocalScale(Vector3::One * 0.3f);
  group.alpha = 0;
  const auto climb = [this, &words](float way) { words.SetOffset(_place + core::Vector2{0, rise * way}); };
  climb(0);
  _running = &core::Sequence::Create(*this)
                  .Append(core::TweenLocalScale(words, Vector3::One, come).Eased(core::Ease::OutBack, 2.6f))
                  .Join(core::TweenTo(group, group.alpha, 1, come / 2))
                  .Join(core::Tween::Run(words, come + restSeconds + go, climb))
                  .Insert(come + restSeconds, core::TweenTo(group, group.alpha, 0, go))
                  .OnEnd([this] { GetObject().SetActive(false); });
}

}  // namespace presentation
