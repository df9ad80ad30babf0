/*
 * Checks that spectators take their light from the lightmap of the wall behind them. A wall of two
 * triangles gets a lightmap of two pixels, four people are seated before it, and one frame lets
 * AudienceTint look up the colours and write them into the crowd.
 */
#include "presentation/effects/audience_tint.h"

#include "assets/procedural/crowd.h"
#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"

namespace presentation {
namespace {

using core::Color;
using core::SceneObject;

struct AudienceTintTest : core::EngineTest {};

TEST_F(AudienceTintTest, PeopleGetTheLightOfTheWallBehindThem) {
  // The wall is two metres wide and lit on its right half.
  SceneObject& wall = SceneObject::Create("Wall");
  wall.GetTransform().SetPosition({0, 0, 5.5f});
  const auto mesh = std::make_shared<render::Mesh>();
  mesh->vertices = {{-1, 0, 0}, {1, 0, 0}, {-1, 2, 0}, {1, 2, 0}};
  // The lightmap's coordinate runs from 0 to 1 over the two metres, so x = 0.9 lies at 0.95,
  // within the bright pixel.
  mesh->uv2 = {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {1, 1, 0}};
  mesh->Triangles() = {0, 2, 1, 2, 3, 1};
  wall.Add<render::MeshFilter>(mesh);
  const auto lightmap = std::make_shared<render::Texture>(2, 1);
  lightmap->SetPixel(0, 0, {0, 0, 0, 1});
  lightmap->SetPixel(1, 0, {1, 0.4f, 0, 1});

  SceneObject& stands = SceneObject::Create("Stands");
  auto& crowd = stands.Add<assets::Crowd>();
  // The first three sit 0.5 m before the wall, the last one 1.5 m, which is out of reach and
  // leaves the light at 1.
  crowd.Seat(
      {{.place = {-0.9f, 0, 5}}, {.place = {0, 0, 5}}, {.place = {0.9f, 0, 5}}, {.place = {0.9f, 0, 4}}});
  auto& tint = stands.Add<AudienceTint>();
  tint.collidersToEnable = &wall;
  tint.lightmap = lightmap;
  core::Frame::Step();

  const auto redOf = [&](size_t person) { return crowd.Spectators().at(person).light.r; };
  EXPECT_NEAR(redOf(0), 0, 0.01f);
  // The lightmap's value is doubled: halfway between 0 and 1 it is 0.5, which gives a light of 1,
  // and the bright end gives 2.
  EXPECT_NEAR(redOf(1), 1, 0.01f) << "between dark and twice as bright";
  EXPECT_NEAR(redOf(2), 2, 0.01f);
  EXPECT_EQ(redOf(3), 1) << "too far from the wall";
  tint.ClearTintColors();
  EXPECT_EQ(crowd.Spectators()[2].light, Color::White);
}

}  // namespace
}  // namespace presentation
