#pragma once

#include "metagame/model/leagues/tournament.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace ui {

// A league for which players can sign up. Its name shows while it is chosen.
class TournamentLeagueViewCell : public core::Behaviour {
 public:
  static TournamentLeagueViewCell& Create(theme::Parent parent);

  core::Event<> Clicked;

  void Setup(const metagame::TournamentLeague& league, bool isLocked);
  void SetSelected(bool selected);

 private:
  core::Ref<Image> _ground, _leagueImage, _lock;
  core::Ref<Text> _leagueName;
};

// All leagues side by side.
class TournamentLeagueSelectorView : public core::Behaviour {
 public:
  static constexpr float Height = 256;
  static TournamentLeagueSelectorView& Create(theme::Parent parent);

  core::Event<const std::string&> Selected;  // a league's type

  // `isLocked` tells which leagues are closed to the player. Leagues that nobody can enter aren't selectable.
  void SetLeagues(std::span<const metagame::TournamentLeague> leagues,
                  const std::function<bool(const metagame::TournamentLeague&)>& isLocked);
  void Select(std::string_view type);

 private:
  std::vector<std::pair<std::string, core::Ref<TournamentLeagueViewCell>>> _cells;
};

// Why a league is closed to the player.
class TournamentBlockerView : public core::Behaviour {
 public:
  static TournamentBlockerView& Create(theme::Parent parent);
  void SetText(std::span<const LocalizedString> lines);  // hides if there are none

 private:
  std::array<core::Ref<Text>, 3> _texts;
};

}  // namespace ui
