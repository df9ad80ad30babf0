/*
 * Checks which joints of a player's visual the effects of a signature move hang on, and what an
 * unknown move gets. GetConfig works from the state of the visual at the time of the call, so a
 * change of handedness shows in a configuration that is asked for afterwards.
 */
#include "presentation/signature_moves/signature_move_effects.h"

#include "assets/characters/look.h"
#include "engine/core/engine_test.h"
#include "engine/core/log.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {
namespace {

using SignatureMoveEffectsTest = core::EngineTest;
using Effects = SignatureMoveItemAssetFactoryConfig;

TEST_F(SignatureMoveEffectsTest, SitWhereTheMoveShows) {
  auto& visual = CharacterGameplayVisual::Create({}, 1, nullptr);
  const Effects agile = Effects::GetConfig(visual, match::SignatureMoveType::NetRusher);
  EXPECT_EQ(agile.WispTransform, &visual.RootJoint());
  EXPECT_EQ(agile.TrailTransform, &visual.RootJoint());
  const Effects strong = Effects::GetConfig(visual, match::SignatureMoveType::StrongArm);
  EXPECT_EQ(strong.WispTransform, &visual.HipJoint());
  EXPECT_EQ(strong.TrailTransform, &visual.RightHandJoint());
  visual.SetLeftHanded(true);
  EXPECT_EQ(Effects::GetConfig(visual, match::SignatureMoveType::StrongArm).TrailTransform,
            &visual.LeftHandJoint());

  logging::Capture log;
  // The unknown move is expected to look like StrongArm and to leave exactly one line in the log,
  // so the fallback isn't silent.
  const Effects unknown = Effects::GetConfig(visual, static_cast<match::SignatureMoveType>(28));
  EXPECT_EQ(unknown.WispPrefabString, strong.WispPrefabString);
  EXPECT_EQ(log.Lines().size(), 1u);
}

}  // namespace
}  // namespace presentation
