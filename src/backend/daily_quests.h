#pragma once

#include "backend/services.h"
#include "metagame/model/seasons/quest.h"

namespace backend {

// A player's quests, as content/metagame/daily_quests.json gives them: one of each difficulty, new ones every
// day. Of former days those stay that he finished and hasn't claimed.
class DailyQuests {
 public:
  DailyQuests(Player& player, Services& services);

  json::Value Answer() const;  // as clients read them
  void CountWin();             // tells the player's client
  void Reroll(const std::string& id, bool isForVideo);
  metagame::Quest Claim(const std::string& id);  // Refusal unless it is finished and not claimed yet

 private:
  using Quests = std::vector<metagame::Quest>;

  metagame::Quest Draw(const std::string& difficulty, size_t number) const;
  Quests Read(const json::Value& list) const;
  void Save();

  Player& _player;
  Services& _services;
  const json::Value _rules;
  int64_t _day = 0;
  int32_t _rerolls = 0, _videoRerolls = 0;  // of today
  Quests _active, _unclaimedExpired;
};

}  // namespace backend
