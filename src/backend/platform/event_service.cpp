#include "backend/controls.h"
#include "backend/database.h"
#include "backend/file_takeover.h"
#include "backend/platform/json_route.h"
#include "backend/platform/lazy.h"
#include "backend/platform/platform_services.h"
#include "foundation/security/uuid_validator.h"

namespace backend {

namespace {

class Events {
 public:
  explicit Events(const std::filesystem::path& folder)
      : _file(folder / "events.jsonl"), _taken(Database::OpenOrRecreate(folder / "events_taken.db", R"(
          CREATE TABLE IF NOT EXISTS batches (install TEXT PRIMARY KEY, last INTEGER NOT NULL) WITHOUT ROWID;
          CREATE TABLE IF NOT EXISTS confirmed (file INTEGER PRIMARY KEY, size INTEGER NOT NULL);)")) {
    ImportFile(folder / "events_taken.json", *_taken, [this](const json::Value& former) {
      for (const json::Value batches = former.At("batches"); const json::Member& last : batches.Members())
        Note(last.key, last.value.Int());
      Confirm(former.At("size").UInt());
    });
    std::optional<uintmax_t> size;
    _taken->Run("SELECT size FROM confirmed", {}, [&](const Database::Row& row) { size = row.Int(0); });
    _size = size ? *size : CurrentSize();
    if (!size) Confirm(_size);
  }

  void Take(const json::Value& batch, const Controls& controls) {
    const std::string install = batch.At("install").Text();
    if (!foundation::UUIDValidator::IsValidUUID(install)) throw core::Argument("the install is no UUID");
    const int64_t number = batch.At("batch").Int();
    const json::Value common = json::Object(
        {{"app", batch["app"]}, {"install", install}, {"batch", number}, {"headers", batch["headers"]}});
    const json::Value& events = batch.At("events");
    // Empty batches count towards no limit, so with made-up installs they could fill the disk.
    if (events.Items().empty()) return;
    // Each line repeats what all events of the batch have in common.
    constexpr size_t mostInCommon = 8 << 10, mostInAll = 1 << 20;
    const size_t inCommon = json::Write(common).size();
    if (inCommon > mostInCommon || inCommon * events.Size() > mostInAll)
      throw HttpRefusal(413, "the headers are too large for so many events");
    std::string lines;
    for (const json::Value& event : events.Items()) {
      json::Value line = common;
      for (const auto& [key, value] : event.Members()) line.Set(key, value);
      lines += json::Write(line) + '\n';
    }
    RequireRoomOnDisk(controls, lines.size());

    const std::lock_guard lock(_mutex);
    if (IsKnown(install, number)) return;
    const uintmax_t size = Append(lines);
    _taken->Begin();
    try {
      Note(install, number);
      Confirm(size);
    } catch (...) {
      _taken->RollBack();
      throw;
    }
    _taken->Commit();
    _size = size;
  }

 private:
  bool IsKnown(const std::string& install, int64_t number) const {
    bool isKnown = false;  // each install numbers its batches upwards, so its last number is enough
    _taken->Run("SELECT 1 FROM batches WHERE install = ? AND last >= ?", {install, number},
                [&](const Database::Row&) { isKnown = true; });
    return isKnown;
  }
  void Note(const std::string& install, int64_t number) const {
    _taken->Run("INSERT OR REPLACE INTO batches VALUES (?, ?)", {install, number});
  }
  void Confirm(uintmax_t size) const {
    _taken->Run("INSERT OR REPLACE INTO confirmed VALUES (1, ?)", {static_cast<int64_t>(size)});
  }

  uintmax_t CurrentSize() const {
    std::error_code none;
    const uintmax_t size = std::filesystem::file_size(_file, none);
    return none ? 0 : size;  // operators may move the file away
  }
  // Returns the file's new size. Anything behind the old size is from a batch that was never confirmed.
  uintmax_t Append(const std::string& lines) const {
    uintmax_t size = CurrentSize();
    if (size > _size) std::filesystem::resize_file(_file, size = _size);
    std::ofstream file(_file, std::ios::binary | std::ios::app);
    file << lines << std::flush;
    if (!file) throw core::InvalidOperation("could not write " + _file.string());
    return size + lines.size();
  }

  const std::filesystem::path _file;
  const std::unique_ptr<Database> _taken;  // each install's last batch
  std::mutex _mutex;
  uintmax_t _size = 0;  // of the confirmed part of the file
};

}  // namespace

// POST /events takes what games report of their players, in batches. Each event becomes one line of
// events.jsonl in the back end's folder, however often its batch is sent.
void AddEventService(httplib::Server& server, const SharedPlatform& platform) {
  const auto events = std::make_shared<Lazy<Events>>(platform->data);
  server.Post("/events", JsonRoute([platform, events](const httplib::Request& request) {
                RequireRoomOnDisk(platform->controls, 0);  // before anything else is done for it
                const json::Value batch = BodyOf(request);
                events->Get().Take(batch, platform->controls);
                return json::Object({{"batch", batch["batch"]}});
              }));
}

}  // namespace backend
