/*
 * Checks the particle effects: how points are spread over a mesh, how bursts and trails end, how
 * an emitter serves several points, and how a rocket turns into an explosion. Time only moves
 * through Frame::Step, so the sums of the steps decide what must be visible. Effects without
 * objects of their own are measured by the vertices drawn in the last frame, six for each
 * particle.
 */
#include "engine/render/particles.h"

#include "engine/core/engine_test.h"
#include "engine/core/scene.h"
#include "engine/render/effects.h"
#include "engine/render/mesh.h"
#include "presentation/effects/emission_points.h"
#include "presentation/effects/fireworks.h"
#include "presentation/effects/mesh_particles.h"

namespace presentation {
namespace {

using core::SceneObject;
using core::Vector3;

struct ParticlesTest : core::EngineTest {};

uint32_t Drawn() {  // returns the number of vertices drawn in this frame
  uint32_t count = 0;
  for (const render::ProceduralDraw& draw : render::ProceduralDraws()) count += draw.vertexCount;
  return count;
}

TEST_F(ParticlesTest, CoverAMeshByAreaAndRed) {
  // Two triangles of equal size, one at negative x.
  render::Mesh mesh;
  mesh.vertices = {{-1, 0, 0}, {-1, 0, 1}, {-2, 0, 0}, {1, 0, 0}, {1, 0, 1}, {2, 0, 0}};
  mesh.normals.assign(6, Vector3::Up);
  mesh.Triangles() = {0, 1, 2, 3, 4, 5};
  // Red weighs a triangle's area. With 0.5 against 1 the left one gets 0.5 / 1.5, a third of the
  // points; with 0 it gets none at all.
  for (const auto& [red, least, most] : {std::tuple(1.f, 0.45, 0.55), {0.5f, 0.28, 0.39}, {0.f, 0., 0.}}) {
    mesh.colors.assign(6, core::Color::White);
    for (size_t i = 0; i < 3; ++i) mesh.colors[i].r = red;
    const MeshSampler sampler(mesh);
    // With this many samples the share strays by less than 0.01 as a rule, so the limits are wide
    // enough for chance and still tell a half from a third.
    constexpr int count = 4000;
    int left = 0;
    for (int i = 0; i < count; ++i) left += sampler.SamplePoint().position.x < 0;
    EXPECT_GE(double(left) / count, least) << red;
    EXPECT_LE(double(left) / count, most) << red;
  }
}

TEST_F(ParticlesTest, ABurstEndsWithItsObject) {
  core::Ref<SceneObject> burst = &SceneObject::Create("Burst");
  burst->Add<RadialParticles>().count = 10;
  core::Frame::Step(0.5);
  EXPECT_EQ(Drawn(), 10u * 6);
  core::Frame::Step(0.4);
  // At 0.9 s the burst still lives, at 1.1 s its time is over. The extra frame after that lets the
  // object disappear, and its drawing with it.
  EXPECT_TRUE(burst);
  core::Frame::Step(0.2);
  core::Frame::Step(0.1);
  EXPECT_FALSE(burst);
  EXPECT_EQ(Drawn(), 0u);
}

TEST_F(ParticlesTest, ComeFromManyPointsAtTheEmittersRate) {
  SceneObject& object = SceneObject::Create("Sparks");
  auto& sparks = object.Add<render::ParticleSystem>();
  // At this rate a burst is due every half second, and a burst gives one particle to each point.
  sparks.rate = 2;
  // Without speed and radius the particles stay exactly where they start, and the long lifetime
  // keeps them countable to the end.
  sparks.speed = sparks.radius = 0;
  sparks.lifetime = 10;
  auto& emission = object.Add<ParticleSystemEmissionPoints>();
  for (const float x : {3.f, 7.f}) {  // children of the emitter, as usual
    core::Transform& point = SceneObject::Create("Point", &object.GetTransform()).GetTransform();
    point.SetLocalPosition({x, 0, 0});
    emission.points.push_back(&point);
  }
  core::Frame::Step(0.5);
  EXPECT_EQ(sparks.ParticleCount(), 0u);
  core::Frame::Step(1);  // causes one burst, not two
  EXPECT_EQ(sparks.ParticleCount(), 2u);
  // One particle at 3 and one at 7 have their centre at 5; two from the same point would give 3 or
  // 7.
  EXPECT_NEAR(sparks.WorldBounds().center.x, 5, 0.01f);
  object.SetActive(false);
  core::Frame::Step(1, 3);
  object.SetActive(true);
  // Shorter than the half second between bursts, so new particles could only come from time saved
  // up while the object was hidden.
  core::Frame::Step(0.4);
  EXPECT_EQ(sparks.ParticleCount(), 2u) << "nothing adds up while it is hidden";
}

TEST_F(ParticlesTest, ATrailFollowsAndDiesOut) {
  for (const int count : {4, 70}) {
    SceneObject& object = SceneObject::Create("Trail");
    object.Add<TrailParticles>().count = count;
    // Moves two steps further than the trail has particles, so the count below is the limit and
    // not just the number of moves.
    for (int i = 1; i <= count + 2; ++i) {
      object.GetTransform().SetPosition({float(i), 0, 0});
      core::Frame::Step(0.01);
    }
    EXPECT_EQ(Drawn(), uint32_t(count) * 6);  // the highest allowed number
    // The object stands still for 2.4 s, in which the whole trail must fade. Drawn counts every
    // trail in the scene, so the first one has to be gone before the second is measured.
    for (int i = 0; i < 24; ++i) core::Frame::Step(0.1);
    EXPECT_EQ(Drawn(), 0u);
  }
}

TEST_F(ParticlesTest, ARocketFliesUpwardsAndExplodes) {
  EffectTemplates explosions{SceneObject::CreateTemplate("Explosion")}, rockets;
  std::shared_ptr<SceneObject> rocket = SceneObject::CreateTemplate("Rocket");
  rocket->Add<FireworksProjectile>().explosions = explosions;
  rockets.push_back(rocket);
  auto& emitter = SceneObject::Create("Emitter").Add<FireworksEmitter>();
  emitter.projectiles = rockets;
  // One rocket in ten seconds: the test lasts 2.5 s, so a search by name can only find the first.
  emitter.rate = 0.1f;
  const auto find = [](const char* name) { return core::Scene::FindObject(name); };
  for (int i = 0; i < 15; ++i) core::Frame::Step(0.1);
  ASSERT_TRUE(find("Rocket"));
  // Checked on the way, after 1.5 s. A second later the rocket has been replaced by its explosion,
  // at the height of about 2 where it ended.
  EXPECT_NEAR(find("Rocket")->GetTransform().Position().y, 1.3f, 0.15f);
  for (int i = 0; i < 10; ++i) core::Frame::Step(0.1);
  EXPECT_FALSE(find("Rocket"));
  ASSERT_TRUE(find("Explosion"));
  EXPECT_NEAR(find("Explosion")->GetTransform().Position().y, 2, 0.15f);
}

}  // namespace
}  // namespace presentation
