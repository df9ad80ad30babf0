/*
 * Rebuilds JSON values with renamed member names. Both directions share WithNames(), which walks
 * the value, and differ only in the function that renames a key.
 */
#include "backend/platform/snake_case.h"

#include "engine/core/fields.h"

namespace backend {

// The casts to uint8_t matter: the character functions are undefined for negative chars.
static bool IsName(std::string_view key) {
  return !key.empty() && std::islower(static_cast<uint8_t>(key[0])) &&
         std::ranges::all_of(key, [](uint8_t c) { return std::isalnum(c) || c == '_'; });
}

// "soft_currency" becomes "softCurrency" and "tour_2" becomes "tour2". An underscore at the end
// stays.
static std::string ToCamelCase(std::string_view name) {
  std::string renamed;
  for (size_t i = 0; i < name.size(); ++i)
    if (name[i] == '_' && i + 1 < name.size())
      renamed += static_cast<char>(std::toupper(static_cast<uint8_t>(name[++i])));
    else
      renamed += name[i];
  return renamed;
}

template <class F>
static json::Value WithNames(const json::Value& value, const F& rename) {
  if (value.IsArray()) {
    json::Value items = json::Array();
    for (const json::Value& item : value.Items()) items.Add(WithNames(item, rename));
    return items;
  }
  if (!value.IsObject()) return value;
  json::Value members = json::Object();
  // Members under a key that stays, such as an id, are still renamed.
  for (const auto& [key, member] : value.Members())
    members.Set(IsName(key) ? rename(key) : key, WithNames(member, rename));
  return members;
}

json::Value ToSnakeCase(const json::Value& value) {
  return WithNames(value, [](const std::string& key) { return json::Rename(key, json::Naming::Snake); });
}

json::Value FromSnakeCase(const json::Value& value) { return WithNames(value, ToCamelCase); }

}  // namespace backend
