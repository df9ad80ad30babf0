/*
 * Sets parameters on a CharacterGameplayVisual and checks what they do to its animator, events and
 * particles. Some results depend on how the character really moves, so Walk shifts its transform
 * and steps a frame each time, which gives the visual a speed to measure. Events are counted or
 * written into a string, so that repeated calls can be told from single ones.
 */
#include "presentation/characters/character_gameplay_visual.h"

#include "assets/characters/look.h"
#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"
#include "engine/render/particles.h"
#include "presentation/gameplay_assets_factory.h"

namespace presentation {
namespace {

using Player = AnimatorHash::Player;
using core::SceneObject;
using core::Vector3;

struct CharacterGameplayVisualTest : core::EngineTest {
  // The 7 is the player's number, which comes back as an argument of the step event.
  static CharacterGameplayVisual& Create(bool leftHanded = false) {
    assets::Look look;
    look.LeftHanded = leftHanded;
    return CharacterGameplayVisual::Create(look, 7, nullptr);
  }
  static void Walk(CharacterGameplayVisual& visual, Vector3 speed, double seconds, int frames = 1) {
    for (; frames > 0; --frames) {
      visual.GetTransform().SetPosition(visual.GetTransform().Position() + speed * float(seconds));
      core::Frame::Step(seconds);
    }
  }
};

TEST_F(CharacterGameplayVisualTest, LegsMoveAsFastAsTheCharacterReallyDoes) {
  for (const int rate : {8, 20, 60}) {  // frames a second
    SCOPED_TRACE(rate);
    auto &right = Create(), &left = Create(true);
    for (auto* visual : {&right, &left}) {
      // The division rounds the number of frames up: 8 frames a second give one frame, 20 give two
      // and 60 give six. The velocity (3, 0, 4) has a length of 5.
      Walk(*visual, {3, 0, 4}, 1.0 / rate, (rate + 9) / 10);  // 0.1 s, or one frame
      visual->SetRunSpeed(5, false);
      visual->SetSideWalkSpeed(6, Vector3::Right);
      // The real speed of 5 over the run speed of 5 gives 1, and running backwards turns the sign.
      // The side walk speed has no say until side stepping is switched on.
      EXPECT_NEAR(visual->MovementSpeed(), 1, 1e-3);
      visual->SetRunSpeed(5, true);
      EXPECT_NEAR(visual->MovementSpeed(), -1, 1e-3);
      visual->SetSideStepping(true);
    }
    // Sideways only the x part counts, and 3 over 6 gives 0.5. Left-handed characters are
    // mirrored, which turns the sign.
    EXPECT_NEAR(right.MovementSpeed(), 0.5, 1e-3);
    EXPECT_NEAR(left.MovementSpeed(), -0.5, 1e-3);
  }
}

TEST_F(CharacterGameplayVisualTest, AResetKeepsOnlyTheHandedness) {
  auto& visual = Create(true);
  visual.SetSwing(true);
  visual.SetStamina(0.3f);
  EXPECT_FLOAT_EQ(visual.Animator().GetLayerWeight(AnimatorHash::AdditiveLayer), 0.5f);
  visual.ResetAnimatorParameters();
  EXPECT_FALSE(visual.GetSwing());
  EXPECT_FLOAT_EQ(visual.Animator().GetFloat(Player::Stamina), 1);
  EXPECT_TRUE(visual.GetLeftHanded());
  // Set after the reset, the direction still arrives with its sign turned, so the mirroring of
  // left-handed characters outlasts it.
  visual.SetLookDirection(0.5f);
  EXPECT_FLOAT_EQ(visual.Animator().GetFloat(Player::LookDirection), -0.5f);
}

TEST_F(CharacterGameplayVisualTest, TellsOfEachStep) {
  auto& visual = Create();
  int steps = 0;
  const auto connection = visual.StepEvent.Add([&](SceneObject& who, int player) {
    EXPECT_EQ(&who, &visual.GetObject());
    EXPECT_EQ(player, 7);
    ++steps;
  });
  visual.SetInGame(false);
  visual.SetMoving(true);
  visual.SetRunning(true);
  for (int i = 0; i < 60; ++i) {
    Walk(visual, {0, 0, 4.75f}, 1 / 60.0);
    visual.SetRunSpeed(4.75f, false);
  }
  // One second at 4.75 units, with a step for each 0.7, makes about 6.8 steps, so 6 or 7 will
  // pass.
  EXPECT_NEAR(steps, 4.75 / 0.7, 1);
}

TEST_F(CharacterGameplayVisualTest, AnEnergyDrinkIsHeardOnceFromItsBeginningToItsEnd) {
  auto& visual = Create();
  std::string heard;
  const auto connection =
      visual.EnergyDrinkEvent.Add([&](SceneObject&, bool starts) { heard += starts ? '+' : '-'; });
  visual.SetEnergyDrinkVisualStamina(5, 1);  // without effects, nothing is heard
  visual.SetEnergyDrinkVisualStamina(0, 0);

  GameplayAssetsFactory().AddEnergyDrinkEffects(visual);
  const auto playing = [&] {
    return std::ranges::count_if(visual.GetObject().GetAllInChildren<render::ParticleSystem>(),
                                 &render::ParticleSystem::IsPlaying);
  };
  EXPECT_EQ(playing(), 0);
  visual.SetEnergyDrinkVisualStamina(5, 1);
  // A burst and a lasting effect start together, and only the lasting one still plays a second
  // later.
  EXPECT_EQ(playing(), 2);
  core::Frame::Step(1);  // the burst is over
  EXPECT_EQ(playing(), 1);
  // A stamina of 3 goes on without a new sound, the first 0 ends the drink, and the second 0 must
  // not end it again.
  for (const float stamina : {3.f, 0.f, 0.f}) visual.SetEnergyDrinkVisualStamina(stamina, 1);
  EXPECT_EQ(heard, "+-");
  EXPECT_EQ(playing(), 0);
}

TEST_F(CharacterGameplayVisualTest, AnIndicatorFillsWithItsStacks) {
  auto& visual = Create();
  auto& indicator = SceneObject::Create("Indicator");
  for (int i = 0; i < 5; ++i) SceneObject::Create("Part", &indicator.GetTransform());
  auto& particles = SceneObject::Create("Wisp").Add<render::ParticleSystem>();
  particles.size = 2;
  auto& trail = SceneObject::Create("Trail");
  for (int i = 0; i < 3; ++i)
    SceneObject::Create("Hand", &trail.GetTransform()).Add<render::ParticleSystem>().Stop();
  // One particle system serves in four roles here, as only its size is looked at later.
  visual.SetSignatureMoveParticles(particles, particles, particles, trail, particles, &indicator);
  // The expected counts match five parts times stacks over the most, rounded up and at least one:
  // 3 of 10 gives 1.5 and so 2, while 0 of 100 still gives 1. The counts also fall between rows,
  // so parts must be switched off again.
  for (const auto& [most, stacks, lit] :
       {std::tuple(5, 1, 1), {5, 4, 4}, {5, 5, 5}, {10, 3, 2}, {100, 0, 1}, {3, 2, 4}}) {
    visual.SignatureMovePlayIndicator(most, stacks);
    int shining = 0;
    for (core::Transform& part : indicator.GetTransform().Children()) shining += part.GetObject().IsActive();
    EXPECT_EQ(shining, lit) << stacks << " of " << most;
  }
  // Of five stacks, each adds 0.45 to the size, from 0.7 at one to 1.6 at three. More stacks than
  // the most, as 9 of 1, are held at 2.5.
  for (const auto& [most, stacks, size] : {std::tuple(1, 9, 2.5f), {5, 1, 0.7f}, {5, 3, 1.6f}}) {
    visual.SignatureMoveScaleWisp(most, stacks);
    EXPECT_FLOAT_EQ(particles.size.to, size) << stacks << " of " << most;
  }
  visual.SignatureMovePlayTrail(10, 3);
  const auto hands = trail.GetAllInChildren<render::ParticleSystem>();
  EXPECT_TRUE(hands[0]->IsPlaying() && hands[1]->IsPlaying() && !hands[2]->IsPlaying());
}

}  // namespace
}  // namespace presentation
