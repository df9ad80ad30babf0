/*
 * Generates the characters' animation clips from code instead of loading them. A movement is a
 * function from time to a Stance: Through blends key poses, Step computes a running or walking
 * stride, and Idle sways around one pose. RecordMovement samples such a function, solves each
 * stance into a skeleton and stores the joints in a clip. MotionMaker names the clips, adds events
 * and curves, and appends them to the list of a Motions object, of which one exists for each hand.
 * The lengths and contact times of strokes and serve come from gameplay/players.json, so the clips
 * agree with those values.
 */
#include "assets/characters/motions.h"

#include "assets/characters/key_poses.h"
#include "engine/core/error.h"
#include "engine/core/folders.h"
#include "engine/core/json.h"

namespace assets {

using animation::Clip;
using animation::JointPose;
using core::Curve;
using core::Vector3;

namespace {

// A full circle in radians: the sine of x * Turn makes one cycle as x goes from 0 to 1.
constexpr float Turn = 2 * core::kPi;
constexpr float FrameRate = 60;

// Through needs at least two keys, with strictly rising times, as it divides by the time between
// neighbours.
struct Key {
  float time;
  Stance stance;
};

// Moves through the keys in smooth arcs. A value that changes direction stops there, so planted feet stay
// planted.
Movement Through(std::vector<Key> keys) {
  // Treats a stance as a plain row of floats, so that new members are blended without extra code.
  // This holds only while Stance consists of nothing but floats; an integer or flag would be
  // blended as if its bits were a float.
  constexpr size_t Count = sizeof(Stance) / sizeof(float);
  using Floats = std::array<float, Count>;
  // The slopes start as zeros and the loop below skips the first and last key, so every movement
  // begins and ends at rest. A loop whose first and last stance are equal therefore closes without
  // a jerk.
  std::vector<Floats> values, slopes(keys.size());
  for (const Key& key : keys) values.push_back(std::bit_cast<Floats>(key.stance));
  for (size_t i = 1; i + 1 < keys.size(); ++i)
    for (size_t k = 0; k < Count; ++k) {
      const float before = (values[i][k] - values[i - 1][k]) / (keys[i].time - keys[i - 1].time);
      const float after = (values[i + 1][k] - values[i][k]) / (keys[i + 1].time - keys[i].time);
      // The harmonic mean stays near the smaller slope: 2 before and 6 after give 3, not 4. This
      // keeps the curve from overshooting a key. The test also covers two zero slopes, which would
      // otherwise divide zero by zero.
      slopes[i][k] = before * after <= 0 ? 0 : 2 * before * after / (before + after);
    }
  // Owns copies of all it needs, as it is called after Through has returned.
  return [=, keys = std::move(keys)](float time) {
    // Finds the key that ends the current span. With keys at 0, 0.3 and 0.55, a time of 0.4 gives
    // i = 2, a span of 0.25 and t = 0.4. Times outside the keys are clamped, which holds the first
    // or last stance.
    size_t i = 1;
    while (i + 1 < keys.size() && keys[i].time < time) ++i;
    const float span = keys[i].time - keys[i - 1].time, t = core::Clamp01((time - keys[i - 1].time) / span);
    const float t2 = t * t, t3 = t2 * t;
    Floats now;
    // A cubic Hermite curve. The slopes are per second while t runs from 0 to 1, so they are
    // multiplied by the span.
    for (size_t k = 0; k < Count; ++k)
      now[k] = values[i - 1][k] * (2 * t3 - 3 * t2 + 1) + slopes[i - 1][k] * span * (t3 - 2 * t2 + t) +
               values[i][k] * (3 * t2 - 2 * t3) + slopes[i][k] * span * (t3 - t2);
    return std::bit_cast<Stance>(now);
  };
}

// Moves the trunk and the hands while the feet stay, to shift the weight or to breathe.
void Shift(Stance& s, Vector3 hips, Vector3 chest) {
  // The chest's shift is relative to the hips, and the hands follow the chest. Hips and chest each
  // given -0.05 thus lower the chest and hands by 0.10.
  s.hips += hips;
  s.chest += hips + chest;
  for (Vector3& hand : s.hands) hand += hips + chest;
}

// The defaults describe a run: each foot stands for 0.36 of a stride, which leaves 0.28 with both
// in the air. Above 0.5, as in the forward walk with 0.55, the feet stand together for a while.
struct Gait {
  float direction = 0;  // degrees to the right of where the body faces
  float stride = Motions::Stride;
  float contact = 0.36f;  // share of a stride for which each foot stands
  float lift = 0.20f, height = 0.79f, bounce = 0.035f, lean = 0.10f, width = 0.09f;
  float arms = 0.20f;  // how far the hands swing
  float look = 0;      // degrees to the right: trunk and head turn there
};

// One stride, `phase` from 0 to 1: the left foot lands at 0, the right one at a half.
Stance Step(const Gait& gait, float phase) {
  const float angle = gait.direction * core::kDegreesToRadians;
  // A unit vector along the ground: 0 degrees is forward (z), 90 is to the right (x).
  const Vector3 way{std::sin(angle), 0, std::cos(angle)};
  Stance s = key::Ready;
  const float beat = std::cos(phase * 2 * Turn);  // twice a stride
  // The hips are lowest when phase * 2 equals contact, the middle of each foot's stand. In a run
  // this is 0.79 - 0.035 = 0.755 at phase 0.18 and again at 0.68; in mid-flight, at 0.43, they
  // reach 0.825.
  s.hips = {0, gait.height - gait.bounce * std::cos((phase * 2 - gait.contact) * Turn), 0};
  s.chest = s.hips + Vector3{0, 0.395f, 0.03f} + way * gait.lean;
  const float swing = std::sin((phase + 0.25f) * Turn);  // 1 as the left foot is in front
  // 1 when going forward, 0 sideways and -1 backwards. It fades out the twist of hips and chest in
  // side steps and reverses it when going backwards.
  const float along = way.z;
  // The look is spread over the body: for -115 degrees the hips take -13.8, the chest -57.5 and
  // the head -109.
  s.hipsTurn = swing * 9 * along + gait.look * 0.12f;
  s.chestTurn = -swing * 13 * along + gait.look * 0.5f;
  s.headTurn = gait.look * 0.95f;
  s.headPitch = 3 + beat * 1.5f;
  for (size_t i = 0; i < 2; ++i) {
    const float side = i ? 1.f : -1.f;
    // The foot's own phase, 0 as it lands. The right foot runs half a stride behind the left.
    const float own = core::Repeat(phase + (i ? 0.5f : 0), 1);
    // While standing, the foot moves back by twice this distance. A stride of 1.1 and a contact of
    // 0.55 give 0.3025, so 0.605 in 55% of the stride, exactly what the ground covers in that
    // time.
    const float reach = gait.stride * gait.contact / 2;  // keeps the standing foot at the speed of the ground
    Stance::Foot& foot = s.feet[i];
    const float width = gait.width + std::abs(way.x) * 0.10f;
    if (own < gait.contact) {
      const float t = own / gait.contact;
      foot.place = Vector3{side * width, 0, 0} + way * core::Lerp(reach, -reach, t);
      // The heel starts to rise after 60% of the stand and leaves the ground at 34, the value with
      // which the swing below begins. Without a forward part in the direction it stays down.
      foot.heel = core::SmoothStep(0.6f, 1, t) * 34 * std::max(0.f, along);
    } else {
      const float t = (own - gait.contact) / (1 - gait.contact);
      // The foot leaves and lands at the ground's speed.
      const float slope = 2 * reach / gait.contact * (1 - gait.contact), t2 = t * t, t3 = t2 * t;
      // A Hermite curve from -reach to reach with a slope of -slope at both ends. That is the
      // speed of standing, converted from phase to t, and it comes to stride * (1 - contact). The
      // foot so drifts back a little after leaving and already moves back before it lands.
      const float at = -reach * (2 * t3 - 3 * t2 + 1) - slope * (t3 - 2 * t2 + t) +
                       reach * (3 * t2 - 2 * t3) - slope * (t3 - t2);
      // The exponent brings the highest point forward, to about 42% of the swing instead of its
      // middle.
      const float up = std::sin(core::kPi * std::pow(t, 0.8f));
      foot.place = Vector3{side * width, gait.lift * up, 0} + way * at;
      foot.heel =
          core::Lerp(34.f, -8.f, core::SmoothStep(0.1f, 0.9f, t)) * std::max(0.f, along) + 26 * up * along;
    }
    foot.turn = side * 8 + gait.look * 0.05f;
    // Arms swing against the legs, the racket arm less than the other.
    const float arm = -side * swing * gait.arms * (i ? 0.7f : 1.f) * (0.35f + 0.65f * std::abs(along));
    s.hands[i] = s.chest + Vector3{side * 0.27f, -0.27f + std::max(0.f, arm) * 0.5f, 0.16f + arm};
    s.elbows[i] = {side * 0.9f, -0.4f, -0.8f};
  }
  // The hands were placed as if the chest faced forward. This turns them around its vertical axis,
  // positive to the right: at 90 degrees an offset along z becomes one along x.
  const float turned = s.chestTurn * core::kDegreesToRadians;  // the hands go with the shoulders
  for (Vector3& hand : s.hands) {
    const Vector3 out = hand - s.chest;
    hand = s.chest + Vector3{out.x * std::cos(turned) + out.z * std::sin(turned), out.y,
                             out.z * std::cos(turned) - out.x * std::sin(turned)};
  }
  s.racket = {-0.62f - swing * 0.1f, 0.34f, 0.62f};
  s.face = {0.5f, -0.3f, 0.8f};
  return s;
}

// Clips leave out eyes and hair, which move by themselves.
bool IsMoved(Joint joint) {
  return joint != Joint::Hair0 && joint != Joint::Hair1 && joint != Joint::LeftEye &&
         joint != Joint::RightEye;
}

}  // namespace

std::shared_ptr<Clip> RecordMovement(std::string name, float length, bool loops, const Movement& movement,
                                     bool leftHanded) {
  // Lists the recorded joints in the order in which the sampling below fills the poses. Both have
  // to skip the same joints, or rotations would land on the wrong ones.
  std::vector<std::string> joints;
  for (size_t i = 0; i < JointCount; ++i)
    if (IsMoved(Joint(i))) joints.emplace_back(NameOf(Joint(i)));
  const auto clip = std::make_shared<Clip>(std::move(name), length, loops);
  clip->Record(
      std::move(joints),
      [&](float time, std::span<JointPose> pose) {
        const Stance stance = movement(time);
        const Skeleton skeleton = Solve(stance, leftHanded);
        // Counts the joints written so far; it falls behind i at each joint left out.
        size_t at = 0;
        for (size_t i = 0; i < JointCount; ++i) {
          if (!IsMoved(Joint(i))) continue;
          const JointPlace place = Under(skeleton, Joint(i));
          pose[at].position = place.position;
          pose[at].rotation = place.rotation;
          // The mouth smiles by its size: at 0 it shrinks to half its width and 28% of its height,
          // at 1 it has its full size.
          if (Joint(i) == Joint::Jaw)
            pose[at].scale = {core::Lerp(0.5f, 1, stance.smile), core::Lerp(0.28f, 1, stance.smile), 1};
          ++at;
        }
      },
      FrameRate);
  return clip;
}

// Makes all clips. Longer movements have a member function each.
struct MotionMaker {
  // Passed on to the recording of each movement. The stances are the same for both hands; Solve
  // gets to know the difference.
  bool leftHanded;
  // The list of the Motions object under construction, which outlives this maker.
  std::vector<std::shared_ptr<const Clip>>& clips;

