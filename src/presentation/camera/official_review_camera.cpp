#include "presentation/camera/official_review_camera.h"

#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "presentation/effects/ground_shapes.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/input/swipe_trail.h"
#include "ui/theme/widgets.h"

namespace presentation {

using core::SceneObject;
using core::Vector3;

namespace {

constexpr float kZoomTime = 1.5f, kFromSize = 0.6f, kToSize = 0.15f;  // seconds; half of the height in metres
constexpr float kBallMarkHeightAboveCourtLines = 0.03f;
constexpr int kPixels = 640;
constexpr float kDepth = 0.5f;  // over the match's picture, under the rest of its screen

}  // namespace

OfficialReviewCamera& GameplayAssetsFactory::CreateReviewCamera() const {
  return SceneObject::Create("OfficialReviewCamera").Add<OfficialReviewCamera>();
}

OfficialReviewCameraView& GameplayAssetsFactory::CreateReviewCameraView() const {
  SceneObject& screen = ui::Canvas::Create("OfficialReviewCameraView", kDepth).GetObject();
  auto& view = screen.Add<OfficialReviewCameraView>();
  view._reviewCamera = &CreateReviewCamera();
  constexpr float border = 12, corner = 60;
  constexpr core::Vector2 whole = core::Vector2::One * OfficialReviewCameraView::Size,
                          size = whole - core::Vector2::One * (2 * border);
  const ui::Surface frame = ui::Surface(core::Color::White, corner).Shadow(50, 16);
  auto& panel = ui::theme::CreatePanel(view, whole, frame);
  auto& picture = ui::theme::CreatePanel(panel, size, ui::Surface(core::Color::White, corner - border));
  picture.texture = view._reviewCamera->Picture();
  view.Hide();
  return view;
}

void OfficialReviewCamera::Awake() {
  SceneObject& eye = SceneObject::Create("Eye", &GetTransform());
  eye.GetTransform().SetLocalPosition({0, 5, 0});
  auto& camera = eye.Add<render::Camera>();
  camera.orthographic = true;
  camera.cullingMask &= ~(1u << kSwipeLayer);
  camera.depth = -1;  // before whoever shows its picture
  camera.targetTexture =
      std::make_shared<render::RenderTarget>(kPixels, kPixels, render::Format::Rgba8, true, 4);
  _camera = &camera;

  constexpr core::Color dark{0.02f, 0.08f, 0.2f, 0.62f};
  const BallEllipse mark;
  SceneObject& ballMark = SceneObject::Create("BallMark", &GetTransform());
  ground::AddShape(ballMark, ground::Disc({mark.P, mark.Q}, dark, dark.WithAlpha(0.3f), 0.8f), 1);
  _ballMark = &ballMark.GetTransform();
}

std::shared_ptr<render::RenderTarget> OfficialReviewCamera::Picture() const { return _camera->targetTexture; }

void OfficialReviewCamera::Show(const BallEllipse& mark, Vector3 forward) {
  _awakenTime = 0;
  const Vector3 place{mark.Position.x, 0, mark.Position.y};
  _ballMark->SetPosition(place + Vector3::Up * kBallMarkHeightAboveCourtLines);
  _ballMark->LookAt(_ballMark->Position() + Vector3{mark.Alignment.x, 0, mark.Alignment.y});
  core::Transform& eye = _camera->GetTransform();
  eye.SetPosition({place.x, eye.Position().y, place.z});
  eye.SetRotation(core::Quaternion::LookRotation(Vector3::Down, forward));
  _camera->orthographicSize = kFromSize;
  GetObject().SetActive(true);
}

void OfficialReviewCamera::Update() {
  _awakenTime += core::Time::Delta();
  if (_awakenTime < kZoomTime)
    _camera->orthographicSize = core::Lerp(kFromSize, kToSize, _awakenTime / kZoomTime);
}

void OfficialReviewCamera::Hide() { GetObject().SetActive(false); }

void OfficialReviewCameraView::Show(const match::official_review::BallEllipse& mark, Vector3 forward) {
  GetObject().SetActive(true);
  _reviewCamera->Show(mark, forward);
}

void OfficialReviewCameraView::Hide() {
  GetObject().SetActive(false);
  _reviewCamera->Hide();
}

void OfficialReviewCameraView::OnDestroy() {
  if (_reviewCamera) _reviewCamera->GetObject().Destroy();
}

}  // namespace presentation
