/*
 * Checks when a match silences the game's connections and how it ends, through a fake that turns
 * each request into a flag. While the pause is enabled, MetagamePauseScope applies it when made;
 * End lifts it and runs one callback, exit or restart. A scope that is destroyed without End gives
 * its hold back through core::DispatchQueue, so the effect shows after the queue has run.
 */
#include "match/assembly/client/metagame_pause.h"

#include <gtest/gtest.h>

#include "engine/core/dispatch_queue.h"

namespace match {
namespace {

struct Connections final : IMetagameConnections {
  void ListenToMetagame(bool listen) override { listens = listen; }
  void ConnectChat(bool connect) override { chats = connect; }
  void SetLiveopsToolsActive(bool active) override { tools = active; }
  bool IsInitialized() const override { return initialized; }
  bool IsConnected() const override { return connected; }

  bool listens = true, chats = true, tools = true;
  bool initialized = false, connected = true;
};

struct MetagameSilenceTest : ::testing::Test {
  // Lists the connections that aren't silenced.
  std::string Running() const {
    return std::string(connections->listens ? "metagame " : "") + (connections->chats ? "chat " : "") +
           (connections->tools ? "tools" : "");
  }

  const std::shared_ptr<Connections> connections = std::make_shared<Connections>();
  bool isEnabled = true;
  std::string story;
  const std::shared_ptr<MetagamePause> silence = std::make_shared<MetagamePause>(
      connections, [this] { return isEnabled; }, [this] { story += "restart "; });
  const std::function<void()> exit = [this] { story += "exit "; };
};

TEST_F(MetagameSilenceTest, EndsWithTheMatchAndStartsOverWithoutAMetagame) {
  const struct {
    bool enabled, initialized, connected;
    const char* expected;
  } cases[] = {{true, true, false, "exit "},
               {true, false, true, "exit "},
               {true, false, false, "restart "},
               {false, false, false, "exit "}};
  // The cases share one pause and one fake, so each has to leave all connections running for the
  // next. While enabled, a metagame that is initialized or connected leads to exit; with neither,
  // restart runs in its place.
  for (const auto& [enabled, initialized, connected, expected] : cases) {
    isEnabled = enabled;
    MetagamePauseScope match(silence);
    EXPECT_EQ(Running(), enabled ? "" : "metagame chat tools");
    connections->initialized = initialized;
    connections->connected = connected;
    story.clear();
    match.End(exit);
    EXPECT_EQ(story, expected);
    EXPECT_EQ(Running(), "metagame chat tools");
  }
}

TEST_F(MetagameSilenceTest, ARestartWaitsForTheMatchesEnd) {
  MetagamePauseScope match(silence);
  // A refused request is kept: End then runs restart instead of exit, although the fake is
  // connected, which by itself leads to exit.
  EXPECT_FALSE(silence->Restart());
  match.SetPlaying(false);
  EXPECT_EQ(story, "") << "under the result";
  match.End(exit);
  EXPECT_EQ(story, "restart ");
  EXPECT_TRUE(silence->Restart());
  EXPECT_EQ(story, "restart restart ");
}

// Players who see their result, or buy another run, need the back end.
TEST_F(MetagameSilenceTest, TheMetagameIsThereBetweenTheRuns) {
  auto match = std::make_unique<MetagamePauseScope>(silence);
  for (int run = 0; run < 2; ++run) {
    match->SetPlaying(true);
    EXPECT_EQ(Running(), "");
    match->SetPlaying(false);
    EXPECT_EQ(Running(), "metagame ");
  }
  auto rematch = std::make_unique<MetagamePauseScope>(silence);
  EXPECT_EQ(Running(), "");
  // The old scope goes while the rematch's already exists, so the queued release must find the
  // pause still held and leave the connections off.
  match = nullptr;
  core::DispatchQueue::Run();
  EXPECT_EQ(Running(), "");
  rematch = nullptr;  // the rematch doesn't take place
  EXPECT_EQ(Running(), "") << "the game may start over on this";
  core::DispatchQueue::Run();
  EXPECT_EQ(Running(), "metagame chat tools");
}

}  // namespace
}  // namespace match
