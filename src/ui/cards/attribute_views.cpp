/*
 * Builds and fills the rows that show an item's attributes. Create makes a row with empty texts, a
 * setup call fills it and keeps a copy of the attribute, and SetupTooltip makes it answer touches
 * by explaining that copy. In the upgradeable row, SetMaxStatsVisible chooses between the
 * greatest, the compared and the current value, from the stored numbers. Two bars at the same
 * place show the result: the upper one the smaller share, the lower one the part beyond it.
 */
#include "ui/cards/attribute_views.h"

#include "engine/core/scene_object.h"
#include "engine/ui/layout.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/tooltip_view.h"

namespace ui {

using core::Color;
using theme::Tone;

namespace {

constexpr Color kCapped{0.38f, 0.67f, 0.97f};

// True if the values differ by no more than rounding errors.
bool AreEqual(float a, float b) {
  // Allows a difference of a millionth of the larger value: 0.5 and 0.5000002 are equal. The
  // comparison is strict, so the tiny second bound is needed for two zeros, which would otherwise
  // count as different.
  return std::abs(a - b) <
         std::max(1e-6f * std::max(std::abs(a), std::abs(b)), 8 * std::numeric_limits<float>::denorm_min());
}

}  // namespace

const Surface AttributePanel = Surface({theme::Rgb(0x1D4796), theme::Rgb(0x0F2C6B)}, 32)
                                   .Border(3, Color::White.WithAlpha(0.3f))
                                   .Shadow(8, 5);

Image& CreateAttributeIcon(theme::Parent parent, float size) {
  Image& disc = theme::CreatePanel(parent, {size, size}, Surface(Color::Clear));
  // Lets touches through to the row, whose button opens the tooltip.
  disc.takesTouches = false;
  theme::CreateIcon(disc, "", size * 0.78f);
  return disc;
}

void ShowAttribute(Image& icon, const ItemAttributeData& attribute) {
  icon.surface = Surface(attribute.Identifier.GetAttributeTone().dark, 100);
  theme::IconOf(icon).sprite = attribute.GetAttributeSprite();
}

// "Power, tier 2".
static LocalizedString TierWithAttributesLocalization(const ItemAttributeData& attribute) {
  if (attribute.AttributeTier <= 0) return attribute.Name;
  return Localizer::Localize("tier_label_with_attribute", {attribute.Name, int32_t(attribute.AttributeTier)});
}

void ExplainAttribute(const Image& icon, const ItemAttributeData& attribute, core::Transform& holder,
                      bool opensDownwards) {
  TooltipView& tooltip = TooltipView::Create(icon);
  if (opensDownwards) tooltip.OpenDownwards();
  tooltip.GetTransform().SetParent(&holder);
  tooltip.SetupHeader(attribute.GetAttributeSprite(), attribute.Identifier.GetAttributeTone(),
                      TierWithAttributesLocalization(attribute));
  tooltip.Setup(attribute.Description);
  tooltip.Show();
}

AttributeNumber CardNumber(const ItemAttributeData& attribute) {
  return {attribute.GetDisplayValue(), attribute.GetStartValueNormalized()};
}
// Gives the same text as CardNumber but another share of the bar. Numbers to be compared in one
// row should come from the same function.
AttributeNumber LineupNumber(const ItemAttributeData& attribute, float slowdownFactor) {
  return {attribute.GetDisplayValue(), attribute.GetStartValueNormalizedBySlowdownFactor(slowdownFactor)};
}

UpgradeableAttributeView& UpgradeableAttributeView::Create(theme::Parent parent, Ground ground) {
  const bool isLight = ground == Ground::Light;
  const Color ink = isLight ? theme::Ink : Color::White;
  Image& body = theme::CreatePanel(
      parent, {538, 140}, isLight ? Surface(Color::White.WithAlpha(0.75f), 28) : Surface(Color::Clear));
  body.takesTouches = false;
  if (!isLight) body.color = Color::Clear;
  body.GetObject().name = "UpgradeableAttributeView";
  auto& view = body.GetObject().Add<UpgradeableAttributeView>();
  view._ground = ground;
  view._icon = &theme::Pin(CreateAttributeIcon(body, 76), {0, 0.5f}, {58, 0}, {76, 76});

  RectTransform& words = RectTransform::Create("words", &body.GetTransform());
  // The words fill the upper half and the bars sit near the bottom. Both start 114 from the left
  // and end 24 before the right edge, so they line up.
  words.SetAnchors({0, 0.5f}, {1, 1});
  words.SetOffsets({114, -8}, {-24, -10});
  words.GetObject().Add<Row>(StackStyle{.spacing = 12, .align = 0});
  view._name = &theme::CreateText(words, "", theme::Strong(ink, 36).At(Align::Left));
  TextStyle narrow = view._name->Style();
  narrow.leastScale = 0.5f;
  narrow.wrap = TextStyle::Wrap::Late;
  view._name->SetStyle(narrow);
  view._name->GetRect().SetHints({.least = {60, -1}, .flexible = {1, -1}, .shrinksFirst = true});
  view._value = &theme::CreateText(words, "", theme::Strong(ink, 46).At(Align::Right));
  view._extra = &theme::CreateText(words, "", theme::Strong(isLight ? theme::SoftInk : theme::Pale, 34));
  view._improvementIcon = &theme::CreateIcon(words, "agility", 36);
  view._improvement = &theme::CreateText(words, "", theme::Strong(ink, 36).At(Align::Right));

  // The order matters: the progress bar is made second and covers the improvement bar, which has
  // the same place.
  for (core::Ref<Bar>* bar : {&view._improvementBar, &view._progressBar}) {
    Bar& made = theme::CreateProgressBar(body);
    made.GetRect().SetAnchors({0, 0}, {1, 0});
    made.GetRect().SetOffsets({114, 28}, {-24, 52});
    made.full.reset();
    made.inset = 0;
    *bar = &made;
  }
  view._improvementBar->track = Surface(ink.WithAlpha(0.2f), 100);
  // A visible track here would hide the bar beneath.
  view._progressBar->track = Surface(Color::Clear);
  return view;
}

void UpgradeableAttributeView::MakeNarrow() {
  // Disables the image instead of its object, because ShowImprovementAttributes switches the
  // object and would bring the icon back. The layout has to ignore it as well, or its gap would
  // remain.
  _improvementIcon->SetEnabled(false);
  _improvementIcon->GetRect().SetHints({.ignored = true});
  _value->SetSize(42);
  _improvement->SetSize(32);
  TextStyle name = _name->Style();
  name.wrap = TextStyle::Wrap::Never;
  _name->SetStyle(name);
}

void UpgradeableAttributeView::ShowIdentity(const ItemAttributeData& attribute) {
  _attribute = attribute;
  ShowAttribute(*_icon, attribute);
  Localizer::ApplyLocalization(_name.Get(), attribute.Name);
  // The upper bar keeps the attribute's own colour; SetBars colours only the lower one.
  _progressBar->filling = Surface(attribute.Identifier.GetAttributeTone().dark, 100);
}

// Call this once for a view, as each call adds a button and a handler.
void UpgradeableAttributeView::SetupTooltip(core::Transform& holder) {
  _tooltipHolder = &holder;
  GetObject().Get<Image>()->takesTouches = true;
  GetObject().Add<AnimatedButton>().Clicked.Add<&UpgradeableAttributeView::TooltipShow>(this);
}
void UpgradeableAttributeView::TooltipShow() {
  if (_attribute && _tooltipHolder) ExplainAttribute(*_icon, *_attribute, *_tooltipHolder);
}

void UpgradeableAttributeView::SetupAttribute(const ItemAttributeData& attribute, Values values) {
  ShowIdentity(attribute);
  _values = std::move(values);
  // Draws from _values, so it has to follow the assignment. A reused view also leaves the display
  // of the greatest value here.
  SetMaxStatsVisible(false);
}

// Fills the row directly, since SetMaxStatsVisible would present the value without the cap as a
// gain, in green.
void UpgradeableAttributeView::SetupAttributeWithCap(const ItemAttributeData& capped,
                                                     const ItemAttributeData& uncapped,
                                                     float slowdownFactor) {
  ShowIdentity(capped);
  const AttributeNumber free = LineupNumber(uncapped, slowdownFactor);
  // Puts both bars on one scale. With start values of 30 and 40 the share is 0.75, so if the
  // uncapped bar reaches 0.6, the capped one reaches 0.45. An uncapped value of zero or less gives
  // 0 and avoids the division.
  const float share = uncapped.StartValue() > 0 ? capped.StartValue() / uncapped.StartValue() : 0;
  _values = {.Current = {capped.GetDisplayValue(), share * free.Normalized},
             .Comparison = AttributeNumber{"(" + free.Text + ")", free.Normalized}};
  _value->SetText(_values.Current.Text);
  _improvement->SetText(_values.Comparison->Text);
  _improvement->look.fill = kCapped;
  _improvementIcon->color = kCapped;
  SetBars(_values.Current.Normalized, free.Normalized, kCapped);
  // Hidden for now, but text and colour are ready in case the caller shows them with
  // ShowImprovementAttributes.
  ShowImprovementAttributes(false);
  _extra->GetObject().SetActive(false);
}

void UpgradeableAttributeView::SetMaxStatsVisible(bool visible) {
  const bool isLight = _ground == Ground::Light;
  // Undoes the gold of an earlier call before the state is chosen; ShowComparison also reads this
  // colour.
  _value->look.fill = isLight ? theme::Ink : Color::White;
  // Without a greatest value, true acts like false. A comparison that wouldn't move the bar is
  // shown as the current value alone.
  if (!visible || !_values.Max)
    return _values.Comparison && !AreEqual(_values.Current.Normalized, _values.Comparison->Normalized)
               ? ShowComparison()
               : ShowCurrent();
  _value->SetText(_values.Max->Text);
  _value->look.fill = isLight ? theme::GoldInk : theme::PaleGold;
  SetBars(_values.Current.Normalized, _values.Max->Normalized, Tone::Gold.dark);
  ShowImprovementAttributes(false);
  _extra->GetObject().SetActive(false);
}

void UpgradeableAttributeView::ShowCurrent() {
  _value->SetText(_values.Current.Text);
  // Without an uncapped value both bars are equally long and the lower one is hidden. With 0.4 and
  // 0.5, green shows between them.
  SetBars(_values.Current.Normalized, (_values.Uncapped ? *_values.Uncapped : _values.Current).Normalized,
          Tone::Green.dark);
  ShowImprovementAttributes(false);
  ShowExtra();
}

void UpgradeableAttributeView::ShowComparison() {
  const float now = _values.Current.Normalized, then = _values.Comparison->Normalized;
  const bool rises = now < then;
  const Tone& tone = rises ? Tone::Green : Tone::Red;
  const Color words = _ground == Ground::Dark ? tone.light : rises ? theme::GainInk : tone.dark;
  _value->SetText(_values.Current.Text);
  _improvement->SetText(_values.Comparison->Text);
  _improvement->look.fill = words;
  _improvementIcon->color = _values.Uncapped ? _value->look.fill.stops[0].color : words;
  // Set on every call, since a reused view may still have the arrow turned down.
  _improvementIcon->GetTransform().SetLocalRotation(core::Quaternion::Euler({0, 0, rises ? 0.f : 180.f}));
  // The upper bar gets the smaller share, or it would cover the lower one. A fall from 0.6 to 0.4
  // shows red between 0.4 and 0.6.
  SetBars(std::min(now, then), std::max(now, then), tone.dark);
  ShowImprovementAttributes(true);
  ShowExtra();
}

void UpgradeableAttributeView::ShowExtra() {
  if (_values.Uncapped) _extra->SetText("(" + _values.Uncapped->Text + ")");
  _extra->GetObject().SetActive(_values.Uncapped.has_value());
}

void UpgradeableAttributeView::ShowImprovementAttributes(bool shown) {
  _improvement->GetObject().SetActive(shown);
  _improvementIcon->GetObject().SetActive(shown);
}

void UpgradeableAttributeView::SetBars(float progress, float improvement, Color improvementColor) {
  _progressBar->value = progress;
  _improvementBar->value = improvement;
  _improvementBar->filling = Surface(improvementColor, 100);
}

ConsumableAttributeView& ConsumableAttributeView::Create(theme::Parent parent) {
  Image& row = theme::CreatePanel(parent, {800, 164}, theme::Row);
  row.takesTouches = false;
  row.GetObject().name = "ConsumableAttributeView";
  auto& view = row.GetObject().Add<ConsumableAttributeView>();
  view._icon = &theme::Pin(CreateAttributeIcon(row, 84), {0, 0.5f}, {64, 0}, {84, 84});
  RectTransform& words = RectTransform::Create("words", &row.GetTransform());
  // The right margin of 230 keeps the words clear of the pill, whose left edge is 217 from the
  // right: 122 + 190 / 2.
  words.Fill(124, 10, 230, 10);
  words.GetObject().Add<Column>(StackStyle{.spacing = 4, .across = 0, .stretch = true});
  view._name = &theme::CreateText(words, "", theme::Strong(theme::Ink, 42).At(Align::Left));
  view._description =
      &theme::CreateText(words, "", theme::Plain(theme::SoftInk, 32).At(Align::Left).Wrapped());
  view._tier = &theme::Pin(theme::CreatePill(row, ""), {1, 0.5f}, {-122, 0}, {190, 66});
  return view;
}

void ConsumableAttributeView::SetupAttribute(const ItemAttributeData& attribute, bool displayTier,
                                             bool displayDescription) {
  static constexpr std::array tiers{&Tone::Common, &Tone::Bronze, &Tone::Silver,
                                    &Tone::Gold};  // indexed by tier; 0: no tier
  _attribute = attribute;
  ShowAttribute(*_icon, attribute);
  Localizer::ApplyLocalization(_name.Get(), attribute.Name);
  Localizer::ApplyLocalization(_description.Get(), attribute.DescriptionWithValues());
  _description->GetObject().SetActive(displayDescription);
  // Negative tiers become 0 before the cast. Otherwise -1 would turn into a huge number and be
  // shown as gold.
  const auto tier = static_cast<size_t>(std::max<int16_t>(attribute.AttributeTier, 0));
  // Tiers above 3 stay gold, but the caption still gives their number.
  theme::DressPill(*_tier, *tiers[std::min(tier, tiers.size() - 1)]);
  Localizer::ApplyLocalization(&theme::CaptionOf(*_tier), "attribute_tier",
                               {int32_t(attribute.AttributeTier)});
  _tier->GetObject().SetActive(tier > 0 && displayTier);
}

void ConsumableAttributeView::SetupTooltip(core::Transform& holder) {
  _tooltipHolder = &holder;
  GetObject().Get<Image>()->takesTouches = true;
  GetObject().Add<AnimatedButton>().Clicked.Add<&ConsumableAttributeView::TooltipShow>(this);
}
void ConsumableAttributeView::TooltipShow() {
  if (_attribute && _tooltipHolder) ExplainAttribute(*_icon, *_attribute, *_tooltipHolder);
}

}  // namespace ui
