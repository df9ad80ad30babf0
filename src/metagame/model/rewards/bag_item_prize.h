#pragma once

namespace metagame {

// An amount of a card, booster, ticket or title that a bag holds.
struct BagItemPrize {
  std::string Id;
  int32_t Quantity = 0;
  bool operator==(const BagItemPrize&) const = default;
};

}  // namespace metagame
