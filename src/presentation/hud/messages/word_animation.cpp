#include "presentation/hud/messages/word_animation.h"

#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/rect_transform.h"

namespace presentation {

using core::Vector3;

static constexpr float kMargin = 48;  // to the picture's sides

void WordAnimation::Awake() { _place = ui::RectTransform::Of(&GetTransform())->Offset(); }

void WordAnimation::PlayAt(core::Vector2 place, float width) {
  _place = place;
  _width = width;
  Play();
}

void WordAnimation::PlayBesidePlayer(float width, bool onRight) {
  constexpr float player = 50, gap = 100, smallest = 0.65f;  // what follows him stands left of his middle
  const float middle = GetTransform().Parent()->Position().x + player, half = ui::Canvas::ScreenSize().x / 2;
  const float room = half - kMargin - gap + (onRight ? -middle : middle);
  _size = core::Clamp(room / std::max(width, 1.f), smallest, 1.f);
  _width = width * _size;
  const float away = gap + _width / 2;
  const bool fits = width * smallest <= room;
  _place.x = player + (fits == onRight ? away : -away);
  Play();
}

// He may run on towards the edge.
float WordAnimation::ShiftOntoScreen() const {
  if (_width == 0) return 0;
  const float most = std::max(ui::Canvas::ScreenSize().x / 2 - kMargin - _width / 2, 0.f);
  const float middle = GetTransform().Parent()->Position().x + _place.x;
  return core::Clamp(middle, -most, most) - middle;
}

void WordAnimation::Play() {
  constexpr float come = 0.22f, go = 0.25f;
  core::SceneObject& object = GetObject();
  object.SetActive(true);
  if (_running) _running->Kill();

  ui::RectTransform& words = *ui::RectTransform::Of(&GetTransform());
  ui::Group& group = *object.Get<ui::Group>();
  words.SetLocalScale(Vector3::One * 0.3f);
  group.alpha = 0;
  const auto climb = [this, &words](float way) {
    words.SetOffset(_place + core::Vector2{ShiftOntoScreen(), rise * way});
  };
  climb(0);
  _running =
      &core::Sequence::Create(*this)
           .Append(core::TweenLocalScale(words, Vector3::One * _size, come).Eased(core::Ease::OutBack, 2.6f))
           .Join(core::TweenTo(group, group.alpha, 1, come / 2))
           .Join(core::Tween::Run(words, come + restSeconds + go, climb))
           .Insert(come + restSeconds, core::TweenTo(group, group.alpha, 0, go))
           .OnEnd([this] { GetObject().SetActive(false); });
}

}  // namespace presentation
