/*
 * Writes an animated value into an image's material on each late update.
 */
#include "presentation/endmatch/dissolve_animation_controller.h"

#include "engine/core/scene_object.h"
#include "engine/ui/image.h"

namespace presentation {

void DissolveAnimationController::LateUpdate() {
  // The lookup runs once per assigned object. Clearing the object drops the material, and the
  // writing stops.
  if (imageObject != _previousImageObject) {
    const auto* image = imageObject ? imageObject->Get<ui::Image>() : nullptr;
    _imageMaterial = image ? image->material : nullptr;
    _previousImageObject = imageObject;
  }
  if (_imageMaterial && !dissolveShaderProperty.empty())
    _imageMaterial->SetFloat(dissolveShaderProperty, DissolveValue);
}

}  // namespace presentation
