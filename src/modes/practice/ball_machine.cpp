/*
 * Builds the practice ball machine out of simple solids: a body mesh on the root object, a turning
 * head as its child, and an empty child above the funnel for cameras to follow. The root comes
 * first because both children need its transform as parent, and the behaviour is added before them
 * so that its two references can be filled in as they appear. The build functions only collect
 * hulls; AddMesh then turns what was collected into a mesh for one object.
 */
#include "modes/practice/ball_machine.h"

#include "assets/characters/look.h"
#include "engine/core/scene_object.h"
#include "engine/render/renderer.h"
#include "engine/render/solids.h"

namespace modes {

using assets::PaintNamed;
using core::SceneObject;
using core::Vector3;
using render::Knob;
using render::Solids;

namespace {

constexpr float kMuzzleHeight = 1.2f;  // where balls leave it

// Each call makes a new mesh and a new material, so the body and the head share neither.
void AddMesh(SceneObject& object, Solids& solids) {
  object.Add<render::MeshFilter>(std::make_shared<render::Mesh>(solids.Take(object.name)));
  object.Add<render::MeshRenderer>(std::make_shared<render::Material>());
}

// A cart with a fork for the head, and over it a funnel full of balls.
void BuildBody(Solids& solids) {
  const Vector3 up = Vector3::Up, right = Vector3::Right;
  solids.Hull(
      {Knob::Disc(up * 0.2f, up, 0.46f, 0.4f, right), Knob::Disc(up * 0.62f, up, 0.38f, 0.32f, right)},
      PaintNamed("navy"), 6);
  solids.Hull({Knob::Disc(up * 0.62f, up, 0.4f, 0.34f, right), Knob::Disc(up * 0.7f, up, 0.4f, 0.34f, right)},
              PaintNamed("gold"), 6);
  // One set of numbers serves both sides: side mirrors x, so a wheel's inner face lies at -0.46
  // and at 0.46.
  for (const float side : {-1.f, 1.f}) {
    const auto wheel = [&](float x, float radius) {
      return Knob::Disc({side * x, 0.24f, 0}, right, radius, radius, up);
    };
    solids.Hull({wheel(0.46f, 0.24f), wheel(0.58f, 0.24f)}, PaintNamed("black"), 6);
    solids.Hull({wheel(0.58f, 0.11f), wheel(0.6f, 0.11f)}, PaintNamed("gold"), 5);
    solids.Hull({Knob::Ball({side * 0.34f, 0.7f, 0}, 0.06f), Knob::Ball({side * 0.42f, 1.62f, 0}, 0.06f)},
                PaintNamed("steel"));
  }
  solids.Hull({Knob::Disc(up * 1.62f, up, 0.3f), Knob::Disc(up * 1.95f, up, 0.54f)}, PaintNamed("coral"), 7);
  const auto ball = [&](float x, float y, float z) {
    solids.Hull({Knob::Ball({x, y, z}, 0.13f)}, PaintNamed("ball"), 5);
  };
  // The funnel's rim has radius 0.54 at height 1.95. Balls of radius 0.13 on a ring of 0.34 reach
  // out to 0.47, so they stay inside it.
  for (int i = 0; i < 7; ++i) {
    const float angle = float(i) * 2 * core::kPi / 7;
    ball(0.34f * std::cos(angle), 1.98f, 0.34f * std::sin(angle));
  }
  for (int i = 0; i < 3; ++i) {
    const float angle = float(i) * 2 * core::kPi / 3;
    ball(0.14f * std::cos(angle), 2.08f, 0.14f * std::sin(angle));
  }
}

// Modelled round its own origin and pointing along Forward, so that a look rotation on the head's
// transform aims the barrel.
void BuildHead(Solids& solids) {
  const Vector3 ahead = Vector3::Forward;
  solids.Hull({Knob::Ball(ahead * -0.06f, 0.3f)}, PaintNamed("white"), 7);
  solids.Hull({Knob::Disc(ahead * 0.1f, ahead, 0.2f), Knob::Disc(ahead * 0.5f, ahead, 0.16f)},
              PaintNamed("coral"), 6);
  solids.Hull({Knob::Disc(ahead * 0.44f, ahead, 0.21f), Knob::Disc(ahead * 0.54f, ahead, 0.21f)},
              PaintNamed("gold"), 6);
  solids.Hull({Knob::Disc(ahead * 0.54f, ahead, 0.14f), Knob::Disc(ahead * 0.55f, ahead, 0.14f)},
              PaintNamed("black"), 6);
}

}  // namespace

BallMachine& BallMachine::Create() {
  SceneObject& object = SceneObject::Create("BallMachine");
  Solids body, head;
  BuildBody(body);
  AddMesh(object, body);
  auto& machine = object.Add<BallMachine>();

  SceneObject& turret = SceneObject::Create("Head", &object.GetTransform());
  BuildHead(head);
  AddMesh(turret, head);
  turret.GetTransform().SetLocalPosition({0, kMuzzleHeight, 0});
  // The head starts out facing the opposite way to the Forward it is modelled along, until the
  // alignment system turns it.
  turret.GetTransform().SetRotation(core::Quaternion::LookRotation(Vector3::Back));
  machine._headTransform = &turret.GetTransform();

  SceneObject& top = SceneObject::Create("Top", &object.GetTransform());
  top.GetTransform().SetLocalPosition({0, 2.1f, 0});
  machine._topTransform = &top.GetTransform();
  return machine;
}

}  // namespace modes