  // The list holds the clip as const, but the caller gets it writable, to attach events and curves
  // to the same object.
  std::shared_ptr<Clip> Add(std::string name, float length, bool loops, const Movement& movement) {
    const auto clip = RecordMovement(std::move(name), length, loops, movement, leftHanded);
    clips.push_back(clip);
    return clip;
  }

  void Walk(std::string name, const Gait& gait, float speed) {
    // One loop is one stride, which ties the length to the speed so that the feet don't slide: a
    // stride of 1.1 at a speed of 2.2 takes 0.5 s. The footsteps at 0 and half the time are where
    // Step lands the left and right foot.
    const float seconds = gait.stride / speed;
    Add(std::move(name), seconds, true, [=](float time) { return Step(gait, time / seconds); })->events = {
        {0, "Footstep"}, {seconds / 2, "Footstep"}};
  }

  // A stance that breathes and sways, `beats` times per loop.
  void Idle(std::string name, const Stance& stance, float seconds, float bounce, int beats, float sway = 0) {
    // The number of beats is an integer so that the loop closes: each sine then makes whole
    // cycles.
    Add(std::move(name), seconds, true, [=](float time) {
      const float at = time / seconds * Turn;
      Stance s = stance;
      // The bounce only lowers the body: at a beat of 1 the hips are down by the whole bounce, at
      // -1 they are at the stance's height. The heels lift in the upper half of that movement.
      const float beat = std::sin(at * float(beats));
      Shift(s, {sway * std::sin(at), -std::abs(bounce) * (0.5f + 0.5f * beat), 0},
            {0, 0.006f * std::sin(at + 1), 0});
      s.chestTurn += 2 * std::sin(at);
      s.headTurn += 3 * std::sin(at + 0.6f);
      s.headPitch += 1.5f * std::sin(at * float(beats) - 0.7f);
      if (bounce > 0.02f)  // light on the feet
        for (size_t i = 0; i < 2; ++i) s.feet[i].heel += 9 * std::max(0.f, -beat);
      return s;
    });
  }

