#pragma once

#include "engine/core/color.h"
#include "engine/core/enumeration.h"
#include "engine/core/scene_object.h"

namespace assets {

ENUM(Surface, uint8_t, Hard, Clay, Grass)
ENUM(Landmark, uint8_t, None, Bridge, Sails, Trees, Towers)

// Measures in metres. The net stands at z = 0, the near player at negative z.
inline constexpr float SinglesHalfWidth = 4.115f, DoublesHalfWidth = 5.485f;
inline constexpr float CourtHalfLength = 11.89f, ServiceLine = 6.40f;
inline constexpr float NetHalfWidth = 5.03f;
// The layer of ground and lines, for cameras that show nothing else, and the layer that only a line review's
// camera sees.
inline constexpr int CourtLayer = 25, ReviewLayer = 26;
inline float NetHeight(float x) { return 0.914f + (1.07f - 0.914f) * std::abs(x) / NetHalfWidth; }

// A court by day with its stadium: ground and lines, net, wall, stands and spectators. "Lines" and "Net" are
// separate objects. So is "SinglesGround", which a line review switches on: its colours change at the edge of
// the singles court, where balls are judged.
struct CourtLook {
  assets::Surface Surface = Surface::Hard;
  bool Football = false;                               // with goal areas
  assets::Landmark Landmark = assets::Landmark::None;  // above the front wall, and behind the stands
  std::string Place, Stage;  // words on the wall; the place is written on the ground, too
  core::Color Court = core::Color::Clear, Surround = core::Color::Clear;  // clear: the surface's own colours
  core::Color Wall = core::Color::FromBytes(0x17, 0x4A, 0xA8);
  core::Color Seats = core::Color::FromBytes(0x3A, 0x6B, 0xD0);
  std::vector<core::Color> SectorSeats;  // one for each block between stairs, repeating; empty: all are alike
  core::Color CrowdLight = core::Color::White;  // tints the spectators, most of all in the upper rows
};
core::SceneObject& CreateCourt(const CourtLook& look, core::Transform* parent = nullptr);

// Haze keeps the crowd from distracting. It is drawn as a wall in front of the stands. Cameras that look up
// from the ground would see that wall in front of the sky, so for them the haze lies on the rows of seats
// instead. `share` blends from the wall (0) to the rows (1).
void BlendCrowdHaze(core::SceneObject& court, float share);

// The place from which matches are seen.
struct MatchView {
  static constexpr core::Vector3 Eye{1.7f, 9.3f, -23.3f};
  static constexpr float Yaw = -3.7f, Pitch = 21.7f, FieldOfView = 50;
};

}  // namespace assets
