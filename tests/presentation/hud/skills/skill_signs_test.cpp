#include "engine/animation/animator.h"
#include "engine/core/engine_test.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"
#include "foundation/client/quality_wrapper.h"
#include "match/model/random_buff_stats.h"
#include "match/simulation/config/attributes_wrapper.h"
#include "presentation/hud/skills/character_skills_hud_view_controller.h"
#include "presentation/hud/skills/signature_move_shard.h"
#include "presentation/hud/skills/signature_move_view.h"

namespace presentation {
namespace {

using Type = CharacterSkillsHUDType;

struct SkillSignsTest : core::EngineTest {
  ui::Driver t;
  ui::Canvas& canvas = ui::Canvas::Create("Match");
  GameplayCharacterSkillsHUDView& view = GameplayCharacterSkillsHUDView::Create(canvas.GetTransform(), false);
  GameplayCharacterSkillsHUDViewController hud{view};
  match::AttributesWrapper attributes{
      .StringSkills = std::make_shared<match::SkillsAttributes>(),
      .CharacterSkills = std::make_shared<match::CharacterSkillsAttributes>()};

  SkillIcon::State Shown(const char* icon) const { return t.Get<SkillIcon>(icon).Shown(); }
};

TEST_F(SkillSignsTest, ShowWhatACharacterCanDoAndWhatItsStringsForbid) {
  match::CharacterSkillsAttributes& skills = *attributes.CharacterSkills;
  skills.Lucky.Probability = 0.3f;
  skills.Catch.LongCatch = true;
  skills.Counters = {{match::StrokeType::Volley, 0.5f, 1, true, false, false},
                     {match::StrokeType::Service, 0.5f, 1, true, false, false}};
  hud.Setup(attributes);
  EXPECT_EQ(Shown("Lucky"), SkillIcon::State::Ready);
  EXPECT_EQ(Shown("LongCatch"), SkillIcon::State::Inactive);
  EXPECT_EQ(view.GetTransform().Children().Count(), 3u);  // there is no sign for counters against volleys
  hud.SetLuckyActive(true);
  hud.SetLongCatchActive(true);
  EXPECT_EQ(Shown("Lucky"), SkillIcon::State::On);
  EXPECT_EQ(Shown("LongCatch"), SkillIcon::State::Inactive);
  hud.SetLuckyActive(false);
  EXPECT_EQ(Shown("Lucky"), SkillIcon::State::Ready);
}

TEST_F(SkillSignsTest, EachSignHasItsOwnDelay) {
  attributes.CharacterSkills->StartingStrokes.chanceActivate = 1;
  attributes.CharacterSkills->Lucky.Probability = 1;
  hud.Setup(attributes);
  hud.SetStartingStrokesActive(true);
  hud.SetLuckyActive(true);
  EXPECT_EQ(Shown("Lucky"), SkillIcon::State::On);
  t.Step(0.5);
  hud.SetStartingStrokesActive(false);
  t.Step(1);
  EXPECT_EQ(Shown("Forehand"), SkillIcon::State::Ready);  // ended early
  hud.SetStartingStrokesActive(true);
  t.Step(1.1);
  EXPECT_EQ(Shown("Forehand"), SkillIcon::State::On);
}

TEST_F(SkillSignsTest, ARallysDrawLightsUpOnce) {
  match::RandomBuffStats speed;
  speed.speed = 1.2f;
  attributes.CharacterSkills->RandomBuff.stats = {{speed, 1}};
  hud.Setup(attributes);
  hud.ActivateRandom(speed, 0);
  t.Step(1.1);
  EXPECT_EQ(Shown("RandomBuff"), SkillIcon::State::On);
  hud.ActivateRandom(speed, 0);  // a repeated call changes nothing
  EXPECT_EQ(Shown("RandomBuff"), SkillIcon::State::On);
  hud.ActivateRandom(speed, 1);
  EXPECT_EQ(Shown("RandomBuff"), SkillIcon::State::Ready);
}

TEST_F(SkillSignsTest, ASignatureMovesNumberRollsAndGoesWithIt) {
  GameplaySignatureMoveView& move = GameplaySignatureMoveView::Create(canvas.GetTransform(), true);
  GameplaySignatureMoveViewController controller(move);
  move.SetupAttribute(true, true, true);
  controller.DisplaySignatureMove();
  controller.SetStackCount(3, 1);
  auto& ball = t.Get<SignatureMoveRudaraBallHudAnimations>("rudaraBall");
  t.Until([&] { return ball.IsColored(); });
  EXPECT_EQ(t.Read("stacks"), "00<size=15>%</size>");
  t.Step(2);
  EXPECT_EQ(t.Read("stacks"), "03<size=15>%</size>");
  controller.SetStackCount(0, 0);
  controller.HideSignatureMove();
  EXPECT_FALSE(controller.IsSignatureMoveIconActive());
  t.Until([&] { return !ball.IsColored(); });
}

TEST_F(SkillSignsTest, ASplinterKnowsWhereItLiesAndStandsStillOnSlowDevices) {
  using foundation::QualityWrapper;
  auto& image = ui::RectTransform::Create("Shard", &canvas.GetTransform()).GetObject().Add<ui::Image>();
  image.sprite =
      std::make_shared<ui::Sprite>(std::make_shared<render::Texture>(8, 8), core::Rect{2, 4, 2, 4});
  auto& setter = image.GetObject().Add<SignatureMoveMaterialSetter>();
  auto& quality = image.GetObject().Add<SignatureMoveShardQuality>();
  auto& animator = image.GetObject().Add<animation::Animator>();
  quality.animator = &animator;
  quality.materialSetter = &setter;
  image.GetRect().SetOffset({30, 50});
  t.Step();
  EXPECT_EQ(image.material->GetVector("_MainTex_ST"), core::Vector4(0.25f, 0.5f, 0.25f, 0.5f));
  EXPECT_EQ(image.material->GetVector("_LocalCenter"), core::Vector4(30, 50, 0, 0));

  const int32_t usual = QualityWrapper::Level();
  for (const int32_t level : {0, 1}) {
    QualityWrapper::SetQuality(level);
    EXPECT_EQ(animator.IsEnabled(), level > 0);
    EXPECT_EQ(setter.PauseRotation(), level == 0);
    EXPECT_EQ(image.material->GetInt("_PauseRotation"), level == 0);
  }
  QualityWrapper::SetQuality(usual);
}

}  // namespace
}  // namespace presentation
