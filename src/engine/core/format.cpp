#include "engine/core/format.h"

#include "engine/core/text.h"

namespace core {
namespace {

// A number as decimal digits: 0.d₁d₂d₃… · 10^point. Floating-point numbers take their shortest digits, so
// that 0.15 rounds the way a reader expects.
struct Decimal {
  bool negative = false;
  std::string digits;  // none for zero
  int point = 0;

  void Normalize() {
    const size_t first = std::min(digits.find_first_not_of('0'), digits.size());
    digits.erase(0, first);
    point -= static_cast<int>(first);
    digits.erase(digits.find_last_not_of('0') + 1);
    if (digits.empty()) point = 0;
  }

  void Round(int decimals) {  // rounds halves away from zero
    const int keep = point + decimals;
    if (keep >= static_cast<int>(digits.size())) return;
    const bool up = keep >= 0 && digits[static_cast<size_t>(keep)] >= '5';
    digits.resize(static_cast<size_t>(std::max(keep, 0)));
    if (up) {
      int i = keep - 1;
      while (i >= 0 && digits[static_cast<size_t>(i)] == '9') digits[static_cast<size_t>(i--)] = '0';
      if (i >= 0) {
        ++digits[static_cast<size_t>(i)];
      } else {
        digits.insert(0, 1, '1');
        ++point;
      }
    }
    Normalize();
    negative = negative && !digits.empty();
  }

  char Digit(int place) const {  // place 0: ones; −1: tenths
    const int i = point - 1 - place;
    return i >= 0 && i < static_cast<int>(digits.size()) ? digits[static_cast<size_t>(i)] : '0';
  }

  std::string Integer(int least = 1, bool grouped = false) const {
    std::string text;
    for (int place = std::max(point, least) - 1; place >= 0; --place) {
      text += Digit(place);
      if (grouped && place > 0 && place % 3 == 0) text += ',';
    }
    return text;
  }
  std::string Decimals(int most, int least) const {
    std::string text;
    const int shown = std::clamp(static_cast<int>(digits.size()) - point, least, most);
    for (int place = 1; place <= shown; ++place) text += Digit(-place);
    return text;
  }
};

template <std::integral T>
Decimal ToDecimal(T value) {
  Decimal out;
  out.digits = std::to_string(value);
  if (out.digits[0] == '-') {
    out.negative = true;
    out.digits.erase(0, 1);
  }
  out.point = static_cast<int>(out.digits.size());
  out.Normalize();
  return out;
}

template <std::floating_point T>
Decimal ToDecimal(T value) {
  char buffer[64];
  const auto end =
      std::to_chars(buffer, buffer + sizeof buffer, std::abs(value), std::chars_format::scientific).ptr;
  const std::string_view text(buffer, static_cast<size_t>(end - buffer));  // d.ddde±xx
  const size_t exponent = text.find('e');
  Decimal out;
  out.negative = value < 0;
  out.digits = Replace(text.substr(0, exponent), ".", "");
  out.point = ParseNumber<int>(text.substr(exponent + 1)).value_or(0) + 1;
  out.Normalize();
  return out;
}

std::string General(const Decimal& n, bool whole) {
  std::string text = n.negative ? "-" : "";
  if (whole || (n.point > -4 && n.point <= 15)) {
    text += n.Integer();
    const std::string decimals = n.Decimals(INT_MAX, 0);
    return decimals.empty() ? text : text + '.' + decimals;
  }
  text += n.digits.substr(0, 1);
  if (n.digits.size() > 1) text += '.' + n.digits.substr(1);
  const int exponent = n.point - 1;
  text += exponent < 0 ? "E-" : "E+";
  return text + (std::abs(exponent) < 10 ? "0" : "") + std::to_string(std::abs(exponent));
}

std::string Fixed(Decimal n, int decimals, bool grouped) {
  n.Round(decimals);
  std::string text = n.negative ? "-" : "";
  text += n.Integer(1, grouped);
  return decimals > 0 ? text + '.' + n.Decimals(decimals, decimals) : text;
}

// A pattern's section for one sign, parsed.
struct Pattern {
  std::string before, after;  // literal text around the digits
  int leastInteger = 0, leastDecimals = 0, mostDecimals = 0, shift = 0;
  bool grouped = false, digits = false;

