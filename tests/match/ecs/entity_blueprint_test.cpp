/*
 * Saves the components of one entity in a blueprint and parses them into another. The second test
 * checks that a blueprint with an unknown name changes nothing.
 */
#include "match/ecs/entity_blueprint.h"

#include <gtest/gtest.h>

#include "match/ecs/error.h"
#include "match/ecs/world/components/body_component.h"
#include "match/ecs/world/components/counter_component.h"
#include "match/ecs/world/world_context.h"

namespace ecs_test {
namespace {

TEST(EntityBlueprint, BringsBackWhatIsPlain) {
  WorldContext world;
  WorldEntity& entity = world.CreateEntity();
  entity.AddBody({1, 2.5f, -3}, 0.1f);
  entity.AddCounter(-7);
  entity.isFrozen(true);
  entity.AddSeason({}, {"spring"});  // left out, because it contains a list

  ecs::EntityBlueprint blueprint;
  // Save() has to drop this old entry, or it would still be there for Parse().
  blueprint.savedComponents = {{"Old", "{}"}};
  blueprint.Save(entity);
  WorldEntity& copy = world.CreateEntity();
  // Parse() must replace this counter, since adding a second one would throw.
  copy.AddCounter(1);
  blueprint.Parse(copy);

  EXPECT_EQ(copy.body().Position, (core::Vector3{1, 2.5f, -3}));
  EXPECT_EQ(copy.body().Speed, 0.1f);
  EXPECT_EQ(copy.counter().Value, -7);
  EXPECT_TRUE(copy.isFrozen());
  EXPECT_FALSE(copy.hasSeason());
}

TEST(EntityBlueprint, RefusesANameThatTheContextDoesntKnow) {
  WorldContext world;
  WorldEntity& entity = world.CreateEntity();
  ecs::EntityBlueprint blueprint;
  // The known name comes first, so the names must be checked before anything is applied.
  blueprint.savedComponents = {{"Frozen", "{}"}, {"Summer", "{}"}};
  EXPECT_THROW(blueprint.Parse(entity), ecs::Error);
  EXPECT_FALSE(entity.isFrozen());
}

}  // namespace
}  // namespace ecs_test
