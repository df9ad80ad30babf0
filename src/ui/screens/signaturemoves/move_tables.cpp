/*
 * Turns a move's attributes into small text tables, spreads tables over pages and creates their
 * widgets. BuildTable first looks for the attribute in a list of types that need a single line;
 * any other type gets a line per step, up to its full strength. The result is plain data, so
 * DivideIntoPages can count lines before CreateMoveTable creates a widget. An absent left text
 * runs through all of it: it means that there is one column instead of two.
 */
#include "ui/screens/signaturemoves/move_tables.h"

#include "engine/ui/layout.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

using enum AttributeIdentifierType;

namespace {

// Wraps text that is already final, such as a number. Texts with a key go through the Localizer
// instead.
LocalizedString Words(std::string text) { return LocalizedString(std::move(text)); }

// Attributes whose table has a single line: a count, or a percentage if there is a text below the heading.
// Without a heading, the table has the attribute's own.
struct SingleLine {
  AttributeIdentifierType type;
  // Localization keys. An empty one means that there is none.
  std::string_view heading, below;
};
// BuildTable searches this by type. A type that isn't listed gets a table with steps.
constexpr SingleLine kSingleLines[] = {
    {OPPONENT_STAMINA_CONSUMPTION, "sm_table_activation_label", "opponent_stamina_threshold_label"},
    {CONSUMPTION_BUFF_STAMINA, "sm_table_effect_label", "max_stamina_reduced_consumption_label"},
    {CHANCE_ACTIVATE, "", "attribute_chance_activate_sublabel"},
    {STROKE_COUNT_TO_ACTIVATE, "sm_table_strokes_label", ""},
    {STROKE_COUNT_ACTIVE, "sm_table_strokes_active_label", ""},
    {RALLIES_COUNT_ACTIVE, "sm_table_rallies_active_label", ""},
    {OUTER_LINE_VALUE, "sm_table_outer_line_label", ""},
    {INNER_LINE_VALUE, "sm_table_inner_line_label", ""},
    {STROKE_COUNT_TO_DEACTIVATE, "sm_table_strokes_deactivate_label", ""},
    {STROKES_TO_MAX, "sm_table_strokes_to_max_label", ""},
};

SignatureMoveTable BuildSingleLine(const SingleLine& kind, const SignatureMoveAttributeData& attribute) {
  // The text below is only added to a heading from the list. CHANCE_ACTIVATE has no such heading,
  // so it keeps the attribute's own label, and its second key merely makes the value a percentage.
  LocalizedString heading = kind.heading.empty() ? attribute.TableLabel() : Localizer::Localize(kind.heading);
  if (!kind.heading.empty() && !kind.below.empty())
    heading.Text += "\n" + Localizer::Localize(kind.below).Text;
  const bool isShare = !kind.below.empty();
  return {.Heading = {{}, std::move(heading)},
          .Lines = {{{},
                     Words(isShare ? std::to_string(Percent(attribute.Value)) + "%"
                                   : core::FormatNumber(attribute.Value, "0.##"))}}};
}

// Writes a factor as its distance from 1: 1.25 becomes "+ 25%" and 0.75 becomes "- 25%". The sign
// is written apart from the number, hence the abs. A factor of exactly 1 counts as a gain, "+ 0%".
std::string Change(float factor) {
  return (factor < 1 ? "- " : "+ ") + std::to_string(std::abs(Percent(factor - 1))) + "%";
}

}  // namespace

