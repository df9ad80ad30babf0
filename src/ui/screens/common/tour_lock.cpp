#include "ui/screens/common/tour_lock.h"

#include "configuration/runtime_configuration.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/clubs/metagame_club_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/kit/tell_player.h"

namespace ui {

const metagame::TourConfig* TourToUnlock(const Services& services, const std::string& tourId) {
  const metagame::TourConfig& tour = services->Configs->TourConfig->GetTourById(tourId);
  return tour > services->Caches->PlayerCache->HighestUnlockedTour() ? &tour : nullptr;
}

void ShowTourToUnlock(const Services& services, const metagame::TourConfig& tour) {
  ShowToast(services, "shop_item_locked_message", {tour.TourNumber});
}

bool AreClubsOpen(const Services& services) {
  const metagame::MetagameClubsConfig& clubs = *services->Configs->ClubsConfig;
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  return !services->Configuration->FeatureToggle.IsSocialOnlyFriends && clubs.Enabled &&
         (caches.ClubCache->IsInAClub() || caches.PlayerCache->HasUnlockedTour(clubs.UnlocksOnTourId));
}

}  // namespace ui
