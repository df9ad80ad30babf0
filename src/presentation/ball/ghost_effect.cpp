/*
 * Leaves still, fading copies of a mesh along the path of a moving renderer. Setup builds a fixed
 * ring of hidden frames, Run starts the routine Leave, and Leave places the next frame of the ring
 * and gives it a Fade routine of its own. The frames hang under a separate root object, so they
 * stay in place while the renderer moves on, and OnDestroy has to remove that root. Setup must
 * come before Run, since the routines read _data and take frames from the ring.
 */
#include "presentation/ball/ghost_effect.h"

#include "engine/core/beats.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/render/renderer.h"

namespace presentation {

namespace {
constexpr float kShortestDelay = 0.05f, kLongestRun = 4, kShortestLife = 0.05f;  // seconds
constexpr float kStep = 0.6f;  // metres between two after-images

// Removes the mesh's own colours, so that only the after-image's colour shows.
void Bleach(render::Mesh& mesh) {
  std::ranges::fill(mesh.colors, core::Color::White);
  std::ranges::fill(mesh.shades, core::Color{0.8f, 0.8f, 0.8f});
  std::ranges::fill(mesh.lines, core::Color::Clear);
  mesh.Changed();
}
}  // namespace

std::shared_ptr<const GhostEffectData> GhostEffectData::Of(core::Color color) {
  auto data = std::make_shared<GhostEffectData>();
  data->Material = std::make_shared<render::Material>(render::Toon(), render::Queue::Transparent);
  data->Material->SetInt("_ZWrite", 1);  // or each after-image would show what lies inside it
  // An after-image appears only once the character has run on.
  data->Gradient = core::Gradient({{0, color}}, {{0, 0}, {0.3f, 0.5f}, {1, 0}});
  return data;
}

void GhostEffectVisual::Setup(std::shared_ptr<const GhostEffectData> data,
                              render::SkinnedMeshRenderer& renderer) {
  // _data has to be set before CreateFrames, which reads the delay and the material from it.
  // Passing no mesh gives each frame an empty one of its own, because after-images of a skinned
  // mesh differ in pose.
  _data = std::move(data);
  _renderer = &renderer;
  CreateFrames(nullptr);
}

void GhostEffectVisual::Setup(std::shared_ptr<const GhostEffectData> data, render::MeshRenderer& renderer,
                              std::shared_ptr<render::Mesh> mesh) {
  _data = std::move(data);
  _renderer = &renderer;
  // The copy is bleached, so the moving thing keeps its colours. One copy serves all frames, as
  // its shape stays the same.
  const auto bleached = std::make_shared<render::Mesh>(*mesh);
  Bleach(*bleached);
  CreateFrames(bleached);
}

// Creates all after-images in advance, so that none is created during a run.
void GhostEffectVisual::CreateFrames(std::shared_ptr<render::Mesh> mesh) {
  core::SceneObject& ghost = core::SceneObject::Create(GetObject().name + " Ghost");
  // The ring must not come round while a frame still fades. With a delay of 0.05 s, 4 / 0.05 gives
  // 80 frames.
  const size_t count = size_t(std::ceil(kLongestRun / std::max(_data->Delay, kShortestDelay)));
  for (size_t i = 0; i < count; ++i) {
    core::SceneObject& frame = core::SceneObject::Create("GhostFrame", &ghost.GetTransform());
    frame.Add<render::MeshFilter>(mesh ? mesh : std::make_shared<render::Mesh>());
    auto& renderer = frame.Add<render::MeshRenderer>(_data->Material);
    renderer.castShadows = false;
    renderer.SetEnabled(false);
    _frames.push_back(&renderer);
  }
}

// Disabling stops the routines that fade after-images, so these are hidden at once.
void GhostEffectVisual::OnDisable() {
  for (const auto& frame : _frames)
    if (frame) frame->SetEnabled(false);
}

void GhostEffectVisual::OnDestroy() {
  if (!_frames.empty() && _frames[0]) _frames[0]->GetTransform().Parent()->GetObject().Destroy();
}

void GhostEffectVisual::Run(float seconds, bool runOnce) {
  if (seconds > 0) StartRoutine(Leave(seconds, runOnce));
}

core::Routine GhostEffectVisual::Leave(float seconds, bool runOnce) {
  const float apart = std::max(_data->Delay, kShortestDelay);
  core::Beats beats(apart);
  std::optional<core::Vector3> last;
  for (float left = seconds; left > 0 && _renderer;) {
    const int due = beats.Due();
    const core::Vector3 place = _renderer->GetTransform().Position();
    // A beat without 0.6 m of movement since the last after-image leaves none, so they don't pile
    // up on one spot. Several beats due at once still leave only one.
    if (due > 0 && (!last || (place - *last).Magnitude() >= kStep)) {
      StartRoutine(Fade(PlaceNextFrame(), left / seconds));
      last = place;
    }
    // Time is counted in whole beats: two due beats of 0.05 s take off 0.1 s.
    left -= apart * float(due);
    if (left <= 0 && !runOnce) left = seconds;
    co_await core::NextFrame();
  }
}

render::MeshRenderer& GhostEffectVisual::PlaceNextFrame() {
  render::MeshRenderer& frame = *_frames[_next];
  _next = (_next + 1) % _frames.size();
  if (const auto* skinned = dynamic_cast<render::SkinnedMeshRenderer*>(_renderer.Get())) {
    // The pose goes into this frame's own mesh, so after-images left earlier keep theirs.
    render::Mesh& pose = *frame.GetObject().Get<render::MeshFilter>()->SharedMesh();
    skinned->BakePose(pose);
    Bleach(pose);
  }
  frame.GetTransform().SetPosition(_renderer->GetTransform().Position());
  frame.GetTransform().SetRotation(_renderer->GetTransform().Rotation());
  frame.SetEnabled(true);
  return frame;
}

// Nobody must vanish behind their own after-image: it appears as they leave it.
core::Routine GhostEffectVisual::Fade(render::MeshRenderer& frame, float rate) {
  // With the default curve, half the time left gives 0.1 + 0.5 * 0.25 = 0.225 s. A life below 0.05
  // s skips the loop, which also keeps age / life from dividing by zero.
  const float life = _data->Duration.Evaluate(rate);
  for (float age = 0; age <= life && life >= kShortestLife; age += core::Time::Delta()) {
    core::Color color = _data->Gradient.Evaluate(age / life);
    if (_renderer)
      color.a *= core::Clamp01(
          Distance(_renderer->GetTransform().Position(), frame.GetTransform().Position()) / kStep);
    frame.OwnMaterial().SetColor("_Color", color);
    co_await core::NextFrame();
  }
  frame.SetEnabled(false);
}

}  // namespace presentation
