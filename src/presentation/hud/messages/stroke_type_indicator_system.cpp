/*
 * Decides in each step which word, if any, to show for each player. The Add methods look for
 * strokes, counters and luck that begin in this very step and collect at most one request per
 * player, where a later one replaces an earlier one. CallAnimation then offers each request to
 * both kinds of view, and the one that knows the type plays it. Apart from the player whose luck
 * was shown, nothing is carried over to the next step.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/character_lucky_visual_component.h"
#include "match/model/components/character_random_buff_skill_component.h"
#include "match/model/components/character_starting_strokes_skill_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/follow_player_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/pending_character_spin_buff_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/string_skill_indicator_view_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/stroke_type_indicator_view_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/random_buff_stats.h"
#include "match/model/spin_type.h"
#include "match/model/stroke_type.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/hud/messages/message_views.h"

namespace presentation {

namespace {

using match::GameEntity;
using match::SpinType;
using match::StrokeType;
using G = match::GameMatcher;

// Names each stroke as it begins, or rather what made it special: a critical hit, a spin, a caught ball.
class StrokeTypeIndicatorSystem : public ecs::IExecuteSystem {
 public:
  // Each value but None belongs to exactly one of the two Play functions. Critical, the counters
  // and the catches go to the string skill view, the rest to the stroke type view. A new value
  // needs a case in one of them, or it shows nothing.
  enum class IndicatorType : int32_t {
    None,
    Serve,
    Volley,
    Forehand,
    Backhand,
    Critical,
    ForehandCounter,
    BackhandCounter,
    VolleyCounter,
    ServeCounter,
    QuickCatch,
    LongCatch,
    Lucky,
    Topspin,
    Backspin
  };
  // HasSkill counts only for the four plain strokes, and SwipePercent only for a serve. Other
  // types leave both at their defaults.
  struct Request {
    IndicatorType Type = IndicatorType::None;
    bool HasSkill = false;
    int32_t SwipePercent = -1;  // −1: not shown
  };

  explicit StrokeTypeIndicatorSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  static bool IsFirstStrokingFrame(const match::GameEntity& stroker);
  static bool IsStrokeContactFrame(const match::GameEntity& receiver);
  static bool HasSkill(const match::GameEntity& player);
  static Request GetStrokeRequest(const match::GameEntity& player, bool hasSkill);

  void AddStrokes();
  void AddCounters();
  void AddLucky();
  void Add(const match::GameEntity& player, Request request);  // replaces the player's earlier request
  void CallAnimation();

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _stroking, _critical, _spin, _strokeContact, _quickCatch, _longCatch,
      _balls, _lucky;
  // Holds one entry per player at most, which Add ensures.
  std::vector<std::pair<int32_t, Request>> _requests;  // requests of one step, by player id
  // The player whose current luck has already been announced, or −1 for none. Unlike the requests,
  // it must survive from step to step.
  int32_t _luckyShownPlayerId = -1;
};

using Type = StrokeTypeIndicatorSystem::IndicatorType;

// Returns false if this view doesn't show the request's type.
bool Play(IStrokeTypeIndicatorView& view, const StrokeTypeIndicatorSystem::Request& request) {
  switch (request.Type) {
    case Type::Serve:
      // A percentage of 0 is still a value to show; just a negative one selects the animation
      // without a number.
      if (request.SwipePercent < 0)
        view.PlayServeAnimation(request.HasSkill);
      else
        view.PlayServeAnimation(request.HasSkill, request.SwipePercent);
      return true;
    case Type::Volley: view.PlayVolleyAnimation(request.HasSkill); return true;
    case Type::Forehand: view.PlayForehandAnimation(request.HasSkill); return true;
    case Type::Backhand: view.PlayBackhandAnimation(request.HasSkill); return true;
    case Type::Lucky: view.PlayLuckyAnimation(); return true;
    case Type::Topspin: view.PlayTopspinAnimation(); return true;
    case Type::Backspin: view.PlayBackspinAnimation(); return true;
    // Tells CallAnimation to leave this view's movement alone.
    default: return false;
  }
}

void Play(IStringSkillIndicatorView& view, Type type) {
  switch (type) {
    case Type::Critical: return view.PlayCritical();
    case Type::ForehandCounter: return view.PlayForehandCatchAnimation();
    case Type::BackhandCounter: return view.PlayBackhandCatchAnimation();
    case Type::VolleyCounter: return view.PlayVolleyCatchAnimation();
    case Type::ServeCounter: return view.PlayServeCatchAnimation();
    case Type::QuickCatch: return view.PlayQuickCatchAnimation();
    case Type::LongCatch: return view.PlayLongCatchAnimation();
    // Not an error: plain strokes, spins and luck arrive here too, because each request is offered
    // to both views.
    default: return;
  }
}

// Returns the counter to the stroke with which the incoming ball was hit.
Type CounterTo(StrokeType stroke) {
  // A stroke that fits none of these tests gives None, which AddCounters drops, so the player
  // keeps an earlier request.
  if (IsService(stroke)) return Type::ServeCounter;
  if (IsVolley(stroke)) return Type::VolleyCounter;
  if (IsBackhandGroundStroke(stroke)) return Type::BackhandCounter;
  if (IsForehandGroundStroke(stroke)) return Type::ForehandCounter;
  return Type::None;
}

StrokeTypeIndicatorSystem::StrokeTypeIndicatorSystem(match::Contexts& contexts)
    : _contexts(contexts),
      _stroking(contexts.game.GetGroup(G::AllOf(G::Stroking, G::StrokeTypeIndicator, G::Player, G::Clock))),
      _critical(contexts.game.GetGroup(
          G::AllOf(G::Stroking, G::Player, G::Clock).AndAnyOf(G::PowerBuff, G::CharacterCriticalBuff))),
      _spin(contexts.game.GetGroup(G::AllOf(G::Stroking, G::Player, G::Clock, G::PendingCharacterSpinBuff))),
      _strokeContact(contexts.game.GetGroup(
          G::AllOf(G::StrokeContact, G::Player, G::Clock)
              .AndAnyOf(G::ScoreBuff, G::CharacterScoreBuff, G::CharacterCounterBuff))),
      _quickCatch(contexts.game.GetGroup(G::AllOf(G::Stroking, G::Player, G::Clock, G::QuickCatch))),
      _longCatch(contexts.game.GetGroup(G::AllOf(G::Stroking, G::Player, G::Clock, G::LongCatchBoost))),
      _balls(contexts.game.GetGroup(G::AllOf(G::FlightState, G::Owner))),
      _lucky(contexts.game.GetGroup(G::AllOf(G::Player, G::CharacterLucky, G::CharacterLuckyVisual))) {
  // Room for one request from each of two players; more would still work, with another allocation.
  _requests.reserve(2);
}

void StrokeTypeIndicatorSystem::Execute() {
  // Without this, the requests of the last step would play again.
  _requests.clear();
  // The order of these calls is the order of rank: luck replaces a counter, and a counter replaces
  // whatever AddStrokes found.
  AddStrokes();
  AddCounters();
  AddLucky();
  CallAnimation();
}

// Later requests matter more, and replace earlier ones.
void StrokeTypeIndicatorSystem::AddStrokes() {
  // The loops run from the plainest news to the most special. A player who begins a forehand with
  // a critical buff and a pending topspin gets Forehand, then Critical, then Topspin, and only
  // Topspin is shown.
  for (const GameEntity& player : _stroking)
    if (IsFirstStrokingFrame(player)) Add(player, GetStrokeRequest(player, HasSkill(player)));
  for (const GameEntity& player : _critical)
    if (IsFirstStrokingFrame(player)) Add(player, {Type::Critical});
  for (const GameEntity& player : _spin) {
    const SpinType spin = player.pendingCharacterSpinBuff().Type;
    // A pending buff without a spin must not replace the stroke's name. Any spin other than
    // topspin is announced as backspin.
    if (spin != SpinType::None && IsFirstStrokingFrame(player))
      Add(player, {spin == SpinType::Topspin ? Type::Topspin : Type::Backspin});
  }
  for (const GameEntity& player : _quickCatch)
    if (IsFirstStrokingFrame(player)) Add(player, {Type::QuickCatch});
  for (const GameEntity& player : _longCatch)
    if (IsFirstStrokingFrame(player)) Add(player, {Type::LongCatch});
}

void StrokeTypeIndicatorSystem::AddCounters() {
  for (const GameEntity& player : _strokeContact) {
    // The group also holds players in the steps before and after; this lets the counter through
    // once per contact.
    if (!IsStrokeContactFrame(player)) continue;
    for (const GameEntity& ball : _balls) {
      // A ball that this player owns is his own stroke, not one to counter.
      if (ball.owner().Id == player.player().Id) continue;
      // The flight state tells how the opponent hit the ball, so a counter is named after that
      // stroke and not after the player's answer.
      const Type counter = CounterTo(ball.flightState().StrokeType());
      if (counter != Type::None) Add(player, {counter});
    }
  }
}

// Shows each stroke of luck once.
void StrokeTypeIndicatorSystem::AddLucky() {
  for (const GameEntity& player : _lucky) {
    const int32_t id = player.player().Id;
    const bool isShown = id == _luckyShownPlayerId;
    // Acts on changes only. When player 7 becomes lucky, Active is true and isShown false: the id
    // is stored and the word requested. In the next steps both are true and nothing happens. Once
    // Active turns false, the id goes back to −1 without a word, so that the next luck is
    // announced again.
    if (player.characterLuckyVisual().Active == isShown) continue;
    _luckyShownPlayerId = isShown ? -1 : id;
    if (!isShown) Add(player, {Type::Lucky});
  }
}

void StrokeTypeIndicatorSystem::Add(const GameEntity& player, Request request) {
  const int32_t id = player.player().Id;
  const auto earlier = std::ranges::find(_requests, id, [](const auto& entry) { return entry.first; });
  if (earlier == _requests.end())
    _requests.emplace_back(id, request);
  else
    earlier->second = request;
}

void StrokeTypeIndicatorSystem::CallAnimation() {
  for (const auto& [playerId, request] : _requests) {
    // The view lookups take a 16-bit id, so player ids have to fit into that range.
    const auto id = static_cast<int16_t>(playerId);
    // Interpolation is switched off just for a view that really plays; one that ignores the type
    // keeps its setting.
    for (const GameEntity& entity : _contexts.game.GetEntitiesWithStrokeTypeIndicatorView(id))
      if (Play(*entity.strokeTypeIndicatorView().View, request)) entity.followPlayer().Lerp = false;
    for (const GameEntity& entity : _contexts.game.GetEntitiesWithStringSkillIndicatorView(id))
      Play(*entity.stringSkillIndicatorView().View, request.Type);
  }
}

bool StrokeTypeIndicatorSystem::IsFirstStrokingFrame(const GameEntity& stroker) {
  // True for a single tick: a stroke with StartTick 100 is announced at tick 101. The test is for
  // equality, so a player whose clock isn't seen at that tick gets no announcement.
  return stroker.clock().Tick == stroker.stroking().StartTick + 1;
}

bool StrokeTypeIndicatorSystem::IsStrokeContactFrame(const GameEntity& receiver) {
  const auto& contact = receiver.strokeContact();
  // Counts back from the stroke to where its movement starts. With StrokeTick 250 and 20 ticks
  // from the initial position, this is true at tick 250 − 20 + 1 = 231 only.
  return receiver.clock().Tick == contact.StrokeTick - contact.TicksFromInitialPosition + 1;
}

bool StrokeTypeIndicatorSystem::HasSkill(const GameEntity& player) {
  const StrokeType stroke = player.stroking().StrokeType;
  // Whoever has this skill is judged by it alone; a random buff isn't looked at even if this one
  // isn't triggered. It covers serves and forehands, but a forehand volley is ruled out.
  if (player.hasCharacterStartingStrokesSkill())
    return player.characterStartingStrokesSkill().triggered && (IsForehand(stroke) || IsService(stroke)) &&
           !IsVolley(stroke) && !IsBackhand(stroke);
  if (!player.hasCharacterRandomBuffSkill()) return false;
  const auto& selected = player.characterRandomBuffSkill().selectedRandomBuffStats;
  // No buff may have been selected yet, which counts as no skill.
  return selected && selected->IsActive(stroke);
}

StrokeTypeIndicatorSystem::Request StrokeTypeIndicatorSystem::GetStrokeRequest(const GameEntity& player,
                                                                               bool hasSkill) {
  const auto& stroking = player.stroking();
  // Tested before the sides, so that a volley is called a volley whether it is hit as a forehand
  // or a backhand.
  if (IsVolley(stroking.StrokeType)) return {Type::Volley, hasSkill};
  if (IsService(stroking.StrokeType)) {
    // The speed of the swipe is shown to the local player alone, and only with ThePioneer.
    const bool showsSwipe = player.isLocalPlayer() && player.hasThePioneer();
    // A normalized speed of 0.874 becomes 87; −1 keeps the number off the screen.
    return {Type::Serve, hasSkill, showsSwipe ? core::RoundToInt32(stroking.SwipeNormalizedSpeed * 100) : -1};
  }
  // A stroke of neither side still makes a request, of type None, which both views ignore unless a
  // later request replaces it.
  return {IsBackhand(stroking.StrokeType)   ? Type::Backhand
          : IsForehand(stroking.StrokeType) ? Type::Forehand
                                            : Type::None,
          hasSkill};
}

}  // namespace

void RegisterStrokeTypeIndicatorSystem(match::SystemRegistry& registry) {
  match::AddSystem<StrokeTypeIndicatorSystem>(registry);
}

}  // namespace presentation
