#pragma once

#include "engine/render/texture.h"

namespace ui {

// Draws a closed bag on a transparent background, as the files in content/pictures show it. `name` is such a
// file's name, without ending. The picture is square.
std::shared_ptr<render::Texture> DrawBagPicture(std::string_view name, int size);

}  // namespace ui
