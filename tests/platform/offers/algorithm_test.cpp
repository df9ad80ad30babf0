/*
 * Checks the list helpers on small number lists: searching hands back a pointer or index into the
 * caller's list, and filtered, transformed and generated sequences are turned into lists by
 * ToList.
 */
#include "platform/offers/algorithm.h"

#include <gtest/gtest.h>

namespace platform {
namespace {

TEST(AlgorithmTest, WorksOnLists) {
  const std::vector<int> list{1, 2, 3, 2};
  const auto isEven = [](int number) { return number % 2 == 0; };
  EXPECT_EQ(Algorithm::FindIf(isEven, list), &list[1]);
  EXPECT_EQ(Algorithm::FindIf(isEven, std::vector<int>()), nullptr);
  EXPECT_EQ(Algorithm::IndexOf(list, 2), 1);
  EXPECT_EQ(Algorithm::IndexOf(list, 4), -1);
  const auto [even, odd] = Algorithm::SeparateBy(isEven, list);
  EXPECT_EQ(even, (std::vector{2, 2}));
  EXPECT_EQ(odd, (std::vector{1, 3}));
  std::vector<int> changing = list;
  // The result refers to changing and tests its elements when read, so the list assigned later
  // gives 4, 2, 2.
  auto filtered = Algorithm::FilterBy(isEven, changing);
  EXPECT_EQ(Algorithm::ToList(filtered), even);
  changing = {4, 2, 3, 2};
  EXPECT_EQ(Algorithm::ToList(filtered), (std::vector{4, 2, 2}));
  EXPECT_EQ(Algorithm::ToList(Algorithm::Transform(list, [](int number) { return -number; })),
            (std::vector{-1, -2, -3, -2}));
  int calls = 0;
  // Nothing is called until ToList reads the three values.
  const auto generated = Algorithm::Generate([&] { return ++calls; }, 3);
  EXPECT_EQ(calls, 0);
  EXPECT_EQ(Algorithm::ToList(generated), (std::vector{1, 2, 3}));
}

}  // namespace
}  // namespace platform
