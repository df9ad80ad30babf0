#include "platform/pages/css_values.h"

#include "engine/core/css_color_names.h"
#include "engine/core/text.h"

namespace platform {

namespace {

struct UnitRow {
  std::string_view Name;
  CssUnit Unit;
  double Pixels;  // 0: it depends on the font
};
constexpr UnitRow kCssUnits[] = {
    {"em", CssUnit::Ems, 0},
    {"ex", CssUnit::Ex, 0},
    {"px", CssUnit::Pixels, 1},
    {"in", CssUnit::Inches, 96},
    {"cm", CssUnit::Centimeters, 96 / 2.54f},
    {"mm", CssUnit::Milimeters, 96 / 25.4f},
    {"pt", CssUnit::Points, 96 / 72.f},
    {"pc", CssUnit::Picas, 16},
};
constexpr size_t kUnitLength = 2;

const UnitRow* FindUnit(std::string_view name) {
  const auto row = std::ranges::find(kCssUnits, name, &UnitRow::Name);
  return row == std::end(kCssUnits) ? nullptr : &*row;
}

// Removes the unit from the length and returns it. Empty if there is none.
std::string_view TakeUnit(std::string_view& length) {
  if (length.size() <= kUnitLength) return {};
  const std::string_view unit = length.substr(length.size() - kUnitLength);
  if (!FindUnit(unit) && unit != "vw" && unit != "vh") return {};
  length.remove_suffix(kUnitLength);
  return unit;
}

// Accepts commas between thousands, as operators write them.
std::optional<double> ReadNumber(std::string_view text) {
  const std::string digits = core::Replace(core::Trim(text), ",", "");
  const auto number = core::ParseNumber<double>(digits);
  return number && std::isfinite(*number) ? number : std::nullopt;
}

// Removes a colour channel and its separator, such as "12,", from the text, and returns the channel.
std::optional<uint8_t> TakeChannel(std::string_view& text) {
  text = core::Trim(text);
  const size_t end = std::min(text.find_first_not_of("0123456789"), text.size());
  const auto channel = core::ParseNumber<uint8_t>(text.substr(0, end));
  text.remove_prefix(std::min(end + 1, text.size()));
  return channel;
}

std::optional<core::Color> ReadChannels(std::string_view text, bool withAlpha) {
  uint8_t channels[4] = {0, 0, 0, 255};
  for (size_t i = 0; i < (withAlpha ? 4 : 3); ++i) {
    const auto channel = TakeChannel(text);
    if (!channel) return std::nullopt;
    channels[i] = *channel;
  }
  return core::Color::FromBytes(channels[0], channels[1], channels[2], channels[3]);
}

}  // namespace

CssLength::CssLength(std::string_view length) {
  if (length.empty() || length == "0") return;
  if (length.ends_with('%')) {
    IsPercentage = true;
    Number = CssValueParser::ParseNumber(length, 1);
    return;
  }
  HasError = true;
  if (length.size() <= kUnitLength) return;
  const UnitRow* unit = FindUnit(length.substr(length.size() - kUnitLength));
  if (!unit) return;
  Unit = unit->Unit;
  const auto number = ReadNumber(length.substr(0, length.size() - kUnitLength));
  HasError = !number;
  Number = number.value_or(0);
}

std::vector<std::string_view> CssLength::FindAll(std::string_view text) {
  constexpr std::string_view kDigits = "0123456789";
  std::vector<std::string_view> lengths;
  size_t start = 0;
  while ((start = text.find_first_of(kDigits, start)) != text.npos) {
    size_t end = std::min(text.find_first_not_of(kDigits, start), text.size());
    if (start > 0 && text[start - 1] == '.')
      --start;
    else if (end + 1 < text.size() && text[end] == '.' && std::isdigit(uint8_t(text[end + 1])))
      end = std::min(text.find_first_not_of(kDigits, end + 1), text.size());
    if (FindUnit(text.substr(end, kUnitLength))) {
      end += kUnitLength;
      lengths.push_back(text.substr(start, end - start));
    }
    start = end;
  }
  return lengths;
}

double CssValueParser::ParseLength(std::string_view length, const LengthOptions& options) const {
  if (length.empty() || length == "0") return 0;
  if (length.ends_with('%')) return ParseNumber(length, options.hundredPercent);
  std::string_view unit = TakeUnit(length);
  if (unit.empty()) unit = options.defaultUnit;
  const double number = ParseNumber(length, options.hundredPercent);
  // The integer divisions are intended: pages are designed for whole pixels.
  if (unit == "vw") return number * (_canvas.HundredVw / 100);
  if (unit == "vh") return number * (_canvas.Height / 100);
  if (unit == "em") return number * options.emFactor;
  if (unit == "ex") return number * options.emFactor / 2;
  if (options.isFontSize && unit == "px") return number * 0.75;
  if (options.isFontSize && unit == "pt") return number;
  const UnitRow* row = FindUnit(unit);
  return row ? number * row->Pixels : 0;
}

double CssValueParser::ParseNumber(std::string_view number, double hundredPercent) {
  if (!number.ends_with('%')) return ReadNumber(number).value_or(0);
  return ReadNumber(number.substr(0, number.size() - 1)).value_or(0) / 100 * hundredPercent;
}

double CssValueParser::ParsePlainNumber(std::string_view length) {
  if (length.ends_with('%')) return ParseNumber(length, 1);
  TakeUnit(length);
  return ReadNumber(length).value_or(0);
}

bool CssValueParser::IsValidLength(std::string_view value) {
  if (value.size() < 2) return false;
  value.remove_suffix(value.ends_with('%') ? 1 : kUnitLength);
  return ReadNumber(value).has_value();
}

std::optional<core::Color> CssValueParser::TryGetColor(std::string_view text) {
  if (text.starts_with('#'))
    return text.size() == 4 || text.size() == 7 ? core::Color::ParseHex(text) : std::nullopt;
  if (!text.ends_with(')')) return core::FindCssColor(text);
  for (const std::string_view name : {"rgb(", "rgba("})
    if (core::EqualsIgnoringCase(text.substr(0, name.size()), name))
      return ReadChannels(text.substr(name.size()), name.size() == 5);
  return std::nullopt;
}

}  // namespace platform
