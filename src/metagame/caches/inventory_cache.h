#pragma once

namespace metagame {

// The player's cards.
class IPlayerInventoryCache {
 public:
  virtual ~IPlayerInventoryCache() = default;
  virtual void AddQuantity(const std::string& itemId, int32_t quantity) = 0;  // may be less than zero
  virtual void EarnItem(const std::string& itemId, int32_t quantity, int32_t level) = 0;
  virtual void NotifyObservers() = 0;
};

}  // namespace metagame
