#pragma once

#include "configuration/progression_settings.h"
#include "metagame/caches/friends_cache.h"
#include "ui/framework/client_services.h"
#include "ui/screens/trophyroad/road_layout.h"

namespace ui {

// Returns the player's friends, followed by club mates who aren't friends, as far as the caches know them.
std::vector<metagame::FriendInfo> GetFriendsAndClubMembers(const Services& services, bool withClub);
// Requests the friends and club mates that the caches don't know yet. Failed requests are ignored.
core::Task<> LoadFriendsAndClubMembers(Services services, bool withClub);

// A part of the way between two markers, with the people whose trophies lie in it.
struct SocialBubbleSubMarker {
  int32_t MinTrophies = 0, MaxTrophies = 0;
  std::vector<metagame::FriendInfo> FriendInfos;

  // More than three people are shown as one picture and a number.
  bool HasExtraNumber() const { return FriendInfos.size() > 3; }
  size_t HowManyBubbles() const { return HasExtraNumber() ? 1 : FriendInfos.size(); }
};

struct SocialBubblePerMarkerDTO {
  int32_t MinTrophies = 0, MaxTrophies = 0;
  std::vector<SocialBubbleSubMarker> SocialBubbleSubMarkerList;
};

// Keys are the markers' ids. If there are too many people, those with the fewest trophies are kept.
using SocialBubbles = std::map<std::string, SocialBubblePerMarkerDTO, std::less<>>;
SocialBubbles PlaceFriends(std::span<const TrophyRoadTour> tours, std::vector<metagame::FriendInfo> people,
                           const configuration::SocialBubbleConfigs& settings);

}  // namespace ui
