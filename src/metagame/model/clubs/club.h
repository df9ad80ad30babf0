#pragma once

#include "engine/core/date_time.h"
#include "engine/core/ordered_map.h"
#include "metagame/model/clubs/club_roles.h"

namespace json {
class Value;
}

namespace metagame {

struct ClubMember {
  std::string Id, Name, ProfileImageUrl;
  ClubMemberRole Role = ClubMemberRole::Member;
  int32_t Trophies = 0;
  core::DateTime LastLogin;
};

// Somebody who asks to become a member.
struct ClubApplication {
  std::string ApplicantId, ApplicantName, ApplicantImageUrl;
  int32_t ApplicantTrophies = 0;
  std::string Message;
};

// A club as lists show it.
struct ClubSummary {
  std::string Id, Name;
  std::string Badge;     // see ClubBadge
  std::string Language;  // a locale, such as "pt-BR"
  std::string Division;  // of the club league
  int32_t Trophies = 0, MemberCount = 0;
  bool AllowApplication = false, AutoApprove = false;
  core::DateTime CheerUpLastUpdate;
  bool HasFriends = false;  // friends of the local player
  bool IsNew = false;       // founded by the local player since the game started

  std::string Code() const { return "#" + Id.substr(0, 8); }  // shown to players, to tell clubs apart
};

struct ClubSearchResult : ClubSummary {
  std::string LeagueDivision;
};

// A club with all details. AddMember and RemoveMember keep MemberCount right.
struct Club : ClubSummary {
  std::string Description;
  int32_t MinPlayerTrophies = 0;  // needed to join
  std::vector<ClubMember> Members;
  core::OrderedMap<std::string, ClubApplication> Applications;  // by the applicant's id

  // `isPartial`: most fields may be missing, as in a club that was just founded.
  static Club Read(const json::Value& data, bool isPartial = false);
  json::Value ToJson() const;

  const ClubMember* FindMember(std::string_view memberId) const;  // null if not a member
  const ClubMember* GetOwner() const;
  void AddMember(ClubMember member);  // replaces an existing record of the member
  bool RemoveMember(std::string_view memberId);
  bool SetMemberRole(std::string_view memberId, ClubMemberRole role);

  void AddApplication(ClubApplication application) {
    Applications.insert_or_assign(application.ApplicantId, application);
  }
};

struct ClubInvitation {
  ClubSummary Club;
  std::string InviterPublicId, InviterName;
  int32_t InviterTrophies = 0;
  core::DateTime InvitedAt = core::DateTime::Min;  // UTC
};

// The club that a player's profile shows.
struct ProfileClub {
  std::string Id, Name, Badge;
};

}  // namespace metagame
