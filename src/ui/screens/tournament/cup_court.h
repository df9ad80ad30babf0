#pragma once

#include "engine/ui/visual.h"
#include "ui/theme/widgets.h"

namespace ui {

struct TournamentAssets;

// What a cup's court and the light over it are painted with, from the look of its header.
struct CupColors {
  core::Color Sun, Ground, Shade;  // from the farthest clay to the nearest
  core::Color Rays;

  CupColors() = default;
  explicit CupColors(const TournamentAssets& assets);
};

// The cup's own court, out of focus: stands, a wall, and the ground with its far lines. Laid out for a body of
// 1125 x 2436, it goes on beyond all of its edges.
class CupCourt final : public Visual {
 public:
  CLONEABLE(CupCourt)
  static CupCourt& Create(theme::Parent body);

  CupColors colors;
  float veil = 0;  // how dark it lies, for whom there is little to celebrate

 protected:
  void Paint(Painter& painter) override;
};

}  // namespace ui
