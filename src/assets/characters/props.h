/*
 * Offers the function that turns a Prop into its mesh.
 */
#pragma once

#include "assets/characters/look.h"
#include "engine/render/mesh.h"

namespace assets {

render::Mesh MakeProp(Prop prop);

}  // namespace assets
