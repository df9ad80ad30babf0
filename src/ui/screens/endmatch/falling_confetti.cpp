/*
 * Draws a burst of confetti as a pure function of time: no piece is stored. Play resets the clock
 * and activates the object, Update advances the clock and deactivates the object at the end, and
 * Paint asks PieceAt where each index is at that moment. Because a piece depends only on its
 * index, the elapsed time and the area, each run looks the same in the same area.
 */
#include "ui/screens/endmatch/falling_confetti.h"

#include "engine/core/time.h"
#include "engine/ui/painter.h"

namespace ui {

using core::Color;
using core::Vector2;

// Must cover the longest delay plus the longest fall in PieceAt, or late pieces vanish in mid-air:
// from above, 2.2 + 2.2 + 1.1 = 5.5.
static constexpr float kSeconds = 5.5f;  // from the first piece to the last

FallingConfetti& FallingConfetti::Create(theme::Parent parent, From from) {
  RectTransform& rect = RectTransform::Create("Confetti", &parent.transform);
  rect.Fill();
  auto& confetti = rect.GetObject().Add<FallingConfetti>();
  confetti.takesTouches = false;
  confetti._from = from;
  rect.GetObject().SetActive(false);
  return confetti;
}

// Also restarts a fall that is still under way.
void FallingConfetti::Play() {
  _elapsed = 0;
  GetObject().SetActive(true);
}

void FallingConfetti::Update() {
  _elapsed += core::Time::Delta();
  if (_elapsed > kSeconds) GetObject().SetActive(false);
}

// Returns nullopt before the piece appears, and after it has fallen.
std::optional<FallingConfetti::Piece> FallingConfetti::PieceAt(int index, const core::Rect& area,
                                                               float scale) const {
  constexpr std::array colors{theme::Rgb(0xFFD23A), theme::Rgb(0xFF6B5A), theme::Rgb(0x54C8FF),
                              theme::Rgb(0x9BEF2F), Color::White,         theme::Rgb(0xC79BFF)};
  constexpr float sway = 40, fading = 0.25f;  // fading: the last part of the way, on which a piece fades out
  // Scatters values over 0 to 1 by index, the same in each frame, so that a piece keeps its delay,
  // size and path. A different factor per property keeps them from varying in step.
  const auto any = [index](float by) { return std::fmod(float(index + 1) * by, 1.f); };
  const bool isShot = _from == From::UpperCorners;
  const float delay = (isShot ? 0.3f : 2.2f) * any(0.7549f),
              falling = (isShot ? 2.4f : 2.2f) + 1.1f * any(0.5698f);
  const float way = (_elapsed - delay) / falling;
  if (way <= 0 || way >= 1) return std::nullopt;
  Piece piece{.size = scale * (isShot ? 1.2f : 1.f) * (9 + 7 * any(0.4142f)),
              .turn = _elapsed * (2 + 3 * any(0.3247f)) + float(index),
              .alpha = core::Clamp01((1 - way) / fading),
              .color = colors[size_t(index) % colors.size()]};
  piece.at.x = scale * sway * std::sin(piece.turn);
  if (isShot) {  // starts fast, but the air soon slows it down
    // At a tenth of the way, `flown` is already about 0.59; at half, about 0.99.
    const float flown = 1 - std::exp(-9 * way), across = area.width * (0.04f + 0.92f * any(0.6180f)) * flown;
    piece.at.x += index % 2 ? area.x + across : area.XMax() - across;
    // The first two terms carry the piece from the corner to its own height, and the squared one
    // then pulls it down.
    piece.at.y =
        area.YMax() - area.height * (0.1f * (1 - flown) + 0.5f * any(0.2360f) * flown + 0.75f * way * way);
  } else {
    piece.at.x += area.x + area.width * any(0.6180f);
    // Starts 20 above the area and ends 20 below it, so pieces enter and leave out of sight.
    piece.at.y = area.YMax() + 20 - (area.height + 40) * way;
  }
  return piece;
}

void FallingConfetti::Paint(Painter& painter) {
  constexpr float full = 1125;
  const core::Rect area = Area();
  // A width of 450 gives 0.4, thus 52 of 130 pieces.
  const float scale = std::clamp(area.width / full, 0.3f, 1.f);  // fewer and smaller pieces on portraits
  const int most = _from == From::Above ? 130 : 92;
  painter.PushClip(area);
  for (int i = 0; i < int(float(most) * scale); ++i) {
    const auto piece = PieceAt(i, area, scale);
    if (!piece) continue;
    // `flip` narrows the piece as it tumbles; below zero, its back shows.
    const float flip = std::cos(1.7f * piece->turn), lean = 0.6f * piece->turn;
    const Vector2 right{std::cos(lean), std::sin(lean)}, up{-right.y, right.x};
    const Color seen =
        (flip < 0 ? Lerp(piece->color, theme::Shade, 0.25f) : piece->color)  // the piece's back is darker
            .WithAlpha(piece->alpha);
    const auto draw = [&](Vector2 at, Vector2 along, Vector2 across) {
      painter.Draw(Quad{
          .corners = {at - along - across, at + along - across, at - along + across, at + along + across},
          .colors = {seen, seen, seen, seen}});
    };
    if (_from == From::Above || i % 4) {
      draw(piece->at, right * piece->size, up * (scale * 8 * flip));
      continue;
    }
    constexpr int parts = 12;  // quads that form one wavy streamer
    const auto on = [&](int part) {
      const float along = float(part) / parts - 0.5f;
      return piece->at + right * (along * 4.5f * piece->size) +
             up * (0.75f * piece->size * std::sin(3 * core::kPi * along + piece->turn));
    };
    for (int part = 0; part < parts; ++part) {
      // Half the section would be 0.5; the excess makes neighbours overlap, which hides gaps at
      // the bends.
      const Vector2 from = on(part), to = on(part + 1), along = (to - from) * 0.55f;
      draw((from + to) * 0.5f, along, Vector2{-along.y, along.x}.Normalized() * (scale * 4));
    }
  }
  painter.PopClip();
}

}  // namespace ui
