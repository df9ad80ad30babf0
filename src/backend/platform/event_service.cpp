#include "backend/platform/json_route.h"
#include "backend/platform/platform_services.h"
#include "engine/core/fields.h"
#include "engine/core/files.h"
#include "foundation/security/uuid_validator.h"

namespace backend {

namespace {

class Events {
 public:
  explicit Events(const std::filesystem::path& folder)
      : _file(folder / "events.jsonl"), _takenFile(folder / "events_taken.json") {
    std::filesystem::create_directories(folder);
    const auto stored = core::ReadFile(_takenFile);
    if (!stored) return;
    const json::Value taken = json::Parse(*stored, _takenFile.string());
    _size = taken.At("size").UInt();
    _batches = json::Read<Batches>(taken.At("batches"));
  }

  void Take(const json::Value& batch) {
    const std::string install = batch.At("install").Text();
    if (!foundation::UUIDValidator::IsValidUUID(install)) throw core::Argument("the install is no UUID");
    const int64_t number = batch.At("batch").Int();
    std::string lines;
    for (const json::Value& event : batch.At("events").Items()) {
      json::Value line = json::Object(
          {{"app", batch["app"]}, {"install", install}, {"batch", number}, {"headers", batch["headers"]}});
      for (const auto& [key, value] : event.Members()) line.Set(key, value);
      lines += json::Write(line) + '\n';
    }

    const std::lock_guard lock(_mutex);
    const auto last = _batches.find(install);
    if (last != _batches.end() && number <= last->second) return;  // they are numbered upwards
    const uintmax_t size = Append(lines);
    Batches batches = _batches;
    batches[install] = number;
    core::ReplaceFile(_takenFile,
                      json::Write(json::Object({{"size", size}, {"batches", json::From(batches)}})));
    _size = size;
    _batches = std::move(batches);
  }

 private:
  using Batches = std::map<std::string, int64_t>;

  // Gives the file's new size. What stands behind the old one is of a batch that was never confirmed.
  uintmax_t Append(const std::string& lines) const {
    std::error_code none;
    uintmax_t size = std::filesystem::file_size(_file, none);
    if (none) size = 0;  // operators may move the file away
    if (size > _size) std::filesystem::resize_file(_file, size = _size);
    std::ofstream file(_file, std::ios::binary | std::ios::app);
    file << lines << std::flush;
    if (!file) throw core::InvalidOperation("could not write " + _file.string());
    return size + lines.size();
  }

  const std::filesystem::path _file, _takenFile;
  std::mutex _mutex;
  uintmax_t _size = 0;  // of the file, with what was confirmed
  Batches _batches;     // the last one of each install
};

}  // namespace

// Takes what games report of their players: POST /events, a batch each. Every event becomes a line of
// events.jsonl in the back end's folder, once, however often its batch comes.
void AddEventService(httplib::Server& server, const SharedPlatform& platform) {
  server.Post("/events", JsonRoute([events = std::make_shared<Events>(platform->data)](const auto& request) {
                const json::Value batch = BodyOf(request);
                events->Take(batch);
                return json::Object({{"batch", batch["batch"]}});
              }));
}

}  // namespace backend
