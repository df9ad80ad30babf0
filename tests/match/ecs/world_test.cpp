/*
 * Tests entities, components, groups, indices and contexts through the accessors of two contexts,
 * World and Past. Components are taken from a pool and given back to it, and each change to an
 * entity updates the groups and indices that it joins or leaves. Groups keep the order of joining,
 * also while somebody walks over them and changes them. The tests compare creation indices rather
 * than pointers where order matters, as those count up from 0 in each context and start again
 * after a reset.
 */
#include <gtest/gtest.h>

#include <random>

#include "match/ecs/error.h"
#include "match/ecs/world/components/body_component.h"
#include "match/ecs/world/components/counter_component.h"
#include "match/ecs/world/components/owner_component.h"
#include "match/ecs/world/components/portrait_component.h"
#include "match/ecs/world/components/season_component.h"
#include "match/ecs/world/components/throw_component.h"
#include "match/ecs/world/past_context.h"
#include "match/ecs/world/shared_entities.h"
#include "match/ecs/world/world_context.h"
#include "match/ecs/world/world_matcher.h"

namespace ecs_test {

enum class Mood : int32_t { Warm, Cold };

namespace {

// Lists the members in the order in which a walk meets them, so that a comparison checks the
// order, too.
template <class E>
std::vector<int32_t> Indices(const ecs::Group<E>& group) {
  std::vector<int32_t> indices;
  for (E& entity : group) indices.push_back(entity.CreationIndex());
  return indices;
}
using Expected = std::vector<int32_t>;

WorldEntity& Counting(WorldContext& world, int32_t value) {
  WorldEntity& entity = world.CreateEntity();
  entity.AddCounter(value);
  return entity;
}

// Components

TEST(Accessors, FillReadReplaceAndRemove) {
  WorldContext world;
  WorldEntity& entity = world.CreateEntity();
  entity.AddBody({1, 2, 3}, 4);
  EXPECT_EQ(entity.body().Position, core::Vector3(1, 2, 3));
  // The accessor gives a reference, so this writes to the component in place, without replacing
  // it.
  entity.body().Speed = 5;
  EXPECT_EQ(entity.body().Speed, 5);
  entity.ReplaceBody({}, 6);
  EXPECT_EQ(entity.body().Speed, 6);
  entity.RemoveBody();
  EXPECT_FALSE(entity.hasBody());
  entity.ReplaceThrow(7);  // adds what isn't there
  EXPECT_EQ(entity.throw_().Count, 7);
}

TEST(Accessors, RefuseWhatCantBe) {
  WorldContext world;
  WorldEntity& entity = world.CreateEntity();
  EXPECT_THROW(entity.counter(), ecs::MissingComponent);
  EXPECT_THROW(entity.RemoveCounter(), ecs::MissingComponent);
  entity.AddCounter(1);
  EXPECT_THROW(entity.AddCounter(2), ecs::ComponentAlreadyPresent);
  // The refused second counter must not have touched the first.
  EXPECT_EQ(entity.counter().Value, 1);

  entity.Destroy();
  EXPECT_THROW(entity.AddCounter(1), ecs::EntityNotEnabled);
  EXPECT_THROW(entity.ReplaceCounter(1), ecs::EntityNotEnabled);
  EXPECT_THROW(entity.isFrozen(true), ecs::EntityNotEnabled);
  // The flag isn't set, so there is nothing to change and no error, unlike with `true` above.
  EXPECT_NO_THROW(entity.isFrozen(false));
  EXPECT_THROW(entity.Destroy(), ecs::EntityNotEnabled);
}

TEST(Accessors, ReuseTheInstanceGivenBackLast) {
  WorldContext world;
  WorldEntity& a = Counting(world, 1);
  WorldEntity& b = world.CreateEntity();
  const CounterComponent* const first = &a.counter();
  // The new instance is taken before the old one is given back, so the address must change. The
  // old one is then the next to be handed out, and `b` gets it.
  a.ReplaceCounter(2);
  EXPECT_NE(&a.counter(), first);
  b.AddCounter(3);
  EXPECT_EQ(&b.counter(), first);

  const CounterComponent* const second = &a.counter();
  // Here the instance is given back first, so the same one returns with the new value.
  a.RemoveCounter();
  a.AddCounter(4);
  EXPECT_EQ(&a.counter(), second);
  EXPECT_THROW(a.AddCounter(5), ecs::ComponentAlreadyPresent);  // the new instance is returned to the pool
  EXPECT_THROW(a.AddCounter(5), ecs::ComponentAlreadyPresent);
  EXPECT_EQ(a.counter().Value, 4);
}

TEST(Accessors, AFailingSetterLeavesTheEntityAsItWas) {
  WorldContext world;
  WorldEntity& entity = world.CreateEntity();
  const ecs::Group<WorldEntity> portraits = world.GetGroup(WorldMatcher::Portrait);
  // The angle of -1 makes the setter throw while the component is being filled. It must not have
  // been attached by then, nor may the group have heard of it.
  EXPECT_THROW(entity.AddPortrait({"a"}, nullptr, -1), ecs::Error);
  EXPECT_FALSE(entity.hasPortrait());
  EXPECT_TRUE(portraits.IsEmpty());
  entity.AddPortrait({"b"}, nullptr, 90);
  EXPECT_EQ(entity.portrait().Angle(), 90);
}

// Shared by several contexts

TEST(SharedEntities, ReachOneComponentWhereverItStands) {
  WorldContext world;
  PastContext past;
  WorldEntity& now = world.CreateEntity();
  PastEntity& then = past.CreateEntity();
  // The interfaces are small handles that are passed by value and refer to the entity, so a change
  // through the copy reaches the real component: 3 + 1 gives 4 in both contexts.
  for (const IBodyEntity entity : {IBodyEntity(now), IBodyEntity(then)}) {
    entity.AddBody({1, 0, 0}, 3);
    entity.body().Speed += 1;
  }
  for (const IFrozenEntity entity : {IFrozenEntity(now), IFrozenEntity(then)}) entity.isFrozen(true);
  EXPECT_EQ(now.body().Speed, 4);
  EXPECT_EQ(then.body().Speed, 4);
  EXPECT_TRUE(now.isFrozen() && then.isFrozen());
  IBodyEntity(then).RemoveBody();
  EXPECT_THROW(IBodyEntity(then).body(), ecs::MissingComponent);

  // A type that isn't an entity must already be refused by the constructor's constraints, not by
  // an error within its body.
  static_assert(!std::constructible_from<IOwnerEntity, int&>);
}

TEST(Copies, GoToEntitiesOfOtherContexts) {
  WorldContext world, twin;
  PastContext past;
  WorldEntity& entity = world.CreateEntity();
  entity.AddBody({1, 2, 3}, 4);
  entity.AddSeason(Mood::Cold, {"snow"});
  entity.isFrozen(true);

  WorldEntity& copy = twin.CreateEntity();
  copy.CopyComponents(entity);
  EXPECT_EQ(copy.Components(), entity.Components());
  EXPECT_EQ(copy.season().Names, std::vector<std::string>{"snow"});

  PastEntity& then = past.CreateEntity();
  // A component can have a different index in each context, so the call names both the target and
  // the source.
  then.CopyComponent(PastEntity::Lookup::Body, entity, WorldEntity::Lookup::Body);
  entity.body().Speed = 9;
  // The copy has its own instance and keeps 4 when the original goes to 9.
  EXPECT_EQ(then.body().Speed, 4);
  // Both calls pair two different components, which would otherwise put a body where an owner or a
  // flag belongs.
  EXPECT_THROW(then.CopyComponent(PastEntity::Lookup::Owner, entity, WorldEntity::Lookup::Body), ecs::Error);
  EXPECT_THROW(then.CopyComponent(PastEntity::Lookup::Frozen, entity, WorldEntity::Lookup::Body), ecs::Error);
}

// Groups

TEST(Groups, FollowEveryChangeInJoiningOrder) {
  WorldContext world;
  WorldEntity& a = Counting(world, 0);
  WorldEntity& b = Counting(world, 0);
  WorldEntity& c = Counting(world, 0);
  const auto moving = world.GetGroup(WorldMatcher::AllOf(WorldMatcher::Counter).NoneOf(WorldMatcher::Frozen));
  const auto marked = world.GetGroup(WorldMatcher::AnyOf(WorldMatcher::Marker, WorldMatcher::Frozen));
  EXPECT_EQ(Indices(moving), (Expected{0, 1, 2}));

  a.isFrozen(true);
  b.isMarker(true);
  // Freezing `a` takes it out of the first group and into the second in a single change.
  EXPECT_EQ(Indices(moving), (Expected{1, 2}));
  EXPECT_EQ(Indices(marked), (Expected{0, 1}));
  // The marker is set before the flag is cleared, so `a` matches the second group without a break
  // and keeps its place there. It comes back to the first group as a newcomer, behind 1 and 2.
  a.isMarker(true);
  a.isFrozen(false);
  EXPECT_EQ(Indices(moving), (Expected{1, 2, 0}));
  EXPECT_EQ(Indices(marked), (Expected{0, 1}));
  b.Destroy();
  c.RemoveCounter();
  EXPECT_EQ(Indices(moving), Expected{0});
  EXPECT_EQ(moving.GetSingleEntity(), &a);
}

TEST(Groups, SurviveChangesWhileSomebodyWalksOverThem) {
  WorldContext world;
  for (int32_t i = 0; i < 6; ++i) Counting(world, i);
  const auto counters = world.GetGroup(WorldMatcher::Counter);
  // This copy stays as it is, so the loop can reach entities by number while the group changes.
  const std::vector<WorldEntity*> all = counters.GetEntities();
  Expected visited;
  for (WorldEntity& entity : counters) {
    const int32_t index = entity.CreationIndex();
    visited.push_back(index);
    if (index == 1) {
      all[0]->Destroy();  // already visited
      all[1]->Destroy();  // being visited
      all[3]->Destroy();  // still to come
      all[4]->RemoveCounter();
      all[4]->AddCounter(0);  // joins the group again
      for (int32_t i = 0; i < 100; ++i) Counting(world, i);
      // Entities 0, 1 and 3 are gone, which leaves 2, 5 and 4, and the 100 new ones make 103.
      EXPECT_EQ(Indices(counters).size(), 103u);
    }
  }
  // The walk skips those that left and doesn't reach those that joined after it began. That is why
  // 4 is missing, although it is a member again.
  EXPECT_EQ(visited, (Expected{0, 1, 2, 5}));
  // Joining again put 4 behind 5, ahead of the new entities.
  EXPECT_EQ(Indices(counters)[2], 4);
}

// Short groups are stored differently from long ones, which have gaps where entities left.
TEST(Groups, KeepTheirOrderWhileTheyGrow) {
  for (uint32_t seed = 1; seed <= 20; ++seed) {
    std::minstd_rand random(seed);
    WorldContext world;
    const auto counters = world.GetGroup(WorldMatcher::Counter);
    std::vector<WorldEntity*> all;
    for (int32_t i = 0; i < 12; ++i) all.push_back(&world.CreateEntity());
    Expected members;
    // Changes a random entity and repeats the change in `members`, a plain list that serves as the
    // model: leaving closes the gap, joining appends.
    const auto joinOrLeave = [&] {
      WorldEntity& entity = *all[random() % all.size()];
      if (std::erase(members, entity.CreationIndex()) != 0) return entity.RemoveCounter();
      entity.AddCounter(0);
      members.push_back(entity.CreationIndex());
    };
    for (int round = 0; round < 30; ++round) {
      joinOrLeave();
      // One more change for each visited entity, so members come and go in the middle of the walk.
      // It still ends, because newcomers aren't visited.
      for ([[maybe_unused]] WorldEntity& entity : counters) joinOrLeave();
      ASSERT_EQ(Indices(counters), members) << "seed " << seed << ", round " << round;
      for (const WorldEntity* entity : all) ASSERT_EQ(counters.Contains(*entity), entity->hasCounter());
    }
  }
}

TEST(Groups, HaveOneSingleEntityOrNone) {
  WorldContext world;
  const auto counters = world.GetGroup(WorldMatcher::Counter);
  // An empty group gives null, but two members are an error, as neither could be preferred.
  EXPECT_EQ(counters.GetSingleEntity(), nullptr);
  Counting(world, 0);
  Counting(world, 0);
  EXPECT_THROW(counters.GetSingleEntity(), ecs::Error);
}

TEST(Matchers, PrintNames) {
  const auto matcher =
      WorldMatcher::AllOf(WorldMatcher::Body, WorldMatcher::Counter).NoneOf(WorldMatcher::Frozen);
  EXPECT_EQ(ToString(matcher.Filter(), WorldComponentsLookup::componentNames),
            "AllOf(Body, Counter).NoneOf(Frozen)");
}

// Indices

TEST(Indices, FindEntitiesByTheKeyTheyHaveNow) {
  WorldContext world;
  WorldEntity& early = world.CreateEntity();
  early.AddOwner(1);
  const auto ones = world.GetEntitiesWithOwner(1);
  const auto twos = world.GetEntitiesWithOwner(2);
  WorldEntity& late = world.CreateEntity();
  late.AddOwner(1);
  // `ones` was fetched before the second entity existed and still follows the index.
  EXPECT_EQ(Indices(ones), (Expected{0, 1}));

  early.ReplaceOwner(2);
  EXPECT_EQ(Indices(ones), Expected{1});
  EXPECT_EQ(Indices(twos), Expected{0});
  // Changed in place, which the index doesn't notice: the entity must still leave it later.
  late.owner().Id = 5;
  // The entity was filed under 1 and now says 5. Looking it up by its present value would leave it
  // behind in `ones`.
  late.RemoveOwner();
  EXPECT_TRUE(ones.IsEmpty());
  world.Reset();
  EXPECT_TRUE(twos.IsEmpty());
}

// Unique components

TEST(UniqueComponents, HaveOneHolder) {
  WorldContext world;
  EXPECT_FALSE(world.hasSeason());
  EXPECT_THROW(world.season(), ecs::MissingComponent);
  // Setting a unique component creates the entity that holds it, and gives it back.
  WorldEntity& entity = world.SetSeason(Mood::Warm, {});
  try {
    world.SetSeason(Mood::Cold, {});
    // Reached only if the second SetSeason() doesn't throw, as it must while there is a holder.
    FAIL();
  } catch (const ecs::Error& error) {
    EXPECT_STREQ(
        error.what(),
        "Could not set Season!\nWorld already has an entity with SeasonComponent!\nYou should check if the "
        "context already has a seasonEntity before setting it or use context.ReplaceSeason().");
  }
  world.ReplaceSeason(Mood::Cold, {});
  // Replacing keeps the holder, so references to the entity stay good.
  EXPECT_EQ(world.seasonEntity(), &entity);
  EXPECT_EQ(world.season().Mood, Mood::Cold);
  world.RemoveSeason();
  // The holder is destroyed along with its component, or the context would fill up with empty
  // entities.
  EXPECT_EQ(world.Count(), 0u);

  world.isWinter(true);
  // Setting the flag again must not create a second holder.
  world.isWinter(true);
  EXPECT_EQ(world.Count(), 1u);
  world.isWinter(false);
  EXPECT_EQ(world.Count(), 0u);
}

// Life of entities and contexts

TEST(Contexts, CountAnewAfterAReset) {
  WorldContext world, other;
  const auto counters = world.GetGroup(WorldMatcher::Counter);
  // An entity in another context must not shift the numbers in this one, nor be removed by its
  // reset.
  Counting(other, 0);
  // The second round shows that numbers start at 0 again, and that a group fetched before the
  // reset still follows the context.
  for (int round = 0; round < 2; ++round) {
    EXPECT_EQ(Counting(world, 0).CreationIndex(), 0);
    EXPECT_EQ(Counting(world, 0).CreationIndex(), 1);
    EXPECT_EQ(counters.Count(), 2u);
    world.Reset();
    EXPECT_EQ(world.Count(), 0u);
    EXPECT_TRUE(counters.IsEmpty());
  }
  EXPECT_EQ(other.Count(), 1u);
}

TEST(Entities, AreNotUsedAgainWhileRetained) {
  WorldContext world;
  WorldEntity& kept = Counting(world, 0);
  // Each Retain() needs its Release(). Until then, the destroyed entity can't be handed out and
  // the world refuses a reset.
  kept.Retain();
  kept.Destroy();
  EXPECT_NE(&world.CreateEntity(), &kept);
  EXPECT_THROW(world.Reset(), ecs::Error);
  kept.Release();
  EXPECT_NO_THROW(world.Reset());
  EXPECT_EQ(&world.CreateEntity(), &kept);
}

}  // namespace
}  // namespace ecs_test
