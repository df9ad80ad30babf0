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
// Ground and lines, for cameras that want nothing else; what only the camera of a line review sees.
inline constexpr int CourtLayer = 25, ReviewLayer = 26;
inline float NetHeight(float x) { return 0.914f + (1.07f - 0.914f) * std::abs(x) / NetHalfWidth; }

// A court by day with its stadium: ground and lines, net, wall, stands and spectators. "Lines" and "Net" are
// objects of their own. So is "SinglesGround", which a line review switches on: its colours part at the singles
// court's edge, where balls are judged.
struct CourtLook {
  assets::Surface Surface = Surface::Hard;
  bool Football = false;                               // with goal areas
  assets::Landmark Landmark = assets::Landmark::None;  // between the stands and behind them
  std::string Place, Stage;  // words on the wall; the place is written on the ground, too
  core::Color Court = core::Color::Clear, Surround = core::Color::Clear;  // clear: the surface's own colours
  core::Color Wall = core::Color::FromBytes(0x17, 0x4A, 0xA8);
  core::Color Seats = core::Color::FromBytes(0x3A, 0x6B, 0xD0);
  std::vector<core::Color> SectorSeats;  // between two stairs each, over and over; empty: all are alike
  core::Color CrowdLight = core::Color::White;  // falls on the people, the more the higher they sit
};
core::SceneObject& CreateCourt(const CourtLook& look, core::Transform* parent = nullptr);

// The crowd's haze stands before it like a wall. Who looks up from the ground, over the last row, would see it before
// the sky, too: for him it lies on the rows. 0 to 1: how much of the one has given way to the other.
void ShowHazeFromGround(core::SceneObject& court, float share);

// The place from which matches are seen.
struct MatchView {
  static constexpr core::Vector3 Eye{1.7f, 9.3f, -23.3f};
  static constexpr float Yaw = -3.7f, Pitch = 21.7f, FieldOfView = 50;
};

}  // namespace assets