  // Waves with the free hand alone; everything else stays as in the stance.
  void Wave(std::string name, const Stance& stance) {
    Stance up = stance, out = stance;
    up.hands[0] = {-0.42f, 1.52f, 0.22f};
    out.hands[0] = {-0.56f, 1.46f, 0.20f};
    up.elbows[0] = out.elbows[0] = {-1, -0.6f, 0};
    up.headTurn -= 8;
    Add(std::move(name), 1.8f, false,
        Through(
            {{0, stance}, {0.3f, up}, {0.55f, out}, {0.8f, up}, {1.05f, out}, {1.3f, up}, {1.8f, stance}}));
  }

  // Seconds: prepare is the length of the preparing clip and swing that of the stroke. The contact
  // counts from the start of the swing and has to lie within it, as keys are placed on both sides.
  struct Times {
    float prepare, swing, contact;
  };
  // Parses the file anew on every call, which happens only while the clips are made. The first
  // stroke with the path counts.
  static Times TimesOf(std::string_view path) {
    const json::Value file = json::ParseFile(core::Folders::Content() / "gameplay/players.json");
    for (const json::Value& stroke : file.At("animations").At("strokes").Items())
      if (stroke.At("path").Text() == path)
        return {float(stroke.At("prepare").Real()), float(stroke.At("swing").Real()),
                float(stroke.At("contact").Real())};
    throw core::OutOfRange("players.json has no stroke " + std::string(path));
  }

