/*
 * Holds the plain data that the clan classes exchange, along with the error type of their results.
 * ClansPlayer is the centre of it: its lists sort clans by the player's relation to them, and its
 * memberships hold the details under the same clan ids. Its queries join the two and change
 * nothing, so they answer from the last data stored and ask no service.
 */
#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/ordered_map.h"

namespace platform {

// The names of enumerators are used as text too: PrivacySettings goes to analytics by name and
// ClanErrorType into error texts, so renaming one changes that output.
ENUM(PrivacySettings, int32_t, Public, Private)  // Public: anybody may join. Private: players must ask
ENUM(JoinClanResult, int32_t, Approved, PendingApproval)
ENUM(ClanType, int32_t, Owned, Approved, Banned, Denied, PendingApplications, PendingInvites)
ENUM(ClanErrorType, int32_t, InitializationAlreadyTriggered, NotInitialized, ServerError, AppNotFound,
     UserNotFound, InvalidInputData, MaxClansReached, ClanNotFound, Forbidden, MaxMembersReached,
     AlreadyMember, RequestNotFound, AlreadyProcessed, MembershipNotFound, MaxLevelReached, MinLevelReached)

class ClanError final : public core::Error {
 public:
  ClanError(ClanErrorType type, const std::string& reason) : Error(reason), Type(type) {}

  ClanErrorType Type;

  // Type Forbidden with the reason "no access" gives "Forbidden: no access".
  std::string ToString() const { return std::string(core::Name(Type)) + ": " + what(); }
};

using ClanMetadata = core::OrderedMap<std::string, std::string>;  // the game's own

// A player as seen from a clan's roster; ClanMembership is the reverse view, a clan as seen from a
// player. The level is a number here and text there.
struct ClanMember {
  int32_t MembershipLevel = 0;  // 0: owner
  std::string MembershipLevelTitle, MemberID, MemberName, ApproverID, ApproverName;
};

// A clan as lists show it.
struct ClanSummary {
  std::string ClanID, ClanName;
  int32_t MembershipCount = 0;
  std::string Region, Description;  // searches leave them out
  // The type is qualified because the member has the same name and hides it inside the struct.
  platform::PrivacySettings PrivacySettings{};
  ClanMetadata Metadata;
  int32_t MaxMembers = 0;
};

struct Clan {
  std::string Id;  // CreateClan sets it
  std::string Name;
  platform::PrivacySettings PrivacySettings{};
  int32_t MembershipCount = 0;
  std::string OwnerID, OwnerName;
  std::vector<ClanMember> Roster;  // the owner first
  ClanMetadata Metadata;
  std::string Region, Description;
  int32_t MaxMembers = 0;
};

struct ClanMembership {
  std::string ClanID, ClanName;
  int32_t ClanMemberCount = 0;
  ClanMetadata Metadata;
  std::string MembershipLevel;
};

struct ClanMembershipRequest {
  std::string ClanID, Message, MemberID, MemberName;
};

struct ClanRecommendationFilter {
  std::string Region, Description;  // empty: any
  int32_t MaxResults = 0;           // 0: 20
};

// A short reference to a clan. PublicID is the key under which ClansPlayer::Memberships may hold
// the details.
struct PlayerClanInfo {
  std::string Name, PublicID;
};

// A player as the clans' service knew them at their last authentication.
struct ClansPlayer {
  std::string PublicID, Name;
  // A type without clans may be absent or have an empty list; the queries below treat both alike.
  std::map<ClanType, std::vector<PlayerClanInfo>> Clans;
  std::map<std::string, ClanMembership> Memberships;  // by the clan's id
  ClanMetadata Metadata;

  std::vector<ClanMembership> GetOwnedClans() const { return MembershipsIn(ClanType::Owned); }
  // Includes the owned clans.
  std::vector<ClanMembership> GetClans() const { return MembershipsIn(ClanType::Approved); }
  std::string GetLevel(const std::string& clanId) const {  // empty if not a member
    const auto membership = Memberships.find(clanId);
    return membership == Memberships.end() ? "" : membership->second.MembershipLevel;
  }
  bool IsMember(const std::string& clanId) const { return Memberships.contains(clanId); }
  // Goes by the list of owned clans, not by the membership's level, so it can be true for a clan
  // that has no entry in Memberships.
  bool IsOwner(const std::string& clanId) const {
    const auto owned = Clans.find(ClanType::Owned);
    return owned != Clans.end() &&
           std::ranges::find(owned->second, clanId, &PlayerClanInfo::PublicID) != owned->second.end();
  }

 private:
  // Returns copies in the order of the clan list and skips ids without a known membership. If the
  // list has a, b, c and Memberships has a and c, the result is a, c.
  std::vector<ClanMembership> MembershipsIn(ClanType type) const {
    std::vector<ClanMembership> memberships;
    if (const auto clans = Clans.find(type); clans != Clans.end())
      for (const PlayerClanInfo& clan : clans->second)
        if (const auto known = Memberships.find(clan.PublicID); known != Memberships.end())
          memberships.push_back(known->second);
    return memberships;
  }
};

// The game's rules for clans.
struct GameClanConfig {
  // Zeros stand here until the rules are loaded, so a 0 does not prove that the service set that
  // limit.
  int32_t CooldownAfterDeleteInSeconds = 0, CooldownAfterDenyInSeconds = 0, CooldownBeforeApply = 0,
          CooldownBeforeInviteInSeconds = 0, MaxClansPerPlayer = 0, MaxMembers = 0, MaxPendingInvites = 0;
  std::map<std::string, int32_t> MembershipLevels;
  ClanMetadata Metadata;
  int32_t MinLevelOffsetToDemoteMember = 0, MinLevelOffsetToPromoteMember = 0,
          MinLevelOffsetToRemoveMember = 0, MinLevelToAcceptApplication = 0, MinLevelToCreateInvitation = 0,
          MinLevelToRemoveMember = 0;
  std::string Name, PublicID;
};

}  // namespace platform
