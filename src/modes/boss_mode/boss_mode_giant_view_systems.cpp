/*
 * Presents a boss mode match to the player: the giant's intro and shrinking, the target to hit
 * next, the shake of its steps, and reports to BossModeCallbacks. The systems never call one
 * another. Those that follow the giant poll its BossModeGiantComponent in Execute and compare
 * TargetsHit with the count they saw last, so that a hit takes effect once. Tweens, the step event
 * and the pause event do their work outside Execute. Registration at the end also decides whether
 * the two reporting systems exist at all.
 */
#include "modes/boss_mode/boss_mode_giant_view_systems.h"

#include "engine/core/application.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/core/tween.h"
#include "engine/render/material.h"
#include "engine/render/particles.h"
#include "engine/render/rig/virtual_camera.h"
#include "foundation/client/haptic_service.h"
#include "foundation/time/trusted_clock.h"
#include "match/assembly/server/gameplay_match_server.h"
#include "match/model/components/boosters_component.h"
#include "match/model/components/boss_mode_giant_component.h"
#include "match/model/components/camera_impulse_source_component.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/rally_player_stroke_counter_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/model/timeout_context.h"
#include "match/simulation/giants/boss_mode_giant_systems.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/aim/target_hit_visual.h"
#include "presentation/camera/camera_impulse_source.h"
#include "presentation/characters/character_gameplay_visual.h"
#include "presentation/effects/ground_shapes.h"
#include "presentation/gameplay_assets_factory.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/short_lived_message_view.h"

