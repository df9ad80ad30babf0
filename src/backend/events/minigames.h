#pragma once

#include "backend/services.h"
#include "metagame/model/minigames/minigame_progression.h"

namespace backend {

class FreeKickPass;

// How far a player is in the running event of a minigame. Unclaimed rewards of the previous event are given
// when the player joins the new one. content/metagame/minigames.json has the rules.
class Minigame {
 public:
  // Throws for an unknown `type`. If a former event's rewards are given now, the player's open game is told to
  // load them, unless it `isLoading` anyway.
  Minigame(Services& services, Player& player, const std::string& type, bool isLoading = false);

  // Plays as a new player and gives them all prizes. Throws a core::Error for the first mistake in the rules.
  void Check();
  // Joins all running events: gives the day's tickets, and starts at zero points in a new event.
  static void Join(Services& services, Player& player, bool isLoading);
  // True if the player has all of a day's tickets, or hasn't been given today's yet. Unlike the constructor,
  // this changes nothing: it gives neither tickets nor a former event's rewards.
  static bool HasDailyTickets(const Services& services, const Player& player, const std::string& type);

  json::Value Template() const;  // as clients read it
  // Begins a match, for tokens. If one is open that began less than an hour ago, returns that instead.
  json::Value Start();
  json::Value Continue(int32_t extraRounds);  // goes on with the last match, for gems
  void Track(const json::Value& report);
  json::Value Rejoin();  // the open match, or how the last one ended; empty if there is neither
  json::Value Finish(const json::Value& report);
  json::Value ClaimUpTo(int32_t points);  // returns what was given

  // Free kick's pass, which starts over with each event.
  json::Value DescribePass() const;                                 // as clients read it
  json::Value ClaimPass(std::string_view instanceId, bool isPaid);  // returns what was given
  // Unlocks the pass after `sku` was paid for. If the order is for the pass of the previous event, which it
  // names as `event`, and the player had reached paid prizes there, gives these instead.
  void UnlockPass(std::string_view sku, std::string_view event);

 private:
  json::Value Rule(std::string_view name) const { return _rules.At(_type).At(name); }
  void CheckBarrels();
  void CheckFreeKick() const;
  void Save();
  void ReadProgression();
  json::Value TakeUpTo(int32_t points);
  bool GiveUnclaimed();
  int64_t EntryTickets() const;  // what a match costs
  json::Value Begin();
  bool GivePrizesOf(const FreeKickPass& pass);
  void KeepUnpaidPass();
  void TellToLoad() const;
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
  json::Value _state;  // {"event", "points", "claimed", "day", "match", "finished", "pass", "formerPass"}
  metagame::MinigameProgression _progression;
};

}  // namespace backend
