#pragma once

#include "backend/services.h"
#include "metagame/model/minigames/minigame_progression.h"

namespace backend {

class FreeKickPass;

// How far a player is in the event of a minigame that runs now. What he has reached in the one before and not claimed
// is given to him when it ends. content/metagame/minigames.json has the rules.
class Minigame {
 public:
  Minigame(Services& services, Player& player, const std::string& type);  // Refusal for an unknown type

  // In all events that run: each day brings tickets, each event begins from the start.
  static void Join(Services& services, Player& player);

  json::Value Template() const;               // as clients read it
  json::Value Start();                        // for tokens; the open match, if it began lately
  json::Value Continue(int32_t extraRounds);  // the last one, for gems
  void Track(const json::Value& report);
  json::Value Rejoin();  // nothing when there is no match
  json::Value Finish(const json::Value& report);
  json::Value ClaimUpTo(int32_t points);  // what it brought

  // Free kick's pass, which begins anew with each event.
  json::Value DescribePass() const;                                 // as clients read it
  json::Value ClaimPass(std::string_view instanceId, bool isPaid);  // what it brought
  void UnlockPass(std::string_view sku);                            // that was paid for

 private:
  json::Value Rule(std::string_view name) const { return _rules.At(_type).At(name); }
  void Save();
  void ReadProgression();
  json::Value TakeUpTo(int32_t points);
  void GiveUnclaimed();
  json::Value Open(json::Value match);
  json::Value Reported(const json::Value& report) const;
  int64_t SecondsSinceStart(const json::Value& match) const;
  std::string Character() const;
  FreeKickPass Pass() const;
  json::Value FinishFreeKick(const json::Value& match);
  json::Value FinishPopABarrel(const json::Value& match);
  json::Value Finished() const;

  Services& _services;
  Player& _player;
  const std::string _type;
  const json::Value _rules;
  json::Value _state;  // {"event", "points", "claimed", "day", "match", "finished", "pass"}
  metagame::MinigameProgression _progression;
};

}  // namespace backend
