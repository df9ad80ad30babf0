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

constexpr float kLength = 3.5f, kHeight = 0.05f;
constexpr float kSwipe = 0.5f, kRound = 1.1f;  // seconds

core::SceneObject& CreateLine(core::Transform& parent, Color tail, Color head) {
  auto& line = core::SceneObject::Create("SwipeLine", &parent).Add<render::LineRenderer>();
  line.SetSharedMaterial(render::CoveringGlow());
  line.facing = render::Ribbon::Facing::Ground;
  line.inWorld = false;
  line.startWidth = 0.08f;
  line.endWidth = 0.4f;
  line.colors = core::Gradient({{0, tail}, {1, head}}, {{0, 0}, {0.4f, 0.8f}, {1, 1}});
  return line.GetObject();
}

}  // namespace

SwipeHelper& GameplayAssetsFactory::CreateSwipeToServe() const {
  auto& helper = core::SceneObject::Create("SwipeToServeTutorial").Add<SwipeHelper>();
  helper.GetObject().SetActive(false);
  return helper;
}

void SwipeHelper::Awake() {
  _swipeLineNormal = &CreateLine(GetTransform(), {0.5f, 0.91f, 1}, {0.22f, 0.72f, 1});
  _swipeLineStrong = &CreateLine(GetTransform(), {1, 0.88f, 0.29f}, {1, 0.54f, 0.12f});
  _swipeLineStrong->SetActive(false);
  const auto& white = Color::White;
  _finger = &ground::AddShape(
                 "Finger", GetTransform(),
                 ground::Joined({ground::Disc({0.55f, 0.55f}, white.WithAlpha(0.5f), white.WithAlpha(0), 0),
                                 ground::Disc({0.24f, 0.24f}, white, white, 1),
                                 ground::Ring(0.38f, 0.43f, white.WithAlpha(0.8f))}),
                 5)
                 .GetTransform();
}

void SwipeHelper::SetColorToStrongShot() {
  _swipeLineNormal->SetActive(false);
  _swipeLineStrong->SetActive(true);
}

void SwipeHelper::Update() {
  _time = std::fmod(_time + core::Time::Delta() * _speed, kRound);
  const float way = core::SmoothStep(0, 1, _time / kSwipe);
  const Vector3 start{0, kHeight, 0}, head{0, kHeight, kLength * way};
  _finger->SetLocalPosition(head);
  for (const auto& line : {_swipeLineNormal, _swipeLineStrong})
    line->Get<render::LineRenderer>()->points = {start, Lerp(start, head, 0.5f), head};
}

}  // namespace presentation
