#pragma once

#include "engine/core/event.h"
#include "match/simulation/config/court_sides.h"

namespace match {
class RudaraCourtProperties;
}

namespace devtools {

// Draws the court's geometry as matches know it: where balls must land, where players may walk and where they
// begin.
class RudaraCourtDraw {
 public:
  RudaraCourtDraw();
  const match::RudaraCourtProperties& Field() const { return *_field; }

 private:
  void Draw() const;
  void DrawHalf(match::HalfCourtSide half) const;
  void DrawNet() const;

  const std::shared_ptr<const match::RudaraCourtProperties> _field;
  bool _drawServiceInbounds = false, _drawRallyInbounds = false, _drawServiceReceiverWalkArea = false,
       _drawServerWalkArea = false, _drawRallyWalkAreas = false, _drawServicePositions = false,
       _drawServeReceivePositions = false, _drawLimits = false, _drawDangerRects = false, _drawNet = false,
       _drawTPositions = false;
  // The sides of the court on which they are drawn.
  bool _drawAd = true, _drawDeuce = true, _drawPositive = true, _drawNegative = true;
  core::Connection _step, _page;
};

}  // namespace devtools