  // The five poses of a stroke in order of time, with the ball struck at `hit`.
  struct Swing {
    Stance back, drop, hit, through, finish;
  };
  // Makes two clips that are played one after the other. The path selects the times and the name
  // the clips, so a far stroke can share the times of the normal one. The last key of the
  // preparation and the first of the swing are the same mix; change both together, or the body
  // jumps between the clips.
  void Stroke(const std::string& path, const std::string& name, const Swing& swing, bool bothHands = false) {
    const Times times = TimesOf(path);
    const float rest = times.swing - times.contact;
    // The other hand holds the racket too, and lets go after the stroke.
    const float letsGo = times.contact + rest * 0.45f, free = times.contact + rest * 0.7f;
    const auto held = [=](const Movement& movement) -> Movement {
      if (!bothHands) return movement;
      return [=](float time) {
        Stance s = movement(time);
        // Puts the free hand 0.12 along the racket from the playing hand, then blends it to the
        // stance's own place between letsGo and free. The racket's direction isn't of unit length
        // in the stances, so it is normalized first.
        s.hands[0] = Lerp(s.hands[1] + s.racket.Normalized() * 0.12f, s.hands[0],
                          core::SmoothStep(0, 1, core::InverseLerp(letsGo, free, time)));
        return s;
      };
    };
    Add("Prepare_" + name, times.prepare, false,
        held(Through({{0, Mix(key::Ready, swing.back, 0.25f)},
                      {times.prepare * 0.7f, swing.back},
                      {times.prepare, Mix(swing.back, swing.drop, 0.25f)}})));
    // Keys before the hit scale with the contact time and later ones with the rest. With a contact
    // of 0.2 and a swing of 0.8 they are at 0, 0.11, 0.2, 0.308, 0.452, 0.59 and 0.8.
    const auto clip = Add(name, times.swing, false,
                          held(Through({{0, Mix(swing.back, swing.drop, 0.25f)},
                                        {times.contact * 0.55f, swing.drop},
                                        {times.contact, swing.hit},
                                        {times.contact + rest * 0.18f, swing.through},
                                        {times.contact + rest * 0.42f, swing.finish},
                                        {times.contact + rest * 0.65f, Mix(swing.finish, key::Ready, 0.12f)},
                                        {times.swing, key::Ready}})));
    clip->events = {{times.contact, "StrokeContactPoint"}};
    // The curve reaches 1 exactly at the contact, along with the event and the hit pose, and is
    // back at 0 after another 0.15 s.
    clip->values = {
        {"DominantHandIK", Curve::Linear({{0, 0}, {times.contact, 1}, {times.contact + 0.15f, 0}})}};
    // Stays at 1 until the second hand lets go, then falls to 0 over the same time in which the
    // hand leaves the racket.
    if (bothHands)
      clip->values.emplace_back("NonDominantHandIK",
                                Curve::Linear({{0, 0}, {times.contact, 1}, {letsGo, 1}, {free, 0}}));
  }

