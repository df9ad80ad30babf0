#include "foundation/client/scene/randomize_colors.h"

#include "engine/core/shared_random.h"
#include "engine/render/renderer.h"

namespace foundation {

void RandomizeColors::Randomize() {
  if (colors.empty()) return;
  render::Values block;
  for (auto* renderer : GetObject().GetAllInChildren<render::MeshRenderer>(core::Including::Inactive)) {
    const int32_t index = core::SharedRandom::Range(0, static_cast<int32_t>(colors.size()));
    block.SetColor("_Color", colors[static_cast<size_t>(index)]);
    renderer->SetPropertyBlock(block);
  }
}

void RandomizeColors::Clear() {
  for (auto* renderer : GetObject().GetAllInChildren<render::MeshRenderer>(core::Including::Inactive))
    renderer->SetPropertyBlock({});
}

}  // namespace foundation
