/*
 * Converts clubs, members and applications between JSON and the model, parses badge texts, and
 * edits a club's member list. Private record types hold what looks different in JSON; they are
 * filled first and then cut down to their public base. Club::Read turns the list of applications
 * into a map, and ToJson turns the map back into a list. The edits change Members in place, and
 * those that can change its size recount MemberCount.
 */
#include "metagame/model/clubs/club.h"

#include "engine/core/fields.h"
#include "engine/core/text.h"
#include "engine/core/utf8.h"
#include "metagame/model/clubs/club_badge.h"

namespace metagame {
namespace {

struct MemberRecord : ClubMember {
  std::string role, rank;  // the member's role may be in either field
};

struct ClubRecord : Club {
  std::vector<ClubApplication> applications;
};

// A "role" that names no rank gives way to "rank", and if that fails too, the person is a plain
// Member. So role "chief" with rank "Owner" gives Owner.
void ReadMember(const json::Place& place, const json::Value& value, ClubMember& member) {
  MemberRecord record;
  json::ReadInto(place, value, record);
  const auto role = ClubMemberRoleExtensions::TryFromString(record.role);
  record.Role =
      role ? *role : ClubMemberRoleExtensions::TryFromString(record.rank).value_or(ClubMemberRole::Member);
  // Only the ClubMember part is moved out; the two strings are dropped with the record.
  member = std::move(record);
}

// Writes the role in lower case, such as "subleader", which ReadMember accepts because it ignores
// case. The rank is an empty leftover of the record, so it is removed.
json::Value WriteMember(const ClubMember& member) {
  MemberRecord record{member, core::utf8::ToLower(core::Name(member.Role)), {}};
  json::Value value = json::From(record);
  value.Remove("rank");
  return value;
}

}  // namespace
}  // namespace metagame

using json::Optional;

FIELDS(metagame::MemberRecord, {"publicId", &R::Id}, {"name", &R::Name},
       {"imageUrl", &R::ProfileImageUrl, Optional}, {"role", &R::role, Optional},
       {"rank", &R::rank, Optional}, {"trophies", &R::Trophies}, {"lastLogin", &R::LastLogin})
JSON_TYPE(metagame::ClubMember, metagame::ReadMember, metagame::WriteMember)
FIELDS(metagame::ClubApplication, {"applicantPublicId", &R::ApplicantId},
       {"applicantName", &R::ApplicantName, Optional}, {"applicantImageUrl", &R::ApplicantImageUrl, Optional},
       {"applicantTrophies", &R::ApplicantTrophies, Optional}, {"message", &R::Message, Optional})
FIELDS(metagame::ClubSummary, {"id", &R::Id}, {"name", &R::Name}, {"badge", &R::Badge},
       {"region", &R::Language}, {"division", &R::Division, Optional}, {"trophies", &R::Trophies},
       {"memberCount", &R::MemberCount, Optional}, {"autoApprove", &R::AutoApprove},
       {"allowApplication", &R::AllowApplication}, {"cheerUpLastUpdate", &R::CheerUpLastUpdate})
FIELDS(metagame::ClubSearchResult, json::BaseFields<metagame::ClubSummary>(),
       {"leagueDivision", &R::LeagueDivision})
FIELDS(metagame::ClubRecord, json::BaseFields<metagame::ClubSummary>(), {"description", &R::Description},
       {"minPlayerTrophies", &R::MinPlayerTrophies}, {"members", &R::Members, Optional},
       {"applications", &R::applications, Optional})
FIELDS(metagame::ClubInvitation, {"club", &R::Club}, {"inviterPublicId", &R::InviterPublicId, Optional},
       {"inviterName", &R::InviterName, Optional}, {"inviterTrophies", &R::InviterTrophies, Optional})
FIELDS(metagame::ProfileClub, {"id", &R::Id}, {"name", &R::Name}, {"badge", &R::Badge})

namespace metagame {

Club Club::Read(const json::Value& data, bool isPartial) {
  auto record = json::Read<ClubRecord>(data, isPartial ? json::Lenient : json::Complete, "club");
  // Two applications with the same applicant id become one, and the later one wins.
  for (ClubApplication& application : record.applications) record.AddApplication(std::move(application));
  // The list decides, not the "memberCount" that was read; a club without "members" ends up with
  // 0.
  record.MemberCount = static_cast<int32_t>(record.Members.size());
  return record;
}

json::Value Club::ToJson() const {
  ClubRecord record{*this, {}};
  for (const auto& [id, application] : Applications) record.applications.push_back(application);
  return json::From(record);
}

// The pointer leads into Members, so adding or removing members can make it invalid.
const ClubMember* Club::FindMember(std::string_view memberId) const {
  const auto member = std::ranges::find(Members, memberId, &ClubMember::Id);
  return member == Members.end() ? nullptr : &*member;
}

// Returns the first owner in list order, or null if nobody has that role.
const ClubMember* Club::GetOwner() const {
  const auto owner = std::ranges::find(Members, ClubMemberRole::Owner, &ClubMember::Role);
  return owner == Members.end() ? nullptr : &*owner;
}

void Club::AddMember(ClubMember member) {
  const auto known = std::ranges::find(Members, member.Id, &ClubMember::Id);
  if (known == Members.end())
    Members.push_back(std::move(member));
  else
    *known = std::move(member);
  MemberCount = static_cast<int32_t>(Members.size());
}

bool Club::RemoveMember(std::string_view memberId) {
  const auto member = std::ranges::find(Members, memberId, &ClubMember::Id);
  if (member == Members.end()) return false;
  // Must come before the erase, which invalidates the iterator. A club with 1200 trophies that
  // loses a member with 300 keeps 900.
  Trophies -= member->Trophies;
  Members.erase(member);
  MemberCount = static_cast<int32_t>(Members.size());
  return true;
}

// Touches nobody else: making someone Owner doesn't demote the former owner, which takes a call of
// its own.
bool Club::SetMemberRole(std::string_view memberId, ClubMemberRole role) {
  const auto member = std::ranges::find(Members, memberId, &ClubMember::Id);
  if (member == Members.end()) return false;
  member->Role = role;
  return true;
}

ClubBadge::ClubBadge(std::string_view badge) {
  const auto parts = core::Split(badge, '-');
  // "badge-ball-blue" splits into three parts and gives the icon "ball" and the background "blue";
  // the constructor with two strings also sets valid. With fewer parts the badge keeps its
  // defaults and stays invalid.
  if (parts.size() > 2) *this = {std::string(parts[1]), std::string(parts[2])};
}

}  // namespace metagame
