#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/color.h"
#include "engine/core/vector.h"

namespace match {
class GameplayAttributes;
}

namespace devtools {

// Draws how far a character reaches, in shells around them: the distances at which strokes change.
class ReachDebugDraw : public core::Behaviour {
 public:
  void SetGameplayAttributes(std::shared_ptr<const match::GameplayAttributes> attributes) {
    _attributes = std::move(attributes);
  }

 protected:
  void LateUpdate() override;

 private:
  void DrawShell(float radius, core::Color color) const;
  void DrawFacing() const;

  std::shared_ptr<const match::GameplayAttributes> _attributes;
};

}  // namespace devtools
