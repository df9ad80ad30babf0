#pragma once

#include "engine/core/event.h"
#include "match/model/signature_move_type.h"
#include "match/simulation/cheats/physics_stats_override_utils.h"

namespace match {

// What developers want changed in a running match, by the players' game ids. Only development servers provide
// it. Whatever is written here is applied in the next step and then cleared.
struct ServerCheats {
  std::map<int16_t, std::string> Stats;  // JSON; only applied at the start of the match
  std::map<int16_t, SignatureMoveType> SignatureMovesToAdd;
  std::vector<int16_t> SignatureMovesToRemove;
  std::vector<int16_t> StrongestDecks;
  bool DeckPowerForEveryone = false;
  std::vector<int16_t> TriggersToAdd, TriggersToRemove;
  std::vector<int16_t> SmallerMaxStacks;

  SpeedDependentConstants CharacterConstants;  // needed to apply Stats

  // These take effect at once.
  core::Event<int16_t> OnHandicapReach;
  core::Event<float> OnCustomSlowdownFactor;
};

}  // namespace match
