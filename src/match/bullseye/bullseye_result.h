#pragma once

namespace match {

// What a player sees at the end of a bullseye game. Clients provide it.
class IBullseyeResult {
 public:
  virtual ~IBullseyeResult() = default;
  virtual bool Open() const = 0;
  virtual void ShowView(int32_t score, int32_t receivedPrizeIndex) = 0;  // -1 for no prize
};

}  // namespace match
