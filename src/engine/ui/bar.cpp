/*
 * Paints a bar in layers, from back to front: the track, the pale earlier value, the filling and
 * the dividing lines. All but the track lie in the area that is left inside the inset.
 */
#include "engine/ui/bar.h"

namespace ui {

void Bar::Paint(Painter& painter) {
  const core::Rect area = Area();
  painter.Draw(area, track, color);
  const core::Rect room{area.x + inset, area.y + inset, area.width - 2 * inset, area.height - 2 * inset};
  // Mirroring turns the direction round, so a bar with `fromRight` in a mirrored rectangle runs
  // from the left again.
  const bool runsLeft = fromRight != GetRect().IsMirrored();
  // Never narrower than its round ends, or it would lose its shape.
  const auto piece = [&](float share) {
    const float width = std::max(room.width * core::Clamp01(share), std::min(room.height, room.width));
    return core::Rect{runsLeft ? room.XMax() - width : room.x, room.y, width, room.height};
  };
  // Painted before the filling, which covers its start, so only the difference stays pale.
  if (previous && *previous > value) {
    Surface pale = filling;
    pale.fill = core::Color::White.WithAlpha(0.45f);
    pale.gloss = 0;
    painter.Draw(piece(*previous), pale, color);
  }
  if (value > 0) painter.Draw(piece(value), full && value >= 1 ? *full : filling, color);
  for (int i = 1; i < parts; ++i) {
    // With 4 parts and a room 200 wide, lines stand at 50, 100 and 150.
    const float x = room.x + room.width * float(i) / float(parts);
    painter.Box({x - 1.25f, room.y, 2.5f, room.height}, {}, core::Color{0.015f, 0.067f, 0.184f, 0.28f}, 0,
                color);
  }
}

}  // namespace ui