SignatureMoveTable BuildTable(const SignatureMoveAttributeData& attribute, bool isPercentageBased) {
  const auto single = std::ranges::find(kSingleLines, attribute.Identifier.Type(), &SingleLine::type);
  if (single != std::end(kSingleLines)) return BuildSingleLine(*single, attribute);

  SignatureMoveTable table{.Heading = {{}, attribute.TableLabel()}, .Lines = {}};
  // A points difference goes before a stack if the attribute has both. The left heading set here
  // also decides whether the lines below get a step number.
  if (attribute.MaxPointsDifference >= 1)
    table.Heading.Left = Localizer::Localize("signature_moves_attribute_max_points_diff");
  else if (attribute.MaxStack >= 1 && !isPercentageBased)
    table.Heading.Left = Localizer::Localize("signature_moves_attribute_stack");
  // The 1 keeps at least one step, so the division below never meets a zero and the table is never
  // empty. The cast drops fractions.
  const float most = std::max({1.f, attribute.MaxStack, attribute.MaxPointsDifference});
  const int32_t steps = isPercentageBased ? 1 : static_cast<int32_t>(most);
  for (int32_t step = 1; step <= steps; ++step) {
    // Spreads the change evenly from 1, no effect, to the full value. A value of 1.3 in 3 steps
    // gives 1.1, 1.2 and 1.3, so the last line is always the full strength.
    const float factor = (attribute.Value - 1) / static_cast<float>(steps) * static_cast<float>(step) + 1;
    table.Lines.push_back({table.Heading.Left ? std::optional(Words(std::to_string(step))) : std::nullopt,
                           Words(Change(factor))});
  }
  return table;
}

// Fills pages in order and never moves a later table forward into a gap. Tables of 1, 1, 3 and 1
// lines give three pages: the first two together, then the long one, then the last. No tables give
// no pages.
std::vector<std::vector<SignatureMoveTable>> DivideIntoPages(std::vector<SignatureMoveTable> tables) {
  constexpr size_t mostLines = 2;
  std::vector<std::vector<SignatureMoveTable>> pages;
  // Starts as if a page were full, so that the first table opens one. This relies on tables having
  // at least one line, as those of BuildTable do.
  size_t lines = mostLines;
  for (SignatureMoveTable& table : tables) {
    const size_t own = table.Lines.size();
    if (lines + own > mostLines) {
      pages.emplace_back();
      lines = 0;
    }
    lines += own;
    pages.back().push_back(std::move(table));
  }
  return pages;
}

// Stacks the heading and the lines in one frame. The caller gets the frame and may change its
// surface.
Image& CreateMoveTable(theme::Parent parent, const SignatureMoveTable& table) {
  constexpr float lineHeight = 52, headingHeight = 96;
  Image& frame = theme::CreatePanel(parent, {}, Surface(theme::Ink.WithAlpha(0.08f), 20));
  frame.takesTouches = false;
  frame.GetObject().name = "Table";
  frame.GetRect().SetHints({.flexible = {1, -1}});
  frame.GetObject().Add<Column>(StackStyle{.stretch = true});

  // Heading and lines share this, so their columns meet at the same place: 40 % of the width.
  // Without a left text, the right one takes the full width.
  const auto add = [&](const SignatureMoveTable::Line& line, float height, const Surface& ground,
                       const theme::Lettering& lettering) {
    Image& strip = theme::CreatePanel(frame, {0, height}, ground);
    strip.takesTouches = false;
    const auto write = [&](const LocalizedString& text, float from, float to) {
      Text& written = theme::CreateText(strip, "", lettering);
      written.GetRect().SetAnchors({from, 0}, {to, 1});
      written.GetRect().SetOffsets({16, 2}, {-16, -2});
      Localizer::ApplyLocalization(&written, text);
    };
    if (line.Left) write(*line.Left, 0, 0.4f);
    write(line.Right, line.Left ? 0.4f : 0, 1);
  };
  add(table.Heading, headingHeight, Surface(theme::Tone::Player.Fill()).Round(20, 0),
      theme::Strong(core::Color::White, 32));
  for (size_t i = 0; i < table.Lines.size(); ++i) {
    // Tints every second line. The last one also rounds its lower corners by 20, like the frame,
    // as the heading does with the upper ones.
    Surface ground(theme::Ink.WithAlpha(i % 2 ? 0.08f : 0));
    if (i + 1 == table.Lines.size()) ground.Round(0, 20);
    add(table.Lines[i], lineHeight, ground, theme::Strong(theme::Ink, 38));
  }
  return frame;
}

}  // namespace ui
