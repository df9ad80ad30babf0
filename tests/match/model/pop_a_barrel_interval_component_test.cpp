/*
 * Checks that the current interval is found by identity of content, not by its address.
 */
#include "match/model/components/pop_a_barrel_interval_component.h"

#include <gtest/gtest.h>

#include "match/model/pop_a_barrel_gameplay_interval.h"

namespace match {
namespace {

TEST(PopABarrelInterval, KnowsTheCurrentOneByItsIdentifier) {
  const auto first = std::make_shared<PopABarrelGameplayInterval>();
  const auto second = std::make_shared<PopABarrelGameplayInterval>();
  PopABarrelIntervalComponent intervals{nullptr, {first, second}};
  EXPECT_EQ(intervals.GetIntervalIndex(), -1);
  // A copy keeps the identifier of its source, so it is found at index 1 although the pointer
  // differs. A newly made interval has an identifier of its own and gives -1, as does a null
  // pointer.
  intervals.CurrentInterval = std::make_shared<PopABarrelGameplayInterval>(*second);
  EXPECT_EQ(intervals.GetIntervalIndex(), 1);
  intervals.CurrentInterval = std::make_shared<PopABarrelGameplayInterval>();
  EXPECT_EQ(intervals.GetIntervalIndex(), -1);
}

}  // namespace
}  // namespace match
