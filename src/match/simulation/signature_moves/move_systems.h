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

// Systems that several moves share. A move derives its own systems from them.
namespace match::moves {

// Raises a player's attributes while their move is triggered. Snapshots don't contain attributes, so this
// also follows triggers that only the server has set or removed. Attributes that Raise() doesn't set keep
// their last value. Raise() may change the running speed (UpdateMoveSpeedBonus) only while the player
// IsReceiving; otherwise clients mispredict where the player runs after a stroke.
class BonusSystem : public ecs::IExecuteSystem {
 public:
  BonusSystem(Contexts& contexts, ecs::Holding<GameEntity> move);
  void Execute() final;

 private:
  virtual void Raise(const GameEntity& player, GameplayAttributes& attributes) = 0;

  const ecs::Group<GameEntity> _players;
};

// Calls Judge once for each of the player's strokes. JudgedFlag returns the flag in the move's component that
// remembers whether it was called.
class StrokeTriggerSystem : public ecs::IExecuteSystem {
 public:
  StrokeTriggerSystem(Contexts& contexts, ecs::Holding<GameEntity> move);
  void Execute() final;

 protected:
  virtual bool& JudgedFlag(const GameEntity& player) const = 0;
  virtual void Judge(GameEntity& player, const GameEntity& ball, const Rules& rules) const = 0;

  // Adds a stack if the ball will land in the area.
  static void AddStackIfLandingIn(const core::Rect& area, const GameEntity& ball, GameEntity& player,
                                  float maxStack);

 private:
  const ecs::Group<GameStateEntity> _points;
  const ecs::Group<GameEntity> _players, _balls;
};

// Calls Judge while a point is open, with the number of points that the player is behind.
class DeficitSystem : public ecs::IExecuteSystem {
 public:
  DeficitSystem(Contexts& contexts, ecs::Holding<GameEntity> move);
  void Execute() final;

 private:
  virtual void Judge(GameEntity& player, int32_t deficit) const = 0;

  const ecs::Group<GameStateEntity> _scores;
  const ecs::Group<GameEntity> _players;
};

// Gives the move as many stacks as the player is points behind.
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

// Triggers the move at the first serve if the player has the right deck. Decides only once in a match.
class DeckTriggerSystem : public ecs::IExecuteSystem {
 public:
  // `ofStrongest`: the move needs the strongest deck, which both players may have. Otherwise it needs a
  // weaker one.
  DeckTriggerSystem(Contexts& contexts, ecs::Holding<GameEntity> move, bool ofStrongest);
  void Execute() final;

 private:
  bool HasStrongestDeck(const GameEntity& player) const;

  const bool _ofStrongest;
  const ecs::Group<GameStateEntity> _serves;
  const ecs::Group<GameEntity> _decks, _undecided;
};

// Begins the move as soon as the player has stamina.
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

// Ends the move when the match ends.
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
