/*
 * Puts inputs into a match, runs the history writer over them and checks the records it leaves. A
 * record's clock shows the server's tick 50, while the input inside keeps the tick it was made
 * for, 48 for the stroke.
 */
#include "match/model/components/stroke_input_component.h"
#include "match/model/history_context.h"
#include "match/netcode/server/netcode_match.h"

using namespace match;
using namespace match::testing;

TEST(ServerInputHistoryWriter, RecordsWhatIsSimulatedAtTheServersTick) {
  NetcodeMatch match{"ServerInputHistoryWriterSystems"};
  // One entity holds a stroke and a move, which must come out as two records.
  InputEntity& both = match.contexts.input.CreateEntity();
  both.AddStrokeInput(48, 1, {1, {1, 2, 3}, {}, 1, {}, 0, 0, 0.5f, 1, 1});
  both.AddMoveInput(48, 1, {4, 0, 5});
  match.contexts.input.CreateEntity().AddEmojiInput(49, 2, "smile");
  match.Step();
  // The count is still 3 after a second step, so no input is recorded twice.
  match.Step();
  ASSERT_EQ(match.contexts.history.Count(), 3u);
  for (const HistoryEntity& record : match.contexts.history.GetEntities()) EXPECT_EQ(record.clock().Tick, 50);
  const auto strokes = match.contexts.history.GetEntitiesWithStrokeInput(1);
  EXPECT_EQ(strokes.Single().strokeInput().InitialVelocity, core::Vector3(1, 2, 3));
  EXPECT_EQ(strokes.Single().strokeInput().SimulationTick, 48);
  EXPECT_EQ(match.contexts.history.GetEntitiesWithEmojiInput(2).Single().emojiInput().EmojiId, "smile");
  EXPECT_EQ(match.contexts.history.GetEntitiesWithMoveInput(1).Single().moveInput().Position,
            core::Vector3(4, 0, 5));
}
