#pragma once

#include "backend/services.h"
#include "metagame/model/events/wheel_prize.h"

namespace backend {

// content/metagame/wheel.json: the wedges of both wheels with their odds, and what a premium spin costs.
struct WheelWedge : metagame::WheelPrize {
  int32_t weight = 0;  // its chance, against the others'
  bool jackpot = false;
};
struct WheelDocument {
  struct Wheel {
    std::string id, productSku;
    std::vector<WheelWedge> wedges;
  };
  std::string id, name, description, segment, metadata;
  Wheel free, premium;
};

// The prize wheels, and a player's tickets to spin them: a free one each day, and those paid for.
class PrizeWheels {
 public:
  PrizeWheels(Services& services, Player& player);

  json::Value Answer();  // the wheels as their service lists them, with the day's ticket
  // Takes the ticket, draws a prize and gives it. The wheels in this answer have other keys than in Answer.
  json::Value Spin(const std::string& group, const std::string& wheel, const std::string& ticket);
  void DiscardFreeTicket(const std::string& wheel, const std::string& ticket);
  void AddPremiumTicket(const std::string& ticket, const std::string& sku);  // the product that was paid for

  void Check();  // throws a core::Error if a wheel can't be spun or a prize not be given

 private:
  void Take(std::vector<std::string>& tickets, const std::string& ticket);
  WheelDocument::Wheel SoldWith(const std::string& ticket, const WheelDocument::Wheel& wheel) const;
  const WheelWedge& Draw(const WheelDocument::Wheel& wheel);
  metagame::WheelPrize PrizeOf(const WheelWedge& wedge) const;
  json::Value Describe(const WheelWedge& wedge) const;
  json::Value Describe(const WheelDocument::Wheel& wheel, const std::vector<std::string>& tickets) const;
  json::Value Group();
  void Save();

  Services& _services;
  Player& _player;
  const WheelDocument _document;
  std::vector<std::string> _free, _premium;                // tickets
  std::map<std::string, std::vector<WheelWedge>> _wedges;  // by paid ticket: what it spins
  int64_t _nextFree = 0;                                   // Unix time of the next free ticket
};

}  // namespace backend
