/*
 * Checks how a target on the court changes colour when hit, how it disappears and when its points
 * can be read. The tests build targets through the assets factory, set them up with parameters and
 * let frames pass, because colours, fading and callbacks depend on elapsed time.
 */
#include "presentation/aim/ground_target_visual.h"

#include "assets/procedural/court.h"
#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "engine/render/text.h"
#include "presentation/gameplay_assets_factory.h"

namespace presentation {
namespace {

using core::Color;
using match::GroundTargetParameters;

// The colours differ only in their red part, so a failed comparison shows which of the six was on
// screen.
constexpr Color kNormal{0.1f, 0, 0}, kHit{0.2f, 0, 0}, kFirst{0.3f, 0, 0}, kSecond{0.4f, 0, 0},
    kFirstHit{0.5f, 0, 0}, kSecondHit{0.6f, 0, 0};

struct GroundTargetTest : core::EngineTest {
  GroundTargetVisual& Create(int32_t points) {
    GroundTargetParameters parameters(points, {0, 0}, {0.5f, 0.5f}, match::GroundBorder::All,
                                      {.NormalColor = kNormal,
                                       .HitColor = kHit,
                                       .NormalColorCycle = {kFirst, kSecond},
                                       .HitColorCycle = {kFirstHit, kSecondHit}},
                                      match::PointsSizeCategory::MidSize, {}, false);
    GroundTargetVisual& target = GameplayAssetsFactory().CreateGroundTarget();
    target.SetupWithParameters(parameters);
    return target;
  }
  static void Run(double seconds) {
    for (double time = 0; time < seconds; time += 1 / 60.0) core::Frame::Step(1 / 60.0);
  }
};

TEST_F(GroundTargetTest, EachHitLeadsToTheNextColours) {
  GroundTargetVisual& target = Create(25);
  EXPECT_EQ(target.GetObject().GetInChildren<render::TextRenderer>()->text, "25");
  int ended = 0;
  // Each pair is the colour during the highlight and the one after it. The third round returns to
  // kFirst, which shows that the cycle of two wraps around.
  for (const auto& [hit, normal] : {std::pair(kHit, kFirst), {kFirstHit, kSecond}, {kSecondHit, kFirst}}) {
    target.PlayHighlight([&] { ++ended; });
    Run(0.25);
    EXPECT_EQ(target.FillColor(), hit);
    Run(0.35);
    EXPECT_EQ(target.FillColor(), normal);
  }
  EXPECT_EQ(ended, 3);
}

TEST_F(GroundTargetTest, FadesAwayOnceAndALittleLaterWhenItWasJustHit) {
  EXPECT_EQ(Create(0).GetObject().GetInChildren<render::TextRenderer>(), nullptr);
  const core::Ref<GroundTargetVisual> plain = &Create(10), hit = &Create(10);
  // Destroying the target must drop this callback, even though the highlight has already begun.
  hit->PlayHighlight([] { FAIL() << "it is gone by then"; });
  plain->Destroy();
  hit->Destroy();
  // A second call must neither fail nor start the fade again.
  hit->Destroy();
  Run(0.3);
  EXPECT_FALSE(plain);
  EXPECT_TRUE(hit);
  Run(0.5);
  EXPECT_FALSE(hit);
}

TEST_F(GroundTargetTest, ItsPointsAreHiddenWhereNobodyCouldReadThem) {
  using View = assets::MatchView;
  core::SceneObject& eye = core::SceneObject::Create("Camera");
  eye.tag = "MainCamera";
  eye.GetTransform().SetPosition(View::Eye);
  eye.GetTransform().SetRotation(core::Quaternion::Euler(View::Pitch, View::Yaw, 0));
  eye.Add<render::Camera>().fieldOfView = View::FieldOfView;
  // These are near and far edges on the court: a depth of 0.4 is readable, while depths of 0.2 and
  // 0.1 are not.
  for (const auto& [from, to, isShown] :
       {std::tuple(0.6f, 1.f, true), {0.f, 0.2f, false}, {0.9f, 1.f, false}}) {
    GroundTargetVisual& target = GameplayAssetsFactory().CreateGroundTarget();
    target.SetupWithParameters(
        {150, {0.2f, from}, {0.8f, to}, {}, {}, match::PointsSizeCategory::SmallSize, {}, false});
    core::Frame::Step();
    // Hidden text is inactive, so without this flag the search would miss it and the next line
    // would read a null pointer.
    const auto* points = target.GetObject().GetInChildren<render::TextRenderer>(core::Including::Inactive);
    EXPECT_EQ(points->GetObject().IsActive(), isShown) << "from " << from;
  }
}

}  // namespace
}  // namespace presentation
