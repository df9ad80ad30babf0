#include "ui/screens/common/tour_lock.h"

#include "metagame/caches/metagame_cache_collection.h"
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

}  // namespace ui
