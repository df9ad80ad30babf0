#include "backend/sent_json.h"

namespace backend {

bool IsNestedDeeper(const json::Value& value, int levels) {
  if (levels == 0) return value.Size() > 0;
  const auto isDeeper = [&](const json::Value& part) { return IsNestedDeeper(part, levels - 1); };
  if (value.IsArray()) return std::ranges::any_of(value.Items(), isDeeper);
  return value.IsObject() && std::ranges::any_of(value.Members(), isDeeper, &json::Member::value);
}

json::Value ParseSent(std::string_view text, std::string_view document) {
  constexpr int mostLevels = 64;
  json::Value sent = json::Parse(text, document);
  if (IsNestedDeeper(sent, mostLevels))
    throw core::Format(std::string(document) + " is nested deeper than " + std::to_string(mostLevels));
  return sent;
}

}  // namespace backend
