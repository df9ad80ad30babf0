#pragma once

namespace core {

// The hash of a name, computed at compile time: looking up a value by it compares no text.
struct NameId {
  uint64_t hash = 0;

  constexpr NameId() = default;
  constexpr NameId(std::string_view name) : hash(0xcbf29ce484222325u) {
    for (const char c : name) hash = (hash ^ static_cast<unsigned char>(c)) * 0x100000001b3u;
  }
  constexpr NameId(const char* name) : NameId(std::string_view(name)) {}
  NameId(const std::string& name) : NameId(std::string_view(name)) {}

  auto operator<=>(const NameId&) const = default;
};

}  // namespace core

template <>
struct std::hash<core::NameId> {
  size_t operator()(core::NameId id) const { return id.hash; }
};
