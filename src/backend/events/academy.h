#pragma once

#include "backend/services.h"
#include "metagame/model/events/gacha.h"

namespace backend {

// The academy, and how far a player is in it. content/metagame/academy.json has its prizes and guarantees as
// clients read them, the same for each tour, and for the back end alone:
//
//   {"odds": [70, 25, 5],     // of the tiers
//    "firstTickets": 3,       // a present when a player joins an event
//    "firstPityDraws": 3}     // a head start towards each guarantee, in draws
class Academy {
 public:
  Academy(Services& services, Player& player);  // joins the running event

  json::Value Instance() const;
  // Takes the tickets, draws the prizes and gives them. Returns an answer for each pull: {"prizeCode",
  // "prizeId", "fallbackType", "metadata"}.
  json::Value Draw(std::string_view instance, int32_t pulls);
  json::Value PlayerInformation() const;
  void CheckPrizes();  // gives the player all prizes. Throws for the first that can't be drawn or given

 private:
  const metagame::GachaPrize& DrawPrize();
  const metagame::GachaPrize& DrawByChance();
  bool AdvancePity(const metagame::GachaPity& pity);
  void Promise(const metagame::GachaPity& pity, int32_t draws, int32_t maxDraws);
  metagame::GachaPrize WithUsableTickets(const metagame::GachaPrize& prize) const;
  json::Value Give(metagame::GachaPrize prize);
  std::string ChooseId(const metagame::GachaPrize& prize);  // empty: the player has them all
  // Throws if the list is empty. `place` says where the document has it.
  template <class T>
  const T& OneOf(const std::vector<T>& list, const std::string& place);
  void Save();

  Services& _services;
  Player& _player;
  const json::Value _document;
  const metagame::GachaTourConfiguration _rules;
  metagame::PlayerGachaInformation _state;
};

}  // namespace backend
