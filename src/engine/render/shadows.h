#pragma once

#include "engine/render/effects.h"
#include "engine/render/light.h"
#include "engine/render/recorder.h"

namespace render {

// Records the sheet of shadows on the ground: what stands in the light is drawn as the sun throws it down,
// then its edges are softened. The Toon look reads it as "_ShadowTex".
void RecordShadows(DrawList& list, Recorder& recorder, const Light& sun, const ViewBlock& view,
                   std::span<const Renderer* const> casters,
                   std::span<const ProceduralDraw* const> procedural);

}  // namespace render
