#pragma once

#include "engine/render/effects.h"
#include "engine/render/light.h"
#include "engine/render/recorder.h"

namespace render {

// Records the sheet of shadows on the ground: everything in the light is drawn as the sun projects it, then
// the edges are softened. The Toon look reads the sheet as "_ShadowTex".
void RecordShadows(DrawList& list, Recorder& recorder, const Light& sun, const ViewBlock& view,
                   std::span<const Renderer* const> casters,
                   std::span<const ProceduralDraw* const> procedural);

}  // namespace render