  void Strokes() {
    using namespace key;
    // Far strokes end in a lunge towards the ball.
    const auto far = [](const Swing& s, const Stance& lunge) {
      // Blends trunk and feet towards the lunge but only shifts the hands, by the lunge's chest
      // offset from a fixed point, so the swing keeps its own path. Racket, elbows and head aren't
      // touched. The share grows to 1 at the hit and is 0.7 at the finish.
      const auto stretch = [&](Stance stance, float t) {
        stance.hips = Lerp(stance.hips, lunge.hips, t);
        stance.chest = Lerp(stance.chest, lunge.chest, t);
        for (size_t i = 0; i < 2; ++i) {
          stance.feet[i].place = Lerp(stance.feet[i].place, lunge.feet[i].place, t);
          stance.hands[i] += (lunge.chest - Vector3{0, 1.17f, 0.08f}) * t;
        }
        return stance;
      };
      return Swing{stretch(s.back, 0.6f), stretch(s.drop, 0.85f), stretch(s.hit, 1), stretch(s.through, 0.9f),
                   stretch(s.finish, 0.7f)};
    };
    const Swing forehand{ForehandBack, ForehandDrop, ForehandHit, ForehandThrough, ForehandFinish};
    const Swing backhand{BackhandBack, BackhandDrop, BackhandHit, BackhandThrough, BackhandFinish};
    Stance lunge = Lunge;
    Stroke("Forehand", "Forehand", forehand);
    Stroke("Forehand", "Forehand_Far", far(forehand, lunge));
    Stroke("Backhand", "Backhand", backhand, true);
    // A backhand is played on the other side of the body, so the lunge is mirrored.
    Stroke("Backhand", "Backhand_Far", far(backhand, Mirrored(lunge)), true);
    // Volleys have no drop or follow-through of their own; both are mixed from the neighbouring
    // poses, which keeps the swing short.
    Stroke("Volley_Forehand", "Volley_Forehand",
           {VolleyForehandBack, Mix(VolleyForehandBack, VolleyForehandHit, 0.35f), VolleyForehandHit,
            Mix(VolleyForehandHit, VolleyForehandFinish, 0.6f), VolleyForehandFinish});
    Stroke("Volley_Backhand", "Volley_Backhand",
           {VolleyBackhandBack, Mix(VolleyBackhandBack, VolleyBackhandHit, 0.35f), VolleyBackhandHit,
            Mix(VolleyBackhandHit, VolleyBackhandFinish, 0.6f), VolleyBackhandFinish});
    Stroke("Smash", "Smash", {Toss, ServeDrop, ServeHit, ServeThrough, ServeFinish});
  }

  // The ball leaves the hand 0.55 s after the serve began.
  void Serve() {
    using namespace key;
    const Times times = TimesOf("Service");
    // A preparation shorter than about 0.8 s makes the ball leave earlier, so that the later keys
    // still fit: 0.7 s gives 0.483.
    const float leave = std::min(0.55f, times.prepare * 0.69f), rest = times.swing - times.contact;
    Stance release = Toss;
    release.hands[0].y -= 0.12f;
    // Ends in the same mix of Trophy and ServeDrop with which the Service clip starts, so that the
    // two join.
    const auto toss = Add("Prepare_Service", times.prepare, false,
                          Through({{0, ServeReady},
                                   {leave * 0.45f, ServeDown},
                                   {leave, release},
                                   {core::Lerp(leave, times.prepare, 0.55f), Trophy},
                                   {times.prepare, Mix(Trophy, ServeDrop, 0.55f)}}));
    toss->events = {{leave, "LeaveHand"}};
    const auto clip = Add("Service", times.swing, false,
                          Through({{0, Mix(Trophy, ServeDrop, 0.55f)},
                                   {times.contact * 0.5f, ServeDrop},
                                   {times.contact, ServeHit},
                                   {times.contact + rest * 0.3f, ServeThrough},
                                   {times.contact + rest * 0.55f, ServeFinish},
                                   {times.swing, Ready}}));
    clip->events = {{times.contact, "StrokeContactPoint"}};
    clip->values = {
        {"DominantHandIK", Curve::Linear({{0, 0}, {times.contact, 1}, {times.contact + 0.15f, 0}})}};

    Stance down = ServeReady, up = ServeReady;  // the ball bounces between hand and ground
    up.hands[0] = {-0.16f, 1.02f, 0.44f};
    down.hands[0] = {-0.16f, 0.86f, 0.46f};
    up.headPitch = down.headPitch = 24;
    down.chest += Vector3{-0.01f, -0.03f, 0.05f};
    // The events belong to these keys. The ball leaves the hand at its lowest point, 0.4334, and
    // is back at 0.6413; it touches the ground halfway, at 0.5373, so falling and rising take
    // equally long.
    const auto bounce =
        Add("ServeBounce", 0.8667f, true,
            Through({{0, up}, {0.25f, up}, {0.4334f, down}, {0.6413f, Mix(down, up, 0.4f)}, {0.8667f, up}}));
    bounce->events = {{0.4334f, "LeaveHand"}, {0.5373f, "Bounce"}, {0.6413f, "BackToHand"}};
  }

