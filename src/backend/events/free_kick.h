#pragma once

#include "metagame/model/minigames/free_kick.h"
#include "metagame/model/minigames/minigame_progression.h"

// Free kick, by the rules that content/metagame/minigames.json has for it.
namespace backend {

json::Value FreeKickMatch(const json::Value& rules, const std::string& characterId);  // as clients read it
// Of whatever its client reports no more than those targets are worth that he can have hit in so many seconds. Refusal
// for a report that makes no sense.
int32_t CountGoals(const json::Value& match, int64_t seconds);

// Prizes for an event's goals, for everybody and for those who have paid.
class FreeKickPass {
 public:
  // `state` is what a player has made of it; nothing before his first match.
  FreeKickPass(json::Value rules, const std::string& event, const json::Value& state);

  json::Value State() const;
  // As clients read it. `idOf` names what a reward gives to this player.
  json::Value Describe(const std::function<std::string(const metagame::MilestoneReward&)>& idOf) const;

  void Earn(int32_t goals) { _pass.ApplyMatchProgress(goals); }
  void Unlock(std::string_view sku);  // that was paid for
  // The next milestone's rewards, or a Refusal.
  std::vector<metagame::MilestoneReward> Claim(std::string_view instanceId, bool isPaid);
  std::vector<metagame::MilestoneReward> Unclaimed() const;  // of all that is reached and paid for

 private:
  metagame::FreeKickPassDto _pass;
};

}  // namespace backend
