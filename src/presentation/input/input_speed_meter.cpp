#include "presentation/input/input_speed_meter.h"

#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/render/renderer.h"
#include "presentation/aim/random_polar_net_visual.h"
#include "presentation/effects/ground_shapes.h"
#include "presentation/effects/scene_behaviours.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/input/swipe_trail.h"

namespace presentation {

using core::Color;
using core::Vector2;

namespace {

constexpr float kRadius = 1.335f, kHalfAngle = 0.9f, kWidth = 0.25f;
constexpr float kFirst = 0.035f, kRange = 0.93f;  // the part of the arc that fills
constexpr float kFillSeconds = 0.4f, kRestSeconds = 0.6f;

// Returns a part of an arc that is open to the right and fills from below.
std::shared_ptr<render::Mesh> Arc(float from, float to, float width, const core::Gradient& colors) {
  constexpr int steps = 16;
  std::vector<Vector2> points;
  std::vector<Color> shades;
  for (int i = 0; i <= steps; ++i) {
    const float place = core::Lerp(from, to, float(i) / steps);
    const float angle = (place * 2 - 1) * kHalfAngle;
    points.push_back(
        {kRadius * (1 - std::cos(angle)) - InputSpeedMeter::HalfWidth / 2, kRadius * std::sin(angle)});
    shades.push_back(colors.Evaluate(place));
  }
  return ground::Line(points, width, shades);
}

core::SceneObject& AddArc(const char* name, core::Transform& parent, std::shared_ptr<render::Mesh> mesh,
                          int order) {
  core::SceneObject& object = ground::AddShape(name, parent, std::move(mesh), order).GetObject();
  object.GetTransform().SetLocalRotation(core::Quaternion::Euler(-90, 0, 0));
  return object;
}

void Fill(core::SceneObject& arc, float from, float to, const core::Gradient& colors) {
  const auto place = [](float speed) { return core::Clamp01(speed) * kRange + kFirst; };
  const bool isEmpty = to <= from;
  arc.Get<render::MeshFilter>()->SetSharedMesh(isEmpty ? nullptr
                                                       : Arc(place(from), place(to), kWidth, colors));
}

}  // namespace

InputSpeedMeter& GameplayAssetsFactory::CreateInputSpeedMeter() const {
  core::SceneObject& object = core::SceneObject::Create("InputSpeedMeter");
  object.Add<Billboard>();
  auto& meter = object.Add<InputSpeedMeter>();
  meter.ForceHide();
  return meter;
}

void InputSpeedMeter::Awake() {
  core::Transform& place = GetTransform();
  constexpr Color shade{0.016f, 0.067f, 0.184f};
  AddArc("Track", place,
         ground::Joined({Arc(0, 1, 0.47f, core::Gradient({{0, shade}}, {{0, 0.8f}})),
                         Arc(0, 1, kWidth, core::Gradient({{0, Color{0.22f, 0.3f, 0.45f}}}, {}))}),
         20);
  _inputFillRenderer = &AddArc("InputFill", place, nullptr, 21);
  _dumpFillRenderer = &AddArc("DumpFill", place, nullptr, 22);
  _trailColorCode = &GetObject().Add<SwipeTrailLineColor>();
}

void InputSpeedMeter::SetScale(float scale) { GetTransform().SetLocalScale(core::Vector3::One * scale); }

void InputSpeedMeter::PlotInput(float fill, float colorNss) {
  if (_inputFill == fill && _inputColor == colorNss) return;
  _inputFill = fill;
  _inputColor = colorNss;
  Fill(*_inputFillRenderer, 0, fill, core::Gradient({{0, _trailColorCode->EvaluateColor(colorNss)}}, {}));
}

void InputSpeedMeter::PlotDumped(float from, float to) {
  _dumpedFill = to;
  Fill(*_dumpFillRenderer, from, to,
       core::Gradient({{0, RandomPolarNetVisual::GetColorWithScore(_dumpedScore * 100)}}, {}));
}

void InputSpeedMeter::ForceHide() {
  core::Tween::KillAll(*this);
  GetObject().SetActive(false);
}

void InputSpeedMeter::ShowWhenAiming(float nss) {
  core::Tween::KillAll(*this);
  GetObject().SetActive(true);
  PlotInput(nss, nss);
  PlotDumped(0, 0);
}

void InputSpeedMeter::ShowFromStroking(float originalNss, float dumpedNss, float normDumpedScore) {
  ShowWhenAiming(dumpedNss);
  EraseDumped(dumpedNss, originalNss, normDumpedScore);
}

void InputSpeedMeter::ShowFromSavedInput(float originalNss, float dumpedNss, float normDumpedScore) {
  ShowWhenAiming(originalNss);
  core::Tween::Run(*this, kFillSeconds, [=, this](float t) {
    const float nss = core::Lerp(originalNss, dumpedNss, t);
    PlotInput(nss, nss);
  }).Eased(core::Ease::Linear);
  EraseDumped(dumpedNss, originalNss, normDumpedScore);
}

void InputSpeedMeter::EraseDumped(float from, float to, float score) {
  _dumpedScore = score;
  const auto show = [=, this](float t) {
    const float left = core::Lerp(to, from, t);
    PlotDumped(from, left);
    PlotInput(_inputFill, left);
  };
  show(0);
  core::Sequence::Create(*this)
      .Append(core::Tween::Run(*this, kFillSeconds, show).Eased(core::Ease::Linear))
      .Wait(kRestSeconds)
      .Call([this] { GetObject().SetActive(false); });
}

}  // namespace presentation
