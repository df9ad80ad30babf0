/*
 * Gives callers one short way from the services to the gacha cache, whose shared pointer is
 * returned by reference.
 */
#pragma once

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/gacha.h"
#include "metagame/events/metagame_events_cache.h"
#include "ui/framework/client_services.h"

namespace ui {

inline const std::shared_ptr<metagame::MetagameGachaCache>& GachaOf(const Services& services) {
  return services->Caches->EventsCache->GachaCache();
}

}  // namespace ui
