#include "presentation/hud/expressions/bubble.h"

#include "engine/ui/canvas.h"

namespace presentation {

using core::Vector3;

ui::RectTransform& Bubble::Root() const { return *ui::RectTransform::Of(&GetTransform()); }

void Bubble::SetAnchor(core::Vector2 position) { Root().SetOffset(position); }
void Bubble::SetParent(core::Transform& parent) { GetTransform().SetParent(&parent, false); }

void Bubble::KeepOnScreen() {
  constexpr float margin = 16;
  const float edge = ui::Canvas::ScreenSize().x / 2 - margin;
  const core::Rect body = Body().WorldRect();
  const float shift = std::min(edge - body.XMax(), 0.f) + std::max(-edge - body.XMin(), 0.f);
  SetAnchor(Root().Offset() + core::Vector2{shift, 0});
}

void Bubble::Hide() {
  if (_life) _life->Kill();
  GetObject().SetActive(false);
}

void Bubble::ShowAnew() {
  constexpr float come = 0.3f, rest = 2.4f, go = 0.15f;
  Hide();
  GetObject().SetActive(true);
  core::Transform& root = GetTransform();
  root.SetLocalScale({0, 0, 1});
  _life = &core::Sequence::Create(*this)
               .Append(core::TweenLocalScale(root, Vector3::One, come).Eased(core::Ease::OutBack, 2))
               .Wait(rest)
               .Append(core::TweenLocalScale(root, {0, 0, 1}, go).Eased(core::Ease::InQuad))
               .OnEnd([this] { Hide(); });
}

void Bubble::Update() {
  if (_updatePosition) _updatePosition();
}

}  // namespace presentation
