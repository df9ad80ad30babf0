/*
 * Redraws the reach of a character in every LateUpdate, as long as attributes are set. All radii
 * are multiples of the same reach, and each goes through DrawShell, which centres its sphere at
 * the reach height above the feet.
 */
#include "presentation/devtools/reach_debug_draw.h"

#include "engine/core/numbers.h"
#include "engine/core/transform.h"
#include "engine/render/effects.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/strokes/character_util.h"
#include "presentation/devtools/arc_drawer.h"

namespace devtools {

using core::Color;
using core::Quaternion;
using core::Vector3;
using render::DebugLines;
using namespace match::CharacterUtil;

namespace {

// Tips a circle by 90 degrees around the right axis, so that it lies flat. It is built once and
// shared by all circles.
const Quaternion& Level() {
  static const Quaternion level = Quaternion::AngleAxis(90, Vector3::Right);
  return level;
}

}  // namespace

void ReachDebugDraw::LateUpdate() {
  if (!_attributes) return;
  const float reach = _attributes->Reach(), height = CharacterReachCenterHeight(*_attributes);
  const core::Transform& place = GetTransform();
  DebugLines::Add(place.Position(), place.ToWorld({0, height, 0}), Color::Black);
  DrawShell(reach, Color::Black);

  // Balls above this circle are smashed while stepping back.
  const float smashHeight = SmashStepBackRatio * reach, most = MaxReach(reach);
  // Cutting a sphere at some height leaves a circle whose radius follows from Pythagoras: most = 5
  // and smashHeight = 3 give 4. The root needs smashHeight to be no greater than most.
  DrawCircle(place.ToWorld({0, height + smashHeight, 0}), std::sqrt(most * most - smashHeight * smashHeight),
             Level(), Color::Black);

  DrawShell(most, {0, 0, 1, 1});
  DrawShell(reach * FarUpperLimitRatio, {1, 0, 0, 1});
  DrawShell(reach * OptimalUpperLimitRatio, {1, 0.92f, 0.016f, 1});
  DrawShell(reach * CloseUpperLimitRatio, {0, 1, 1, 1});
  DrawShell(reach * BodyUpperLimitRatio, {1, 0, 0, 1});
  DrawFacing();
}

// Draws a sphere with the cone in which balls are smashed, and a cylinder for lower balls.
void ReachDebugDraw::DrawShell(float radius, Color color) const {
  const Vector3 up{0, CharacterReachCenterHeight(*_attributes), 0};
  const Vector3 feet = GetTransform().Position(), center = GetTransform().ToWorld(up);
  // The lines lean by half the angle that belongs to the threshold. A threshold of 0.5 would mean
  // 60 degrees, and so a lean of 30.
  const float smashAngle = std::acos(SmashDotThreshold) / 2 * core::kRadiansToDegrees;
  DrawSphere(center, radius, color);
  DrawCircle(feet, radius, Level(), color);
  DrawCircle(feet + up, radius, Level(), color);
  for (const float angle : {0.f, 90.f, 180.f, 270.f}) {
    const Quaternion turn = Quaternion::AngleAxis(angle, Vector3::Up);
    // The order matters: the line first leans away from up, then turns around the vertical axis.
    // The other way round, the four lines would not spread into a cone.
    const Quaternion tilt = turn * Quaternion::AngleAxis(smashAngle, Vector3::Right);
    DebugLines::Add(center, center + tilt * Vector3::Up * radius, color);
    const Vector3 side = feet + turn * Vector3::Right * radius;
    DebugLines::Add(side, side + up, color);
  }
}

void ReachDebugDraw::DrawFacing() const {
  // These are the cosine and sine of 15 degrees, so each line has length 1 in the character's own
  // space.
  constexpr float along = 0.9659258f, across = 0.25881907f;  // 15 degrees off the character's own sides
  for (const float x : {along, -along})
    for (const float z : {across, -across})
      DebugLines::Add(GetTransform().Position(), GetTransform().ToWorld({x, 0, z}), {1, 0, 1, 1});
}

}  // namespace devtools
