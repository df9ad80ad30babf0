#pragma once

#include "engine/core/scene_object.h"

namespace assets {

// Creates a line referee on a chair, who looks along the z axis. The animator knows "Standing" and
// "RaiseHand", which calls a ball out.
core::SceneObject& CreateLineReferee(core::Transform* parent);

}  // namespace assets
