#pragma once

#include "engine/core/color.h"
#include "engine/core/gradient.h"
#include "engine/core/rect.h"

namespace ui {

// Colours along a line across a rectangle: from its top to its bottom, or turned counterclockwise by an
// angle, so that 90 runs from left to right. Or around a point. Plain data, as surfaces are copied about.
struct Fill {
  struct Stop {
    float at = 0;
    core::Color color;
  };
  std::array<Stop, 6> stops{{{0, core::Color::White}}};
  int count = 1;
  float angle = 0;
  core::Vector2 center{0.5f, 0.5f};  // of a radial one, from (0, 0) at the lower left to (1, 1)
  float radius = 0;                  // its share of the way to the farthest corner; 0: it isn't radial

  Fill() = default;
  Fill(core::Color color) { stops[0].color = color; }
  Fill(core::Color from, core::Color to, float angle = 0) : Fill({{0, from}, {1, to}}, angle) {}
  Fill(std::initializer_list<Stop> colors, float angle = 0);  // in order, six at most
  // Copies the gradient's colour keys. With fewer than two or more than six, samples it at six places.
  static Fill Of(const core::Gradient& gradient, float angle = 0);
  static Fill Radial(core::Color inside, core::Color outside, core::Vector2 center = {0.5f, 0.5f},
                     float radius = 1);

  core::Color At(float place) const;
  // Returns where a point is along the colours: 0 to 1 within the rectangle.
  float PlaceOf(core::Vector2 point, const core::Rect& across) const;
  bool IsRadial() const { return radius > 0 && count > 1; }
  float Reach(const core::Rect& across) const;  // of a radial one: how far from its centre it ends
  core::Vector2 CenterIn(const core::Rect& across) const {
    return across.Min() + core::Scale(center, across.Size());
  }
  bool IsClear() const;
  bool IsOpaque() const;
};

// What a panel, a button or a bar is made of. Everything that isn't set isn't drawn.
struct Surface {
  Fill fill;
  std::array<float, 4> radii{};         // upper left, upper right, lower left, lower right
  float slantLeft = 0, slantRight = 0;  // how much further right a side's upper end lies than its lower one
  float border = 0;                     // inside the edge
  core::Color borderColor = core::Color::White;
  float base = 0;  // how far its darker foot shows below it
  core::Color baseColor;
  float gloss = 0;                   // how white the light on its upper third is
  float shadow = 0, shadowDrop = 0;  // the shadow's softness, and how far below it lies
  core::Color shadowColor{0.015f, 0.065f, 0.18f, 0.45f};
  float glow = 0;  // light around it
  core::Color glowColor = core::Color::White;

  Surface() = default;
  explicit Surface(Fill fill, float radius = 0) : fill(std::move(fill)) { Round(radius); }
  Surface& Round(float radius) {
    radii.fill(radius);
    return *this;
  }
  Surface& Round(float top, float bottom) {
    radii = {top, top, bottom, bottom};
    return *this;
  }
  Surface& Slant(float left, float right) {
    slantLeft = left;
    slantRight = right;
    return *this;
  }
  Surface& Border(float width, core::Color color = core::Color::White) {
    border = width;
    borderColor = color;
    return *this;
  }
  Surface& Base(float height, core::Color color) {
    base = height;
    baseColor = color;
    return *this;
  }
  Surface& Gloss(float strength) {
    gloss = strength;
    return *this;
  }
  Surface& Shadow(float softness, float drop) {
    shadow = softness;
    shadowDrop = drop;
    return *this;
  }
  Surface& Shadow(float softness, float drop, core::Color color) {
    shadowColor = color;
    return Shadow(softness, drop);
  }
  Surface& Glow(float reach, core::Color color) {
    glow = reach;
    glowColor = color;
    return *this;
  }
};

}  // namespace ui
