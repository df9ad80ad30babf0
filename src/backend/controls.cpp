#include "backend/controls.h"

#include <netinet/in.h>
#include <sys/statvfs.h>

#include "engine/core/files.h"
#include "engine/core/log.h"

namespace backend {

static void Check(const json::Value& controls) {
  struct Control {
    std::string_view name;
    bool (json::Value::*isRight)() const;
    const char* kind;
  };
  constexpr Control known[] = {{"clock", &json::Value::IsNumber, "a number"},
                               {"downloadSpeed", &json::Value::IsNumber, "a number"},
                               {"newPlayer", &json::Value::IsText, "a text"},
                               {"connectionsWithoutLogin", &json::Value::IsNumber, "a number"},
                               {"newAccountsAnHour", &json::Value::IsNumber, "a number"},
                               {"leastFreeDisk", &json::Value::IsNumber, "a number"},
                               {"standInLogins", &json::Value::IsBool, "true or false"},
                               {"cheats", &json::Value::IsBool, "true or false"},
                               {"answers", &json::Value::IsObject, "an object"},
                               {"scopes", &json::Value::IsObject, "an object"}};
  for (const json::Member& member : controls.Members())
    if (const auto* const control = std::ranges::find(known, member.key, &Control::name);
        control == std::end(known))
      logging::Error("controls.json: there is no control \"{name}\"", {member.key});
    else if (!(member.value.*control->isRight)())
      logging::Error("controls.json: \"{name}\" has no effect, as it isn't {kind}",
                     {member.key, control->kind});
}

json::Value Controls::Read() const {
  std::lock_guard lock(_lock);
  const auto now = std::chrono::steady_clock::now();
  if (now < _nextCheck) return _content;
  _nextCheck = now + _pause;
  constexpr std::chrono::milliseconds tick(100);  // files written within one tick may have the same time
  std::error_code missing;
  const auto written = std::filesystem::last_write_time(_file, missing);
  if (missing) {
    _content = {};
    _written = {};
  } else if (written != _written || _isFresh)
    try {
      _written = written;
      _isFresh = std::filesystem::file_time_type::clock::now() < written + tick;
      json::Value content = json::ParseFile(_file);
      Check(content);
      _content = std::move(content);
    } catch (const core::Error& error) {
      logging::Error(error, "Unreadable controls are ignored");
    }
  return _content;
}

int64_t Controls::Number(std::string_view key, int64_t otherwise) const {
  const json::Value number = Read()[key];
  return number.IsNumber() ? static_cast<int64_t>(number.Real()) : otherwise;
}

int64_t Controls::ClockOffset() const { return Number("clock"); }
int64_t Controls::DownloadSpeed() const { return Number("downloadSpeed"); }
int64_t Controls::MaxAnonymousConnections(int64_t usually) const {
  return Number("connectionsWithoutLogin", usually);
}

// Thousands of a phone company's customers may share an address, and all players behind a local proxy do. So
// the limit is generous, unless the disk is nearly full.
int64_t Controls::MaxNewAccounts(uint32_t address) const {
  const int64_t usually = !HasRoomOnDisk() ? 200 : address == htonl(INADDR_LOOPBACK) ? INT64_MAX : 5000;
  return Number("newAccountsAnHour", usually);
}

bool Controls::HasRoomOnDisk() const { return HasFreeDisk(1); }

bool Controls::HasRoomFor(uint32_t address, size_t bytes) const {
  constexpr size_t mostInSecond = 1 << 20;
  if (!HasFreeDisk(2)) return false;
  if (address == htonl(INADDR_LOOPBACK)) return true;  // a local proxy forwards everybody's requests
  const auto now = std::chrono::steady_clock::now().time_since_epoch();
  const int64_t second = std::chrono::duration_cast<std::chrono::seconds>(now).count();
  const std::lock_guard lock(_lock);
  if (const int64_t seconds = second - std::exchange(_second, second); seconds > 0) {
    const size_t madeUpFor = static_cast<size_t>(seconds) * mostInSecond;
    for (auto& [each, sum] : _stored) sum -= std::min(sum, madeUpFor);
    std::erase_if(_stored, [](const auto& entry) { return entry.second == 0; });
  }
  size_t& stored = _stored[address];
  if (stored >= mostInSecond) return false;
  stored += bytes;
  return true;
}

// Returns the disk's free space in bytes. Each file also needs an inode, even the smallest one: if the share
// of free inodes is smaller than that of free space, it counts instead.
static uintmax_t FreeBytes(const std::filesystem::path& folder) {
  struct statvfs disk {};
  if (statvfs(folder.c_str(), &disk) != 0) return UINTMAX_MAX;  // unknown
  const uintmax_t space = uintmax_t{disk.f_bavail} * disk.f_frsize;
  if (disk.f_files == 0) return space;  // the disk takes any number of files
  const double freeInodes = double(disk.f_favail) / double(disk.f_files);
  return std::min(space, static_cast<uintmax_t>(freeInodes * double(disk.f_blocks) * double(disk.f_frsize)));
}

bool Controls::HasFreeDisk(uintmax_t reserves) const {
  const uintmax_t free = FreeBytes(_file.parent_path()),
                  least = static_cast<uintmax_t>(Number("leastFreeDisk", 2'000'000'000));
  if (free >= 3 * least)
    _hasLoggedFullDisk = false;
  else if (free < 2 * least && !_hasLoggedFullDisk.exchange(true))
    logging::Error(
        "The disk runs out of space or inodes. With room for {free} bytes it takes no events, tickets and "
        "links, and below {least} only players' progress",
        {free, least});
  return free >= reserves * least;
}

bool Controls::AllowsStandInLogins() const {
  return !_isOpen || Read()["standInLogins"] == json::Value(true);
}
bool Controls::AllowsCheats() const { return Read()["cheats"] == json::Value(true); }
std::string Controls::NewPlayer() const {
  const json::Value name = Read()["newPlayer"];
  return name.IsText() ? name.Text() : "new_player";
}

json::Value Controls::Answer(std::string_view route) const { return Read()["answers"][route]; }
json::Value Controls::Scope(std::string_view name) const { return Read()["scopes"][name]; }

int64_t Clock::NowInMilliseconds() const {
  return foundation::SystemClock().NowInMilliseconds() + (_controls.ClockOffset() + _moved) * 1000;
}

int64_t Clock::SteadyInMilliseconds() const {
  const auto time = std::chrono::steady_clock::now().time_since_epoch();
  return std::chrono::duration_cast<std::chrono::milliseconds>(time).count() + _moved * 1000;
}

std::string Clock::UTCDateTimeNow() const { return core::DateTime::FromUnixSeconds(Now()).Format(); }

std::string Clock::ToText(int64_t unixSeconds) {
  return core::DateTime::FromUnixSeconds(unixSeconds).Format("yyyy-MM-ddTHH:mm:ssZ");
}

}  // namespace backend
