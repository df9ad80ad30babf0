#pragma once

#include "metagame/player/metagame_player_cache.h"
#include "ui/theme/widgets.h"

namespace ui {

// The sign by which players know a login provider.
Image& CreateProviderMark(theme::Parent parent, metagame::MetagameSyncProviderType type, float size);

}  // namespace ui
