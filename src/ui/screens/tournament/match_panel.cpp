/*
 * Adds a tournament's parts to the matchmaking screen: a panel with logo and game number, a short
 * cut of the standings, and the background colour of the stats. AddTournamentToSearch is the entry
 * point and puts these together. Number and standings come from the last bracket and are left out
 * if there is none. The look is applied when its assets have loaded, and the standings are rebuilt
 * each time the bracket reports an update.
 */
#include "ui/screens/tournament/match_panel.h"

#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/player_row.h"
#include "ui/screens/matchmaking/matchmaking_view.h"
#include "ui/screens/tournament/ranking_list.h"

namespace ui {

TournamentMatchView& TournamentMatchView::Create(theme::Parent parent) {
  constexpr float scale = 0.66f;
  RectTransform& rect = RectTransform::Create("TournamentMatchView", &parent.transform);
  rect.SetSize(Size);
  auto& view = rect.GetObject().Add<TournamentMatchView>();
  view._ground = &theme::CreatePanel(rect, {}, Surface(core::Color::Clear, 30));
  view._ground->takesTouches = false;
  // Leaves 74 free at the bottom for the game number, a pill 58 high.
  view._ground->GetRect().Fill(0, 74, 0, 0);
  view._picture = &theme::CreateIcon(*view._ground, "");
  view._picture->GetRect().Fill();
  view._logo = &theme::Pin(TournamentLogoView::Create(rect, TournamentPlace::MatchScreen), {0.5f, 1},
                           {0, -60}, TournamentLogoView::Size);
  view._logo->GetTransform().SetLocalScale(core::Vector3::One * scale);
  view._gameNumberRoot =
      &theme::Pin(theme::CreatePill(rect, "", theme::Tone::Orange), {0.5f, 0}, {0, 32}, {Size.x, 58});
  return view;
}

void TournamentMatchView::Setup(const Services& services, const metagame::PlayerTournament& tournament,
                                bool isTryAgain) {
  // Without a bracket there is no game to count, and the pill keeps its empty caption.
  if (!tournament.Brackets.empty()) {
    metagame::TournamentBracket& bracket = tournament.LastBracket();
    SetMatch(bracket.MatchNumber(isTryAgain), bracket.Round.MaxMatches,
             bracket.Round.RoundType == metagame::TournamentRoundType::Final);
  }
  // The callback uses `this`, so the view owns the connection. A look that fails to load leaves
  // the panel as Create made it.
  Own(LoadTournamentAssets(services, tournament.Tournament.CustomizationAsset)
          ->ApplyToCallback([this](const auto& look) {
            if (look) SetCustomization(*look);
          }));
}

void TournamentMatchView::SetMatch(int32_t number, int32_t count, bool isFinal) {
  theme::DressPill(*_gameNumberRoot, isFinal ? theme::Tone::Gold : theme::Tone::Orange);
  Localizer::ApplyLocalization(&theme::CaptionOf(*_gameNumberRoot),
                               isFinal ? "tournaments_final_game" : "tournaments_game", {number, count});
}

void TournamentMatchView::SetCustomization(const TournamentAssets& assets) {
  // The panel shows the opponent's colour, unless the look has a background of its own for match screens.
  const TournamentAssets::LogoCustomizable& look = assets.LogoAt(TournamentPlace::MatchScreen);
  const bool hasPicture = !look.BackgroundImage.empty();
  // The picture is a child of the ground, so the ground has to be active for either of them to
  // show.
  _ground->GetObject().SetActive(hasPicture || look.BackgroundGradient);
  // With a picture but no gradient, the ground stays active and is made transparent, so only the
  // picture is seen.
  _ground->color = look.BackgroundGradient ? core::Color::White : core::Color::Clear;
  if (look.BackgroundGradient) _ground->surface.fill = Fill::Of(*look.BackgroundGradient);
  _picture->GetObject().SetActive(hasPicture);
  _picture->sprite = Sprites::Find(look.BackgroundImage);
  _logo->SetCustomization(assets);
  _gameNumberRoot->GetObject().SetActive(!assets.HideMatchesCount);
}

// Shows the player's row in the standings, between the rows above and below.
static void ShowStanding(MatchmakingView& view, const Services& services,
                         const metagame::TournamentBracket& bracket) {
  const auto& players = bracket.Players;
  const std::string id = bracket.PlayerEntry().Id;
  const auto own = std::ranges::find(players, id, &metagame::TournamentPlayerEntry::Id);
  // Returns before the waiting place is recreated, so a bracket that doesn't list the player
  // leaves the screen as it is.
  if (own == players.end()) return;
  constexpr size_t rows = 3;
  constexpr float distance = PlayerRowView::Height + 20;
  const auto place = size_t(own - players.begin());
  // The last index at which a window of three rows can start. With 10 players it is 7; with three
  // or fewer it is 0, as the inner min keeps the unsigned subtraction from wrapping.
  const size_t most = players.size() - std::min(players.size(), rows);
  // Starts one row above the player, but within the list. Of 10 players, index 5 gives rows 4 to
  // 6, index 0 gives 0 to 2, and index 9 gives min(8, 7) = 7, so rows 7 to 9. Subtracting
  // min(place, 1) keeps index 0 from wrapping.
  const size_t first = std::min(place - std::min<size_t>(place, 1), most);
  RectTransform& standing = view.RecreateWaitPlace();
  for (size_t i = first; i < std::min(first + rows, players.size()); ++i) {
    auto& row = PlayerRowView::Create(standing);
    // The rows are only for reading here, so their buttons are switched off.
    row.GetObject().Get<AnimatedButton>()->SetInteractable(false);
    RectTransform& rect = theme::RectOf(row);
    rect.SetAnchors({0, 1}, {1, 1});
    rect.SetOffsets({0, -PlayerRowView::Height}, {0, 0});
    // Anchored to the top edge, each row moves down by its position in the window: the third by
    // twice the row height plus 20.
    rect.SetOffset(rect.Offset() - core::Vector2{0, distance * float(i - first)});
    row.Setup(services, DescribeEntry(players[i], players[i].Id == id));
  }
}

void AddTournamentToSearch(MatchmakingView& view, const Services& services,
                           const metagame::PlayerTournament& tournament, bool isTryAgain) {
  TournamentMatchView::Create(view.KindPlace()).Setup(services, tournament, isTryAgain);
  if (!tournament.Brackets.empty()) {
    metagame::TournamentBracket& bracket = tournament.LastBracket();
    ShowStanding(view, services, bracket);
    // The handler keeps references to view and bracket. The view owns the connection, which covers
    // the first; the bracket has to live as long as the view listens to it.
    view.Own(bracket.Updated.Add([&view, services, &bracket] { ShowStanding(view, services, bracket); }));
  }
  // The stats belong to the matchmaking view and not to the tournament panel, so their colour
  // needs a callback of its own.
  view.Own(LoadTournamentAssets(services, tournament.Tournament.CustomizationAsset)
               ->ApplyToCallback([&view](const auto& look) {
                 if (look) view.SetStatsBackgroundColor(look->StatsBackgroundColor);
               }));
}

}  // namespace ui
