#pragma once

#include "engine/core/vector.h"
#include "match/model/bullseye_hit_target_type.h"
#include "match/model/player_item.h"

namespace match {

class ContentReader;

// A number of balls at one target, which moves round a closed path.
struct BullseyeSetupTurn {
  explicit BullseyeSetupTurn(const ContentReader& in);

  int32_t BallCount;
  float TargetRadius;                    // metres
  float TargetPercentA, TargetPercentB;  // the inner and the middle ring's width, as parts of the radius
  float AnimationTime;                   // seconds for the whole path
  std::vector<core::Vector2> AnimationKeys;
};

// The bullseye minigame's turns and points.
class BullseyeMatchSetup {
 public:
  explicit BullseyeMatchSetup(const ContentReader& in);

  // Returns the setup for a player who pays to continue: they play some turns again, counted from 1, for
  // other points.
  BullseyeMatchSetup ContinueRules(double scoreMultiplier, std::span<const int32_t> turns) const;

  const std::vector<BullseyeSetupTurn>& Turns() const { return _turns; }
  int32_t GetScore(BullseyeHitTargetType ring) const;
  bool IsPremiumRound() const { return _scoreMultiplier != 1; }  // the player has paid for other points
  int32_t BallCountFrom(size_t turn) const;                      // the balls of this turn and all later ones

  // The cards that everybody plays with; their types are not filled in.
  const std::vector<PlayerItem>& CharacterItem() const { return _characterItem; }

 private:
  std::vector<BullseyeSetupTurn> _turns;
  std::array<int32_t, 3> _scores;  // from the inner ring out
  double _scoreMultiplier = 1;
  std::vector<PlayerItem> _characterItem;
};

}  // namespace match
