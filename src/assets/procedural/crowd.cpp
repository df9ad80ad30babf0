/*
 * Draws crowds as instances of one figure, which the vertex shader moves without a skeleton. Small
 * functions give a Gesture for each moment of a movement, Moved applies it to the figure's
 * vertices, and Sheet bakes the results into one texture for all crowds. Crowd::Movement packs a
 * start, a pace and a range of frames into the numbers from which the shader finds the two frames
 * to blend. Seat stores the spectators with their bounds, and Draw streams those in view.
 */
#include "assets/procedural/crowd.h"

#include "engine/core/scene_object.h"
#include "engine/render/effects.h"
#include "engine/render/frustum.h"
#include "engine/render/recorder.h"
#include "engine/render/solids.h"

namespace assets {

using core::Vector3;
using render::Input;
using render::Knob;

namespace {

// A spectator's pose at one moment, relative to the middle of the chest, looking along −z.
struct Gesture {
  float rise = 0;                // of the chest, while the hips stay on the seat
  float lean = 0, forward = 0;   // of the shoulders, in metres
  float headTurn = 0, nod = 0;   // degrees
  std::array<Vector3, 2> hands;  // left and right as seen from the court
};

// The hands at rest. Figure models the arms in this pose and Moved shifts them by the difference
// from it, so a gesture whose hands are kLap leaves the arms as modelled.
constexpr std::array<Vector3, 2> kLap{{{-0.13f, -0.30f, -0.06f}, {0.13f, -0.30f, -0.06f}}};
constexpr std::array<Vector3, 2> kShoulders{{{-0.22f, 0.08f, 0}, {0.22f, 0.08f, 0}}};
constexpr float kHips = -0.4f;

float Wave(float rounds) { return std::sin(rounds * 2 * core::kPi); }

// 1 between two moments and 0 outside, with smooth changes.
float Once(float time, float from, float to) {
  // Both changes lie inside the interval: Once(t, 5, 6.6f) reaches 1 at 5.35 and leaves it at
  // 6.25. An interval shorter than 0.7 s would never get to 1.
  constexpr float change = 0.35f;  // seconds
  return core::SmoothStep(0, 1, std::min(time - from, to - time) / change);
}

std::array<Vector3, 2> Clapping(float rounds, float height) {
  // Half a wave without its sign makes one clap for each round. Each hand moves between 3 and 19
  // cm from the middle.
  const float apart = 0.03f + 0.16f * std::abs(Wave(rounds / 2));
  return {{{-apart, height, -0.32f}, {apart, height, -0.32f}}};
}

std::array<Vector3, 2> Between(const std::array<Vector3, 2>& a, const std::array<Vector3, 2>& b, float t) {
  return {Lerp(a[0], b[0], t), Lerp(a[1], b[1], t)};
}

struct Movement {
  float seconds;
  int frames;
  Gesture (*at)(float time);  // in seconds; begins and ends alike
};

// Callers choose a movement by its position here, so keep the order. Waves need whole rounds
// within the movement's seconds, or the figure jumps when it repeats. The clapping movements have
// 24 frames a second, which gives each of their four claps a second six frames.
const std::array<Movement, Crowd::MovementCount> kMovements{{
    {4, 16,
     [](float t) {  // Idle
       return Gesture{.rise = 0.012f * Wave(t / 2),
                      .lean = 0.02f * Wave(t / 4),
                      .headTurn = 14 * Wave(t / 4),
                      .hands = kLap};
     }},
    {12, 72,
     [](float t) {  // Idle2: now and then both arms go up
       // The shake is multiplied by the cheer, so it vanishes while the arms are down. The head
       // does the opposite and stops turning during the cheer.
       const float cheer = Once(t, 5, 6.6f), shake = 0.05f * Wave(t * 1.5f) * cheer;
       return Gesture{.rise = 0.01f * Wave(t / 3) + 0.1f * cheer,
                      .lean = 0.035f * Wave(t / 6) + shake,
                      .headTurn = 22 * Wave(t / 12) * (1 - cheer),
                      .hands = Between(kLap, {{{-0.31f, 0.62f, -0.05f}, {0.31f, 0.62f, -0.05f}}}, cheer)};
     }},
    {3, 72,
     [](float t) {  // ClappingSit
       const float up = Once(t, 0, 3);
       return Gesture{
           .rise = 0.03f * up, .lean = 0.02f * Wave(t), .hands = Between(kLap, Clapping(t * 4, 0.06f), up)};
     }},
    {4, 96,
     [](float t) {  // ClappingStand
       const float up = Once(t, 0, 4);
       return Gesture{.rise = up * (0.3f + 0.05f * std::abs(Wave(t))),
                      .lean = 0.03f * Wave(t / 2),
                      .hands = Between(kLap, Clapping(t * 4, 0.36f), up)};
     }},
    {4, 16,
     [](float t) {  // Leaning
       const float far = Once(t, 0, 4);
       return Gesture{.lean = 0.16f * far, .forward = 0.12f * far, .headTurn = -20 * far, .hands = kLap};
     }},
    {4, 24,
     [](float t) {  // Watching the ball fly
       return Gesture{.forward = 0.08f, .headTurn = 38 * Wave(t / 4), .nod = 6, .hands = kLap};
     }},
    {1, 12,
     [](float t) {  // Walking
       const float swing = 0.2f * Wave(t);
       return Gesture{.rise = 0.3f + 0.03f * std::abs(Wave(t)),
                      .hands = {{{-0.27f, -0.28f, swing}, {0.27f, -0.28f, -swing}}}};
     }},
    {1, 12,
     [](float t) {  // WalkingPhone
       return Gesture{.rise = 0.3f + 0.03f * std::abs(Wave(t)),
                      .nod = 18,
                      .hands = {{{-0.27f, -0.28f, 0.2f * Wave(t)}, {0.1f, 0.04f, -0.3f}}}};
     }},
}};

// Figure stores these numbers as bones, and Moved reads them back to choose how a vertex moves.
enum Part : uint8_t { Torso, Head, LeftArm, RightArm };

// The colours mark where a spectator's own colours go: red for the shirt, green for the skin, blue for the
// hair.
render::Mesh Figure() {
  const auto paint = [](core::Color color) { return render::Paint{color, color, {}}; };
  const auto shirt = paint({1, 0, 0}), skin = paint({0, 1, 0}), hair = paint({0, 0, 1});
  render::Solids solids;
  solids.SetBone(Torso);
  solids.Hull({Knob::Ball({-0.16f, 0.05f, 0}, 0.13f), Knob::Ball({0.16f, 0.05f, 0}, 0.13f),
               Knob::Ball({0, kHips, 0}, 0.26f)},
              shirt, 2);
  solids.SetBone(Head);
  solids.Hull({Knob::Ball({0, 0.36f, 0}, 0.2f)}, skin, 2);
  solids.Hull({Knob::Ball({0, 0.44f, 0.05f}, 0.2f)}, hair, 2);
  for (const int side : {0, 1}) {
    solids.SetBone(side ? RightArm : LeftArm);
    solids.Hull({Knob::Ball(kShoulders[size_t(side)], 0.07f), Knob::Ball(kLap[size_t(side)], 0.055f)}, skin,
                1);
  }
  return solids.Take("Spectator");
}

// Takes a vertex from the resting figure to its place in a gesture. For the torso, the share falls
// from 1 at the chest's middle to 0 at the hips, 0.4 m below: a vertex at -0.2 moves half as far
// as the chest. The head moves with the chest and turns about the neck.
Vector3 Moved(Vector3 place, Part part, const Gesture& gesture) {
  // The chest moves fully, lower parts less and less.
  const float share = core::Clamp01((place.y - kHips) / -kHips);
  const Vector3 chest{gesture.lean, gesture.rise, -gesture.forward};
  if (part == Torso) return place + chest * share;
  if (part == Head) {
    const Vector3 neck{0, 0.2f, 0};
    return neck + chest + core::Quaternion::Euler(-gesture.nod, gesture.headTurn, 0) * (place - neck);
  }
  const auto side = size_t(part == RightArm);
  const Vector3 shoulder = kShoulders[side], arm = kLap[side] - shoulder;
  // 0 at the shoulder and 1 at the hand, along the resting arm. The hand thus ends at the
  // gesture's place plus the chest's shift, and the arm stretches rather than bends.
  const float along = core::Clamp01(Dot(place - shoulder, arm) / arm.SqrMagnitude());
  return place + chest + (gesture.hands[side] - kLap[side]) * along;
}

struct Sheet {
  std::shared_ptr<render::Mesh> mesh = std::make_shared<render::Mesh>(Figure());
  std::shared_ptr<render::Material> material;
  std::array<int, Crowd::MovementCount> firstFrames{};

