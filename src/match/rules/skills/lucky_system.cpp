#include "engine/core/rect.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/character_lucky_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/random_polar_input_type_component.h"
#include "match/model/components/rect_component.h"
#include "match/model/components/seed_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/stroke_info_component.h"
#include "match/model/components/stroke_seed_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/config/official_review.h"
#include "match/simulation/random_util.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/geometry_util.h"

namespace match {

namespace {

using core::Vector2;
using core::Vector3;
using M = GameMatcher;
using S = GameStateMatcher;

constexpr int32_t kDrawsOfAChance = 4;  // one for the chance, one for the distance, two for the direction

Vector2 OnGround(Vector3 point) { return {point.x, point.z}; }

// Returns how far from its target the ball may land: two standard deviations of the stroke's error.
float Radius(const GameEntity& player) { return 2 * player.randomPolarInputType().C; }

// A lucky character whose stroke misses the court, though aimed close to a line, may get another landing
// point around the same target.
class LuckySystem : public ecs::IExecuteSystem {
 public:
  LuckySystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config)
      : _contexts(contexts),
        _config(std::move(config)),
        _aiming(contexts.game.GetGroup(M::AllOf(M::Clock, M::StrokeInfo, M::Player, M::GameplayAttributes,
                                                M::StrokeSeed, M::StrokeContact, M::RandomPolarInputType,
                                                M::Team, M::CharacterLucky)
                                           .NoneOf(M::Stroker))),
        // Excludes serving players: they may have swiped already, and keep their luck until the stroke.
        _lucky(contexts.game.GetGroup(M::AllOf(M::Player, M::CharacterLucky).NoneOf(M::Stroker, M::Serving))),
        _rallyStarts(contexts.gameState.GetGroup(
            S::AllOf(S::RallyCounter).AndAnyOf(S::Serve, S::StartRally).NoneOf(S::EndGame))) {}

  void Execute() override {
    if (!_rallyStarts.IsEmpty())
      for (GameEntity& player : _lucky) {
        player.characterLucky().Triggered = false;
        if (const auto aimed = _aimed.find(player.player().Id); aimed != _aimed.end())
          aimed->second.Before.Triggered = false;
      }
    for (GameEntity& player : _aiming) {
      StartFromFirstSwipe(player);
      if (player.characterLucky().Triggered)
        ReapplyLucky(player);
      else
        EvaluateLucky(player);
    }
  }

 private:
  // Players may swipe again until the ball comes, but the server only learns of the last swipe. So each swipe
  // starts from the luck that the player had before the first swipe for this stroke.
  struct Aimed {
    int32_t StrokeSeed = 0;
    CharacterLuckyComponent Before;
  };

  void StartFromFirstSwipe(GameEntity& player) {
    const int32_t stroke = player.strokeSeed().StrokeSeed;
    const auto [aimed, isFirst] = _aimed.try_emplace(player.player().Id);
    if (isFirst || aimed->second.StrokeSeed != stroke)
      aimed->second = {stroke, player.characterLucky()};
    else
      player.characterLucky() = aimed->second.Before;
  }

  void EvaluateLucky(GameEntity& player) const {
    if (!NeedsLuck(player)) return;
    CharacterLuckyComponent& lucky = player.characterLucky();
    const int32_t count = lucky.RandomCount;
    if (Draw(player, count) > lucky.Probability) {
      ++lucky.RandomCount;
      return;
    }
    lucky.RandomCount += kDrawsOfAChance;
    lucky.Triggered = MoveLanding(player, count + 1);
  }

  // Repeats the random draws that moved the landing point before. If luck isn't needed now or no longer
  // helps, these draws don't count as used.
  void ReapplyLucky(GameEntity& player) const {
    CharacterLuckyComponent& lucky = player.characterLucky();
    lucky.Triggered = NeedsLuck(player) && MoveLanding(player, lucky.RandomCount - kDrawsOfAChance + 1);
    if (!lucky.Triggered) lucky.RandomCount -= kDrawsOfAChance;
  }

  core::Rect GetInboundsRect(const GameEntity& player) const {
    for (const GameStateEntity& area : _contexts.gameState.GetEntitiesWithInboundsArea(player.player().Id))
      return area.rect().Value;
    return {};
  }

  bool NeedsLuck(const GameEntity& player) const {
    const core::Rect inbounds = GetInboundsRect(player);
    const StrokeInfoComponent& stroke = player.strokeInfo();
    return inbounds != core::Rect() && !inbounds.Contains(OnGround(stroke.RandomPosition)) &&
           GeometryUtil::RectCircleIntersectionCount(OnGround(stroke.TargetPosition), Radius(player),
                                                     inbounds) > 0;
  }

  float Draw(const GameEntity& player, int32_t count) const {
    return RandomUtil::GetRandomFloat(
        RandomUtil::GetSeed(_contexts.game.seed().Seed, player.strokeSeed().StrokeSeed,
                            RandomSeedType::CharacterSkill),
        count);
  }

  // Moves the landing point. Returns whether the ball now lands in bounds.
  bool MoveLanding(GameEntity& player, int32_t firstDraw) const {
    const float distance = Radius(player) * Draw(player, firstDraw);
    const float angle = 2 * core::kPi * Draw(player, firstDraw + 1);
    const float length = Draw(player, firstDraw + 2);
    const Vector2 direction = (Vector2{core::Cos(angle), core::Sin(angle)} * length).Normalized();

    StrokeInfoComponent& stroke = player.strokeInfo();
    stroke.RandomPosition =
        stroke.TargetPosition + Vector3{distance * direction.x, 0, distance * direction.y};
    stroke.StrokeVelocity = _config->TrajectoryMath->GetWorldSpaceInitialVelocity(
        *_config->WorldConstants, player.strokeContact().StrokePoint, stroke.RandomPosition,
        stroke.TimeToLand);
    return official_review::BallLandedInsideRect(
        official_review::BallEllipse::FromBounce(stroke.RandomPosition, stroke.StrokeVelocity),
        GetInboundsRect(player));
  }

  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameEntity> _aiming, _lucky;
  const ecs::Group<GameStateEntity> _rallyStarts;
  std::map<int32_t, Aimed> _aimed;  // by player
};

}  // namespace

void RegisterLuckySystem(SystemRegistry& registry) { AddSystem<LuckySystem>(registry); }

}  // namespace match
