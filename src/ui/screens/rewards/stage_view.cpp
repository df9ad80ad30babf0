/*
 * Renders a small group of 3D objects with a camera of its own and shows the picture as a UI
 * image, where the camera belongs to the stage and so is switched off with it.
 */
#include "ui/screens/rewards/stage_view.h"

#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "ui/screens/common/film.h"

namespace ui {

StageView& StageView::Create(theme::Parent parent) {
  Image& image = theme::CreatePanel(parent, {}, Surface(core::Color::Clear));
  image.GetObject().name = "Stage";
  image.takesTouches = false;
  image.GetRect().Fill();

  // Stages that are open at the same time stand apart, so that none shows up in another's picture.
  constexpr int places = 16;
  // The 16 places run from x = 1000 to 1750. They are 50 apart, more than the camera's far plane
  // of 20. The 17th stage gets the first place again.
  static int next = 0;
  core::Transform& stage = core::SceneObject::Create("Things", &image.GetTransform()).GetTransform();
  stage.SetPosition({1000.f + 50.f * float(next++ % places), 1000, 1000});

  auto& camera = core::SceneObject::Create("Eye", &stage).Add<render::Camera>();
  camera.backgroundColor = core::Color::Clear;
  camera.farPlane = 20;
  camera.depth = -1;  // renders before the camera that shows its picture
  auto& view = image.GetObject().Add<StageView>();
  view._stage = &stage;
  view._camera = &camera;
  view.FitPicture();
  return view;
}

void StageView::Awake() { theme::RectOf(*this).Resized.Add<&StageView::FitPicture>(this); }

void StageView::FitPicture() {
  // Does nothing until Create has set the camera. Create then calls this itself.
  if (_camera) Film(*_camera, *GetObject().Get<Image>());
}

void StageView::Update() { _stage->GetObject().SetActive(CanBeSeen(theme::RectOf(*this))); }

core::Vector2 StageView::PlaceOf(core::Vector3 pointOnStage) const {
  // The viewport runs from 0 to 1, so 0.75 on an image 400 wide gives 0.25 * 400 = 100 to the
  // right of the centre.
  const core::Vector3 place = _camera->WorldToViewport(_stage->ToWorld(pointOnStage));
  return core::Scale({place.x - 0.5f, place.y - 0.5f}, theme::RectOf(*this).Size());
}

}  // namespace ui
