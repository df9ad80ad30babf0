/*
 * Builds a small animated official from a skinned body, a rigid chair and a controller with three
 * looping clips. Still records each stance as a clip, and the controller chooses between them by
 * two parameters. RefereeBody models the body around the joints of the bind pose, and Bind then
 * ties it to that same pose. CreateLineReferee joins the pieces: meshes, material and controller
 * are built on first use and shared from then on, while joints and scene objects are made anew for
 * each call.
 */
#include "assets/characters/line_referee.h"

#include "assets/characters/character.h"
#include "assets/characters/figure.h"
#include "assets/characters/motions.h"
#include "engine/animation/animator.h"
#include "engine/render/renderer.h"

namespace assets {

using core::SceneObject;
using core::Vector3;
using render::Knob;

namespace {

// Height of the seat. The sitting stance and the chair both derive from it, so they move together:
// at 0.52 the hips are at 0.63, the hands at 0.74 and the backrest is centred at 0.86.
constexpr float kSeat = 0.52f;

const Stance kSitting{.hips = {0, kSeat + 0.11f, 0},
                      .chest = {0, kSeat + 0.54f, 0.01f},
                      .feet = {{{{-0.13f, 0, 0.42f}, -6, 0}, {{0.13f, 0, 0.42f}, 6, 0}}},
                      .hands = {{{-0.14f, kSeat + 0.22f, 0.34f}, {0.14f, kSeat + 0.22f, 0.34f}}}};
// The feet keep the z of the sitting stance, 0.42, and the hips move forward above them. A blend
// between the two therefore rises over nearly fixed feet instead of sliding.
const Stance kStanding{.hips = {0, 0.872f, 0.42f},
                       .chest = {0, 1.275f, 0.42f},
                       .feet = {{{{-0.15f, 0, 0.42f}, -10, 0}, {{0.15f, 0, 0.42f}, 10, 0}}},
                       .hands = {{{-0.10f, 0.93f, 0.58f}, {0.10f, 0.93f, 0.58f}}}};
// Copies kStanding while the globals of this file are initialised from top to bottom, so it has to
// stay below it.
const Stance kCallingOut = [] {
  Stance stance = kStanding;
  stance.hands = {{{-0.34f, 0.89f, 0.45f}, {0.42f, 1.76f, 0.46f}}};
  stance.elbows[1] = {1, 0.2f, -0.2f};
  stance.smile = 0;
  return stance;
}();

// Breathes, and looks around a little.
std::shared_ptr<animation::Clip> Still(std::string name, const Stance& stance) {
  // Both sines must complete whole cycles in this time, or the loop would jump at its end. The
  // head turns once, reaching 16 at 1.5 s, and the chest rises three times, first at 0.5 s.
  constexpr float seconds = 6;
  return RecordMovement(std::move(name), seconds, true, [&](float time) {
    const float wave = std::sin(time / seconds * 2 * core::kPi);
    Stance now = stance;
    now.chest.y += 0.006f * std::sin(time / seconds * 6 * core::kPi);
    now.headTurn += 16 * wave;
    now.headPitch += 4;
    return now;
  });
}

std::shared_ptr<const animation::Controller> Movements() {
  static const auto controller = [] {
    auto made = std::make_shared<animation::Controller>();
    made->name = "LineReferee";
    made->parameters = {{"Standing"}, {"RaiseHand"}};
    animation::ControllerLayer layer{.name = "Base"};
    layer.states = {{.name = "Sit", .motion = Still("Sit", kSitting)},
                    {.name = "Stand", .motion = Still("Stand", kStanding)},
                    {.name = "CallOut", .motion = Still("CallOut", kCallingOut)}};
    // Ordered from the strictest condition to none, because with both parameters set all three
    // entries apply. RaiseHand without Standing meets only the last one, so a seated referee
    // doesn't call out.
    layer.fromAny = {{"CallOut", {{"Standing"}, {"RaiseHand"}}, 0.22f},
                     {"Stand", {{"Standing"}}, 0.4f},
                     {"Sit", {}, 0.5f}};
    made->layers.push_back(std::move(layer));
    return made;
  }();
  return controller;
}

// Only seen from afar, so it has far fewer vertices than a player.
render::Mesh RefereeBody() {
  const Skeleton& pose = BindPose();
  const auto at = [&](Joint joint) { return pose[size_t(joint)].position; };
  render::Solids solids;
  // Chooses the bone for the solids added after it, so it has to be called before the first hull
  // of each body part.
  const auto on = [&](Joint joint) { solids.SetBone(uint8_t(joint)); };
  // PaintNamed returns by value; binding the results to const references keeps them alive until
  // the function ends.
  const auto &shirt = PaintNamed("sky"), &trousers = PaintNamed("navy"), &skin = PaintNamed("skin2"),
             &cap = PaintNamed("white"), &shoes = PaintNamed("black");

  on(Joint::Hips);
  solids.Hull({Knob::Ball(at(Joint::LeftUpperLeg), 0.1f), Knob::Ball(at(Joint::RightUpperLeg), 0.1f),
               Knob::Ball(at(Joint::Hips) + Vector3::Up * 0.08f, 0.13f)},
              trousers, 3);
  on(Joint::Spine2);
  // The shoulder balls are drawn inwards by 12% of the shoulder width. The lowest ball, with
  // radius 0.155, encloses the one of 0.13 at the top of the trousers, so no gap shows at the
  // waist.
  solids.Hull({Knob::Ball(Lerp(at(Joint::LeftUpperArm), at(Joint::RightUpperArm), 0.12f), 0.09f),
               Knob::Ball(Lerp(at(Joint::RightUpperArm), at(Joint::LeftUpperArm), 0.12f), 0.09f),
               Knob::Ball(at(Joint::Hips) + Vector3::Up * 0.09f, 0.155f)},
              shirt, 3);
  for (const bool right : {false, true}) {
    // The loop is written with left joints only; this maps them to the right side on the second
    // pass.
    const auto own = [&](Joint left) { return right ? RightOf(left) : left; };
    const Vector3 knee = at(own(Joint::LeftLowerLeg)), ankle = at(own(Joint::LeftFoot));
    on(own(Joint::LeftUpperLeg));
    // Thigh and shin both end in the same ball of 0.08 around the knee. As it is centred on the
    // joint, the leg stays closed when it bends.
    solids.Hull({Knob::Ball(at(own(Joint::LeftUpperLeg)), 0.1f), Knob::Ball(knee, 0.08f)}, trousers, 3);
    on(own(Joint::LeftLowerLeg));
    solids.Hull({Knob::Ball(knee, 0.08f), Knob::Ball(ankle, 0.06f)}, trousers, 3);
    on(own(Joint::LeftFoot));
    // The offset is in the foot's own axes, so it needs the rotation of the bind pose to point
    // where the foot points.
    const Vector3 toes = pose[size_t(own(Joint::LeftFoot))].rotation * Vector3{0, -0.02f, 0.13f};
    solids.Hull({Knob::Ball(ankle, 0.06f), Knob::Ball(ankle + toes, 0.05f)}, shoes, 2);

    const Vector3 elbow = at(own(Joint::LeftLowerArm)), hand = at(own(Joint::LeftHand));
    on(own(Joint::LeftUpperArm));
    solids.Hull({Knob::Ball(at(own(Joint::LeftUpperArm)), 0.08f), Knob::Ball(elbow, 0.065f)}, shirt, 3);
    on(own(Joint::LeftLowerArm));
    solids.Hull({Knob::Ball(elbow, 0.052f), Knob::Ball(hand, 0.052f)}, skin, 3);
  }
  on(Joint::Head);
  const Vector3 head = at(Joint::Head);
  solids.Hull({Knob::Ball(head, 0.18f), Knob::Ball(head + Vector3{0, -0.05f, 0.02f}, 0.15f)}, skin, 4);
  solids.Hull({Knob::Ball(head + Vector3{0, 0.06f, -0.02f}, 0.185f)}, cap, 4);
  solids.Hull({Knob::Disc(head + Vector3{0, 0.04f, 0.17f}, Vector3::Up, 0.15f, 0.1f, Vector3::Right)}, shirt,
              2);
  // The face is needed when a camera films a winner right beside the referee.
  render::Paint ink = PaintNamed("black");
  // Changes a copy, so the named paint keeps its line.
  ink.line.a = 0;
  // A parabola: the corners at x = ±1 lie at -0.073 and the middle at -0.095, which bends the
  // mouth upwards. The corners also recede by 0.006 to follow the round head.
  std::vector<Vector3> smile;
  for (const float x : {-1.f, -0.5f, 0.f, 0.5f, 1.f})
    smile.push_back(head + Vector3{0.055f * x, 0.022f * x * x - 0.095f, 0.166f - 0.006f * x * x});
  solids.Tube(smile, 0.008f, false, ink, 3);
  for (const float x : {-0.066f, 0.066f})
    solids.Hull({Knob{head + Vector3{x, -0.02f, 0.163f}, {0.022f, 0, 0}, {0, 0.032f, 0}, {0, 0, 0.015f}}},
                ink, 3);

  render::Mesh mesh = solids.Take("LineReferee");
  Bind(mesh);
  return mesh;
}

render::Mesh Chair() {
  const auto &steel = PaintNamed("steel"), &white = PaintNamed("white");
  render::Solids solids;
  // The legs reach slightly below the ground and up into the seat plate, which hides their rounded
  // ends.
  for (const float x : {-0.24f, 0.24f})
    for (const float z : {-0.2f, 0.2f})
      solids.Hull({Knob::Ball({x, 0.02f, z}, 0.03f), Knob::Ball({x, kSeat - 0.04f, z}, 0.03f)}, steel, 1);
  solids.Box({0, kSeat - 0.02f, 0}, {0.62f, 0.07f, 0.54f}, white);
  solids.Box({0, kSeat + 0.34f, -0.27f}, {0.6f, 0.38f, 0.06f}, white);
  return solids.Take("Chair");
}

}  // namespace

SceneObject& CreateLineReferee(core::Transform* parent) {
  static const auto figure = std::make_shared<render::Mesh>(RefereeBody());
  static const auto chair = std::make_shared<render::Mesh>(Chair());
  static const auto material = std::make_shared<render::Material>();
  SceneObject& referee = SceneObject::Create("LineReferee", parent);
  const Joints joints = CreateJoints(referee.GetTransform());
  // The animator belongs on whatever object CreateJoints put above the hips, so it is reached
  // through them.
  joints[size_t(Joint::Hips)]->Parent()->GetObject().Add<animation::Animator>(Movements());

  auto& skin = SceneObject::Create("Body", &referee.GetTransform()).Add<render::SkinnedMeshRenderer>();
  skin.sharedMesh = figure;
  skin.localBounds = core::Bounds{{}, {1.2f, 1.2f, 1.2f}};
  // RefereeBody stored each Joint's number as the bone index, so the bones have to be listed in
  // the order of Joint.
  skin.bones.assign(joints.begin(), joints.end());
  skin.rootBone = joints[size_t(Joint::Hips)];
  skin.SetSharedMaterial(material);

  SceneObject& seat = SceneObject::Create("Chair", &referee.GetTransform());
  seat.Add<render::MeshFilter>(chair);
  seat.Add<render::MeshRenderer>(material);
  return referee;
}

}  // namespace assets
