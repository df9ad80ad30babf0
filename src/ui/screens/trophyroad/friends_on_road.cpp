/*
 * Gathers the player's friends and club mates and spreads them over the markers of the trophy
 * road. LoadFriendsAndClubMembers brings the caches up to date, and GetFriendsAndClubMembers reads
 * them without waiting, so it can be called before or after loading. PlaceFriends takes a list of
 * people and assigns them to the trophy ranges that CutIntoSteps makes for each marker.
 */
#include "ui/screens/trophyroad/friends_on_road.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/clubs/metagame_club_cache.h"
#include "metagame/clubs/metagame_club_client.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/session_clients.h"
#include "metagame/social/metagame_friends_client.h"

namespace ui {

using metagame::FriendInfo;

std::vector<FriendInfo> GetFriendsAndClubMembers(const Services& services, bool withClub) {
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  const std::string& self = caches.PlayerCache->PublicId();
  std::vector<FriendInfo> people;
  // Skips the player and people who are already in the list. Friends are added first, so for a
  // friend who is also a club mate the friend's entry is the one that stays.
  const auto add = [&](FriendInfo one) {
    if (one.PublicID != self && !std::ranges::count(people, one.PublicID, &FriendInfo::PublicID))
      people.push_back(std::move(one));
  };
  std::ranges::for_each(caches.FriendsCache->GetFriendList(), add);
  const metagame::Club* club = withClub ? caches.ClubCache->Club() : nullptr;
  if (!club) return people;
  for (const metagame::ClubMember& member : club->Members)
    add({.PublicID = member.Id,
         .ProfilePicture = member.ProfileImageUrl,
         .Name = member.Name,
         .Trophies = member.Trophies});
  return people;
}

// Takes the services by value, since a coroutine can outlive the caller's arguments. Club
// membership is checked only after the friends request has ended.
core::Task<> LoadFriendsAndClubMembers(Services services, bool withClub) {
  const core::Task<> friends = services->Clients->Friends->UpdateFriendListIfNecessary();
  co_await friends.Ended();
  const auto clubs = services->Caches->ClubCache;
  if (!withClub || !clubs->IsInAClub()) co_return;
  const auto club = services->Clients->Club->GetClub(clubs->ClubSummary()->Id);
  co_await club.Ended();
}

// Divides the trophies from one marker up to just before the next into equal steps. From 100 to
// 200 in 4 steps the width is 25, giving 100–124, 125–149, 150–174 and 175–199. The last marker
// has no next one and gets a single open range.
static SocialBubblePerMarkerDTO CutIntoSteps(int32_t trophies, std::optional<int32_t> next, int32_t steps) {
  SocialBubblePerMarkerDTO marker{trophies, next ? *next - 1 : INT32_MAX, {}};
  if (!next) {
    marker.SocialBubbleSubMarkerList.push_back({trophies, INT32_MAX, {}});
    return marker;
  }
  const float width = float(*next - trophies) / float(std::max(steps, 1));
  for (int32_t step = 0; step < steps; ++step)
    marker.SocialBubbleSubMarkerList.push_back({int32_t(float(trophies) + width * float(step)),
                                                int32_t(float(trophies) + width * float(step + 1) - 1),
                                                {}});
  return marker;
}

// Walks once through the people, sorted by trophies, and through the markers side by side, so
// nobody lands in two steps. This needs markers in ascending order of trophies across all tours.
SocialBubbles PlaceFriends(std::span<const TrophyRoadTour> tours, std::vector<FriendInfo> people,
                           const configuration::SocialBubbleConfigs& settings) {
  std::vector<const metagame::TrophyRoadMarker*> markers;
  for (const TrophyRoadTour& tour : tours)
    for (const auto& marker : tour.OrderedMarkers) markers.push_back(marker.get());
  std::ranges::stable_sort(people, {}, &FriendInfo::Trophies);
  // The limit is applied before people below the road's start are skipped, so they use up places
  // too. A negative limit counts as 0.
  people.resize(std::min(people.size(), size_t(std::max(settings.MaxFriendsToBeShown, 0))));

  SocialBubbles bubbles;
  auto next = people.begin();
  for (size_t i = 0; i < markers.size(); ++i) {
    const bool isLast = i + 1 == markers.size();
    SocialBubblePerMarkerDTO marker = CutIntoSteps(
        markers[i]->TrophyCount, isLast ? std::nullopt : std::optional(markers[i + 1]->TrophyCount),
        settings.StepsPerMarker);
    for (SocialBubbleSubMarker& step : marker.SocialBubbleSubMarkerList) {
      while (next != people.end() && next->Trophies < step.MinTrophies) ++next;  // below the road's start
      while (next != people.end() && next->Trophies <= step.MaxTrophies) step.FriendInfos.push_back(*next++);
    }
    bubbles.emplace(markers[i]->UniqueID, std::move(marker));
  }
  return bubbles;
}

}  // namespace ui
