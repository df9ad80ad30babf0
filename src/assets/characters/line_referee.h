#pragma once

#include "engine/core/scene_object.h"

namespace assets {

// A line referee on a chair, looking along its z. Its animator knows "Standing" and "RaiseHand", which calls
// a ball out.
core::SceneObject& CreateLineReferee(core::Transform* parent);

}  // namespace assets