  // The positions of the figure's vertices in each frame. Each movement's first frame is repeated after its
  // last, so that the shader can always blend two neighbours.
  Sheet() {
    // Takes the part numbers out and leaves the mesh without bones, since the shader reads
    // finished positions from the texture.
    const std::vector<render::BoneWeights> parts = std::exchange(mesh->bones, {});
    std::vector<core::Vector4> places;
    for (size_t i = 0; i < kMovements.size(); ++i) {
      const Movement& movement = kMovements[i];
      firstFrames[i] = int(places.size() / mesh->vertices.size());
      // With the repeated frame, Idle takes 17 frames, so Idle2 starts at 17 and ClappingSit at 17
      // + 73 = 90. The shader looks up frame * _VertexCount + vertex, which fixes the order of
      // these loops.
      for (int frame = 0; frame <= movement.frames; ++frame) {
        const Gesture gesture = movement.at(movement.seconds * float(frame) / float(movement.frames));
        for (size_t vertex = 0; vertex < parts.size(); ++vertex) {
          const Vector3 at = Moved(mesh->vertices[vertex], Part(parts[vertex].bones[0]), gesture);
          places.push_back({at.x, at.y, at.z, 0});
        }
      }
    }
    material = std::make_shared<render::Material>(Look());
    material->name = "Crowd";
    material->SetTexture("_Movements", render::PackVectors(places));
    material->SetInt("_VertexCount", int32_t(parts.size()));
  }

