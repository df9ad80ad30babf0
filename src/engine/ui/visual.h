#pragma once

#include "engine/render/material.h"
#include "engine/ui/graphic.h"

namespace ui {

class MeshEffect;

// A graphic that may be seen through a material and changed by mesh effects.
class Visual : public Graphic {
 public:
  std::shared_ptr<render::Material> material;  // only the values named at Painter::SetMaterial have an effect

  // Effects apply in this order, until they are removed.
  void AddEffect(MeshEffect& effect) { _effects.push_back(&effect); }
  void RemoveEffect(MeshEffect& effect) { std::erase(_effects, &effect); }

  void Draw(Painter& painter) final;

 protected:
  Visual() = default;
  // Effects aren't copied: those of the copy add themselves.
  Visual(const Visual& other) : Graphic(other), material(other.material) {}

  virtual void Paint(Painter& painter) = 0;
  std::span<MeshEffect* const> Effects() const { return _effects; }

 private:
  std::vector<MeshEffect*> _effects;
};

}  // namespace ui
