#include "ui/screens/lineup/string_filter.h"

#include "engine/core/scene_object.h"
#include "engine/ui/layout.h"
#include "ui/cards/attribute_views.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

using Filter = MatchmakingStringFilterType;

AttributeIdentifierType MatchmakingStringFilter::ToAttributeType(Type filter) {
  using enum AttributeIdentifierType;
  static constexpr std::array attributeByFilter{SCORE_BUFF_FOREHAND, SCORE_BUFF_BACKHAND, SCORE_BUFF_VOLLEY,
                                                SCORE_BUFF_SERVE,    STAMINA_BUFF,        CRITICAL_BUFF,
                                                LONG_CATCH,          QUICK_CATCH};
  return attributeByFilter.at(size_t(filter));
}

MatchmakingStringFilter::BuffTypes MatchmakingStringFilter::BuildBuffTypeSet(
    const ItemAttributes& attributes) {
  BuffTypes types;
  for (const ItemAttributeData& attribute : attributes) types.insert(attribute.Type());
  return types;
}

bool MatchmakingStringFilter::Matches(const BuffTypes& buffTypes, std::span<const Type> filters) {
  return std::ranges::all_of(filters,
                             [&](Type filter) { return buffTypes.contains(ToAttributeType(filter)); });
}

int32_t MatchmakingStringFilter::ComputeTierScore(const ItemAttributes& attributes) {
  int32_t score = 0;
  for (const ItemAttributeData& attribute : attributes)
    if (attribute.AttributeTier >= 1) score += 1 << 2 * attribute.AttributeTier;
  return score;
}

MatchmakingStringFilterBar& MatchmakingStringFilterBar::Create(theme::Parent parent) {
  RectTransform& rect = RectTransform::Create("MatchmakingStringFilterBar", &parent.transform);
  rect.SetSize(Size);
  rect.GetObject().Add<Grid>(GridStyle{.columns = 4, .cell = {0, 96}, .spacing = {16, 16}});
  auto& bar = rect.GetObject().Add<MatchmakingStringFilterBar>();
  for (const core::EnumMember& member : core::Members<Filter>()) {
    const Filter filter{int32_t(member.value)};
    const AttributeIdentifier attribute(MatchmakingStringFilter::ToAttributeType(filter));
    Image& button = theme::CreatePanel(rect, {});
    button.GetObject().name = member.name;
    theme::Pin(theme::CreateIcon(button, attribute.GetAttributeIconName()), {0, 0.5f}, {44, 0}, {60, 60});
    Text& name =
        theme::CreateText(button, "", theme::Strong(core::Color::White, 30).At(Align::Left).Wrapped());
    name.GetRect().Fill(82, 4, 12, 4);
    Localizer::ApplyLocalization(&name, attribute.GetAttributeLabel());
    auto& click = button.GetObject().Add<AnimatedButton>();
    click.Own(click.Clicked.Add([&bar, filter] { bar.OnButtonClicked(filter); }));
    bar._buttons[filter] = &button;
    bar.ShowState(filter);
  }
  return bar;
}

void MatchmakingStringFilterBar::ShowState(Filter filter) {
  const bool isSelected = std::ranges::find(_selected, filter) != _selected.end();
  _buttons.at(filter)->surface =
      isSelected ? Surface(theme::Tone::Orange.Fill(), 28).Border(5) : Surface(AttributePanel).Round(28);
}

void MatchmakingStringFilterBar::OnButtonClicked(Filter filter) {
  if (std::erase(_selected, filter) == 0) _selected.push_back(filter);
  ShowState(filter);
  FilterChanged(std::vector(_selected));
}

void MatchmakingStringFilterBar::ClearSelection() {
  for (const Filter filter : std::exchange(_selected, {})) ShowState(filter);
}

}  // namespace ui
