/*
 * Builds the stage for a star champion and the panel that leads to changing it. Create lays out
 * the panel and keeps references to its text, countdown and button. Setup has to follow, since
 * until then the text is empty and the countdown has no season.
 */
#include "ui/screens/trophyroad/star_champion_widgets.h"

#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/trophyroad/season_countdown.h"

namespace ui {

Image& CreateStarStage(theme::Parent parent, core::Vector2 size) {
  constexpr float border = 6;
  Image& stage = theme::CreatePanel(parent, size, theme::CardSurface(theme::Tone::Violet));
  stage.GetRect().SetHints({.least = size});
  Image& light = theme::CreatePanel(stage, {}, Surface(theme::Tone::Violet.Fill(), 32 - border));
  light.GetRect().Fill(border, border, border, border);
  // Clips the icons to the rounded panel, as they are larger than the stage: for a width of 873
  // the rays measure 1.4 * 873, about 1222.
  light.GetObject().Add<ShapeMask>();
  theme::CreateIcon(light, "rays", 1.4f * size.x).color.a = 0.4f;
  theme::CreateIcon(light, "glow", 1.4f * size.y);
  return stage;
}

ButtonChangeStarChampionView& ButtonChangeStarChampionView::Create(theme::Parent parent) {
  Image& panel = theme::CreatePanel(parent, Size, theme::DarkPanel);
  panel.GetObject().name = "ButtonChangeStarChampion";
  panel.takesTouches = false;
  panel.GetRect().SetHints({.least = Size});
  auto& view = panel.GetObject().Add<ButtonChangeStarChampionView>();
  theme::Pin(theme::CreateIcon(panel, "star"), {0, 0.5f}, {92, 0}, {116, 116});
  view._seasonEndsTxt = &theme::CreateText(panel, "", theme::Plain(theme::Pale).At(Align::Left));
  // The right inset of 400 keeps clear of the button, whose left edge is 202 + 356 / 2 = 380 from
  // the right.
  view._seasonEndsTxt->GetRect().Fill(174, 96, 400, 32);
  RectTransform& time = RectTransform::Create("Time", &panel.GetTransform());
  time.Fill(174, 32, 400, 96);
  time.GetObject().Add<Row>(StackStyle{.align = 0});
  view._endCycleTimer = &GrandTourSeasonCountdownView::Create(time, 46);
  view._changeButton = &CreateTextButton(panel, "ChangeStarChampion", "tpc_change_button");
  theme::Pin(*view._changeButton, {1, 0.5f}, {-202, 0}, {356, 132});
  view._changeButton->Clicked.Add<&ButtonChangeStarChampionView::Clicked>(&view);
  return view;
}

void ButtonChangeStarChampionView::Setup(std::optional<metagame::PlayerGrandTourSeason> season,
                                         bool isEnabledToChange) {
  // Grey is only a look: the button isn't disabled here, so Clicked can still be raised.
  theme::Dress(*_changeButton, isEnabledToChange ? theme::ButtonStyle::Green : theme::ButtonStyle::Grey);
  Localizer::ApplyLocalization(_seasonEndsTxt.Get(), isEnabledToChange ? "season_ends_in" : "next_season_in");
  // No label key is passed, so while time is left the words come from _seasonEndsTxt alone.
  _endCycleTimer->Setup(std::move(season));
}

}  // namespace ui
