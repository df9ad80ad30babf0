/*
 * Plays the matchmaking cinematic around a character and samples that character for four seconds
 * to learn the order of its preparation and swing. The eye must travel meanwhile yet end near the
 * character, and a second playing must survive the loss of its character.
 */
#include "assets/characters/look.h"
#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "match/simulation/config/gameplay_config.h"
#include "presentation/camera/character_matchmaking_cinematic_controller.h"
#include "presentation/characters/character_gameplay_visual.h"
#include "presentation/presentation_world.h"

namespace presentation {
namespace {

struct MatchmakingCinematicTest : core::EngineTest {};

TEST_F(MatchmakingCinematicTest, GoesAroundACharacterThatSwingsItsRacketOnce) {
  testing::PresentationWorld world({});
  // The pointer shares ownership of the whole configuration but points at the metadata inside it,
  // so the metadata lives as long as the visual holds on to it.
  auto& character = CharacterGameplayVisual::Create(
      {}, 1, std::shared_ptr<const match::AnimationMetadata>(world.config, &world.config->AnimationMetadata));
  character.GetTransform().SetPosition({30, 0, 5});
  auto& cinematic = CharacterMatchmakingCinematicController::Create();
  cinematic.SetCharacter(character);
  cinematic.SetRenderTexture(std::make_shared<render::RenderTarget>(54, 54));
  const core::Transform& eye = cinematic.GetObject().GetInChildren<render::Camera>()->GetTransform();

  cinematic.Play();
  core::Frame::Step();
  const core::Vector3 first = eye.Position();
  std::string seen;  // 'p' while the character prepares, 's' during the swing, '.' otherwise
  for (int frame = 0; frame < 60 * 4; ++frame) {
    core::Frame::Step();
    const char now = character.GetSwing() ? 's' : character.GetPrepare() ? 'p' : '.';
    // Only changes are written down, so 240 frames shrink to ".ps." and a second swing would
    // lengthen the string.
    if (seen.empty() || seen.back() != now) seen += now;
  }
  EXPECT_EQ(seen, ".ps.");
  EXPECT_GT(Distance(first, eye.Position()), 1);
  EXPECT_LT(Distance(eye.Position(), character.GetTransform().Position()), 4);

  cinematic.Play();
  // Nothing is expected afterwards but that a second of frames passes without the character.
  character.GetObject().DestroyNow();
  core::Frame::Step(1 / 60.0, 60);
}

}  // namespace
}  // namespace presentation
