/*
 * Draws the trail of a swipe as three stacked lines with a light at the head, and works out its
 * colours from the speed. Screen positions are projected onto a plane just above the court, then
 * spread along the lines. A swipe runs from Touch through repeated position updates, which widen
 * the head over time, to Untouch, which lets the tail catch up with the head. Colours are made by
 * a separate object and handed over as a gradient.
 */
#include "presentation/input/swipe_trail.h"

#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/core/tween.h"
#include "engine/render/camera.h"
#include "engine/render/effects.h"
#include "presentation/effects/ground_shapes.h"
#include "presentation/effects/scene_behaviours.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/input/court_view.h"

namespace presentation {

using core::Color;
using core::Vector3;

namespace {

constexpr float kTrailHeight = 0.2f;  // above the court
constexpr int kSteps = 24;
constexpr float kSecondsToMaxHeadWidth = 1.2f, kMaxHeadWidth = 2;  // the latter relative to the usual width
constexpr float kReturnDelay = 0.2f, kLongestReturn = 1, kReturnPerMetre = 0.5f;

constexpr Color kWhite = Color::White, kCyan{0.5f, 0.91f, 1}, kBlue{0.22f, 0.72f, 1},
                kYellow{1, 0.88f, 0.29f}, kOrange{1, 0.54f, 0.12f};

// The colours of the tail, the middle and the head, by how fast the swipe is.
Color Along(float ratio, Color slow, Color fast) {
  // Ratios up to 0.35 give the slow colour and those from 0.7 the fast one. In between the blend
  // is smooth, with an even mix at 0.525.
  return Lerp(slow, fast, core::SmoothStep(0, 1, (ratio - 0.35f) / 0.35f));
}
Color StartColor(float ratio) { return Along(ratio, kWhite, kCyan); }
Color MidColor(float ratio) { return Along(ratio, kCyan, kYellow); }
Color EndColor(float ratio) { return Along(ratio, kBlue, kOrange); }

// A material that fades towards both edges of a line.
std::shared_ptr<render::Material> SoftGlow() {
  // Built on the first call and then shared by all trails.
  static const auto material = [] {
    constexpr int height = 32;
    auto profile = std::make_shared<render::Texture>(1, height);
    // The squared sine gives an alpha of about 0.002 in the outermost rows and almost 1 in the
    // middle ones. The half added to `y` samples row centres, which keeps the profile symmetrical.
    for (int y = 0; y < height; ++y)
      profile->SetPixel(0, y,
                        kWhite.WithAlpha(std::pow(std::sin((float(y) + 0.5f) / height * core::kPi), 2.f)));
    // A copy, so that the shared glow material keeps its own texture.
    auto made = std::make_shared<render::Material>(*render::BlendedGlow());
    made->SetTexture("_MainTex", profile);
    return made;
  }();
  return material;
}

struct LineLook {
  float tail, head, alpha;  // `tail` and `head` are widths in metres
};
// From bottom to top: a wide, faint glow, the coloured body and a thin core. The order matters, as
// the index is also the sorting order and decides which line gets the soft material.
constexpr std::array<LineLook, 3> kLines = {{{0.15f, 0.75f, 0.6f}, {0.06f, 0.3f, 1}, {0, 0.09f, 0.95f}}};
constexpr size_t kCore = 2;

}  // namespace

SwipeTrailLineColor& GameplayAssetsFactory::CreateSwipeLineTrailColor() const {
  return core::SceneObject::Create("SwipeLineTrailColor").Add<SwipeTrailLineColor>();
}

std::shared_ptr<SwipeTrailWrapper> GameplayAssetsFactory::CreateSwipeLineTrail() const {
  auto& trail = core::SceneObject::Create("SwipeLineTrail").Add<SwipeLineTrail>();
  return std::make_shared<SwipeTrailWrapper>(SwipeTrailWrapper{&trail, &CreateSwipeLineTrailColor()});
}

void SwipeLineTrail::Awake() {
  for (size_t i = 0; i < kLines.size(); ++i) {
    auto& line = core::SceneObject::Create("Line", &GetTransform()).Add<render::LineRenderer>();
    line.SetSharedMaterial(i == 0 ? SoftGlow() : render::BlendedGlow());
    line.facing = render::Ribbon::Facing::Ground;
    line.inWorld = false;  // so that the line moves with the trail, which can be shaken
    line.sortingOrder = int(i);
    // 24 steps need 25 points. Place writes by index and relies on this size.
    line.points.resize(kSteps + 1);
    _lines[i] = &line;
  }
  // Set once here, because SetGradient stops before the core.
  _lines[kCore]->colors = core::Gradient({}, {{0.25f, 0}, {0.6f, 0.85f}, {1, 0.95f}});

  core::SceneObject& head = core::SceneObject::Create("Head", &GetTransform());
  head.Add<Billboard>();
  _head = &head.GetTransform();
  const auto sign = [&](const char* name, std::shared_ptr<render::Mesh> mesh, int order) {
    auto& renderer = ground::AddShape(name, head.GetTransform(), std::move(mesh), order);
    // The shapes are made to lie on the ground, so they are tipped up to face the way the
    // billboard does.
    renderer.GetTransform().SetLocalRotation(core::Quaternion::Euler(-90, 0, 0));
    return &renderer;
  };
  const auto disc = [](float radius, Color middle, Color rim, float edge) {
    return ground::Disc({radius, radius}, middle, rim, edge);
  };
  _headColor = sign("Light",
                    ground::Joined({disc(0.38f, kWhite.WithAlpha(0.75f), kWhite.WithAlpha(0), 0),
                                    disc(0.15f, kWhite, kWhite, 1)}),
                    10);
  sign("Ring",
       ground::Joined({disc(0.1f, kWhite, kWhite, 1), ground::Ring(0.25f, 0.285f, kWhite.WithAlpha(0.75f))}),
       11);
  // Must come after all parts are created, or later ones would miss the layer.
  for (core::SceneObject* part : GetObject().Tree()) part->layer = kSwipeLayer;
  GetObject().SetActive(false);
}

void SwipeLineTrail::Show() { GetObject().SetActive(true); }
void SwipeLineTrail::Hide() { GetObject().SetActive(false); }

// Only the colour keys are used. Alphas come from the line's own look: the glow, at 0.6, gets 0,
// 0.45, 0.57 and 0.6 from tail to head.
void SwipeLineTrail::SetGradient(const core::Gradient& gradient) {
  const auto& keys = gradient.Colors();
  for (size_t i = 0; i < kCore; ++i)
    _lines[i]->colors = core::Gradient(
        keys,
        {{0, 0}, {0.25f, 0.75f * kLines[i].alpha}, {0.6f, 0.95f * kLines[i].alpha}, {1, kLines[i].alpha}});
  // The head takes the last key's colour, on its own material so that other shapes are not tinted.
  // An empty gradient leaves it as it was.
  if (!keys.empty()) _headColor->OwnMaterial().SetColor("_Color", keys.back().color);
}

Vector3 SwipeLineTrail::OnCourt(core::Vector2 pixel) const {
  const render::Camera* camera = _camera ? _camera.Get() : render::Camera::Main();
  if (!camera) return {};
  const core::Ray ray = camera->ViewportToRay(ToViewport(pixel));
  // A level ray never meets the plane, and the division below would fail.
  if (core::Approximately(ray.direction.y, 0)) return ray.origin;
  // Follows the ray to the trail's height: from a height of 10 with a downward slope of -0.7, the
  // distance is -9.8 / -0.7 = 14.
  return ray.origin + ray.direction * ((kTrailHeight - ray.origin.y) / ray.direction.y);
}

void SwipeLineTrail::SetSwipePosition(core::Vector2 position, core::Vector2 startPosition) {
  SetSwipePosition(OnCourt(position), OnCourt(startPosition));
  // Counts from Touch, which must therefore come first. After 0.6 seconds the head is 1.5 times as
  // wide as usual, and after 1.2 seconds twice.
  const float touched = float(core::Time::Now() - _startTouchTime);
  _headWidth = core::Lerp(1, kMaxHeadWidth, touched / kSecondsToMaxHeadWidth);
  ShowWidth(_headWidth, 1);
}

void SwipeLineTrail::SetSwipePosition(Vector3 end, Vector3 start) {
  _start = start;
  _end = end;
  Place(start, end);
}

void SwipeLineTrail::Place(Vector3 start, Vector3 end) {
  for (const auto& line : _lines)
    for (int i = 0; i <= kSteps; ++i) line->points[size_t(i)] = Lerp(start, end, float(i) / kSteps);
  _head->SetLocalPosition(end);
}

// `head` widens just the front end of the lines, while `all` scales both ends and the head's
// light, down to nothing at 0.
void SwipeLineTrail::ShowWidth(float head, float all) {
  for (size_t i = 0; i < kLines.size(); ++i) {
    _lines[i]->startWidth = kLines[i].tail * all;
    _lines[i]->endWidth = kLines[i].head * head * all;
  }
  _head->SetLocalScale(Vector3::One * all);
}

void SwipeLineTrail::Touch() {
  // Called in every frame of a swipe: only the first call counts.
  if (std::exchange(_isTouching, true)) return;
  // Stops a return still under way from the last swipe, which would go on moving and thinning the
  // new line.
  core::Tween::KillAll(*this);
  ShowWidth(1, 1);
  _startTouchTime = core::Time::Now();
}

// A call without a touch before it does nothing, so the return cannot start twice.
void SwipeLineTrail::Untouch() {
  if (std::exchange(_isTouching, false)) ReturnToHead();
}

void SwipeLineTrail::ReturnToHead() {
  // Half a second per metre: 1 metre takes 0.5 seconds, 3 metres are cut from 1.5 to 1, and a mere
  // tap still takes 0.1.
  const float seconds = core::Clamp(Distance(_start, _end) * kReturnPerMetre, 0.1f, kLongestReturn);
  core::Tween::Run(*this, seconds,
                   [this](float t) {
                     ShowWidth(_headWidth, 1 - t);
                     Place(Lerp(_start, _end, t), _end);
                   })
      .Eased(core::Ease::Linear)
      .Delayed(kReturnDelay);
}

void SwipeLineTrail::AnimateLateInput() {
  constexpr float seconds = 0.5f, strength = 0.5f, swingsAcross = 3, swingsAlong = 2;
  core::Tween::Run(GetObject(), seconds, [this](float t) {
    // Whole numbers of swings and the fading factor both bring the trail back to the origin at the
    // end. A quarter of the way through, the offset is -0.375 across and 0 along.
    const auto swing = [t](float times) { return strength * (1 - t) * std::sin(t * times * 2 * core::kPi); };
    GetTransform().SetPosition({swing(swingsAcross), 0, swing(swingsAlong)});
  }).Eased(core::Ease::Linear);
}

// The result refers to a member that the next call overwrites. It has no alpha keys, as
// SetGradient adds its own.
const core::Gradient& SwipeTrailLineColor::GetGradient(float colorRatio) {
  _end = EndColor(colorRatio);
  _gradient = core::Gradient({{0, StartColor(colorRatio)}, {0.5f, MidColor(colorRatio)}, {1, _end}}, {});
  return _gradient;
}

// Forgets the last swipe's head colour and starts again from the slowest one.
void SwipeTrailLineColor::Touch() { _end = EndColor(0); }

// Mixes the colour evenly with a grey as bright as its strongest channel: 0.22, 0.72, 1 becomes
// 0.61, 0.86, 1. The result is opaque whatever the input's alpha.
Color HalfSaturated(Color color) {
  const float brightest = std::max({color.r, color.g, color.b});
  return Lerp(color, {brightest, brightest, brightest}, 0.5f).WithAlpha(1);
}

}  // namespace presentation
