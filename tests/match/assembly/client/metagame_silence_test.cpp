/*
 * Covers MetagameSilence, which switches three connections off in Begin and on again in End, and
 * EnteringSilence, which holds the same silence before the match begins. End also chooses how to
 * go on: exit, with a call of Reconnect if the metagame is both initialized and connected, or
 * restart if it is neither. Dropping an EnteringSilence takes effect when core::DispatchQueue
 * runs.
 */
#include "match/assembly/client/metagame_silence.h"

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
  void Reconnect() override { reconnected = true; }

  bool listens = true, chats = true, tools = true;
  bool initialized = false, connected = false, reconnected = false;
};

TEST(MetagameSilence, EndsWithTheMatchAndStartsOverWithoutAMetagame) {
  const struct {
    bool enabled, initialized, connected;
    const char* expected;
  } cases[] = {{true, true, true, "reconnected exit"},
               {true, false, true, "exit"},
               {true, false, false, "restart"},
               {false, false, false, "exit"}};
  for (const auto& [enabled, initialized, connected, expected] : cases) {
    const auto connections = std::make_shared<Connections>();
    std::string left;
    MetagameSilence silence(
        connections, [enabled = enabled] { return enabled; }, [&] { left = "restart"; });
    silence.Begin();
    for (const bool runs : {connections->listens, connections->chats, connections->tools})
      EXPECT_EQ(runs, !enabled);

    connections->initialized = initialized;
    connections->connected = connected;
    silence.End([&] { left = "exit"; });
    // `left` holds the last callback that ran, and the flag adds the prefix: {true, true, true}
    // gives "reconnected " + "exit".
    EXPECT_EQ((connections->reconnected ? "reconnected " : "") + left, expected);
    EXPECT_TRUE(connections->listens && connections->chats && connections->tools);
  }
}

TEST(MetagameSilence, ARestartWaitsForTheMatchesEnd) {
  std::string story;
  MetagameSilence silence(
      std::make_shared<Connections>(), [] { return true; }, [&] { story += "restart "; });
  silence.Begin();
  silence.Restart();
  EXPECT_EQ(story, "");
  silence.End([&] { story += "exit "; });
  // The request made during the match and the absent metagame both call for a restart, yet it runs
  // once and exit not at all.
  EXPECT_EQ(story, "restart ");
  silence.Restart();
  EXPECT_EQ(story, "restart restart ");
}

// Between the two a lost metagame would cover the match.
TEST(MetagameSilence, IsUnbrokenFromTheFoundMatchToThePlayedOne) {
  const auto connections = std::make_shared<Connections>();
  const auto silence = std::make_shared<MetagameSilence>(connections, [] { return true; }, [] {});
  auto entering = std::make_unique<EnteringSilence>(silence);
  EXPECT_FALSE(connections->listens);
  // Begin comes before the entering silence is dropped, so the two overlap and the queued release
  // finds the match's silence in force.
  silence->Begin();
  entering = nullptr;
  core::DispatchQueue::Run();
  EXPECT_FALSE(connections->listens);
  silence->End([] {});

  entering = std::make_unique<EnteringSilence>(silence);  // the match is off
  entering = nullptr;
  // No Begin followed this time, so the release brings the connections back.
  core::DispatchQueue::Run();
  EXPECT_TRUE(connections->listens);
}

}  // namespace
}  // namespace match
