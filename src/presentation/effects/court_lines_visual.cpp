#include "presentation/effects/court_lines_visual.h"

#include "assets/procedural/court.h"
#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "presentation/camera/official_review_camera.h"
#include "presentation/camera/reviewed_ball.h"

namespace presentation {

using core::SceneObject;

namespace {
constexpr int kOverlayQueue = 2449;  // after everything solid

// Adds a copy of the lines for the review's camera. It is drawn over the light on the ground, and has a dark
// edge at the lower right.
void AddReviewEdge(SceneObject& lines) {
  constexpr float edge = 0.006f;
  constexpr core::Color dark{0.016f, 0.067f, 0.184f, 0.34f};
  const auto add = [&](const char* name, int queue, core::Color color, core::Vector3 place) {
    SceneObject& copy = SceneObject::Create(name, &lines.GetTransform());
    copy.layer = assets::ReviewLayer;
    copy.GetTransform().SetLocalPosition(place);
    copy.Add<render::MeshFilter>(lines.Get<render::MeshFilter>()->SharedMesh());
    auto& renderer = copy.Add<render::MeshRenderer>(lines.Get<render::Renderer>()->SharedMaterials().front());
    renderer.castShadows = false;
    render::Material& material = renderer.OwnMaterial();
    material.renderQueue = queue;
    material.SetColor("_Color", color);
  };
  add("Edge", ReviewedBall::LinesQueue - 1, dark, {edge, 0, -edge});
  add("Lines", ReviewedBall::LinesQueue, {0.95f, 0.97f, 1}, {});
}

}  // namespace

CourtLinesVisual& CourtLinesVisual::Create(SceneObject& court) {
  SceneObject& lines = court.GetTransform().Find("Lines")->GetObject();
  SceneObject& review = core::Instantiate(lines, &court.GetTransform());
  review.name = "OfficialReviewLines";
  review.SetActive(false);

  auto& visual = court.Add<CourtLinesVisual>();
  visual._rallyCourtLines = &lines;
  visual._singlesGround = &court.GetTransform().Find("SinglesGround")->GetObject();
  visual._officialReviewCourtLines = &review;
  visual._officialReviewRenderer = review.Get<render::Renderer>();
  AddReviewEdge(review);
  visual._material = visual._officialReviewRenderer->SharedMaterials().front();
  visual._overlayMaterial = std::make_shared<render::Material>(*visual._material);
  visual._overlayMaterial->SetInt("_ZTest", 8);
  visual._overlayMaterial->renderQueue = kOverlayQueue;
  return visual;
}

void CourtLinesVisual::SetReview(bool isReview) {
  _officialReviewCourtLines->SetActive(isReview);
  _rallyCourtLines->SetActive(!isReview);
  _singlesGround->SetActive(isReview);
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
