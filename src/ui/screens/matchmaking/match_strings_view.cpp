#include "ui/screens/matchmaking/match_strings_view.h"

#include "engine/core/scene_object.h"
#include "engine/ui/layout.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"

namespace ui {

using core::Color;
using theme::Tone;

StringChoiceView& StringChoiceView::Create(theme::Parent parent) {
  Image& card = theme::CreatePanel(parent, Size, Surface(Tone::Common.Fill(), 34).Border(7).Shadow(14, 9));
  card.GetObject().name = "StringChoice";
  card.takesTouches = false;
  card.GetRect().SetHints({.least = Size, .preferred = Size});
  auto& view = card.GetObject().Add<StringChoiceView>();
  const core::Vector2 corner{0, 1};
  Image& disc = theme::Pin(theme::CreatePanel(card, {}, Surface(theme::Shade.WithAlpha(0.3f), 66)), corner,
                           {94, -96}, {132, 132});
  disc.takesTouches = false;
  view._icon = &theme::CreateIcon(disc, "string", 122);
  theme::Lettering name = theme::Caption(Tone::Common, 44).At(Align::Left);
  name.style.leastScale = 0.5f;
  view._name = &theme::Pin(theme::CreateText(card, "", name), corner, {277, -62}, {210, 60});
  view._skill = &theme::Pin(theme::CreateText(card, "", theme::Caption(Tone::Common, 32).At(Align::Left)),
                            corner, {277, -110}, {210, 44});
  auto& button = theme::CreateButton<AnimatedButton>(card, "");
  view._button = &theme::Pin(button, {1, 0}, {-149, 50}, {262, 76});
  button.Clicked.Add<&StringChoiceView::OnClicked>(&view);

  Image& inUse = theme::Pin(theme::CreatePanel(card, {}, Surface(theme::Night.WithAlpha(0.6f), 22)), {1, 0},
                            {-132, 50}, {228, 68});
  inUse.takesTouches = false;
  inUse.GetObject().Add<Row>(StackStyle{.spacing = 10, .padding = Padding::Sides(16, 0)});
  Image& check = theme::CreateIcon(inUse, "check", 44);
  check.color = theme::Gain;
  CreateLocalizedText(inUse, "matchmaking_in_use", theme::Strong(Color::White, 34))
      .GetRect()
      .SetHints({.shrinksFirst = true});
  view._inUse = &inUse;

  view._mark = &theme::Pin(theme::CreatePill(card, ""), {0.5f, 1}, {0, 2}, {366, 52});
  theme::CaptionOf(*view._mark).SetSize(31);
  Localizer::ApplyLocalization(&theme::CaptionOf(*view._mark), "matchmaking_for_this_opponent");
  return view;
}

void StringChoiceView::Setup(const StringChoice& string, bool isForThisOpponent) {
  _itemId = string.Card.Id;
  _action = string.Action();
  const Tone& tone = isForThisOpponent ? Tone::Rare : Tone::Common;
  GetObject().Get<Image>()->surface.fill = tone.Fill();
  _name->look = theme::Caption(tone, 44).look;
  _skill->look = theme::Caption(tone, 32).look;
  if (string.Card.Sprite)
    _picture =
        string.Card.Sprite->ApplyToCallback([icon = _icon](const auto& sprite) { icon->sprite = sprite; });
  Localizer::ApplyLocalization(_name.Get(), string.Card.Name);
  const ItemAttributes& skills = string.Card.Attributes;
  _skill->GetObject().SetActive(!skills.empty());
  // If the string has no skill, a long name may also use the skill's line.
  _name->GetRect().SetSize({210, skills.empty() ? 104.f : 60.f});
  _name->GetRect().SetOffset({277, skills.empty() ? -80.f : -62.f});
  _name->SetWrap(skills.empty() ? TextStyle::Wrap::Early : TextStyle::Wrap::Never);
  if (!skills.empty()) Localizer::ApplyLocalization(_skill.Get(), skills.back().Name);
  _mark->GetObject().SetActive(isForThisOpponent);
  _inUse->GetObject().SetActive(string.Card.IsEquipped && _action == StringAction::None);
  _button->GetObject().SetActive(_action != StringAction::None);
  ShowAction(*_button, string);
}

MatchStringsView& MatchStringsView::Create(theme::Parent place) {
  RectTransform& rect = RectTransform::Create("MatchStrings", &place.transform);
  rect.Fill();
  auto& view = rect.GetObject().Add<MatchStringsView>();
  Text& title = CreateLocalizedText(view, "consumable_pick_string", theme::Title(50).At(Align::Left));
  theme::Pin(title, {0, 1}, {theme::Margin + 280, -34}, {560, 70});

  auto& row = RectTransform::Create("Row", &rect).GetObject().Add<Row>(StackStyle{.spacing = 24, .align = 0});
  theme::Pin(row, {0.5f, 0}, {0, 126}, {1045, StringChoiceView::Size.y});
  view._recommended = &StringChoiceView::Create(row);
  view._equipped = &StringChoiceView::Create(row);
  for (const auto& card : {view._recommended, view._equipped})
    card->Clicked.Add<&MatchStringsView::CardClicked>(&view);

  auto& all = theme::CreateButton<AnimatedButton>(row, "");
  constexpr core::Vector2 size{177, 226};
  theme::RectOf(all).SetHints({.least = size, .preferred = size});
  all.GetObject().name = "AllStrings";
  Localizer::ApplyLocalization(&theme::CaptionOf(all), "matchmaking_all_strings");
  theme::CaptionOf(all).SetSize(42);
  theme::CaptionOf(all).GetRect().Fill(12, 14, 12, 146);
  theme::Pin(theme::CreateIcon(all, "string"), {0.5f, 1}, {0, -84}, {116, 116});
  all.Clicked.Add<&MatchStringsView::AllClicked>(&view);
  return view;
}

void MatchStringsView::Setup(const std::optional<StringChoice>& recommended, bool isForThisOpponent,
                             const std::optional<StringChoice>& equipped) {
  _recommended->GetObject().SetActive(recommended.has_value());
  if (recommended) _recommended->Setup(*recommended, isForThisOpponent);
  _equipped->GetObject().SetActive(equipped.has_value());
  if (equipped) _equipped->Setup(*equipped, false);
}

EquipStringPopupView& EquipStringPopupView::Create() {
  auto& view = PopupView::Create<EquipStringPopupView>("EquipStringPopupView", "consumable_pick_string");
  view._timer = &theme::CreateProgressBar(view.Panel(), Tone::Orange);
  theme::RectOf(*view._timer).SetSize({870, 72});
  view._labelMessage = &theme::CreateText(*view._timer, "", theme::Caption(Tone::Blue, 40));
  view._timer->GetObject().name = "Timer";
  view._timer->GetObject().SetActive(false);
  RectTransform& all = RectTransform::Create("All", &view.Panel());
  all.SetSize({870, 1510});
  view._strings = &MatchmakingEquipConsumableView::Create(all);
  return view;
}

void EquipStringPopupView::TimerUpdate(float secondsLeft, float share) {
  _timer->GetObject().SetActive(true);
  _timer->value = share;
  if (secondsLeft > 0)
    Localizer::ApplyLocalization(_labelMessage.Get(), "consumables_timeout",
                                 {int32_t(std::ceil(secondsLeft))});
  else
    Localizer::ApplyLocalization(_labelMessage.Get(), "consumables_timeout_end");
}

}  // namespace ui
