#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/color.h"

namespace render {
class Material;
}

namespace presentation {

// Mats beside the court. Their colour swings from the first to each of the others and back; one side is a
// colour ahead of the other.
class CourtMats : public core::Behaviour {
 public:
  static CourtMats& Create(core::Transform& arena, std::vector<core::Color> colors);  // two or more

 protected:
  void Update() override;

 private:
  std::vector<core::Color> _colors;
  std::array<std::shared_ptr<render::Material>, 2> _materials;  // left and right
};

}  // namespace presentation
