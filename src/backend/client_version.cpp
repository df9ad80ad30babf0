#include "backend/client_version.h"

#include "engine/core/text.h"

namespace backend {

static std::vector<int32_t> NumbersOf(std::string_view version) {
  std::vector<int32_t> numbers;
  for (const std::string_view part : core::Split(version, '.'))
    numbers.push_back(core::ParseNumber<int32_t>(part).value_or(0));
  while (!numbers.empty() && numbers.back() == 0) numbers.pop_back();
  return numbers;
}

bool IsOlderVersion(std::string_view version, std::string_view other) {
  return NumbersOf(version) < NumbersOf(other);
}

}  // namespace backend
