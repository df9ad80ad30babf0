/*
 * Reads a scene's post-processing settings and keeps the main camera supplied with them.
 * ShowEffects reads them once, then registers a frame callback that reads them again whenever
 * SceneFields reports a reread, and copies them to the camera on each frame that has one.
 * ReadEffects does the parsing for both, including the loading of pictures. The callback and its
 * setup share one PostStage, which is replaced only after a complete read.
 */
#include "app/studies/effects_scene.h"

#include "app/studies/scene_fields.h"
#include "engine/core/fields.h"
#include "engine/core/folders.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/render/camera.h"
#include "engine/render/texture.h"

// These lists tie field names to members. Members that need other treatment are left out: the
// distortion's position and startTime are running state taken from the camera, while its
// distortionTex and the grade's LUT are pictures that ReadEffects loads.
FIELDS(render::DOF, {"enabled", &R::enabled}, {"focusDistance", &R::focusDistance},
       {"focusSize", &R::focusSize}, {"focusFade", &R::focusFade}, {"blurMode", &R::blurMode},
       {"blurRange", &R::blurRange}, {"blurSamples", &R::blurSamples}, {"debug", &R::debug})
FIELDS(render::DepthOfFieldOV, {"enabled", &R::enabled}, {"focusMode", &R::focusMode},
       {"focusSize", &R::focusSize}, {"focusFade", &R::focusFade}, {"blurRadius", &R::blurRadius},
       {"numSamples", &R::numSamples}, {"samples", &R::samples}, {"downsample", &R::downsample},
       {"debug", &R::debug})
FIELDS(render::TiltShiftBlur, {"enabled", &R::enabled}, {"opacity", &R::opacity},
       {"resolution", &R::resolution}, {"passes", &R::passes}, {"intensity", &R::intensity},
       {"angle", &R::angle}, {"offset", &R::offset}, {"start", &R::start}, {"range", &R::range},
       {"smoothstep", &R::smoothstep}, {"debug", &R::debug})
FIELDS(render::BloomDual, {"enabled", &R::enabled}, {"prefilterMode", &R::prefilterMode},
       {"threshold", &R::threshold}, {"softness", &R::softness}, {"blurLevels", &R::blurLevels},
       {"skipHalfResolution", &R::skipHalfResolution}, {"bloomIntensity", &R::bloomIntensity},
       {"debug", &R::debug})
FIELDS(render::BloomGaussian, {"enabled", &R::enabled}, {"prefilterMode", &R::prefilterMode},
       {"threshold", &R::threshold}, {"softness", &R::softness}, {"blurPasses", &R::blurPasses},
       {"blurSamples", &R::blurSamples}, {"bloomIntensity", &R::bloomIntensity}, {"debug", &R::debug})
FIELDS(render::OuterGlow, {"enabled", &R::enabled}, {"blurLevels", &R::blurLevels},
       {"intensity", &R::intensity}, {"glowColor", &R::glowColor},
       {"skipHalfResolution", &R::skipHalfResolution})
FIELDS(render::HitDistortion, {"duration", &R::duration}, {"size", &R::size}, {"intensity", &R::intensity})
FIELDS(render::ColorCorrectEffect, {"enabled", &R::enabled}, {"colorTint", &R::colorTint},
       {"colorTintFactor", &R::colorTintFactor}, {"colorBrightness", &R::colorBrightness},
       {"colorContrast", &R::colorContrast}, {"colorSaturation", &R::colorSaturation},
       {"colorExposure", &R::colorExposure}, {"colorHue", &R::colorHue})
FIELDS(render::ColorGradeEffect, {"intensity", &R::intensity})
FIELDS(render::PostStage, {"dof", &R::dof}, {"depthOfField", &R::depthOfField}, {"tiltShift", &R::tiltShift},
       {"bloom", &R::bloom}, {"gaussianBloom", &R::gaussianBloom}, {"glow", &R::glow},
       {"distortion", &R::distortion}, {"colors", &R::colors}, {"grade", &R::grade})

namespace app {

// Throws when the settings can't be read. It works on a local value, so a failure halfway leaves
// the caller's effects untouched.
render::PostStage ReadEffects(const json::Value& post) {
  auto effects = json::Read<render::PostStage>(post, json::Strict, "post");
  const auto load = [](const json::Value& picture) {  // a file, or none
    const auto file = json::Read<std::string>(picture);
    return file.empty() ? nullptr : render::Texture::Load(core::Folders::Content() / file);
  };
  // The fields hold file names relative to the content folder, whereas the effects need textures.
  // An empty name gives a null texture.
  effects.distortion.distortionTex = load(post["distortion"]["distortionTex"]);
  effects.grade.LUT = load(post["grade"]["LUT"]);
  return effects;
}

// The first read is outside any try block, so faulty settings reach the caller as an exception and
// no callback is registered. Later failures only cause a warning.
core::Connection ShowEffects(const std::string& scene) {
  const auto fields = std::make_shared<SceneFields>(scene);
  const auto effects = std::make_shared<render::PostStage>(ReadEffects(fields->Get().At("post")));
  // Capturing the shared pointers by value keeps the fields and effects alive for as long as the
  // callback exists, well after this function has returned.
  return core::Frame::Add(core::Phase::AfterCamera, "effects", [fields, effects] {
    if (fields->Reread()) try {
        *effects = ReadEffects(fields->Get().At("post"));
      } catch (const core::Error& error) {
        logging::Warning("The scene's effects stay as they were: {reason}", {error.what()});
      }
    // Looked up each frame, so a change of main camera is picked up. Without one, settings reread
    // above stay in effects until a camera appears.
    render::Camera* camera = render::Camera::Main();
    if (!camera) return;
    // Keeps the place and start time of a distortion ring that is still spreading.
    effects->distortion.position = camera->post.distortion.position;
    effects->distortion.startTime = camera->post.distortion.startTime;
    // Replaces the whole stage, so a change made elsewhere to the camera's other effects lasts
    // until the next run at most. The two distortion values must be fetched before this copy, or
    // it would overwrite them.
    camera->post = *effects;
  });
}

}  // namespace app
