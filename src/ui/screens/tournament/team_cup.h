/*
 * Declares the popup for choosing a team, its controller and two entry points: one asks the player
 * and returns the registration data, the other makes the rules popup.
 */
#pragma once

#include "ui/kit/popup/popup.h"
#include "ui/screens/tournament/custom_popups.h"
#include "ui/theme/widgets.h"

namespace assets {
struct Look;
}
namespace presentation {
class CharacterMenuVisual;
}

namespace ui {

class CharacterPicture;

// In a team cup players choose between two teams, whose outfits their champions then wear in its matches.
class TollwinCupSelectTeamView : public PopupView {
 public:
  // The numbers matter: they index `_teams`, select the skin override and are stored as "teamId",
  // so Blue must stay 0 and Red 1.
  enum class Team : uint8_t { Blue, Red };
  static TollwinCupSelectTeamView& Create();

  core::Event<Team> TeamClicked;
  core::Event<> ConfirmClicked;

  void SetupChampion(Team team, const assets::Look& look);
  // Call this after SetupChampion, which shows its card as not chosen.
  void Select(Team team);

 private:
  struct TeamUIGroup {
    core::Ref<Image> skinBg;
    core::Ref<CharacterPicture> champion;
    core::Ref<presentation::CharacterMenuVisual> visual;  // null until set up
    core::Ref<AnimatedButton> teamButton;
  };
  void BuildTeam(RectTransform& row, Team team);
  void Show(const TeamUIGroup& group, const theme::Tone& tone, bool isActive);

  std::array<TeamUIGroup, 2> _teams;
  core::Ref<AnimatedButton> _confirmButton;
};

class TollwinCupSelectTeamViewController final : public PopupViewController<TollwinCupSelectTeamView> {
 public:
  using Team = TollwinCupSelectTeamView::Team;

  TollwinCupSelectTeamViewController(const Services& services, std::string_view tourId);
  // A team that was touched but not confirmed gives none.
  std::optional<Team> Chosen() const {
    return _isConfirmed ? _selectedTeam : std::nullopt;
  }  // valid once the popup has closed

 private:
  void OnTeam(Team team);
  void OnConfirmSelected();

  std::optional<Team> _selectedTeam;
  bool _isConfirmed = false;
};

// The result is empty when the player ends up without a confirmed team.
core::Task<TournamentRegistration> AskForTeam(core::Ref<ViewController> over, Services services);
ViewController::Pointer CreateTeamCupRulesViewController(const Services& services,
                                                         const metagame::Tournament& tournament);

}  // namespace ui
