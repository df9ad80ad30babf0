#include "backend/prize_random.h"

#include "backend/players.h"

namespace backend {

constexpr int32_t kEnd = std::numeric_limits<int32_t>::max();

int32_t PrizeRandom::Next() {
  _players.AdmitDraw();
  return _seeded ? _seeded->Next() : static_cast<int32_t>(_device() % kEnd);
}

double PrizeRandom::NextDouble() { return Next() * (1.0 / kEnd); }

}  // namespace backend
