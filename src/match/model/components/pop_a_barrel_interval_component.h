#pragma once

namespace match {

class PopABarrelGameplayInterval;

struct PopABarrelIntervalComponent {
  std::shared_ptr<PopABarrelGameplayInterval> CurrentInterval;
  std::vector<std::shared_ptr<PopABarrelGameplayInterval>> Intervals;

  int32_t GetIntervalIndex() const;  // -1 if the current interval isn't in the list
};

}  // namespace match
