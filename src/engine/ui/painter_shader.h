#pragma once

#include "engine/render/device.h"

namespace ui {

// Boxes, pictures and letters, one instance each. The second one also looks through masks; it costs more, and
// is only there once something is masked.
const render::Shader& QuadShader(bool masked);

// Colour alone. In software it takes a third of the time, which tells on what fills half the screen.
const render::Shader& AreaShader();

}  // namespace ui
