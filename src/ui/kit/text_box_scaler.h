#pragma once

#include "engine/ui/text.h"

namespace ui {

// Draws this object's text at TargetFontSize, but breaks its lines as at the text's own font size. Layouts
// reserve the room that the scaled text needs.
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
