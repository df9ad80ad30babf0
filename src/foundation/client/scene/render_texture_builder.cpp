#include "foundation/client/scene/render_texture_builder.h"

#include "foundation/client/quality_wrapper.h"

namespace foundation {

void RenderTextureBuilder::Awake() {
  if (!renderTexture) return;
  if (cloneTexture)
    renderTexture = std::make_shared<render::RenderTarget>(
        renderTexture->Width(), renderTexture->Height(), renderTexture->PixelFormat(),
        renderTexture->HasDepth(), renderTexture->Samples());
  if (std::max(renderTexture->Width(), renderTexture->Height()) <= 512) {
    const int32_t level = QualityWrapper::Level();
    renderTexture->SetSamples(level == 1 ? 2 : level == 2 ? 4 : 1);
  }
  if (rawImage) rawImage->texture = renderTexture;
  if (camera) camera->targetTexture = renderTexture;
}

void RenderTextureBuilder::OnDestroy() {
  if (rawImage && rawImage->texture == renderTexture) rawImage->texture = nullptr;
  if (camera && camera->targetTexture == renderTexture) camera->targetTexture = nullptr;
}

}  // namespace foundation
