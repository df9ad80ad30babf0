/*
 * Runs bursts of flying icons in simulated time and checks what they deliver. Burst wires both
 * callbacks and starts the icons; Run then advances the frames in which landing icons add to
 * shares and the end raises completed. A test with several bursts has to reset both in between.
 */
#include "ui/kit/currency_animation_behaviour.h"

#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"

namespace ui {
namespace {

struct CurrencyAnimationTest : core::EngineTest {
  std::vector<int32_t> shares;
  int completed = 0;

  CurrencyAnimationBehaviour& Burst(int32_t amount) {
    auto& burst = CurrencyAnimationBehaviour::Create(1);
    burst.SetupWithTargetPosition(amount, {0, 0}, {300, 900}, [this](int32_t share, core::Vector2 place) {
      shares.push_back(share);
      EXPECT_NEAR(Distance(place, {300, 900}), 0, 1);
    });
    burst.SetCompletionCallback([this] { ++completed; });
    burst.RunCoins();
    return burst;
  }
  static void Run(double seconds) {
    for (double t = 0; t < seconds; t += 0.02) core::Frame::Step(0.02);
  }
};

TEST_F(CurrencyAnimationTest, IconsBringTheWholeAmount) {
  // There is one icon per unit up to 20, so 45 is split over 20 icons and 7 over 7. Zero and
  // negative amounts send no icons but still complete once.
  for (const auto& [amount, icons] : {std::pair(45, 20u), {7, 7u}, {1'999'999'999, 20u}, {0, 0u}, {-5, 0u}}) {
    SCOPED_TRACE(amount);
    shares.clear();
    completed = 0;
    Burst(amount);
    Run(2.6);
    EXPECT_EQ(shares.size(), icons);
    EXPECT_EQ(std::accumulate(shares.begin(), shares.end(), int64_t{0}), std::max(0, amount));
    EXPECT_EQ(completed, 1);
  }
}

TEST_F(CurrencyAnimationTest, NothingLandsOnceItWasStopped) {
  auto& burst = Burst(10);
  Run(2);
  // A burst of 10 lasts about 2.4 seconds, so after 2 some icons have landed and the end is still
  // due.
  EXPECT_NEAR(burst.GetAnimationTimeLeft(), 0.4f, 0.05f);
  const size_t landed = shares.size();
  EXPECT_GT(landed, 0u);
  // Cleanup also keeps the completion callback from running.
  burst.Cleanup();
  Run(2);
  EXPECT_EQ(shares.size(), landed);
  EXPECT_EQ(completed, 0);
}

// Screens that wait for the animation destroy it when it ends.
TEST_F(CurrencyAnimationTest, MayBeDestroyedByItsLastIcon) {
  auto& burst = Burst(3);
  // Replaces the callback set by Burst. The reference dangles once this has run, so only ref is
  // used afterwards.
  burst.SetCompletionCallback([&] { burst.GetObject().DestroyNow(); });
  const core::Ref<CurrencyAnimationBehaviour> ref = &burst;
  Run(3);
  EXPECT_FALSE(ref);
}

}  // namespace
}  // namespace ui
