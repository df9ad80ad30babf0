/*
 * Checks which skill the display shows when a player has several. A fake display turns each call
 * into a word with a plus or a minus, and the test compares the words of one step. Components are
 * added from the lowest to the highest precedence and none is taken away, so each new group has to
 * silence those before it.
 */
#include "match/rules/skills/character_skills_visual_system.h"

#include "match/model/spin_type.h"
#include "match/rules/skills/gameplay_character_skills_hud_view_controller.h"
#include "match/rules/skills/skills_world.h"

namespace match::testing {
namespace {

class FakeHud : public presentation::IGameplayCharacterSkillsHUDViewController {
 public:
  // A plus here means that the rally number given to the skill at the end of the test has arrived.
  void ActivateRandom(const RandomBuffStats&, int32_t rally) override { Note("random", rally == 3); }
  void SetSpeedHandicapActive(bool active) override { Note("speed", active); }
  void SetStartingStrokesActive(bool active) override { Note("starting", active); }
  void SetLuckyActive(bool active) override { Note("lucky", active); }
  void SetTopspinActive(bool active) override { Note("topspin", active); }
  void SetBackspinActive(bool active) override { Note("backspin", active); }
  void SetCriticalActive(bool active) override { Note("critical", active); }
  void SetForehandCounterActive(bool active) override { Note("forehand", active); }
  void SetBackhandCounterActive(bool active) override { Note("backhand", active); }
  void SetServeCounterActive(bool active) override { Note("serve", active); }
  void SetStaminaFreezeActive(bool active) override { Note("freeze", active); }
  void SetLongCatchActive(bool active) override { Note("long", active); }
  void SetQuickCatchActive(bool active) override { Note("quick", active); }

  std::string Shown;

 private:
  void Note(const char* skill, bool active) { Shown += std::string(skill) + (active ? "+ " : "- "); }
};

TEST(CharacterSkillsVisualSystemTest, ShowsTheFirstSkillOfEachPlayer) {
  SkillsWorld world{"CharacterSkillsVisualSystem"};
  const auto home = std::make_shared<FakeHud>(), guest = std::make_shared<FakeHud>();
  world.contexts.game.CreateEntity().AddCharacterSkillsHUDViewController(home, guest);
  AttributesWrapper attributes = AveragePlayer();
  attributes.CharacterSkills->Catch = {true, true};
  GameEntity& player = world.AddPlayer(1, {0, 0, -10}, attributes);
  player.isHomeTeam(true);
  world.AddPlayer(2, {0, 0, 10});
  const auto shown = [&] {
    // Only the home display is cleared before a step. The guest's text is kept, so the empty
    // string at the end covers the whole test.
    home->Shown.clear();
    world.Step();
    return home->Shown;
  };

  // Each skill that is added here takes precedence over those before.
  world.Swing(player);
  player.AddQuickCatch(1);
  EXPECT_EQ(shown(), "long- quick+ ");
  attributes.CharacterSkills->Counters = {{StrokeType::Forehand, 0.5f, 1, true, false, false}};
  // The buff combines two stroke types, so two counters light up together, while the backhand is
  // switched off explicitly.
  player.AddCharacterCounterBuff(0.5f, StrokeType::Forehand | StrokeType::Service);
  EXPECT_EQ(shown(), "forehand+ backhand- serve+ ");
  player.AddCharacterCriticalSkill(1.2f, 1, 0);
  player.AddCharacterCriticalBuff(1.2f);
  EXPECT_EQ(shown(), "critical+ ");
  player.AddCharacterSpinSkill(1, 2, 2, 2, 2, 2, 2, 0);
  player.AddCharacterSpinBuff(SpinType::Backspin, 1, 1, 1);
  EXPECT_EQ(shown(), "topspin- backspin+ ");
  // Luck is triggered here, but the display stays off, as the test adds no component for the
  // visible effect.
  player.AddCharacterLucky(1, true, 0);
  EXPECT_EQ(shown(), "lucky- ");
  player.AddCharacterStaminaFreezeVisual(true, 9);
  EXPECT_EQ(shown(), "freeze+ ");
  player.AddCharacterStartingStrokesSkill(1, 1, 1, 1, 0, 0, 0, true, 0, 0);
  EXPECT_EQ(shown(), "starting+ ");
  // Having the skill is enough to take the place of the starting strokes, even though it is shown
  // as inactive.
  player.AddCharacterSpeedHandicap(std::make_shared<HandicapCurveAttributes>(0.9f, core::Curve()));
  EXPECT_EQ(shown(), "speed- ");
  player.AddCharacterRandomBuffSkill(nullptr, 1, std::make_shared<RandomBuffStats>(), 3);
  EXPECT_EQ(shown(), "random+ ");
  EXPECT_EQ(guest->Shown, "");
}

}  // namespace
}  // namespace match::testing
