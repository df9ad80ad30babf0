#include "match/ecs/matcher.h"

namespace ecs {

std::string ToString(const ComponentFilter& filter, std::span<const std::string_view> componentNames) {
  std::string text;
  const auto list = [&](std::string_view kind, const ComponentMask& mask) {
    std::string names;
    for (uint32_t component = 0; component < componentNames.size(); ++component) {
      if (!(mask[component / 64] >> (component % 64) & 1)) continue;
      names += names.empty() ? "" : ", ";
      names += componentNames[component];
    }
    if (names.empty()) return;
    text += text.empty() ? "" : ".";
    text += std::string(kind) + "(" + names + ")";
  };
  list("AllOf", filter.all);
  list("AnyOf", filter.any);
  list("NoneOf", filter.none);
  return text;
}

}  // namespace ecs
