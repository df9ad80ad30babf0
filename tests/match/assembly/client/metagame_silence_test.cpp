#include "match/assembly/client/metagame_silence.h"

#include <gtest/gtest.h>

namespace match {
namespace {

struct Connections final : IMetagameConnections {
  void AllowQueuedDownloads(bool allow) override { downloads = allow; }
  void ListenToMetagame(bool listen) override { listens = listen; }
  void ConnectChat(bool connect) override { chats = connect; }
  void SetLiveopsToolsActive(bool active) override { tools = active; }
  bool IsInitialized() const override { return initialized; }
  bool IsConnected() const override { return connected; }
  void Reconnect() override { reconnected = true; }

  bool downloads = true, listens = true, chats = true, tools = true;
  bool initialized = false, connected = false, reconnected = false;
};

TEST(MetagameSilence, EndsWithTheMatchAndStartsOverWithoutAMetagame) {
  const struct {
    bool full, initialized, connected;
    const char* expected;
  } cases[] = {{true, true, true, "reconnected exit"},
               {true, false, true, "exit"},
               {true, false, false, "restart"},
               {false, false, false, "exit"}};
  for (const auto& [full, initialized, connected, expected] : cases) {
    const auto connections = std::make_shared<Connections>();
    std::string left;
    MetagameSilence silence(
        connections, [full = full] { return full; }, [&] { left = "restart"; });
    silence.Begin();
    EXPECT_FALSE(connections->downloads);
    for (const bool runs : {connections->listens, connections->chats, connections->tools})
      EXPECT_EQ(runs, !full);

    connections->initialized = initialized;
    connections->connected = connected;
    silence.End([&] { left = "exit"; });
    EXPECT_EQ((connections->reconnected ? "reconnected " : "") + left, expected);
    EXPECT_TRUE(connections->downloads && connections->listens && connections->chats && connections->tools);
  }
}

}  // namespace
}  // namespace match
