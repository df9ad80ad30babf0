#include "ui/screens/common/notification_banners.h"

#include <gtest/gtest.h>

#include "configuration/runtime_configuration.h"
#include "engine/core/engine_test.h"
#include "engine/ui/canvas.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/screens/sample_services.h"

namespace ui {
namespace {

using metagame::QuestProgressInfo;

struct Banner : QuestBannerView {
  void Setup(const QuestProgressInfo& progress) override { last = progress; }
  void Show(bool briefly) override { log += last.Quest->Id + (briefly ? "! " : " "); }
  QuestProgressInfo last;
  static inline std::string log;
};

struct BannersTest : core::EngineTest {
  BannersTest() {
    Banner::log.clear();
    services->Caches->PlayerCache->IncreaseWins(1);
    const auto configuration = std::make_shared<configuration::ReleaseRuntimeConfiguration>();
    configuration->FeatureToggle.IsQuestNotificationEnabled = true;
    quests = std::make_shared<metagame::MetagameQuestsCache>(metagame::MetagameQuestsCache::Services{
        .player = services->Caches->PlayerCache, .configuration = configuration});
    handler = core::Make<NotificationBannerHandler>(
        quests, services->Caches->BagCache, &parent, [this]() -> Banner& {
          banners.emplace_back(&Canvas::Create("Banner").GetObject().Add<Banner>());
          return *banners.back();
        });
  }
  void Progress(const std::string& id, int32_t from, int32_t to) const {
    const auto quest = std::make_shared<metagame::Quest>();
    quest->Id = id;
    quest->Score = to;
    quests->QuestsProgressed({QuestProgressInfo{quest, from}});
  }
  void End(size_t banner) {
    banners[banner]->Destroy();
    core::Frame::Step();
  }
  const std::shared_ptr<ClientServices> services = SampleServices();
  CanvasView& parent = Canvas::Create("Screen").GetObject().Add<CanvasView>();
  std::vector<core::Ref<Banner>> banners;
  std::shared_ptr<metagame::MetagameQuestsCache> quests;
  std::shared_ptr<NotificationBannerHandler> handler;
};

TEST_F(BannersTest, ComeOneAfterTheOtherAndShowAllProgressSinceTheyWereMade) {
  Progress("run", 1, 2);
  Progress("serve", 0, 1);
  Progress("run", 2, 5);
  ASSERT_EQ(banners.size(), 2u);
  EXPECT_EQ(banners[0]->last.OldScore, 1);
  EXPECT_EQ(banners[0]->last.NewScore(), 5);
  EXPECT_EQ(Banner::log, "run ");
  End(0);
  EXPECT_EQ(Banner::log, "run serve ");
  End(1);
  Progress("run", 5, 6);
  EXPECT_EQ(Banner::log, "run serve run ");
}

TEST_F(BannersTest, WaitUntilNoScreenHoldsThemBack) {
  const core::Completion bag = handler->HoldBack(), another = handler->HoldBack();
  Progress("run", 1, 2);
  Progress("serve", 0, 1);
  bag.Finish();
  EXPECT_EQ(Banner::log, "");
  another.Finish();
  const core::Completion next = handler->HoldBack();  // held back again immediately
  core::Frame::Step(1);
  EXPECT_EQ(Banner::log, "");
  next.Finish();
  core::Frame::Step(1);
  EXPECT_EQ(Banner::log, "run! ");
  End(1);  // destroyed before it was shown
  End(0);
  EXPECT_EQ(Banner::log, "run! ");
  Progress("serve", 1, 2);
  EXPECT_EQ(Banner::log, "run! serve ");

  handler = nullptr;  // one session ends, and another begins
  core::Frame::Step(1.0 / 60, 2);
  EXPECT_FALSE(banners.back());
}

}  // namespace
}  // namespace ui
