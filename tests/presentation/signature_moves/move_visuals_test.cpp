#include "assets/characters/look.h"
#include "engine/audio/listen.h"
#include "engine/render/particles.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/signature_move_audio_trigger_component.h"
#include "match/model/components/signature_move_vfx_component.h"
#include "match/model/sm_sfx_trigger_type.h"
#include "match/model/sm_sfx_type.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "presentation/characters/character_gameplay_visual.h"
#include "presentation/effects/signature_move_court_highlight_area.h"
#include "presentation/hud/i_gameplay_view_controller.h"
#include "presentation/hud/skills/i_gameplay_signature_move_view_controller.h"
#include "presentation/presentation_world.h"

namespace presentation {
namespace {

using match::SmSfxTriggerType;

struct MoveVisualsTest : core::EngineTest {
  testing::PresentationWorld world{{"CantKeepUpVisualSystem", "TheBastionVisualSystem",
                                    "SignatureMovesVisualSystem", "SignatureMovesAudioSystem"}};
  match::GameEntity& player = world.AddShownPlayer(1, {0, 0, -11});
  CharacterGameplayVisual& visual = CharacterGameplayVisual::Create({}, 1, nullptr);

  MoveVisualsTest() { player.AddCharacterVisual(&visual, 1, core::Vector2{0, 1}); }

