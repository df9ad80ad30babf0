#pragma once

#include "metagame/clubs/metagame_club_client.h"
#include "ui/kit/press_guard.h"
#include "ui/screens/clubs/club_info_view.h"

namespace ui {

// Shows a club, the player's own or any other, and what the player may do there and with its members.
class ClubInfoPopupViewController final : public PopupViewController<ClubInfoPopupView> {
 public:
  using ClubInfo = metagame::MetagameClubClient::ClubInfo;

  ClubInfoPopupViewController(const Services& services, ClubInfo info);

 private:
  using Member = metagame::ClubMember;

  void Show();  // the club as last known
  void Follow();
  core::Task<> Reload();
  bool IsOwnClub() const;
  ClubStanding StandingInLeague() const;
  ClubStanding StandingInSlam() const;
  void UpdateClock();

  void OnJoin();
  void OnConfirmed(const std::string& message) { Apply(message).Forget(); }
  core::Task<> Apply(std::string message);
  void OnAccept() { Accept().Forget(); }
  core::Task<> Accept();
  void OnDecline() { Decline().Forget(); }
  core::Task<> Decline();
  void OnLeave() { Leave().Forget(); }
  core::Task<> Leave();
  void OnJoined();
  void OnEdit();
  void OnApplications();
  void OnCopyCode();
  void OnInvite();
  void OnReport();
  void OnLeague();
  void OnLeaguePoints();

  void OnMember(const Member& member, const core::Transform& place);
  core::Task<> Kick(Member member);
  core::Task<> Promote(Member member);
  core::Task<> Demote(Member member);
  core::Task<> AddFriend(Member member);
  void SeeProfile(const Member& member);

  const Services _services;
  ClubInfo _info;
  core::Connection _clubChanged;
  const PressGuard _openingLeague;
};

std::shared_ptr<ClubInfoPopupViewController> CreateClubInfoPopupViewController(
    const Services& services, metagame::MetagameClubClient::ClubInfo info);

// Opens a club's popup for a screen, one at a time: further touches while it loads or shows do nothing.
class ClubInfoPopupBuilder : public core::Object {
 public:
  explicit ClubInfoPopupBuilder(const Services& services) : _services(services) {}

  struct Options {
    std::string ClubId;
    std::string_view Location;  // where the player opened it, for analytics
    std::string SharedBy = {};
  };
  // Ends once the popup shows. If the club can't be loaded, tells the player why and returns the error code.
  core::Task<std::string> OpenPopup(core::Ref<ViewController> over, Options wish);

 private:
  void OnClosed() { _isOpen = false; }

  const Services _services;
  bool _isOpen = false;  // or loading
};

void ReportClubJoined(const Services& services, const metagame::ClubSummary& club,
                      const metagame::ClubLeague* league);
// Asks the player to confirm that a member's messages are hidden from now on, or shown again. Returns true if
// they did.
core::Task<bool> SetPlayerMuted(ViewController& over, Services services, std::string playerId,
                                std::string name, bool isMuted);

}  // namespace ui
