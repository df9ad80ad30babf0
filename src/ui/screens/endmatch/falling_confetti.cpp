#include "ui/screens/endmatch/falling_confetti.h"

#include "engine/core/time.h"
#include "engine/ui/painter.h"

namespace ui {

using core::Color;
using core::Vector2;

static constexpr float kSeconds = 5.5f;  // from the first piece to the last

FallingConfetti& FallingConfetti::Create(theme::Parent parent) {
  RectTransform& rect = RectTransform::Create("Confetti", &parent.transform);
  rect.Fill();
  auto& confetti = rect.GetObject().Add<FallingConfetti>();
  confetti.takesTouches = false;
  rect.GetObject().SetActive(false);
  return confetti;
}

void FallingConfetti::Play() {
  _elapsed = 0;
  GetObject().SetActive(true);
}

void FallingConfetti::Update() {
  _elapsed += core::Time::Delta();
  if (_elapsed > kSeconds) GetObject().SetActive(false);
}

void FallingConfetti::Paint(Painter& painter) {
  constexpr std::array colors{theme::Rgb(0xFFD23A), theme::Rgb(0xFF6B5A), theme::Rgb(0x54C8FF),
                              theme::Rgb(0x9BEF2F), Color::White,         theme::Rgb(0xC79BFF)};
  constexpr int most = 130;
  constexpr float full = 1125, sway = 40, fading = 0.25f;  // the last part of the way
  const core::Rect area = Area();
  const float scale = std::clamp(area.width / full, 0.3f, 1.f);  // on a portrait they are small, and fewer
  painter.PushClip(area);
  for (int i = 0; i < int(most * scale); ++i) {
    const auto any = [i](float by) { return std::fmod(float(i + 1) * by, 1.f); };
    const float delay = 2.2f * any(0.7549f), falling = 2.2f + 1.1f * any(0.5698f);
    const float way = (_elapsed - delay) / falling;
    if (way <= 0 || way >= 1) continue;
    const float turn = _elapsed * (2 + 3 * any(0.3247f)) + float(i), flip = std::cos(1.7f * turn);
    const Vector2 at{area.x + area.width * any(0.6180f) + scale * sway * std::sin(turn),
                     area.YMax() + 20 - (area.height + 40) * way};
    const float lean = 0.6f * turn;
    const Vector2 along = Vector2{std::cos(lean), std::sin(lean)} * (scale * (9 + 7 * any(0.4142f)));
    const Vector2 across = Vector2{-std::sin(lean), std::cos(lean)} * (scale * 8 * flip);
    const Color paper = colors[size_t(i) % colors.size()];
    const Color seen = (flip < 0 ? Lerp(paper, theme::Shade, 0.25f) : paper)  // its back is darker
                           .WithAlpha(core::Clamp01((1 - way) / fading));
    painter.Draw(
        Quad{.corners = {at - along - across, at + along - across, at - along + across, at + along + across},
             .colors = {seen, seen, seen, seen}});
  }
  painter.PopClip();
}

}  // namespace ui
