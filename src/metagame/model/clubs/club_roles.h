#pragma once

#include "engine/core/enumeration.h"

namespace metagame {

// Applicant to Invited describe the local player's relation to a club on the screen.
ENUM(ClubMemberRole, int32_t, Owner, Member, Applicant, VisitantInAClub, VisitantNotInAClub, Invited,
     SubLeader)

struct ClubMemberRoleExtensions {
  // Parses a member's rank, ignoring case: "owner", "member" or "subleader".
  static std::optional<ClubMemberRole> TryFromString(std::string_view name);
  static bool IsClubMember(ClubMemberRole role) { return TryFromString(core::Name(role)).has_value(); }
};

// What somebody may do in a club.
struct ClubRolePermissions {
  bool Approve = false;  // applications
  bool EditInfo = false, Leave = false, Join = false;
  std::vector<ClubMemberRole> Remove;  // members of these ranks

  bool CanRemove(ClubMemberRole role) const { return std::ranges::find(Remove, role) != Remove.end(); }
};

}  // namespace metagame
