#pragma once

#include "engine/ui/text.h"

namespace ui {

// Draws the text on its object at another size than it is laid out with: lines break and letters stand as before, only
// larger or smaller. Layouts hear the size that it is seen in.
class TextBoxScaler : public core::Behaviour, public MeshEffect {
 public:
  CLONEABLE(TextBoxScaler)
  float TargetFontSize = 44;

  void ModifyMesh(std::span<Quad> letters) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void LateUpdate() override;

 private:
  Text& Target() const;
  float Scale() const { return TargetFontSize / Target().Style().size; }
};

}  // namespace ui
