#pragma once

#include "engine/core/date_time.h"
#include "engine/core/fields.h"
#include "engine/core/ordered_map.h"

namespace foundation {

class OrvJsonObject;
using IOrvJsonObject = OrvJsonObject;
using OrvJson = std::shared_ptr<const OrvJsonObject>;

// A JSON value with typed reads. Null, empty texts and empty containers have no object: they are a null
// OrvJson. Records read from it match by their fields' names in any letter case, and may be incomplete.
class OrvJsonObject {
 public:
  static OrvJson CreateFromNode(const json::Value& token);

  std::string JsonString() const { return json::Write(_token); }
  const core::OrderedMap<std::string, OrvJson>& KeyValuePairs() const;
  OrvJson DeserializePartial(std::string_view key) const { return CreateFromNode(_token[key]); }
  std::vector<OrvJson> DeserializePartialArray(std::string_view key) const;  // empty when there is no array

  template <class T>
  T Deserialize() const {
    return json::Read<T>(_token);
  }
  template <class T>
  std::vector<T> DeserializeArray() const {
    return json::Read<std::vector<T>>(_token);
  }
  template <class T>
  T GetValue() const {
    return json::Read<T>(_token);
  }
  template <class T>
  T GetValue(std::string_view key) const {  // core::OutOfRange when absent
    return json::Read<T>(_token.At(key), json::Lenient, key);
  }

  // The default stands for an absent member, and for null unless T is a number, boolean, date or enumeration:
  // these can't be null, which is a core::InvalidCast. Without a key, reads the value itself.
  template <class T>
  T GetValueWithDefault(std::string_view key, std::type_identity_t<T> defaultValue) const {
    const json::Value* node = key.empty() ? &_token : _token.Find(key);
    constexpr bool nullable = std::is_class_v<T> && !std::is_same_v<T, core::DateTime>;
    if (!node || (nullable && node->IsNull())) return defaultValue;
    return json::Read<T>(*node, json::Lenient, key);
  }
  template <class T>
  T GetValueWithDefault(std::type_identity_t<T> defaultValue) const {
    return GetValueWithDefault<T>("", std::move(defaultValue));
  }

 private:
  explicit OrvJsonObject(const json::Value& token) : _token(token) {}

  const json::Value _token;
  mutable std::optional<core::OrderedMap<std::string, OrvJson>> _keyValuePairs;
};

}  // namespace foundation
