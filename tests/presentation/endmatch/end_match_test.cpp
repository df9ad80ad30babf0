/*
 * Checks the ceremony after a match: the camera's way from the match to the winner, and what must
 * not be in the picture. A test makes a winner and a character camera for him, then an
 * EndMatchCamera, calls Setup with the winner and the match's camera, and starts the cinematic.
 * From there time runs in short frames and the result is judged through the victory camera's
 * viewport. One test at the end covers the dissolving of images.
 */
#include "assets/characters/look.h"
#include "engine/animation/animator.h"
#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/render/rig/virtual_camera.h"
#include "engine/ui/image.h"
#include "presentation/camera/gameplay_camera.h"
#include "presentation/characters/character_gameplay_visual.h"
#include "presentation/effects/line_referee_visual.h"
#include "presentation/endmatch/dissolve_animation_controller.h"
#include "presentation/endmatch/end_match_camera.h"
#include "presentation/endmatch/end_match_character_camera.h"
#include "presentation/gameplay_assets_factory.h"

namespace presentation {
namespace {

using core::SceneObject;

struct EndMatchTest : core::EngineTest {
  // Uses many short frames instead of one long one, so that blends and animations pass through
  // their stages as in a real match. Run(0.05f) is exactly one frame.
  static void Run(float seconds) {
    for (float t = 0; t < seconds; t += 0.05f) core::Frame::Step(0.05);
  }
};

TEST_F(EndMatchTest, TheCameraLooksAtTheWinnersBodyUntilTheCeremonyEnds) {
  auto& visual = CharacterGameplayVisual::Create(assets::Look(), 7, nullptr);
  auto& camera = EndMatchCharacterCamera::Create(visual, core::Vector3::Forward);
  const core::Transform& target = *camera.FirstCamera().lookAt;
  const core::Transform& hips = *visual.Animator().bones[size_t(animation::HumanBone::Hips)];
  // The target starts straight above the hips. If the distance keeps this value while the body
  // moves, the target follows it sideways as well as up and down.
  const float above = target.Position().y - hips.Position().y;
  camera.GetObject().SetActive(true);
  for (int i = 0; i < 5; ++i) {
    Run(0.4f);
    EXPECT_NEAR(Distance(target.Position(), hips.Position()), above, 0.02f);
  }
  Run(2);
  // After about four seconds the target no longer follows the hips but rests at a fixed height.
  EXPECT_EQ(target.LocalPosition().y, 1.15f);
}

TEST_F(EndMatchTest, TheWinnerIsInThePictureAllTheWayThere) {
  auto& winner = CharacterGameplayVisual::Create(assets::Look(), 7, nullptr);
  winner.GetTransform().SetPosition({-6, 0, -12.5f});
  // Made before Setup and the cinematic, which work with the character camera that the winner has
  // by then.
  auto& character = EndMatchCharacterCamera::Create(winner, {0, 0, -1});
  GameplayCamera& match = GameplayAssetsFactory().CreateCamera();
  // Puts the match's camera high behind the winner's end of the court, where the flight to him
  // begins.
  match.Camera().GetTransform().SetPosition({-4.8f, 9.3f, -23.3f});
  match.Camera().GetTransform().SetRotation(core::Quaternion::Euler(21.7f, 0, 0));
  SceneObject& ball = GameplayAssetsFactory().CreateBallVisual();
  EndMatchCamera& camera = EndMatchCamera::Create();
  camera.Setup(winner, winner, match);
  camera.PlayVictoryAnimationCinematic(nullptr, true);
  const core::Transform& body = *character.FirstCamera().lookAt;
  for (float t = 0; t < 1.5f; t += 0.05f) {
    Run(0.05f);
    const core::Vector3 place = camera.VictoryCamera().WorldToViewport(body.Position());
    // Looked at after every frame of the flight, as a good start and end would not show that the
    // winner is lost on the way. Horizontally he may be between 0.15 and 0.85, vertically between
    // 0.1 and 0.9.
    ASSERT_NEAR(place.x, 0.5f, 0.35f) << "after " << t;
    ASSERT_NEAR(place.y, 0.5f, 0.4f) << "after " << t;
  }
  ball.SetActive(true);  // the ongoing match shows its ball again
  // No frame passes in between, so the ball must be hidden at the moment it is activated, not in a
  // later update.
  EXPECT_FALSE(ball.IsActive());

  // The winner is also kept turned to the camera.
  const core::Transform& shown = winner.Animator().GetTransform();
  const core::Vector3 before = shown.Forward();
  // Turns the winner's own object right round, as the match may still do. The visible body has to
  // make up for it: a dot product above 0.99 allows about 8 degrees.
  winner.GetTransform().SetRotation(core::Quaternion::Euler(0, 180, 0) * winner.GetTransform().Rotation());
  Run(0.05f);
  EXPECT_GT(Dot(shown.Forward(), before), 0.99f);
}

TEST_F(EndMatchTest, NoLineRefereeStandsBehindAWinner) {
  auto& winner = CharacterGameplayVisual::Create(assets::Look(), 7, nullptr);
  EndMatchCharacterCamera::Create(winner, {0, 0, -1});
  SceneObject& show = SceneObject::Create("Show");
  const LineRefereeVisual& referees = LineRefereeVisual::Create(show);
  EndMatchCamera& camera = EndMatchCamera::Create();
  camera.Setup(winner, winner, GameplayAssetsFactory().CreateCamera());
  camera.PlayVictoryAnimationCinematic(nullptr, true);
  Run(1);
  // Only the renderers go. The object and the referees' component remain, because the match may
  // still call them, as the last line does.
  EXPECT_TRUE(show.GetAllInChildren<render::Renderer>().empty()) << "their chairs, too";
  EXPECT_TRUE(show.IsActive());  // the object also holds other parts of the match
  referees.RunInAnimation();     // must not fail, as the match goes on
}

TEST_F(EndMatchTest, NoNetStandsBeforeAWinnerWhoCameForward) {
  // Height of the net's upper edge, which stands at z = 0.
  constexpr float tape = 1;
  // The winner stands beyond the net while the match's camera looks from the other end, so the
  // flight has to cross the net or pass above it.
  for (const float z : {2.f, 3.f, 4.f, 5.f, 6.f}) {
    SCOPED_TRACE(z);
    auto& winner = CharacterGameplayVisual::Create(assets::Look(), 7, nullptr);
    winner.GetTransform().SetPosition({1, 0, z});
    EndMatchCharacterCamera::Create(winner, {0, 0, -1});
    GameplayCamera& match = GameplayAssetsFactory().CreateCamera();
    match.Camera().GetTransform().SetPosition({0, 9.3f, -23.3f});
    EndMatchCamera& camera = EndMatchCamera::Create();
    camera.Setup(winner, winner, match);
    camera.PlayVictoryAnimationCinematic(nullptr, true);
    // The flight itself isn't judged here; the four looks that follow come about 1.5 to 2.4 s
    // after the start.
    Run(1.2f);
    for (int i = 0; i < 4; ++i) {
      Run(0.3f);
      const core::Vector3 eye = camera.VictoryCamera().GetTransform().Position();
      const core::Vector3 net = camera.VictoryCamera().WorldToViewport({eye.x, tape, 0});
      // The edge is either behind the camera, with a negative z, or in the lowest quarter of the
      // picture, where it doesn't cover the winner.
      EXPECT_TRUE(net.z < 0 || net.y < 0.25f) << net.y << " " << eye.z;
    }
    // Removes this winner and camera, so that the next distance starts without those of the last.
    camera.GetObject().Destroy();
    winner.GetObject().Destroy();
  }
}

TEST_F(EndMatchTest, AnotherImageDissolvesFromTheNextFrame) {
  auto& dissolve = SceneObject::Create("Dissolve").Add<DissolveAnimationController>();
  const auto image = [] {
    auto& made = SceneObject::Create("Image").Add<ui::Image>();
    // Each image needs a material of its own, or both would share one threshold and the test could
    // tell nothing.
    made.material = std::make_shared<render::Material>();
    return &made;
  };
  const ui::Image *first = image(), *second = image();
  const auto gone = [](const ui::Image* one) { return one->material->GetFloat("_DissolveThreshold"); };
  dissolve.imageObject = &first->GetObject();
  dissolve.DissolveValue = 0.3f;
  Run(0.05f);
  dissolve.imageObject = &second->GetObject();
  dissolve.DissolveValue = 0.6f;
  Run(0.05f);
  // The first image keeps its last value: after the change the controller writes to the new image
  // only.
  EXPECT_EQ(gone(first), 0.3f);
  EXPECT_EQ(gone(second), 0.6f);
}

}  // namespace
}  // namespace presentation
