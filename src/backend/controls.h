#pragma once

#include "engine/core/json.h"
#include "foundation/time/clock.h"

namespace backend {

// What operators, developers and tests change while the back end runs: controls.json in its data folder, read
// whenever it has changed. Everything is optional.
//
//   {"clock": 86400,                                        // seconds that the back end's time runs ahead
//    "downloadSpeed": 2000,                                 // bytes a second from the object storage
//    "newPlayer": "seasoned_player",                        // the document with which accounts begin
//    "connectionsWithoutLogin": 2000, "newAccountsAnHour": 5000,  // from one address
//    "leastFreeDisk": 2e9,                                  // bytes, see HasRoomOnDisk and HasRoomFor
//    "standInLogins": true,                                 // see AllowsStandInLogins
//    "cheats": true,                                        // players may give themselves currencies
//    "answers": {"metagame.shopHandler.buy": {
//      "code": "DOZ-500", "msg": "", "payload": {},         // in place of the real answer
//      "delay": 1.5,                                        // seconds
//      "silent": true}},                                    // no answer at all
//    "scopes": {"panic-system": {"Enabled": true}}}         // of the platform's remote configuration
class Controls {
 public:
  explicit Controls(std::filesystem::path file,
                    std::chrono::milliseconds pause = {})  // between two looks at the file
      : _file(std::move(file)), _pause(pause) {}

  std::chrono::milliseconds Pause() const { return _pause; }
  int64_t ClockOffset() const;
  json::Value Answer(std::string_view route) const;        // null when nothing is set
  json::Value Scope(std::string_view name) const;          // null when nothing is set
  int64_t DownloadSpeed() const;                           // 0: unlimited
  std::string NewPlayer() const;                           // the document's name
  int64_t MaxAnonymousConnections(int64_t usually) const;  // connected from one address, without a login
  int64_t MaxNewAccounts(uint32_t address) const;          // created from one address in an hour
  // Whether the disk has room for more than players' progress. Some space is always kept for that: if the
  // database couldn't write, nobody could play on.
  bool HasRoomOnDisk() const;
  // Whether the disk has room for data that anybody may send. This needs more free space than HasRoomOnDisk,
  // so that players come first. Each address may store 1 MB a second: after a larger request it waits until
  // that is made up for.
  bool HasRoomFor(uint32_t address, size_t bytes) const;
  // Login providers are only imitated here: whoever knows somebody's id there gets into their account. That does
  // no harm in a back end that a game has started for its own machine. Elsewhere an operator has to allow it.
  bool AllowsStandInLogins() const;
  bool AllowsCheats() const;
  void OpenToOthers() { _isOpen = true; }

 private:
  json::Value Read() const;
  int64_t Number(std::string_view key, int64_t otherwise = 0) const;
  bool HasFreeDisk(uintmax_t reserves) const;

  const std::filesystem::path _file;
  const std::chrono::milliseconds _pause;
  mutable std::mutex _lock;
  mutable std::chrono::steady_clock::time_point _nextCheck;
  mutable std::filesystem::file_time_type _written{};  // the file's time when it was last read
  // True if the file was read so soon after it was written that a later write may have the same time.
  mutable bool _isFresh = false;
  mutable json::Value _content;
  std::atomic<bool> _isOpen = false;
  mutable std::atomic<bool> _hasLoggedFullDisk = false;  // the log already says that the disk is full
  mutable int64_t _second = 0;
  mutable std::map<uint32_t, size_t> _stored;  // bytes by address; each second takes 1 MB off
};

// The back end's time, for everything that ends or repeats. What lasts seconds or minutes and isn't stored
// uses the steady time instead, because the machine's clock may be set back.
class Clock final : public foundation::IClock {
 public:
  explicit Clock(const Controls& controls) : _controls(controls) {}

  int64_t Now() const override { return NowInMilliseconds() / 1000; }
  int64_t NowInMilliseconds() const override;
  std::string UTCDateTimeNow() const override;
  int64_t Steady() const { return SteadyInMilliseconds() / 1000; }  // seconds since an arbitrary moment
  int64_t SteadyInMilliseconds() const;
  void Move(int64_t seconds) { _moved += seconds; }

  std::string TimestampIn(int64_t seconds) const { return ToText(Now() + seconds); }
  static std::string ToText(int64_t unixSeconds);  // 2026-12-18T11:02:41Z

 private:
  const Controls& _controls;
  std::atomic<int64_t> _moved = 0;
};

}  // namespace backend
