#pragma once

#include "engine/core/behaviour.h"

namespace assets {
struct Look;
}

namespace presentation {

// A racket, in a hand or shown by itself.
class RacketAssembler : public core::Behaviour {
 public:
  static RacketAssembler& Create(const assets::Look& look, core::Transform* parent = nullptr);
  CLONEABLE(RacketAssembler)

  void Wear(const assets::Look& look);  // another frame, grip and strings
  void SetShimmering(bool shimmering);
  void ToggleShadow(bool enabled);
  void SetAlpha(float alpha);
  void SetLayer(int layer);
  void SetVisible(bool value);
};

}  // namespace presentation
