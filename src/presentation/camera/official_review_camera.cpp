/*
 * Builds the review's card and the camera whose picture it shows, and runs both. The view's Show
 * starts the camera, which then zooms in on the mark with each Update and passes its time and zoom
 * on to the reviewed ball. ShowVerdict changes the card's border and shakes it, and the next Show
 * undoes that.
 */
#include "presentation/camera/official_review_camera.h"

#include "assets/procedural/court.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/core/tween.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "presentation/camera/reviewed_ball.h"
#include "presentation/gameplay_assets_factory.h"
#include "ui/kit/localized_widgets.h"

namespace presentation {

using core::SceneObject;
using core::Vector2;
using core::Vector3;

namespace {

// The picture shows 1.2 metres of ground from top to bottom at first, and 0.3 metres at the end.
constexpr float kZoomTime = 1.5f, kFromSize = 0.6f, kToSize = 0.15f;  // seconds; half of the height in metres
// The same shape as the card's 780 by 680 area for the picture, about 1.147 to 1, so that nothing
// is stretched.
constexpr int kPixelsWide = 640, kPixelsHigh = 558;
constexpr float kDepth = 0.5f;  // over the match's picture, under the rest of its screen

constexpr float kCorner = 56, kBorder = 12, kBand = 100;
ui::Surface CardOf(core::Color border) { return ui::Surface(border, kCorner).Shadow(50, 16); }

}  // namespace

OfficialReviewCamera& GameplayAssetsFactory::CreateReviewCamera(assets::Surface surface) const {
  auto& camera = SceneObject::Create("OfficialReviewCamera").Add<OfficialReviewCamera>();
  camera._ball = &ReviewedBall::Create(camera.GetTransform(), surface);
  return camera;
}

OfficialReviewCameraView& GameplayAssetsFactory::CreateReviewCameraView(assets::Surface surface) const {
  namespace theme = ui::theme;
  SceneObject& screen = ui::Canvas::Create("OfficialReviewCameraView", kDepth).GetObject();
  auto& view = screen.Add<OfficialReviewCameraView>();
  view._reviewCamera = &CreateReviewCamera(surface);
  view._shade = &theme::CreatePanel(view, {}, ui::Surface(theme::Shade.WithAlpha(0.42f)));
  view._shade->GetRect().Fill();
  view._shade->takesTouches = false;

  // With a card of 804, the inside is 780 wide and its top lies at 390. The band takes 100 of the
  // height, which leaves 680 for the picture, centred at -50.
  constexpr float whole = OfficialReviewCameraView::Size, inside = whole - 2 * kBorder;
  constexpr float top = whole / 2 - kBorder, high = inside - kBand;
  view._card = &theme::CreatePanel(view, Vector2::One * whole, CardOf(core::Color::White));
  auto& picture =
      theme::CreatePanel(*view._card, {}, ui::Surface(core::Color::White).Round(0, kCorner - kBorder));
  // The render target is made in the camera's Awake, which must have run by now.
  picture.texture = view._reviewCamera->Picture();
  theme::Place(picture, {0, top - kBand - high / 2}, {inside, high});
  auto& band = theme::CreatePanel(*view._card, {}, theme::PanelHeader);
  theme::Place(band, {0, top - kBand / 2}, {inside, kBand});
  ui::CreateLocalizedText(band, "line_review_title", theme::Title(64).Capitals());
  auto& fold = theme::CreatePanel(*view._card, {}, ui::Surface(theme::Navy.WithAlpha(0.45f)));
  theme::Place(fold, {0, top - kBand}, {inside, 5});
  view.Hide();
  return view;
}

void OfficialReviewCamera::Awake() {
  SceneObject& eye = SceneObject::Create("Eye", &GetTransform());
  eye.GetTransform().SetLocalPosition({0, 5, 0});
  auto& camera = eye.Add<render::Camera>();
  camera.orthographic = true;
  camera.cullingMask = 1u << assets::CourtLayer | 1u << assets::ReviewLayer;  // no players in the way
  camera.depth = -1;  // drawn before the camera that shows this picture
  camera.targetTexture =
      std::make_shared<render::RenderTarget>(kPixelsWide, kPixelsHigh, render::Format::Rgba8, true, 4);
  _camera = &camera;
}

std::shared_ptr<render::RenderTarget> OfficialReviewCamera::Picture() const { return _camera->targetTexture; }

// The eye moves over the mark but keeps its height. The mark's y is the world's z. Time and zoom
// are set back before the object becomes active, so that no state of an earlier review is seen.
void OfficialReviewCamera::Show(const BallEllipse& mark, Vector3 forward) {
  _awakenTime = 0;
  core::Transform& eye = _camera->GetTransform();
  eye.SetPosition({mark.Position.x, eye.Position().y, mark.Position.y});
  eye.SetRotation(core::Quaternion::LookRotation(Vector3::Down, forward));
  _camera->orthographicSize = kFromSize;
  _ball->Show(mark, forward);
  _ball->ShowAt(0, kFromSize);
  GetObject().SetActive(true);
}

void OfficialReviewCamera::Update() {
  _awakenTime += core::Time::Delta();
  // Halfway through the zoom, at 0.75 seconds, the half height is 0.375.
  _camera->orthographicSize = core::Lerp(kFromSize, kToSize, _awakenTime / kZoomTime);
  _ball->ShowAt(_awakenTime, _camera->orthographicSize);
}

void OfficialReviewCamera::Hide() { GetObject().SetActive(false); }

// Resets everything that ShowVerdict or an earlier Show may have changed. The shade's surface
// already has its alpha of 0.42, so the tween takes the image's own alpha to a full 1.
void OfficialReviewCameraView::Show(const match::official_review::BallEllipse& mark, Vector3 forward) {
  constexpr float grow = 0.2f;
  GetObject().SetActive(true);
  _reviewCamera->Show(mark, forward);
  _shade->color.a = 0;
  core::TweenTo(*_shade, _shade->color.a, 1, grow);
  _card->surface = CardOf(core::Color::White);
  _card->GetRect().SetOffset({});
  _card->GetTransform().SetLocalScale(Vector3::One * 0.6f);
  core::TweenLocalScale(_card->GetTransform(), Vector3::One, grow).Eased(core::Ease::OutBack);
}

void OfficialReviewCameraView::ShowVerdict(const ui::theme::Tone& tone) {
  constexpr float shake = 0.15f, reach = 8, swings = 2;
  _card->surface = CardOf(tone.dark).Glow(70, Lerp(tone.light, tone.dark, 0.5f).WithAlpha(0.8f));
  core::Tween::Run(*_card, shake, [card = _card.Get()](float way) {
    // The factor 1 - way lets the swing die out, so the card ends where it began. At an eighth of
    // the time the sine is 1, and the card is off by 7 and 3.5.
    const float swing = std::sin(way * swings * 2 * core::kPi) * (1 - way);
    card->GetRect().SetOffset(Vector2{reach, reach / 2} * swing);
  }).Eased(core::Ease::Linear);
}

void OfficialReviewCameraView::Hide() {
  GetObject().SetActive(false);
  _reviewCamera->Hide();
}

// The camera is a root object and not a child of the view, so it has to be destroyed along with
// it.
void OfficialReviewCameraView::OnDestroy() {
  if (_reviewCamera) _reviewCamera->GetObject().Destroy();
}

}  // namespace presentation
