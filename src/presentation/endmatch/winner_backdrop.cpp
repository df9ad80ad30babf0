#include "presentation/endmatch/winner_backdrop.h"

#include "engine/core/scene.h"
#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "foundation/client/quality_wrapper.h"
#include "presentation/effects/score_visual.h"
#include "ui/theme/widgets.h"

namespace presentation {

WinnerBackdrop& WinnerBackdrop::Create(render::Camera& world, core::SceneObject& winner, float fieldOfView) {
  constexpr int layer = 30;
  constexpr float raysSize = 2600, raysHeight = 0.18f;  // height above the middle, as a share of the screen
  for (core::SceneObject* part : winner.Tree()) part->layer = layer;
  core::SceneObject& object = core::SceneObject::Create("WinnerCamera", &world.GetTransform());
  auto& eye = object.Add<render::Camera>();
  eye.clear = render::Camera::Clear::Depth;
  eye.depth = world.depth + 1;
  eye.fieldOfView = fieldOfView;
  eye.cullingMask = 1u << layer;
  world.cullingMask &= ~eye.cullingMask;
  if (foundation::BlurSettings::IsUiStaticBlurEnabled())
    world.post.tiltShift = {.enabled = true, .start = -1};  // no part stays sharp

  auto& backdrop = object.Add<WinnerBackdrop>();
  for (ScoreVisual* board : core::Scene::FindAll<ScoreVisual>()) {
    backdrop._scoreboard = &board->GetObject();  // its digits would shine through the result
    backdrop._scoreboard->SetActive(false);
  }
  ui::Canvas& canvas = ui::Canvas::Create("WinnerRays", world.depth + 0.5f);
  backdrop._rays = &canvas.GetObject();
  if (!world.post.tiltShift.enabled) {  // an arena that stays sharp is darkened instead
    ui::Image& shade = ui::theme::CreatePanel(canvas, {}, ui::Surface(ui::theme::Shade.WithAlpha(0.6f)));
    shade.takesTouches = false;
    shade.GetRect().Fill();
  }
  ui::Image& rays = ui::theme::CreateIcon(canvas, "rays", raysSize);
  rays.color = core::Color::White.WithAlpha(0.3f);
  rays.GetRect().SetOffset({0, ui::Canvas::ScreenSize().y * raysHeight});
  return backdrop;
}

void WinnerBackdrop::OnDestroy() {
  if (_rays) _rays->Destroy();
  if (_scoreboard) _scoreboard->SetActive(true);
}

}  // namespace presentation
