#include "presentation/effects/signature_move_court_highlight_area.h"

#include "assets/procedural/court.h"
#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/render/effects.h"
#include "presentation/effects/ground_shapes.h"
#include "presentation/gameplay_assets_factory.h"

namespace presentation {

using assets::CourtHalfLength;
using assets::ServiceLine;
using assets::SinglesHalfWidth;
using core::Color;
using core::SceneObject;
using core::Vector3;
using match::HalfCourtSide;

namespace {

constexpr Color kArea{1, 0.86f, 0.3f, 0.38f}, kLine{1, 0.93f, 0.55f, 0.95f},
    kTarget{0.48f, 0.94f, 0.24f, 0.55f};
constexpr float kLineWidth = 0.16f;

SceneObject& CreatePart(std::string name, core::Transform& parent) {
  SceneObject& part = SceneObject::Create(std::move(name), &parent);
  part.SetActive(false);
  return part;
}

SceneObject& CreateArea(std::string name, core::Transform& parent, float x0, float x1, float z0, float z1) {
  SceneObject& area = CreatePart(std::move(name), parent);
  area.GetTransform().SetLocalPosition({(x0 + x1) / 2, 0, (z0 + z1) / 2});
  area.GetTransform().SetLocalScale({std::abs(x1 - x0), 1, std::abs(z1 - z0)});
  ground::AddShape(area, ground::Square(kArea), 2);
  return area;
}

render::LineRenderer& AddLine(SceneObject& object, std::vector<Vector3> points, bool closed) {
  auto& line = object.Add<render::LineRenderer>();
  line.facing = render::Ribbon::Facing::Ground;
  line.inWorld = false;
  line.closed = closed;
  line.points = std::move(points);
  line.startWidth = line.endWidth = kLineWidth;
  line.colors = core::Gradient({{0, kLine}}, {{0, kLine.a}});
  return line;
}

SceneObject& CreateTarget(std::string name, core::Transform& parent) {
  SceneObject& target = CreatePart(std::move(name), parent);
  ground::AddShape(target, ground::Disc({0.5f, 0.5f}, kTarget, kTarget.WithAlpha(0.9f), 0.85f), 3);
  return target;
}

void MoveTo(SceneObject& object, float x, float z, float scale) {
  core::Transform& place = object.GetTransform();
  place.SetPosition({x, place.Position().y, z});
  place.SetLocalScale(Vector3::One * scale);
  object.SetActive(true);
}

}  // namespace

SignatureMoveCourtHighlightArea& GameplayAssetsFactory::CreateSignatureMoveCourtHighlights() const {
  return SceneObject::Create("SignatureMoveCourtHighlights").Add<SignatureMoveCourtHighlightArea>();
}

void SignatureMoveCourtHighlightArea::Awake() {
  _halves = {CreateHalf(-1), CreateHalf(1)};
  _underarmServeArea = &CreateTarget("UnderarmServeArea", GetTransform());
}

SignatureMoveCourtHighlightArea::Half SignatureMoveCourtHighlightArea::CreateHalf(float side) {
  core::Transform& half =
      SceneObject::Create(side > 0 ? "Positive" : "Negative", &GetTransform()).GetTransform();
  // As who strikes into this half sees it: x to his right, z away from the net.
  if (side < 0) half.SetLocalRotation(core::Quaternion::Euler(0, 180, 0));
  constexpr float wide = SinglesHalfWidth, service = ServiceLine, base = CourtHalfLength;

  Half parts;
  parts.deuceServeArea = &CreateArea("DeuceServeArea", half, -wide, 0, 0, service);
  parts.adServeArea = &CreateArea("AdServeArea", half, 0, wide, 0, service);
  parts.noMansLand = &CreateArea("NoMansLand", half, -wide, wide, service, base);
  parts.left = &CreateArea("Left", half, -wide, 0, 0, base);
  parts.right = &CreateArea("Right", half, 0, wide, 0, base);

  SceneObject& lines = CreatePart("Lines", half);
  AddLine(lines, {{-wide, 0, 0}, {-wide, 0, base}, {wide, 0, base}, {wide, 0, 0}}, false);
  AddLine(lines, {{-wide, 0, service}, {wide, 0, service}}, false);
  AddLine(lines, {{0, 0, 0}, {0, 0, service}}, false);
  parts.lines = &lines;

  parts.contour = &AddLine(CreatePart("ContourStrip", half),
                           {{-wide, 0, 0}, {-wide, 0, base}, {wide, 0, base}, {wide, 0, 0}}, true);
  parts.dynamicTarget = &CreateTarget("DynamicTarget", half);
  return parts;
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
  render::Material& material = _underarmServeArea->Get<render::MeshRenderer>()->OwnMaterial();
  const Color from = material.GetColor("_Color"), to = inside ? Color{1.6f, 1.1f, 0.5f, 1.4f} : Color::White;
  core::Tween::KillAll(*_underarmServeArea);
  core::Tween::Run(*_underarmServeArea, 0.2f,
                   [&material, from, to](float t) { material.SetColor("_Color", Lerp(from, to, t)); });
}

void SignatureMoveCourtHighlightArea::HighlightOuterLines(bool positive, bool active) {
  Of(positive).contour->GetObject().SetActive(active);
}
bool SignatureMoveCourtHighlightArea::IsOuterLinesHighlighted(bool positive) const {
  return _halves[positive].contour->GetObject().IsActive();
}
void SignatureMoveCourtHighlightArea::ConfigureOuterLinesWidth(float width) {
  constexpr float softEdge = 1.15f;
  for (const Half& half : _halves) half.contour->startWidth = half.contour->endWidth = width * softEdge;
}

void SignatureMoveCourtHighlightArea::ApplyFirstLayerTintIntensity(float intensity) {
  if (std::abs(intensity) < 1e-6f) return;
  const float factor = std::exp2(intensity);
  render::Values tint;
  tint.SetColor("_Color", {factor, factor, factor, 1});
  for (const Half& half : _halves)
    for (const Part& area : {half.deuceServeArea, half.adServeArea, half.noMansLand, half.left, half.right})
      area->Get<render::MeshRenderer>()->SetPropertyBlock(tint);
}

}  // namespace presentation
