#include "liveops/tapjoy.h"

#include "engine/core/application.h"
#include "engine/core/engine_test.h"

namespace liveops {
namespace {

struct OfferwallTest : core::EngineTest {};

TEST_F(OfferwallTest, HasTheNextContentReadyAfterEachVisit) {
  const auto wall = core::Make<OfferwallPlacement>("gems"), other = core::Make<OfferwallPlacement>("coins");
  int requests = 0;
  const core::Connection counting = wall->ContentRequested.Add([&] { ++requests; });
  wall->Init();
  core::Frame::Step(0.1, 3);
  EXPECT_FALSE(wall->IsReady()) << "nobody is connected";
  Tapjoy::Connect("maya");
  core::Frame::Step(0.1, 3);
  EXPECT_TRUE(wall->IsReady());
  EXPECT_FALSE(other->IsReady());

  wall->ShowContent();
  core::Frame::Step(0.1, 3);
  EXPECT_TRUE(core::Application::IsPaused());
  core::Frame::Step(0.1, 60);
  EXPECT_FALSE(core::Application::IsPaused());
  EXPECT_TRUE(wall->IsReady());
  EXPECT_EQ(requests, 2);
}

}  // namespace
}  // namespace liveops
