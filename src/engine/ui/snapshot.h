#pragma once

#include "engine/render/screen.h"

namespace ui {

// Draws one layer, such as a canvas, into a file. Needs a graphics context, but no display.
void SavePng(render::Layer& layer, const std::filesystem::path& file, int width = 1125, int height = 2436);

}  // namespace ui
