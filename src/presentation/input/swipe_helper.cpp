/*
 * Animates a looping swipe hint on the court from a finger mark and two stacked lines. Awake
 * builds the parts once, and Update then moves them all from a single clock, so the finger stays
 * at the head of both lines. The start point and the speed can change at any time and count from
 * the next update.
 */
#include "presentation/input/swipe_helper.h"

#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/render/effects.h"
#include "presentation/effects/ground_shapes.h"
#include "presentation/gameplay_assets_factory.h"

namespace presentation {

using core::Color;
using core::Vector3;

namespace {

constexpr float kLength = 3.5f, kHelperHeight = 0.05f;
constexpr float kSwipe = 0.5f, kRound = 1.1f;  // seconds

// The tail is a third of the head's width and fades in over the first quarter of the length.
render::LineRenderer& CreateLine(core::Transform& parent, float width, Color tail, Color head, int order) {
  auto& line = core::SceneObject::Create("SwipeLine", &parent).Add<render::LineRenderer>();
  line.SetSharedMaterial(render::BlendedGlow());
  line.sortingOrder = order;
  line.facing = render::Ribbon::Facing::Ground;
  line.inWorld = false;
  line.startWidth = width / 3;
  line.endWidth = width;
  line.colors = core::Gradient({{0, tail}, {1, head}}, {{0, 0}, {0.25f, 1}, {1, 1}});
  return line;
}

}  // namespace

SwipeHelper& GameplayAssetsFactory::CreateSwipeToServe() const {
  auto& helper = core::SceneObject::Create("SwipeToServeTutorial").Add<SwipeHelper>();
  // Starts inactive, so the caller must activate it to show the hint.
  helper.GetObject().SetActive(false);
  return helper;
}

void SwipeHelper::Awake() {
  // These colours stand out on blue, green and red courts.
  _edge = &CreateLine(GetTransform(), 0.95f, Color::White, Color::White, 3);
  // Narrower than the edge and drawn above it, so 0.15 of white shows on each side at the head.
  _line = &CreateLine(GetTransform(), 0.65f, {1, 0.8f, 0.2f}, {1, 0.5f, 0.08f}, 4);
  const auto& white = Color::White;
  _finger = &ground::AddShape(
                 "Finger", GetTransform(),
                 ground::Joined({ground::Disc({0.9f, 0.9f}, white.WithAlpha(0.5f), white.WithAlpha(0), 0),
                                 ground::Disc({0.4f, 0.4f}, white, white, 1),
                                 ground::Ring(0.62f, 0.7f, white.WithAlpha(0.8f))}),
                 5)
                 .GetTransform();
}

// Needs the line made in Awake. The white edge keeps its colour.
void SwipeHelper::SetColorToStrongShot() {
  _line->colors =
      core::Gradient({{0, {1, 0.5f, 0.2f}}, {1, {0.92f, 0.16f, 0.1f}}}, {{0, 0}, {0.25f, 1}, {1, 1}});
}

// Only x and z matter, since Update replaces the height.
void SwipeHelper::SetFeet(Vector3 position) { _start = GetTransform().ToLocal(position); }

void SwipeHelper::Update() {
  _time = std::fmod(_time + core::Time::Delta() * _speed, kRound);
  // The finger is halfway after 0.25 seconds and arrives after 0.5. It then rests at the end for
  // the other 0.6 seconds of the round. A speed of 2 halves all of these.
  const float way = core::SmoothStep(0, 1, _time / kSwipe);
  const Vector3 start{_start.x, kHelperHeight, _start.z},
      head = Lerp(start, {0, kHelperHeight, kLength}, way);
  _finger->SetLocalPosition(head);
  for (const auto& line : {_edge, _line}) line->points = {start, Lerp(start, head, 0.5f), head};
}

}  // namespace presentation
