/*
 * Measures a frame of a scene with two skinned characters, twelve plain meshes, an instanced
 * crowd, and a ball with a trail and particles. Each run moves the ball and turns the bones, steps
 * the frame, and then records the camera's view into a draw list that is reused from run to run.
 * The list is not drawn here.
 */
#include <benchmark/benchmark.h>

#include "../core/allocations.h"
#include "engine/core/frame.h"
#include "engine/core/scene.h"
#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "engine/render/effects.h"
#include "engine/render/light.h"
#include "engine/render/particles.h"
#include "engine/render/solids.h"

namespace render {
namespace {

using core::SceneObject;
using core::Transform;
using core::Vector3;

std::shared_ptr<Mesh> Ball(float radius, int detail) {
  Solids solids;
  solids.Hull({Knob::Ball({}, radius)}, Paint(), detail);
  return std::make_shared<Mesh>(solids.Take("Ball"));
}

// Makes a chain of 24 bones, each the child of the one before, with a small hull on each. Turning
// one bone thus moves all that follow it.
void AddCharacter(Vector3 place) {
  constexpr uint8_t Bones = 24;
  SceneObject& body = SceneObject::Create("Character");
  body.GetTransform().SetPosition(place);
  auto& renderer = body.Add<SkinnedMeshRenderer>();
  renderer.SetSharedMaterial(std::make_shared<Material>());
  Solids solids;
  Transform* parent = &body.GetTransform();
  for (uint8_t i = 0; i < Bones; ++i) {
    // The hull below belongs to this bone, so the number must match the bone's place in
    // `renderer.bones`.
    solids.SetBone(i);
    solids.Hull({Knob::Ball({}, 0.1f), Knob::Ball({0, 0.1f, 0}, 0.08f)}, Paint());
    parent = &SceneObject::Create("Bone", parent).GetTransform();
    parent->SetLocalPosition({0, 0.08f, 0});
    renderer.bones.emplace_back(parent);
  }
  renderer.sharedMesh = std::make_shared<Mesh>(solids.Take("Character"));
  // One bind pose for each bone, with its default value.
  renderer.sharedMesh->bindPoses.resize(Bones);
}

// Processor time of a match's frame, without the driver's share: moving everything, and recording what is
// drawn.
void MatchFrame(benchmark::State& state) {
  Device device({.title = "benchmark"});
  Screen::SetResolution(90, 195);  // few, as pixels are the driver's work
  SceneObject::Create("Sun").Add<Light>().SetTowards(Light::StandardDirection);
  SceneObject& eye = SceneObject::Create("Camera");
  eye.GetTransform().SetPosition({0, 9, -23});
  eye.GetTransform().SetRotation(core::Quaternion::Euler(21, 0, 0));
  Camera& camera = eye.Add<Camera>();

  const auto material = std::make_shared<Material>();
  for (int i = 0; i < 12; ++i) {  // ground, lines, net, stands, boards
    SceneObject& part = SceneObject::Create("Part");
    part.GetTransform().SetPosition({float(i), 0, 0});
    part.Add<MeshFilter>(Ball(2, 8));
    part.Add<MeshRenderer>(material).receiveShadows = true;
  }
  AddCharacter({1, 0, -12});
  AddCharacter({-1, 0, 12});
  auto& crowd = SceneObject::Create("Crowd").Add<InstancedRenderer>();
  crowd.SetSharedMaterial(material);
  crowd.castShadows = false;
  crowd.sharedMesh = Ball(0.3f, 2);
  for (int i = 0; i < 500; ++i)
    crowd.instances.push_back({core::Matrix4x4::Translate({float(i % 25) - 12, float(i / 25) * 0.5f, 20})});
  // Comes after the loop, as the bounds depend on the instances.
  crowd.RecalculateBounds();
  SceneObject& ball = SceneObject::Create("Ball");
  ball.Add<TrailRenderer>();
  auto& sparks = ball.Add<ParticleSystem>();
  sparks.rate = 200;

  const auto characters = core::Scene::FindAll<SkinnedMeshRenderer>();
  DrawList list;
  int frame = 0;
  const auto run = [&] {
    // Braces evaluate from left to right, so `frame` is raised before the last coordinate reads
    // it. Function arguments in parentheses would have no such order.
    ball.GetTransform().SetPosition(
        {std::sin(float(++frame) * 0.05f) * 4, 1, std::cos(float(frame) * 0.05f) * 10});
    for (SkinnedMeshRenderer* character : characters)
      for (auto& bone : character->bones)
        bone->SetLocalRotation(core::Quaternion::Euler(std::sin(float(frame)), 0, 0));
    core::Frame::Step();
    list.Reset();
    camera.Record(list);
  };
  // Gives the trail and the particles two seconds' worth of frames at 60 a second to build up
  // before allocations are counted.
  for (int i = 0; i < 120; ++i) run();
  const int64_t before = Allocations();
  for (auto _ : state) run();
  state.counters["allocations"] =
      benchmark::Counter(double(Allocations() - before), benchmark::Counter::kAvgIterations);
  state.counters["particles"] = double(sparks.ParticleCount());
  core::Frame::Reset();
}
BENCHMARK(MatchFrame)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace render
