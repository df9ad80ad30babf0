#pragma once

#include "engine/core/date_time.h"
#include "engine/core/ordered_map.h"
#include "metagame/model/clubs/club_roles.h"
#include "metagame/model/shop/buy_info.h"

namespace metagame {

// The clubs' rules.
struct MetagameClubsConfig {
  bool Enabled = false;
  int32_t Capacity = 0;
  BuyInfo CreateBuyInfo;
  int32_t DescriptionMaxLength = 0, NameMaxLength = 0, NameMinLength = 0, ApplicationMessageMaxLength = 0;
  core::OrderedMap<ClubMemberRole, ClubRolePermissions> RolePermissions;
  std::string UnlocksOnTourId;
  bool ChatReportEnabled = false, SubLeaderEnabled = false;
  core::TimeSpan RecommendationExpirationInterval = std::chrono::minutes(1);

  void UpdateConfig(const json::Value& data);

  // Throws for a rank that the document doesn't have.
  const ClubRolePermissions& GetRolePermissions(ClubMemberRole role) const {
    return RolePermissions.at(role);
  }
};

// Members can ask each other for cheers, which make a bag open sooner.
struct MetagameCheerUpBagConfig {
  int32_t MaxCheerUpPerBag = 0;
  core::TimeSpan CheerUpStorageTime{};

  void UpdateConfig(const json::Value& data);
};

}  // namespace metagame
