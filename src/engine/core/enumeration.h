#pragma once

#include "engine/core/error.h"

namespace core {

struct EnumMember {
  std::string_view name;
  int64_t value;
};

// The members of an enumeration in declaration order, found by name or value.
class EnumTable {
 public:
  EnumTable(std::string_view declaration, std::span<const int64_t> values);

  std::span<const EnumMember> Members() const { return _members; }
  std::string_view Name(int64_t value) const;  // empty when no member has the value
  std::optional<int64_t> Parse(std::string_view name) const;
  std::optional<int64_t> ParseIgnoringCase(std::string_view name) const;

 private:
  std::vector<EnumMember> _members;
  std::unordered_map<int64_t, uint32_t> _byValue;
  std::unordered_map<std::string_view, uint32_t> _byName;
};

namespace detail {
// Stands for an enumerator while the table is made, so that "Gems = 1 << 2" and "All = Coins | Gems" work
// out.
struct Enumerator {
  Enumerator() : value(next) { Record(); }
  Enumerator(int64_t v) : value(v) { Record(); }
  operator int64_t() const { return value; }
  void Record() {
    next = value + 1;
    recorded->push_back(value);
  }
  int64_t value;
  static thread_local int64_t next;
  static thread_local std::vector<int64_t>* recorded;
};
}  // namespace detail

template <class E>
concept NamedEnum = std::is_enum_v<E> && requires {
  TableOf(E());
};

template <NamedEnum E>
std::string_view Name(E value) {
  return TableOf(E()).Name(static_cast<int64_t>(value));
}

template <NamedEnum E>
std::optional<E> Parse(std::string_view name) {
  const auto value = TableOf(E()).Parse(name);
  return value ? std::optional(static_cast<E>(*value)) : std::nullopt;
}

template <NamedEnum E>
std::optional<E> ParseIgnoringCase(std::string_view name) {
  const auto value = TableOf(E()).ParseIgnoringCase(name);
  return value ? std::optional(static_cast<E>(*value)) : std::nullopt;
}

template <NamedEnum E>
std::span<const EnumMember> Members() {
  return TableOf(E()).Members();
}

namespace detail {
template <auto Value>
consteval bool HasName() {  // the compiler writes other values as "(Kind)7"
  return std::string_view(__PRETTY_FUNCTION__).find("= (") == std::string_view::npos;
}
}  // namespace detail

// Counts the members with consecutive values from 0 on. For use below a table with a row for each:
// static_assert(std::size(rows) == core::MemberCount<Kind>());
template <class E, size_t From = 0>
consteval size_t MemberCount() {
  if constexpr (detail::HasName<static_cast<E>(From)>())
    return MemberCount<E, From + 1>();
  else
    return From;
}

}  // namespace core

// Declares an enumeration, at namespace scope, whose members know their names. Its forward declaration:
// enum class PrizeKind : int32_t;
//
//   ENUM(PrizeKind, int32_t, Coins, Gems = 1 << 2, Card)
//   core::Name(PrizeKind::Gems);  core::Parse<PrizeKind>("Card");
#define ENUM(Type, Base, ...)                                      \
  enum class Type : Base { __VA_ARGS__ };                          \
  inline const ::core::EnumTable& TableOf(Type) {                  \
    static const ::core::EnumTable table = [] {                    \
      std::vector<int64_t> values;                                 \
      ::core::detail::Enumerator::next = 0;                        \
      ::core::detail::Enumerator::recorded = &values;              \
      { [[maybe_unused]] ::core::detail::Enumerator __VA_ARGS__; } \
      return ::core::EnumTable(#__VA_ARGS__, values);              \
    }();                                                           \
    return table;                                                  \
  }
