/*
 * Paints nine dots in a ring and makes them circle by turning the whole transform.
 */
#include "ui/kit/loading_circle.h"

#include "engine/core/time.h"
#include "engine/ui/painter.h"

namespace ui {

LoadingCircle& LoadingCircle::Create(core::Transform& parent, float size) {
  RectTransform& rect = RectTransform::Create("LoadingCircle", &parent);
  rect.SetSize({size, size});
  auto& circle = rect.GetObject().Add<LoadingCircle>();
  circle.takesTouches = false;
  return circle;
}

void LoadingCircle::Update() {
  // Unscaled time keeps the circle turning while game time stands still. At 300 degrees a second a
  // full turn takes 1.2 s.
  const float turn = rotateSpeed * core::Time::UnscaledDelta();
  GetTransform().SetLocalRotation(GetTransform().LocalRotation() * core::Quaternion::Euler({0, 0, -turn}));
}

// A ring of dots that become larger and brighter towards the first one.
void LoadingCircle::Paint(Painter& painter) {
  constexpr int dots = 9;
  // The ring's 0.4 plus half of the largest dot, 0.1, just reaches half the width.
  const float ring = Area().width * 0.4f;
  for (int i = 0; i < dots; ++i) {
    // Dot 0 has the full size, 0.2 of the width. Dot 8 has a share of 1/9, so about 0.093 of the
    // width and a ninth of the opacity. The dots follow each other against the turn, so the
    // brightest one leads.
    const float share = 1 - float(i) / dots, size = Area().width * 0.2f * (0.4f + 0.6f * share);
    const float angle = 2 * std::numbers::pi_v<float> * float(i) / dots;
    const core::Vector2 at{std::sin(-angle) * ring, std::cos(angle) * ring};
    painter.Draw({at.x - size / 2, at.y - size / 2, size, size},
                 Surface(core::Color::White.WithAlpha(share), size / 2), color);
  }
}

}  // namespace ui
