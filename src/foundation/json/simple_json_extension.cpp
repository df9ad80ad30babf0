/*
 * Holds the lookups and error reports that the header's templates share, so that they needn't be
 * templates themselves.
 */
#include "foundation/json/simple_json_extension.h"

#include "engine/core/format.h"
#include "engine/core/log.h"

namespace foundation::SimpleJsonExtension::detail {

// The result points into the given JSON value, which must outlive it.
const json::Value* Find(const json::Value& json, std::string_view key) {
  json.Members();  // reading from something else than an object is a mistake of the caller
  const json::Value* value = json.Find(key);
  return value && !value->IsNull() ? value : nullptr;
}

// An absent key, null and a value of another kind all end in the same error. The span refers to
// the elements inside the JSON value.
std::span<const json::Value> ListAt(const json::Value& json, std::string_view key) {
  const json::Value* value = Find(json, key);
  if (!value || !value->IsArray())
    throw core::Error("Object at key " + std::string(key) + " is not a json array!");
  return value->Items();
}

// Null passes, because Get hands on a null value for an absent key.
void ExpectNested(const json::Value& value, std::string_view key) {
  if (!value.IsNull() && !value.IsArray() && !value.IsObject())
    json::Place(key, json::Lenient)
        .Fail<core::InvalidCast>(std::string(json::Name(value.GetKind())) + " in place of object");
}

void FailElement(const json::Value& element, std::string_view type) {
  throw core::Error(
      core::FormatPositional("Value {0} in list is not of type {1}!", {json::ToText(element), type}));
}

// Unlike FailElement this returns, so ToList can go on to give its caller an empty optional.
void LogElement(const json::Value& element, std::string_view type) {
  logging::Error(
      "Failed to convert JsonArray to List<T> because value `{0}` is not of the expected type `{1}`",
      {json::ToText(element), type});
}

}  // namespace foundation::SimpleJsonExtension::detail
