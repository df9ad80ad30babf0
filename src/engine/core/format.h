#pragma once

#include "engine/core/date_time.h"

// Texts with numbered holes:
//
//   FormatPositional("{0:n0} of {1,5:0.0}%", {12500, 7.25});   // "12,500 of   7.3%"

namespace core {

// A value for a hole.
class Token {
 public:
  Token(bool value) : _value(value) {}
  template <std::signed_integral T>
  Token(T value) : _value(static_cast<int64_t>(value)) {}
  template <std::unsigned_integral T>
  Token(T value) : _value(static_cast<uint64_t>(value)) {}
  Token(float value) : _value(value) {}
  Token(double value) : _value(value) {}
  Token(DateTime value) : _value(value) {}
  Token(std::string text) : _value(std::move(text)) {}
  Token(std::string_view text) : _value(std::string(text)) {}
  Token(const char* text) : _value(std::string(text ? text : "")) {}

  // Without a format, returns the plain text: 1250, 0.1, True. Returns nullopt if the format doesn't suit the
  // value.
  std::optional<std::string> Text(std::string_view format = {}) const;

  bool operator==(const Token&) const = default;

 private:
  std::variant<bool, int64_t, uint64_t, float, double, std::string, DateTime> _value;
};

// Fills "{index}", "{index,width}" and "{index:format}"; "{{" and "}}" stand for braces. Never throws: a hole
// that no token fits, or a stray brace, stays as it is and sets `fits` to false.
std::string FormatPositional(std::string_view text, std::span<const Token> tokens, bool* fits = nullptr);
inline std::string FormatPositional(std::string_view text, std::initializer_list<Token> tokens,
                                    bool* fits = nullptr) {
  return FormatPositional(text, std::span(tokens.begin(), tokens.size()), fits);
}

// Formats a number: "n0", "F2", "D4", "X", "P0", or a pattern such as "0.00", "#,##0", "+0%;-0%". Halves
// round away from zero. Returns an empty text if the format doesn't suit the number.
inline std::string FormatNumber(Token number, std::string_view format = {}) {
  return number.Text(format).value_or(std::string());
}

}  // namespace core
