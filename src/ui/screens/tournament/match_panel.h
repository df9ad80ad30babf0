#pragma once

#include "metagame/model/leagues/player_tournament.h"
#include "ui/screens/tournament/tournament_header.h"

namespace ui {

class MatchmakingView;

// Marks a match as a tournament's: its name, and which of the round's matches it is.
class TournamentMatchView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{430, 190};
  static TournamentMatchView& Create(theme::Parent parent);

  // Applies the tournament's look, too, as soon as it is loaded.
  void Setup(const Services& services, const metagame::PlayerTournament& tournament, bool isTryAgain);
  void SetMatch(int32_t number, int32_t count, bool isFinal);
  void SetCustomization(const TournamentAssets& assets);

 private:
  core::Ref<TournamentLogoView> _logo;
  core::Ref<Image> _ground, _picture, _gameNumberRoot;
};

// Adds the tournament's name and standings to the screen that searches for an opponent.
void AddTournamentToSearch(MatchmakingView& view, const Services& services,
                           const metagame::PlayerTournament& tournament, bool isTryAgain);

}  // namespace ui
