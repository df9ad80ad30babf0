#include "foundation/network/download_progress.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/core/engine_test.h"
#include "engine/core/until.h"

namespace foundation {
namespace {

using DownloadProgressTest = core::EngineTest;

// A server that sends what the test says.
struct ScriptedServer {
  ScriptedServer() {
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    auto* const place = reinterpret_cast<sockaddr*>(&address);
    EXPECT_EQ(bind(socket, place, size) | listen(socket, 1) | getsockname(socket, place, &size), 0);
    url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port)) + "/";
  }
  ~ScriptedServer() {
    HangUp();
    close(socket);
  }
  void Say(const std::string& text) {
    if (client < 0) client = accept(socket, nullptr, nullptr);
    EXPECT_EQ(send(client, text.data(), text.size(), 0), ssize_t(text.size()));
  }
  void HangUp() { close(std::exchange(client, -1)); }

  int socket = ::socket(AF_INET, SOCK_STREAM, 0), client = -1;
  std::string url;
};

TEST_F(DownloadProgressTest, CountsWhatAnEarlierAttemptHasBrought) {
  struct Case {
    const char *status, *range;
    float percent;
  };
  for (const auto& [status, range, percent] : {Case{"206 Partial Content", "bytes=500-", 75},
                                               {"200 OK", "bytes=500-", 50},  // the server starts over
                                               {"200 OK", "", 50}}) {
    ScriptedServer server;
    ProgressInfo last;
    std::optional<FailureInfo> failure;
    const auto progress = core::Make<DownloadProgress>();
    const auto answer = progress->StartListening(
        {.url = server.url, .headers = {{"range", range}}}, [&](const ProgressInfo& info) { last = info; },
        [&](const FailureInfo& info) { failure = info; }, 0.01);
    server.Say("HTTP/1.1 " + std::string(status) + "\r\nContent-Length: 500\r\n\r\n" + std::string(250, 'a'));
    const auto step = [] { core::Frame::Step(0.01f); };
    EXPECT_TRUE(core::testing::Until([&] { return last.PercentCompleted == percent; }, step)) << status;
    EXPECT_FALSE(last.IsDone);
    server.Say(std::string(250, 'a'));
    EXPECT_TRUE(core::testing::Until([&] { return last.IsDone; }, step));
    EXPECT_EQ(last.PercentCompleted, 100);
    EXPECT_EQ(answer.Get().body.size(), 500u);
    EXPECT_FALSE(failure);
  }
}

TEST_F(DownloadProgressTest, TellsWhyADownloadFailed) {
  const std::tuple<const char*, FailureKind, int32_t> cases[] = {
      {"HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n", FailureKind::Http, 404},
      {"HTTP/1.1 200 OK\r\nContent-Length: 500\r\n\r\nabc", FailureKind::Network, 0},
      {"", FailureKind::RequestPaused, 0}};
  for (const auto& [said, kind, code] : cases) {
    ScriptedServer server;
    std::optional<FailureInfo> failure;
    core::CancelSource pause;
    const auto progress = core::Make<DownloadProgress>();
    const auto answer = progress->StartListening(
        {server.url}, nullptr, [&](const FailureInfo& info) { failure = info; }, 1, pause.Token());
    if (kind == FailureKind::RequestPaused)
      pause.Cancel();
    else
      server.Say(said);
    server.HangUp();
    EXPECT_TRUE(core::testing::Until([&] { return failure.has_value(); })) << said;
    EXPECT_EQ(failure->Kind, kind);
    EXPECT_EQ(failure->ResponseCode, code);
    EXPECT_FALSE(failure->Message.empty());
  }
}

TEST(DownloadHelper, ReadsRanges) {
  using Range = DownloadHelper::Range;
  const std::pair<const char*, std::optional<Range>> cases[] = {{"bytes=100-", Range{100, {}}},
                                                                {"bytes=100-199", Range{100, 199}},
                                                                {"bytes=-5", {}},
                                                                {"bytes=1-2-3", {}},
                                                                {"bytes=1", {}},
                                                                {"lines=1-2", {}}};
  for (const auto& [header, range] : cases)
    EXPECT_EQ(DownloadHelper::TryGetRangeHeaderValues({.url = "", .headers = {{"Range", header}}}), range)
        << header;
}

}  // namespace
}  // namespace foundation
