/*
 * Compares the attributes of two items in rows, with the player's half on the left and the
 * opponent's mirrored on the right. PanelCompareStatsView owns the rows and the deck power header,
 * and passes lists on to its rows by index, so both sides must list their attributes in the same
 * order. A row stores up to two numbers per side, the current and the full one, and Show redraws
 * both sides from them, since ink and arrows depend on the other side too. Names come from
 * ResetAttributes, which also clears the numbers and therefore has to run before SetupAttribute.
 * The look chosen at creation decides the measures and which parts exist.
 */
#include "ui/cards/compare_views.h"

#include "engine/core/format.h"
#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/ui/layout.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

using core::Color;
using theme::Tone;

namespace {

constexpr float kRowDelay = 0.066666f;
constexpr auto kSides = {CompareSide::Player, CompareSide::Opponent};

// Sizes and positions in a row. Positions are measured from the row's outer end and its vertical centre.
struct Measures {
  // Value, bar, arrow and change give the centre of each part. In the dark row the value, 130 wide
  // at 92, and the bar, 230 wide at 142, therefore both begin at 27 from the outer end.
  core::Vector2 row;
  core::Vector2 value, bar, barSize, arrow, change;
  float valueSize, arrowSize, changeSize, besides, spacing;
  Align align;  // of the player's value; the opponent's is mirrored
  std::array<const char*, 2> arrows;
};
constexpr Measures kDark{{884, 100}, {92, 12}, {142, -28}, {230, 18}, {246, 12},   {186, 11},       48,
                         40,         32,       36,         10,        Align::Left, {"back", "next"}};
constexpr Measures kLight{{997, 64}, {99, 0}, {265, 0}, {212, 20}, {32, 0},       {190, 20},       44,
                          42,        24,      24,       3,         Align::Center, {"more", "more"}};
const Measures& MeasuresOf(CompareLook look) { return look == CompareLook::Dark ? kDark : kLight; }

float DirectionOf(CompareSide side) { return side == CompareSide::Player ? -1.f : 1.f; }
// Centred text stays centred on both sides; left and right swap for the opponent.
Align AlignOf(CompareSide side, Align players) {
  return players == Align::Center || side == CompareSide::Player ? players
         : players == Align::Left                                ? Align::Right
                                                                 : Align::Left;
}

}  // namespace

// The dark look creates _icon and the light one _pill, and the other stays null. Later methods
// test these references to tell what there is to colour or explain.
AttributeCompareView& AttributeCompareView::Create(theme::Parent parent, CompareLook look) {
  const Measures& measures = MeasuresOf(look);
  Image& row = theme::CreatePanel(
      parent, measures.row,
      look == CompareLook::Dark ? theme::DarkRow : Surface(theme::Rgb(0x8FB0E8, 0.2f), 18));
  row.takesTouches = false;
  row.GetObject().name = "AttributeCompareView";
  auto& view = row.GetObject().Add<AttributeCompareView>();
  view._look = look;

  theme::Lettering words = theme::Strong(Color::White, look == CompareLook::Dark ? 38 : 34);
  words.style.leastScale = 0.6f;
  if (look == CompareLook::Dark) {
    RectTransform& middle = RectTransform::Create("middle", &row.GetTransform());
    middle.SetSize({320, measures.row.y});
    middle.GetObject().Add<Row>(StackStyle{.spacing = 12});
    view._icon = &CreateAttributeIcon(middle, 58);
    words.style.wrap = TextStyle::Wrap::Late;
    view._name = &theme::CreateText(middle, "", words);
    // If the name is too long, it gives way before the icon does.
    view._name->GetRect().SetHints({.shrinksFirst = true});
  } else {
    view._pill = &theme::CreatePanel(row, {211, 48}, Surface(Color::White, 24));
    view._pill->takesTouches = false;
    view._name = &theme::CreateText(*view._pill, "", words);
    view._name->GetRect().Fill(14, 0, 14, 0);
  }

  for (const CompareSide side : kSides) {
    Half& half = view.Of(side);
    // Turns a distance from the outer end into an offset from the side's edge: 92 becomes +92 from
    // the left edge for the player and -92 from the right edge for the opponent.
    const float way = DirectionOf(side);
    const core::Vector2 edge{side == CompareSide::Player ? 0.f : 1.f, 0.5f};
    const auto at = [&](core::Vector2 place) { return core::Vector2{-way * place.x, place.y}; };
    const Align align = AlignOf(side, measures.align);
    half.value =
        &theme::Pin(theme::CreateText(row, "", theme::Strong(Color::White, measures.valueSize).At(align)),
                    edge, at(measures.value), {130, 60});
    half.bar = &theme::Pin(theme::CreateProgressBar(row), edge, at(measures.bar), measures.barSize);
    half.bar->track =
        Surface(look == CompareLook::Dark ? Color::White.WithAlpha(0.16f) : theme::Ink.WithAlpha(0.14f), 100);
    // Without a separate `full` surface, a bar at its maximum keeps the colour of its side or
    // attribute.
    half.bar->full.reset();
    half.bar->inset = 0;
    half.bar->fromRight = side == CompareSide::Player;  // both bars grow outwards
    half.arrow = &theme::Pin(theme::CreateIcon(row, measures.arrows[static_cast<size_t>(side)]), edge,
                             at(measures.arrow), {measures.arrowSize, measures.arrowSize});
    if (look == CompareLook::Dark) half.arrow->color = theme::Gain;
  }
  // There are no numbers yet, so this empties the bars and hides the arrows.
  view.Show();
  return view;
}

