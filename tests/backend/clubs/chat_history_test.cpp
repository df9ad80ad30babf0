/*
 * Takes one history through a disk that fails and comes back, then reads the same folder with a
 * second history. Messages are numbered as they are said, so a lost, doubled or misplaced one
 * breaks the countdown from the newest. The first history is destroyed before the second opens the
 * folder, as in a restart.
 */
#include "backend/clubs/chat_history.h"

#include "engine/core/engine_test.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "engine/core/until.h"
#include "metagame/model/clubs/chat_message.h"

namespace backend {

using ChatHistoryTest = core::EngineTest;

TEST_F(ChatHistoryTest, HasEachMessageOnceWhateverBecomesOfTheDisk) {
  const logging::Capture log;
  const Controls controls(core::Folders::Data() / "controls.json");
  const Clock clock(controls);
  const std::filesystem::path folder = core::Folders::Data() / "history", away = folder.string() + ".away";
  const std::string club = "chat/rudara/room/club/1", platforms = "chat/courtfall/room/1";
  const std::string large(metagame::ChatMessage::MaxBytes + 1, 'x');
  // Expects 200 messages, the newest first, which is number `latest`.
  const auto expect = [&](const ChatHistory& history, int latest) {
    // With 350 said, the list has to run from 350 down to 151. A failed ASSERT leaves only this
    // lambda.
    const json::Value all = history.Of(club);
    ASSERT_EQ(all.Size(), 200);
    for (const json::Value& message : all.Items())
      ASSERT_EQ(message["payload"].Text(), std::to_string(latest--));
  };
  int said = 0;
  {
    ChatHistory history(folder, clock);
    const auto say = [&](int count) {
      while (count-- > 0) history.Remember(club, std::to_string(++said));
    };
    say(150);
    history.Remember(club, large);
    history.Remember(platforms, large);
    // From here on saving fails, and the history has to answer without the disk.
    std::filesystem::rename(folder, away);
    say(200);
    expect(history, 350);
    EXPECT_TRUE(core::testing::Until([&] { return log.Contains("can't be saved"); }));
    say(20);
    std::filesystem::rename(away, folder);
    expect(history, 370);
    EXPECT_TRUE(core::testing::Until([&] { return !std::filesystem::is_empty(folder); }));
    expect(history, 370);
    say(10);
  }
  const ChatHistory next(folder, clock);
  expect(next, 380);
  // A message one byte over MaxBytes is still kept, across the restart too.
  EXPECT_EQ(next.Of(platforms).Size(), 1);
}

}  // namespace backend
