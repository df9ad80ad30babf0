#pragma once

#include "engine/core/event.h"
#include "engine/core/json.h"

namespace render {
struct PostStage;
}

namespace app {

// Reads the field "post" of a scene, which is a file in content/scenes. It has effects of the picture by
// name, such as blur, each with only what differs from its defaults.
render::PostStage ReadEffects(const json::Value& post);

// Shows the scene's effects on whatever is played from now on. Follows changes of the scene's file.
core::Connection ShowEffects(const std::string& scene);

}  // namespace app