// Prepares the row for another attribute. Both sides lose their current and full numbers, but
// _showsMax is kept.
void AttributeCompareView::ResetAttributes(const ItemAttributeData& attribute) {
  _attribute = attribute;
  if (_icon) ShowAttribute(*_icon, attribute);
  if (_pill) {
    const Tone& tone = attribute.Identifier.GetAttributeTone();
    _pill->surface.fill = tone.dark;
    _name->look = theme::Caption(tone, _name->Style().size).look;
  }
  Localizer::ApplyLocalization(_name.Get(), attribute.Name);
  for (Half& half : _halves) {
    half.now.reset();
    half.full.reset();
    half.bar->previous.reset();
  }
  Show();
}

// The whole number is for the text and the comparisons, the fraction for the bar's length. The
// slowdown factor affects only the fraction.
AttributeCompareView::Number AttributeCompareView::NumberOf(const ItemAttributeData& attribute,
                                                            std::optional<float> slowdownFactor) {
  return {static_cast<int32_t>(attribute.StartValue()),
          slowdownFactor ? attribute.GetStartValueNormalizedBySlowdownFactor(*slowdownFactor)
                         : attribute.GetStartValueNormalized()};
}

void AttributeCompareView::SetupAttribute(CompareSide side, const ItemAttributeData& attribute,
                                          std::optional<float> slowdownFactor, bool animPlay) {
  // A fresh row takes its name from the first attribute it gets. Later calls replace just one
  // side's number, so a row that moves on to another attribute needs ResetAttributes first.
  if (!_attribute) ResetAttributes(attribute);
  Half& half = Of(side);
  half.now = NumberOf(attribute, slowdownFactor);
  half.bar->filling =
      _look == CompareLook::Dark
          ? Surface(attribute.Identifier.GetAttributeTone().dark, 100)
          : Surface((side == CompareSide::Player ? Tone::Player : Tone::Opponent).Fill(), 100);
  Show();
  if (!animPlay) return;
  // Comes after Show, which has already put the final value into the bar. The text shows the final
  // number from the start and only shrinks back from 1.4 times its size.
  half.bar->value = 0;
  core::TweenTo(*half.bar, half.bar->value, half.now->normalized, 0.3f);
  half.value->GetTransform().SetLocalScale(core::Vector3::One * 1.4f);
  core::TweenLocalScale(half.value->GetTransform(), core::Vector3::One, 0.3f);
}

// The number is stored even while full stats are hidden, and appears once SetMaxStatsVisible(true)
// is called.
void AttributeCompareView::SetupFullAttribute(CompareSide side, const ItemAttributeData& attribute,
                                              std::optional<float> slowdownFactor) {
  Of(side).full = NumberOf(attribute, slowdownFactor);
  Show();
}

