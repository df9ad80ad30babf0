/*
 * Checks when the glow on the service box appears, and that it goes once a point is decided. Each
 * case builds its own world with a server, a serve and a timer that is set as if some ticks had
 * passed.
 */
#include "match/model/components/fixed_timer_component.h"
#include "match/model/components/point_component.h"
#include "match/model/components/root_transform_component.h"
#include "match/model/components/serve_component.h"
#include "match/model/components/server_component.h"
#include "match/model/components/visibility_component.h"
#include "presentation/presentation_world.h"

namespace presentation {
namespace {

struct ServeAreaTest : core::EngineTest {};

TEST_F(ServeAreaTest, ShowsAHesitatingPlayerWhereToServe) {
  struct Case {
    int32_t ticksGone, failedServes;  // `ticksGone`: since the player may serve
    bool isShown;
  };
  // The glow waits until more than 80 ticks are gone, so 80 is too early and 81 is enough. After a
  // failed serve it comes at once, here after a single tick.
  for (const auto& [ticksGone, failedServes, isShown] : {Case{80, 0, false}, {81, 0, true}, {1, 1, true}}) {
    SCOPED_TRACE(ticksGone);
    testing::PresentationWorld world({"ServeAreaVisualSystems"});
    core::SceneObject& glow = world.assets.CreateServeAreaGlow();
    match::GameEntity& area = world.AddFollower(glow);
    area.isServeAreaVisual(true);
    world.AddShownPlayer(1, {1, 0, -12}).AddServer(failedServes);
    world.gameState.AddServe(1, 200);
    // The timer counts down from the 200 given to the serve: with 81 ticks gone it stands at 119.
    world.gameState.AddFixedTimer(200 - ticksGone);
    world.Step();
    EXPECT_EQ(glow.IsActive(), isShown);
    if (!isShown) continue;
    const core::Rect box = world.rules->GetServeInboundsRect(0, 0, match::Team::A);
    // The rectangle lies flat on the court, so its y becomes the z of the world.
    EXPECT_EQ(glow.GetTransform().Position(), core::Vector3(box.Center().x, 0, box.Center().y));
    world.gameState.AddPoint(match::Team::A, false);
    world.Step();
    EXPECT_FALSE(glow.IsActive());
  }
}

}  // namespace
}  // namespace presentation
