#include "match/model/components/movement_component.h"
#include "match/model/components/speed_component.h"
#include "match/model/components/stamina_speed_component.h"
#include "match/model/components/stroking_component.h"
#include "match/simulation/match_world.h"

namespace match::testing {
namespace {

TEST(Running, TakesThePlayerWhereHeTappedAndStops) {
  MatchWorld world({"MoveSystem", "PlayerMovementSystems"});
  GameEntity& player = world.AddPlayer(1, {0, 0, -10});
  const float& x = player.position().Position.x;
  world.Input().AddMoveInput(world.NextTick() + 1, 1, {-9, 0, -10});  // of another tick
  world.Input().AddMoveInput(world.NextTick(), 1, {1.9f, 0, -10});
  world.Step();
  EXPECT_FLOAT_EQ(x, 0.2f);
  world.Step(3);
  EXPECT_FLOAT_EQ(x, 0.8f);
  world.Step(5);
  EXPECT_TRUE(player.hasMovement());
  world.Step();
  EXPECT_FLOAT_EQ(x, 1.9f);
  EXPECT_FALSE(player.hasMovement());
}

}  // namespace
}  // namespace match::testing
