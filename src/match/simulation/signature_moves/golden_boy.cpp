/*
 * Turns used-up stamina into agility and stroke power. The trigger system begins the move once the
 * player has stamina, and from then on the bonus system works out the share anew whenever it runs,
 * so the bonus shrinks again if stamina returns.
 */
#include "match/model/components/golden_boy_component.h"
#include "match/model/components/stamina_component.h"
#include "match/model/game_entity.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/signature_moves/move_systems.h"
#include "match/simulation/signature_moves/moves.h"

// Makes the player faster and stronger the more stamina they have used up.
namespace match::moves {

namespace {

using G = GameMatcher;

class GoldenBoySystem : public BonusSystem {
 public:
  explicit GoldenBoySystem(Contexts& contexts) : BonusSystem(contexts, G::GoldenBoy) {}

 private:
  void Raise(const GameEntity& player, GameplayAttributes& attributes) override {
    GoldenBoyComponent& move = player.goldenBoy();
    const float used = 1 - player.stamina().GetCurrentRatio();
    // The upper limit of 0.99 keeps this at 0.01 or more, so the division below can't be by zero.
    const float whole = 1 - std::clamp(move.MaxBuffStaminaThreshold, 0.f, 0.99f);
    // With a threshold of 0.2, whole is 0.8. A stamina ratio of 0.6 then gives 0.4 / 0.8 = 0.5,
    // and a ratio of 0.2 or less gives the full share of 1.
    SetStaminaShare(player, move.NormalizedConsumedStamina, std::clamp(used / whole, 0.f, 1.f));
    const float share = move.NormalizedConsumedStamina;
    attributes.UpdateAgilityBonus(NormalizeBuff(move.SpeedBuff, 1, share));
    attributes.UpdateStrokeBonus(StrokeType::Forehand, NormalizeBuff(move.ForehandPowerBuff, 1, share), 1);
    attributes.UpdateStrokeBonus(StrokeType::Backhand, NormalizeBuff(move.BackhandPowerBuff, 1, share), 1);
  }
};

class GoldenBoyTriggerSystem : public StaminaTriggerSystem {
 public:
  explicit GoldenBoyTriggerSystem(Contexts& contexts) : StaminaTriggerSystem(contexts, G::GoldenBoy) {}
};

}  // namespace

void RegisterGoldenBoy(SystemRegistry& registry) {
  AddMove<GoldenBoySystem, GoldenBoyTriggerSystem>(registry, G::GoldenBoy, "GoldenBoySystems",
                                                   "GoldenBoyVisualSystem");
}

}  // namespace match::moves
