/*
 * Checks how JSON settings from a match overwrite the networking defaults, and how the connection
 * API is read from the same kind of JSON.
 */
#include "match/netcode/messages/networking_config.h"

#include <gtest/gtest.h>

#include "match/netcode/messages/connection_api.h"

namespace match {
namespace {

TEST(NetworkingConfig, TakesOverWhatTheMatchSets) {
  NetworkingConfig config;
  // Integers wrap to the width of their field instead of failing: 300 - 256 = 44, 70000 - 65536 =
  // 4464, and -1 becomes 2^32 - 1. Unknown keys are skipped.
  config.Override(json::Parse(R"({"pingTimeout": 1000, "maxConnectionAttempt": 300,
      "maxSentMessageQueueSize": 70000, "ackDelay": -1, "unknown": "ignored"})"));
  EXPECT_EQ(config.PingTimeout, 1000u);
  EXPECT_EQ(config.MaxConnectionAttempt, 44);
  EXPECT_EQ(config.MaxSentMessageQueueSize, 4464);
  EXPECT_EQ(config.AckDelay, 4294967295u);
  EXPECT_EQ(config.DisconnectTimeout, 4000u);
  for (const char* value : {"1.5", "\"1\"", "true", "null"}) {
    const auto settings = json::Parse(R"({"pingTimeout": )" + std::string(value) + "}");
    EXPECT_THROW(config.Override(settings), core::InvalidCast) << value;
  }
}

TEST(NetworkingConfig, NamesItsApi) {
  // A missing name falls back to ReliableUdp, and digits inside a string count as a name. A bare
  // JSON number, another letter case or trailing characters throw.
  for (const char* text :
       {"{}", "null", R"({"connectionAPI": "ReliableUdp"})", R"({"connectionAPI": "1"})"}) {
    EXPECT_EQ(GetConnectionAPI(json::Parse(text)), ConnectionAPI::ReliableUdp) << text;
  }
  for (const char* text : {R"({"connectionAPI": 1})", R"({"connectionAPI": "reliableudp"})",
                           R"({"connectionAPI": "1x"})", R"({"connectionAPI": ""})"}) {
    EXPECT_THROW(GetConnectionAPI(json::Parse(text)), core::Argument) << text;
  }
}

}  // namespace
}  // namespace match