// Writes the signed change beside an arrow and marks the same amount on the bar; a change of 0
// adds nothing. Call it after SetupAttribute, because the mark is measured against the side's
// current number. The new objects are added to the row and no reference to them is kept.
void AttributeCompareView::ShowChange(CompareSide side, int32_t change) {
  if (change == 0) return;
  const Half& half = Of(side);
  const Measures& measures = MeasuresOf(_look);
  const bool isGain = change > 0;
  const Color ink = _look == CompareLook::Light ? (isGain ? Tone::Green : Tone::Red).dark
                    : isGain                    ? theme::Gain
                                                : Tone::Red.light;
  const core::Vector2 edge{side == CompareSide::Player ? 0.f : 1.f, 0.5f};
  const float size = measures.changeSize;
  // `besides` counts in text sizes along the row. In the dark look, with size 36, the text is
  // centred at 186 - 14.4 = 171.6 and the arrow at 186 + 34.2 = 220.2, so the arrow is nearer the
  // row's middle on both sides.
  const auto at = [&](float besides) {
    return core::Vector2{(measures.change.x + besides * size) * -DirectionOf(side), measures.change.y};
  };
  theme::Pin(theme::CreateText(*this, (isGain ? "+" : "") + std::to_string(change), theme::Strong(ink, size)),
             edge, at(-0.4f), {size * 2.1f, 44});
  theme::Pin(theme::CreateIcon(*this, isGain ? "up" : "down"), edge, at(0.95f), {size * 0.75f, size * 0.75f})
      .color = ink;

  // A gain is marked at the end of the filled part, a loss right behind it.
  if (!half.now || half.now->value < 1) return;
  // Translates the change into bar length by the current ratio. For a value of 50 at 0.4, a change
  // of 10 is 0.4 * 10 / 50 = 0.08: a gain covers 0.32 to 0.40, a loss 0.40 to 0.48. A gain above
  // the whole value is cut to the filled part, and a loss ends at the bar's end.
  const float now = half.now->normalized,
              part = now * std::min(float(std::abs(change)) / float(half.now->value), 1.f);
  const float from = isGain ? now - part : now, to = std::min(from + part, 1.f);
  Image& changed = theme::CreatePanel(*half.bar, {}, Surface(ink, 100));
  changed.takesTouches = false;
  // The player's bar fills from the right, so the span is mirrored: 0.32 to 0.40 becomes 0.60 to
  // 0.68.
  changed.GetRect().SetAnchors({half.bar->fromRight ? 1 - to : from, 0},
                               {half.bar->fromRight ? 1 - from : to, 1});
  changed.GetRect().SetOffsets({}, {});
}

void AttributeCompareView::SetMaxStatsVisible(bool visible) {
  _showsMax = visible;
  Show();
}

// Redraws everything from the stored numbers, so it can be called after any change. With 40 now
// and 60 at full for the player against the opponent's 50, the arrow is the opponent's; with full
// stats visible it moves to the player. A side without a full number is then still compared by its
// current one.
void AttributeCompareView::Show() {
  const auto shown = [&](const Half& half) { return _showsMax && half.full ? half.full : half.now; };
  for (const CompareSide side : kSides) {
    Half& half = Of(side);
    // The comparison gives 1 for the player and 0 for the opponent, which is the index of the
    // other half.
    const auto own = shown(half), other = shown(_halves[side == CompareSide::Player]);
    half.value->SetText(own ? std::to_string(own->value) : "");
    if (own) half.value->look.fill = InkOf(*own, other);
    // Has to follow the line above, since gold replaces the ink for full numbers.
    if (_showsMax && half.full) half.value->look.fill = theme::PaleGold;
    // The filling stays at the current number even with full stats visible; the full one is drawn
    // through `previous`.
    half.bar->value = half.now ? half.now->normalized : 0;
    half.bar->previous = _showsMax && half.full ? std::optional(half.full->normalized) : std::nullopt;
    // Equal numbers show no arrow on either side, nor does a missing one.
    half.arrow->GetObject().SetActive(own && other && own->value > other->value);
  }
}

