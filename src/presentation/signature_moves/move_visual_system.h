#pragma once

#include "engine/core/vector.h"
#include "match/ecs/group.h"
#include "match/ecs/matcher.h"
#include "match/ecs/system.h"
#include "match/model/signature_move_type.h"
#include "match/model/sm_sfx_type.h"
#include "match/simulation/systems/system_registry.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
}  // namespace match

namespace presentation {

class SignatureMoveCourtHighlightArea;

// What is shown of one signature move.
struct MoveVisual {
  enum Part : uint8_t { Burst = 1, Wisp = 2, Trail = 4, Ghosts = 8 };
  enum Family : uint8_t { Power, Precision, Agility };

  match::SystemId System;
  match::SignatureMoveType Type;
  ecs::Holding<match::GameEntity> Move;
  match::SmSfxType Sound = match::SmSfxType::Power;
  Family Colors = Power;       // also says where on the body the flames burn
  bool IsDelayed = false;      // moves that fire when a point begins wait until the score is gone
  core::Vector3 WispRotation;  // in degrees, relative to what the flames sit on
  int Parts = Burst | Wisp | Trail;
  float (*MaxStacks)(const match::GameEntity& player) = nullptr;  // null: the move doesn't grow
  bool IsPercentage = false;  // true for moves that grow steadily, not in stages
  // Lights up where to aim, or where to stand. `hasBounced` is about the ball that the player has struck.
  void (*LightCourt)(const match::GameEntity& player, bool hasBounced,
                     SignatureMoveCourtHighlightArea& court) = nullptr;

  static const MoveVisual& Of(match::SignatureMoveType type);  // StrongArm's if there is no such move
};

// Shows the effects of a signature move on the player who has it. They begin, grow and end with the move's
// trigger, no matter whether this client or the server detected it. If the match requests effects by a
// SignatureMoveVfx component, only the burst is repeated.
class MoveVisualSystem : public ecs::IExecuteSystem {
 public:
  MoveVisualSystem(match::Contexts& contexts, const MoveVisual& move);
  void Execute() override;

 private:
  void Show(match::GameEntity& player);
  void PlayBurst(match::GameEntity& player, bool isAsked, bool isFirst) const;
  void FollowStacks(const match::GameEntity& player) const;
  void FollowStrokes(const match::GameEntity& player) const;
  void FollowRuns(const match::GameEntity& player) const;
  int StageOf(const match::GameEntity& player) const;
  bool HasBounced(const match::GameEntity& player) const;
  struct Growth {
    int most, stacks;
  };
  Growth GrowthOf(const match::GameEntity& player) const;
  bool Has(MoveVisual::Part part) const { return _move.Parts & part; }

  const match::Contexts& _contexts;
  const MoveVisual& _move;
  const ecs::Group<match::GameEntity> _players, _balls, _courts, _screens, _repeated;
  const ecs::Group<match::GameStateEntity> _ends;
  std::map<int32_t, int> _shown;  // stages by the players' ids
};

}  // namespace presentation