namespace modes {

using core::SceneObject;
using core::Vector3;
using match::BossModeGiantComponent;
using match::GameEntity;
using G = match::GameMatcher;

namespace {

// When each part of the intro begins, in seconds. The server delays the first serve until the intro's end.
constexpr float kRaise = 0.6f, kGrow = 1.83f, kLower = 4.18f,
                kEnd = match::BossModeServeHoldSystem::IntroSeconds;

// Needs an entity that has a CharacterVisual. The groups whose giants are passed in all match on
// that component, so no test is made here.
presentation::CharacterGameplayVisual& VisualOf(const GameEntity& giant) {
  return *giant.characterVisual().Visual;
}

// Both ends are absolute scales, so tweens that follow one another must share a value where they
// meet, or the giant jumps. The tween belongs to the visual, which lets Bounce stop it through
// KillAll.
core::Tween& Scale(presentation::CharacterGameplayVisual& visual, float from, float to, float after,
                   float seconds) {
  return core::Tween::Run(
             visual, seconds,
             [&visual, from, to](float progress) {
               visual.GetTransform().SetLocalScale(Vector3::One * core::Lerp(from, to, progress));
             })
      .Delayed(after);
}

// Lights up the giant's whole body while it changes size, in beats that fade.
void Glow(presentation::CharacterGameplayVisual& visual, core::Vector4 color) {
  // Three beats in 2 s make each about 0.67 s long: 0.1 s to light up and 0.57 s to fade.
  constexpr float seconds = 2, beats = 3, rise = 0.15f;  // `rise` is a fraction of a beat
  // A new material for each glow, so that setting its color touches nothing else. The tween's copy
  // of the pointer keeps it alive while the color changes.
  const auto light = std::make_shared<render::Material>(render::Toon(), render::Queue::Transparent);
  light->SetVector("_Color", color);
  light->SetFloat("_OutlineWidth", 0);
  // A glow that Bounce cut short may have left its overlay on the body. Removing it first keeps
  // the number of overlays at one.
  visual.RemoveBodyMaterialOverlay();
  // Gives the same material whatever name is passed in, so the whole body flashes as one.
  visual.AddBodyMaterialOverlay([&](std::string_view) { return light; });
  core::Tween::Run(
      visual, seconds,
      [light, color](float progress) {
        // `beat` runs from 0 to 3, and `within` is the part of the current beat that has passed.
        // At progress 0.35, beat is 1.05 and within is 0.05.
        const float beat = progress * beats, within = beat - std::floor(beat);
        // The smaller of a rising and a falling line, which meet at 1 when `within` equals `rise`.
        // For within 0.05 they give 0.33 and 1.12, so the flash is 0.33.
        const float flash = std::min(within / rise, (1 - within) / (1 - rise));
        // The last factor dims each beat more than the one before. At progress 0.35, an alpha of
        // 0.7 becomes 0.7 * 0.33 * 0.65, about 0.15.
        light->SetVector("_Color", {color.x, color.y, color.z, color.w * flash * (1 - progress)});
      })
      .Eased(core::Ease::Linear)
      .OnEnd([&visual] { visual.RemoveBodyMaterialOverlay(); });
}

// Throws out 40 bits at once, since the rate is 0 and nothing loops. The object belongs to nobody
// and removes itself.
void Burst(Vector3 place, float radius) {
  SceneObject& object = SceneObject::Create("BossModeTargetHit");
  object.GetTransform().SetPosition(place);
  auto& bits = object.Add<render::ParticleSystem>();
  bits.looping = false;
  bits.duration = 0.3f;
  bits.rate = 0;
  bits.burst = 40;
  bits.shape = render::ParticleSettings::Shape::Sphere;
  bits.radius = radius;
  bits.lifetime = {0.5f, 1.1f};
  bits.speed = {2, 6};
  bits.size = {0.1f, 0.24f};
  bits.gravity = 6;
  bits.color = {1, 0.85f, 0.2f, 1};
  bits.otherColor = {0.3f, 1, 0.23f, 1};
  constexpr float seconds = 1.5f;
  // An empty tween serves as the timer. Its 1.5 s outlast the emission of 0.3 s plus the longest
  // lifetime of 1.1 s, so no bit vanishes in flight.
  core::Tween::Run(object, seconds, [](float) {}).OnEnd([&object] { object.Destroy(); });
}

}  // namespace

// The giant

BossModeGiantVisualSystem::BossModeGiantVisualSystem(match::Contexts& contexts, BossModeSounds sounds,
                                                     std::shared_ptr<BossModeCallbacks> callbacks)
    : _contexts(contexts),
      _sounds(std::move(sounds)),
      _callbacks(std::move(callbacks)),
      _giants(contexts.game.GetGroup(G::AllOf(G::BossModeGiant, G::CharacterVisual, G::Position))) {}

// The camera and the hint are objects of their own that would stay behind if the match went away
// early. EndIntro destroys the camera without resetting _camera, so the test here relies on a Ref
// reading as null once its object is gone.
BossModeGiantVisualSystem::~BossModeGiantVisualSystem() {
  if (_camera) _camera->GetObject().Destroy();
  if (_tutorial) _tutorial->DestroyView();
}

// Runs the intro's timetable until EndIntro sets _hasEnded, and from then on only watches for
// hits. Time starts to count with the first call that finds a giant.
void BossModeGiantVisualSystem::Execute() {
  if (_giants.IsEmpty()) return;
  GameEntity& giant = *_giants.begin();
  if (_hasEnded) {
    const int32_t hits = giant.bossModeGiant().TargetsHit;
    // Stores the new count and compares the old one in a single step. Two hits between calls give
    // one bounce, straight to the newest size. Hits during the intro would wait for its end,
    // because _lastHits stays at 0 until then.
    if (std::exchange(_lastHits, hits) != hits) Bounce(giant);
    return;
  }
  // Made on the first call that finds a giant, and held until EndIntro destroys it.
  if (!_block) {
    _block = &_contexts.timeout.CreateEntity();
    _block->isBlockMoveInput(true);
  }
  _time += core::Time::Delta();
  // The tests don't exclude one another, so a long frame skips nothing: a step from 0.5 s to 2 s
  // calls both LookAt and Grow.
  if (_time >= kRaise) LookAt(giant);
  if (_time >= kGrow && !std::exchange(_hasGrown, true)) Grow(giant);
  if (_time >= kEnd) EndIntro(giant);
}

// Films the giant from low above the ground near the net, to show its size. The changes of priority make the
// view blend from the match's camera and back.
void BossModeGiantVisualSystem::LookAt(const GameEntity& giant) {
  constexpr float height = 1.05f, manHeight = 1.8f;
  constexpr int beforeAllOthers = 1000, behindAllOthers = -100;
  // The initial scale, not the visual's present one, so the picture has room for the full-grown
  // giant from the start and stays still while it grows.
  const float scale = giant.bossModeGiant().InitialScale;
  if (!_camera) {
    auto& camera = SceneObject::Create("BossIntroVirtualCamera").Add<render::VirtualCamera>();
    camera.lens.fieldOfView = 48;
    _camera = &camera;
  }
  // The priority falls at kLower rather than kEnd, so that the view can blend back while this
  // camera still exists.
  _camera->priority = _time < kLower ? beforeAllOthers : behindAllOthers;
  const Vector3 place = giant.position().Position;
  // The camera stands on the side of z = 0 as seen from the giant. For a scale of 2 and a giant at
  // z = -12, the distance is 6.8 and the camera is at z = -5.2, looking at a height of 1.87 on a
  // body 3.6 high.
  const float distance = 3.4f * scale, side = place.z < 0 ? 1.f : -1.f;
  core::Transform& eye = _camera->GetTransform();
  eye.SetPosition({place.x * 0.6f, height, place.z + side * distance});
  eye.LookAt({place.x, manHeight * scale * 0.52f, place.z});
}

// Runs once, because _hasEnded closes the branch of Execute that leads here. Destroying _block
// gives the player's moves back.
void BossModeGiantVisualSystem::EndIntro(const GameEntity& giant) {
  _hasEnded = true;
  if (_camera) _camera->GetObject().Destroy();
  if (_block) std::exchange(_block, nullptr)->Destroy();
  // The extra hold of the serve is also the sign that the hint is wanted. Without it the serve
  // wouldn't wait for the player to read.
  if (giant.bossModeGiant().ServeHoldExtraSeconds > 0) ShowTutorial(giant);
}

// The first serve waits for this hint, too.
void BossModeGiantVisualSystem::ShowTutorial(const GameEntity& giant) {
  constexpr float height = 0.58f;
  _tutorial = &ui::ShortLivedMessageView::Create("BossModeTutorialView", height);
  _tutorial->Setup(
      ui::Localizer::Localize("boss_mode_tutorial_hit_targets", {giant.bossModeGiant().Targets.size()}).Text,
      nullptr);
  // The hint appears even if nobody listens. A listener has to set this function, since calling an
  // empty std::function throws.
  if (_callbacks) _callbacks->TutorialShown();
}

// The giant grows in two steps.
void BossModeGiantVisualSystem::Grow(GameEntity& giant) {
  // For a scale of 2, the visual goes from 1 to 1.5 in 0.4 s, rests for 0.18 s and reaches 2 after
  // 0.98 s. That is about 2.8 s into the intro, well before the camera leaves at kLower.
  constexpr float step = 0.4f, pause = 0.18f;
  presentation::CharacterGameplayVisual& visual = VisualOf(giant);
  _sounds->PlayEnemyGrow(&visual.GetObject());
  Glow(visual, {3, 1.5f, 0.6f, 0.7f});
  const float target = giant.bossModeGiant().CurrentScale(), half = (1 + target) / 2;
  for (const auto& [from, to, after] : {std::tuple(1.f, half, 0.f), std::tuple(half, target, step + pause)})
    Scale(visual, from, to, after, step).Eased(core::Ease::OutCubic).OnEnd([] {
      // Runs at the end of each step, so the player feels two pulses.
      foundation::HapticService::PlayGiantGrow();
    });
}

// Squeezes the giant below its new size, lets it swell past it, then settles. From 2 to a new size
// of 1.5, it goes to 1.32 in 0.5 s, to 1.62 by 0.72 s and to 1.5 at 1 s. The sound comes from
// BossModeGiantTargetVisualSystem::ShowHit.
void BossModeGiantVisualSystem::Bounce(GameEntity& giant) {
  constexpr float under = 0.88f, over = 1.08f, first = 0.5f, second = 0.22f, third = 0.28f;
  presentation::CharacterGameplayVisual& visual = VisualOf(giant);
  // Starts from the scale on screen, so a hit in the middle of an earlier bounce continues without
  // a jump.
  const float now = visual.GetTransform().LocalScale().x, target = giant.bossModeGiant().CurrentScale();
  foundation::HapticService::PlayGiantShrink();
  // Has to come before Glow and Scale, whose new tweens belong to the same visual and would be
  // stopped with the old ones.
  core::Tween::KillAll(visual);
  Glow(visual, {0.7f, 2, 3, 0.7f});
  Scale(visual, now, target * under, 0, first);
  Scale(visual, target * under, target * over, first, second);
  Scale(visual, target * over, target, first + second, third);
}

// The giant's targets

BossModeGiantTargetVisualSystem::BossModeGiantTargetVisualSystem(match::Contexts& contexts,
                                                                 BossModeSounds sounds)
    : _sounds(std::move(sounds)),
      _giants(contexts.game.GetGroup(G::AllOf(G::BossModeGiant, G::CharacterVisual, G::Position))),
      _ends(contexts.gameState.GetGroup(match::GameStateMatcher::EndGame)) {}

// Both objects are created on demand, so either may be null if the match ends early.
BossModeGiantTargetVisualSystem::~BossModeGiantTargetVisualSystem() {
  if (_target) _target->Destroy();
  if (_message) _message->GetObject().Destroy();
}

// Keeps one target object for the whole match and moves it, rather than making one for each
// target. _target and _lastHits are shared by the loop, which therefore suits a single giant.
void BossModeGiantTargetVisualSystem::Execute() {
  namespace ground = presentation::ground;
  constexpr float aboveGround = 0.02f;
  for (const GameEntity& giant : _giants) {
    const BossModeGiantComponent& state = giant.bossModeGiant();
    if (!_target) {
      constexpr core::Color red{1, 0.25f, 0.2f, 0.9f}, white{1, 1, 1, 0.9f};
      _target = &SceneObject::Create("BossModeGiantTarget");
      // The outer ring ends at 1, so the scale set further down is the target's radius on the
      // court.
      ground::AddShape(*_target,
                       ground::Joined({ground::Disc({1, 1}, white, white, 0.5f), ground::Ring(0.74f, 1, red),
                                       ground::Ring(0.26f, 0.5f, red)}));
    }
    // Comes before the target is moved, because ShowHit plays its sounds at _target, which still
    // lies where the last call put it.
    if (state.TargetsHit > _lastHits) ShowHit(giant);
    _lastHits = state.TargetsHit;
    // A negative index means that no target is active. The giant's stroke counter must also have
    // left 0, so the target stays hidden until the giant has played in the rally.
    const bool counts = _ends.IsEmpty() && state.ActiveTargetIndex >= 0 &&
                        giant.hasRallyPlayerStrokeCounter() && giant.rallyPlayerStrokeCounter().count > 0;
    _target->SetActive(counts);
    if (!counts) continue;
    const core::Vector2 center = match::TargetCenterOf(giant, state.ActiveTargetIndex);
    // The center is a point on the court, so its y is the world's z. The small height keeps the
    // shape from flickering against the ground.
    _target->GetTransform().SetPosition({center.x, aboveGround, center.y});
    _target->GetTransform().SetLocalScale(
        Vector3::One * (state.Targets[size_t(state.ActiveTargetIndex)].scale * match::kGiantTargetRadius));
  }
}

// The text rises beside the giant, so that the two don't overlap.
void BossModeGiantTargetVisualSystem::ShowHit(const GameEntity& giant) {
  constexpr float letters = 44, height = 0.6f, beside = 2.4f;
  const BossModeGiantComponent& state = giant.bossModeGiant();
  // Targets are hit in the order of the list, so the last one hit is at TargetsHit - 1. Execute
  // calls this only after the count has risen, which keeps the index from being negative.
  const core::Vector2 center = match::TargetCenterOf(giant, state.TargetsHit - 1);
  const Vector3 place{center.x, height, center.y};
  const float giantX = giant.position().Position.x, away = center.x - giantX;
  // Keeps the target's side of the giant but at least 2.4 away from it. With the giant at x = 1, a
  // target at 1.5 puts the words at 3.4, and one at 4.5 leaves them at 4.5.
  const float words = giantX + std::copysign(std::max(std::abs(away), beside), away);
  if (!_message) _message = &presentation::GameplayAssetsFactory().CreateTargetHitVisual();
  _message->PlayHitAnimationCount({words, height, center.y}, state.TargetsHit, state.Targets.size(), letters);
  constexpr float burst = 0.4f;  // for a target of scale 1
  Burst(place, burst * state.Targets[size_t(state.TargetsHit - 1)].scale);
  _sounds->PlayTargetHit(_target.Get());
  _sounds->PlayEnemyShrink(_target.Get());
}

// The giant's steps

BossModeGiantStepShakeSystem::BossModeGiantStepShakeSystem(match::Contexts& contexts)
    : _giants(contexts.game.GetGroup(G::AllOf(G::BossModeGiant, G::CharacterVisual, G::Position))),
      _sources(contexts.game.GetGroup(G::CameraImpulseSource)) {}

// Tries again on each call until a giant with a visual exists, then subscribes once. From then on
// the steps themselves call Shake. The handler captures `this`, so the subscription in _steps must
// not outlive the system.
void BossModeGiantStepShakeSystem::Execute() {
  if (_steps || _giants.IsEmpty()) return;
  _steps = VisualOf(*_giants.begin()).StepEvent.Add([this](SceneObject&, int) { Shake(); });
}

void BossModeGiantStepShakeSystem::Shake() const {
  constexpr float amplitude = 0.15f;
  for (const GameEntity& giant : _giants) {
    const BossModeGiantComponent& state = giant.bossModeGiant();
    // With a ShakeLevel of 1 and a quarter of the shrinking done, 0.75 is left and the impulse is
    // 0.1125. At 0 the steps no longer shake anything.
    const float left = (1 - state.ShrinkProgress()) * state.ShakeLevel;
    if (left <= 0) continue;
    for (GameEntity& source : _sources)
      source.cameraImpulseSource().Source->GenerateImpulseAt(left * amplitude, giant.position().Position,
                                                             Vector3::Up);
  }
}

// Reports for BossModeCallbacks

BossModeRallyTargetTrackingSystem::BossModeRallyTargetTrackingSystem(
    match::Contexts& contexts, std::shared_ptr<BossModeCallbacks> callbacks)
    : _callbacks(std::move(callbacks)),
      _points(contexts.gameState.GetGroup(
          match::GameStateMatcher::AllOf(match::GameStateMatcher::GameState, match::GameStateMatcher::Point,
                                         match::GameStateMatcher::Intermission))),
      _giants(contexts.game.GetGroup(G::BossModeGiant)) {}

// Calls _callbacks without a null test, because AddReporter makes no such system without them.
void BossModeRallyTargetTrackingSystem::Execute() {
  if (_giants.IsEmpty()) return;
  // Counts up one at a time, so two hits between calls are reported twice. This happens before
  // RallyEnded, so the rally's last hit arrives ahead of its end.
  for (const int32_t hits = (*_giants.begin()).bossModeGiant().TargetsHit; _lastHits < hits; ++_lastHits)
    _callbacks->TargetHit();
  const bool hasPoint = !_points.IsEmpty();
  // Reports only the change from no point to a point. The exchange must stand first: behind
  // `hasPoint &&` it would be skipped while there is no point, and _hasPoint would never return to
  // false.
  if (!std::exchange(_hasPoint, hasPoint) && hasPoint) _callbacks->RallyEnded();
}

BossModeDrinkTrackingSystem::BossModeDrinkTrackingSystem(match::Contexts& contexts,
                                                         std::shared_ptr<BossModeCallbacks> callbacks)
    : _contexts(contexts),
      _callbacks(std::move(callbacks)),
      _players(contexts.game.GetGroup(G::AllOf(G::Player, G::LocalPlayer))) {}

// The amounts are totals, so _used remembers how many of each drink were reported, starting from 0
// for a new id. If 1 was reported and 3 are consumed, DrinkUsed is called twice.
void BossModeDrinkTrackingSystem::Execute() {
  for (const GameEntity& player : _players)
    for (const GameEntity& holder : _contexts.game.GetEntitiesWithBoosters(player.player().Id))
      for (const match::PlayerBooster& drink : holder.boosters().EquippedBoosters)
        for (int32_t& used = _used[drink.BoosterId]; used < drink.ConsumedAmount; ++used)
          _callbacks->DrinkUsed(drink.BoosterId);
}

// The giant's opponent

BossModeAbsenceSystem::BossModeAbsenceSystem(match::Contexts& contexts, Clock clock)
    : _contexts(contexts),
      _clock(clock),
      _players(contexts.game.GetGroup(G::AllOf(G::Player, G::LocalPlayer, G::Clock))),
      _pauses(core::Application::PauseChanged.Add([this](bool isPaused) { OnPause(isPaused); })) {}

void BossModeAbsenceSystem::OnPause(bool isPaused) {
  if (isPaused) {
    // A second pause event without a return in between keeps the first time, so the absence isn't
    // cut short.
    if (!_left) _left = _clock();
  } else if (const auto left = std::exchange(_left, std::nullopt)) {
    const std::chrono::duration<float> away = _clock() - *left;
    // Each absence is measured alone and not added to earlier ones. `|=` keeps a long one on
    // record until Execute has used it, even if a short one follows.
    _wasTooLong |= away.count() >= match::MatchServerTimes().MatchAutoForfeitTimeout;
  }
}

// Turns the flag into a forfeit inside the simulation's own update rather than in the pause event.
// Without a player the flag stays set and is tried again on the next call.
void BossModeAbsenceSystem::Execute() {
  if (!_wasTooLong || _players.IsEmpty()) return;
  _wasTooLong = false;
  const GameEntity& player = *_players.begin();
  // Dated one tick after the player's clock, so that it belongs to a tick still to come.
  _contexts.input.CreateEntity().AddForfeitInput(player.clock().Tick + 1, player.player().Id);
}

// Adds the system only if somebody listens to BossModeCallbacks.
template <class System>
static void AddReporter(match::SystemRegistry& registry) {
  match::AddSystem<System>(registry, [](match::MatchBuild& build) -> std::shared_ptr<System> {
    auto callbacks = build.Services.Find<BossModeCallbacks>();
    return callbacks ? std::make_shared<System>(build.Contexts, std::move(callbacks)) : nullptr;
  });
}

void RegisterBossModeSystems(match::SystemRegistry& registry) {
  // Names the six systems registered below. A system that is renamed or added has to be changed in
  // both places.
  static const match::FeatureOrder features[] = {
      {"BossModeGiantSystems",
       "Boss Mode Giant Systems",
       {"BossModeGiantTargetVisualSystem", "BossModeGiantVisualSystem", "BossModeGiantStepShakeSystem",
        "BossModeRallyTargetTrackingSystem", "BossModeDrinkTrackingSystem", "BossModeAbsenceSystem"}}};
  RegisterFeatures(registry, features);
  using match::AddSystem;
  // Called inside the factories, so each system gets its own collection when a match is built, not
  // on registration.
  const auto sounds = [] { return std::make_shared<const presentation::BossModeAudioCollection>(); };
  AddSystem<BossModeGiantTargetVisualSystem>(registry, [sounds](match::MatchBuild& build) {
    return std::make_shared<BossModeGiantTargetVisualSystem>(build.Contexts, sounds());
  });
  // Unlike the reporters, this system is built without callbacks too, as the intro is needed
  // either way.
  AddSystem<BossModeGiantVisualSystem>(registry, [sounds](match::MatchBuild& build) {
    return std::make_shared<BossModeGiantVisualSystem>(build.Contexts, sounds(),
                                                       build.Services.Find<BossModeCallbacks>());
  });
  AddSystem<BossModeGiantStepShakeSystem>(registry);
  AddReporter<BossModeRallyTargetTrackingSystem>(registry);
  AddReporter<BossModeDrinkTrackingSystem>(registry);
  AddSystem<BossModeAbsenceSystem>(registry, [](match::MatchBuild& build) {
    return std::make_shared<BossModeAbsenceSystem>(build.Contexts, foundation::AppDateTime::UtcNow);
  });
}

}  // namespace modes