// In the light look the weaker number is softened; on a tie both keep the strong ink.
core::Color AttributeCompareView::InkOf(const Number& own, const std::optional<Number>& other) const {
  if (_look == CompareLook::Dark) return Color::White;
  return other && other->value > own.value ? theme::SoftInk : theme::Ink;
}

void AttributeCompareView::SetupTooltip(core::Transform& holder) {
  _tooltipHolder = &holder;
  // Rows are created so that touches pass through them, so the button would get no clicks without
  // this.
  GetObject().Get<Image>()->takesTouches = true;
  GetObject().Add<AnimatedButton>().Clicked.Add<&AttributeCompareView::TooltipShow>(this);
}
void AttributeCompareView::TooltipShow() {
  if (_attribute && _tooltipHolder) ExplainAttribute(_icon ? *_icon : *_pill, *_attribute, *_tooltipHolder);
}

PanelCompareStatsView& PanelCompareStatsView::Create(theme::Parent parent, CompareLook look) {
  const bool isDark = look == CompareLook::Dark;
  const Measures& measures = MeasuresOf(look);
  Image& panel = theme::CreatePanel(parent, {isDark ? Width : LightWidth, 200},
                                    isDark ? theme::DarkPanel : theme::Panel);
  panel.GetObject().name = "PanelCompareStatsView";
  panel.takesTouches = false;
  panel.GetObject().Add<Column>(
      StackStyle{.spacing = measures.spacing, .padding = Padding::All(measures.besides)});
  // The height follows the rows, so the 200 above is just a start value.
  panel.GetRect().FitContent(false, true);
  auto& view = panel.GetObject().Add<PanelCompareStatsView>();
  view._look = look;
  if (isDark)
    view.BuildPower();
  else
    view.BuildLightPower();
  // The header takes no part until SetupDeckPower is called, so a panel can be used for attributes
  // alone.
  view._deckPower->GetObject().SetActive(false);
  return view;
}

void PanelCompareStatsView::BuildPower() {
  Image& power = theme::CreatePanel(*this, {kDark.row.x, 90}, theme::DarkRow);
  power.takesTouches = false;
  theme::CreateText(power, "", theme::Strong(theme::PaleGold, 44));
  Localizer::ApplyLocalization(&theme::CaptionOf(power), "deck_power_label");
  for (const CompareSide side : kSides) {
    Image& pill =
        theme::Pin(theme::CreatePill(power, ""), {0.5f, 0.5f}, {DirectionOf(side) * 300, 0}, {230, 70});
    theme::Dress(theme::CaptionOf(pill), theme::Caption(Tone::Player, 42));
    _powers[static_cast<size_t>(side)] = &pill;
  }
  _deckPower = &power;
}

// The colours run from the player's into the opponent's.
void PanelCompareStatsView::BuildLightPower() {
  // The change from one side's colour to the other lies between 0.44 and 0.56 of the width, about
  // 439 to 558 of 997. The plate in the middle, 251 wide, covers it.
  const Fill fill({{0, Tone::Player.dark},
                   {0.44f, Tone::Player.light},
                   {0.56f, Tone::Opponent.light},
                   {1, Tone::Opponent.dark}},
                  90);
  Image& power = theme::CreatePanel(*this, {kLight.row.x, 86}, Surface(fill, 26));
  power.takesTouches = false;
  Image& plate = theme::CreatePanel(power, {251, 90}, Surface(theme::Night, 28));
  plate.takesTouches = false;
  theme::CreateText(plate, "", theme::Strong(Color::White, 42)).GetRect().Fill(16, 0, 16, 0);
  Localizer::ApplyLocalization(&theme::CaptionOf(plate), ToUpper(Localizer::Localize("deck_power_label")));
  for (const CompareSide side : kSides) {
    const bool isPlayer = side == CompareSide::Player;
    Image& place = theme::Pin(theme::CreatePanel(power, {}, Surface()), {isPlayer ? 0.f : 1.f, 0.5f},
                              {-DirectionOf(side) * 180, 0}, {300, 70});
    // The panel is an invisible holder for the number, so that SetupDeckPower can reach the
    // caption the same way in both looks.
    place.color = Color::Clear;
    place.takesTouches = false;
    theme::CreateText(place, "",
                      theme::Caption(isPlayer ? Tone::Player : Tone::Opponent, 54)
                          .At(isPlayer ? Align::Left : Align::Right));
    _powers[static_cast<size_t>(side)] = &place;
  }
  _deckPower = &power;
}

