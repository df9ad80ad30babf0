/*
 * Builds the goal, obstacles, target, effects and ball of a free kick match from shapes made in
 * code. Most makers follow one path: create an object under the court, set its layer, add
 * colliders, gather painted solids into one mesh, and add the behaviour last. Colliders and drawn
 * shapes are worked out from the same measures, so a change to one usually needs a look at the
 * other. The ball and the message come from the general factory instead and are then moved under
 * the court.
 */
#include "modes/free_kick/free_kick_gameplay_assets_factory.h"

#include "assets/characters/look.h"
#include "assets/procedural/football_goal.h"
#include "engine/core/numbers.h"
#include "engine/core/scene_object.h"
#include "engine/physics/collider.h"
#include "engine/render/particles.h"
#include "engine/render/solids.h"
#include "modes/free_kick/free_kick_props.h"
#include "modes/minigames/object_layers.h"
#include "presentation/aim/target_hit_visual.h"
#include "presentation/ball/ball_visual.h"
#include "presentation/gameplay_assets_factory.h"

namespace modes {

using assets::PaintNamed;
using core::Color;
using core::SceneObject;
using core::Vector3;
using render::Knob;
using render::Solids;

namespace {

// Call this after the last shape has been added, since it takes what the solids hold at that
// moment and makes one mesh of it, named after the object.
void AddPropMesh(SceneObject& object, Solids& solids) {
  object.Add<render::MeshFilter>(std::make_shared<render::Mesh>(solids.Take(object.name)));
  object.Add<render::MeshRenderer>(std::make_shared<render::Material>());
}

// The center is relative to the object, and the size is the full extent and not half of it. The
// box is returned so that callers can make it a trigger or change its surface.
physics::BoxCollider& AddBox(SceneObject& object, Vector3 center, Vector3 size) {
  auto& box = object.Add<physics::BoxCollider>();
  box.center = center;
  box.size = size;
  return box;
}

// Adds an upright board with round corners.
void AddBoard(Solids& solids, float size, float z, const render::Paint& paint) {
  // The knobs are set in by the corner radius so that the board ends exactly at its size: for a
  // size of 1, far is 0.34, and 0.34 + 0.16 gives 0.5 on each side. A size below 0.32 would make
  // the corners change places.
  constexpr float corner = 0.16f, thickness = 0.035f;
  const float far = size / 2 - corner;
  std::vector<Knob> corners;
  for (const float x : {-far, far})
    for (const float y : {-far, far})
      corners.push_back(
          {{x, y, z}, Vector3::Right * corner, Vector3::Up * corner, Vector3::Forward * thickness});
  solids.Hull(corners, paint, 6);
}

// Adds a full disc, which looks like a ring once a smaller one of another colour lies in front of
// it. Here z counts towards Vector3::Back, the opposite of AddBoard, where the front layers have a
// negative z.
void AddRing(Solids& solids, float z, float radius, const render::Paint& paint) {
  solids.Hull({Knob::Disc(Vector3::Back * z, Vector3::Back, radius),
               Knob::Disc(Vector3::Back * (z + 0.02f), Vector3::Back, radius)},
              paint, 7);
}

// Adds confetti that plays whenever its object is switched on.
render::ParticleSystem& AddConfetti(SceneObject& object, int count, float speed, Color color, Color other) {
  auto& bits = object.Add<render::ParticleSystem>();
  bits.looping = false;
  bits.duration = 0.4f;
  // With no steady rate and no looping, the burst is the whole effect.
  bits.rate = 0;
  bits.burst = count;
  bits.shape = render::ParticleSettings::Shape::Sphere;
  bits.radius = 0.4f;
  bits.lifetime = {0.8f, 1.6f};
  bits.speed = {speed * 0.4f, speed};
  bits.size = {0.12f, 0.26f};
  bits.spin = {-400, 400};
  bits.gravity = 6;
  bits.drag = 1.2f;
  bits.color = color;
  bits.otherColor = other;
  // The bits stay opaque for three quarters of their life and then fade: one that lives 1.6
  // seconds starts to fade at 1.2.
  bits.colorOverLife = core::Gradient({{0, Color::White}, {1, Color::White}}, {{0, 1}, {0.75f, 1}, {1, 0}});
  return bits;
}

// The mesh is built on the first call and shared by all footballs after that, so changing it for
// one ball would change it for the others.
std::shared_ptr<render::Mesh> FootballMesh() {
  static const auto mesh = [] {
    constexpr float radius = FreeKickBallSpin::Radius, golden = 1.618f;
    Solids solids;
    solids.Hull({Knob::Ball({}, radius)}, PaintNamed("white"), 8);
    for (int axis = 0; axis < 3; ++axis)
      for (const float a : {-1.f, 1.f})
        for (const float b : {-golden, golden}) {
          // The three axes and the two signs of a and b give twelve directions, the corners of an
          // icosahedron, which is where a football has its black patches.
          const Vector3 out = (axis == 0   ? Vector3{0, a, b}
                               : axis == 1 ? Vector3{a, b, 0}
                                           : Vector3{b, 0, a})
                                  .Normalized();
          // The patch starts inside the ball and ends outside it, so its rim shows cleanly. The
          // edge of the lower disc is about 0.985 radii from the centre, the root of 0.9² + 0.4²,
          // and that of the upper one about 1.05.
          solids.Hull({Knob::Disc(out * radius * 0.9f, out, radius * 0.4f),
                       Knob::Disc(out * radius * 1.01f, out, radius * 0.3f)},
                      PaintNamed("black"), 3);
        }
    return std::make_shared<render::Mesh>(solids.Take("Football"));
  }();
  return mesh;
}

}  // namespace

SceneObject& FreeKickGameplayAssetsFactory::Create(const char* name) const {
  return SceneObject::Create(name, _court.Get());
}

SceneObject& FreeKickGameplayAssetsFactory::CreateGoal(const FreeKickGoal& goal) const {
  constexpr float depth = assets::kFootballGoalDepth, thin = 0.04f, mouth = 0.2f;
  constexpr float slack = 0.45f;  // how far balls push the hanging nets outwards
  const Vector3 half{(goal.XMax - goal.XMin) / 2, goal.TopY / 2, 0};
  // Half the thickness is added so that the inner face, not the middle, of a side net lies at the
  // slack. For a goal 4 wide, x is 2 + 0.45 + 0.02 = 2.47, and the box reaches from 2.45 to 2.49.
  // The back net is placed in the same way behind the depth.
  const float x = half.x + slack + thin / 2, back = depth + slack + thin / 2;
  SceneObject& object = assets::CreateFootballGoal({2 * half.x, goal.TopY}, _court.Get());
  // The origin is the middle of the goal line on the ground, so the colliders below are placed
  // from there, with z growing into the goal.
  object.GetTransform().SetPosition({goal.XMin + half.x, 0, goal.Z});

  SceneObject& opening = SceneObject::Create("Mouth", &object.GetTransform());
  opening.layer = kObjectColliderLayer;
  // A trigger notices the ball without stopping it. It begins at the goal line and reaches 0.2
  // into the goal.
  AddBox(opening, {0, half.y, mouth / 2}, {2 * half.x, goal.TopY, mouth}).isTrigger = true;
  SceneObject& net = SceneObject::Create("NetColliders", &object.GetTransform());
  net.layer = kFreeKickNetLayer;
  // These are the back, the two sides and the roof. The front has no box, or the ball could not
  // get in.
  for (const auto& [center, size] : {std::pair(Vector3{0, half.y, back}, Vector3{2 * x, goal.TopY, thin}),
                                     {Vector3{-x, half.y, back / 2}, Vector3{thin, goal.TopY, back}},
                                     {Vector3{x, half.y, back / 2}, Vector3{thin, goal.TopY, back}},
                                     {Vector3{0, goal.TopY, back / 2}, Vector3{2 * x, thin, back}}}) {
    physics::BoxCollider& side = AddBox(net, center, size);
    // Without bounce and with much friction, the nets take the ball's speed instead of throwing it
    // back out.
    side.bounciness = 0;
    side.friction = 0.8f;
  }
  return object;
}

SceneObject& FreeKickGameplayAssetsFactory::CreateWall(const char* name, core::Vector2 size,
                                                       int players) const {
  constexpr float thickness = 0.3f, head = 0.17f;
  SceneObject& object = Create(name);
  object.layer = kFreeKickObstacleLayer;
  // One box covers the whole wall, so balls also hit the gaps between the players and beside their
  // heads. It is raised by half its height because the object's origin is on the ground.
  AddBox(object, Vector3::Up * (size.y / 2), {size.x, size.y, thickness});
  Solids solids;
  // The big wall gives each of its 4 players 0.65 of its 2.6 width, with centres at -0.975,
  // -0.325, 0.325 and 0.975. Its shoulders are at 2 - 0.442 = 1.558, and the neck slice 0.1 above
  // them just about meets the bottom of the head at 1.66.
  const float width = size.x / float(players), shoulders = size.y - 2.6f * head;
  solids.Box({0, 0.04f, 0}, {size.x, 0.08f, thickness}, PaintNamed("navy"));
  for (int i = 0; i < players; ++i) {
    const float x = width * (float(i) + 0.5f) - size.x / 2;
    const auto slice = [&](float y, float half) {
      return Knob::Disc({x, y, 0}, Vector3::Up, half, thickness / 2, Vector3::Right);
    };
    solids.Hull({slice(0.08f, width * 0.32f), slice(shoulders * 0.5f, width * 0.36f)}, PaintNamed("navy"), 5);
    solids.Hull({slice(shoulders * 0.5f, width * 0.38f), slice(shoulders, width * 0.48f),
                 slice(shoulders + 0.1f, width * 0.3f)},
                PaintNamed("coral"), 5);
    // The head's centre is one radius below the top, so the figure ends exactly where the collider
    // does.
    solids.Hull({Knob::Ball({x, size.y - head, 0}, head)}, PaintNamed("lemon"), 6);
  }
  AddPropMesh(object, solids);
  object.Add<FreeKickObstacleMovement>();
  return object;
}

SceneObject& FreeKickGameplayAssetsFactory::CreateFreeKickPropBigWall() const {
  return CreateWall("FK_Prop_BigWall", {2.6f, 2}, 4);
}
SceneObject& FreeKickGameplayAssetsFactory::CreateFreeKickPropSmallWall() const {
  return CreateWall("FK_Prop_SmallWall", {2, 1.3f}, 3);
}

// The frame is only drawn. The arm alone carries a collider and the obstacle layer, so balls fly
// through the poles and the rope and are stopped by the bob.
SceneObject& FreeKickGameplayAssetsFactory::CreateFreeKickPropPendulum() const {
  constexpr float height = 2.6f, reach = 2, bob = 0.3f, side = 0.9f, pole = 0.05f;
  SceneObject& object = Create("FK_Prop_Pendulo");
  Solids frame, swing;
  const std::array poles{Vector3{-side, 0, 0}, Vector3{-side, height, 0}, Vector3{side, height, 0},
                         Vector3{side, 0, 0}};
  frame.Tube(poles, pole, false, PaintNamed("steel"), 8);
  AddPropMesh(object, frame);

  SceneObject& arm = SceneObject::Create("Arm", &object.GetTransform());
  arm.layer = kFreeKickObstacleLayer;
  // The arm's origin is at the crossbar, so turning the arm swings the bob around that point.
  // Hanging straight down, the bob's lowest point is 2.6 - 2 - 0.3 = 0.3 above the ground.
  arm.GetTransform().SetLocalPosition(Vector3::Up * height);
  const std::array rope{Vector3{}, Vector3::Down * reach};
  swing.Tube(rope, pole * 0.6f, false, PaintNamed("white"), 6);
  swing.Hull({Knob::Ball(Vector3::Down * reach, bob)}, PaintNamed("red"), 7);
  AddPropMesh(arm, swing);
  auto& ball = arm.Add<physics::SphereCollider>();
  ball.center = Vector3::Down * reach;
  ball.radius = bob;
  object.Add<FreeKickObstacleMovement>().Arm = &arm.GetTransform();
  return object;
}

// A keeper's gloves on a board.
FreeKickGoalieSquare& FreeKickGameplayAssetsFactory::CreateFreeKickPropSquare() const {
  constexpr float size = FreeKickGoalieSquare::Size, thickness = 0.3f;
  SceneObject& object = Create("FK_Prop_Square");
  object.layer = kFreeKickObstacleLayer;
  // Unlike the walls, the square has its origin in its middle, so whoever places it must give the
  // height of its centre.
  AddBox(object, {}, {size, size, thickness});
  Solids solids;
  AddBoard(solids, size, 0, PaintNamed("black"));
  // The smaller board lies 0.03 further forward, which leaves the black one visible as a rim.
  AddBoard(solids, size * 0.9f, -0.03f, PaintNamed("lemon"));
  for (const float side : {-1.f, 1.f}) {
    const auto palm = [&](float x, float y, float radius) {
      // Multiplying x by the side mirrors every part, so one description draws both gloves.
      return Knob{{side * x, y, -0.1f}, Vector3::Right * radius, Vector3::Up * radius, Vector3::Back * 0.05f};
    };
    solids.Hull({palm(0.2f, -0.2f, 0.1f), palm(0.22f, 0, 0.15f)}, PaintNamed("coral"), 5);
    for (int finger = 0; finger < 4; ++finger) {
      const float x = 0.1f + 0.08f * float(finger);
      // The fingers stand 0.08 apart and the middle two are longer: their tips reach 0.255, those
      // of the outer two 0.225.
      solids.Hull(
          {palm(x, 0.04f, 0.045f), palm(x + 0.01f, 0.27f - 0.03f * std::abs(float(finger) - 1.5f), 0.045f)},
          PaintNamed("white"), 4);
    }
    solids.Hull({palm(0.12f, -0.06f, 0.05f), palm(0.02f, 0.04f, 0.045f)}, PaintNamed("white"), 4);
  }
  AddPropMesh(object, solids);
  return object.Add<FreeKickGoalieSquare>();
}

FreeKickMovingTarget& FreeKickGameplayAssetsFactory::CreateFreeKickPropTarget() const {
  constexpr float size = FreeKickMovingTarget::Size, thickness = 0.2f;
  SceneObject& object = Create("FK_Prop_Target");
  object.layer = kFreeKickTargetLayer;
  physics::BoxCollider& hit = AddBox(object, {}, {size, size, thickness});
  // The ball passes through the target and is noticed, rather than bouncing off.
  hit.isTrigger = true;
  Solids solids;
  AddBoard(solids, size, 0, PaintNamed("white"));
  // Each disc is smaller than the last and starts where that one ends, 0.02 further forward, so
  // none hides the next. The first two leave a red band 0.12 wide.
  AddRing(solids, 0.04f, 0.44f, PaintNamed("red"));
  AddRing(solids, 0.06f, 0.32f, PaintNamed("white"));
  AddRing(solids, 0.08f, 0.2f, PaintNamed("red"));
  AddRing(solids, 0.1f, 0.09f, PaintNamed("lemon"));
  AddPropMesh(object, solids);
  auto& target = object.Add<FreeKickMovingTarget>();
  target.TargetCollider = &hit;
  return target;
}

SceneObject& FreeKickGameplayAssetsFactory::CreateGoalVFX() const {
  SceneObject& object = Create("VFX_KickOff_Goal");
  AddConfetti(object, 60, 7, {1, 1, 1}, {0.35f, 0.8f, 1});
  return object;
}

SceneObject& FreeKickGameplayAssetsFactory::CreateGoalBonusVFX() const {
  SceneObject& object = Create("VFX_KickOff_GoalBonus");
  AddConfetti(object, 90, 9, {1, 0.85f, 0.2f}, {1, 0.45f, 0.2f});
  // The second burst needs an object of its own for its separate settings. As a child it is
  // switched on together with the first.
  AddConfetti(SceneObject::Create("Stars", &object.GetTransform()), 50, 11, {1, 1, 1}, {0.4f, 1, 0.5f});
  return object;
}

SceneObject& FreeKickGameplayAssetsFactory::CreateTargetHitVFX() const {
  SceneObject& object = Create("VFX_FreeKick_TargetHitB");
  // Replaces the usual 6, so these bits fall faster.
  AddConfetti(object, 34, 5, {1, 0.25f, 0.2f}, {1, 1, 1}).gravity = 9;
  return object;
}

// Takes the ball's own mesh away and hangs a football below it. The spin gets this child and not
// the ball itself. Dress a ball once only, because each call adds another football.
void FreeKickGameplayAssetsFactory::DressAsFootball(presentation::BallVisual& ball) {
  ball.GetObject().Get<render::MeshFilter>()->SetSharedMesh(nullptr);
  SceneObject& football = SceneObject::Create("Football", &ball.GetTransform());
  football.Add<render::MeshFilter>(FootballMesh());
  football.Add<render::MeshRenderer>(std::make_shared<render::Material>());
  ball.GetObject().Add<FreeKickBallSpin>().SpinTarget = &football.GetTransform();
}

SceneObject& FreeKickGameplayAssetsFactory::CreateFreeKickBallVisual() const {
  SceneObject& object = presentation::GameplayAssetsFactory().CreateBallVisual();
  object.GetTransform().SetParent(_court.Get());
  DressAsFootball(*object.Get<presentation::BallVisual>());
  return object;
}

SceneObject& FreeKickGameplayAssetsFactory::CreateFreeKickBallPhysics() const {
  SceneObject& object = presentation::GameplayAssetsFactory().CreateBallPhysics();
  object.GetTransform().SetParent(_court.Get());
  object.layer = kFreeKickFakeBallLayer;
  // The same radius as the drawn football, so that the ball touches things where it seems to.
  object.Get<physics::SphereCollider>()->radius = FreeKickBallSpin::Radius;
  return object;
}

presentation::TargetHitVisual& FreeKickGameplayAssetsFactory::CreateMessage() const {
  presentation::TargetHitVisual& message = presentation::GameplayAssetsFactory().CreateTargetHitVisual();
  message.GetTransform().SetParent(_court.Get());
  return message;
}

}  // namespace modes
