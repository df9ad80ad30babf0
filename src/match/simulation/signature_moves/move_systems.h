#pragma once

#include "engine/core/rect.h"
#include "match/ecs/system.h"
#include "match/model/contexts.h"
#include "match/model/game_entity.h"
#include "match/simulation/signature_moves/signature_move.h"

namespace match {
class GameplayAttributes;
class Rules;
}  // namespace match

// Systems that several moves have. A move derives its own from them.
namespace match::moves {

// Raises a player's attributes while his move is triggered. Attributes don't travel: also what only the
// server has begun or ended begins or ends here. What Raise() leaves out stays as it has set it before. Faster feet
// (UpdateMoveSpeedBonus) count only while he IsReceiving: else clients predict his way after a stroke wrongly.
class BonusSystem : public ecs::IExecuteSystem {
 public:
  BonusSystem(Contexts& contexts, ecs::Holding<GameEntity> move);
  void Execute() final;

 private:
  virtual void Raise(const GameEntity& player, GameplayAttributes& attributes) = 0;

  const ecs::Group<GameEntity> _players;
};

// Shows each of the player's strokes to the move once. The flag in its component says that it has seen it.
class StrokeTriggerSystem : public ecs::IExecuteSystem {
 public:
  StrokeTriggerSystem(Contexts& contexts, ecs::Holding<GameEntity> move);
  void Execute() final;

 protected:
  virtual bool& IsJudged(const GameEntity& player) const = 0;
  virtual void Judge(GameEntity& player, const GameEntity& ball, const Rules& rules) const = 0;

  // One stack more if the ball will land there.
  static void StackInside(const core::Rect& area, const GameEntity& ball, GameEntity& player, float maxStack);

 private:
  const ecs::Group<GameStateEntity> _points;
  const ecs::Group<GameEntity> _players, _balls;
};

// Shows the score to the move while a point is open: how many points its player is behind.
class DeficitSystem : public ecs::IExecuteSystem {
 public:
  DeficitSystem(Contexts& contexts, ecs::Holding<GameEntity> move);
  void Execute() final;

 private:
  virtual void Judge(GameEntity& player, int32_t deficit) const = 0;

  const ecs::Group<GameStateEntity> _scores;
  const ecs::Group<GameEntity> _players;
};

// As many stacks as points behind.
template <auto MoveOf>
class DeficitTriggerSystem : public DeficitSystem {
 public:
  using DeficitSystem::DeficitSystem;

 private:
  void Judge(GameEntity& player, int32_t deficit) const override {
    auto& move = (player.*MoveOf)();
    if (std::exchange(move.LastScoreDifference, deficit) == deficit || deficit <= 0) return;
    const float before = StacksOf(player);
    player.ReplaceSignatureMoveTrigger(true, std::min(move.MaxPointDiference, static_cast<float>(deficit)));
    if (StacksOf(player) > before && !IsMaxedOut(player)) CountTrigger(player);
  }
};

// Ends the move when its player is no longer behind.
class DeficitCleanUpSystem : public DeficitSystem {
 public:
  using DeficitSystem::DeficitSystem;

 private:
  void Judge(GameEntity& player, int32_t deficit) const override {
    if (deficit <= 0) EndMove(player);
  }
};

// Decides once, at the first serve: the trigger stays unset in the whole match if the player has the wrong deck.
class DeckTriggerSystem : public ecs::IExecuteSystem {
 public:
  // Of the strongest deck, which both players may have, or of a weaker one.
  DeckTriggerSystem(Contexts& contexts, ecs::Holding<GameEntity> move, bool ofStrongest);
  void Execute() final;

 private:
  bool HasStrongestDeck(const GameEntity& player) const;

  const bool _ofStrongest;
  const ecs::Group<GameStateEntity> _serves;
  const ecs::Group<GameEntity> _decks, _undecided;
};

// Begins as soon as the player has stamina.
class StaminaTriggerSystem : public ecs::IExecuteSystem {
 public:
  StaminaTriggerSystem(Contexts& contexts, ecs::Holding<GameEntity> move);
  void Execute() final;

 private:
  const ecs::Group<GameEntity> _players;
};

// Ends the move when the next serve begins.
class ServeCleanUpSystem : public ecs::IExecuteSystem {
 public:
  ServeCleanUpSystem(Contexts& contexts, ecs::Holding<GameEntity> move);
  void Execute() final;

 private:
  const ecs::Group<GameEntity> _players;
};

// Ends the move with the match.
class MatchCleanUpSystem : public ecs::IExecuteSystem {
 public:
  MatchCleanUpSystem(Contexts& contexts, ecs::Holding<GameEntity> move);
  void Execute() final;

 private:
  const ecs::Group<GameStateEntity> _ends;
  const ecs::Group<GameEntity> _players;
};

// Ends the move with the point.
class PointCleanUpSystem : public ecs::IExecuteSystem {
 public:
  PointCleanUpSystem(Contexts& contexts, ecs::Holding<GameEntity> move);
  void Execute() final;

 private:
  const ecs::Group<GameStateEntity> _serves, _pauses;
  const ecs::Group<GameEntity> _players;
};

}  // namespace match::moves