// In the dark look the higher power gets a green pill at full size and the lower a grey one at
// 0.85. On a tie neither is better, so both are grey and small. The light look changes only the
// texts.
void PanelCompareStatsView::SetupDeckPower(int32_t playerDeckPower, int32_t opponentDeckPower) {
  _deckPower->GetObject().SetActive(true);
  const std::array powers{playerDeckPower, opponentDeckPower};
  for (size_t i = 0; i < powers.size(); ++i) {
    theme::CaptionOf(*_powers[i]).SetText(core::FormatNumber(powers[i], "N0"));
    if (_look == CompareLook::Light) continue;
    const bool isBetter = powers[i] > powers[1 - i];
    _powers[i]->surface = theme::PillSurface(isBetter ? Tone::Green : Tone::Grey);
    _powers[i]->GetTransform().SetLocalScale(core::Vector3::One * (isBetter ? 1.f : 0.85f));
  }
}

// Only adds rows. A shorter list later leaves the surplus ones in place with what they showed
// before.
void PanelCompareStatsView::MakeRows(size_t count) {
  while (_compareViews.size() < count) _compareViews.push_back(&AttributeCompareView::Create(*this, _look));
}

void PanelCompareStatsView::ResetAttributes(const ItemAttributes& attributes) {
  MakeRows(attributes.size());
  for (size_t i = 0; i < attributes.size(); ++i) _compareViews[i]->ResetAttributes(attributes[i]);
}

void PanelCompareStatsView::SetupAttributes(const ItemAttributes& player, const ItemAttributes& opponent,
                                            float slowdownFactor) {
  // Names and tones come from the player's list, and old numbers are cleared on both sides before
  // the new ones are set.
  ResetAttributes(player);
  SetupAttributes(CompareSide::Player, player, slowdownFactor, false);
  SetupAttributes(CompareSide::Opponent, opponent, slowdownFactor, false);
}

void PanelCompareStatsView::SetupAttributes(CompareSide side, const ItemAttributes& attributes,
                                            float slowdownFactor, bool animPlay) {
  MakeRows(attributes.size());
  for (size_t i = 0; i < attributes.size(); ++i) {
    AttributeCompareView& row = *_compareViews[i];
    if (!animPlay) {
      row.SetupAttribute(side, attributes[i], slowdownFactor);
      continue;
    }
    // Starts the rows one after another, the first after about 0.07 seconds and the third after
    // 0.2. The attribute is copied because the list may be gone by then. The row is the view
    // itself and not an element of the vector, so adding rows meanwhile doesn't invalidate the
    // reference.
    core::Sequence::Create(row).Wait(double(i + 1) * kRowDelay).Call([=, &row, attribute = attributes[i]] {
      row.SetupAttribute(side, attribute, slowdownFactor, true);
    });
  }
}

// Both values are cast before they are subtracted, so the change matches the whole numbers on
// display: from 5.9 to 6.1 is +1, from 7.2 to 7.9 is nothing. Attributes beyond the shorter list
// are ignored. The rows must already exist, or at() throws.
void PanelCompareStatsView::ShowChanges(CompareSide side, const ItemAttributes& now,
                                        const ItemAttributes& before) {
  for (size_t i = 0; i < std::min(now.size(), before.size()); ++i)
    _compareViews.at(i)->ShowChange(
        side, static_cast<int32_t>(now[i].StartValue()) - static_cast<int32_t>(before[i].StartValue()));
}

// Reaches just the rows made so far; one added later starts with its own default.
void PanelCompareStatsView::SetMaxStatsVisible(bool visible) {
  for (const auto& row : _compareViews) row->SetMaxStatsVisible(visible);
}

// Call this once the rows exist, since later ones get no tooltip from it.
void PanelCompareStatsView::SetupTooltips(core::Transform& holder) {
  for (const auto& row : _compareViews) row->SetupTooltip(holder);
}

}  // namespace ui
