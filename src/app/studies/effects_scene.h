#pragma once

#include "engine/core/event.h"
#include "engine/core/json.h"

namespace render {
struct PostStage;
}

namespace app {

// Fields of the scene's "post": an effect by its name, with what differs from its defaults.
render::PostStage ReadEffects(const json::Value& post);

// Whatever is played shows these effects from now on, and others once the scene's file is saved.
core::Connection ShowEffects(const std::string& scene);

}  // namespace app
