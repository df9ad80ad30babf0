#include "ui/cards/compare_views.h"

#include "engine/core/format.h"
#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/ui/layout.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

using core::Color;
using theme::Tone;

namespace {

constexpr float kRowHeight = 100, kBesides = 36, kRowDelay = 0.066666f;
constexpr auto kSides = {CompareSide::Player, CompareSide::Opponent};

float DirectionOf(CompareSide side) { return side == CompareSide::Player ? -1.f : 1.f; }

}  // namespace

AttributeCompareView& AttributeCompareView::Create(theme::Parent parent) {
  Image& row =
      theme::CreatePanel(parent, {PanelCompareStatsView::Width - 2 * kBesides, kRowHeight}, theme::DarkRow);
  row.takesTouches = false;
  row.GetObject().name = "AttributeCompareView";
  auto& view = row.GetObject().Add<AttributeCompareView>();

  RectTransform& middle = RectTransform::Create("middle", &row.GetTransform());
  middle.SetSize({320, kRowHeight});
  middle.GetObject().Add<Row>(StackStyle{.spacing = 12});
  view._icon = &CreateAttributeIcon(middle, 58);
  theme::Lettering words = theme::Strong(Color::White, 38);
  words.style.leastScale = 0.6f;
  words.style.wrap = TextStyle::Wrap::Late;
  view._name = &theme::CreateText(middle, "", words);
  view._name->GetRect().SetHints({.givesWay = true});

  for (const CompareSide side : kSides) {
    Half& half = view.Of(side);
    const float way = DirectionOf(side);
    const core::Vector2 edge{side == CompareSide::Player ? 0.f : 1.f, 0.5f};
    const auto align = side == CompareSide::Player ? Align::Left : Align::Right;
    const auto away = side == CompareSide::Player ? Align::Right : Align::Left;
    half.value = &theme::Pin(theme::CreateText(row, "", theme::Strong(Color::White, 48).At(align)), edge,
                             {-way * 92, 12}, {130, 60});
    half.delta = &theme::Pin(theme::CreateText(row, "", theme::Strong(theme::Gain, 34).At(away)), edge,
                             {-way * 172, 12}, {100, 60});
    half.bar = &theme::Pin(theme::CreateProgressBar(row), edge, {-way * 142, -28}, {230, 18});
    half.bar->track = Surface(Color::White.WithAlpha(0.16f), 100);
    half.bar->full.reset();
    half.bar->inset = 0;
    half.bar->fromRight = side == CompareSide::Player;  // both grow from the middle
    half.arrow = &theme::Pin(theme::CreateIcon(row, side == CompareSide::Player ? "back" : "next"), edge,
                             {-way * 246, 12}, {40, 40});
    half.arrow->color = theme::Gain;
  }
  view.Show();
  return view;
}

void AttributeCompareView::ResetAttributes(const ItemAttributeData& attribute) {
  _attribute = attribute;
  ShowAttribute(*_icon, attribute);
  Localizer::ApplyLocalization(_name.Get(), attribute.Name);
  for (Half& half : _halves) {
    half.now.reset();
    half.full.reset();
    half.delta->SetText("");
    half.bar->previous.reset();
  }
  Show();
}

void AttributeCompareView::SetupAttribute(CompareSide side, const ItemAttributeData& attribute,
                                          float slowdownFactor, bool animPlay) {
  if (!_attribute) ResetAttributes(attribute);
  Half& half = Of(side);
  half.now = {static_cast<int32_t>(attribute.StartValue()),
              attribute.GetStartValueNormalizedBySlowdownFactor(slowdownFactor)};
  half.bar->filling = Surface(attribute.Identifier.GetAttributeTone().dark, 100);
  Show();
  if (!animPlay) return;
  half.bar->value = 0;
  core::TweenTo(*half.bar, half.bar->value, half.now->normalized, 0.3f);
  half.value->GetTransform().SetLocalScale(core::Vector3::One * 1.4f);
  core::TweenLocalScale(half.value->GetTransform(), core::Vector3::One, 0.3f);
}

void AttributeCompareView::SetupFullAttribute(CompareSide side, const ItemAttributeData& attribute,
                                              float slowdownFactor) {
  Of(side).full = {static_cast<int32_t>(attribute.StartValue()),
                   attribute.GetStartValueNormalizedBySlowdownFactor(slowdownFactor)};
  Show();
}

void AttributeCompareView::SetMaxStatsVisible(bool visible) {
  _showsMax = visible;
  Show();
}

