#pragma once

#include "engine/render/device.h"

namespace ui {

// Draws boxes, pictures and letters, one instance each. The masked version costs more, and is only compiled
// once something is masked.
const render::Shader& QuadShader(bool masked);

// Draws plain colours. With software rendering it takes a third of the time, which matters for anything that
// fills half the screen.
const render::Shader& AreaShader();

}  // namespace ui
