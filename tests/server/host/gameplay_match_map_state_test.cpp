/*
 * Checks the states of rooms, which follow from the matches started and finished in them. A room
 * is absent before its first match, occupied while it has one, and ready after its last has
 * finished.
 */
#include "server/host/gameplay_match_map_state.h"

#include <gtest/gtest.h>

TEST(GameplayMatchMapStateTest, RoomsAreKnownFromTheirFirstMatchOn) {
  server::GameplayMatchMapState rooms;
  EXPECT_EQ(json::Write(rooms.GetMapState()), "{}");
  std::string reported;
  // Writes the map from within Finish, which shows that room 2 is already ready when listeners are
  // called.
  const core::Connection finished = rooms.OnFinish.Add([&] { reported = json::Write(rooms.GetMapState()); });
  rooms.Start(2, "a");
  rooms.Start(5, "b");
  rooms.Finish(2, "a");
  EXPECT_EQ(reported, R"({"2":"ready","5":"occupied"})");
  EXPECT_EQ(rooms.GetFreeIndexes(), std::vector<int32_t>{2});
  // This form gives each known room as occupied, even room 2, which is free.
  EXPECT_EQ(json::Write(rooms.GetOccupiedMapState()), R"({"2":"occupied","5":"occupied"})");
}

// After a crash, the back end may give a room away that still has a match.
TEST(GameplayMatchMapStateTest, ARoomIsFreeOnceAllItsMatchesHaveEnded) {
  server::GameplayMatchMapState rooms;
  rooms.Start(2, "a");
  rooms.Start(2, "b");
  rooms.Finish(2, "a");
  EXPECT_EQ(json::Write(rooms.GetMapState()), R"({"2":"occupied"})");
  EXPECT_TRUE(rooms.GetFreeIndexes().empty());
  rooms.Finish(2, "b");
  EXPECT_EQ(json::Write(rooms.GetMapState()), R"({"2":"ready"})");
}
