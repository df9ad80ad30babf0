/*
 * Loads the court's geometry once and draws the chosen parts of it anew in each frame, after the
 * camera phase. Draw handles what belongs to the whole court and calls DrawHalf for each half that
 * is switched on, which in turn goes through the ad and deuce sides. A service area is therefore
 * seen only if its own switch, its half's and its side's are all on.
 */
#include "devtools/aids/rudara_court_draw.h"

#include "devtools/menu/option.h"
#include "engine/core/folders.h"
#include "engine/core/frame.h"
#include "match/simulation/config/content_reader.h"
#include "match/simulation/config/rudara_court_properties.h"
#include "presentation/devtools/arc_drawer.h"

namespace devtools {

using core::Color;
using core::Vector3;
using match::CourtSide;
using match::HalfCourtSide;

namespace {
// Positions take the colour of the area they belong to: serve positions that of the server's walk
// area, receive positions that of the receiver's, and T positions that of the rally's.
constexpr Color kServe{1, 0.9f, 0.1f}, kRally{0.2f, 1, 0.3f}, kServerWalk{1, 0.5f, 0.1f},
    kReceiverWalk{0.2f, 0.8f, 1}, kRallyWalk{0.3f, 0.4f, 1}, kLimits{1, 1, 1}, kDanger{1, 0.1f, 0.1f};
constexpr float kPlace = 0.25f;  // radius of the spheres that mark positions
}  // namespace

// The file is parsed here, so later edits to it show only in a viewer created after them. The four
// switches under "Of these" begin on and the others off, so that turning on a single part is
// enough to see it.
RudaraCourtDraw::RudaraCourtDraw()
    : _field(match::RudaraCourtProperties::Load(match::ContentReader(
          json::ParseFile(core::Folders::Content() / "gameplay/court.json"), "court.json"))),
      _step(core::Frame::Add(core::Phase::AfterCamera, "court areas", [this] { Draw(); })),
      _page(Add({"Court",
                 {Switch("Service inbounds", {"Draw"}, &_drawServiceInbounds),
                  Switch("Rally inbounds", {"Draw"}, &_drawRallyInbounds),
                  Switch("Walk, receiver of a serve", {"Draw"}, &_drawServiceReceiverWalkArea),
                  Switch("Walk, server", {"Draw"}, &_drawServerWalkArea),
                  Switch("Walk, rally", {"Draw"}, &_drawRallyWalkAreas),
                  Switch("Serve positions", {"Draw"}, &_drawServicePositions),
                  Switch("Receive positions", {"Draw"}, &_drawServeReceivePositions),
                  Switch("T positions", {"Draw"}, &_drawTPositions), Switch("Limits", {"Draw"}, &_drawLimits),
                  Switch("Danger", {"Draw"}, &_drawDangerRects), Switch("Net", {"Draw"}, &_drawNet),
                  Switch("Ad court", {"Of these", 1}, &_drawAd),
                  Switch("Deuce court", {"Of these", 1}, &_drawDeuce),
                  Switch("Positive half", {"Of these", 1}, &_drawPositive),
                  Switch("Negative half", {"Of these", 1}, &_drawNegative)}})) {}

void RudaraCourtDraw::Draw() const {
  if (_drawLimits) DrawArea(_field->CourtLimitsRect(), kLimits);
  if (_drawDangerRects)
    for (const core::Rect& danger : _field->DangerRects()) DrawArea(danger, kDanger);
  if (_drawNet) DrawNet();
  if (_drawPositive) DrawHalf(HalfCourtSide::Positive);
  if (_drawNegative) DrawHalf(HalfCourtSide::Negative);
}

void RudaraCourtDraw::DrawHalf(HalfCourtSide half) const {
  // These three belong to a whole half, so the ad and deuce switches don't affect them.
  if (_drawRallyInbounds) DrawArea(_field->GetRallyInboundsRect(half), kRally);
  if (_drawRallyWalkAreas) DrawArea(_field->GetRallyWalkArea(half), kRallyWalk);
  if (_drawTPositions)
    DrawSphere(half == HalfCourtSide::Positive ? _field->PositiveTPosition() : _field->NegativeTPosition(),
               kPlace, kRallyWalk);
  // Pairs each side with its switch. With both halves and both sides on, each kind of service area
  // is drawn four times a frame, once for each combination.
  for (const auto& [side, isDrawn] :
       {std::pair(CourtSide::AdCourt, _drawAd), std::pair(CourtSide::DeuceCourt, _drawDeuce)}) {
    if (!isDrawn) continue;
    if (_drawServiceInbounds) DrawArea(_field->GetServiceInboundsRect(side, half), kServe);
    if (_drawServerWalkArea) DrawArea(_field->GetServerWalkArea(side, half), kServerWalk);
    if (_drawServiceReceiverWalkArea) DrawArea(_field->GetServiceReceiverWalkArea(side, half), kReceiverWalk);
    if (_drawServicePositions) DrawSphere(_field->GetServePosition(side, half), kPlace, kServerWalk);
    if (_drawServeReceivePositions)
      DrawSphere(_field->GetServeReceivePosition(side, half), kPlace, kReceiverWalk);
  }
}

// The net's upper edge and its posts.
void RudaraCourtDraw::DrawNet() const {
  // In order from the ad side over the centre to the deuce side, so tops[1] is the middle of the
  // net.
  const std::array tops{_field->GetNetAdPoint(), _field->GetNetCenterPoint(), _field->GetNetDeucePoint()};
  const auto foot = [](Vector3 top) { return Vector3{top.x, 0, top.z}; };
  // Each two points make one line, which is why inner points are repeated. The ten points give
  // five lines: ad post, edge to the centre, centre down to the ground, edge to the deuce side,
  // deuce post.
  MeshDrawer::Draw(std::array{foot(tops[0]), tops[0], tops[0], tops[1], tops[1], foot(tops[1]), tops[1],
                              tops[2], tops[2], foot(tops[2])},
                   kLimits);
}

}  // namespace devtools
