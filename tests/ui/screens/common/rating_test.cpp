/*
 * Checks when the game asks for a rating and what a five-star answer sets off. The fixture puts
 * its own configuration and store into the sample services and presents a screen for the rating
 * popup to open on. Starting again clears the session's flag and adds wins, while the preferences
 * live on, so one test can play through several sessions. Clicks on the popup end the task of
 * PresentRating, and the store's review object notes which of its steps were called.
 */
#include "ui/screens/common/rating.h"

#include <gtest/gtest.h>

#include "configuration/runtime_configuration.h"
#include "engine/core/engine_test.h"
#include "engine/core/preferences.h"
#include "engine/ui/driver.h"
#include "foundation/device/store.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/art/icons.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/screens/sample_services.h"

namespace ui {
namespace {

// Release settings with the custom popup and the native Android review turned on, the path that
// leads from five stars to the store's review.
struct Configuration final : configuration::ReleaseRuntimeConfiguration {
  Configuration() {
    _remote.EnableCustomRatingPopup = true;
    _remote.RatingConfig.enableNativeAndroid = true;
  }
};

// An app store with its own dialog for reviews.
struct ReviewedStore final : foundation::IStore {
  struct StandIn final : foundation::IStoreReview {
    core::Task<foundation::StoreReviewError> RequestReviewFlow() override { return End("requested "); }
    core::Task<foundation::StoreReviewError> LaunchReviewFlow() override { return End("launched"); }
    // Both steps end here, so `steps` keeps their order as one text, and each returns a task that
    // is already completed with `answer`.
    core::Task<foundation::StoreReviewError> End(const char* step) {
      steps += step;
      return core::Task<foundation::StoreReviewError>::Completed(answer);
    }
    std::string steps;
    foundation::StoreReviewError answer = foundation::StoreReviewError::NoError;
  };
  const std::shared_ptr<StandIn> review = std::make_shared<StandIn>();

  void SetProducts(std::vector<foundation::StoreProduct>) override {}
  const std::vector<foundation::StoreProduct>& Products() const override { return products; }
  core::Task<foundation::StoreOutcome> Buy(foundation::StoreOrder) override {
    return core::Task<foundation::StoreOutcome>::Completed(foundation::StoreOutcome::Failed);
  }
  std::vector<foundation::StoreOrder> UndeliveredOrders(std::string_view) const override { return {}; }
  void Finish(const std::string&) override {}
  std::shared_ptr<foundation::IStoreReview> Review() const override { return review; }
  std::vector<foundation::StoreProduct> products;
};

struct RatingTest : core::EngineTest {
  RatingTest() {
    art::ProvideIcons();
    // Preferences outlast a session, so answers kept from an earlier run would change when the
    // popup is due.
    core::Preferences::DeleteAll();
    services->Configuration = std::make_shared<Configuration>();
    services->Store = store;
    services->Wireframe->PresentViewController(screen);
    Start(0);
  }
  ~RatingTest() override { services->Wireframe->Destroy(); }

  // Restarts the game after so many more wins.
  void Start(int32_t moreWins) {
    // The flag is static and would outlive any Rating object, so a new session has to clear it by
    // hand.
    Rating::SessionPresentedRating = false;
    services->Caches->PlayerCache->IncreaseWins(moreWins);
  }

  Driver t;
  const std::shared_ptr<ClientServices> services = SampleServices("new_player");
  const std::shared_ptr<ReviewedStore> store = std::make_shared<ReviewedStore>();
  const std::shared_ptr<PopupViewController<PopupView>> screen =
      core::Make<PopupViewController<PopupView>>(PopupView::Create("Screen", ""));
  // Members are built in the order they are declared, so `services` has to stay above `rating`.
  // The store is set later, in the constructor's body, and so must be looked up through the
  // services when it is needed.
  ui::Rating rating{services};
};

TEST_F(RatingTest, AsksNowAndThenUntilThereAreFiveStars) {
  EXPECT_FALSE(rating.ShouldPresentRating());
  Start(2);
  EXPECT_TRUE(rating.ShouldPresentRating());
  const core::Task<> declined = rating.PresentRating(screen.get());
  t.Click("RatingView/Close");
  t.Until([&] { return declined.IsEnded(); });
  EXPECT_FALSE(rating.ShouldPresentRating());  // asked only once until the next start
  // 2 + 13 = 15 wins: a new session alone isn't enough, the number of wins must fit too.
  Start(13);
  EXPECT_FALSE(rating.ShouldPresentRating());
  Start(5);
  EXPECT_TRUE(rating.ShouldPresentRating());  // 20 wins, a multiple of RatingWinMultiplier

  const core::Task<> rated = rating.PresentRating(screen.get());
  t.Until([&] { return t.Shown("RatingView"); });
  t.Step(2);
  t.Click("RatingView/Star5");
  t.Click("RatingView/Submit");
  t.Until([&] { return rated.IsEnded(); });
  EXPECT_EQ(store->review->steps, "requested launched");
  // 30 wins in a new session, yet five stars have been given and the question doesn't return.
  Start(10);
  EXPECT_FALSE(rating.ShouldPresentRating());
  // Two popups were presented, one closed and one rated, and the sessions in between didn't reset
  // the number.
  EXPECT_EQ(core::Preferences::GetInt("last_rating_presented"), 2);
}

}  // namespace
}  // namespace ui
