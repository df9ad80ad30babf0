#pragma once

#include "engine/ui/graphic.h"
#include "ui/kit/animated_button.h"

namespace ui {

// A light that runs along its rectangle: to the right on the upper edge, then back on the lower one.
class GlowStreaks : public Graphic {
 public:
  CLONEABLE(GlowStreaks)

  float SweepSeconds = 1.5f, GapSeconds = 0.25f;

  void Draw(Painter& painter) override;

 protected:
  void OnEnable() override { _elapsed = 0; }
  void Update() override;

 private:
  float _elapsed = 0;
};

// A button for what players shouldn't miss.
class GlowButton : public AnimatedButton {
 public:
  CLONEABLE(GlowButton)

  GlowStreaks& Glow() const { return *GetObject().Get<GlowStreaks>(); }

 protected:
  void Awake() override {
    if (!GetObject().Get<GlowStreaks>()) GetObject().Add<GlowStreaks>();
  }
};

}  // namespace ui
