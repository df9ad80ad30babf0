#include "session/app_load_hook.h"

#include "analytics/rudara_analytics.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "session/game_loader.h"

namespace session {

void InventoryAnalyticsLoadHook::OnLoaded(const LoadedSession& session,
                                          const std::shared_ptr<analytics::RudaraAnalytics>& analytics) {
  _unlocked = session.Caches->PlayerInventoryCache->ItemUnlocked.Add(
      [analytics](const std::string& itemId) { analytics->UnlockedItemEvent(itemId); });
}

}  // namespace session
