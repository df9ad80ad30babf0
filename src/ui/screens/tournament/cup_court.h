#pragma once

#include "engine/ui/visual.h"
#include "ui/theme/widgets.h"

namespace ui {

struct TournamentAssets;

// The colours of a cup's court and of the light over it, taken from the tournament's header.
struct CupColors {
  core::Color Sun, Ground, Shade;  // the clay's colours, from its far end to its near end
  core::Color Rays;

  CupColors() = default;
  explicit CupColors(const TournamentAssets& assets);
};

// The cup's own court, out of focus: stands, a wall, and the ground with its far lines. It is laid out for a
// body of 1125 x 2436, and painted beyond the body's edges, too.
class CupCourt final : public Visual {
 public:
  CLONEABLE(CupCourt)
  static CupCourt& Create(theme::Parent body);

  CupColors colors;
  float veil = 0;  // darkens the court if there is little to celebrate

 protected:
  void Paint(Painter& painter) override;
};

}  // namespace ui