  // From below: the ball leaves the hand, comes down beside the player, and is hit 0.8 s later.
  void DropServe() {
    using namespace key;
    // The times are fixed here, not read from players.json, and toss and stroke are one clip. The
    // contact comes at 1.3 s.
    constexpr float leave = 0.5f, contact = leave + 0.8f;
    Stance release = ServeReady, drop = ForehandDrop, hit = ForehandHit;
    release.hands[0] = {0.34f, 1.30f, 0.46f};
    release.headPitch = -24;
    Stance watch = ForehandBack;
    watch.headPitch = -30;
    // The ball has dropped, so both poses go down: the hips by 0.10, chest and hands by 0.15. The
    // feet stay.
    for (Stance* low : {&drop, &hit}) Shift(*low, {0.02f, -0.10f, 0.02f}, {0.02f, -0.05f, 0.03f});
    hit.racket = {0.82f, -0.36f, 0.30f};
    hit.headPitch = 20;
    const auto clip = Add("DropServe", 2.1f, false,
                          Through({{0, ServeReady},
                                   {leave * 0.5f, ServeDown},
                                   {leave, release},
                                   {leave + 0.35f, watch},
                                   {contact - 0.12f, drop},
                                   {contact, hit},
                                   {contact + 0.12f, ForehandThrough},
                                   {contact + 0.32f, ForehandFinish},
                                   {2.1f, Ready}}));
    clip->events = {{leave, "LeaveHand"}, {contact, "StrokeContactPoint"}};
  }

  void Reactions() {
    using namespace key;
    Stance crouch = Ready, pump = Win, proud = HandOnHip, cheer = Win;
    crouch.hands = {{{-0.30f, 1.0f, 0.25f}, {0.30f, 1.0f, 0.25f}}};
    crouch.racket = {0.85f, 0.5f, 0.1f};  // outwards, as it would hide the face
    crouch.face = {0, 0, 1};
    // Raises trunk, hands and feet by the same amount, so that the pose keeps its shape in the
    // air. The heels rise with the height: 33 for a jump of 0.30.
    const auto jump = [](Stance s, float height) {
      for (auto* v : {&s.hips, &s.chest, &s.hands[0], &s.hands[1], &s.feet[0].place, &s.feet[1].place})
        v->y += height;
      for (auto& foot : s.feet) foot.heel = height * 110;
      return s;
    };
    pump.hands[0] = {-0.34f, 1.40f, 0.30f};
    proud.racket = {0.8f, 0.6f, 0.05f};
    cheer.hands[0] = {-0.24f, 1.00f, 0.12f};
    cheer.elbows[0] = {-1, 0, -0.35f};
    cheer.racket = {0.3f, 0.95f, 0};
    // Two equal keys in a row hold a pose, as the slope between them is zero. The crouch up to
    // 0.14 s gathers for the jump, whose top is at 0.34 s.
    Add("PointCelebration", 0.9667f, false,
        Through({{0, crouch},
                 {0.14f, crouch},
                 {0.34f, jump(Win, 0.30f)},
                 {0.56f, Mix(Win, crouch, 0.45f)},
                 {0.70f, pump},
                 {0.82f, Mix(pump, crouch, 0.3f)},
                 {0.9667f, pump}}));
    // Starts and ends in the same crouch, as it loops. The second jump uses the mirrored pose, so
    // the arms alternate.
    Add("CelebrationFinal", 1.6f, true,
        Through({{0, crouch},
                 {0.2f, crouch},
                 {0.42f, jump(Win, 0.34f)},
                 {0.66f, crouch},
                 {0.86f, crouch},
                 {1.08f, jump(Mirrored(pump), 0.26f)},
                 {1.3f, crouch},
                 {1.6f, crouch}}));

    Add("CelebrationFinal_Proud", 2.4f, true,
        Through({{0, proud},
                 {0.4f, cheer},
                 {0.7f, Mix(cheer, proud, 0.25f)},
                 {1.0f, cheer},
                 {1.5f, proud},
                 {2.4f, proud}}));

    // The same slumped pose with the head turned to either side, which makes a slow shake of the
    // head.
    Stance away = Slump, kick = Slump;
    away.headTurn = 24;
    kick.headTurn = -24;
    Add("Bummer", 2.4f, true,
        Through({{0, Slump}, {0.5f, away}, {1.0f, kick}, {1.5f, Mix(Slump, Stand, 0.3f)}, {2.4f, Slump}}));
    // A ball that can't be reached, or is let pass: the eyes follow it.
    for (const bool right : {false, true}) {
      Stance watch = Mix(Stand, Ready, 0.3f);
      watch.smile = 0.3f;
      watch.chestTurn = right ? 30.f : -30.f;
      watch.headTurn = right ? 70.f : -70.f;
      Idle(right ? "GaveUp_Forehand" : "GaveUp_Backhand", watch, 2, 0.01f, 1);
    }
    Stance reach = Lunge, across = Mirrored(Lunge), sad = Slump;
    reach.hands[1] = {0.84f, 0.98f, 0.2f};
    across.hands = {{{-0.34f, 1.04f, -0.2f}, {-0.56f, 1.0f, 0.34f}}};
    across.racket = {-0.9f, 0.25f, 0.2f};
    // Starts 30% into the stretch, so that the reach is complete after only 0.2 s.
    for (const auto& [name, stretched] : {std::pair("Lunge_Forehand", reach), {"Lunge_Backhand", across}})
      Add(name, 1.5f, false,
          Through({{0, Mix(Ready, stretched, 0.3f)},
                   {0.2f, stretched},
                   {0.5f, stretched},
                   {1.0f, Slump},
                   {1.5f, sad}}));

    Stance aside = Mix(Stand, Ready, 0.5f);
    aside.hips.x -= 0.08f;
    aside.chest += Vector3{-0.22f, -0.04f, -0.08f};
    aside.hands = {{{-0.66f, 1.12f, 0.10f}, {0.10f, 1.42f, 0.20f}}};
    aside.racket = {0.1f, 0.95f, 0.1f};
    aside.headTurn = 40;
    Add("FlyBy", 0.9f, false, Through({{0, Ready}, {0.18f, aside}, {0.55f, aside}, {0.9f, Ready}}));
  }

