/*
 * Draws the movement signs: fading markers for taps and targets, lines between positions, and a
 * looping hint circle. A sequence owns the order of its lines and a pool of tap markers; it
 * rotates an index through the lines, so that the next one becomes the current one without being
 * rebuilt. Markers share one animation that switches them off at its end, and being switched off
 * is also what makes them free for reuse. Lines and the arrow feedback must be added to a sequence
 * before it is asked to show or hide movement.
 */
#include "presentation/input/movement_visuals.h"

#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/render/effects.h"
#include "engine/render/material.h"
#include "presentation/effects/ground_shapes.h"
#include "presentation/gameplay_assets_factory.h"

namespace presentation {

using core::Color;
using core::SceneObject;
using core::Vector2;
using core::Vector3;

namespace {

constexpr Color kPlainWhite = Color::White, kGreen{0.61f, 0.94f, 0.25f};
constexpr float kVisualHeight = 0.02f;  // over the ground

// Makes a marker grow or shrink, fade, and switch itself off.
void Play(SceneObject& marker, Vector3 place, float seconds, float fromSize, float toSize) {
  // The height of the given place is ignored, so markers stay just above the ground even if the
  // position is a player's.
  marker.GetTransform().SetPosition({place.x, kVisualHeight, place.z});
  marker.SetActive(true);
  // An earlier animation of the same marker would go on changing its size, and could switch it off
  // in the middle of the new one.
  core::Tween::KillAll(marker);
  core::Tween::Run(marker, seconds, [&marker, fromSize, toSize](float t) {
    marker.GetTransform().SetLocalScale(Vector3::One * core::Lerp(fromSize, toSize, t));
    // The cube keeps the marker bright for long and drops it late: halfway through, alpha is still
    // 0.875.
    marker.Get<render::MeshRenderer>()->OwnMaterial().SetColor("_Color",
                                                               kPlainWhite.WithAlpha(1 - t * t * t));
  }).OnEnd([&marker] { marker.SetActive(false); });
}

// A disc with arrows that point at its middle.
std::shared_ptr<render::Mesh> Arrow() {
  const auto chevron = [](float turn) {
    const auto at = [turn](float x, float z) {
      return Vector2{x * std::cos(turn) + z * std::sin(turn), z * std::cos(turn) - x * std::sin(turn)};
    };
    // The tip lies at 0.46 and the ends at 0.58 from the middle, which makes the chevron point
    // inwards. A quarter turn takes the tip from (0, 0.46) to (0.46, 0).
    const std::array points{at(-0.12f, 0.58f), at(0, 0.46f), at(0.12f, 0.58f)};
    return ground::Line(points, 0.05f, kPlainWhite);
  };
  constexpr float quarter = core::kPi / 2;
  return ground::Joined({ground::Disc({0.34f, 0.34f}, kGreen.WithAlpha(0.1f), kGreen.WithAlpha(0.5f), 0),
                         ground::Ring(0.31f, 0.36f, kGreen),
                         ground::Disc({0.07f, 0.07f}, kPlainWhite, kPlainWhite, 1), chevron(0),
                         chevron(quarter), chevron(2 * quarter), chevron(3 * quarter)});
}

}  // namespace

MovementLineVisual& GameplayAssetsFactory::CreateVisualInputPosition() const {
  SceneObject& object = SceneObject::Create("MovementLineVisual");
  auto& line = object.Add<render::LineRenderer>();
  line.SetSharedMaterial(render::BlendedGlow());
  line.facing = render::Ribbon::Facing::Ground;
  line.startWidth = 0.1f;
  line.endWidth = 0.03f;
  // The line is transparent at both ends and strongest, at half alpha, 15% of the way from the
  // source.
  line.colors = core::Gradient({{0, kGreen}}, {{0, 0}, {0.15f, 0.5f}, {1, 0}});
  auto& visual = object.Add<MovementLineVisual>();
  visual.TurnOff();
  return visual;
}

bool MovementLineVisual::IsOn() const { return GetObject().IsActiveSelf(); }
void MovementLineVisual::TurnOn() { GetObject().SetActive(true); }
void MovementLineVisual::TurnOff() { GetObject().SetActive(false); }

void MovementLineVisual::SetSourceAndTarget(Vector3 source, Vector3 target) {
  _source = source;
  _target = target;
  // The drawn points are laid just over the ground, while Source and Target return the positions
  // as given.
  GetObject().Get<render::LineRenderer>()->points = {{source.x, kVisualHeight, source.z},
                                                     {target.x, kVisualHeight, target.z}};
  TurnOn();
}

MovementInputFeedbackVisual& GameplayAssetsFactory::CreateVisualMoveInputFeedback() const {
  return MovementInputFeedbackVisual::Create(nullptr);
}

MovementInputFeedbackVisual& MovementInputFeedbackVisual::Create(core::Transform* parent) {
  auto& feedback = SceneObject::Create("MoveInputFeedback", parent).Add<MovementInputFeedbackVisual>();
  // The markers have to exist by now, or they would miss the parent's layer. Without a parent the
  // layer is left as it is.
  if (parent)
    for (SceneObject* part : feedback.GetObject().Tree()) part->layer = parent->GetObject().layer;
  return feedback;
}

void MovementInputFeedbackVisual::Awake() {
  const auto add = [this](const char* name, std::shared_ptr<render::Mesh> mesh) {
    SceneObject& marker = ground::AddShape(name, GetTransform(), std::move(mesh), 3).GetObject();
    marker.SetActive(false);
    return &marker;
  };
  _tapFeedback = add(
      "Tap",
      ground::Joined({ground::Disc({0.5f, 0.5f}, kPlainWhite.WithAlpha(0), kPlainWhite.WithAlpha(0.35f), 0),
                      ground::Ring(0.45f, 0.5f, kPlainWhite)}));
  _moveFeedback = add("Arrow", Arrow());
}

// Counts both markers, so feedback is idle only when neither is still playing.
bool MovementInputFeedbackVisual::IsShowing() const {
  return _tapFeedback->IsActiveSelf() || _moveFeedback->IsActiveSelf();
}
void MovementInputFeedbackVisual::ShowTapFeedback(Vector3 location) {
  Play(*_tapFeedback, location, 0.4f, 0.3f, 1.2f);
}
void MovementInputFeedbackVisual::ShowMovementTarget(Vector3 location) {
  const Vector3 shown = _moveFeedback->GetTransform().Position();
  // The same target may be passed again while its arrow plays; starting over each time would keep
  // the arrow from ever fading. The comparison leaves out y because Play replaces it. Once the
  // arrow has faded, the same place starts it anew.
  if (_moveFeedback->IsActiveSelf() && Vector2{shown.x, shown.z} == Vector2{location.x, location.z}) return;
  Play(*_moveFeedback, location, 0.9f, 1.5f, 1);
}
void MovementInputFeedbackVisual::Hide() { _moveFeedback->SetActive(false); }

void MovementInputVisualSequence::AddLineVisual(MovementLineVisual& line) {
  line.TurnOff();
  line.GetTransform().SetParent(&GetTransform());
  _visuals.push_back(&line);
}

void MovementInputVisualSequence::AddMoveInputFeedback(MovementInputFeedbackVisual& feedback) {
  feedback.GetTransform().SetParent(&GetTransform());
  _tapArrowFeedback = &feedback;
}

void MovementInputVisualSequence::ShowTapFeedbackVisual(Vector3 position) {
  // The pool grows only when taps overlap. A tap marker plays for 0.4 seconds, so a second tap
  // after 0.2 creates another, and a third after 0.5 finds the first one idle again.
  auto idle =
      std::ranges::find_if(_tapFeedbackVisuals, [](const auto& visual) { return !visual->IsShowing(); });
  if (idle == _tapFeedbackVisuals.end())
    idle = _tapFeedbackVisuals.insert(idle, &MovementInputFeedbackVisual::Create(&GetTransform()));
  (*idle)->ShowTapFeedback(position);
}

void MovementInputVisualSequence::HideCurrentMovement() {
  // Without this check, repeated calls for a standing player would keep moving the index although
  // no line is shown.
  if (!Line(0).IsOn()) return;
  Line(0).TurnOff();
  _tapArrowFeedback->Hide();
  // This has to come last, as Line(0) means another line afterwards. With two lines, index 0
  // becomes 1: the former next line is now Line(0), and the one just hidden is free to be the
  // next.
  ++_currentVisualIndex;
}

void MovementInputVisualSequence::HideEveryNotCurrentMovement() {
  // Starts at 1 to spare the current line, and leaves the index alone.
  for (size_t later = 1; later < _visuals.size(); ++later) Line(later).TurnOff();
}

FakeMovementInputVisual& GameplayAssetsFactory::CreateVisualFakeInputPosition() const {
  return SceneObject::Create("FakeInputPosition").Add<FakeMovementInputVisual>();
}

void FakeMovementInputVisual::Awake() { _tap = &MovementInputFeedbackVisual::Create(&GetTransform()); }
void FakeMovementInputVisual::SetTarget(Vector3 target) { GetTransform().SetPosition(target); }
void FakeMovementInputVisual::Show() {
  _tap->ShowTapFeedback(GetTransform().Position());
  _tap->ShowMovementTarget(GetTransform().Position());
}

namespace {

// Shows the player again and again where to tap the court.
class TapHere : public core::Behaviour {
 protected:
  // In the lessons a hand shows beside the circle, and taps just when the circle begins to spread.
  void Awake() override {
    SceneObject& circle = ground::AddShape("Circle", GetTransform(), Arrow(), 3).GetObject();
    circle.GetTransform().SetLocalPosition({0, kVisualHeight, 0});
    // Both animations below keep a copy of this function, since they run long after Awake has
    // returned.
    const auto show = [&circle](float size, float alpha) {
      circle.GetTransform().SetLocalScale(Vector3::One * size);
      circle.Get<render::MeshRenderer>()->OwnMaterial().SetColor("_Color", kPlainWhite.WithAlpha(alpha));
    };
    constexpr float small = 1.2f, large = 1.5f;
    show(small, 0);
    // A round takes 1.75 seconds: 0.25 unseen, 0.5 to fade in at the small size, and 1 to spread
    // while fading out. The spread thus begins at 0.75, and changing the first two times shifts it
    // against the hand.
    core::Sequence::Create(*this)
        .Wait(0.25)
        .Append(core::Tween::Run(circle, 0.5f, [show](float t) { show(small, t); }))
        .Append(core::Tween::Run(circle, 1, [show](float t) { show(core::Lerp(small, large, t), 1 - t); })
                    .Eased(core::Ease::InOutSine))
        .Looped(-1);
  }
};

}  // namespace

SceneObject& GameplayAssetsFactory::CreateTapToMove() const {
  SceneObject& object = SceneObject::Create("TapToMoveTutorial");
  object.Add<TapHere>();
  object.SetActive(false);
  return object;
}

}  // namespace presentation
