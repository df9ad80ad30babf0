#pragma once

#include "configuration/progression_settings.h"
#include "metagame/caches/friends_cache.h"
#include "ui/framework/client_services.h"
#include "ui/screens/trophyroad/road_layout.h"

namespace ui {

// The player's friends, and after them his club mates who are none. As far as the caches know them.
std::vector<metagame::FriendInfo> GetFriendsAndClubMembers(const Services& services, bool withClub);
// Asks for those whom the caches don't know yet. What can't be had is left out.
core::Task<> LoadFriendsAndClubMembers(Services services, bool withClub);

// Some of the trophies between a marker and the next one, and who has as many.
struct SocialBubbleSubMarker {
  int32_t MinTrophies = 0, MaxTrophies = 0;
  std::vector<metagame::FriendInfo> FriendInfos;

  // Many are one picture and a number.
  bool HasExtraNumber() const { return FriendInfos.size() > 3; }
  size_t HowManyBubbles() const { return HasExtraNumber() ? 1 : FriendInfos.size(); }
};

struct SocialBubblePerMarkerDTO {
  int32_t MinTrophies = 0, MaxTrophies = 0;
  std::vector<SocialBubbleSubMarker> SocialBubbleSubMarkerList;
};

// By the markers' ids. Of too many people those with the fewest trophies stay.
using SocialBubbles = std::map<std::string, SocialBubblePerMarkerDTO, std::less<>>;
SocialBubbles PlaceFriends(std::span<const TrophyRoadTour> tours, std::vector<metagame::FriendInfo> people,
                           const configuration::SocialBubbleConfigs& settings);

}  // namespace ui
