#include "engine/http/http_client.h"

#include <gtest/gtest.h>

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

}  // namespace http
