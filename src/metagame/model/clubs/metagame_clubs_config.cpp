/*
 * Loads the clubs' rules and the settings of cheer-up bags, and works out what each role may do in
 * a club. UpdateConfig takes the permissions of real ranks from the document and adds fixed ones
 * for people who aren't members. The parser for rank names is here too; the reader of club members
 * uses it as well.
 */
#include "metagame/model/clubs/metagame_clubs_config.h"

#include "engine/core/fields.h"
#include "engine/core/text.h"

namespace metagame {
namespace {

struct Rank {
  bool approve = false, editInfo = false;
  std::vector<std::string> remove;
};
struct Ranks {
  core::OrderedMap<std::string, Rank> permissions;
  std::optional<Rank> subLeaderPermissions;
};
struct Clubs : MetagameClubsConfig {
  Ranks ranks;
  int32_t recommendationsExpirationInMinutes = 1;
};

}  // namespace
}  // namespace metagame

using json::Optional;

FIELDS(metagame::Rank, {"approve", &R::approve}, {"editInfo", &R::editInfo}, {"remove", &R::remove})
FIELDS(metagame::Ranks, {"permissions", &R::permissions},
       {"subLeaderPermissions", &R::subLeaderPermissions, Optional})
FIELDS(metagame::Clubs, {"enabled", &R::Enabled}, {"capacity", &R::Capacity},
       {"createBuyInfo", &R::CreateBuyInfo}, {"descriptionMaxLength", &R::DescriptionMaxLength},
       {"nameMaxLength", &R::NameMaxLength}, {"nameMinLength", &R::NameMinLength},
       {"applicationMessageMaxLength", &R::ApplicationMessageMaxLength}, {"ranks", &R::ranks},
       {"minTourID", &R::UnlocksOnTourId, Optional}, {"chatReportEnabled", &R::ChatReportEnabled},
       {"subLeaderEnabled", &R::SubLeaderEnabled, Optional},
       {"recommendationsExpirationInMinutes", &R::recommendationsExpirationInMinutes, Optional})
FIELDS(metagame::MetagameCheerUpBagConfig, {"maxCheerUpsPerBag", &R::MaxCheerUpPerBag},
       {"cheerUpStorageTime", &R::CheerUpStorageTime})

namespace metagame {

// Tries just the three ranks that a member can have, so names of other roles, such as "Applicant",
// give nullopt. IsClubMember relies on this.
std::optional<ClubMemberRole> ClubMemberRoleExtensions::TryFromString(std::string_view name) {
  for (const auto role : {ClubMemberRole::Owner, ClubMemberRole::Member, ClubMemberRole::SubLeader})
    if (core::EqualsIgnoringCase(name, core::Name(role))) return role;
  return std::nullopt;
}

// Leave isn't in the document: whoever has a rank may leave. Names in "remove" that match no role
// are skipped.
static ClubRolePermissions PermissionsOf(const Rank& rank) {
  ClubRolePermissions permissions{.Approve = rank.approve, .EditInfo = rank.editInfo, .Leave = true};
  for (const std::string& name : rank.remove)
    if (const auto role = core::ParseIgnoringCase<ClubMemberRole>(name)) permissions.Remove.push_back(*role);
  return permissions;
}

void MetagameClubsConfig::UpdateConfig(const json::Value& data) {
  using enum ClubMemberRole;
  // Changes are made to this local object and assigned at the end, so a failed read leaves the
  // current rules alone.
  auto clubs = json::Read<Clubs>(data.At("content"), json::Complete, "clubs");
  auto& roles = clubs.RolePermissions;
  // Entries under unknown rank names are ignored. Sub-leaders come after this loop because they
  // may need the members' entry, which is copied before roles[SubLeader] can add a new one to the
  // map.
  for (const auto& [name, rank] : clubs.ranks.permissions)
    if (const auto role = ClubMemberRoleExtensions::TryFromString(name)) roles[*role] = PermissionsOf(rank);
  // Sub-leaders without permissions of their own have those of members.
  if (clubs.ranks.subLeaderPermissions)
    roles[SubLeader] = PermissionsOf(*clubs.ranks.subLeaderPermissions);
  else if (const auto member = roles.find(Member); member != roles.end())
    roles[SubLeader] = ClubRolePermissions(member->second);
  // These roles get an entry that allows nothing, since GetRolePermissions throws for a role
  // without one.
  for (const auto role : {VisitantInAClub, Applicant, Invited}) roles[role] = {};
  // Only somebody who is in no club may join one.
  roles[VisitantNotInAClub] = {.Join = true};
  clubs.RecommendationExpirationInterval = std::chrono::minutes(clubs.recommendationsExpirationInMinutes);
  *this = std::move(clubs);
}

void MetagameCheerUpBagConfig::UpdateConfig(const json::Value& data) {
  *this = json::Read<MetagameCheerUpBagConfig>(data.At("content"), json::Complete, "cheer_up_bag");
}

}  // namespace metagame
