/*
 * Checks how the aim of a stroke is changed by luck and how it chooses the spin. Aim sets a
 * contact and a stroke with its target and landing point, then steps the world, and the tests read
 * the player's components. They hold references to these components across steps, so they see the
 * values that the systems write. Strokes differ by their seed, which makes the many draws
 * repeatable.
 */
#include "match/model/components/character_lucky_component.h"
#include "match/model/components/character_lucky_visual_component.h"
#include "match/model/components/pending_character_spin_buff_component.h"
#include "match/model/components/stroke_info_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/components/stroke_seed_component.h"
#include "match/model/spin_type.h"
#include "match/rules/skills/skills_world.h"

namespace match::testing {
namespace {

class AimSkillsTest : public ::testing::Test {
 protected:
  void Aim(core::Vector3 target, core::Vector3 landing) {
    player.ReplaceStrokeContact(20, 20, kContact, StrokeType::Forehand, {}, false);
    // The velocity {1, 2, 3} is arbitrary. After a second chance the test below expects one that
    // reaches the new landing point in the 1 second given here.
    player.ReplaceStrokeInfo({}, 0, 0, 1, {1, 2, 3}, 1, 1, 1, target, landing);
    world.Step();
  }
  static AttributesWrapper SkilledPlayer() {
    AttributesWrapper attributes = AveragePlayer();
    attributes.CharacterSkills->Lucky.Probability = 0.5f;
    SpinAttributes& spin = attributes.CharacterSkills->Spin;
    spin.SpinChance = 1;
    spin.TopspinBounceHeightFactor = 1.3f;
    spin.BackspinBounceSpeedFactor = 0.6f;
    return attributes;
  }

