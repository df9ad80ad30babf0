/*
 * Builds the animation controllers for matches, menus, the wheel and the cup out of named motions.
 * A controller is a stack of layers; a layer holds states and transitions, and the rows in fromAny
 * form a priority list in which the first match counts. The match controller is the largest: a
 * base layer moves the whole body, a second one lays strokes over the upper body, a third adds
 * tiredness and the last one blinks. The functions at the end make each controller once and share
 * it, so what differs between characters has to live in their animators.
 */
#include "assets/characters/character_controller.h"

#include "assets/characters/motions.h"
#include "engine/animation/animator.h"

namespace assets {

using animation::Condition;
using animation::Controller;
using animation::ControllerLayer;
using animation::Motion;
using animation::Parameter;
using animation::State;
using animation::Transition;
using Is = animation::Condition::Is;

namespace {

// Parameters of each kind keep their value as a double, so a flag starts as 0 or 1.
Parameter Flag(std::string name, bool value = false) {
  return {std::move(name), Parameter::Kind::Bool, double(value)};
}
Parameter Number(std::string name, double value = 0) {
  return {std::move(name), Parameter::Kind::Float, value};
}

// The match and menu controllers share this list, though the menu's transitions read only "Taunt"
// and "Neutral". The wheel has its own short list and the cup has none.
std::vector<Parameter> Parameters() {
  std::vector<Parameter> all;
  for (const char* name : {"Moving",
                           "Running",
                           "SideStepping",
                           "InGame",
                           "ServerWalk",
                           "Prepare",
                           "Swing",
                           "Close",
                           "Optimal",
                           "Far",
                           "SuperFar",
                           "Weak",
                           "Medium",
                           "Strong",
                           "SuperStrong",
                           "Body",
                           "LowBall",
                           "Forward",
                           "Serve",
                           "UnderarmServe",
                           "ForehandGroundStroke",
                           "BackhandGroundStroke",
                           "ForehandVolley",
                           "BackhandVolley",
                           "SmashForehand",
                           "SmashBackhand",
                           "SmashStepBack",
                           "Smash360",
                           "ServeBounce",
                           "PointCelebration",
                           "Bummer",
                           "GaveUp",
                           "ReachesOut",
                           "Forehand",
                           "Backhand",
                           "FlyBy",
                           "LeftHanded",
                           "CelebrationFinal",
                           "IsProud",
                           "Neutral",
                           "StartServe",
                           "ReceiverWalk"})
    all.push_back(Flag(name));
  for (const char* name :
       {"RunSpeed", "SideWalkSpeed", "IdleIndex", "LookDirection", "RunDistance", "Time", "NonDominantHandIK",
        "DominantHandIK", "GiveUpStart", "GiveUpTime", "WalkRight", "WalkForward", "Pace"})
    all.push_back(Number(name));
  all.push_back(Number("Stamina", 1));
  all.push_back(Number("SpeedDump", 1));
  // The speed parameter of the "Walk" state. It starts at 1 so that the clip runs at its normal
  // speed until somebody sets it.
  all.push_back(Number("WalkSpeed", 1));
  all.push_back(Number("LeftHandedFloat", 1));
  all.push_back({"Random", Parameter::Kind::Int});
  all.push_back({"Reset", Parameter::Kind::Trigger});
  all.push_back({"Taunt", Parameter::Kind::Trigger});
  return all;
}

// Which clip plays for which flags. The first match counts, so more specific ones come first.
struct Stroke {
  // `clip` names both the motion and the state. The row needs `flag` and, unless it is null,
  // `also`.
  const char *clip, *flag, *also = nullptr;
};
// With ForehandGroundStroke and Far set, the "Forehand_Far" row matches before the plain
// "Forehand" row further down is reached; with ForehandGroundStroke alone, the plain one plays. In
// the other order, the far clips would never play.
constexpr Stroke Strokes[] = {{"Forehand", "UnderarmServe"},
                              {"Service", "Serve"},
                              {"Smash", "SmashForehand"},
                              {"Smash", "SmashBackhand"},
                              {"Smash", "SmashStepBack"},
                              {"Smash", "Smash360"},
                              {"Volley_Forehand", "ForehandVolley"},
                              {"Volley_Backhand", "BackhandVolley"},
                              {"Forehand_Far", "ForehandGroundStroke", "Far"},
                              {"Forehand_Far", "ForehandGroundStroke", "SuperFar"},
                              {"Backhand_Far", "BackhandGroundStroke", "Far"},
                              {"Backhand_Far", "BackhandGroundStroke", "SuperFar"},
                              {"Forehand", "ForehandGroundStroke"},
                              {"Backhand", "BackhandGroundStroke"}};

// The legs follow the character's real speed, because characters glide to a halt.
const Condition Stands{"Pace", Is::Below, 0.12}, Moves{"Pace", Is::Above, 0.12};

// Adds a swing and a preparation state for each distinct clip. Several rows share a clip, "Smash"
// even four of them, so the 14 rows give 8 clips and 16 states.
void AddStrokes(ControllerLayer& layer, const Motions& motions) {
  for (const Stroke& stroke : Strokes) {
    const std::string swing = stroke.clip, prepare = "Prepare_" + swing;
    if (std::ranges::any_of(layer.states, [&](const State& state) { return state.name == swing; })) continue;
    // "Time" sets the position in the clip, so the stroke can be matched to the ball instead of
    // running at its own speed.
    layer.states.push_back({.name = prepare, .motion = motions[prepare], .timeParameter = "Time"});
    layer.states.push_back({.name = swing, .motion = motions[swing], .timeParameter = "Time"});
  }
}

// `phase` is "Swing" or "Prepare".
void AddRows(ControllerLayer& layer, std::string_view phase, float seconds, bool onTheMove) {
  // Adds a transition for every row, also where clips repeat, because each has its own flags. The
  // order of Strokes becomes the order of priority.
  for (const Stroke& stroke : Strokes) {
    // For "Prepare", the clip "Smash" leads to the state "Prepare_Smash"; for "Swing", it leads to
    // "Smash".
    Transition row{(phase == "Swing" ? "" : "Prepare_") + std::string(stroke.clip), {}, seconds};
    const bool leaps = stroke.clip == std::string_view("Service") || stroke.clip == std::string_view("Smash");
    // In the base layer, a stroke takes over the whole body only while the character stands. On
    // the move this row fails, so the legs can go on to the running and walking rows while the
    // upper layer plays the stroke. Serves and smashes need the whole body and skip this
    // condition.
    if (!onTheMove && !leaps) row.conditions.push_back(Stands);
    row.conditions.push_back({phase});
    row.conditions.push_back({stroke.flag});
    if (stroke.also) row.conditions.push_back({stroke.also});
    layer.fromAny.push_back(std::move(row));
  }
}

bool IsUpper(Joint joint) {
  // Maps a right joint to its left counterpart, so that one comparison does for both sides. This
  // relies on the order of Joint: right joints start at RightEye, and the leg joints come after
  // those of the upper body.
  const Joint left = joint < Joint::RightEye ? joint : Joint(int(joint) - RightJointOffset);
  return left != Joint::Hips && left < Joint::LeftUpperLeg;
}

// Restricted to the two eye joints, so it can run along with whatever the rest of the body does.
// Each controller has it as its last layer.
ControllerLayer Blinking(const Motions& motions) {
  return {.name = "Eyes",
          .states = {{.name = "Blink", .motion = motions["Blink"]}},
          .joints = {"L_Eye_JNT", "R_Eye_JNT"}};
}

// Walks in any direction while the body faces the net.
Motion Walking(const Motions& motions) {
  // Standing still is the centre of the blend, and the eight directions lie around it on a circle
  // of radius 1.
  std::vector<Motion::Entry> directions{{motions["Walk_Still"], {0, 0}}};
  for (int direction = 0; direction < 360; direction += 45) {
    const float angle = float(direction) * core::kDegreesToRadians;
    // Angles start at forward and turn to the right: 0 gives {0, 1}, 90 gives {1, 0}, and 45 gives
    // about {0.71, 0.71}.
    directions.push_back({motions["Walk_" + std::to_string(direction)], {std::sin(angle), std::cos(angle)}});
  }
  return {"WalkRight", "WalkForward", std::move(directions)};
}

std::shared_ptr<const Controller> MakeMatchController(bool leftHanded) {
  const Motions& motions = Motions::For(leftHanded);
  // For states that have the same name as their clip and need nothing else.
  const auto play = [&](const char* name) { return State{.name = name, .motion = motions[name]}; };

  // Moves the whole body as long as the upper body has nothing else to do.
  ControllerLayer base{.name = "Base"};
  // IdleIndex chooses the stance by its place on a line: 1 is "Idle_CloseToNet", 2 is
  // "Idle_Service". Only one parameter drives this blend, so the second coordinate stays 0. "Run"
  // does the same with LookDirection, where positive values look left.
  base.states = {{.name = "Idle",
                  .motion = {"IdleIndex",
                             {{motions["Idle_Receiver"], {-1, 0}},
                              {motions["Idle_InGame"], {0, 0}},
                              {motions["Idle_CloseToNet"], {1, 0}},
                              {motions["Idle_Service"], {2, 0}}}}},
                 {.name = "Run",
                  .motion = {"LookDirection",
                             {{motions["Run_LookBackRight"], {-1.6f, 0}},
                              {motions["Run_LookRight"], {-1, 0}},
                              {motions["Run_0"], {0, 0}},
                              {motions["Run_LookLeft"], {1, 0}},
                              {motions["Run_LookBackLeft"], {1.6f, 0}}}},
                  .speedParameter = "RunSpeed"},
                 {.name = "Walk", .motion = Walking(motions), .speedParameter = "WalkSpeed"},
                 play("Idle_Relaxed"),
                 {.name = "ServeBounce", .motion = motions["ServeBounce"], .timeParameter = "Time"},
                 play("PointCelebration"),
                 play("CelebrationFinal"),
                 play("CelebrationFinal_Proud"),
                 play("Bummer"),
                 play("GaveUp_Forehand"),
                 play("GaveUp_Backhand"),
                 play("Lunge_Forehand"),
                 play("Lunge_Backhand"),
                 play("FlyBy")};
  // Means "FlyBy", which must therefore stay last in the list above, and this line must come
  // before AddStrokes appends more states.
  base.states.back().behaviours = {std::make_shared<FlyByBehaviour>()};
  AddStrokes(base, motions);

  // Reset comes before everything else. The proud celebration precedes the plain one, whose only
  // condition holds for both.
  base.fromAny = {{"Idle", {{"Reset"}}, 0.1f},
                  {"CelebrationFinal_Proud", {{"CelebrationFinal"}, {"IsProud"}}, 0.2f},
                  {"CelebrationFinal", {{"CelebrationFinal"}}, 0.2f}};
  // Swings come before preparations, so a swing wins while both flags are set. FlyBy lies between
  // them: it gives way to a swing but interrupts a preparation.
  AddRows(base, "Swing", 0.05f, false);
  base.fromAny.push_back({"FlyBy", {{"FlyBy"}}, 0.1f});
  AddRows(base, "Prepare", 0.12f, false);
  // What is left once no stroke matches. Lunges precede running and walking, so they also start on
  // the move, while the plain GaveUp rows come later and wait until the character has slowed down.
  // Within each pair, the forehand row is tested first and the backhand row takes the rest.
  // "Idle_Relaxed" has no condition and must stay last, since no row after it could match.
  for (Transition row :
       std::initializer_list<Transition>{{"PointCelebration", {{"PointCelebration"}, Stands}, 0.12f},
                                         {"Lunge_Forehand", {{"GaveUp"}, {"ReachesOut"}, {"Forehand"}}, 0.1f},
                                         {"Lunge_Backhand", {{"GaveUp"}, {"ReachesOut"}}, 0.1f},
                                         {"Run", {{"Moving"}, {"Running"}, Moves}, 0.12f},
                                         {"Walk", {Moves}, 0.12f},
                                         {"GaveUp_Forehand", {{"GaveUp"}, {"Forehand"}}, 0.25f},
                                         {"GaveUp_Backhand", {{"GaveUp"}}, 0.25f},
                                         {"Bummer", {{"Bummer"}}, 0.35f},
                                         {"ServeBounce", {{"ServeBounce"}}, 0.2f},
                                         {"Idle", {{"InGame"}}, 0.18f},
                                         {"Idle_Relaxed", {}, 0.35f}})
    base.fromAny.push_back(std::move(row));

  // Strokes of the upper body alone: during a run, the legs keep running.
  ControllerLayer strokes{.name = "OverrideLayer", .states = {{.name = "Nothing"}, play("PointCelebration")}};
  // Fills this layer with its own copies of the stroke states. "Nothing" has no motion, so the
  // base layer shows through it.
  AddStrokes(strokes, motions);
  // Without the condition on pace, so that strokes play here on the run as well.
  AddRows(strokes, "Swing", 0.05f, true);
  AddRows(strokes, "Prepare", 0.12f, true);
  // The base layer celebrates only while standing; this row lets the arms celebrate while the legs
  // still move.
  strokes.fromAny.push_back({"PointCelebration", {{"PointCelebration"}}, 0.12f});
  // Matches whenever no row above does, and so ends a stroke once its flags are cleared. It has to
  // stay last.
  strokes.fromAny.push_back({"Nothing", {}, 0.18f});
  // Hips and legs are left out, which keeps them under the control of the base layer.
  for (size_t i = 0; i < JointCount; ++i)
    if (IsUpper(Joint(i))) strokes.joints.emplace_back(NameOf(Joint(i)));

  // Has no effect at its weight of 0 until something raises that for an animator.
  const ControllerLayer tired{
      .name = "AdditiveLayer", .states = {play("Tired")}, .weight = 0, .isAdditive = true};
  return std::make_shared<Controller>(
      Controller{"Match", Parameters(), {base, strokes, tired, Blinking(motions)}});
}

// Idles until a taunt is triggered, unless Neutral is set, and returns to idling near the end of
// the taunt's clip, at 0.95 of its length.
std::shared_ptr<const Controller> MakeMenuController(bool leftHanded, MenuStance stance) {
  const Motions& motions = Motions::For(leftHanded);
  // The stance's name is part of the clip names, so each MenuStance needs a motion "Idle_" and a
  // motion "Taunt_" with its name.
  const std::string own(core::Name(stance));
  ControllerLayer base{.name = "Base"};
  base.states = {
      {.name = "Idle",
       .motion = motions["Idle_" + own],
       .transitions = {{"Taunt", {{"Taunt"}, {"Neutral", Is::False}}, 0.2f}}},
      {.name = "Taunt", .motion = motions["Taunt_" + own], .transitions = {{"Idle", {}, 0.3f, 0.95f}}}};
  return std::make_shared<Controller>(Controller{"Menu", Parameters(), {base, Blinking(motions)}});
}

std::shared_ptr<const Controller> MakeWheelController(bool leftHanded) {
  const Motions& motions = Motions::For(leftHanded);
  ControllerLayer base{.name = "Base"};
  // The serve moves on to "Watch" by itself when its clip is over. "Cheer" has no such transition
  // and holds until a trigger leads elsewhere.
  base.states = {{.name = "Wait", .motion = motions["Idle_Service"]},
                 {.name = "Serve", .motion = motions["DropServe"], .transitions = {{"Watch", {}, 0.3f, 1.f}}},
                 {.name = "Watch", .motion = motions["Idle_InGame"]},
                 {.name = "Cheer", .motion = motions["CelebrationFinal"]}};
  base.fromAny = {{"Wait", {{"Reset"}}, 0.1f},
                  {"Serve", {{"Service_Prepare"}}, 0.15f},
                  {"Cheer", {{"Celebration"}}, 0.2f}};
  std::vector<Parameter> triggers;
  for (const char* name : {"Reset", "Service_Prepare", "Celebration"})
    triggers.push_back({name, Parameter::Kind::Trigger});
  return std::make_shared<Controller>(Controller{"Wheel", std::move(triggers), {base, Blinking(motions)}});
}

std::shared_ptr<const Controller> MakeCupController(bool leftHanded) {
  const Motions& motions = Motions::For(leftHanded);
  ControllerLayer base{.name = "Base"};
  // Needs no parameters: the lift passes into "Held" at the end of its clip, and nothing leads out
  // of there.
  base.states = {{.name = "Lift", .motion = motions["CupLift"], .transitions = {{"Held", {}, 0.1f, 1.f}}},
                 {.name = "Held", .motion = motions["CupHeld"]}};
  return std::make_shared<Controller>(Controller{"Cup", {}, {base, Blinking(motions)}});
}

}  // namespace

// Clears the flag on leaving the state; otherwise the FlyBy row would match again and restart the
// motion.
void FlyByBehaviour::OnExit(animation::Animator& animator) { animator.SetBool("FlyBy", false); }

std::shared_ptr<const Controller> MatchController(bool leftHanded) {
  // The flag is the index, so the right-handed controller has to come first. Both are made on the
  // first call, whichever is asked for.
  static const std::array both{MakeMatchController(false), MakeMatchController(true)};
  return both[leftHanded];
}

std::shared_ptr<const Controller> MenuController(bool leftHanded, MenuStance stance) {
  static std::map<std::pair<bool, MenuStance>, std::shared_ptr<const Controller>> made;
  // Looking up a new pair inserts a null pointer, which the next line fills through the reference.
  // The map isn't locked, so calls must not overlap between threads.
  auto& controller = made[{leftHanded, stance}];
  if (!controller) controller = MakeMenuController(leftHanded, stance);
  return controller;
}

std::shared_ptr<const Controller> CupController(bool leftHanded) {
  // In the order of the flag, as in MatchController.
  static const std::array both{MakeCupController(false), MakeCupController(true)};
  return both[leftHanded];
}

std::shared_ptr<const Controller> WheelController(bool leftHanded) {
  static const std::array both{MakeWheelController(false), MakeWheelController(true)};
  return both[leftHanded];
}

}  // namespace assets
