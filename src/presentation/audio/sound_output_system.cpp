/*
 * Turns the sound requests of a frame into calls on the gameplay, voice and ambience players.
 * Execute walks the request entities, and Play picks the player by the request's type and reads
 * the parameter component that belongs to that type. Crowd intensities also start a timer entity,
 * so that they don't last. For dialogue, a dozen small getters each boil one aspect of the match
 * down to an enum value, and the values' ids form the path given to every audience. The system
 * keeps no state between frames, so systems that make requests have to run before it to be heard
 * in the same frame.
 */
#include "engine/audio/bank.h"
#include "engine/core/log.h"
#include "engine/core/numbers.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/arena_properties_component.h"
#include "match/model/components/audience_component.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/deuce_counter_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/float_int_parameter_component.h"
#include "match/model/components/int_bool_parameter_component.h"
#include "match/model/components/int_int_parameter_component.h"
#include "match/model/components/point_component.h"
#include "match/model/components/previous_rally_stroke_counter_component.h"
#include "match/model/components/rally_stroke_counter_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/score_component.h"
#include "match/model/components/server_component.h"
#include "match/model/components/single_int_parameter_component.h"
#include "match/model/components/sound_request_component.h"
#include "match/model/components/team_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/sound_event_type.h"
#include "match/model/timeout_context.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "presentation/animation/audience_animation_systems.h"
#include "presentation/audio/dialog_event.h"
#include "presentation/audio/gameplay_audio_objects.h"
#include "presentation/ball/ball_warp_systems.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

