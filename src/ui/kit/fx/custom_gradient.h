#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/color.h"
#include "engine/ui/painter.h"

namespace ui {

// Two colours over the letters or the picture on its object. Along a line they may also run on and on.
class CustomGradient : public core::Behaviour, public MeshEffect {
 public:
  CLONEABLE(CustomGradient)
  enum class Type : uint8_t { Vertical, Horizontal };

  Type GradientType = Type::Vertical;
  float Offset = 0;  // shifts them, as a share of the whole
  core::Color StartColor = core::Color::White,
              EndColor = core::Color::Black;  // above or on the left; the other end
  bool AnimateColor = false;                  // of a horizontal one

  void ModifyMesh(std::span<Quad> quads) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void Update() override;

 private:
  float _animationTime = 0, _factor = 1;
};

}  // namespace ui