  static constexpr core::Vector3 kContact{0, 1, -11};
  SkillsWorld world{"LuckySystem", "CharacterSpinAimGateSystem", "CharacterSkillsBuffSystems"};
  GameEntity& player = world.AddPlayer(1, {0, 0, -10}, SkilledPlayer());
};

TEST_F(AimSkillsTest, ALuckyPlayersStrokeNearTheLineGetsASecondChance) {
  const core::Rect inbounds = world.rules->GetRallyInboundsRect(Team::A);
  GameStateEntity& area = world.contexts.gameState.CreateEntity();
  area.AddInboundsArea(1);
  area.AddRect(inbounds);
  player.ReplaceRandomPolarInputType(false, 0, 0.5f, 0, 0);
  // The target is 0.3 inside the line and the landing 0.5 beyond it, which is the case that luck
  // can help with.
  const core::Vector3 target{0, 0, inbounds.YMax() - 0.3f}, out{0, 0, inbounds.YMax() + 0.5f};
  CharacterLuckyComponent& lucky = player.characterLucky();

  Aim(target, target);  // lands in anyway
  // This one lands out as well, but the aim is in the middle of the court, too far from the line
  // for a second chance.
  Aim({0, 0, inbounds.Center().y}, out);
  EXPECT_EQ(lucky.RandomCount, 0);

  int32_t failed = 0, saved = 0;
  for (int32_t stroke = 0; stroke < 200; ++stroke) {
    // A new seed makes each pass a different stroke, and resetting the component below forgets the
    // draws of the pass before.
    player.strokeSeed().StrokeSeed += 2;
    lucky = {0.5f, false, 0};
    Aim(target, out);
    const StrokeInfoComponent& info = player.strokeInfo();
    // A single draw means that luck was refused at once, and the landing stays out. With a
    // probability of 0.5 that is about 100 of the 200 strokes. When luck is granted, three more
    // draws follow, which makes 4.
    if (lucky.RandomCount == 1) {
      ++failed;
      EXPECT_EQ(info.RandomPosition, out);
      Aim(target, out);  // swiping again gives no further chance
      EXPECT_EQ(lucky.RandomCount, 1);
      continue;
    }
    EXPECT_EQ(lucky.RandomCount, 4);
    EXPECT_LE(core::Distance(info.RandomPosition, target), 1);
    const core::Vector3 landing = world.config->TrajectoryMath->WorldSpacePositionAtTime(
        *world.config->WorldConstants, kContact, info.StrokeVelocity, 1, false);
    EXPECT_LT(core::Distance(landing, info.RandomPosition), 0.01f);
    if (lucky.Triggered) ++saved;
    // A second chance can miss too. It counts as triggered unless the new landing is also out.
    EXPECT_TRUE(lucky.Triggered || !inbounds.Contains({landing.x, landing.z}));
  }
  EXPECT_NEAR(failed, 100, 30);
  EXPECT_GT(saved, 50);
}

TEST_F(AimSkillsTest, LuckHoldsWithTheSameDrawsUntilItIsNotNeeded) {
  const core::Rect inbounds = world.rules->GetRallyInboundsRect(Team::A);
  GameStateEntity& area = world.contexts.gameState.CreateEntity();
  area.AddInboundsArea(1);
  area.AddRect(inbounds);
  player.ReplaceRandomPolarInputType(false, 0, 0.2f, 0, 0);
  const core::Vector3 target{0, 0, inbounds.YMax() - 0.39f}, out{0, 0, inbounds.YMax() + 0.5f};
  CharacterLuckyComponent& lucky = player.characterLucky();
  lucky.Probability = 1;
  Aim(target, out);
  ASSERT_TRUE(lucky.Triggered);
  const core::Vector3 landing = player.strokeInfo().RandomPosition;
  Aim(target, out);
  EXPECT_EQ(player.strokeInfo().RandomPosition, landing);
  // Still 4 and not 8: aiming again keeps the result and doesn't draw anew.
  EXPECT_EQ(lucky.RandomCount, 4);

  // The effect is shown only after the server has had time to object.
  GameEntity& ball = world.AddBall(1, kContact, {0, 4, 20});
  ball.isLandInbounds(true);
  ball.ball().ParametricTime = 0.2f;
  player.isStroker(true);
  world.Step();
  EXPECT_FALSE(player.characterLuckyVisual().Active);
  // At 0.2 the effect is still hidden, at 0.25 it shows, so the delay ends somewhere between the
  // two or at the latter.
  ball.ball().ParametricTime = 0.25f;
  world.Step();
  EXPECT_TRUE(player.characterLuckyVisual().Active);
  player.isStroker(false);

  // A stroke that lands in by itself needs no luck, so the trigger, the draws and the effect are
  // all reset.
  Aim(target, target);
  EXPECT_FALSE(lucky.Triggered || player.characterLuckyVisual().Active);
  EXPECT_EQ(lucky.RandomCount, 0);
}

TEST_F(AimSkillsTest, ShortBallsGetBackspinLongOnesTopspin) {
  const float serviceLine = world.rules->GetServeInboundsRect(0, 0, Team::A).YMax();
  // The nines are values that no skill here has, so the factors checked below must have been
  // written by the system.
  player.AddPendingCharacterSpinBuff(SpinType::Topspin, 9, 9, 9);
  const PendingCharacterSpinBuffComponent& spin = player.pendingCharacterSpinBuff();
  // A target exactly on the service line still counts as short; 0.1 beyond it is long.
  Aim({0, 0, serviceLine}, {});
  EXPECT_EQ(spin.Type, SpinType::Backspin);
  EXPECT_EQ(spin.BounceSpeedFactor, 0.6f);
  Aim({0, 0, serviceLine + 0.1f}, {});
  EXPECT_EQ(spin.Type, SpinType::Topspin);
  EXPECT_EQ(spin.BounceHeightFactor, 1.3f);

  // Bots don't aim before they strike, so their strokes decide. This bot can't do backspin.
  player.RemoveStrokeInfo();
  player.ReplaceCharacterSpinSkill(1, 1.3f, 1, 1, 1, 1, 1, 0);
  const auto strike = [&] {
    world.Input().AddStrokeInput(1, 1, {1, {}, {0, 0, 2}, 1, {}, 0, 0, 1, 1, 1});
    world.Step();
  };
  strike();
  // The player isn't a bot yet, so the strike changes nothing and the topspin of the last aim
  // remains.
  EXPECT_EQ(spin.Type, SpinType::Topspin);
  player.AddBot(1);
  strike();
  // The target at z 2 is short and asks for backspin, which this bot lacks. It gets no spin and a
  // neutral factor of 1, rather than keeping the topspin.
  EXPECT_EQ(spin.Type, SpinType::None);
  EXPECT_EQ(spin.BounceHeightFactor, 1);
}

}  // namespace
}  // namespace match::testing
