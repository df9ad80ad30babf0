#include "analytics/event_texts.h"

namespace analytics {

std::string DictionaryToString(const json::Value& parameters) {
  std::string text;
  for (const auto& [name, value] : parameters.Members()) text += name + ": " + json::ToText(value) + "\n";
  return text;
}

std::string Stringfy(const core::Vector3& position) {
  const auto write = [](float value) { return core::FormatNumber(value, "F2"); };
  return "(" + write(position.x) + ", " + write(position.y) + ", " + write(position.z) + ")";
}

std::string_view FormatEmptyId(std::string_view id) { return id.empty() ? kEmptyId : id; }

std::string_view DecodeVipTier(int32_t vipTier) {
  constexpr std::array<std::string_view, 4> names{"not_vip", "bronze", "silver", "gold"};
  return vipTier > 0 && vipTier < std::ssize(names) ? names[vipTier] : names[0];
}

}  // namespace analytics
