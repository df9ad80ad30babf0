#pragma once

#include "backend/services.h"

namespace backend {

// How far a player is among the bosses of the event that runs. Its rule in event_calendar.json has them: "metadata" is
// what clients read, the same for everybody but for "currentStage" and "hasPendingReward". He plays on his own device,
// so nobody else sees his matches.
class BossMode {
 public:
  BossMode(Services& services, Player& player);

  static void Personalize(json::Value& events, Services& services, Player& player);  // see VisibleEvents

  void CheckStages() const;  // an error for what can't be played or given
  void StartMatch();         // against the boss whose turn it is; takes a copy of his string
  void UseEnergyDrink();
  // Counts once for each match, if that can have been won by now. Whether a reward waits for him.
  bool CompleteStage(int32_t stage);
  json::Value ClaimReward();  // what it brought; nothing the next time

 private:
  const json::Value& Stages() const { return _rule.At("metadata").At("stages"); }
  int64_t LeastSeconds(const json::Value& stage) const;  // until it can be won
  bool HasPendingReward() const { return _state.At("rewards").Size() > 0; }
  void Save() { _player.data.Set("bossMode", _state); }

  Services& _services;
  Player& _player;
  json::Value _rule;
  // {"event", "stage": the boss whose turn it is, "rewards": that wait, "match": {"event", "stage", "since"} or null}
  json::Value _state;
};

}  // namespace backend
