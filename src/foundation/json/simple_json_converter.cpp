/*
 * Prepares server answers for typed reads by copying each object with its plain members as texts
 * and wrapping the copy.
 */
#include "foundation/json/simple_json_converter.h"

namespace foundation {

OrvJson SimpleJsonConverter::ToOrvJson(const json::Value& jsonObject) {
  if (jsonObject.IsNull()) return nullptr;
  json::Value converted = json::Object();
  for (const auto& [key, value] : jsonObject.Members())
    converted.Set(key, value.IsArray() || value.IsObject() ? value : json::Value(json::ToText(value)));
  // An object without members becomes null here, in CreateFromNode.
  return OrvJsonObject::CreateFromNode(converted);
}

std::vector<OrvJson> SimpleJsonConverter::ToOrvJsonArray(const json::Value& jsonArray) {
  std::vector<OrvJson> objects;
  if (jsonArray.IsNull()) return objects;
  // Nulls keep the place of other items, so positions match.
  for (const json::Value& item : jsonArray.Items())
    objects.push_back(item.IsObject() ? ToOrvJson(item) : nullptr);
  return objects;
}

}  // namespace foundation
