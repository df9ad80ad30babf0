#pragma once

#include "foundation/time/clock.h"

namespace json {
class Value;
}

namespace metagame {

// Why and how long a player may not chat or play.
class BanInfo {
 public:
  static BanInfo FromJson(const json::Value& payload);

  const std::string& Reason() const { return _reason; }
  const std::string& AppealURL() const { return _appealUrl; }
  bool IsChildBlocked() const { return _isChildBlocked; }
  int64_t SecondsLeft() const { return std::max<int64_t>(_bannedUntil - _clock->Now(), 0); }
  bool IsBanned() const { return SecondsLeft() > 0; }
  bool IsPermanentBan() const { return SecondsLeft() > 10 * 31'536'000; }  // longer than ten years

 private:
  int64_t _bannedUntil = 0;
  std::shared_ptr<const foundation::IClock> _clock;
  std::string _reason, _appealUrl;
  bool _isChildBlocked = false;
};

}  // namespace metagame
