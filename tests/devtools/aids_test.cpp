/*
 * Tries out the developer aids on small scenes: shifting vertex colours, failing on purpose,
 * placing goals and lighting up skill icons. Most tests build scene objects, advance frames by
 * hand, as the aids do part of their work per frame, and then read the result from meshes, the log
 * or the scene. The colour conversion is also tested by itself, without a scene.
 */
#include "devtools/aids/champion_skill_tester.h"
#include "devtools/aids/crash_tester.h"
#include "devtools/aids/football_goals.h"
#include "devtools/aids/vertex_color_adjust.h"
#include "devtools/menu/option.h"
#include "engine/core/engine_test.h"
#include "engine/core/log.h"
#include "engine/core/scene.h"
#include "engine/render/renderer.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "match/model/football_court.h"
#include "presentation/hud/skills/skill_icon.h"
#include "ui/art/icons.h"

namespace devtools {
namespace {

using core::Color;
using core::SceneObject;

struct AidsTest : core::EngineTest {};

// One vertex with one colour is enough, since ColorOf reads only the first colour of the mesh.
SceneObject& AddPainted(std::string name, core::Transform* parent, Color color) {
  const auto mesh = std::make_shared<render::Mesh>();
  mesh->vertices.resize(1);
  mesh->colors = {color};
  SceneObject& object = SceneObject::Create(std::move(name), parent);
  object.Add<render::MeshFilter>(mesh);
  return object;
}
Color ColorOf(const SceneObject& object) { return object.Get<render::MeshFilter>()->SharedMesh()->colors[0]; }

TEST_F(AidsTest, ColoursShiftBelowAnObjectExceptWhereOthersAdjustThem) {
  const Color red{1, 0, 0, 0.5f}, green{0, 1, 0, 0.5f}, blue{0, 0, 1, 0.5f};
  SceneObject& stand = AddPainted("Stand", nullptr, red);
  SceneObject& seat = AddPainted("Seat", &stand.GetTransform(), green);
  auto& whole = stand.Add<VertexColorAdjust>();
  // Turning by 120 degrees takes red to green and, on the child below, green to blue. Alpha stays
  // at 0.5.
  whole.Hue = 120;
  core::Frame::Step();
  EXPECT_EQ(ColorOf(stand), green);
  EXPECT_EQ(ColorOf(seat), blue);

  // From here on the seat has its own adjuster, and the one on its parent no longer reaches it.
  auto& part = seat.Add<VertexColorAdjust>();
  EXPECT_EQ(ColorOf(seat), green) << "it begins with the seat's own";
  part.Brightness = 0.5f;
  // The hue is applied to the original colour, not to the last result: red turned by 240 is blue,
  // whereas the green now shown would turn back to red.
  whole.Hue = 240;
  core::Frame::Step();
  EXPECT_EQ(ColorOf(stand), blue);
  EXPECT_EQ(ColorOf(seat), (Color{0, 0.5f, 0, 0.5f}));

  // Removing the adjusters brings back the original colours at once, without another frame.
  stand.Remove(whole);
  seat.Remove(part);
  EXPECT_EQ(ColorOf(stand), red);
  EXPECT_EQ(ColorOf(seat), green);
}

TEST(VertexColorAdjust, ComesBackFromEveryHue) {
  // Black and white have no hue, the third colour has two equal channels, and the rest have red or
  // blue greatest with the other two channels in either order.
  for (const Color color : {Color::Black, Color::White, Color{0.2f, 0.4f, 0.4f}, Color{0.5f, 0.1f, 0.3f},
                            Color{0.5f, 0.3f, 0.1f}, Color{0.1f, 0.3f, 0.5f}, Color{0.3f, 0.1f, 0.5f}}) {
    const Color back = VertexColorAdjust::HSVtoRGB(VertexColorAdjust::RGBtoHSV(color));
    for (float Color::*channel : {&Color::r, &Color::g, &Color::b})
      EXPECT_NEAR(back.*channel, color.*channel, 1e-6f) << color.Hex();
  }
  // Wrapping 400 round to 40 would give a green of about 0.67; a green of 0 shows that the hue is
  // held to the end of the circle.
  const Color beyond = VertexColorAdjust::HSVtoRGB({400, 1, 1});
  EXPECT_EQ(beyond.r, 1) << "the last part of the circle, not the first";
  EXPECT_EQ(beyond.g, 0);
}

TEST_F(AidsTest, ACrashTesterFailsInItsFirstFrameAndThenInEvery61st) {
  const logging::Capture log;
  auto& tester = SceneObject::Create("Tester").Add<FirebaseCrashTester>();
  // If both are set, only the first has an effect.
  tester.ForceException = tester.RecordExceptionShouldNotCrash = true;
  // The counts add up: frame 1 fails, the next 60 are quiet, and frame 62, which is 61 after the
  // first, fails again.
  for (const auto& [frames, failures] : {std::pair{1, 1u}, {60, 1u}, {1, 2u}}) {
    core::Frame::Step(0.01, frames);
    EXPECT_EQ(log.Lines().size(), failures);
  }
}

TEST_F(AidsTest, GoalsStandOnBothLinesUntilTheyAreTakenAway) {
  FootballGoals goals;
  goals.SpawnFootballGoals({.CourtRect = {-5, -12, 10, 22}, .GoalBounds = {-2, 2}});
  std::vector<float> lines;
  for (const SceneObject* object : core::Scene::AllObjects()) {
    lines.push_back(object->GetTransform().Position().z);
    EXPECT_FLOAT_EQ(object->Get<render::MeshFilter>()->SharedMesh()->bounds.extents.x, 2);
  }
  // The court starts at -12 and is 22 long, so its far line is at -12 + 22 = 10. The goal there
  // comes first.
  EXPECT_EQ(lines, (std::vector<float>{10, -12}));
  EXPECT_TRUE(goals.HasSpawnedGoals());
  core::Frame::Step();  // the goals vanish, because no match is running
  EXPECT_FALSE(goals.HasSpawnedGoals());
  EXPECT_TRUE(core::Scene::AllObjects().empty());
}

TEST_F(AidsTest, SkillIconsLightUpEachWithAnotherSkill) {
  ui::art::ProvideIcons();
  core::Transform& canvas = ui::Canvas::Create("Canvas", 0).GetTransform();
  std::vector<presentation::SkillIcon*> icons;
  for (int i = 0; i < 10; ++i) icons.push_back(&presentation::SkillIcon::Create(canvas, "Icon", "lucky"));
  // Counts the different pictures among icons that are lit or about to be. The picture is the
  // second image below each icon.
  const auto signs = [&] {
    std::set<const ui::Sprite*> shown;
    for (const auto* icon : icons)
      if (icon->IsActiveOrPending())
        shown.insert(icon->GetObject().GetAllInChildren<ui::Image>().at(1)->sprite.get());
    return shown.size();
  };
  ChampionSkillTester::FireOnMulti();
  // Ten icons show only eight different pictures, so the count is below the number of icons.
  EXPECT_EQ(signs(), 8u);
  ChampionSkillTester::FireOn();
  // One shared picture now; the last icon is checked as well, so the result does not rest on the
  // first icon alone.
  EXPECT_EQ(signs(), 1u);
  EXPECT_TRUE(icons.back()->IsActiveOrPending());
  ChampionSkillTester::FireReady();
  EXPECT_EQ(signs(), 0u);
}

}  // namespace
}  // namespace devtools
