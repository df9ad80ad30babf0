#include "engine/http/http_client.h"

#include <dlfcn.h>
#include <gtest/gtest.h>
#include <netdb.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/core/until.h"

static std::atomic<bool> isLookingUp = false;

// Replaces the system's name lookup: the one of silence.example hangs until a test ends it.
extern "C" int getaddrinfo(const char* node, const char* service, const addrinfo* hints, addrinfo** result) {
  if (node && std::string_view(node) == "silence.example") {
    isLookingUp = true;
    core::testing::Until([] { return !isLookingUp; }, [] {});
    return EAI_AGAIN;
  }
  static const auto usual = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
  return usual(node, service, hints, result);
}

namespace http {

// Takes connections, but never answers.
struct SilentServer {
  SilentServer() {
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    auto* const place = reinterpret_cast<sockaddr*>(&address);
    EXPECT_EQ(bind(socket, place, size) | listen(socket, 1) | getsockname(socket, place, &size), 0);
    url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port)) + "/";
  }
  ~SilentServer() { close(socket); }

  int socket = ::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
  std::string url;
};

// Answers one request with what `answer` returns for the request's first line.
class OneAnswer {
 public:
  explicit OneAnswer(std::function<std::string(const std::string& line)> answer)
      : _thread([this, answer = std::move(answer)] {
          pollfd caller{_server.socket, POLLIN, 0};
          poll(&caller, 1, -1);
          const int client = accept(_server.socket, nullptr, nullptr);
          std::array<char, 1000> bytes;
          const std::string request(bytes.data(), recv(client, bytes.data(), bytes.size(), 0));
          const std::string text = answer(request.substr(0, request.find("\r\n")));
          send(client, text.data(), text.size(), MSG_NOSIGNAL);
          close(client);
        }) {}
  ~OneAnswer() { _thread.join(); }

  std::string Port() const { return _server.url.substr(_server.url.rfind(':')); }  // ":12345/"

 private:
  const SilentServer _server;
  std::thread _thread;
};

// Must run before the other tests. They leave a thread behind, which the forked process of a death test
// lacks.
TEST(HttpClientDeathTest, WhatWasSentLastLeavesBeforeTheProgramEnds) {
  const SilentServer server;
  const auto sendAndEnd = [&] {
    Send({.url = server.url, .method = "POST", .body = "goodbye"}).Forget();
    std::exit(0);
  };
  EXPECT_EXIT(sendAndEnd(), ::testing::ExitedWithCode(0), "");  // although nobody answers

  const int client = accept4(server.socket, nullptr, nullptr, 0);
  std::array<char, 1000> bytes;
  const ssize_t count = recv(client, bytes.data(), bytes.size(), MSG_WAITALL);
  EXPECT_TRUE(std::string_view(bytes.data(), std::max<ssize_t>(count, 0)).ends_with("goodbye"));
  close(client);
}

TEST(HttpClientTest, UnreachableServersAndForbiddenKindsOfAddressesAreAnswersToo) {
  for (const char* url : {"http://127.0.0.1:1/", "file:///etc/hostname", "nonsense://x"}) {
    const auto task = Send({url});
    core::RunUntilEnded(task.WithoutValue());
    EXPECT_FALSE(task.Get().HasAnswer()) << url;
    EXPECT_FALSE(task.Get().error.empty()) << url;
    EXPECT_TRUE(task.Get().body.empty()) << url;
  }
}

TEST(HttpClientTest, PatienceEndsWithAServerThatNeverAnswers) {
  const SilentServer server;
  const auto plain = Send({.url = server.url, .patience = 1}),
             secure = Send({.url = "https" + server.url.substr(4), .patience = 1});
  for (const auto& request : {plain, secure}) {
    const Response lost = core::RunUntilEnded(request);
    EXPECT_FALSE(lost.HasAnswer());
    EXPECT_TRUE(lost.isTimeout);
  }
}

TEST(HttpClientTest, OnlyOtherMachinesAreReachedThroughAProxy) {
  const std::pair<const char*, const char*> cases[] = {
      {"127.0.0.1", "GET / HTTP/1.1"},
      {"0.0.0.0", "GET / HTTP/1.1"},
      {"localhost", "GET / HTTP/1.1"},
      {"platform.localhost", "GET / HTTP/1.1"},
      {"play.example.com", "GET http://play.example.com"},  // proxies get the whole address
  };
  for (const auto& [host, line] : cases) {
    const OneAnswer server([](const std::string& line) { return "HTTP/1.1 200 OK\r\n\r\n" + line; });
    setenv("http_proxy", ("http://127.0.0.1" + server.Port()).c_str(), 1);
    const Response answer = core::RunUntilEnded(Send({"http://" + std::string(host) + server.Port()}));
    EXPECT_TRUE(answer.body.starts_with(line)) << host << ": " << answer.body;
  }
  unsetenv("http_proxy");
}

TEST(HttpClientTest, HeadersWithoutEndBehindABodyFillNoMemory) {
  const OneAnswer server([](const std::string&) {
    std::string answer = "HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n1\r\nx\r\n0\r\n";
    while (answer.size() < 1'000'000) answer += "x: 1\r\n";
    return answer + "\r\n";
  });
  EXPECT_FALSE(core::RunUntilEnded(Send({"http://127.0.0.1" + server.Port()})).HasAnswer());
}

TEST(HttpClientTest, NobodyWaitsForTheLookUpOfAName) {
  const Response lost = core::RunUntilEnded(Send({.url = "http://silence.example/", .timeout = 0.1}));
  EXPECT_TRUE(lost.isTimeout);
  core::RunUntilEnded(Send({"http://127.0.0.1:1/"}));
  EXPECT_TRUE(core::testing::Until([] { return isLookingUp.load(); }, [] {}));
  isLookingUp = false;
}

}  // namespace http
