#pragma once

#include "assets/factories/background_download_queue.h"
#include "ui/framework/client_services.h"

namespace session {

// Of a player who has logged in: what is on sale, and the arena that he will unlock next.
assets::BackgroundDownloadQueue::Tags GetBackgroundDownloadTags(const ui::Services& services);

}  // namespace session
