/*
 * Places three icons on one canvas and saves the picture as a PNG for viewing; nothing is
 * asserted.
 */
#include <gtest/gtest.h>

#include "engine/ui/canvas.h"
#include "ui/art/icons.h"
#include "ui/theme/widgets.h"
namespace ui {
TEST(DrawGoods, Draw) {
  art::ProvideIcons();
  Canvas& canvas = Canvas::Create("goods");
  // One pixel of the 520-high picture in canvas units, so the places and sizes below can be given
  // in pixels.
  const float unit = Canvas::LayoutSize(640, 520).y / 520;
  const auto put = [&](const char* name, float x, float y, float size) {
    theme::Place(theme::CreateIcon(canvas, name), {x * unit, y * unit}, {size * unit, size * unit});
  };
  put("gems", -170, -60, 300);
  put("coins", 180, -70, 280);
  put("gold_bag", 0, 20, 420);
  canvas.SavePng("/tmp/goods.png", 640, 520);
}
}  // namespace ui
