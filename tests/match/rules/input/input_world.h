/*
 * Sets up a match in which one player's touches, stick and camera are scripted, for tests of how
 * gestures become inputs. InputWorld hands the fakes to the match as services and keeps pointers
 * to them, so a test can change them between steps. In its list of systems the witness stands
 * after the player's input systems and before the cleanup, where the inputs made in a step can
 * still be seen. Tests script the finger, step the world and read what was recorded.
 */
#pragma once

#include "match/model/components/late_stroke_input_component.h"
#include "match/model/components/move_input_component.h"
#include "match/model/components/no_stroke_input_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/game_matcher.h"
#include "match/model/input_matcher.h"
#include "match/rules/input/i_court_view.h"
#include "match/rules/input/power_dump.h"
#include "match/rules/input/stroke_analytics.h"
#include "match/rules/input/swipe_source.h"
#include "match/rules/rules_systems.h"
#include "match/simulation/match_world.h"

namespace match::testing {

// A finger that follows a script: what it does between two steps comes with the next one.
class ScriptedFinger : public ISwipeSource {
 public:
  // Leaves the list empty, so a sample is delivered once.
  std::vector<RawInput> Consume() override { return std::exchange(_samples, {}); }

  // The assignment inside the call happens before Add runs, so this sample and the later ones of
  // the gesture carry the new start.
  void Begin(core::Vector2 point) { Add(TouchPhase::Began, _start = point, 0); }
  void Move(core::Vector2 point, float seconds) { Add(TouchPhase::Moved, point, seconds); }
  void End(core::Vector2 point, float seconds) { Add(TouchPhase::Ended, point, seconds); }

 private:
  void Add(TouchPhase phase, core::Vector2 point, float seconds) {
    // Inserted at the front: the newest sample comes first.
    _samples.insert(_samples.begin(), {phase, _start, point, seconds, 0});
  }

  std::vector<RawInput> _samples;
  core::Vector2 _start;
};

// Stands behind a player and looks across the net, 20 degrees down, at a screen of 540 x 1170 pixels.
class FakeCourtView : public ICourtView {
 public:
  explicit FakeCourtView(bool isFarSide = false) : _side(isFarSide ? -1.f : 1.f) {}

  core::Ray ScreenPointToRay(core::Vector2 p) const override {
    // The screen's centre, (270, 585), looks straight along Forward. A point 627 pixels above it
    // tilts the ray by 627 / 1254 = 0.5 of Up before it is normalized.
    return {Eye(),
            (Forward() + Right() * ((p.x - 270) / kFocus) + Up() * ((p.y - 585) / kFocus)).Normalized()};
  }
  core::Vector2 WorldToScreenPoint(core::Vector3 point) const override {
    const core::Vector3 way = point - Eye();
    // Undoes ScreenPointToRay by dividing by the depth along Forward. The point must lie in front
    // of the eye, as a depth of 0 has no place on the screen.
    const float scale = kFocus / core::Dot(way, Forward());
    return {270 + core::Dot(way, Right()) * scale, 585 + core::Dot(way, Up()) * scale};
  }
  core::Vector3 Forward() const override { return {0, -0.34202f, 0.939693f * _side}; }
  core::Vector3 Right() const override { return {_side, 0, 0}; }
  // The ground is the plane at height 0. From the eye's height of 9 the central ray meets it after
  // 9 / 0.34202, about 26.3, so a maxDistance of 26 finds nothing.
  std::optional<core::Vector3> PickGround(const core::Ray& ray, float maxDistance) const override {
    const auto distance = core::Plane::Through({}, core::Vector3::Up).Raycast(ray);
    return distance && *distance <= maxDistance ? std::optional(ray.At(*distance)) : std::nullopt;
  }

 private:
  core::Vector3 Eye() const { return {0, 9, -23 * _side}; }
  // The numbers are the cosine and sine of 20 degrees, which keeps Up at unit length and at right
  // angles to Forward on both sides.
  core::Vector3 Up() const { return {0, 0.939693f, 0.34202f * _side}; }

