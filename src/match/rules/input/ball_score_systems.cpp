/*
 * Works out the ball's score for its next striker in stages that share the BallScore component. A
 * throw or receive input first sets it from the player's attributes, an override may then replace
 * all but ScoreOriginal, and buffs compute Score anew from ScoreOriginal. The later stages read
 * what the first one wrote, so the base score has to be set before them, as in the order of
 * registration.
 */
#include "engine/core/numbers.h"
#include "match/ecs/group.h"
#include "match/ecs/occasional_system.h"
#include "match/ecs/system.h"
#include "match/model/components/ball_score_component.h"
#include "match/model/components/ball_score_override_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/receive_ball_input_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/throw_input_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/strokes/ball_score_buff_util.h"
#include "match/simulation/strokes/stroke_util.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

using G = GameMatcher;
// BallScore must already be on the ball: the systems here assign to it and don't add it. A ball
// without a flight or a contact is left alone.
ecs::Group<GameEntity> BallsInFlight(Contexts& contexts) {
  return contexts.game.GetGroup(G::AllOf(G::Ball, G::BallScore, G::FlightState, G::StrokeContact));
}

// Sets the ball's score for the player who strikes it next. At the toss it is the serve's accuracy; when the
// ball is received, it depends on how the receiver meets it.
class BallScoreSystem : public ecs::OccasionalSystem {
 public:
  explicit BallScoreSystem(Contexts& contexts)
      : OccasionalSystem(contexts.input.GetGroup(
            InputMatcher::AnyOf(InputMatcher::ThrowInput, InputMatcher::ReceiveBallInput))),
        _contexts(contexts),
        _balls(BallsInFlight(contexts)),
        _throws(contexts.input.GetGroup(InputMatcher::ThrowInput)),
        _receives(contexts.input.GetGroup(InputMatcher::ReceiveBallInput)) {}

  void Execute() override {
    for (GameEntity& ball : _balls) {
      // Throws come before receives, so if a step holds both, the receive has the last word.
      for (const InputEntity& input : _throws) Serve(ball, input.throwInput().OwnerId);
      for (const InputEntity& input : _receives) Receive(ball, input.receiveBallInput().OwnerId);
    }
  }

 private:
  void Serve(GameEntity& ball, int32_t server) const {
    const GameEntity& player = _contexts.game.GetEntitiesWithPlayer(server).Single();
    // The fraction is dropped, not rounded: an accuracy of 72.9 gives 72.
    const int32_t score =
        core::TruncToInt32(player.gameplayAttributes().CharacterAttributes->ServeAttributes().Accuracy);
    // Replaces the whole component, so the partial scores of an earlier stroke don't linger.
    ball.ballScore() = {.ScoreOriginal = score, .Score = score};
  }

  void Receive(GameEntity& ball, int32_t receiver) const {
    const GameEntity& player = _contexts.game.GetEntitiesWithPlayer(receiver).Single();
    // Combines how the ball arrives, taken from its contact, with the receiver's own weights,
    // handicap and attributes.
    const auto score = StrokeUtil::GetRallyScore(
        ball.strokeContact().ScoreVariables, player.scoreByBallHeightWeight(),
        player.scoreHandicapParameters(), *player.gameplayAttributes().CharacterAttributes);
    // Total and parts are truncated one by one, so the parts may add up to less than the score:
    // 20.6 twice makes 41.2, stored as 41, but the parts are stored as 20 and 20.
    ball.ballScore() = {.ScoreOriginal = core::TruncToInt32(score.Total()),
                        .Score = core::TruncToInt32(score.Total()),
                        .ScoreSpeed = core::TruncToInt32(score.Speed),
                        .ScoreHeight = core::TruncToInt32(score.Height),
                        .ScoreDistance = core::TruncToInt32(score.Distance),
                        .ScoreHandicapTime = core::TruncToInt32(score.HandicapTime)};
  }

  Contexts& _contexts;
  const ecs::Group<GameEntity> _balls;
  const ecs::Group<InputEntity> _throws, _receives;
};

// Replaces the ball's score if the striker has an override, from a catch skill or from the match's setup.
class BallScoreOverrideSystem : public ecs::OccasionalSystem {
 public:
  explicit BallScoreOverrideSystem(Contexts& contexts)
      : OccasionalSystem(contexts.input.GetGroup(
            InputMatcher::AnyOf(InputMatcher::ThrowInput, InputMatcher::ReceiveBallInput))),
        _contexts(contexts),
        _balls(BallsInFlight(contexts)),
        _throws(contexts.input.GetGroup(InputMatcher::ThrowInput)),
        _receives(contexts.input.GetGroup(InputMatcher::ReceiveBallInput)) {}

  void Execute() override {
    // Stays empty when there is no input, so no player id has to stand for "nobody". As in
    // BallScoreSystem, a receive takes precedence over a throw.
    std::optional<int32_t> striker;
    for (const InputEntity& input : _throws) striker = input.throwInput().OwnerId;
    for (const InputEntity& input : _receives) striker = input.receiveBallInput().OwnerId;
    if (!striker) return;
    for (GameEntity& ball : _balls)
      for (const GameEntity& catcher : _contexts.game.GetEntitiesWithBallScoreOverride(*striker)) {
        // The override is split evenly among the four parts by integer division, which can lose up
        // to 3 points: 90 gives 22 for each part, or 88 together, while Score keeps the full 90.
        const int32_t score = catcher.ballScoreOverride().Value, part = score / 4;
        // The values go by position and depend on the order of the component's fields.
        // ScoreOriginal is carried over, so the score from before the override remains known.
        ball.ballScore() = {ball.ballScore().ScoreOriginal, score, part, part, part, part};
      }
  }

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _balls;
  const ecs::Group<InputEntity> _throws, _receives;
};

// Buffs of the receiver's strings and character raise the score.
class BallScoreStringBufferSystem : public ecs::IExecuteSystem {
 public:
  BallScoreStringBufferSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config)
      : _config(std::move(config)),
        _receivers(contexts.game.GetGroup(G::AllOf(G::Player, G::Receiver))),
        _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::BallScore, G::Owner))) {}

  // Unlike the two systems above, this one doesn't wait for an input and can run many times for
  // the same ball.
  void Execute() override {
    for (const GameEntity& receiver : _receivers) {
      if (!BallScoreBuffUtil::HasScoreBuff(receiver)) continue;
      for (GameEntity& ball : _balls) {
        // A ball that the receiver owns keeps its score; the buff is for a ball that comes from
        // someone else.
        if (ball.owner().Id == receiver.player().Id) continue;
        // Apply fills this in, but only the resulting score is used here.
        BallScoreBuffUtil::Breakdown breakdown;
        BallScoreComponent& score = ball.ballScore();
        // Starts from ScoreOriginal and not from Score, so that repeated runs don't pile up: a
        // buff that makes 55 out of 50 gives 55 again the next time.
        score.Score = BallScoreBuffUtil::Apply(receiver, score.ScoreOriginal, _config->Parameters, breakdown);
      }
    }
  }

 private:
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameEntity> _receivers, _balls;
};

}  // namespace

void RegisterBallScoreSystems(SystemRegistry& registry) {
  AddSystems<BallScoreSystem, BallScoreOverrideSystem, BallScoreStringBufferSystem>(registry);
}

}  // namespace match