  void SetStacks(float stacks) {
    player.ReplaceSignatureMoveTrigger(stacks > 0, stacks);
    world.Step();
  }
  const render::ParticleSystem& Effect(std::string_view name) {
    for (auto* effect :
         visual.GetObject().GetAllInChildren<render::ParticleSystem>(core::Including::Inactive))
      if (effect->GetObject().name == name) return *effect;
    throw core::Error("no effect " + std::string(name));
  }
  SmSfxTriggerType Sound() const { return player.signatureMoveAudioTrigger().SfxTriggerType; }
};

// Moves that only the server can decide on are triggered without a request.
TEST_F(MoveVisualsTest, FollowTheTriggerEvenWithoutARequest) {
  player.AddTheBastion(1.2f, 20);
  SetStacks(1);
  EXPECT_EQ(Sound(), SmSfxTriggerType::Start);
  EXPECT_TRUE(Effect("SMVFX_Power_Hip_Wisps").IsPlaying());
  player.RemoveSignatureMoveAudioTrigger();
  SetStacks(1);
  EXPECT_FALSE(player.hasSignatureMoveAudioTrigger());
  SetStacks(2);
  EXPECT_EQ(Sound(), SmSfxTriggerType::Stack);
  world.gameState.AddEndGame(match::Team::A, {});
  SetStacks(3);
  EXPECT_FALSE(Effect("SMVFX_Power_Hip_Wisps").IsPlaying());
}

TEST_F(MoveVisualsTest, RequestsWaitForTheTriggerAndTicksThatAreRepeatedShowNothing) {
  player.AddCantKeepUp(1.2f, 1.2f, 5, false);
  player.AddSignatureMoveVfx(true, false);
  world.Step();
  EXPECT_TRUE(player.signatureMoveVfx().ShouldTriggerVfx);
  player.AddFastForward(1);
  SetStacks(1);
  EXPECT_FALSE(visual.HasSignatureMoveParticles());
  player.RemoveFastForward();
  SetStacks(1);
  EXPECT_FALSE(player.signatureMoveVfx().ShouldTriggerVfx);
  EXPECT_TRUE(Effect("SMVFX_Trigger_Generic").IsPlaying());
  // Whoever requests the effects also requests the sound.
  EXPECT_FALSE(player.hasSignatureMoveAudioTrigger());
}

TEST_F(MoveVisualsTest, ATargetThatWasHitIsShownUntilTheBallBounces) {
  testing::PresentationWorld match{{"TheTigerVisualSystem"}};
  match::GameEntity& tiger = match.AddShownPlayer(1, {0, 0, -11});
  tiger.AddCharacterVisual(&visual, 1, core::Vector2{0, 1});
  const match::TargetPositions spots{{{1, 8}, 1}};
  tiger.AddTheTiger(std::make_shared<match::TargetPositions>(spots), 1.5f, 1, 0, -1);
  SignatureMoveCourtHighlightArea& court = match.assets.CreateSignatureMoveCourtHighlights();
  match.contexts.game.CreateEntity().AddSignatureMoveCourtHighlight(&court);
  const auto isLit = [&] {
    match.Step();
    return court.GetTransform().Find("Positive")->Find("DynamicTarget")->GetObject().IsActiveSelf();
  };
  EXPECT_TRUE(isLit());
  tiger.AddSignatureMoveTrigger(true, 1);
  tiger.isRallyPlayerStrokeCounted(true);  // the ball flies to the target
  EXPECT_TRUE(isLit());
  match::GameEntity& ball = match.AddBall(1, {0, 1, -11}, {0, 4, 18});
  const float bounce = ball.flightState().Trajectory().TimeTillNthBounce(1);
  ball.AddWarpedParametricTime(0, bounce - 0.01f, 0, 0, 0);
  EXPECT_TRUE(isLit());
  ball.ReplaceWarpedParametricTime(0, bounce + 0.01f, 0, 0, 0);
  EXPECT_FALSE(isLit());
  ball.ReplaceOwner(2);  // the opponent has struck it
  tiger.isRallyPlayerStrokeCounted(false);
  EXPECT_FALSE(isLit());
}

struct MoveScreen : IGameplayViewController {
  bool GameplayLoaded() const override { return isLoaded; }
  void ShowEmoji(int32_t, const std::string&, int32_t, int32_t) override {}
  void ShowSpeech(int32_t, const std::string&, int32_t, int32_t) override {}
  void UpdateEnergyDrinkAmount(bool, int32_t) override {}
  bool isLoaded = false;
};

TEST_F(MoveVisualsTest, BeginOnlyOnceTheMatchIsVisible) {
  const auto screen = std::make_shared<MoveScreen>();
  world.contexts.game.CreateEntity().AddGameplayViewController(screen);
  player.AddTheBastion(1.2f, 20);
  SetStacks(1);
  EXPECT_FALSE(visual.HasSignatureMoveParticles());
  screen->isLoaded = true;
  audio::testing::ExpectSound("SkillAgilityStart", [&] { world.Step(); });
  EXPECT_FALSE(player.hasSignatureMoveAudioTrigger());
  audio::testing::Silence();
}

struct Sign : IGameplaySignatureMoveViewController {
  void DisplaySignatureMove() override { isOn = true; }
  void HideSignatureMove() override { isOn = false; }
  void SetStackCount(int32_t amount, float delaySeconds) override { count = amount, delay = delaySeconds; }
  bool IsSignatureMoveIconActive() const override { return isOn; }
  bool isOn = false;
  int32_t count = 0;
  float delay = 0;
};

TEST_F(MoveVisualsTest, SignsShowStacksOrPercentages) {
  const auto home = std::make_shared<Sign>(), visitor = std::make_shared<Sign>();
  world.contexts.game.CreateEntity().AddSignatureMoveViewController(home, visitor);
  player.isHomeTeam(true);
  SetStacks(2.7f);
  EXPECT_TRUE(home->isOn && !visitor->isOn);
  EXPECT_EQ(home->count, 2);
  player.AddTheBastion(1.2f, 8);
  SetStacks(3);
  EXPECT_EQ(home->count, 38);
  SetStacks(11);
  EXPECT_EQ(home->count, 100);
  player.AddPutOnAShow(1, 1, false, 2, -1, 0);
  SetStacks(0);
  EXPECT_FALSE(home->isOn);
  EXPECT_EQ(home->count, 0);
  EXPECT_FLOAT_EQ(home->delay, 1.7f);
}

}  // namespace
}  // namespace presentation
