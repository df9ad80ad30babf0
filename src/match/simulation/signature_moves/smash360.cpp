/*
 * Gives a receiving player one random chance per stroke to make a forehand critical. The trigger
 * system judges the coming stroke and adds SignatureMoveTrigger, the last system turns that
 * component into a critical buff, and the clean-up system ends the move when the stroke counter
 * has moved on. LastCheck links them: it holds the stroke count that was judged last, so a
 * different current count means that the judgement is out of date.
 */
#include "engine/core/numbers.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/rally_player_stroke_counter_component.h"
#include "match/model/components/smash360_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/signature_moves/moves.h"
#include "match/simulation/strokes/ball_score_buff_util.h"
#include "match/simulation/strokes/stroke_util.h"

// A forehand against a ball that is easy to return may become critical.
namespace match::moves {

namespace {

using G = GameMatcher;

class Smash360CleanUpSystem : public ecs::IExecuteSystem {
 public:
  explicit Smash360CleanUpSystem(Contexts& contexts)
      : _players(contexts.game.GetGroup(G::AllOf(G::Smash360, G::Clockable, G::RallyPlayerStrokeCounter))) {}

  void Execute() override {
    for (GameEntity& player : _players) {
      const int32_t strokes = player.rallyPlayerStrokeCounter().count;
      // No stroke count equals -1, so a counter of zero leads to EndCriticalMove below. It also
      // lets stroke 1 of the next point be judged when stroke 1 was the last one judged before.
      int32_t& judged = player.smash360().LastCheck;
      if (strokes == 0) judged = -1;
      // The stroke has been made, or the point is over.
      if (judged != strokes) EndCriticalMove(player);
    }
  }

 private:
  const ecs::Group<GameEntity> _players;
};

class Smash360TriggerSystem : public ecs::IExecuteSystem {
 public:
  Smash360TriggerSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config)
      : _contexts(contexts),
        _config(std::move(config)),
        _receivers(contexts.game.GetGroup(
            G::AllOf(G::Smash360, G::Clockable, G::Receiver, G::StrokeContact, G::StrokeSeed,
                     G::RallyPlayerStrokeCounter, G::SignatureMoveMatchStats, G::GameplayAttributes,
                     G::ScoreByBallHeightWeight, G::ScoreHandicapParameters)
                .NoneOf(G::SignatureMoveTrigger, G::QuickCatch, G::LongCatchBoost))) {}

  void Execute() override {
    for (GameEntity& player : _receivers) {
      const int32_t strokes = player.rallyPlayerStrokeCounter().count;
      // The exchange stores the count before the other tests, so a stroke that fails them gets no
      // second chance. With LastCheck 3 and a count of 4, the stroke is judged and 4 is stored;
      // the next run finds 4 again and skips the player.
      if (strokes == 0 || std::exchange(player.smash360().LastCheck, strokes) == strokes) continue;
      // The order of the tests matters: RandomCount rises only for a forehand against a good
      // enough ball, and it is an input of the random draw. A draw equal to ChanceActivate still
      // succeeds.
      if (!IsForehand(player.strokeContact().StrokeType) || !IsBallGoodEnough(player) ||
          RandomFloat(_contexts, player, ++player.smash360().RandomCount) > player.smash360().ChanceActivate)
        continue;
      player.AddSignatureMoveTrigger(true, 1);
      CountTrigger(player);
    }
  }

 private:
  bool IsBallGoodEnough(const GameEntity& player) const {
    const Smash360Component& move = player.smash360();
    // The fraction is dropped before any buff is applied, so a total of 79.9 counts as 79 and
    // misses a minimum of 80.
    int32_t score = core::TruncToInt32(
        StrokeUtil::GetRallyScore(player.strokeContact().ScoreVariables, player.scoreByBallHeightWeight(),
                                  player.scoreHandicapParameters(),
                                  *player.gameplayAttributes().CharacterAttributes)
            .Total());
    if (!move.MinBallScoreIgnoresScoreBuff && BallScoreBuffUtil::HasScoreBuff(player)) {
      BallScoreBuffUtil::Breakdown breakdown;
      score = BallScoreBuffUtil::Apply(player, score, _config->Parameters, breakdown);
    }
    return score >= move.MinBallScoreToActivate;
  }

  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameEntity> _receivers;
};

class Smash360System : public ecs::IExecuteSystem {
 public:
  explicit Smash360System(Contexts& contexts)
      : _players(contexts.game.GetGroup(G::AllOf(G::Smash360, G::SignatureMoveTrigger))) {}

  void Execute() override {
    for (GameEntity& player : _players)
      player.ReplaceCharacterCriticalBuff(player.smash360().CriticalMultiplier);
  }

 private:
  const ecs::Group<GameEntity> _players;
};

}  // namespace

void RegisterSmash360(SystemRegistry& registry) {
  AddMove<Smash360CleanUpSystem, Smash360TriggerSystem, Smash360System>(
      registry, G::Smash360, "Smash360Systems", "Smash360VisualSystem");
}

}  // namespace match::moves
