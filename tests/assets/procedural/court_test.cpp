#include "assets/procedural/court.h"

#include <gtest/gtest.h>

#include "assets/procedural/figure.h"
#include "engine/core/frame.h"
#include "engine/render/camera.h"
#include "engine/render/device.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"

namespace assets {
namespace {

void AddFigure(core::Vector3 place, float turn, const Pose& pose, const Clothes& clothes) {
  auto& object = core::SceneObject::Create("Player");
  object.GetTransform().SetPosition(place);
  object.GetTransform().SetRotation(core::Quaternion::Euler(0, turn, 0));
  object.Add<render::MeshFilter>(std::make_shared<render::Mesh>(MakeFigure(pose, clothes)));
  object.Add<render::MeshRenderer>(std::make_shared<render::Material>());
}

// The match's picture, against the one that was found good. When it changes on purpose, copy the new one over
// it.
TEST(Court, LooksAsBefore) {
  const std::filesystem::path reference = "tests/assets/procedural/court.png";
  const auto drawn = std::filesystem::temp_directory_path() / "rudara-court.png";
  {
    render::Device device({.title = "test"});
    render::Screen::SetResolution(450, 974, 4);
    CreateCourt(Surface::Hard);
    AddFigure({1, 0, -12.5f}, 0, Pose::Hit, Clothes::Coral);
    AddFigure({-2.4f, 0, 12.5f}, 180, Pose::Reach, Clothes::Gold);
    core::SceneObject::Create("Sun").Add<render::Light>().SetTowards(render::Light::StandardDirection);
    auto& eye = core::SceneObject::Create("Camera");
    eye.GetTransform().SetPosition(MatchView::Eye);
    eye.GetTransform().SetRotation(core::Quaternion::Euler(MatchView::Pitch, MatchView::Yaw, 0));
    eye.Add<render::Camera>().fieldOfView = MatchView::FieldOfView;
    render::Screen::SavePng(drawn);
    core::Frame::Reset();
  }
  const auto was = render::Texture::Load(reference), is = render::Texture::Load(drawn);
  ASSERT_EQ(was->Bytes().size(), is->Bytes().size());
  size_t different = 0;
  for (size_t i = 0; i < is->Bytes().size(); ++i)
    different += std::abs(std::to_integer<int>(was->Bytes()[i]) - std::to_integer<int>(is->Bytes()[i])) > 24;
  EXPECT_LT(double(different) / double(is->Bytes().size()), 0.005) << "see " << drawn;
}

}  // namespace
}  // namespace assets