  static const Sheet& Get() {
    static const Sheet sheet;
    return sheet;
  }

  static const render::Look& Look() {
    // The second list describes a Spectator as Draw streams it, so it must follow that struct's
    // order and types. The shader plays `own` if it has a pace, has begun, and either loops or is
    // in its first round; otherwise it plays `idle`. Idle, 1.1 s after its start, is at 1.1 / 4 *
    // 16 = 4.4, a blend of frames 4 and 5.
    static const render::Look look("Crowd",
                                   {{Input::Float3, "position"},
                                    {Input::Color, "normal"},
                                    {Input::Color, "outward"},
                                    {Input::Float2, "place"},
                                    {Input::Color, "covers"},
                                    {Input::Color, "shadeColor"},
                                    {Input::Color, "lineColor"}},
                                   {{Input::Float3, "seat"},
                                    {Input::Float4, "idle"},
                                    {Input::Float4, "own"},
                                    {Input::Float, "ownLoops"},
                                    {Input::Color, "shirt"},
                                    {Input::Color, "skin"},
                                    {Input::Color, "hair"},
                                    {Input::Float4, "light"}},
                                   {"_Movements"}, {{"_VertexCount", {}}, {"_World", {}, 3}},
                                   R"(
VARYING vec3 color;
#ifdef VERTEX
vec3 PlaceIn(float frame) { return Fetch(_Movements, int(frame) * int(_VertexCount.x) + gl_VertexID).xyz; }
void main() {
  float ownRounds = (time.x - own.x) * own.y;
  bool isOwn = own.y > 0.0 && ownRounds >= 0.0 && (ownLoops > 0.0 || ownRounds < 1.0);
  vec4 plays = isOwn ? own : idle;
  float at = fract((time.x - plays.x) * plays.y) * plays.w, frame = floor(at);
  vec3 moved = mix(PlaceIn(plays.z + frame), PlaceIn(plays.z + frame + 1.0), at - frame);

  vec3 lit = shirt.rgb * covers.r + skin.rgb * covers.g + hair.rgb * covers.b;
  vec3 shade = mix(lit, vec3(0.078, 0.188, 0.435), 0.1 + 0.25 * covers.r);
  vec3 facing = normal.xyz * 2.0 - 1.0;
  facing = vec3(dot(_World[0].xyz, facing), dot(_World[1].xyz, facing), dot(_World[2].xyz, facing));
  float sunlit = smoothstep(-0.22, 0.62, dot(facing, sun.xyz));
  color = mix(shade, lit, sunlit) * light.rgb;
  vec4 stands = vec4(seat + moved, 1.0);
  gl_Position = viewProjection * vec4(dot(_World[0], stands), dot(_World[1], stands), dot(_World[2], stands), 1.0);
}
#else
void main() { result = vec4(color, 1.0); }
#endif
)");
    return look;
  }
};

}  // namespace

core::Bounds Crowd::WorldBounds() const {
  return render::Transformed(_bounds, GetTransform().LocalToWorld());
}

float Crowd::Duration(size_t movement) { return kMovements.at(movement).seconds; }

// Movement 1 gives a pace of 1 / 12 rounds a second, first frame 17 and 72 frames. Duration is
// evaluated before the unchecked indices, and its at() throws for a number outside the table.
CrowdMovement Crowd::Movement(size_t movement, float start) {
  return {start, 1 / Duration(movement), float(Sheet::Get().firstFrames[movement]),
          float(kMovements[movement].frames)};
}

void Crowd::Seat(std::vector<Spectator> spectators) {
  _spectators = std::move(spectators);
  _bounds = {};
  // Starts the box at a real place, so that it doesn't take in the centre of the default bounds as
  // well.
  if (!_spectators.empty()) _bounds.center = _spectators.front().place;
  for (const Spectator& one : _spectators) _bounds.Encapsulate(one.place);
  // The places are points in the chest, so the box grows by a metre each way to hold the bodies.
  _bounds.extents += Vector3::One;
}

void Crowd::Draw(render::Recorder& recorder) const {
  if (_spectators.empty()) return;
  const render::Mesh& mesh = *Sheet::Get().mesh;
  _world.SetVectors("_World", render::InstanceRecord(GetTransform().LocalToWorld()).rows);
  const render::Values* world = &_world;
  // Most spectators are outside the picture. Without a graphics card, they would cost as much as the visible
  // ones.
  constexpr Vector3 reach{1, 2, 1};
  // Including the crowd's transform puts the frustum into local coordinates, so the stored places
  // can be tested without being transformed one by one.
  const render::Frustum view(recorder.View().viewProjection * GetTransform().LocalToWorld());
  // Kept between calls to reuse its memory. All crowds share it, so two Draw calls must not
  // overlap.
  static std::vector<Spectator> seen;
  seen.clear();
  std::ranges::copy_if(_spectators, std::back_inserter(seen), [&](const Spectator& one) {
    return view.Sees({one.place, reach});
  });
  if (seen.empty()) return;
  recorder.Add(*Sheet::Get().material, {&world, 1}, false, sortingOrder, WorldBounds().center,
               {.geometry = &mesh.Packed(),
                .count = uint32_t(mesh.Triangles().size()),
                .instances = recorder.List().Stream(std::span(seen)),
                .instanceCount = uint32_t(seen.size())});
}

}  // namespace assets
