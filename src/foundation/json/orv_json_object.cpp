/*
 * Wraps JSON values as shared objects, with null standing for whatever is empty. Children are
 * wrapped by the same function, one level at a time and only on request.
 */
#include "foundation/json/orv_json_object.h"

namespace foundation {

OrvJson OrvJsonObject::CreateFromNode(const json::Value& token) {
  // Zero and false are not empty and do get an object.
  const bool empty = token.IsNull() || (token.IsText() && token.Text().empty()) ||
                     ((token.IsArray() || token.IsObject()) && token.Size() == 0);
  return empty ? nullptr : OrvJson(new OrvJsonObject(token));
}

const core::OrderedMap<std::string, OrvJson>& OrvJsonObject::KeyValuePairs() const {
  // Built on the first call and kept, which works because the token is const.
  if (!_keyValuePairs) {
    core::OrderedMap<std::string, OrvJson> pairs;
    for (const json::Member& member : _token.Members()) pairs[member.key] = CreateFromNode(member.value);
    _keyValuePairs = std::move(pairs);
  }
  return *_keyValuePairs;
}

std::vector<OrvJson> OrvJsonObject::DeserializePartialArray(std::string_view key) const {
  std::vector<OrvJson> parts;
  // Empty items stay in the result as null, so positions match the array.
  if (const json::Value* array = _token.Find(key); array && array->IsArray())
    for (const json::Value& item : array->Items()) parts.push_back(CreateFromNode(item));
  return parts;
}

}  // namespace foundation
