#pragma once

#include "engine/core/enumeration.h"

namespace metagame {

// The values from Applicant to Invited say how the local player stands to a club that he looks at.
ENUM(ClubMemberRole, int32_t, Owner, Member, Applicant, VisitantInAClub, VisitantNotInAClub, Invited,
     SubLeader)

struct ClubMemberRoleExtensions {
  // A rank by its name in any case: "owner", "member", "subleader".
  static std::optional<ClubMemberRole> TryFromString(std::string_view name);
  static bool IsClubMember(ClubMemberRole role) { return TryFromString(core::Name(role)).has_value(); }
};

// What somebody may do in a club.
struct ClubRolePermissions {
  bool Approve = false;  // applications
  bool EditInfo = false, Leave = false, Join = false;
  std::vector<ClubMemberRole> Remove;  // whom

  bool CanRemove(ClubMemberRole role) const { return std::ranges::find(Remove, role) != Remove.end(); }
};

}  // namespace metagame
