#pragma once

#include "app/client/match_window.h"

namespace app {

// Plays a scene for developers, which tries out a part of the game without a back end. Its fields are in
// content/scenes/<name>.json. Throws core::Argument if there is no such scene.
void PlayScene(const std::string& name, const MatchWindowOptions& options);

}  // namespace app