  // The winner bends a little, lifts the cup slightly too high, then keeps holding it up.
  void Cup() {
    using namespace key;
    // The hands first go along with the trunk, so they move by higher - lower in all. With -0.02
    // and 0.11 the trunk rises by 0.02 and the hands by 0.13.
    const auto moved = [](Stance s, float lower, float higher) {  // lowers the trunk, raises the hands
      Shift(s, {0, -lower, 0}, {});
      for (Vector3& hand : s.hands) hand.y += higher;
      return s;
    };
    Stance over = moved(CupHigh, -0.02f, 0.11f);
    for (auto& foot : over.feet) foot.heel = 24;
    Add("CupLift", 0.9f, false,
        Through({{0, CupLow},
                 {0.22f, moved(CupLow, 0.09f, -0.05f)},
                 {0.46f, over},
                 {0.62f, moved(CupHigh, 0.04f, -0.01f)},
                 {0.76f, moved(CupHigh, -0.005f, 0.01f)},
                 {0.9f, CupHigh}}));
    const Stance dip = moved(CupHigh, 0.045f, 0.01f);
    Stance left = moved(CupHigh, -0.01f, 0.05f), right = left;
    left.headTurn = -14;
    right.headTurn = 14;
    // Begins, as well as ends, with the pose in which CupLift ends, so it can follow that clip and
    // repeat.
    Add("CupHeld", 3.2f, true,
        Through({{0, CupHigh},
                 {0.4f, dip},
                 {0.7f, left},
                 {1.3f, CupHigh},
                 {2.0f, dip},
                 {2.3f, right},
                 {3.2f, CupHigh}}));
  }