namespace {

using match::GameEntity;
using match::GameStateEntity;
using match::SoundEventType;
using match::StrokeType;
using namespace DialogEvent;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

constexpr float kCrowdReactionTime = 10, kCrowdRallyCheerTime = 1.5f;  // seconds
// The floor keeps the crowd audible in short rallies, and the granularity is the intensity that
// each stroke adds.
constexpr float kCrowdRallyMinValue = 0.3f, kCrowdRallyCheerGranularity = 0.1f;
// Both bounds are inclusive: the tenth stroke gives full intensity, and a sum of 11 points is the
// first that counts as more than 10.
constexpr int32_t kLoudestRally = 10, kManyPoints = 11;

// Grows by 0.1 a stroke within 0.3 and 1: 2 strokes give 0.2, raised to 0.3, 6 give 0.6, and 14
// are cut to 10 and give 1.
float CrowdIntensity(int32_t strokes) {
  return std::max(float(std::min(strokes, kLoudestRally)) * kCrowdRallyCheerGranularity, kCrowdRallyMinValue);
}

// Zero or fewer strokes count as no rally. A count equal to LongRally already belongs to the
// longer state.
RallyState RallyStateOf(int32_t strokes) {
  if (strokes < 1) return RallyState::None;
  if (strokes == 1) return RallyState::OneStroke;
  if (strokes == 2) return RallyState::TwoStrokes;
  return strokes < LongRally ? RallyState::RallyState1 : RallyState::RallyState2;
}

// Home means the side of the player that the camera is anchored to, whichever team that is.
StrokerState SideOf(const GameEntity& player) {
  return player.isCameraAnchor() ? StrokerState::Home : StrokerState::Visitor;
}

// Plays what the match asked for since the last frame.
class SoundOutputSystem : public ecs::IExecuteSystem {
 public:
  // The groups are fetched once here and read again whenever a request needs them. Sharing
  // ownership of the sounds keeps them alive as long as the system.
  SoundOutputSystem(match::Contexts& contexts, std::shared_ptr<const GameplayAudioObjects> sounds)
      : _contexts(contexts),
        _sounds(std::move(sounds)),
        _requests(contexts.game.GetGroup(G::SoundRequest)),
        _servers(contexts.game.GetGroup(G::Server)),
        _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::FlightState))),
        _homePlayers(contexts.game.GetGroup(G::AllOf(G::Player, G::CameraAnchor, G::Team))),
        _strokers(contexts.game.GetGroup(G::AllOf(G::Player, G::Stroker))),
        _arenas(contexts.game.GetGroup(G::ArenaProperties)),
        _rallies(contexts.game.GetGroup(G::RallyStrokeCounter)),
        _previousRallies(contexts.game.GetGroup(G::PreviousRallyStrokeCounter)),
        _strokes(contexts.game.GetGroup(G::AllOf(G::CharacterVisual, G::Stroking, G::Clock))),
        _deuces(contexts.game.GetGroup(G::DeuceCounter)),
        _audiences(contexts.game.GetGroup(G::Audience)),
        _states(contexts.gameState.GetGroup(S::AllOf(S::GameState, S::Score, S::Rules))),
        _points(contexts.gameState.GetGroup(S::Point)) {}

  // Requests are not removed here. CreateSoundRequest marks them for late destruction, and one
  // that outlived its frame would be played again.
  void Execute() override {
    for (const GameEntity& request : _requests) Play(request);
  }

 private:
  // The type decides which parameter component must be on the request, so a new type needs both a
  // case here and a matching Add call where it is requested. The owner can be null, as it is by
  // default in CreateSoundRequest.
  void Play(const GameEntity& request) const {
    const GameplayAudioCollection& gameplay = _sounds->gameplayAudioPlayer;
    const GameplayVOAudioCollection& voices = _sounds->gameplayVoAudioPlayer;
    const ArenaAmbienceAudioCollection& ambience = _sounds->ambianceAudioPlayer;
    core::SceneObject* owner = request.soundRequest().Owner.Get();
    // Read only when a case calls it, because footsteps, ball hits, strokes and others carry a
    // different component or none.
    const auto value = [&] { return request.singleIntParameter().Value; };
    switch (request.soundRequest().Type) {
      case SoundEventType::Stroke: return PlayStroke(request);
      case SoundEventType::StrokeCollision: return gameplay.PlayStrokeCollision(owner, StrokeType(value()));
      case SoundEventType::Footstep: {
        const auto& step = request.floatIntParameter();
        return gameplay.PlayFootsteps(owner, CollisionSurfaceType(step.Value2), step.Value1);
      }
      case SoundEventType::BallHit: {
        const auto& hit = request.floatIntParameter();
        const auto surface = CollisionSurfaceType(hit.Value2);
        gameplay.PlayBallHitCourt(owner, surface, hit.Value1);
        // The net is the one surface that the audience also comments on. The path then gets its
        // net state from the ball, not from this request.
        if (surface == CollisionSurfaceType::NetStripe || surface == CollisionSurfaceType::Net)
          TriggerDialogEvent(GameState::Playing);
        return;
      }
      case SoundEventType::DialogEvent: return TriggerDialogEvent(GameState(value()));
      // The value is a number of strokes, not an intensity. The one-shot case below differs only
      // in the parameter that it sets.
      case SoundEventType::StrokeCounterRTCP:
        ambience.SetCrowdIntensityRTCP(CrowdIntensity(value()));
        return StartResetTimer(request, kCrowdRallyCheerTime);
      case SoundEventType::StrokeCounterOneShotRTCP:
        ambience.SetCrowdOneShotIntensityRTCP(CrowdIntensity(value()));
        return StartResetTimer(request, kCrowdRallyCheerTime);
      // A negative first value means that no effort level applies: -1 becomes nullopt, while 0 is
      // still a real level.
      case SoundEventType::PlayerVO: {
        const auto& voice = request.intIntParameter();
        return voices.PlayPlayerVO(
            owner, voice.ValueA < 0 ? std::nullopt : std::optional(PlayerEffortLevel(voice.ValueA)),
            PlayerVOType(voice.ValueB));
      }
      case SoundEventType::UmpireScoreOneShotVO:
        return voices.PlayUmpireScoreOneShot(owner, UmpireScoreOneShot(value()));
      case SoundEventType::UmpireScoreVO: {
        const auto& score = request.intIntParameter();
        return voices.PlayUmpireScoreSequence(owner, score.ValueA, score.ValueB);
      }
      // The stage changes only when a rally starts and otherwise keeps its value. The progression
      // is set for every state, so states without applause put it back to 0. Only the end of the
      // match starts the timer that ends the reaction.
      case SoundEventType::CrowdReaction: {
        const auto state = GameState(value());
        if (state == GameState::StartRally) ambience.SetMatchStageRTCP(GetMatchStage());
        const bool applauds = state == GameState::EndMatch || state == GameState::Point;
        ambience.SetMatchProgressionRTCP(applauds ? GetMatchProgression() : 0);
        if (state == GameState::EndMatch) StartResetTimer(request, kCrowdReactionTime);
        return;
      }
      case SoundEventType::BullsEyeScore:
        return gameplay.PlayBullseyeScore(owner, match::BullseyeHitTargetType(value()));
      case SoundEventType::BallMachineLaunch: return gameplay.PlayBallMachineLaunch(owner);
      // A practice target has no score of its own and borrows the sound of one bullseye target.
      case SoundEventType::PracticeTargetHit:
        return gameplay.PlayBullseyeScore(owner, match::BullseyeHitTargetType::TargetB);
      // These types are accepted but silent. The sound of a ball in the net comes from BallHit
      // with a net surface.
      case SoundEventType::NetHit:
      case SoundEventType::NetStripeHit: return;
    }
  }

  // The request carries only the stroke type and whether the ball is hit. The strings are looked
  // up through the owner.
  void PlayStroke(const GameEntity& request) const {
    core::SceneObject* owner = request.soundRequest().Owner.Get();
    const auto& stroke = request.intBoolParameter();
    StringSfxType strings = StringSfxType::Common;
    for (const GameEntity& player : _strokes) {
      const CharacterGameplayVisual& visual = *player.characterVisual().Visual;
      // The owner is compared by address, so it must be the very object of the character's visual,
      // as RequestSwingSound passes it. An owner that isn't found among the stroking characters
      // keeps the common strings.
      if (&visual.GetObject() == owner) strings = visual.GetStringSfxType();
    }
    _sounds->gameplayAudioPlayer.PlayStroke(owner, StrokeType(stroke.Value1), strings, stroke.Value2);
  }

  // Lets the crowd's excitement end after some time.
  void StartResetTimer(const GameEntity& request, float seconds) const {
    // Each call makes a timer entity of its own, and earlier timers run on. The owner and type go
    // along to tell which sound the expiry belongs to.
    match::TimeoutEntity& timer = _contexts.timeout.CreateEntity();
    timer.AddFixedTimer(core::SecondsToTicks(seconds, _contexts.time.FixedStep));
    timer.AddCrowdSoundsTimer(request.soundRequest().Owner, request.soundRequest().Type);
    timer.isDestroyWhenExpired(true);
  }

  // Measures how much of the game has been played by the sum of both scores. If 11 points win, 4-3
  // gives 7/12, about 0.58, and 8-6 gives 14/12, cut to 1.
  float GetMatchProgression() const {
    // Starting at 1 keeps the result above 0 even at 0-0, so a reaction differs from the 0 that is
    // set when nobody applauds.
    int32_t points = 1;
    for (const GameStateEntity& state : _states)
      points = std::max(points, state.score().ScoreTeamA + state.score().ScoreTeamB);
    // The divisor comes from Single(), so this needs the one state entity that has both score and
    // rules.
    return std::min(1.f, float(points) / float(_states.Single().rules().Rules->PointsToWinGame() + 1));
  }

  // Returns how near the leader is to winning, from 0 to 1.
  float GetMatchStage() const {
    float stage = 0;
    for (const GameStateEntity& state : _states) {
      const int32_t most = std::max(state.score().ScoreTeamA, state.score().ScoreTeamB);
      // The divisor is the score from which one more point can win: with 11 to win, a leader at 7
      // gives 7/10. The inner max avoids a division by zero when a single point wins.
      stage = float(most) / float(std::max(state.rules().Rules->PointsToWinGame() - 1, 1));
    }
    // A long game can take the leader past the divisor, as 12/10, which is cut to 1.
    return std::min(stage, 1.f);
  }

  // Plays the audience's reaction to what has just happened.
  void TriggerDialogEvent(GameState state) const {
    // Both stay None when there is no counter entity, so the path below can be built at any time
    // of the match.
    RallyState rally = RallyState::None, previousRally = RallyState::None;
    for (const GameEntity& counter : _rallies) rally = RallyStateOf(counter.rallyStrokeCounter().Count);
    for (const GameEntity& counter : _previousRallies)
      previousRally = RallyStateOf(counter.previousRallyStrokeCounter().Count);
    const ServiceState service = GetServiceState();
    // The id is made from the value's name, not its number, so renaming an enum value changes the
    // id while reordering does not.
    const auto id = [](auto value) { return audio::IdOf(core::Name(value)); };
    // The position of an id tells which aspect it stands for, so an aspect that doesn't apply
    // fills its place with None and is not left out. During a service the player slot holds the
    // server's side, otherwise the stroker's.
    const uint32_t path[] = {
        id(state),           id(rally),
        id(GetNetState()),   id(GetScoreboardState()),
        id(service),         id(GetTrajectoryState()),
        id(GetWinState()),   id(service != ServiceState::None ? GetServer() : GetStroker()),
        id(GetArenaState()), id(GetDeuceState()),
        id(previousRally),   id(_sounds->umpireGender)};
    // The path doesn't depend on the audience, so it is built once and played on each.
    for (const GameEntity& audience : _audiences)
      _sounds->ambianceAudioPlayer.PlayDialogue(audience.audience().gameObject.Get(), path);
  }

  DialogEvent::ScoreboardState GetScoreboardState() const {
    auto result = ScoreboardState::None;
    for (const GameStateEntity& state : _states) {
      // The tests run from the rarest case to the most general. With 11 to win, last is 10: 10-10
      // is Deuce, 10-7 is MatchPoint although its sum is above 10 too, 6-5 is MoreThan10 and 5-5
      // stays None.
      const int32_t a = state.score().ScoreTeamA, b = state.score().ScoreTeamB,
                    last = state.rules().Rules->PointsToWinGame() - 1;
      if (a == b && a == last)
        result = ScoreboardState::Deuce;
      else if (a != b && std::max(a, b) >= last)
        result = ScoreboardState::MatchPoint;
      else if (a + b >= kManyPoints)
        result = ScoreboardState::MoreThan10;
    }
    return result;
  }

  DialogEvent::ServiceState GetServiceState() const {
    // Several servers are logged but don't stop the sound; the last one in the group then decides.
    if (_servers.Count() > 1) logging::Error("There are two entities with ServerComponent!");
    // None means that nobody is serving, which TriggerDialogEvent also uses to choose between
    // server and stroker.
    auto result = ServiceState::None;
    for (const GameEntity& server : _servers)
      result = server.server().TimesTried == 0 ? ServiceState::FirstServe : ServiceState::SecondServe;
    return result;
  }

  DialogEvent::NetState GetNetState() const {
    auto result = NetState::None;
    // A let is tested first and so wins over a trajectory that ends in the net. A ball that is
    // neither leaves an earlier ball's result as it is.
    for (const GameEntity& ball : _balls) {
      if (ball.flightState().IsLet())
        result = NetState::NetStripe;
      else if (ball.flightState().Trajectory().IsNet())
        result = NetState::Net;
    }
    return result;
  }

  DialogEvent::TrajectoryState GetTrajectoryState() const {
    auto result = TrajectoryState::None;
    // Closeness to a line comes first, so such a ball counts as close whether it lands in or out.
    // One that lands well inside gives None.
    for (const GameEntity& ball : _balls) {
      if (ball.isCloseToLine())
        result = TrajectoryState::CloseToLine;
      else if (!LandsIn(ball))
        result = TrajectoryState::FarAway;
    }
    return result;
  }

  DialogEvent::WinState GetWinState() const {
    // Team A stands in as home when no player has the camera. If the camera's player is in team B,
    // a point for A gives Visitor.
    match::Team home = match::Team::A;
    for (const GameEntity& player : _homePlayers) home = player.team().Team;
    // Stays None until a point entity exists, so the result describes a point only once it has
    // been given.
    auto result = WinState::None;
    for (const GameStateEntity& point : _points)
      result = point.point().ScoringTeam == home ? WinState::Home : WinState::Visitor;
    return result;
  }

  // Used only when GetServiceState has found a server, so None doesn't reach the path from here.
  DialogEvent::StrokerState GetServer() const {
    auto result = StrokerState::None;
    for (const GameEntity& server : _servers) result = SideOf(server);
    return result;
  }

  DialogEvent::StrokerState GetStroker() const {
    // None goes into the path when no player is marked as the stroker.
    auto result = StrokerState::None;
    for (const GameEntity& stroker : _strokers) result = SideOf(stroker);
    return result;
  }

  DialogEvent::ArenaState GetArenaState() const {
    auto result = ArenaState::None;
    for (const GameEntity& arena : _arenas) switch (arena.arenaProperties().ArenaSize) {
        case match::ArenaSize::Small: result = ArenaState::Small; break;
        case match::ArenaSize::Medium: result = ArenaState::Medium; break;
        case match::ArenaSize::Large: result = ArenaState::Large; break;
        // A custom arena has no size that the dialogue knows, so it is treated like no arena.
        case match::ArenaSize::Custom: break;
      }
    return result;
  }

  DialogEvent::DeuceState GetDeuceState() const {
    auto result = DeuceState::None;
    for (const GameEntity& deuce : _deuces) {
      if (deuce.deuceCounter().Count > 3)
        result = DeuceState::Third;
      else if (deuce.deuceCounter().Count >= 1)
        result = DeuceState::First;
    }
    return result;
  }

  // Needed after construction for the length of a step and for creating timers.
  match::Contexts& _contexts;
  const std::shared_ptr<const GameplayAudioObjects> _sounds;
  const ecs::Group<match::GameEntity> _requests, _servers, _balls, _homePlayers, _strokers, _arenas, _rallies,
      _previousRallies, _strokes, _deuces, _audiences;
  const ecs::Group<match::GameStateEntity> _states, _points;
};

}  // namespace

// The constructor needs the audio objects as well as the contexts, so a factory fetches them from
// the services of the match being built.
void RegisterSoundOutputSystem(match::SystemRegistry& registry) {
  match::AddSystem<SoundOutputSystem>(registry, [](match::MatchBuild& build) {
    return std::make_shared<SoundOutputSystem>(build.Contexts, build.Services.Get<GameplayAudioObjects>());
  });
}

}  // namespace presentation
