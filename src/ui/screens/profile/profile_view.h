/*
 * Declares a view that displays a profile and reports clicks, but loads and saves nothing itself.
 * Its owner subscribes to the events, shows the loading state, and calls Setup once a profile has
 * arrived. After that the narrower Setup methods can refresh single parts, using the Whose kept
 * from the last full Setup.
 */
#pragma once

#include "ui/framework/client_services.h"
#include "ui/framework/view.h"
#include "ui/theme/widgets.h"

namespace match {
struct PlayerTitle;
}
namespace metagame {
struct MetagamePlayerProfile;
}

namespace ui {

class AnimatedButton;
class CharacterPicture;
class ClubBadgeAndNameView;
class DeckPowerButton;
class LoadingNotice;
class PlayerNameWithBadgeView;
class PlayerPictureView;
class PlayerTitleView;
class ProfileDeckView;

// Shows who a player is, what they have achieved, and what they play with. Players can change some of their
// own profile, and copy the lineup of others.
class ProfileView : public RegularView {
 public:
  static ProfileView& Create();

  core::Event<> ChangeNameClicked, EditTitleClicked, CopyIdClicked, PracticeClicked;  // own profile
  core::Event<> CopyTeamClicked, ReportClicked;                                       // others' profiles
  // Raised on any profile, though the club button only reacts when there is a club and CanOpenClub
  // is set.
  core::Event<> ClubClicked, StatsClicked;

  void ShowLoading();
  void ShowError();

  // What the viewer may do with this profile. The flags start as false, so giving only a PlayerId
  // yields the view of another player with no extra rights.
  struct Whose {
    std::string PlayerId;
    bool IsOwn = false, CanChangeName = false, CanPractice = false, CanOpenClub = false;
  };
  // Hides the title row, so one of the title methods has to follow if a title is to show.
  void Setup(const Services& services, const metagame::MetagamePlayerProfile& profile, const Whose& whose);
  // These update what may change while the profile shows.
  void SetupHeader(const Services& services, const metagame::MetagamePlayerProfile& profile);
  void SetupPlayerTitle(const Services& services, const match::PlayerTitle& title);
  void SetupNoSelectedTitle();  // the player has titles, but has chosen none
  // Draws the cards, the power and the booster anew, but not the champion's picture in the header.
  void SetupTeam(const Services& services, const metagame::MetagamePlayerProfile& profile);

  ProfileDeckView& Deck() const { return *_deckView; }
  core::Transform& CopyTeamButton() const;
  void TransitionEnter();

 private:
  void BuildHeader(core::Transform& column);
  void BuildStats(core::Transform& column);
  void BuildTeam(core::Transform& column);
  void BuildFoot(core::Transform& column);
  void SetupStats(const metagame::MetagamePlayerProfile& profile);
  void SetupBooster(const Services& services, const metagame::MetagamePlayerProfile& profile);

  // Kept because the later updates are not given it again.
  Whose _whose;
  core::Ref<LoadingNotice> _loadingView;
  core::Ref<RectTransform> _profileContainer;

  core::Ref<CharacterPicture> _champion;
  core::Ref<PlayerPictureView> _profilePicture;
  core::Ref<PlayerNameWithBadgeView> _nameWithBadgeView;
  core::Ref<Image> _badge, _league, _trophies, _totalMatchesPlayed;
  core::Ref<AnimatedButton> _editButton, _editTitleButton;
  core::Ref<RectTransform> _playerTitleContainer;
  core::Ref<PlayerTitleView> _playerTitle;
  // Stands in for _playerTitle while no title is chosen.
  core::Ref<Image> _noTitle;
  core::Ref<ClubBadgeAndNameView> _clubInfoView;

  // The values of the stat tiles, in the order of the table they are built from.
  std::vector<core::Ref<Text>> _stats;

  core::Ref<DeckPowerButton> _power;
  core::Ref<AnimatedButton> _copyDeckButton;
  core::Ref<ProfileDeckView> _deckView;

  core::Ref<AnimatedButton> _practiceButton, _playerId, _reportPlayerLink;
  core::Ref<Text> _clientVersion;
};

}  // namespace ui
