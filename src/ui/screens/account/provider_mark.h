#pragma once

#include "metagame/player/metagame_player_cache.h"
#include "ui/theme/widgets.h"

namespace ui {

// A login provider's logo.
Image& CreateProviderMark(theme::Parent parent, metagame::MetagameSyncProviderType type, float size);

}  // namespace ui
