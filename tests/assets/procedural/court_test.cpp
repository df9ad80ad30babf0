#include "assets/procedural/court.h"

#include <gtest/gtest.h>

#include "assets/characters/posed.h"
#include "engine/core/frame.h"
#include "engine/render/camera.h"
#include "engine/render/device.h"
#include "engine/render/effects.h"
#include "engine/render/light.h"
#include "engine/render/particles.h"
#include "engine/render/same_picture.h"

namespace assets {
namespace {

void AddPlayer(core::Vector3 place, float turn, const char* look, const char* movement, float time) {
  core::SceneObject& character = CreateCharacter(Look::Named(look));
  character.GetTransform().SetPosition(place);
  character.GetTransform().SetRotation(core::Quaternion::Euler(0, turn, 0));
  Pose(character, Look::Named(look), movement, time);
}

void AddBall(core::Vector3 from, core::Vector3 speed, float seconds) {
  const auto at = [&](float t) { return from + speed * t + core::Vector3::Down * (4.905f * t * t); };
  auto& ball = core::SceneObject::Create("Ball");
  ball.GetTransform().SetPosition(at(seconds));
  render::Solids solids;
  solids.Hull({render::Knob::Ball({}, 0.09f)}, render::Paint::Hex("E6FB4E", "A6CC16", "5B7A00"), 8);
  ball.Add<render::MeshFilter>(std::make_shared<render::Mesh>(solids.Take("Ball")));
  ball.Add<render::MeshRenderer>(std::make_shared<render::Material>());

  std::vector<core::Vector3> points;
  for (int i = 0; i < 26; ++i) points.push_back(at(seconds * float(i) / 26));
  for (const auto& [width, color, alpha] :
       {std::tuple(0.32f, "8FF7FF", 0.26f), {0.17f, "F2FF8A", 0.75f}, {0.07f, "FFFFFF", 0.95f}}) {
    auto& trail = core::SceneObject::Create("Trail", &ball.GetTransform()).Add<render::TrailRenderer>();
    trail.SetPoints(points);
    trail.startWidth = width * 0.1f;
    trail.endWidth = width;
    trail.colors = core::Gradient({{0, core::Color::ParseHex(color).value()}},
                                  {{0, 0}, {0.45f, alpha * 0.45f}, {1, alpha}});
  }
  auto& glow = core::SceneObject::Create("Sparks", &ball.GetTransform()).Add<render::ParticleSystem>();
  glow.SetSharedMaterial(render::AdditiveGlow());
  glow.speed = 0;
  glow.radius = 0;
  glow.size = 0.5f;
  glow.color = glow.otherColor = core::Color::ParseHex("F4FF9A8C").value();
  glow.Emit(1);
}

// Otherwise replays would show balls on the line that were called out.
TEST(Court, LinesEndWhereTheCourtEnds) {
  core::SceneObject& court = CreateCourt({});
  std::set<float> ends;
  for (const core::Vector3& corner :
       court.GetTransform().Find("Lines")->GetObject().Get<render::MeshFilter>()->SharedMesh()->vertices)
    ends.insert({corner.x, corner.z});
  core::Frame::Reset();
  EXPECT_EQ(*ends.rbegin(), CourtHalfLength);
  EXPECT_EQ(*std::prev(ends.upper_bound(DoublesHalfWidth + 0.1f)), DoublesHalfWidth);
  EXPECT_EQ(*std::prev(ends.upper_bound(SinglesHalfWidth + 0.1f)), SinglesHalfWidth);
}

// Compares the match's picture with a reference. When the picture changes on purpose, copy the new one over
// the reference.
TEST(Court, LooksAsBefore) {
  const std::filesystem::path reference = "tests/assets/procedural/court.png";
  const auto drawn = std::filesystem::temp_directory_path() / "rudara-court.png";
  {
    render::Device device({.title = "test"});
    render::Screen::SetResolution(360, 780, 4);
    CreateCourt(
        {.Surface = Surface::Hard, .Landmark = Landmark::Sails, .Place = "HARBOUR", .Stage = "TOUR 2"});
    AddPlayer({1, 0, -12.5f}, 0, "Maya", "Forehand", 0.1f);
    AddPlayer({-2.4f, 0, 12.5f}, 180, "Tarek", "Prepare_Forehand_Far", 0.2f);
    AddBall({1.9f, 1.1f, -12.1f}, {-3.41f, 4.47f, 19.1f}, 0.27f);
    core::SceneObject::Create("Sun").Add<render::Light>().SetTowards(render::Light::StandardDirection);
    auto& eye = core::SceneObject::Create("Camera");
    eye.GetTransform().SetPosition(MatchView::Eye);
    eye.GetTransform().SetRotation(core::Quaternion::Euler(MatchView::Pitch, MatchView::Yaw, 0));
    auto& camera = eye.Add<render::Camera>();
    camera.fieldOfView = MatchView::FieldOfView;
    camera.backgroundColor = {0, 1, 0, 1};
    render::Screen::SavePng(drawn);
    core::Frame::Reset();
  }
  render::ExpectSamePicture(reference, drawn);
  const auto picture = render::Texture::Load(drawn);
  int holes = 0;  // pixels where the background shows through the court
  for (int y = 0; y < picture->Height(); ++y)
    for (int x = 0; x < picture->Width(); ++x) {
      const core::Color color = picture->GetPixel(x, y);
      holes += color.g > std::max(color.r, color.b) + 0.3f;
    }
  EXPECT_EQ(holes, 0) << "see " << drawn;
}

}  // namespace
}  // namespace assets
