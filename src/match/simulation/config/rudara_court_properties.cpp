/*
 * Loads the court from content and answers questions about the net's shape. The content describes
 * one half of the court, and the Turned overloads derive the other by a half turn about the
 * court's centre, so the two cannot disagree. The net is described by points along its top, from
 * which heights and upright rectangles are computed.
 */
#include "match/simulation/config/rudara_court_properties.h"

#include "match/simulation/config/content_reader.h"

namespace match {

namespace {

using core::Rect;
using core::Vector3;

// After the turn the old maximum corner becomes the minimum: x from 0 to 4 becomes -4 to 0, and y
// from 1 to 6 becomes -6 to -1.
Rect Turned(const Rect& r) { return {-r.XMax(), -r.YMax(), r.width, r.height}; }
Vector3 Turned(const Vector3& p) { return {-p.x, p.y, -p.z}; }

// The overloads for Rect and Vector3 must stay above the templates: those types live in another
// namespace, so argument-dependent lookup would not find functions declared later.
template <class T>
std::vector<T> Turned(std::vector<T> all) {
  for (T& one : all) one = Turned(one);
  return all;
}
template <class T>
std::array<T, 2> Turned(const std::array<T, 2>& both) {
  // The order stays ad, then deuce, because a half turn keeps each player's left and right.
  return {Turned(both[0]), Turned(both[1])};
}

RudaraCourtProperties::Half Turned(const RudaraCourtProperties::Half& half) {
  // Filled by position, in the order of Half's fields. Swapping two rectangles would still
  // compile, here and in ReadHalf.
  return {Turned(half.RallyInbounds),     Turned(half.RallyWalkArea), Turned(half.NoMansLand),
          Turned(half.CompleteServeArea), Turned(half.RightArea),     Turned(half.LeftArea),
          Turned(half.OuterLines),        Turned(half.InnerLines),    Turned(half.TPosition),
          Turned(half.CenterBack),        Turned(half.ServeInbounds), Turned(half.ServerWalkArea),
          Turned(half.ReceiverWalkArea),  Turned(half.ServePosition), Turned(half.ReceivePosition)};
}

RudaraCourtProperties::Half ReadHalf(const ContentReader& in) {
  const auto ad = in.At("adCourt"), deuce = in.At("deuceCourt");
  // Ad first, deuce second, to match RudaraCourtProperties::Index.
  const auto rects = [&](const char* key) { return std::array{ad.GetRect(key), deuce.GetRect(key)}; };
  const auto points = [&](const char* key) { return std::array{ad.GetPoint(key), deuce.GetPoint(key)}; };
  return {in.GetRect("rallyInbounds"),     in.GetRect("rallyWalkArea"), in.GetRect("noMansLand"),
          in.GetRect("completeServeArea"), in.GetRect("rightArea"),     in.GetRect("leftArea"),
          in.GetRects("outerLines"),       in.GetRects("innerLines"),   in.GetPoint("tPosition"),
          in.GetPoint("centerBack"),       rects("serveInbounds"),      rects("serverWalkArea"),
          rects("receiverWalkArea"),       points("servePosition"),     points("receivePosition")};
}

// Stands on the ground and takes its height from the deuce end, so a lower middle of the net is
// not reflected. The ad end must have the smaller x, or the width turns negative.
Rect UprightRect(const Vector3& ad, const Vector3& deuce) { return {ad.x, 0, deuce.x - ad.x, deuce.y}; }

}  // namespace

std::shared_ptr<const RudaraCourtProperties> RudaraCourtProperties::Load(const ContentReader& in) {
  auto court = std::make_shared<RudaraCourtProperties>();
  court->_singlesCourtRect = in.GetRect("singles");
  court->_doublesCourtRect = in.GetRect("doubles");
  court->_courtLimitRect = in.GetRect("limits");
  court->_dangerRects = in.GetRects("dangerRects");
  court->_negative = ReadHalf(in.At("negativeHalf"));
  // Needs the negative half complete, so it must follow ReadHalf.
  court->_positive = Turned(court->_negative);

  const auto net = in.At("net");
  court->_netCenterHeight = net.GetPoint("center");
  court->_netAdHeight = net.GetPoint("adEnd");
  court->_netDeuceHeight = net.GetPoint("deuceEnd");
  court->_netVisibleMeshAdHeight = net.GetPoint("visibleAdEnd");
  court->_netVisibleMeshDeuceHeight = net.GetPoint("visibleDeuceEnd");

  const auto football = in.At("football");
  court->_footballGoalSize = football.GetFloat("goalSize");
  court->_footballGoalHeight = football.GetFloat("goalHeight");
  court->_footballGoalOffset = football.GetFloat("goalOffset");
  return court;
}

// Rises in a straight line from the centre to the end, and is mirrored through |x|, which takes
// the centre to be at x = 0. With 0.9 at the centre and 1.1 at x = 5, the slope is 0.04 and x =
// -2.5 gives 1.0. A NaN x counts as beside the net.
float RudaraCourtProperties::GetNetHeight(float x, float outOfBoundsHeight) const {
  const float end = _netDeuceHeight.x;
  if (!(x >= -end && x <= end)) return outOfBoundsHeight;
  const float slope = (_netDeuceHeight.y - _netCenterHeight.y) / (_netDeuceHeight.x - _netCenterHeight.x);
  return _netCenterHeight.y + std::abs(x) * slope;
}

Rect RudaraCourtProperties::GetPhysicsNetBounds() const { return UprightRect(_netAdHeight, _netDeuceHeight); }
Rect RudaraCourtProperties::GetVisibleNetBounds() const {
  return UprightRect(_netVisibleMeshAdHeight, _netVisibleMeshDeuceHeight);
}

}  // namespace match
