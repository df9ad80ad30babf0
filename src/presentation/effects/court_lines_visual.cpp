#include "presentation/effects/court_lines_visual.h"

#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "presentation/camera/official_review_camera.h"

namespace presentation {

using core::SceneObject;

namespace {
constexpr int kOverlayQueue = 2449;  // after everything solid
}

CourtLinesVisual& CourtLinesVisual::Create(SceneObject& court) {
  SceneObject& lines = court.GetTransform().Find("Lines")->GetObject();
  SceneObject& review = core::Instantiate(lines, &court.GetTransform());
  review.name = "OfficialReviewLines";
  review.SetActive(false);

  auto& visual = court.Add<CourtLinesVisual>();
  visual._rallyCourtLines = &lines;
  visual._officialReviewCourtLines = &review;
  visual._officialReviewRenderer = review.Get<render::Renderer>();
  visual._material = visual._officialReviewRenderer->SharedMaterials().front();
  visual._overlayMaterial = std::make_shared<render::Material>(*visual._material);
  visual._overlayMaterial->SetInt("_ZTest", 8);
  visual._overlayMaterial->renderQueue = kOverlayQueue;
  return visual;
}

void CourtLinesVisual::SetReview(bool isReview) {
  _officialReviewCourtLines->SetActive(isReview);
  _rallyCourtLines->SetActive(!isReview);
  _isOfficialReviewVisual = isReview;
  RegisterOverlay(isReview && IsRunning());
}

void CourtLinesVisual::RegisterOverlay(bool registered) {
  if (std::exchange(_isOverlayRegistered, registered) == registered) return;
  auto &before = render::Camera::AnyBeforeCulling(), &after = render::Camera::AnyAfterRendering();
  if (registered) {
    before.Add<&CourtLinesVisual::BeforeCulling>(this);
    after.Add<&CourtLinesVisual::AfterRendering>(this);
  } else {
    before.Remove<&CourtLinesVisual::BeforeCulling>(this);
    after.Remove<&CourtLinesVisual::AfterRendering>(this);
    ShowOverlay(false);
  }
}

void CourtLinesVisual::BeforeCulling(render::Camera& camera) {
  ShowOverlay(camera.GetObject().GetInParents<OfficialReviewCamera>() != nullptr);
}

void CourtLinesVisual::ShowOverlay(bool shown) {
  if (std::exchange(_isOverlayApplied, shown) == shown || !_officialReviewRenderer) return;
  _officialReviewRenderer->SetSharedMaterial(shown ? _overlayMaterial : _material);
}

}  // namespace presentation
