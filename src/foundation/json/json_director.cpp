/*
 * Copies JSON objects so that their direct plain members become texts, leaving the source
 * untouched. The array version sends each element through the object version.
 */
#include "foundation/json/json_director.h"

namespace foundation {

static std::string TextOf(const json::Value& value) {
  if (value.IsNull()) return {};
  if (value.IsBool()) return value.Bool() ? "True" : "False";
  return json::ToText(value);
}

json::Value ToOrvJson(const json::Value& object) {
  if (!object.IsObject() || object.Size() == 0) return {};
  json::Value converted = json::Object();
  for (const auto& [key, value] : object.Members())
    converted.Set(key, value.IsObject() || value.IsArray() ? value : json::Value(TextOf(value)));
  return converted;
}

// Elements that convert to null keep their place, so positions match the input.
std::vector<json::Value> ToOrvJson(std::span<const json::Value> array) {
  std::vector<json::Value> converted;
  for (const json::Value& element : array) converted.push_back(ToOrvJson(element));
  return converted;
}

}  // namespace foundation
