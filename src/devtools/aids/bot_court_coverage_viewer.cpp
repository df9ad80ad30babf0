/*
 * Draws the court areas that guide the bots over the match, in one pair of colours per area for
 * the two halves of the court. The constructor reads the areas from the game's content once,
 * registers Draw as a step of the frame and builds a menu page from the table of families. The
 * menu's switches and Draw share the viewer's flags, so a change shows the next time Draw runs.
 */
#include "devtools/aids/bot_court_coverage_viewer.h"

#include "devtools/menu/option.h"
#include "engine/core/folders.h"
#include "engine/core/frame.h"
#include "match/rules/bot/bot_rules.h"
#include "match/simulation/config/content_reader.h"
#include "presentation/devtools/arc_drawer.h"

namespace devtools {

using core::Color;
using match::CourtSide;
using match::HalfCourtSide;
using Half = match::BotCourtCoverageProperties::Half;
using Viewer = BotCourtCoverageViewer;

namespace {

// Lets a row of the table name one element of the ReceiveServeWalk array, which a pointer to
// member can't do.
template <CourtSide side>
const core::Rect& Walk(const Half& half) {
  return half.ReceiveServeWalk[size_t(side)];
}

constexpr Color kRed{1, 0, 0}, kGreen{0, 1, 0}, kBlue{0, 0, 1}, kYellow{1, 0.92156863f, 0.015686275f},
    kCyan{0, 1, 1}, kMagenta{1, 0, 1}, kGrey{0.5f, 0.5f, 0.5f}, kWhite{1, 1, 1}, kBlack{0, 0, 0};

// Area holds either a pointer to a member of Half or a function such as Walk; std::function calls
// both alike and returns a reference into the loaded areas.
struct Family {
  const char* Name;
  bool Viewer::*Shows;
  std::function<const core::Rect&(const Half&)> Area;
  Color Positive, Negative;
};
// Rows that share a name must stay next to each other, because the menu compares each row only
// with the option before it.
const Family kFamilies[] = {
    {"Close to net", &Viewer::ShowCloseToNetArea, &Half::CloseToNet, kGreen, kRed},
    {"Baseline", &Viewer::ShowBaselineArea, &Half::Baseline, kBlue, kYellow},
    {"Left perimeter", &Viewer::ShowLeftPerimeterArea, &Half::LeftPerimeter, kCyan, kMagenta},
    {"Right perimeter", &Viewer::ShowRightPerimeterArea, &Half::RightPerimeter, kGrey, kWhite},
    {"Back perimeter", &Viewer::ShowBackPerimeterArea, &Half::BackPerimeter, kBlack, kGrey},
    {"Front perimeter", &Viewer::ShowFrontPerimeterArea, &Half::FrontPerimeter, kYellow, kRed},
    {"Walk, serve to ad court", &Viewer::ShowAdReceiveServeWalkArea, Walk<CourtSide::AdCourt>, kCyan,
     kMagenta},
    {"Walk, serve to deuce court", &Viewer::ShowDeuceReceiveServeWalkArea, Walk<CourtSide::DeuceCourt>, kBlue,
     kGreen},
    {"Walk, rally", &Viewer::ShowRallyWalkArea, &Half::RallyWalk, kWhite, kBlack},
    {"Baseline corners", &Viewer::ShowBaselineCorners, &Half::LeftBaselineCorner, kBlue, kCyan},
    {"Baseline corners", &Viewer::ShowBaselineCorners, &Half::RightBaselineCorner, kGreen, kMagenta},
};

}  // namespace

BotCourtCoverageViewer::BotCourtCoverageViewer()
    : _areas(std::make_unique<match::BotCourtCoverageProperties>(
          match::ContentReader(json::ParseFile(core::Folders::Content() / "gameplay/bots.json"), "bots.json")
              .At("areas"))),
      _step(core::Frame::Add(core::Phase::AfterCamera, "bot areas", [this] { Draw(); })) {
  // "All" comes first, so options.back() is valid from the first row on.
  Page page{"Bot areas", {Switch("All", {"Areas"}, &ShowAllAreas)}};
  // The eleven rows give ten switches, as both baseline corners share one.
  for (const Family& family : kFamilies)
    if (page.options.back().name != family.Name)  // areas with the same name share a switch
      page.options.push_back(Switch(family.Name, {"Areas"}, &(this->*family.Shows)));
  _page = Add(std::move(page));
}

void BotCourtCoverageViewer::Draw() const {
  for (const Family& family : kFamilies) {
    // ShowAllAreas leaves the single flags alone, so switching it off brings back the former
    // selection.
    if (!ShowAllAreas && !(this->*family.Shows)) continue;
    DrawArea(family.Area(_areas->On(HalfCourtSide::Positive)), family.Positive.WithAlpha(Alpha));
    DrawArea(family.Area(_areas->On(HalfCourtSide::Negative)), family.Negative.WithAlpha(Alpha));
  }
}

}  // namespace devtools