  void All() {
    using namespace key;
    Stance close = Ready, receiver = Ready;
    close.hands = {{{-0.12f, 1.02f, 0.42f}, {0.14f, 0.98f, 0.42f}}};
    close.racket = {-0.55f, 0.72f, 0.30f};
    receiver.hips.y -= 0.05f;
    receiver.chest += Vector3{0, -0.06f, 0.03f};
    for (auto& foot : receiver.feet) foot.place.x *= 1.2f;
    Idle("Idle_InGame", Ready, 1.2f, 0.035f, 2);
    Idle("Idle_CloseToNet", close, 1.1f, 0.035f, 2);
    Idle("Idle_Receiver", receiver, 1.4f, 0.03f, 2, 0.05f);
    Idle("Idle_Service", ServeReady, 2.4f, 0.008f, 1);
    Idle("Idle_Relaxed", Stand, 2.8f, 0.006f, 1);
    // The names are those of MenuStance, and each gets an idle and a taunting clip. LeansOver has
    // its own idle below, since Idle would move both hands with the trunk.
    for (const auto& [name, stance] : {std::pair("HandOnHip", HandOnHip),
                                       {"FistUp", FistUp},
                                       {"RacketOnShoulder", RacketOnShoulder},
                                       {"RacketInHands", RacketInHands},
                                       {"LooksUp", LooksUp}}) {
      Idle("Idle_" + std::string(name), stance, 3.2f, 0.006f, 1);
      Wave("Taunt_" + std::string(name), stance);
    }
    // The giant breathes slowly. The hand on the wall stays still.
    Add("Idle_LeansOver", 4, true, [](float time) {
      const float breath = std::sin(time / 2 * Turn), sway = std::sin(time / 4 * Turn);
      Stance s = LeansOver;
      s.chest += Vector3{0, 0.009f * breath, 0.006f * breath};
      s.hands[1] += Vector3{0, 0.012f * breath, 0};
      s.headTurn += 1.5f * sway;
      s.headPitch -= breath;
      return s;
    });
    Wave("Taunt_LeansOver", LeansOver);

    // Eight directions in steps of 45 degrees; the number is part of the clip's name, from Run_0
    // to Run_315.
    for (int direction = 0; direction < 360; direction += 45)
      Walk("Run_" + std::to_string(direction), {.direction = float(direction)}, Motions::RunSpeed);
    // Runs while looking back at the net: to the left when running right.
    for (const auto& [name, look] : {std::pair("Run_LookLeft", -75.f),
                                     {"Run_LookRight", 75.f},
                                     {"Run_LookBackLeft", -115.f},
                                     {"Run_LookBackRight", 115.f}})
      Walk(name, {.look = look}, Motions::RunSpeed);
    // Walks while facing the net all the time; sideways with short, low steps.
    for (int direction = 0; direction < 360; direction += 45) {
      // 0 when walking straight, 1 sideways and 0.707 on the diagonals, where the stride becomes
      // 1.1 - 0.35 * 0.707 = 0.85.
      const float side = std::abs(std::sin(float(direction) * core::kDegreesToRadians));
      const auto mix = [&](float straight, float sideways) { return core::Lerp(straight, sideways, side); };
      Walk("Walk_" + std::to_string(direction),
           {.direction = float(direction),
            .stride = mix(1.1f, 0.75f),
            .contact = mix(0.55f, 0.5f),
            .lift = mix(0.09f, 0.07f),
            .height = mix(direction == 180 ? 0.79f : 0.82f, 0.77f),
            .bounce = mix(0.018f, 0.025f),
            .lean = 0.03f,
            .width = mix(0.09f, 0.16f),
            .arms = mix(0.13f, 0.05f)},
           Motions::WalkSpeed);
    }
    Add("Walk_Still", 0.4f, true, [](float) { return Ready; });  // blended in for slower, shorter steps

    Strokes();
    Serve();
    DropServe();
    Reactions();
    Cup();

    // An additive clip: out of breath.
    Stance tired = Stand;
    Shift(tired, {0, -0.05f, -0.04f}, {0, -0.05f, 0.14f});
    tired.headPitch = 16;
    // After the first sample the body stays between 75% and fully tired, deepest at 0.6 s. Only at
    // time 0 is it the plain Stand, which gives the additive clip an untired pose to compare with.
    Add("Tired", 1.2f, true, [=](float time) {
      const float breath = 0.5f - 0.5f * std::cos(time / 1.2f * Turn);
      return time == 0 ? Stand : Mix(Mix(Stand, tired, 0.75f), tired, breath);
    });

    // Recorded directly, because RecordMovement leaves out the eyes.
    const auto blink = std::make_shared<Clip>("Blink", 3.7f, true);
    blink->Record(
        {"L_Eye_JNT", "R_Eye_JNT"},
        [](float time, std::span<JointPose> eyes) {
          // Rises linearly to 1 at 3.5 s and is 0 from 0.07 s before and after. The eyes then
          // shrink to 8% of their height, once per loop of 3.7 s.
          const float shut = std::max(0.f, 1 - std::abs(time - 3.5f) / 0.07f);
          for (JointPose& eye : eyes) eye.scale.y = 1 - 0.92f * shut;
        },
        FrameRate);
    clips.push_back(blink);
  }
};

Motions::Motions(bool leftHanded) { MotionMaker{leftHanded, _clips}.All(); }

const Motions& Motions::For(bool leftHanded) {
  // The first call makes the clips for both hands, whichever is asked for; later calls share them.
  static const Motions right(false), left(true);
  return leftHanded ? left : right;
}

// Searches by name from the first clip on. A misspelt name throws instead of returning null, so
// callers needn't check the result.
std::shared_ptr<const Clip> Motions::operator[](std::string_view name) const {
  const auto found =
      std::ranges::find(_clips, name, [](const auto& clip) -> std::string_view { return clip->name; });
  if (found == _clips.end()) throw core::OutOfRange("characters have no movement " + std::string(name));
  return *found;
}

}  // namespace assets
