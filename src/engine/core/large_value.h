#pragma once

// For structs with many members: their constructors, assignments and destructor are compiled once, by
// LARGE_VALUE_MEMBERS in a source file, not in every file that uses them.
#define LARGE_VALUE(Type)           \
  Type();                           \
  Type(const Type&);                \
  Type(Type&&) noexcept;            \
  Type& operator=(const Type&);     \
  Type& operator=(Type&&) noexcept; \
  ~Type()

#define LARGE_VALUE_MEMBERS(Type)                   \
  Type::Type() = default;                           \
  Type::Type(const Type&) = default;                \
  Type::Type(Type&&) noexcept = default;            \
  Type& Type::operator=(const Type&) = default;     \
  Type& Type::operator=(Type&&) noexcept = default; \
  Type::~Type() = default
