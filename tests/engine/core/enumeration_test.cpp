#include "engine/core/enumeration.h"

#include <gtest/gtest.h>

#include "engine/core/ordered_map.h"

ENUM(PrizeKind, int32_t, Coins, Gems = 1 << 2, Card, All = Coins | Gems)

TEST(Enumeration, NamesBothWays) {
  EXPECT_EQ(core::Name(PrizeKind::Card), "Card");
  EXPECT_EQ(static_cast<int>(PrizeKind::Card), 5);
  EXPECT_EQ(core::Parse<PrizeKind>("Gems"), PrizeKind::Gems);
  EXPECT_EQ(core::Parse<PrizeKind>("gems"), std::nullopt);
  EXPECT_EQ(core::ParseIgnoringCase<PrizeKind>("gems"), PrizeKind::Gems);
  EXPECT_EQ(core::Name(static_cast<PrizeKind>(77)), "");
  EXPECT_EQ(core::Members<PrizeKind>().size(), 4u);
}

TEST(OrderedMap, KeepsOrderAcrossGrowthAndErasing) {
  core::OrderedMap<std::string, int> map;
  for (int i = 40; i > 0; --i) map[std::to_string(i)] = i;
  EXPECT_TRUE(map.erase("20"));
  EXPECT_FALSE(map.contains("20"));
  EXPECT_EQ(map.at("19"), 19);
  EXPECT_EQ(map.begin()->first, "40");
  EXPECT_EQ(map.AtIndex(20).first, "19");
  EXPECT_THROW(map.at("20"), core::OutOfRange);
  EXPECT_THROW(map.Add("19", 1), core::DuplicateKey);
}
