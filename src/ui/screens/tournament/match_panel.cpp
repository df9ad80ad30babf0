#include "ui/screens/tournament/match_panel.h"

#include "ui/kit/localization/localizer.h"
#include "ui/screens/matchmaking/matchmaking_view.h"

namespace ui {

TournamentMatchView& TournamentMatchView::Create(theme::Parent parent) {
  constexpr float scale = 0.66f;
  RectTransform& rect = RectTransform::Create("TournamentMatchView", &parent.transform);
  rect.SetSize(Size);
  auto& view = rect.GetObject().Add<TournamentMatchView>();
  view._logo = &theme::Pin(TournamentLogoView::Create(rect, TournamentPlace::MatchScreen), {0.5f, 1},
                           {0, -60}, TournamentLogoView::Size);
  view._logo->GetTransform().SetLocalScale(core::Vector3::One * scale);
  view._gameNumberRoot =
      &theme::Pin(theme::CreatePill(rect, "", theme::Tone::Orange), {0.5f, 0}, {0, 32}, {300, 58});
  return view;
}

void TournamentMatchView::Setup(const Services& services, const metagame::PlayerTournament& tournament,
                                bool isTryAgain) {
  if (!tournament.Brackets.empty()) {
    const metagame::TournamentBracket& bracket = tournament.LastBracket();
    SetMatch(bracket.MatchNumber(isTryAgain), bracket.Round.MaxMatches);
  }
  Own(LoadTournamentAssets(services, tournament.Tournament.CustomizationAsset)
          ->ApplyToCallback([this](const auto& look) {
            if (look) SetCustomization(*look);
          }));
}

void TournamentMatchView::SetMatch(int32_t number, int32_t count) {
  Localizer::ApplyLocalization(&theme::CaptionOf(*_gameNumberRoot), "tournaments_game", {number, count});
}

void TournamentMatchView::SetCustomization(const TournamentAssets& assets) {
  _logo->SetCustomization(assets);
  _gameNumberRoot->GetObject().SetActive(!assets.HideMatchesCount);
}

void DressSearch(MatchmakingView& view, const Services& services,
                 const metagame::PlayerTournament& tournament, bool isTryAgain) {
  TournamentMatchView::Create(view.KindPlace()).Setup(services, tournament, isTryAgain);
  view.Own(LoadTournamentAssets(services, tournament.Tournament.CustomizationAsset)
               ->ApplyToCallback([&view](const auto& look) {
                 if (look) view.SetStatsBackgroundColor(look->StatsBackgroundColor);
               }));
}

}  // namespace ui
