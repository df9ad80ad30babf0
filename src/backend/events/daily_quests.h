#pragma once

#include "backend/services.h"
#include "metagame/model/seasons/quest.h"

namespace backend {

// Something that a player has done and quests may ask for, such as two points with a forehand.
struct QuestDeed {
  std::string_view templateId;
  std::string about;  // a stroke, a card …
  int32_t count = 1;
};

// A player's quests, as content/metagame/daily_quests.json defines them: every day a new one of each
// difficulty, and the season's. Quests of earlier days and seasons stay if they are finished but not claimed.
class DailyQuests {
 public:
  DailyQuests(Player& player, Services& services);

  void Check() const;                               // throws a core::Error for an unknown kind
  json::Value Answer() const;                       // as clients read them
  void Count(const std::vector<QuestDeed>& deeds);  // tells the player's client
  void Reroll(const std::string& id, bool isForVideo);
  metagame::Quest Claim(const std::string& id);  // throws a Refusal unless it can be claimed

  // A kind of daily quest. Players only get it if they can finish it today (see QuestLimits). Parameters may
  // leave the choice open: "<owned>" becomes something that the player owns, "<tour>" the number of their tour.
  struct Kind {
    std::string templateId;
    std::string minTourId;  // empty: all tours
    std::string event;      // the player must be able to enter it; empty: none
    core::OrderedMap<std::string, std::string> parameters;
    std::vector<int32_t> targets{1, 2, 3};  // easy, medium, hard
  };

 private:
  using Quests = std::vector<metagame::Quest>;

  void Renew();
  std::vector<Kind> OpenKinds(size_t difficulty) const;
  metagame::Quest Draw(const std::string& difficulty, int32_t number) const;
  Quests SeasonalQuests() const;
  Quests Read(const json::Value& list) const;
  void Save();

  Player& _player;
  Services& _services;
  const json::Value _rules;
  int64_t _day = 0;
  std::string _season;
  int32_t _rerolls = 0, _videoRerolls = 0;  // of today
  std::vector<std::string> _swapped;        // template ids of the quests that were exchanged today
  Quests _active, _seasonal, _unclaimedExpired;
};

}  // namespace backend