void AttributeCompareView::Show() {
  const auto shown = [&](const Half& half) { return _showsMax && half.full ? half.full : half.now; };
  for (const CompareSide side : kSides) {
    Half& half = Of(side);
    const auto own = shown(half), other = shown(_halves[side == CompareSide::Player]);
    half.value->SetText(own ? std::to_string(own->value) : "");
    half.value->look.fill = _showsMax && half.full ? theme::PaleGold : Color::White;
    half.bar->value = half.now ? half.now->normalized : 0;
    half.bar->previous = _showsMax && half.full ? std::optional(half.full->normalized) : std::nullopt;
    half.arrow->GetObject().SetActive(own && other && own->value > other->value);
  }
}

void AttributeCompareView::ApplyBuff(CompareSide side, const ItemAttributeData& attribute) {
  Half& half = Of(side);
  const auto change = static_cast<int32_t>(attribute.StartValue() - attribute.StartValueBeforeMods());
  half.delta->SetText(change == 0 ? "" : (change > 0 ? "+" : "") + std::to_string(change));
  half.delta->look.fill = change > 0 ? theme::Gain : Tone::Red.light;
}

void AttributeCompareView::SetupTooltip(core::Transform& holder) {
  _tooltipHolder = &holder;
  GetObject().Get<Image>()->takesTouches = true;
  GetObject().Add<AnimatedButton>().Clicked.Add<&AttributeCompareView::TooltipShow>(this);
}
void AttributeCompareView::TooltipShow() {
  if (_attribute && _tooltipHolder) ExplainAttribute(*_icon, *_attribute, *_tooltipHolder);
}

PanelCompareStatsView& PanelCompareStatsView::Create(theme::Parent parent) {
  Image& panel = theme::CreatePanel(parent, {Width, 200}, theme::DarkPanel);
  panel.GetObject().name = "PanelCompareStatsView";
  panel.takesTouches = false;
  panel.GetObject().Add<Column>(StackStyle{.spacing = 10, .padding = Padding::All(kBesides)});
  panel.GetRect().FitContent(false, true);
  auto& view = panel.GetObject().Add<PanelCompareStatsView>();

  Image& power = theme::CreatePanel(panel, {Width - 2 * kBesides, 90}, theme::DarkRow);
  power.takesTouches = false;
  theme::CreateText(power, "", theme::Strong(theme::PaleGold, 44));
  Localizer::ApplyLocalization(&theme::CaptionOf(power), "deck_power_label");
  for (const CompareSide side : kSides) {
    Image& pill =
        theme::Pin(theme::CreatePill(power, ""), {0.5f, 0.5f}, {DirectionOf(side) * 300, 0}, {230, 70});
    theme::Dress(theme::CaptionOf(pill), theme::Caption(Tone::Player, 42));
    view._powers[static_cast<size_t>(side)] = &pill;
  }
  power.GetObject().SetActive(false);
  view._deckPower = &power;
  return view;
}

void PanelCompareStatsView::SetupDeckPower(int32_t playerDeckPower, int32_t opponentDeckPower) {
  _deckPower->GetObject().SetActive(true);
  const std::array powers{playerDeckPower, opponentDeckPower};
  for (size_t i = 0; i < powers.size(); ++i) {
    const bool isBetter = powers[i] > powers[1 - i];
    _powers[i]->surface = theme::PillSurface(isBetter ? Tone::Green : Tone::Grey);
    _powers[i]->GetTransform().SetLocalScale(core::Vector3::One * (isBetter ? 1.f : 0.85f));
    theme::CaptionOf(*_powers[i]).SetText(core::FormatNumber(powers[i], "N0"));
  }
}

void PanelCompareStatsView::MakeRows(size_t count) {
  while (_compareViews.size() < count) _compareViews.push_back(&AttributeCompareView::Create(*this));
}

void PanelCompareStatsView::ResetAttributes(const ItemAttributes& attributes) {
  MakeRows(attributes.size());
  for (size_t i = 0; i < attributes.size(); ++i) _compareViews[i]->ResetAttributes(attributes[i]);
}

void PanelCompareStatsView::SetupAttributes(const ItemAttributes& player, const ItemAttributes& opponent,
                                            float slowdownFactor) {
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
    core::Sequence::Create(row).Wait(double(i + 1) * kRowDelay).Call([=, &row, attribute = attributes[i]] {
      row.SetupAttribute(side, attribute, slowdownFactor, true);
    });
  }
}

void PanelCompareStatsView::SetupFullAttributes(CompareSide side, const ItemAttributes& attributes,
                                                float slowdownFactor) {
  MakeRows(attributes.size());
  for (size_t i = 0; i < attributes.size(); ++i)
    _compareViews[i]->SetupFullAttribute(side, attributes[i], slowdownFactor);
}

void PanelCompareStatsView::SetMaxStatsVisible(bool visible) {
  for (const auto& row : _compareViews) row->SetMaxStatsVisible(visible);
}

void PanelCompareStatsView::SetupTooltips(core::Transform& holder) {
  for (const auto& row : _compareViews) row->SetupTooltip(holder);
}

}  // namespace ui
