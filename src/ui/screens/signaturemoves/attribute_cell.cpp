/*
 * Builds a cell with an attribute's icon, names and value, and opens a tooltip when it is touched.
 * Create lays out empty parts, and Setup fills them and keeps the attribute and its value text.
 * Setup has to run before a touch, since ShowTooltip reads the stored attribute, and before Show,
 * which returns to the stored text when given null.
 */
#include "ui/screens/signaturemoves/attribute_cell.h"

#include "engine/ui/layout.h"
#include "ui/cards/attribute_views.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

Image& CreateDots(theme::Parent parent, int32_t count, float size) {
  Image& row = theme::CreatePanel(parent, {}, Surface());
  row.takesTouches = false;
  row.color = core::Color::Clear;
  row.GetObject().Add<Row>(StackStyle{.spacing = size / 2});
  // A count of 2 gives two orange dots and a faint one. Counts below 1 fill none, and counts above
  // 3 fill all three.
  for (int32_t i = 0; i < 3; ++i)
    theme::CreatePanel(row, {size, size},
                       Surface(i < count ? theme::Tone::Orange.dark : theme::Ink.WithAlpha(0.2f), 100))
        .takesTouches = false;
  return row;
}

SignatureMoveAttributeViewController& SignatureMoveAttributeViewController::Create(
    theme::Parent parent, core::Transform& tooltipHolder) {
  Image& body = theme::CreatePanel(parent, {418, 124}, Surface(core::Color::White.WithAlpha(0.75f), 28));
  body.GetObject().name = "Attribute";
  auto& view = body.GetObject().Add<SignatureMoveAttributeViewController>();
  view._tooltipHolder = &tooltipHolder;
  view._icon = &theme::Pin(CreateAttributeIcon(body, 76), {0, 0.5f}, {56, 0}, {76, 76});
  view._title = &theme::CreateText(body, "", theme::Strong(theme::Ink, 36).At(Align::Left));
  // The names end 130 from the right edge, just short of the value, which begins 126 from it.
  view._title->GetRect().Fill(108, 60, 130, 14);
  view._subtitle = &theme::CreateText(body, "", theme::Plain(theme::SoftInk, 32).At(Align::Left));
  view._subtitle->GetRect().Fill(108, 16, 130, 62);
  view._value = &theme::CreateText(body, "", theme::Strong(theme::Ink, 46).At(Align::Right));
  view._value->GetRect().SetAnchors({1, 0}, {1, 1});
  view._value->GetRect().SetOffsets({-126, 10}, {-18, -10});
  body.GetObject().Add<AnimatedButton>().Clicked.Add<&SignatureMoveAttributeViewController::ShowTooltip>(
      &view);
  return view;
}

void SignatureMoveAttributeViewController::Setup(const SignatureMoveAttributeData& current) {
  const AttributeIdentifier& identifier = current.Identifier;
  _attribute.emplace(nullptr, identifier.Type(), current.Value, 0, /*relevant=*/true);
  Localizer::ApplyLocalization(_title.Get(), _attribute->Name);
  // A missing sub-label becomes an empty text, which clears the one left by an earlier Setup.
  const LocalizedString below = identifier.GetSubAttributeLabel().value_or(LocalizedString());
  Localizer::ApplyLocalization(_subtitle.Get(), below);
  // The title already has the short name; the joined form, such as "Forehand - Power", is for the
  // icon and tooltip.
  if (!below.Text.empty()) _attribute->Name.Text += " - " + below.Text;
  ShowAttribute(*_icon, *_attribute);
  _currentValue = current.ValueText();
  Show(nullptr);
}

void SignatureMoveAttributeViewController::Show(const SignatureMoveAttributeData* other) {
  _value->SetText(other ? other->ValueText() : _currentValue);
  _value->look.fill = other ? theme::GainInk : theme::Ink;
}

void SignatureMoveAttributeViewController::ShowStrength(int32_t strength) {
  // Raises the value's lower edge from 10 to 44 to make room for the dots. Three dots of 20 with
  // gaps of 10 fill the width of 80. Each call adds another row, so call it once per cell.
  _value->GetRect().SetOffsets({-126, 44}, {-18, -6});
  theme::Pin(CreateDots(*this, strength, 20), {1, 0}, {-66, 30}, {80, 20});
}

void SignatureMoveAttributeViewController::ShowTooltip() {
  if (_tooltipHolder) ExplainAttribute(*_icon, *_attribute, *_tooltipHolder);
}

}  // namespace ui
