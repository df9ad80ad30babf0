/*
 * Declares the systems that show movement input on the court. Each keeps entity groups that are
 * set up in its constructor and reads them in Execute, so input reaches the visuals through
 * entities and not through calls between the systems.
 */
#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
class ICourtView;
class InputEntity;
class Rules;
}  // namespace match

namespace presentation {

class MovementInputVisualSequence;

// Shows where the player runs, and where he tapped.
class PlayerVisualInputPositionSystem : public ecs::IExecuteSystem {
 public:
  PlayerVisualInputPositionSystem(match::Contexts& contexts, std::shared_ptr<match::ICourtView> view);
  void Execute() override;

 private:
  // Sets or hides both lines of a sequence for one player; several players would overwrite each
  // other's lines.
  void ShowLines(const match::GameEntity& player, MovementInputVisualSequence& sequence);
  void ShowTaps(MovementInputVisualSequence& sequence);

  const std::shared_ptr<match::ICourtView> _view;  // null: nobody taps
  const ecs::Group<match::GameEntity> _players, _sequences, _savedMoves;
  const ecs::Group<match::InputEntity> _taps, _moves;
  const ecs::Group<match::GameStateEntity> _running;
};

class PlayerVisualFakePositionInputSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerVisualFakePositionInputSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _visuals;
  const ecs::Group<match::InputEntity> _fakes;
};

// Reminds a new player, who stays behind in a corner, that taps move him.
class TapToMoveHintVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit TapToMoveHintVisualSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  // Needs no state of the system: the answer follows from the player's team and position and the
  // rules' areas.
  static bool IsOutOfPosition(const match::GameEntity& player, const match::Rules& rules);
  void Show(match::GameEntity& hint, const match::GameEntity& player, const match::Rules& rules);

  // Kept to create the message entity in Show. It is a reference, so the contexts must outlive the
  // system.
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _hints, _players;
  const ecs::Group<match::GameStateEntity> _rallyEnds, _rules;
};

}  // namespace presentation
