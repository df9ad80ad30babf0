#pragma once

#include "foundation/security/unique_id.h"

namespace match {

// A stretch of a pop-a-barrel match. Copies stand for the same one.
class PopABarrelGameplayInterval {
 public:
  bool IsInterval(const PopABarrelGameplayInterval& other) const { return _id == other._id; }

 private:
  foundation::UniqueId _id = foundation::UniqueId::Generate();
};

}  // namespace match
