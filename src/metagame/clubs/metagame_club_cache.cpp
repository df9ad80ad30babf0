/*
 * Holds what is known of the player's club, either as a bare summary or as the whole club with its
 * members, but not both at once. Setters funnel into SetClub and SetSummary, which swap one form
 * for the other, drop invitations that no longer matter and notify the observers. Muted players
 * and reported messages are also written to the preferences and are wiped when the club is left.
 * The competition's status is kept apart, with a time at which it should be asked for again.
 */
#include "metagame/clubs/metagame_club_cache.h"

#include "engine/core/json.h"
#include "engine/core/preferences.h"
#include "engine/core/text.h"
#include "foundation/time/clock.h"

namespace metagame {
namespace {

constexpr const char *kMutedPlayers = "mutedPlayers", *kMutedMessages = "mutedMessages";
constexpr std::string_view kApplicationApproved = "ClubsApplicationApprovedEventKey",
                           kClubsUnlocked = "clubsUnlockedPopup";

// Reads back the text that Keep writes: "a,b" gives the ids a and b. An empty text means that
// there are none, so it isn't split.
std::set<std::string> LoadIds(const char* key) {
  std::set<std::string> ids;
  const std::string text = core::Preferences::GetText(key);
  if (!text.empty())
    for (const std::string_view id : core::Split(text, ',')) ids.emplace(id);
  return ids;
}

}  // namespace

MetagameClubCache::MetagameClubCache(std::shared_ptr<const IMetagamePlayerCacheReadonly> playerCache,
                                     std::shared_ptr<const IMetagameFriendsCacheReadonly> friendsCache,
                                     std::shared_ptr<const foundation::IClock> clock,
                                     std::shared_ptr<IMetagameLifetimeEvents> lifetimeEvents)
    : _playerCache(std::move(playerCache)),
      _clubParser(std::move(friendsCache)),
      _clock(std::move(clock)),
      _lifetimeEvents(std::move(lifetimeEvents)),
      _mutedPlayers(LoadIds(kMutedPlayers)),
      _mutedMessages(LoadIds(kMutedMessages)) {
  // Sets the announcement and the first refresh time before any answer has come. It reads
  // `_clock`, which the initializers have set by now.
  SetClubCompetitionStatus({});
}

ClubMember MetagameClubCache::GetPlayerAsClubMember(ClubMemberRole role) const {
  return {.Id = _playerCache->PublicId(),
          .Name = _playerCache->Name(),
          .ProfileImageUrl = _playerCache->ProviderUserPicUrl(),
          .Role = role,
          .Trophies = _playerCache->Trophies(),
          .LastLogin = foundation::ToDateTime(*_clock)};
}

// The order of the checks decides between relations that can hold at once. For a player without a
// club, an invitation counts before an application to the same club, and both count before the
// member list.
ClubMemberRole MetagameClubCache::GetPlayerRoleForClub(const metagame::Club& club) const {
  using enum ClubMemberRole;
  // While the player is in a club, any other club gives this role, even if it still lists the
  // player's application.
  if (IsInAClub() && ClubId() != club.Id) return VisitantInAClub;
  if (!IsInAClub() && HasPendingInvitation(club.Id)) return Invited;
  if (club.Applications.contains(_playerCache->PublicId())) return Applicant;
  const ClubMember* const player = club.FindMember(_playerCache->PublicId());
  // The member list has the last word, so a club that doesn't list the player gives
  // VisitantNotInAClub.
  return player ? player->Role : VisitantNotInAClub;
}

void MetagameClubCache::UpdateCache(const json::Value& summary) {
  if (summary.IsNull())
    SetClub(std::nullopt);
  else
    UpdateSummary(summary);
}

void MetagameClubCache::UpdateSummary(const json::Value& summary) {
  metagame::ClubSummary club = _clubParser.ParseSummary(summary);
  // For the club whose members are known, a summary must not replace it, as the members would be
  // lost. Just its settings are taken over. Any other club is stored as a summary.
  if (_club && _club->Id == club.Id)
    UpdateClub(summary);
  else
    SetSummary(std::move(club));
}

void MetagameClubCache::UpdateClub(const json::Value& settings) {
  if (!_club) return;
  // Changes a copy and hands it to SetClub, which stores the result in one step and notifies once.
  metagame::Club club = *_club;
  club.AllowApplication = settings.At("allowApplication").Bool();
  club.AutoApprove = settings.At("autoApprove").Bool();
  const auto update = [&](const char* key, std::string& text) {
    if (settings[key].IsText()) text = settings[key].Text();  // summaries lack some of these
  };
  update("description", club.Description);
  update("badge", club.Badge);
  update("region", club.Language);
  // A missing number leaves the known value in place instead of setting it to 0.
  if (settings["minPlayerTrophies"].IsNumber())
    club.MinPlayerTrophies = static_cast<int32_t>(settings["minPlayerTrophies"].Int());
  if (settings["trophies"].IsNumber()) club.Trophies = static_cast<int32_t>(settings["trophies"].Int());
  club.IsNew = false;
  SetClub(std::move(club));
}

// Keep notifies the observers, so they are called here while the old club is still stored.
// SetSummary notifies them again once it is gone.
void MetagameClubCache::OnClubLeft() {
  SetHasSeenApplicationApprovedPopup(false);
  Keep(kMutedPlayers, _mutedPlayers, {});
  Keep(kMutedMessages, _mutedMessages, {});
  _isClubOwner = false;
}

// Doesn't derive ownership from a new summary, as a summary carries no members here. Callers that
// know the rank set it afterwards, as ReadPlayerClub does with SetLocalPlayerRank.
void MetagameClubCache::SetSummary(std::optional<metagame::ClubSummary> summary) {
  if (summary)
    _pendingInvitations.clear();
  else
    OnClubLeft();
  _summary = std::move(summary);
  _club.reset();
  NotifyObservers();
}

void MetagameClubCache::SetClub(std::optional<metagame::Club> club) {
  // Leaving goes through SetSummary, which runs OnClubLeft and clears both forms of the club.
  if (!club) return SetSummary(std::nullopt);
  _pendingInvitations.clear();
  // Must come before `club` is moved away. If the club names no owner, the flag keeps its former
  // value.
  if (const ClubMember* const owner = club->GetOwner()) _isClubOwner = IsPlayerSameAs(*owner);
  _summary.reset();
  _club = std::move(club);
  NotifyObservers();
}

void MetagameClubCache::SetLocalPlayerRank(std::string_view rank) {
  // A rank that doesn't read as Owner, such as an empty text, clears the flag.
  SetIsClubOwner(ClubMemberRoleExtensions::TryFromString(rank) == ClubMemberRole::Owner);
}

void MetagameClubCache::SetIsClubOwner(bool isClubOwner) {
  _isClubOwner = isClubOwner;
  NotifyObservers();
}

void MetagameClubCache::SetClubScore(int32_t score) {
  // Once the player is in a club, the score goes to whichever form is stored: the whole club if it
  // is known, else the summary.
  if (!IsInAClub()) return;
  (_club ? _club->Trophies : _summary->Trophies) = score;
  NotifyObservers();
}

void MetagameClubCache::AddMember(ClubMember member) {
  if (!_club) return;
  _club->AddMember(std::move(member));
  NotifyObservers();
}

void MetagameClubCache::RemoveMember(const std::string& memberId) {
  if (_club && _club->RemoveMember(memberId)) NotifyObservers();
}

void MetagameClubCache::SetMemberRole(const std::string& memberId, ClubMemberRole role) {
  if (!_club) return;
  _club->SetMemberRole(memberId, role);
  NotifyObservers();
}

void MetagameClubCache::SetClubOwner(const std::string& memberId) {
  // If the role can't be set, ownership stays as it was and nobody is notified.
  if (!_club || !_club->SetMemberRole(memberId, ClubMemberRole::Owner)) return;
  _isClubOwner = memberId == _playerCache->PublicId();
  NotifyObservers();
}

void MetagameClubCache::AddApplication(ClubApplication application) {
  if (!_club) return;
  _club->AddApplication(std::move(application));
  NotifyObservers();
}

void MetagameClubCache::RemoveApplication(const std::string& applicantId) {
  if (_club && _club->Applications.erase(applicantId) > 0) NotifyObservers();
}

bool MetagameClubCache::HasPendingInvitation(std::string_view clubId) const {
  return std::ranges::any_of(_pendingInvitations,
                             [&](auto& invitation) { return invitation.Club.Id == clubId; });
}

void MetagameClubCache::SetPendingInvitations(std::vector<ClubInvitation> invitations) {
  // A player in a club has no use for invitations, so the list is emptied then. Observers and the
  // event are still told.
  _pendingInvitations = IsInAClub() ? std::vector<ClubInvitation>() : std::move(invitations);
  NotifyObservers();
  PendingInvitationsChanged.Raise();
}

void MetagameClubCache::AddPendingInvitation(ClubInvitation invitation) {
  if (IsInAClub()) return;
  // Keeps at most one invitation per club. With A and B known, a new one from B gives B, A, so
  // LatestInvitation returns the new one.
  std::erase_if(_pendingInvitations, [&](auto& known) { return known.Club.Id == invitation.Club.Id; });
  _pendingInvitations.insert(_pendingInvitations.begin(), std::move(invitation));
  NotifyObservers();
  PendingInvitationsChanged.Raise();
}

void MetagameClubCache::RemovePendingInvitation(std::string_view clubId) {
  std::erase_if(_pendingInvitations, [&](auto& invitation) { return invitation.Club.Id == clubId; });
  // PendingInvitationsChanged isn't raised, since a removal brings no new invitation.
  NotifyObservers();
}

// Replaces the whole set in memory and in the preferences, where {a, b} is stored as "a,b". Ids
// must not contain a comma, or LoadIds would split them. `ids` is the member to change, and `now`
// is a separate set, so callers copy the member first and edit the copy.
void MetagameClubCache::Keep(const char* key, Ids& ids, Ids now) {
  ids = std::move(now);
  std::string text;
  for (const std::string& id : ids) text += (text.empty() ? "" : ",") + id;
  core::Preferences::SetText(key, text);
  core::Preferences::Save();
  NotifyObservers();
}

void MetagameClubCache::MutePlayer(const std::string& playerId) {
  Ids ids = _mutedPlayers;
  ids.insert(playerId);
  Keep(kMutedPlayers, _mutedPlayers, std::move(ids));
}

void MetagameClubCache::UnmutePlayer(const std::string& playerId) {
  Ids ids = _mutedPlayers;
  ids.erase(playerId);
  Keep(kMutedPlayers, _mutedPlayers, std::move(ids));
}

void MetagameClubCache::ReportMessage(const std::string& messageId) {
  Ids ids = _mutedMessages;
  ids.insert(messageId);
  Keep(kMutedMessages, _mutedMessages, std::move(ids));
}

bool MetagameClubCache::HasSeenApplicationApprovedPopup() const {
  return _lifetimeEvents->HasSeen(kApplicationApproved);
}
void MetagameClubCache::SetHasSeenApplicationApprovedPopup(bool seen) {
  // Passing false forgets the mark. OnClubLeft does so, which lets the popup appear again for the
  // next club.
  _lifetimeEvents->MarkSeen(kApplicationApproved, seen);
}
bool MetagameClubCache::HasSeenClubOutPopup() const { return _lifetimeEvents->HasSeen(kClubsUnlocked); }
void MetagameClubCache::SetHasSeenClubOutPopup(bool seen) { _lifetimeEvents->MarkSeen(kClubsUnlocked, seen); }

void MetagameClubCache::SetClubCompetitionStatus(const ClubCompetitionStatus& status) {
  constexpr int64_t often = 20 * 60, seldom = 60 * 60;  // seconds; `often` in a competition's last hour
  _competition = status;
  _announcement = {status.CurrentCompetitionType, status.CurrentCompetitionEndTime};
  // With now = 10000 and end = 20000 more than an hour is left, so the next refresh is at 13600.
  // With end = 12000 it is at 11200, and with end = 10500 the limit cuts it to 10500. Without an
  // end (0) the difference is negative, which gives 20 minutes and no limit. A current event's end
  // replaces the competition's end as the limit, but not in the choice of the interval.
  const int64_t end = status.CurrentCompetitionEndTime, now = _clock->Now();
  const int64_t limit = status.CurrentEvent ? status.CurrentEvent->EndTimeTicks()
                        : end >= 1          ? end
                                            : std::numeric_limits<int64_t>::max();
  _competitionNextRefresh = std::min(limit, now + (end - now > seldom ? seldom : often));
}

bool MetagameClubCache::IsClubSlamVisible() const {
  using enum ClubCompetitionType;
  // The slam stays visible after its end, until another competition begins.
  return _competition.CurrentCompetitionType == ClubSlam ||
         (_competition.CurrentCompetitionType == NoCompetition &&
          _competition.PreviousCompetitionType == ClubSlam);
}

bool MetagameClubCache::ClubCompetitionExpired() const { return _competitionNextRefresh < _clock->Now(); }

bool MetagameClubCache::IsNowEligibleForReward() const {
  // Without a running competition there is no deadline to miss. Otherwise the deadline's own
  // second still counts.
  return _competition.CurrentCompetitionType == ClubCompetitionType::NoCompetition ||
         _competition.CurrentCompetitionRewardEligibilityTime >= _clock->Now();
}

bool MetagameClubCache::ShouldShowEventAnnouncementPopup() const {
  const auto& event = _competition.CurrentEvent;
  return event && !_lifetimeEvents->HasSeen(event->EventIdentifier()) && event->ShouldShow(_clock->Now());
}

bool MetagameClubCache::ShouldShowAnnouncementPopup(int32_t playerTour) const {
  return !_lifetimeEvents->HasSeen(_announcement.EventIdentifier()) &&
         _announcement.ShouldShow(_clock->Now(), playerTour);
}

}  // namespace metagame
