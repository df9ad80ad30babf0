#pragma once

namespace match {

class PopABarrelGameplayInterval;

struct PopABarrelIntervalComponent {
  std::shared_ptr<PopABarrelGameplayInterval> CurrentInterval;
  std::vector<std::shared_ptr<PopABarrelGameplayInterval>> Intervals;

  int32_t GetIntervalIndex() const;  // -1 when the current one isn't among them
};

}  // namespace match
