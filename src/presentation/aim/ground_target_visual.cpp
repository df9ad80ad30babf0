/*
 * Paints a target on the ground from two flat shapes, a fill and a border, with the points as text
 * on top. SetupWithParameters has to come first, since it supplies the scale, the colours and the
 * border's mesh. Highlights and fades are routines and tweens that all write through
 * SetTargetColor, and they choose their colours from _isLit and the number of hits. Destroy and
 * DestroyImmediate share _isDestroyed, so the first of them to be called decides how the target
 * goes.
 */
#include "presentation/aim/ground_target_visual.h"

#include "assets/procedural/court.h"
#include "engine/core/routine.h"
#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/render/camera.h"
#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "engine/render/text.h"
#include "presentation/effects/ground_shapes.h"
#include "presentation/gameplay_assets_factory.h"

namespace presentation {

using core::Color;
using core::Vector2;
using core::Vector3;
using match::GroundTargetParameters;

namespace {

constexpr float kDelayBeforeDestruction = 0.5f, kFadeOut = 0.25f, kHighlightLerp = 0.2f, kHighlight = 0.1f;
constexpr float kColorFade = 0.4f;
constexpr float kBorder = 0.08f;      // metres
constexpr float kHalfLetter = 0.35f;  // half a letter's height, as a share of the text's size

// Returns the borders of a square of one metre that will be stretched to `size`.
std::shared_ptr<render::Mesh> Borders(Vector2 size, Color mask) {
  // Dividing by the size cancels the later stretching, so the border is equally wide on all sides:
  // for a size of 2 by 4 the strips are 0.04 and 0.02 wide here, and both become 0.08 m. Neither
  // side of the size may be zero.
  const Vector2 width{kBorder / size.x, kBorder / size.y};
  std::vector<core::Rect> strips;
  // Each channel of the mask switches one edge: red the low x, green the low y, blue the high x
  // and alpha the high y.
  if (mask.r > 0) strips.push_back({-0.5f, -0.5f, width.x, 1});
  if (mask.g > 0) strips.push_back({-0.5f, -0.5f, 1, width.y});
  if (mask.b > 0) strips.push_back({0.5f - width.x, -0.5f, width.x, 1});
  if (mask.a > 0) strips.push_back({-0.5f, 0.5f - width.y, 1, width.y});
  return ground::Rects(strips, Color::White);
}

Color At(const std::vector<Color>& cycle, int32_t hits, Color plain) {
  // The first hit takes the first colour and the cycle then repeats: with three colours, hit 4
  // gives index 3 % 3 = 0. The plain colour serves before any hit and when there is no cycle.
  return hits == 0 || cycle.empty() ? plain : cycle[size_t(hits - 1) % cycle.size()];
}

}  // namespace

GroundTargetVisual& GameplayAssetsFactory::CreateGroundTarget() const {
  return core::SceneObject::Create("GroundTarget").Add<GroundTargetVisual>();
}

void GroundTargetVisual::Awake() {
  _fill = &ground::AddShape("Fill", GetTransform(), ground::Square(Color::White));
  // The border has no mesh yet, because its strips depend on the scale that SetupWithParameters
  // brings.
  _border = &ground::AddShape("Border", GetTransform(), nullptr, 1);
}

Vector3 GroundTargetVisual::GetPosition() const { return GetTransform().Position(); }
Vector3 GroundTargetVisual::GetLocalScale() const { return GetTransform().LocalScale(); }

void GroundTargetVisual::SetupWithParameters(const GroundTargetParameters& parameters) {
  _targetAreaRect = parameters.TargetAreaRect;
  GetTransform().SetPosition(parameters.Position);
  GetTransform().SetLocalScale({parameters.Scale.x, 1, parameters.Scale.y});
  _points = parameters.Points;
  _targetType = parameters.Target;
  _colors = parameters.Colors;
  // A repeated setup must remove the old digits first, or they would stay beneath the new ones.
  if (_textPoints) _textPoints->GetObject().Destroy();
  _textPoints = nullptr;
  if (_points > 0 && parameters.PointsScale > 0) SetPoints(parameters);
  _border->GetObject().Get<render::MeshFilter>()->SetSharedMesh(
      Borders(parameters.Scale, parameters.BorderMask));
  SetTargetColor(NormalColors());
  if (parameters.FadeInOnSetup) ExecuteFade(1);
}

// Writes the target's points on the ground. The digits keep their shape when the target is stretched.
void GroundTargetVisual::SetPoints(const GroundTargetParameters& parameters) {
  const auto write = [&](core::Transform& parent, Vector3 offset, Color color, int order) {
    auto& text = core::SceneObject::Create("Points", &parent).Add<render::TextRenderer>();
    text.GetTransform().SetLocalPosition(offset);
    text.text = std::to_string(_points);
    text.color = color;
    text.sortingOrder = order;
    return &text;
  };
  // The outline and shadow become children of this text, so they share its rotation and scale and
  // fade along with it. The orders 4, 3 and 2 put the digits over the outline, the outline over
  // the shadow, and all of them over the border at 1.
  _textPoints = write(GetTransform(), {0, 0.01f, 0}, _colors.TextColor, 4);
  core::Transform& points = _textPoints->GetTransform();
  points.SetLocalRotation(core::Quaternion::Euler(90, 0, 0));
  // The digits are slim and long, because the ground looks short from the other half of the court. They grow
  // with the target.
  constexpr float width = 0.75f, length = 1.9f, longest = 1.4f, most = 0.85f;
  // Digits may fill 85% of the target. For a scale of 2 by 3, PointsScale 1 and a measured width
  // of 1.2, across is min(0.75, 1.7 / 1.2) = 0.75 and along is min(2.66, 2.55 / 0.7) = 2.66.
  // Dividing by the target's scale then undoes its stretching.
  const Vector2 room = parameters.Scale * most;
  const float across =
      std::min(width * parameters.PointsScale, room.x / std::max(_textPoints->Measure().x, 0.1f));
  const float along = std::min(length * longest * parameters.PointsScale, room.y / (2 * kHalfLetter));
  points.SetLocalScale({across / parameters.Scale.x, along / parameters.Scale.y, 1});
  constexpr float outline = 0.03f, drop = 0.06f;
  if (_colors.EnableOutline)
    for (const Vector2 way : {Vector2{-1, -1}, {-1, 1}, {1, -1}, {1, 1}})
      write(points, Vector3{way.x, way.y, 0} * outline, _colors.OutlineColor, 3);
  if (_colors.EnableShadow) write(points, {drop / 2, -drop, 0}, _colors.ShadowColor, 2);
}

// Shows the points only where players can read them: large enough, and not through the net.
void GroundTargetVisual::Update() {
  constexpr float lowest = 14 / 1170.f;  // of the picture's height
  const render::Camera* camera = render::Camera::Main();
  if (!_textPoints || !camera) return;
  const auto heightOf = [&](Vector3 place) { return camera->WorldToViewport(place).y; };
  const core::Transform& points = _textPoints->GetTransform();
  // Sorted, because the digits' upper edge is the lower one in the picture when the camera looks
  // from the other side.
  const auto [bottom, top] = std::minmax(
      {heightOf(points.ToWorld({0, -kHalfLetter, 0})), heightOf(points.ToWorld({0, kHalfLetter, 0}))});
  const Vector3 place = points.Position(), eye = camera->GetTransform().Position();
  // The net stands at z = 0, so a negative product means that the camera and the digits are in
  // different halves. It is enough for the lower edge to lie below the top of the net.
  const bool isBehindNet = place.z * eye.z < 0 && bottom < heightOf({place.x, assets::NetHeight(place.x), 0});
  // Switches only the text's object, so this Update keeps running and can show the points again.
  _textPoints->GetObject().SetActive(top - bottom >= lowest && !isBehindNet);
}

GroundTargetVisual::Colors GroundTargetVisual::NormalColors() const {
  return {At(_colors.NormalColorCycle, _highlights, _colors.NormalColor), _colors.BorderColor};
}
GroundTargetVisual::Colors GroundTargetVisual::HitColors() const {
  return {At(_colors.HitColorCycle, _highlights, _colors.HitColor), _colors.HitBorderColor};
}

void GroundTargetVisual::SetTargetColor(const Colors& colors) {
  _shown = colors;
  _fill->OwnMaterial().SetColor("_Color", colors.Fill);
  _border->OwnMaterial().SetColor("_Color", colors.Border);
}

void GroundTargetVisual::ExecuteFade(float to) {
  if (_textPoints)
    for (auto* text : _textPoints->GetObject().GetAllInChildren<render::TextRenderer>())
      core::Tween::Run(*text, kFadeOut, [text, to, alpha = text->color.a](float t) {
        text->color.a = alpha * core::Lerp(1 - to, to, t);
      });
  // The factor runs from 0 to 1 for a fade in and from 1 to 0 for a fade out; at t = 0.25 it is
  // 0.25 or 0.75. The colours are captured once and come from CurrentColors, not _shown, so the
  // alpha isn't multiplied again at each step.
  core::Tween::Run(*this, kColorFade, [this, to, colors = CurrentColors()](float t) {
    const float alpha = core::Lerp(1 - to, to, t);
    SetTargetColor(
        {colors.Fill.WithAlpha(colors.Fill.a * alpha), colors.Border.WithAlpha(colors.Border.a * alpha)});
  });
}

void GroundTargetVisual::ExecuteFadeIn() { ExecuteFade(1); }

void GroundTargetVisual::PlayInAnimation() {
  SetTargetColor({_shown.Fill.WithAlpha(0), _shown.Border});
  ExecuteFadeIn();
}

void GroundTargetVisual::PlayHighlight(std::function<void()> onComplete) {
  StartRoutine(AnimateHighlight(std::move(onComplete)));
}

core::Routine GroundTargetVisual::AnimateHighlight(std::function<void()> onComplete) {
  const auto change = [this](Colors from, Colors to) -> core::Tween& {
    return core::Tween::Run(*this, kHighlightLerp,
                            [this, from, to](float t) {
                              SetTargetColor({Lerp(from.Fill, to.Fill, t), Lerp(from.Border, to.Border, t)});
                            })
        .Eased(core::Ease::OutCirc);
  };
  _isLit = true;
  change(NormalColors(), HitColors());
  // Counted between the two changes, so the way back ends on the next normal colour: with a cycle
  // of two, hits 1, 2 and 3 return to the first, second and first.
  ++_highlights;
  co_await core::Seconds(kHighlightLerp + kHighlight);
  // A target destroyed while lit stays in its hit colours for the fade out, and onComplete isn't
  // called.
  if (_isDestroyed) co_return;
  _isLit = false;
  core::Tween& back = change(HitColors(), NormalColors());
  if (onComplete) back.OnEnd(std::move(onComplete));
}

core::SceneObject& GroundTargetVisual::Destroy() {
  if (!std::exchange(_isDestroyed, true)) StartRoutine(AnimateFadeOut());
  return GetObject();
}

core::Routine GroundTargetVisual::AnimateFadeOut() {
  // The wait of 0.5 s outlasts the 0.3 s that a highlight stays lit, so AnimateHighlight has
  // returned before the fade starts and doesn't write colours against it.
  if (_isLit) co_await core::Seconds(kDelayBeforeDestruction);
  ExecuteFade(0);
  co_await core::Seconds(kFadeOut);
  GetObject().Destroy();
}

void GroundTargetVisual::DestroyImmediate() {
  if (!std::exchange(_isDestroyed, true)) GetObject().DestroyNow();
}

}  // namespace presentation