  explicit Pattern(std::string_view text) {
    bool decimals = false, comma = false;
    int integers = 0, firstZero = -1;
    for (size_t i = 0; i < text.size(); ++i) {
      const char c = text[i];
      if (c == '0' || c == '#') {
        digits = true;
        if (decimals) {
          ++mostDecimals;
          if (c == '0') leastDecimals = mostDecimals;
        } else {
          if (comma) grouped = true;
          if (c == '0' && firstZero < 0) firstZero = integers;
          ++integers;
        }
      } else if (c == '.') {
        decimals = true;
      } else if (c == ',') {
        comma = digits;
      } else {
        std::string& literal = digits ? after : before;
        if (c == '\'' || c == '"') {
          const size_t end = std::min(text.find(c, i + 1), text.size());
          literal += text.substr(i + 1, end - i - 1);
          i = end;
        } else if (c == '\\' && i + 1 < text.size()) {
          literal += text[++i];
        } else {
          if (c == '%') shift += 2;
          literal += c;
        }
      }
    }
    if (firstZero >= 0) leastInteger = integers - firstZero;
  }
};

std::string Custom(Decimal n, std::string_view format) {
  std::vector<std::string_view> sections = Split(format, ';');  // positive; negative; zero
  const auto rounded = [&](std::string_view section) {
    Decimal copy = n;
    const Pattern pattern(section);
    copy.point += copy.digits.empty() ? 0 : pattern.shift;
    copy.Round(pattern.mostDecimals);
    return copy;
  };
  std::string_view section = sections[0];
  bool sign = n.negative;
  if (n.negative && sections.size() > 1 && !sections[1].empty()) {
    section = sections[1];
    sign = false;
  }
  if (sections.size() > 2 && rounded(section).digits.empty()) section = sections[2];

  const Pattern pattern(section);
  const Decimal shown = rounded(section);
  std::string text = sign && shown.negative ? "-" : "";
  text += pattern.before;
  if (pattern.digits) {
    if (shown.point > 0 || pattern.leastInteger > 0)
      text += shown.Integer(pattern.leastInteger, pattern.grouped);
    const std::string decimals = shown.Decimals(pattern.mostDecimals, pattern.leastDecimals);
    if (!decimals.empty()) text += '.' + decimals;
  }
  return text + pattern.after;
}

std::optional<std::string> FormatDecimal(const Decimal& n, std::string_view format, bool whole,
                                         uint64_t bits) {
  if (format.empty()) return General(n, whole);
  const char letter = format[0] & ~0x20;
  const bool standard = (letter >= 'A' && letter <= 'Z') && format.size() <= 3 &&
                        format.find_first_not_of("0123456789", 1) == std::string_view::npos;
  if (!standard) return Custom(n, format);
  const auto precision = ParseNumber<int>(format.substr(1));
  switch (letter) {
    case 'N': return Fixed(n, precision.value_or(2), true);
    case 'F': return Fixed(n, precision.value_or(2), false);
    case 'P': {
      Decimal percent = n;
      if (!n.digits.empty()) percent.point += 2;
      return Fixed(percent, precision.value_or(2), true) + " %";
    }
    case 'G':
    case 'R': return General(n, whole);
    case 'D':
      if (!whole) return std::nullopt;
      return (n.negative ? "-" : "") + n.Integer(std::max(1, precision.value_or(1)));
    case 'X': {
      if (!whole) return std::nullopt;
      char buffer[16];
      const auto end = std::to_chars(buffer, buffer + sizeof buffer, bits, 16).ptr;
      std::string text(buffer, end);
      if (format[0] == 'X')
        std::ranges::transform(text, text.begin(), [](char c) { return c >= 'a' ? c - 32 : c; });
      const size_t width = static_cast<size_t>(precision.value_or(1));
      return std::string(width > text.size() ? width - text.size() : 0, '0') + text;
    }
    default: return std::nullopt;
  }
}

// Fills the hole at the start of `text` and removes it. Returns false and changes nothing if it is malformed.
bool FillHole(std::string_view& text, std::span<const Token> tokens, std::string& out) {
  const size_t end = text.find('}');
  if (end == std::string_view::npos) return false;
  std::string_view hole = text.substr(1, end - 1), format;
  if (const size_t colon = hole.find(':'); colon != std::string_view::npos) {
    format = hole.substr(colon + 1);
    hole = hole.substr(0, colon);
  }
  int width = 0;
  if (const size_t comma = hole.find(','); comma != std::string_view::npos) {
    const auto number = ParseNumber<int>(Trim(hole.substr(comma + 1)));
    if (!number || std::abs(int64_t(*number)) > 1000) return false;
    width = *number;
    hole = hole.substr(0, comma);
  }
  const auto index = ParseNumber<uint32_t>(Trim(hole));
  if (!index || *index >= tokens.size()) return false;
  const auto value = tokens[*index].Text(format);
  if (!value) return false;

  size_t length = 0;  // in characters
  for (const char c : *value) length += (c & 0xC0) != 0x80;
  const size_t wanted = static_cast<size_t>(std::abs(width));
  const std::string padding(wanted > length ? wanted - length : 0, ' ');
  out += width > 0 ? padding + *value : *value + padding;
  text.remove_prefix(end + 1);
  return true;
}

}  // namespace

std::optional<std::string> Token::Text(std::string_view format) const {
  return std::visit(
      [&](const auto& value) -> std::optional<std::string> {
        using T = std::decay_t<decltype(value)>;
        if constexpr (std::is_same_v<T, bool>) {
          return value ? "True" : "False";
        } else if constexpr (std::is_same_v<T, std::string>) {
          return value;
        } else if constexpr (std::is_same_v<T, DateTime>) {
          return format.empty() ? value.Format() : value.Format(format);
        } else if constexpr (std::is_floating_point_v<T>) {
          if (std::isnan(value)) return "NaN";
          if (std::isinf(value)) return value < 0 ? "-Infinity" : "Infinity";
          return FormatDecimal(ToDecimal(value), format, false, 0);
        } else {
          return FormatDecimal(ToDecimal(value), format, true, static_cast<uint64_t>(value));
        }
      },
      _value);
}

std::string FormatPositional(std::string_view text, std::span<const Token> tokens, bool* fits) {
  std::string out;
  bool whole = true;
  while (!text.empty()) {
    const size_t plain = std::min(text.find_first_of("{}"), text.size());
    out += text.substr(0, plain);
    text.remove_prefix(plain);
    if (text.empty()) break;
    if (text.size() > 1 && text[1] == text[0]) {
      out += text[0];
      text.remove_prefix(2);
    } else if (text[0] == '}' || !FillHole(text, tokens, out)) {
      whole = false;
      out += text[0];
      text.remove_prefix(1);
    }
  }
  if (fits) *fits = whole;
  return out;
}

}  // namespace core
