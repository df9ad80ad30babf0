#pragma once

#include "engine/render/material.h"

namespace ui {

// A material that removes the colours, for what can't be used.
inline const std::shared_ptr<render::Material>& Grayscale() {
  static const auto gray = [] {
    auto material = std::make_shared<render::Material>();
    material->SetFloat("_Grayscale", 1);
    return material;
  }();
  return gray;
}

}  // namespace ui
