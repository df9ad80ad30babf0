/*
 * Provides the shared look of leagues: a set of shades derived from a league's colour, a header
 * with its emblem and name, and a sunken panel for content. LeagueHeadView::Create lays out the
 * header without content, and Setup then dresses it for a league and can do so again for another.
 */
#include "ui/screens/ranking/league_head.h"

#include "metagame/model/leagues/league_utils.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

theme::Tone LeagueTone(std::string_view type) {
  const core::Color color = metagame::LeagueUtils::GetLeague(type).Color;
  // One colour gives four shades: a quarter of the way to white, then 22, 60 and 75 percent of the
  // way to the night colour.
  return {core::Lerp(color, core::Color::White, 0.25f), core::Lerp(color, theme::Night, 0.22f),
          core::Lerp(color, theme::Night, 0.6f), core::Lerp(color, theme::Night, 0.75f)};
}

LeagueHeadView& LeagueHeadView::Create(theme::Parent parent) {
  RectTransform& ground = theme::CreatePanel(parent, {}).GetRect();
  ground.SetAnchors({0, 1}, {1, 1});
  ground.SetOffsets({0, -Height}, {0, 0});
  auto& head = ground.GetObject().Add<LeagueHeadView>();
  head._leagueImage = &theme::Pin(theme::CreateIcon(ground, ""), {0, 0.5f}, {88, 0}, {124, 124});
  head._leagueLabel = &theme::CreateText(ground, "");
  // The name stops 420 from the right edge, just short of the free area, which starts at 410.
  head._leagueLabel->GetRect().Fill(170, 0, 420, 0);
  head._free = &RectTransform::Create("Free", &ground);
  head._free->SetAnchors({1, 0}, {1, 1});
  head._free->SetOffsets({-410, 0}, {-20, 0});
  return head;
}

void LeagueHeadView::Setup(std::string_view type, std::string_view nameKey) {
  const theme::Tone tone = LeagueTone(type);
  // Works because Create adds this view to the panel's own object, where the image is.
  GetObject().Get<Image>()->surface = Surface(tone.Fill(), 32).Border(4).Gloss(0.18f).Shadow(10, 6);
  _leagueImage->sprite = Sprites::Find(metagame::LeagueUtils::GetLeague(type).SpriteName);
  theme::Dress(*_leagueLabel, theme::Caption(tone, 60).At(Align::Left));
  Localizer::ApplyLocalization(_leagueLabel.Get(), ToUpper(Localizer::Localize(nameKey)));
}

RectTransform& CreateInsetPanel(theme::Parent panel, float bottom, float top) {
  Image& well = theme::CreatePanel(panel, {}, Surface(theme::Screen.fill, 36));
  well.GetRect().Fill(30, bottom, 30, top);
  RectTransform& room = RectTransform::Create("Room", &well.GetTransform());
  room.Fill(18, 18, 18, 18);
  // Callers get the inner room, not the well, so their content keeps 30 + 18 = 48 from the panel's
  // sides.
  return room;
}

}  // namespace ui
