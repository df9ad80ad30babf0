#include "ui/screens/matchmaking/matchmaking_player_view.h"

#include "engine/core/format.h"
#include "engine/ui/layout.h"
#include "ui/cards/card_widgets.h"
#include "ui/kit/club_badge_view.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/player_title.h"

namespace ui {

MatchmakingPlayerView& MatchmakingPlayerView::Create(theme::Parent parent, const theme::Tone& side) {
  Image& panel = theme::CreatePanel(parent, Size,
                                    Surface(theme::Shade.WithAlpha(0.62f), 36)
                                        .Border(4, core::Color::White.WithAlpha(0.45f))
                                        .Shadow(14, 8));
  panel.GetObject().name = "MatchmakingPlayerView";
  panel.takesTouches = false;
  auto& view = panel.GetObject().Add<MatchmakingPlayerView>();
  const core::Vector2 corner{0, 1};
  const auto text = [&](theme::Parent row, const theme::Lettering& lettering, float left, float middle,
                        float width) -> Text& {
    return theme::Pin(theme::CreateText(row, "", lettering), corner, {left + width / 2, -middle},
                      {width, 76});
  };
  const auto createRow = [&]() -> RectTransform& {
    RectTransform& row = RectTransform::Create("Row", &panel.GetTransform());
    row.Fill();
    return row;
  };
  RectTransform &upper = createRow(), &lower = createRow();
  view._upperRow = &upper;
  view._lowerRow = &lower;
  theme::Lettering nameLettering = theme::Caption(side, 66).At(Align::Left);
  nameLettering.style.leastScale = 0.35f;  // long names shrink to leave room for the bet
  auto& name = PlayerNameWithBadgeView::Create(upper, nameLettering);
  theme::RectOf(name).FitContent(false, false);
  view._playerNameWithBadgeView = &theme::Pin(name, corner, {32 + 131, -52}, {262, 84});
  view._playerTitle = &text(panel, theme::Plain(theme::PaleGold, 32).At(Align::Left), 32, 107, 406);
  view._imgTrophy = &theme::Pin(theme::CreateIcon(lower, "trophy"), corner, {56, -166}, {60, 60});
  view._lbTrophies = &text(lower, theme::Strong(core::Color::White, 44).At(Align::Left), 94, 166, 116);
  view._coin = &theme::Pin(theme::CreateIcon(upper, "coin"), corner, {332, -52}, {44, 44});
  view._bet = &text(upper, theme::Strong(theme::PaleGold, 38).At(Align::Right), 358, 52, 88);
  view._club = &ClubBadgeAndNameView::Create(lower, Surface(core::Color::Clear));
  theme::Pin(*view._club, corner, {332, -166}, {256, 64});
  view._club->GetObject().Get<Row>()->SetStyle({.spacing = 8, .padding = Padding::Sides(4, 0)});
  view._signatureMove =
      &theme::Pin(SignatureMoveIconView::Create(panel), {1, 0}, {-120, -8}, SignatureMoveIconView::Size);
  view._signatureMove->GetObject().Get<Image>()->surface =
      Surface(theme::Navy, 26).Border(3, core::Color::White.WithAlpha(0.45f));
  return view;
}

void MatchmakingPlayerView::Setup(const MatchmakingPlayer& player) {
  _playerNameWithBadgeView->Setup(player.Name, player.Vip);
  const bool hasTitle = !player.TitleKey.empty();
  _playerTitle->GetObject().SetActive(hasTitle);
  _upperRow->SetOffset({0, hasTitle ? 0.f : -10.f});
  _lowerRow->SetOffset({0, hasTitle ? 0.f : 16.f});
  Localizer::ApplyLocalization(_playerTitle.Get(), player.TitleKey);
  _imgTrophy->GetObject().SetActive(player.Trophies.has_value());
  _imgTrophy->sprite = Sprites::Find(player.IsGrandTour ? "crown" : "trophy");
  _lbTrophies->SetText(player.Trophies ? core::FormatNumber(*player.Trophies, "N0") : "");
  _signatureMove->ShowSignatureMove(player.SignatureMoveLevel);
  _coin->GetObject().SetActive(player.Bet > 0);
  _coin->sprite = Sprites::Find(player.BetsGems ? "gem" : "coin");
  _bet->SetText(player.Bet > 0 ? core::FormatNumber(player.Bet, "N0") : "");
  const bool isGiant = player.Club && player.Club->Name.empty();  // only giants have a nameless club
  _club->GetObject().SetActive(player.ShowsClub && !isGiant);
  if (player.Club)
    _club->SetupClubInfo(player.Club->Name, player.Club->Badge);
  else
    _club->SetupNoClub();
}

void MatchmakingPlayerView::ShowNoSignatureMove() { _signatureMove->ShowNoSignatureMove(); }

}  // namespace ui
