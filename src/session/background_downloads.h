#pragma once

#include "assets/factories/background_download_queue.h"
#include "engine/core/event.h"
#include "ui/framework/client_services.h"

namespace session {

// Returns what to download early for a logged-in player: the art of what is on sale, and the arena that the
// player will unlock next.
assets::BackgroundDownloadQueue::Tags GetBackgroundDownloadTags(const ui::Services& services);

// Downloads the strings that operators promote before their popups need them.
[[nodiscard]] core::Connection DownloadFeaturedStrings(const ui::Services& services);

}  // namespace session
