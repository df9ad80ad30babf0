#include "ui/screens/common/rating.h"

#include <gtest/gtest.h>

#include "configuration/runtime_configuration.h"
#include "engine/core/engine_test.h"
#include "engine/core/preferences.h"
#include "engine/ui/driver.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/art/icons.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/screens/sample_services.h"

namespace ui {
namespace {

struct Configuration final : configuration::ReleaseRuntimeConfiguration {
  Configuration() {
    _remote.EnableCustomRatingPopup = true;
    _remote.RatingConfig.enableNativeAndroid = true;
  }
};

struct RatingTest : core::EngineTest {
  RatingTest() {
    art::ProvideIcons();
    core::Preferences::DeleteAll();
    services->Configuration = std::make_shared<Configuration>();
    services->Wireframe->PresentViewController(screen);
    Start(0);
  }
  ~RatingTest() override { services->Wireframe->Destroy(); }

  // The program, once more.
  void Start(int32_t moreWins) {
    Rating::SessionPresentedRating = false;
    services->Caches->PlayerCache->IncreaseWins(moreWins);
  }

  Driver t;
  const std::shared_ptr<ClientServices> services = SampleServices("new_player");
  const std::shared_ptr<PopupViewController<PopupView>> screen =
      core::Make<PopupViewController<PopupView>>(PopupView::Create("Screen", ""));
  Rating rating{services};
};

TEST_F(RatingTest, AsksNowAndThenUntilThereAreFiveStars) {
  EXPECT_FALSE(rating.ShouldPresentRating());
  Start(2);
  EXPECT_TRUE(rating.ShouldPresentRating());
  const core::Task<> declined = rating.PresentRating(screen.get());
  t.Click("RatingView/Close");
  t.Until([&] { return declined.IsEnded(); });
  EXPECT_FALSE(rating.ShouldPresentRating());  // once a day is enough
  Start(13);
  EXPECT_FALSE(rating.ShouldPresentRating());
  Start(5);
  EXPECT_TRUE(rating.ShouldPresentRating());  // at 20

  const core::Task<> rated = rating.PresentRating(screen.get());
  t.Until([&] { return t.Shown("RatingView"); });
  t.Step(2);
  t.Click("RatingView/Star5");
  t.Click("RatingView/Submit");
  t.Until([&] { return rated.IsEnded(); });
  Start(10);
  EXPECT_FALSE(rating.ShouldPresentRating());
  EXPECT_EQ(core::Preferences::GetInt("last_rating_presented"), 2);
}

}  // namespace
}  // namespace ui
