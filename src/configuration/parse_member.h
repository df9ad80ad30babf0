#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/text.h"

namespace configuration {

// Parses a member by its name or its number. Any number is accepted.
template <core::NamedEnum E>
std::optional<E> ParseMember(std::string_view text) {
  if (const auto member = core::Parse<E>(text)) return member;
  const auto number = core::ParseNumber<int32_t>(text);
  return number ? std::optional(static_cast<E>(*number)) : std::nullopt;
}

// The same, but a number that no member has counts as a misspelt name.
template <core::NamedEnum E>
std::optional<E> ParseKnownMember(std::string_view text) {
  const std::optional<E> member = ParseMember<E>(text);
  return member && !core::Name(*member).empty() ? member : std::nullopt;
}

}  // namespace configuration
