#include "engine/http/http_client.h"

#include <dlfcn.h>
#include <gtest/gtest.h>
#include <netdb.h>

static std::atomic<bool> isLookingUp = false;

// The system's look-up of names, without an answer for one of them.
extern "C" int getaddrinfo(const char* node, const char* service, const addrinfo* hints, addrinfo** result) {
  if (node && std::string_view(node) == "silence.example") {
    isLookingUp = true;
    std::this_thread::sleep_for(std::chrono::seconds(3));
    isLookingUp = false;
    return EAI_AGAIN;
  }
  static const auto usual = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
  return usual(node, service, hints, result);
}

namespace http {

TEST(HttpClientTest, UnreachableServersAndForbiddenKindsOfAddressesAreAnswersToo) {
  for (const char* url : {"http://127.0.0.1:1/", "file:///etc/hostname", "nonsense://x"}) {
    const auto task = Send({url});
    core::RunUntilEnded(task.WithoutValue());
    EXPECT_FALSE(task.Get().HasAnswer()) << url;
    EXPECT_FALSE(task.Get().error.empty()) << url;
    EXPECT_TRUE(task.Get().body.empty()) << url;
  }
}

TEST(HttpClientTest, NobodyWaitsForTheLookUpOfAName) {
  const Response lost = core::RunUntilEnded(Send({.url = "http://silence.example/", .timeout = 0.1}));
  EXPECT_TRUE(lost.isTimeout);
  core::RunUntilEnded(Send({"http://127.0.0.1:1/"}));
  EXPECT_TRUE(isLookingUp);
}

}  // namespace http
