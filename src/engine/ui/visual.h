#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/rect.h"
#include "engine/render/material.h"

namespace ui {

class MeshEffect;
class Painter;

// Something that shows within a rectangle, may be seen through a material and changed by mesh effects.
class Visual : public core::Behaviour {
 public:
  core::Color color = core::Color::White;  // tints and fades it
  core::Rect area{-50, -50, 100, 100};     // in its object's space; set by whoever lays it out

  // Keeps any value; Painter::SetMaterial says which of them show.
  std::shared_ptr<render::Material> material;

  // Effects apply in this order, until they are removed.
  void AddEffect(MeshEffect& effect) { _effects.push_back(&effect); }
  void RemoveEffect(MeshEffect& effect) { std::erase(_effects, &effect); }

  void Draw(Painter& painter);

 protected:
  Visual() = default;
  // A copy's effects add themselves.
  Visual(const Visual& other)
      : core::Behaviour(other), color(other.color), area(other.area), material(other.material) {}

  virtual void Paint(Painter& painter) = 0;
  virtual void SizeChanged() {}  // it would take up more or less room now
  std::span<MeshEffect* const> Effects() const { return _effects; }

 private:
  std::vector<MeshEffect*> _effects;
};

}  // namespace ui
