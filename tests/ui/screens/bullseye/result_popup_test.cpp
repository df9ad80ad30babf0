#include "ui/screens/bullseye/result_popup.h"

#include "engine/core/engine_test.h"
#include "engine/core/frame.h"
#include "engine/core/until.h"
#include "engine/ui/driver.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/bullseye_cache.h"
#include "metagame/events/metagame_events_cache.h"
#include "ui/art/icons.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/screens/sample_services.h"

namespace ui {
namespace {

struct BullseyeResultTest : core::EngineTest {
  BullseyeResultTest() {
    art::ProvideIcons();
    EXPECT_TRUE(
        core::testing::Until([this] { return services->Caches->EventsCache->BullseyeCache()->IsAvailable(); },
                             [] { core::Frame::Step(0.02); }));
    match::BullseyeEndMatchMessage end;
    end.Reward = -1;
    end.Extra1RoundCost = 30;
    end.Extra2RoundsCost = 50;
    popup = CreateSuperBullseyeInGamePopupViewController(services, end, [this](const auto&) {
      ++matches;
      return match.GetTask();
    });
    leaving = popup->Left.Add([this] { ++left; });
    services->Wireframe->PresentViewController(popup);
    t.Step(1.5);
  }
  ~BullseyeResultTest() override { services->Wireframe->Destroy(); }

  const std::shared_ptr<ClientServices> services = SampleServices();
  Driver t;
  core::CompletionSource<> match;
  std::shared_ptr<SuperBullseyeInGamePopupViewController> popup;
  core::Connection leaving;
  int matches = 0, left = 0;
};

TEST_F(BullseyeResultTest, TheBackKeyDoesntEndAContinuedRun) {
  t.Click("SuperBullseyeInGamePopupView/Continue1/Buy");
  popup->OnApplicationBackKeyPressed();
  popup->Close();  // as when the match begins
  match.Complete();
  popup->OnApplicationBackKeyPressed();
  t.Step(1);
  EXPECT_EQ(std::pair(matches, left), std::pair(1, 0));
}

TEST_F(BullseyeResultTest, ThePlayerMayLeaveIfNoMatchIsFound) {
  t.Click("SuperBullseyeInGamePopupView/Continue1/Buy");
  match.Fail(core::InvalidOperation("no match was found"));
  t.Step();
  for (int presses = 2; presses > 0; --presses) popup->OnApplicationBackKeyPressed();
  EXPECT_EQ(std::pair(matches, left), std::pair(1, 1));
}

}  // namespace
}  // namespace ui
