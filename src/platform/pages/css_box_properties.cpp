/*
 * Gives access to a box's style by CSS names and turns relative sizes into absolute ones. One
 * table, made from CSS_PROPERTIES, serves reading, writing and inheriting, so a property added to
 * that list takes part in all three. Resolve works out the actual font first and then the lengths
 * that depend on it. It reads the parent's actual font, so parents must be resolved before their
 * children.
 */
#include "platform/pages/css_box_properties.h"

#include "engine/core/format.h"
#include "engine/core/text.h"

namespace platform {

namespace {

// Value points to a member of the class, not to a string of one box, so the same row works for
// every box.
struct PropertyRow {
  std::string CssName;
  std::string CssBoxProperties::*Value;
  bool IsInherited;
};

// BackgroundColor is "background-color".
std::string CssNameOf(std::string_view name) {
  std::string text;
  for (const char c : name) {
    if (std::isupper(uint8_t(c)) && !text.empty()) text += '-';
    text += char(std::tolower(uint8_t(c)));
  }
  return text;
}

const std::vector<PropertyRow>& PropertyRows() {
  constexpr bool Inherited = true, Own = false;
  static const std::vector<PropertyRow> rows{
#define PROPERTY_ROW(Name, initial, inheritance) {CssNameOf(#Name), &CssBoxProperties::Name, inheritance},
      CSS_PROPERTIES(PROPERTY_ROW)
#undef PROPERTY_ROW
  };
  return rows;
}

std::string CssBoxProperties::*FindProperty(std::string_view name) {
  // The keys are views of the names in PropertyRows(). That list is static and constant, so they
  // stay valid; changing it later would break the map.
  static const auto byName = [] {
    std::unordered_map<std::string_view, std::string CssBoxProperties::*> map;
    for (const PropertyRow& row : PropertyRows()) map.emplace(row.CssName, row.Value);
    return map;
  }();
  const auto found = byName.find(name);
  return found == byName.end() ? nullptr : found->second;
}

void SplitCornerRadius(CssBoxProperties& box) {
  // With no radius or more than four, the corners keep what they had.
  const auto radii = CssLength::FindAll(box.CornerRadius);
  if (radii.empty() || radii.size() > 4) return;
  // The first radius is that of the upper right corner.
  constexpr size_t kRadiusOfCorner[4][4] = {{0, 0, 0, 0}, {0, 0, 1, 1}, {0, 1, 2, 3}, {0, 1, 2, 3}};
  std::string* const corners[] = {&box.CornerNeRadius, &box.CornerNwRadius, &box.CornerSeRadius,
                                  &box.CornerSwRadius};
  // Follows the order of `corners`: "4px 8px" gives 4px to the first two and 8px to the last two.
  // With three radii, the fourth corner has none and keeps its value.
  for (size_t i = 0; i < std::size(corners); ++i) {
    const size_t radius = kRadiusOfCorner[radii.size() - 1][i];
    if (radius < radii.size()) *corners[i] = radii[radius];
  }
}

std::string InPoints(double size) { return *core::Token(float(size)).Text("0.0") + "pt"; }
std::string InPixels(double length) { return *core::Token(length).Text() + "px"; }

// Turns sizes that depend on the parent's into points, so that boxes inside inherit the same size.
std::string AbsoluteFontSize(const std::string& size, double parentSize) {
  // With a parent size of 12, "1.5em" becomes 18 points and "2ex" 12 points, as an ex counts as
  // half an em. Other units are kept as written.
  const auto lengths = CssLength::FindAll(size);
  if (!lengths.empty()) {
    const CssLength length(lengths[0]);
    if (length.HasError) return "medium";
    if (length.Unit == CssUnit::Ems) return InPoints(length.Number * parentSize);
    return length.Unit == CssUnit::Ex ? InPoints(length.Number * parentSize / 2) : std::string(lengths[0]);
  }
  if (size.ends_with('%')) return InPoints(CssValueParser::ParseNumber(size, parentSize));
  if (size == "smaller") return InPoints(parentSize - 2);
  if (size == "larger") return InPoints(parentSize + 2);
  // Names such as "large" are left for Resolve, which looks them up in kFontSizes.
  return size;
}

constexpr std::pair<std::string_view, double> kFontSizes[] = {
    {"medium", 11}, {"xx-small", 7}, {"x-small", 8},  {"small", 9},
    {"large", 13},  {"x-large", 14}, {"xx-large", 15}};

}  // namespace

std::string CssBoxProperties::GetPropertyValue(std::string_view name) const {
  const auto property = FindProperty(name);
  return property ? this->*property : "";
}

// Unknown names are ignored. Setting the corner radius overwrites the four single ones, so
// whichever is set last counts.
void CssBoxProperties::SetPropertyValue(std::string_view name, std::string_view value) {
  const auto property = FindProperty(name);
  if (!property) return;
  this->*property = value;
  if (property == &CssBoxProperties::CornerRadius) SplitCornerRadius(*this);
}

// Copies only the strings of inherited properties. The actual font isn't among them; Resolve makes
// it anew.
void CssBoxProperties::InheritStyle(const CssBoxProperties& parent) {
  for (const PropertyRow& row : PropertyRows())
    if (row.IsInherited) this->*row.Value = parent.*row.Value;
}

void CssBoxProperties::Resolve(const CssBoxProperties& parent, const CssValueParser& values) {
  if (FontFamily.empty()) FontFamily = "default";
  // Written back into the property, so that a child inherits the finished size and doesn't apply
  // the same factor again.
  FontSize = AbsoluteFontSize(FontSize, parent.ActualFont().Size);
  const auto named = std::ranges::find(kFontSizes, FontSize, &std::pair<std::string_view, double>::first);
  const double size =
      named == std::end(kFontSizes) ? values.ParseLength(FontSize, {.isFontSize = true}) : named->second;
  constexpr std::string_view kLightWeights[] = {"normal", "lighter", "", "inherit"};
  // A size of 1 or less is replaced by the default one. Every weight that isn't in the list above
  // counts as bold.
  _actualFont = {.Family = FontFamily,
                 .Size = size > 1 ? float(size) : RFont().Size,
                 .Bold = std::ranges::find(kLightWeights, FontWeight) == std::end(kLightWeights),
                 .Italic = FontStyle == "italic" || FontStyle == "oblique"};

  // From here on, an em is the height of the box's own font, so this must follow the setting of
  // _actualFont.
  const double em = _actualFont.Height();
  for (std::string* length : {&TextIndent, &WordSpacing})
    if (const CssLength read(*length); read.Unit == CssUnit::Ems && !read.HasError)
      *length = InPixels(read.Number * em);
  // Plain numbers count as ems: with a font height of 20, "1.5" becomes 30 pixels.
  if (LineHeight != "normal")
    LineHeight =
        InPixels(values.ParseLength(LineHeight, {.hundredPercent = em, .emFactor = em, .defaultUnit = "em"}));
}

}  // namespace platform
