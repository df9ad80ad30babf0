#pragma once

#include "metagame/caches/club_cache.h"
#include "metagame/caches/player_cache.h"
#include "metagame/clubs/club_parser.h"
#include "metagame/model/clubs/club_competition.h"
#include "metagame/model/player/lifetime_events.h"

namespace foundation {
class IClock;
}

namespace metagame {

// The player's club, invitations while the player is in none, and the competition of all clubs.
class MetagameClubCache final : public IMetagameClubCacheReadonly {
 public:
  MetagameClubCache(std::shared_ptr<const IMetagamePlayerCacheReadonly> playerCache,
                    std::shared_ptr<const IMetagameFriendsCacheReadonly> friendsCache,
                    std::shared_ptr<const foundation::IClock> clock,
                    std::shared_ptr<IMetagameLifetimeEvents> lifetimeEvents);

  const metagame::ClubSummary* ClubSummary() const override {
    return _club ? &*_club : _summary ? &*_summary : nullptr;
  }
  const metagame::Club* Club() const override { return _club ? &*_club : nullptr; }
  bool IsClubOwner() const override { return _isClubOwner; }
  bool ContainsMember(std::string_view memberId) const { return _club && _club->FindMember(memberId); }
  bool IsPlayerSameAs(const ClubMember& member) const { return member.Id == _playerCache->PublicId(); }
  ClubMember GetPlayerAsClubMember(ClubMemberRole role) const;
  // Returns the player's relation to `club`, which needn't be their own.
  ClubMemberRole GetPlayerRoleForClub(const metagame::Club& club) const;

  // These store what the back end's answers say about the player's club. Unless noted otherwise, all changes
  // notify the observers.
  void UpdateCache(const json::Value& summary);    // null if the player is in no club
  void UpdateSummary(const json::Value& summary);  // changes only settings if the club's members are known
  void UpdateClub(const json::Value& settings);
  void SetSummary(std::optional<metagame::ClubSummary> summary);  // forgets the club's members
  void SetClub(std::optional<metagame::Club> club);
  void SetLocalPlayerRank(std::string_view rank);
  void SetIsClubOwner(bool isClubOwner);

  void SetClubScore(int32_t score);
  // These do nothing until the whole club is known.
  void AddMember(ClubMember member);
  void RemoveMember(const std::string& memberId);
  void SetMemberRole(const std::string& memberId, ClubMemberRole role);
  void SetClubOwner(const std::string& memberId);  // doesn't change the former owner's role
  void AddApplication(ClubApplication application);
  void RemoveApplication(const std::string& applicantId);

  // Invitations, the newest first. Joining a club removes them all.
  const std::vector<ClubInvitation>& PendingInvitations() const { return _pendingInvitations; }
  const ClubInvitation* LatestInvitation() const {
    return _pendingInvitations.empty() ? nullptr : &_pendingInvitations.front();
  }
  bool HasPendingInvitation(std::string_view clubId) const;
  void SetPendingInvitations(std::vector<ClubInvitation> invitations);
  void AddPendingInvitation(ClubInvitation invitation);
  void RemovePendingInvitation(std::string_view clubId);
  core::Event<> PendingInvitationsChanged;  // raised when there may be new invitations

  // Members that the player has muted in the chat, and messages that the player has reported. Both are kept
  // until the player leaves the club.
  bool IsPlayerMuted(const std::string& playerId) const override { return _mutedPlayers.contains(playerId); }
  void MutePlayer(const std::string& playerId);
  void UnmutePlayer(const std::string& playerId);
  bool IsMessageReported(const std::string& messageId) const { return _mutedMessages.contains(messageId); }
  bool HaveReportedMessages() const { return !_mutedMessages.empty(); }
  void ReportMessage(const std::string& messageId);

  bool HasSeenApplicationApprovedPopup() const;
  void SetHasSeenApplicationApprovedPopup(bool seen);
  bool HasSeenClubOutPopup() const;
  void SetHasSeenClubOutPopup(bool seen);

  // The competition. Its changes don't notify the observers.
  void SetClubCompetitionStatus(const ClubCompetitionStatus& status);
  const ClubCompetitionStatus& CompetitionStatus() const { return _competition; }
  const metagame::ClubCompetitionAnnouncementPopup& ClubCompetitionAnnouncementPopup() const {
    return _announcement;
  }
  bool IsClubSlamVisible() const;
  bool ClubCompetitionExpired() const;  // whether it is time to ask for the status again
  bool IsNowEligibleForReward() const;  // whether somebody who joins a club now still gets rewards
  bool ShouldShowEventAnnouncementPopup() const;
  bool ShouldShowAnnouncementPopup(int32_t playerTour) const;

 private:
  using Ids = std::set<std::string>;
  void OnClubLeft();
  void Keep(const char* key, Ids& ids, Ids now);

  const std::shared_ptr<const IMetagamePlayerCacheReadonly> _playerCache;
  const ClubParser _clubParser;
  const std::shared_ptr<const foundation::IClock> _clock;
  const std::shared_ptr<IMetagameLifetimeEvents> _lifetimeEvents;

  std::optional<metagame::ClubSummary> _summary;  // set while the whole club isn't known
  std::optional<metagame::Club> _club;
  bool _isClubOwner = false;
  std::vector<ClubInvitation> _pendingInvitations;
  Ids _mutedPlayers, _mutedMessages;
  ClubCompetitionStatus _competition;
  metagame::ClubCompetitionAnnouncementPopup _announcement;
  int64_t _competitionNextRefresh = 0;
};

}  // namespace metagame
