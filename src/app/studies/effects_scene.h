#pragma once

#include "engine/core/event.h"
#include "engine/core/json.h"

namespace render {
struct PostStage;
}

namespace app {

// A scene is a file in content/scenes. Its field "post" has effects of the picture, such as blur, by name,
// each with what differs from its defaults.
render::PostStage ReadEffects(const json::Value& post);

// Shows the scene's effects on whatever is played from now on. Follows changes of the scene's file.
core::Connection ShowEffects(const std::string& scene);

}  // namespace app
