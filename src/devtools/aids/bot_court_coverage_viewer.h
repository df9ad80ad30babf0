#pragma once

#include "engine/core/event.h"

namespace match {
class BotCourtCoverageProperties;
}

namespace devtools {

// Draws the areas by which bots decide where to stand and where to aim, on both halves of any court that is shown.
class BotCourtCoverageViewer {
 public:
  BotCourtCoverageViewer();

  bool ShowCloseToNetArea = false, ShowBaselineArea = false, ShowLeftPerimeterArea = false,
       ShowRightPerimeterArea = false, ShowBackPerimeterArea = false, ShowFrontPerimeterArea = false,
       ShowAdReceiveServeWalkArea = false, ShowDeuceReceiveServeWalkArea = false, ShowRallyWalkArea = false,
       ShowBaselineCorners = false, ShowAllAreas = false;
  float Alpha = 0.5f;

 private:
  void Draw() const;

  const std::unique_ptr<const match::BotCourtCoverageProperties> _areas;
  core::Connection _step, _page;
};

}  // namespace devtools
