#pragma once

#include "engine/core/fields.h"
#include "engine/core/ordered_map.h"

// Typed reads of server answers, converting between numbers, texts and booleans as json::Read does. A
// json::Value stands for what is nested in the answer: an object, or an array.
//
//   using namespace foundation::SimpleJsonExtension;
//   offer.Price = Get<int32_t>(json, "price");
//   offer.Badge = GetWithDefault(json, "badge", std::string("none"));

namespace foundation::SimpleJsonExtension {

namespace detail {

const json::Value* Find(const json::Value& json, std::string_view key);  // null when absent or null
std::span<const json::Value> ListAt(const json::Value& json, std::string_view key);
[[noreturn]] void FailElement(const json::Value& element, std::string_view type);
void LogElement(const json::Value& element, std::string_view type);
void ExpectNested(const json::Value& value, std::string_view key);  // an object, an array or null

template <class T>
T Convert(const json::Value& value, std::string_view key) {
  if constexpr (std::is_same_v<T, json::Value>) ExpectNested(value, key);
  return json::Read<T>(value, json::Lenient, key);
}

// Lists hold integers as int64_t and other numbers as double, and their elements are never converted.
template <class T>
bool Is(const json::Value& value) {
  if constexpr (std::is_same_v<T, bool>) return value.IsBool();
  if constexpr (std::is_same_v<T, int64_t>) return value.GetKind() == json::Kind::Int;
  if constexpr (std::is_same_v<T, double>) return value.GetKind() == json::Kind::Real;
  if constexpr (std::is_same_v<T, std::string>) return value.IsText();
  if constexpr (std::is_same_v<T, json::Value>) return value.IsObject() || value.IsArray();
  return false;
}

template <class T>
constexpr std::string_view TypeName() {
  if constexpr (std::is_same_v<T, bool>) return "Boolean";
  if constexpr (std::is_same_v<T, std::string>) return "String";
  if constexpr (std::is_same_v<T, json::Value>) return "JsonObject";
  if constexpr (std::is_same_v<T, float>) return "Single";
  if constexpr (std::is_same_v<T, double>) return "Double";
  if constexpr (std::is_integral_v<T>) {
    constexpr std::string_view names[] = {"SByte", "Byte",   "Int16", "UInt16",
                                          "Int32", "UInt32", "Int64", "UInt64"};
    return names[2 * std::countr_zero(sizeof(T)) + std::is_unsigned_v<T>];
  }
  return "Object";
}

}  // namespace detail

// Absent and null are core::InvalidCast for numbers, booleans and dates, and empty for everything else.
template <class T>
T Get(const json::Value& json, std::string_view key) {
  const json::Value* value = detail::Find(json, key);
  return detail::Convert<T>(value ? *value : json::Value(), key);
}

// The default stands for absent and null only; a value that doesn't convert is an error.
template <class T>
T GetWithDefault(const json::Value& json, std::string_view key, std::type_identity_t<T> defaultValue) {
  const json::Value* value = detail::Find(json, key);
  return value ? detail::Convert<T>(*value, key) : std::move(defaultValue);
}

template <class T>
std::vector<T> GetList(const json::Value& json, std::string_view key) {
  std::vector<T> list;
  for (const json::Value& element : detail::ListAt(json, key)) {
    if (!detail::Is<T>(element)) detail::FailElement(element, detail::TypeName<T>());
    list.push_back(json::Read<T>(element));
  }
  return list;
}

// None, and a line in the log, when an element is no T.
template <class T>
std::optional<std::vector<T>> ToList(const json::Value& array) {
  std::vector<T> list;
  for (const json::Value& element : array.Items()) {
    if (!detail::Is<T>(element)) {
      detail::LogElement(element, detail::TypeName<T>());
      return std::nullopt;
    }
    list.push_back(json::Read<T>(element));
  }
  return list;
}

template <class Key, class T, class KeyMapper>
core::OrderedMap<Key, T> ToDictionary(const json::Value& json, const KeyMapper& keyMapper) {
  core::OrderedMap<Key, T> map;
  for (const json::Member& member : json.Members())
    map.Add(keyMapper(member.key), detail::Convert<T>(member.value, member.key));
  return map;
}

template <class T>
core::OrderedMap<std::string, T> ToDictionary(const json::Value& json) {
  return ToDictionary<std::string, T>(json, std::identity());
}

}  // namespace foundation::SimpleJsonExtension
