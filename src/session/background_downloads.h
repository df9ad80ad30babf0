#pragma once

#include "assets/factories/background_download_queue.h"
#include "engine/core/event.h"
#include "ui/framework/client_services.h"

namespace session {

// Of a player who has logged in: what is on sale, and the arena that he will unlock next.
assets::BackgroundDownloadQueue::Tags GetBackgroundDownloadTags(const ui::Services& services);

// Whatever operators put forward is there before its popup asks for it.
[[nodiscard]] core::Connection DownloadFeaturedStrings(const ui::Services& services);

}  // namespace session
