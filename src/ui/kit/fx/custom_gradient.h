#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/color.h"
#include "engine/ui/painter.h"

namespace ui {

// Tints the text or picture on its object with a gradient of two colours.
class CustomGradient : public core::Behaviour, public MeshEffect {
 public:
  CLONEABLE(CustomGradient)
  enum class Type : uint8_t { Vertical, Horizontal };

  Type GradientType = Type::Vertical;
  float Offset = 0;  // shifts the gradient; 1 is its whole length
  core::Color StartColor = core::Color::White,
              EndColor = core::Color::Black;  // StartColor is at the top or on the left
  bool AnimateColor = false;                  // for horizontal gradients only

  void ModifyMesh(std::span<Quad> quads) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void Update() override;

 private:
  float _animationTime = 0, _factor = 1;
};

}  // namespace ui