  static constexpr float kFocus = 1254;
  const float _side;
};

struct FakeMoveStick : IMoveStick {
  bool SteersPlayer() const override { return true; }
  core::Vector2 Deflection() const override { return stick; }
  core::Vector2 stick;
};

struct FakeStrokeAnalytics : IStrokeAnalytics {
  void NoStrokeEvent(int32_t strokeTick, int32_t tick) override { Add("none", strokeTick, tick); }
  void LateStrokeEvent(const SavedStrokeInputComponent&, int32_t strokeTick, int32_t missTick) override {
    Add("late", strokeTick, missTick);
  }
  void Add(const char* what, int32_t a, int32_t b) {
    // The brackets make a std::string first; two plain literals or pointers can't be added. A late
    // stroke at 12 missed at 15 reads "late 12 15;".
    events += what + (" " + std::to_string(a)) + " " + std::to_string(b) + ";";
  }
  std::string events;
};

struct FakePowerDumpLabel : IPowerDumpDebugLabel {
  void Show(const std::string& shown) override { text = shown; }
  std::string text;
};

// Records the inputs that were made in the step, and destroys entities that end with it.
struct InputWitness : ecs::IExecuteSystem {
  explicit InputWitness(Contexts& all) : contexts(all) {}
  void Execute() override {
    // Inputs are copied, so they outlast the cleanup. One that stayed for a second step would be
    // recorded twice.
    for (const InputEntity& input : contexts.input.GetEntities()) {
      if (input.hasStrokeInput()) strokes.push_back(input.strokeInput());
      if (input.hasMoveInput()) moves.push_back(input.moveInput());
      if (input.hasNoStrokeInput()) noStrokes.push_back(input.noStrokeInput().SimulationTick);
      lateStrokes += input.hasLateStrokeInput();
      throws += input.hasThrowInput();
      receives += input.hasReceiveBallInput();
    }
    for (GameEntity& entity : contexts.game.GetGroup(GameMatcher::FixedLateDestroy)) entity.Destroy();
  }

  Contexts& contexts;
  std::vector<StrokeInputComponent> strokes;
  std::vector<MoveInputComponent> moves;
  std::vector<int32_t> noStrokes;
  int lateStrokes = 0, throws = 0, receives = 0;
};

// Player 1 is the one who holds the device.
struct InputWorld {
  explicit InputWorld(int32_t strokeSeed = 1) {
    player.isLocal(true);
    player.isLocalPlayer(true);
    player.isSwipeTime(true);
    player.isGaussianDistribution(true);
    player.isPolarErrorMultiplierWithSwipeSpeed(true);
    player.AddRandomPolarInputType(false, 0, 0, 0, 0);
    player.AddPowerDump(true, false, false, false);
    player.ReplaceStrokeSeed(strokeSeed);
    ball.AddBallScore(80, 80, 0, 0, 0, 0);
  }

  // The player is to meet the ball so many ticks from now.
  void PlanContact(int32_t ticks) {
    player.AddReceiver(1);
    // Player and ball get the same contact, as ticks left and as an absolute tick: 10 ahead at
    // clock 100 gives 10 and 110.
    for (GameEntity* entity : {&player, &ball})
      entity->AddStrokeContact(ticks, world.gameState.clock().Tick + ticks, {1, 1, -12}, StrokeType::Forehand,
                               {}, false);
  }

  std::shared_ptr<ScriptedFinger> finger = std::make_shared<ScriptedFinger>();
  std::shared_ptr<FakeCourtView> view = std::make_shared<FakeCourtView>();
  std::shared_ptr<FakeMoveStick> stick = std::make_shared<FakeMoveStick>();
  std::shared_ptr<FakeStrokeAnalytics> analytics = std::make_shared<FakeStrokeAnalytics>();
  std::shared_ptr<FakePowerDumpLabel> label = std::make_shared<FakePowerDumpLabel>();
  // Members are initialized in the order they are declared. The fakes and this pointer must stay
  // above world, whose setup uses them, and the entities below it. The lambdas hold this, so the
  // object must not be copied or moved.
  std::shared_ptr<InputWitness> seen;
  MatchWorld world{
      {"StrokeInputTimeoutCreateSystem", "PlayerInputSystems", "InputWitness", "AimCleanupSystem",
       "StrokeInputTimeoutCleanupSystem", "SwipeCleanupSystem", "InputCleanupSystem"},
      7,
      [this](SystemRegistry& registry, core::Services& services) {
        RegisterRulesSystems(registry);
        // The name must match the one in the list above. The match and the test share the witness
        // made here.
        registry.Add("InputWitness", [this](MatchBuild& build) {
          return seen = std::make_shared<InputWitness>(build.Contexts);
        });
        services.Provide<ISwipeSource>(finger);
        services.Provide<ICourtView>(view);
        services.Provide<IMoveStick>(stick);
        services.Provide<IStrokeAnalytics>(analytics);
        services.Provide<IPowerDumpDebugLabel>(label);
      }};
  GameEntity& player = world.AddPlayer(1, {1, 0, -12});
  GameEntity& opponent = world.AddPlayer(2, {0, 0, 12});
  GameEntity& ball = world.AddBall(2, {0, 1, 12}, {0, 6, -22});
};

}  // namespace match::testing
