#pragma once

#include "backend/services.h"

namespace backend {

// How far a player is among the bosses of the running event. Its rule in event_calendar.json has them:
// "metadata" is what clients read, the same for everybody but for "currentStage" and "hasPendingReward".
// Matches are played on the player's own device, so the back end doesn't see them.
class BossMode {
 public:
  BossMode(Services& services, Player& player);

  static void Personalize(json::Value& events, Services& services, Player& player);  // see VisibleEvents

  void CheckStages() const;  // throws if a boss can't be played or a reward not given
  void StartMatch();         // against the next boss; uses up one string
  void UseEnergyDrink();
  // Counts a win, once for each boss. Ignores it if it came too soon after the last win to be real. Returns
  // whether a reward waits.
  bool CompleteStage(int32_t stage);
  json::Value ClaimReward();  // gives all waiting rewards; returns their entries

 private:
  const json::Value& Stages() const { return _rule.At("metadata").At("stages"); }
  int64_t LeastSeconds(const json::Value& stage) const;  // the shortest time in which a win is possible
  bool HasPendingReward() const { return _state.At("rewards").Size() > 0; }
  void Save() { _player.data.Set("bossMode", _state); }

  Services& _services;
  Player& _player;
  json::Value _rule;
  // {"event", "stage": the next boss, "rewards": to claim, "match": {"event", "stage", "since"} or null,
  // "lastWin": when, if ever}. "since" is for back ends of earlier releases, which fail without it.
  json::Value _state;
};

}  // namespace backend
