/*
 * Plays effects on a panel through an FxActionPlayer and checks the panel while they run, after
 * they end and after they are stopped. Add registers an effect for the panel, Play or PlayReverse
 * starts the actions, and Seconds advances time in frames of 0.05. Reaching the end or calling
 * Complete runs the callback from End, which sets ended, and leaves the final state in place. Stop
 * instead puts back what the effects changed and reports no end.
 */
#include "ui/kit/fx/fx_action_player.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/image.h"
#include "engine/ui/pointers.h"
#include "ui/kit/fx/fx_effects.h"

namespace ui {
namespace {

struct FxActionPlayerTest : core::EngineTest {
  Canvas& canvas = Canvas::Create("canvas");
  RectTransform& panel = RectTransform::Create("panel", &canvas.GetTransform());
  FxActionPlayer& player = canvas.GetObject().Add<FxActionPlayer>();
  bool ended = false;
  std::function<void()> End() {
    return [this] { ended = true; };
  }

  FxAction& Add(std::shared_ptr<const FxEffect> effect, double delay = 0, double duration = 1) {
    player.AddAction({std::move(effect), &panel.GetObject(), duration, delay});
    // This is the stored action, so callers can still set its loop flag or its start handler.
    return player.Actions().back();
  }
  // The group doesn't exist until an effect that fades has started, so this must not be called
  // earlier.
  float Alpha() const { return panel.GetObject().Get<Group>()->alpha; }
  // Rounded, because a quotient such as 0.6 / 0.05 may come out just below 12 and would be cut to
  // 11 frames.
  static void Seconds(double seconds) { core::Frame::Step(0.05, int(std::lround(seconds / 0.05))); }
};

TEST_F(FxActionPlayerTest, RunsForwardsAndTwiceAsFastBack) {
  Add(std::make_shared<FxAlphaEffect>());
  // The effect waits 0.5 seconds and then takes 1, so it is over after 1.5.
  player.Play(0.5, End());
  Seconds(0.5);
  EXPECT_FALSE(panel.GetObject().Get<Group>());  // the delay isn't over
  Seconds(0.6);
  // 1.1 seconds have passed, about 0.6 of them in the effect. The tolerance allows for a frame or
  // two of difference.
  EXPECT_NEAR(Alpha(), 0.5f, 0.11f);
  Seconds(0.7);
  EXPECT_TRUE(ended);
  EXPECT_EQ(Alpha(), 1);

  ended = false;
  player.PlayReverse(0, End());
  Seconds(0.3);
  // Backwards the effect needs only 0.5 seconds, so after 0.3 the alpha is about 1 - 0.6 = 0.4.
  EXPECT_NEAR(Alpha(), 0.5f, 0.15f);
  Seconds(0.4);
  EXPECT_TRUE(ended);
  EXPECT_EQ(Alpha(), 0);
  player.Stop();
  EXPECT_EQ(Alpha(), 1);  // as before the effects
}

TEST_F(FxActionPlayerTest, TheShineEffectFadesItsObjectInAndOut) {
  Add(std::make_shared<FxShineEffect>());
  player.Play(0, End());
  Seconds(0.5);
  EXPECT_NEAR(Alpha(), 0.5f, 0.11f);
  Seconds(0.7);
  EXPECT_EQ(Alpha(), 1);
  player.PlayReverse(0, End());
  // Shorter than the effect's 1 second, but enough for the way back at double speed.
  Seconds(0.7);
  EXPECT_EQ(Alpha(), 0);
  player.Stop();
  EXPECT_EQ(Alpha(), 1);
}

TEST_F(FxActionPlayerTest, LoopsUntilItIsCompleted) {
  const auto widen = std::make_shared<FxSizeEffect>();
  widen->AffectHeight = false;
  // A round takes 0.2 seconds, so the 2 seconds below hold ten rounds without an end.
  Add(widen, 0, 0.2).loop = true;
  player.Play(0, End());
  Seconds(2);
  EXPECT_FALSE(ended);
  player.Complete();
  core::Frame::Step();
  EXPECT_TRUE(ended);
  EXPECT_EQ(panel.Size(), core::Vector2(100, 100));
  player.Play();
  Seconds(0.7);  // in the middle of a later round
  // 0.7 seconds are three and a half rounds, so the width is on its way.
  EXPECT_NE(panel.Size().x, 100);
  panel.SetSize({panel.Size().x, 60});  // the effect doesn't change the height
  player.Stop();
  // Only the width is restored. Putting back the whole size would lose the height of 60 set
  // meanwhile.
  EXPECT_EQ(panel.Size(), core::Vector2(100, 60));
}

TEST_F(FxActionPlayerTest, EndsWithoutItsObject) {
  player.blockInput = true;
  Add(std::make_shared<FxAlphaEffect>());
  // Switches the objects that the actions work on, here the panel, and not the player.
  player.SetActionObjectsEnabled(false);
  EXPECT_FALSE(panel.GetObject().IsActive());
  player.SetActionObjectsEnabled(true);
  EXPECT_TRUE(panel.GetObject().IsActive());
  player.Play(0, End());
  Seconds(0.5);
  EXPECT_TRUE(Pointers::IsBlocked());
  // The target goes in the middle of the effect. The player must still reach its end, or touches
  // would stay blocked.
  panel.GetObject().Destroy();
  Seconds(1);
  // Has to cope with an action whose object no longer exists.
  player.SetActionObjectsEnabled(true);
  EXPECT_TRUE(ended);
  EXPECT_FALSE(Pointers::IsBlocked());
}

TEST_F(FxActionPlayerTest, BlocksTouchesOnlyWhileItRuns) {
  player.blockInput = true;
  Add(std::make_shared<FxAlphaEffect>());
  player.SetEnabled(false);
  // A disabled player keeps the request and starts when it is enabled, so it blocks nothing yet.
  player.Play(0, End());
  EXPECT_FALSE(Pointers::IsBlocked());
  player.SetEnabled(true);
  EXPECT_TRUE(Pointers::IsBlocked());
  Seconds(1.2);
  EXPECT_TRUE(ended);
  EXPECT_FALSE(Pointers::IsBlocked());
}

// An effect may switch off its view, which then stops all effects.
TEST_F(FxActionPlayerTest, MayBeStoppedByWhatItStarts) {
  // Stop is called from inside the start of the first action, before the second one has had its
  // turn.
  Add(std::make_shared<FxEventStartEffect>()).onActionStartWithDelay = [this](double) { player.Stop(); };
  Add(std::make_shared<FxAlphaEffect>());
  player.Play(0, End());
  Seconds(2);
  EXPECT_FALSE(ended);
  // Without a group the alpha effect can't have begun.
  EXPECT_FALSE(panel.GetObject().Get<Group>());
}

TEST_F(FxActionPlayerTest, CopiesMoveTheirOwnObjects) {
  const auto move = std::make_shared<FxMoveEffect>();
  move->DeltaPosition = {30, 0, 0};
  auto& original = panel.GetObject().Add<FxActionPlayer>();
  // The action's target is the object that holds the player, so a copy has to aim at its own
  // object instead.
  original.AddAction({move, &panel.GetObject(), 0.2});
  original.PlayReverse();
  // Copied while the original is playing, so stopping the original must not affect the copy.
  FxActionPlayer& copy = core::Instantiate(original, panel.Parent());
  original.Stop();
  copy.Play();
  Seconds(0.5);
  EXPECT_EQ(panel.Offset(), core::Vector2());
  EXPECT_EQ(static_cast<RectTransform&>(copy.GetTransform()).Offset(), core::Vector2(30, 0));
}

// Each effect runs to its end. Stopping the player restores everything.
TEST_F(FxActionPlayerTest, EffectsRestoreWhatTheyChange) {
  auto& image = panel.GetObject().Add<Image>();
  const auto move = std::make_shared<FxMoveEffect>();
  move->DeltaPosition = {30, 40, 0};
  const auto size = std::make_shared<FxSizeEffect>();
  size->FinalWidth = 2;
  const auto color = std::make_shared<FxColorEffect>();
  // Both gradients are black throughout, so the expected colour doesn't depend on the progress.
  color->ColorGradient = {core::Gradient({{0, core::Color::Black}}, {}),
                          core::Gradient({{0, core::Color::Black}}, {})};
  const auto rotate = std::make_shared<FxRotateEffect>();
  rotate->EulerAngles = {0, 0, 90};
  const auto slide = std::make_shared<FxSlideEffect>();
  const auto reveal = std::make_shared<FxBoxRevealEffect>();
  const auto shine = std::make_shared<FxShineEffect>();
  // Bundles the listed effects into a single action, so that they share one duration and one end.
  const auto all = std::make_shared<FxTimelineEffect>();
  all->Effects = {move, size, color, rotate, reveal, shine};
  Add(all);
  player.Play(0, End());
  Seconds(1.2);
  ASSERT_TRUE(ended);
  EXPECT_EQ(panel.Offset(), core::Vector2(30, 40));
  // FinalWidth is a factor, 100 * 2 = 200, and the height keeps its 100.
  EXPECT_EQ(panel.Size(), core::Vector2(200, 100));
  EXPECT_EQ(image.color, core::Color::Black);
  EXPECT_NEAR(panel.LocalRotation().EulerAngles().z, 90, 0.01f);

  player.Stop();
  core::Frame::Step();
  EXPECT_EQ(panel.Offset(), core::Vector2());
  EXPECT_EQ(panel.Size(), core::Vector2(100, 100));
  EXPECT_EQ(image.color, core::Color::White);
  // The effects leave no helper objects behind, neither under the panel nor beside it.
  EXPECT_EQ(panel.Children().Count(), 0u);
  EXPECT_EQ(panel.Parent()->Children().Count(), 1u);
}

}  // namespace
}  // namespace ui
