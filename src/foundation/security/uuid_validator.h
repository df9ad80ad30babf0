#pragma once

namespace foundation {

struct UUIDValidator {
  // 8-4-4-4-12 hexadecimal digits of any case, nothing around them.
  static bool IsValidUUID(std::string_view accountId) {
    return accountId.size() == 36 && std::ranges::all_of(accountId, [&](const char& c) {
             const auto at = &c - accountId.data();
             const bool hyphen = at == 8 || at == 13 || at == 18 || at == 23;
             return hyphen ? c == '-' : std::isxdigit(static_cast<unsigned char>(c)) != 0;
           });
  }
};

}  // namespace foundation
