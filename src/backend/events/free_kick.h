#pragma once

#include "metagame/model/minigames/free_kick.h"
#include "metagame/model/minigames/minigame_progression.h"

// Free kick, by the rules that content/metagame/minigames.json has for it.
namespace backend {

json::Value FreeKickMatch(const json::Value& rules, const std::string& characterId);  // as clients read it
// Returns the goals that a client reports, but no more than the targets give that can be hit within
// `seconds`. Throws a Refusal for a report that makes no sense.
int32_t CountGoals(const json::Value& match, int64_t seconds);

// Prizes for an event's goals, for everybody and for those who have paid.
class FreeKickPass {
 public:
  // `state` is the player's progress, null before the first match.
  FreeKickPass(json::Value rules, const std::string& event, const json::Value& state);

  json::Value State() const;
  // Returns the pass as clients read it. `idOf` returns the id of what a reward gives to this player.
  json::Value Describe(const std::function<std::string(const metagame::MilestoneReward&)>& idOf) const;

  void Earn(int32_t goals) { _pass.ApplyMatchProgress(goals); }
  void Unlock(std::string_view sku);  // the product that was paid for
  // Returns the next milestone's rewards, or throws a Refusal.
  std::vector<metagame::MilestoneReward> Claim(std::string_view instanceId, bool isPaid);
  // Returns the unclaimed rewards of all milestones reached; those of the paid track only if it is unlocked.
  std::vector<metagame::MilestoneReward> Unclaimed() const;

 private:
  metagame::FreeKickPassDto _pass;
};

}  // namespace backend
