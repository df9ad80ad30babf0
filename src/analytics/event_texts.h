#pragma once

#include "engine/core/format.h"
#include "engine/core/json.h"
#include "engine/core/vector.h"

// How events write lists (a|b) and maps (a:1|b:2).
namespace analytics {

inline constexpr std::string_view kEmptyId = "00000000-0000-0000-0000-000000000000";

std::string DictionaryToString(const json::Value& parameters);  // one line per parameter, for logs

std::string Stringfy(const core::Vector3& position);  // (1.00, 2.50, 0.00)
inline std::string_view Stringfy(std::string_view text) { return text; }

// Joins the elements' texts. `write` returns the text of an element.
template <std::ranges::input_range Range, class Write>
std::string Stringfy(const Range& elements, const Write& write, std::string_view separator = "|") {
  std::string text;
  bool isFirst = true;
  for (const auto& element : elements) {
    if (!std::exchange(isFirst, false)) text += separator;
    text += write(element);
  }
  return text;
}
template <std::ranges::input_range Range>
requires(!std::convertible_to<const Range&, std::string_view>) std::string Stringfy(const Range& elements) {
  return Stringfy(elements, [](const auto& element) { return Stringfy(element); });
}

template <class Map>
std::string StringfyDictionary(const Map& map) {
  return Stringfy(map, [](const auto& entry) { return entry.first + ":" + json::ToText(entry.second); });
}

std::string_view FormatEmptyId(std::string_view id);  // kEmptyId if `id` is empty
std::string_view DecodeVipTier(int32_t vipTier);      // "gold", "not_vip"

}  // namespace analytics
