#include "metagame/caches/player_tokens_cache.h"

#include <gtest/gtest.h>

#include "engine/core/json.h"

namespace metagame {
namespace {

struct Owner final : IPlayerTokensAvailability {
  Owner(std::string kind, bool isOpen) : kind(std::move(kind)), isOpen(isOpen) {}
  bool CheckEventAvailability() const override { return isOpen; }
  std::string TokenKind() const override { return kind; }
  std::string kind;
  bool isOpen;
};

TEST(PlayerTokensCacheTest, EveryChangeIsCountedReportedAndShown) {
  PlayerTokensCache cache;
  std::string reports;
  cache.SetAnalytics([&](int32_t delta, std::string_view kind, int32_t before) {
    reports += std::string(kind) + std::to_string(delta) + " of " + std::to_string(before) + ", ";
  });
  int changes = 0;
  const auto observer = cache.AddCacheObserverCallback([&](const IPlayerTokensCache&) { ++changes; }, true);

  cache.UpdateCache(json::Parse(R"({"playerTokens": [{"Amount": 3, "tokenKind": "a"}]})"));
  cache.AddTokenReward({{"a", 2}, {"b", 4}});
  cache.Consume(6, "a");
  cache.Consume(1, "unknown");
  EXPECT_EQ(changes, 4);
  EXPECT_EQ(cache.GetAmountOf("a"), -1);
  EXPECT_EQ(cache.GetAmountOf("b"), 4);
  EXPECT_EQ(cache.GetTokens().size(), 2);
  EXPECT_EQ(reports, "a2 of 3, b4 of 0, a-6 of 5, unknown-1 of 0, ");

  const json::Value twice =
      json::Parse(R"({"PlayerTokens": [{"amount": 1, "tokenKind": "a"}, {"amount": 2, "tokenKind": "a"}]})");
  EXPECT_THROW(cache.UpdateCache(twice), core::Error);
  EXPECT_EQ(cache.GetAmountOf("b"), 4);
}

TEST(PlayerTokensCacheTest, OnlyTheirEventsTakeTokens) {
  PlayerTokensCache cache;
  EXPECT_FALSE(cache.ShouldPresentTokens("season_token"));
  cache.AddAvailability(std::make_shared<Owner>("season_token", false));
  cache.AddAvailability(std::make_shared<Owner>(" ", true));
  EXPECT_FALSE(cache.CheckTokenAvailability(" "));
  cache.AddTokenReward({{"season_token", 1}});
  EXPECT_TRUE(cache.ShouldPresentTokens("season_token"));
  EXPECT_FALSE(cache.CheckTokenAvailability("season_token"));
  cache.AddAvailability(std::make_shared<Owner>("season_token", true));
  EXPECT_TRUE(cache.CheckTokenAvailability("season_token"));
}

}  // namespace
}  // namespace metagame
