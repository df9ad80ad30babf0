/*
 * Works out colours along a line or around a point. PlaceOf turns a point into a place along the
 * colours, and At turns that place into a colour between two stops. At expects the stops in
 * ascending order and holds the end colours beyond them.
 */
#include "engine/ui/surface.h"

namespace ui {

Fill::Fill(std::initializer_list<Stop> colors, float angle) : angle(angle) {
  count = int(std::min(colors.size(), stops.size()));
  std::copy_n(colors.begin(), count, stops.begin());
}

Fill Fill::Of(const core::Gradient& gradient, float angle) {
  Fill fill;
  fill.angle = angle;
  std::vector<float> places;
  for (const auto& key : gradient.Colors()) places.push_back(key.time);
  if (places.size() < 2 || places.size() > fill.stops.size())
    places = {0, 0.2f, 0.4f, 0.6f, 0.8f, 1};  // even steps, as alpha may change between the keys
  fill.count = int(places.size());
  for (size_t i = 0; i < places.size(); ++i) fill.stops[i] = {places[i], gradient.Evaluate(places[i])};
  return fill;
}

Fill Fill::Radial(core::Color inside, core::Color outside, core::Vector2 center, float radius) {
  Fill fill(inside, outside);
  fill.center = center;
  // Zero or less would make IsRadial false, and the fill would run along a line.
  fill.radius = std::max(radius, 1e-3f);
  return fill;
}

core::Color Fill::At(float place) const {
  if (count == 1 || place <= stops[0].at) return stops[0].color;
  // Stops at the same place give a hard edge: the later one wins, and the division never meets a
  // zero distance.
  for (size_t i = 1; i < size_t(count); ++i)
    if (place < stops[i].at)
      return Lerp(stops[i - 1].color, stops[i].color,
                  (place - stops[i - 1].at) / (stops[i].at - stops[i - 1].at));
  return stops[size_t(count) - 1].color;
}

float Fill::Reach(const core::Rect& across) const {
  // The farther side on each axis leads to the farthest corner: 40 and 30 from the middle of 80 by
  // 60, so 50 away.
  const core::Vector2 middle = CenterIn(across), farthest = Max(middle - across.Min(), across.Max() - middle);
  return std::max(farthest.Magnitude() * radius, 1e-3f);
}

float Fill::PlaceOf(core::Vector2 point, const core::Rect& across) const {
  if (IsRadial()) return Distance(point, CenterIn(across)) / Reach(across);
  const float radians = angle * core::kDegreesToRadians;
  const core::Vector2 along{std::sin(radians), -std::cos(radians)};
  // The rectangle's extent along the direction, so that its outermost corners get 0 and 1.
  const float reach = std::abs(along.x) * across.width + std::abs(along.y) * across.height;
  return reach > 0 ? Dot(point - across.Center(), along) / reach + 0.5f : 0;
}

bool Fill::IsClear() const {
  return std::all_of(stops.begin(), stops.begin() + count, [](const Stop& s) { return s.color.a <= 0; });
}

bool Fill::IsOpaque() const {
  return std::all_of(stops.begin(), stops.begin() + count, [](const Stop& s) { return s.color.a >= 1; });
}

}  // namespace ui
