#include "presentation/effects/signature_move_court_highlight_area.h"

#include "assets/procedural/court.h"
#include "engine/core/scene_object.h"
#include "engine/render/mesh.h"
#include "engine/render/renderer.h"
#include "presentation/effects/ground_shapes.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/input/swipe_trail.h"

namespace presentation {

using assets::CourtHalfLength;
using assets::ServiceLine;
using assets::SinglesHalfWidth;
using core::Color;
using core::SceneObject;
using core::Vector3;
using match::HalfCourtSide;

namespace {

// These colours are multiplied by the arena's brightness, which is about 1.5.
constexpr Color kFill{0.7f, 0.68f, 0.5f, 0.3f}, kEdge{0.72f, 0.62f, 0.1f};
constexpr Color kOpponents{1, 0.5f, 0.45f, 0.55f}, kReached{0.35f, 1.3f, 1};  // tints
constexpr float kEdgeWidth = 0.1f;

SceneObject& CreatePart(std::string name, core::Transform& parent, std::shared_ptr<render::Mesh> mesh,
                        int order = 2) {
  render::MeshRenderer& shape = ground::AddShape(std::move(name), parent, std::move(mesh), order);
  shape.GetObject().SetActive(false);
  return shape.GetObject();
}

SceneObject& CreateArea(std::string name, core::Transform& parent, float x0, float x1, float z0, float z1) {
  const float w = x1 - x0, d = z1 - z0, e = kEdgeWidth;
  const std::array edges{core::Rect{x0, z0, w, e}, core::Rect{x0, z1 - e, w, e},
                         core::Rect{x0, z0 + e, e, d - 2 * e}, core::Rect{x1 - e, z0 + e, e, d - 2 * e}};
  return CreatePart(std::move(name), parent,
                    ground::Joined({ground::Rects(std::array{core::Rect{x0, z0, w, d}}, kFill),
                                    ground::Rects(edges, kEdge)}));
}

// Creates a target with a radius of one metre, to be scaled.
SceneObject& CreateTarget(std::string name, core::Transform& parent) {
  return CreatePart(
      std::move(name), parent,
      ground::Joined({ground::Disc({1, 1}, kFill.WithAlpha(0.4f), kFill, 0.9f), ground::Ring(0.88f, 1, kEdge),
                      ground::Ring(0.5f, 0.58f, kEdge), ground::Disc({0.2f, 0.2f}, kEdge, kEdge, 1)}),
      3);
}

// Returns strips along the sides and the far end of a half, `width` wide.
std::shared_ptr<render::Mesh> OuterStrip(float width) {
  constexpr float wide = SinglesHalfWidth, base = CourtHalfLength;
  const std::array strips{core::Rect{-wide, 0, width, base - width},
                          core::Rect{wide - width, 0, width, base - width},
                          core::Rect{-wide, base - width, 2 * wide, width}};
  return ground::Rects(strips, kEdge.WithAlpha(0.5f));
}

void MoveTo(SceneObject& object, float x, float z, float scale) {
  core::Transform& place = object.GetTransform();
  place.SetPosition({x, place.Position().y, z});
  place.SetLocalScale(Vector3::One * scale);
  object.SetActive(true);
}

void Tint(SceneObject& part, Color color) {
  render::Values tint;
  tint.SetColor("_Color", color);
  part.Get<render::MeshRenderer>()->SetPropertyBlock(tint);
}

}  // namespace

SignatureMoveCourtHighlightArea& GameplayAssetsFactory::CreateSignatureMoveCourtHighlights() const {
  return SceneObject::Create("SignatureMoveCourtHighlights").Add<SignatureMoveCourtHighlightArea>();
}

void SignatureMoveCourtHighlightArea::Awake() {
  _halves = {CreateHalf(-1), CreateHalf(1)};
  _underarmServeArea = &CreateTarget("UnderarmServeArea", GetTransform());
  for (SceneObject* part : GetObject().Tree()) part->layer = kSignLayer;
  Paint();
}

SignatureMoveCourtHighlightArea::Half SignatureMoveCourtHighlightArea::CreateHalf(float side) {
  core::Transform& half =
      SceneObject::Create(side > 0 ? "Positive" : "Negative", &GetTransform()).GetTransform();
  // As seen by the player who strikes into this half, x points to the right and z away from the net.
  if (side < 0) half.SetLocalRotation(core::Quaternion::Euler(0, 180, 0));
  constexpr float wide = SinglesHalfWidth, service = ServiceLine, base = CourtHalfLength, line = 0.25f;
  const std::array inner{core::Rect{-wide, service - line / 2, 2 * wide, line},
                         core::Rect{-line / 2, 0, line, service - line / 2}};
  return {
      .deuceServeArea = &CreateArea("DeuceServeArea", half, -wide, 0, 0, service),
      .adServeArea = &CreateArea("AdServeArea", half, 0, wide, 0, service),
      .noMansLand = &CreateArea("NoMansLand", half, -wide, wide, service, base),
      .left = &CreateArea("Left", half, -wide, 0, 0, base),
      .right = &CreateArea("Right", half, 0, wide, 0, base),
      .lines = &CreatePart("Lines", half, ground::Joined({OuterStrip(line), ground::Rects(inner, kEdge)})),
      .contour = &CreatePart("ContourStrip", half, OuterStrip(line)),
      .dynamicTarget = &CreateTarget("DynamicTarget", half)};
}

void SignatureMoveCourtHighlightArea::SetAimer(bool positive, bool isOpponent) {
  if (std::exchange(Of(positive).isOpponentSide, isOpponent) != isOpponent) Paint();
}

void SignatureMoveCourtHighlightArea::Paint() {
  const auto lit = [this](Color color) {
    return Color{color.r * _brightness, color.g * _brightness, color.b * _brightness, color.a};
  };
  for (const Half& half : _halves)
    for (const Part& part : {half.deuceServeArea, half.adServeArea, half.noMansLand, half.left, half.right,
                             half.lines, half.contour, half.dynamicTarget})
      Tint(*part, lit(half.isOpponentSide ? kOpponents : Color::White));
  Tint(*_underarmServeArea, lit(_isInside ? kReached : Color::White));
}

void SignatureMoveCourtHighlightArea::HighlightServeArea(bool positive, bool deuce) {
  (deuce ? Of(positive).deuceServeArea : Of(positive).adServeArea)->SetActive(true);
}
void SignatureMoveCourtHighlightArea::HighlightNoMansLandArea(bool positive) {
  Of(positive).noMansLand->SetActive(true);
}
void SignatureMoveCourtHighlightArea::HighlightLines(bool positive) { Of(positive).lines->SetActive(true); }

void SignatureMoveCourtHighlightArea::HighlightRightOrLeftArea(bool positive, match::CourtOpponentSide side) {
  Of(positive).left->SetActive(side == match::CourtOpponentSide::Right);
  Of(positive).right->SetActive(side == match::CourtOpponentSide::Left);
}

void SignatureMoveCourtHighlightArea::HighlightDynamicAt(const match::TargetPosition& target,
                                                         HalfCourtSide half) {
  const bool positive = half != HalfCourtSide::Negative;
  MoveTo(*Of(positive).dynamicTarget, target.center.x, positive ? target.center.y : -target.center.y,
         target.scale);
}
void SignatureMoveCourtHighlightArea::HideDynamicHighlight(HalfCourtSide half) {
  Of(half == HalfCourtSide::Positive).dynamicTarget->SetActive(false);
}

void SignatureMoveCourtHighlightArea::ShowUnderarmHighlight(const match::TargetPosition& target,
                                                            match::CourtServeSide serveSide,
                                                            HalfCourtSide opposingHalf) {
  MoveTo(*_underarmServeArea, serveSide == match::CourtServeSide::Right ? target.center.x : -target.center.x,
         opposingHalf == HalfCourtSide::Positive ? target.center.y : -target.center.y, target.scale);
}
void SignatureMoveCourtHighlightArea::HideUnderarmHighlight() { _underarmServeArea->SetActive(false); }
bool SignatureMoveCourtHighlightArea::IsUnderarmHighlightVisible() const {
  return _underarmServeArea->IsActive();
}

void SignatureMoveCourtHighlightArea::SetIsInsideUnderarmTarget(bool inside) {
  if (std::exchange(_isInside, inside) != inside) Paint();
}

void SignatureMoveCourtHighlightArea::HighlightOuterLines(bool positive, bool active) {
  Of(positive).contour->SetActive(active);
}
bool SignatureMoveCourtHighlightArea::IsOuterLinesHighlighted(bool positive) const {
  return _halves[positive].contour->IsActive();
}
void SignatureMoveCourtHighlightArea::ConfigureOuterLinesWidth(float width) {
  for (const Half& half : _halves) half.contour->Get<render::MeshFilter>()->SetSharedMesh(OuterStrip(width));
}

void SignatureMoveCourtHighlightArea::ApplyFirstLayerTintIntensity(float intensity) {
  _brightness = std::exp2(intensity);
  Paint();
}

}  // namespace presentation
