/*
 * Checks the stored marks and counters of a player. MetagameLifetimeEvents puts the current
 * player's name before the key, while LifetimeEvents uses the key as it is; both work on the same
 * store.
 */
#include "metagame/model/player/lifetime_events.h"

#include "engine/core/engine_test.h"

namespace metagame {
namespace {

using LifetimeEventsTest = core::EngineTest;

TEST_F(LifetimeEventsTest, PlayersHaveSeparateEvents) {
  std::string player = "ann";
  // The name is fetched again for each lookup, so changing the variable switches players on the
  // same object.
  MetagameLifetimeEvents events([&] { return player; });
  events.MarkAllSeen({"popup", "hint"});
  EXPECT_TRUE(events.HasSeen("popup"));
  EXPECT_TRUE(LifetimeEvents().HasSeen("ann_popup"));
  player = "ben";
  EXPECT_FALSE(events.HasSeen("popup"));
  EXPECT_FALSE(events.HasSeenAll({"popup", "hint"}));
  events.MarkSeen("hint");
  EXPECT_TRUE(events.HasSeenAny({"popup", "hint"}));
  events.MarkSeen("hint", false);
  EXPECT_FALSE(events.HasSeen("hint"));
}

TEST_F(LifetimeEventsTest, NumbersCount) {
  LifetimeEvents events;
  events.IncrementLongData("count", 5);
  events.IncrementLongData("count");
  EXPECT_EQ(events.GetLongData("count"), 6);
  // Numbers are kept as text, which lets string and number calls share a key.
  EXPECT_EQ(core::Preferences::GetText("count"), "6");
  events.SetStringData("count", "many");
  // Text that isn't a number counts as 0, so adding 3 gives 3.
  events.IncrementLongData("count", 3);
  EXPECT_EQ(events.GetLongData("count"), 3);
  events.ClearEvent("count");
  EXPECT_EQ(events.GetStringData("count"), "");
}

}  // namespace
}  // namespace metagame
