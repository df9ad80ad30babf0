#pragma once

#include "app/client/match_window.h"

namespace app {

// Roots for developers: each tries a part of the game without a back end. Their fields stand in
// content/scenes/<name>.json. core::Argument when there is no such scene.
void PlayScene(const std::string& name, const MatchWindowOptions& options);

}  // namespace app
