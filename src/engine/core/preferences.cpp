/*
 * Keeps the preferences in memory and saves them as a JSON file that several running programs may
 * share. Getters and setters work on the values in the single Store, which reads the file when it
 * is first used. Each setter also records its change, and a write applies only those changes to
 * what the file holds by then. Save leaves the write to a background thread, Flush writes on the
 * calling thread, and Reload reads the file again and drops unsaved changes.
 */
#include "engine/core/preferences.h"

#include "engine/core/error.h"
#include "engine/core/file_lock.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/json.h"
#include "engine/core/log.h"

namespace core {

namespace {

constexpr std::chrono::milliseconds kLeastPause(100);  // between two writes

// Changes by this program since its last save.
struct Changes {
  bool startsAnew = false;              // all earlier values are deleted
  json::Value values = json::Object();  // null for deleted values

  bool IsEmpty() const { return !startsAnew && values.Members().empty(); }
  void Add(const Changes& later) {
    // Comes before the loop, so that the later values survive the reset and the earlier ones
    // don't.
    if (later.startsAnew) *this = {true};
    for (const auto& [key, value] : later.values.Members()) values.Set(key, value);
  }
};

class Store {
 public:
  Store() { Read(); }
  ~Store() {
    {
      std::lock_guard lock(_mutex);
      // Set under the mutex, or the writer could miss the wake-up between testing its condition
      // and falling asleep.
      _isEnding = true;
    }
    _wakeUp.notify_one();
    if (_writer.joinable()) _writer.join();
    // The writer leaves without serving a pending request, so the rest is saved here, after the
    // join.
    Write();
  }

  template <class F>
  auto Use(F&& function) {
    // The function runs under the lock, so it mustn't call the store again. The plain auto return
    // type hands back a copy, never a reference into _values.
    std::lock_guard lock(_mutex);
    return function(std::as_const(_values));
  }
  // A null value deletes the key.
  void Set(std::string_view key, const json::Value& value) {
    std::lock_guard lock(_mutex);
    if (_values[key] == value) return;  // no change: keeps what another program may have saved
    Apply(key, value, _values);
    // A deleted key stays here as null, although Apply removes it from _values; otherwise the
    // merge couldn't delete it from the file.
    _changes.values.Set(key, value);
  }
  void Clear() {
    std::lock_guard lock(_mutex);
    _values = json::Object();
    // Also forgets earlier unsaved changes, which the deletion overrides.
    _changes = {true};
  }

  void Read() {
    std::lock_guard writing(_writing);  // waits until a running write is done with the old folder
    std::lock_guard lock(_mutex);
    _file = Folders::Data() / "preferences.json";
    _values = json::Object();
    _changes = {};
    _isWanted = false;
    try {
      if (const auto text = ReadFile(_file)) _values = json::Parse(*text, _file.string());
      if (!_values.IsObject()) throw Format(_file.string() + " holds no preferences");
    } catch (const Error& error) {
      logging::Error("Preferences can't be read and start anew; the old file is kept as {copy}: {reason}",
                     {_file.string() + ".broken", error.what()});
      std::error_code ignored;
      std::filesystem::rename(_file, _file.string() + ".broken", ignored);
      // A value that parsed but is no object has already been assigned, so it is replaced here.
      _values = json::Object();
    }
  }

  void ScheduleWrite() {
    std::lock_guard lock(_mutex);
    // A request that is still waiting covers this one too, as the write takes whatever has changed
    // by then.
    if (_changes.IsEmpty() || std::exchange(_isWanted, true)) return;
    if (!_writer.joinable()) _writer = std::thread([this] { RunWriter(); });
    _wakeUp.notify_one();
  }

  void Write() {
    std::lock_guard writing(_writing);  // an older state must not overtake a newer one
    std::unique_lock lock(_mutex);
    // Cleared before the changes are taken, so a Save during the write below asks for another one.
    _isWanted = false;
    if (_changes.IsEmpty()) return;
    Changes changes = std::exchange(_changes, {});
    const json::Value values = _values;
    const std::filesystem::path file = _file;
    // Getters and setters needn't wait for the disk; what they change meanwhile gathers in the
    // emptied _changes.
    lock.unlock();
    try {
      // Covers reading, merging and replacing; otherwise another program's save in between would
      // be lost.
      FileLock others(file.string() + ".lock");
      if (!others.Take(std::chrono::minutes(1)))
        throw InvalidOperation("another program hangs while it saves");
      ReplaceFile(file, json::Write(MergeWithSaved(file, changes, values), 2));
    } catch (const std::exception& error) {
      logging::Error("Preferences can't be saved: {reason}", {error.what()});
      lock.lock();
      // Newer changes go on top: if volume = 3 failed to save and 5 was set meanwhile, 5 remains.
      changes.Add(_changes);  // the next save tries again
      _changes = std::move(changes);
    }
  }

 private:
  static void Apply(std::string_view key, const json::Value& value, json::Value& values) {
    if (value.IsNull())
      values.Remove(key);
    else
      values.Set(key, value);
  }

  // Returns the saved values with this program's changes, as practice and the whole game may run at the same
  // time and save to the same file. If the file is gone or broken, returns all of this program's values.
  static json::Value MergeWithSaved(const std::filesystem::path& file, const Changes& changes,
                                    const json::Value& values) {
    json::Value saved;
    try {
      // After DeleteAll the text isn't parsed, so the check below returns this program's values
      // alone.
      if (const auto text = ReadFile(file); text && !changes.startsAnew) saved = json::Parse(*text);
    } catch (const Error&) {
    }
    if (!saved.IsObject()) return values;
    // If the file holds a = 1, b = 2 and this program deleted a and set b to 3, the result is b =
    // 3, along with any keys that another program added.
    for (const auto& [key, value] : changes.values.Members()) Apply(key, value, saved);
    return saved;
  }

  void RunWriter() {
    std::unique_lock lock(_mutex);
    for (;;) {
      _wakeUp.wait(lock, [&] { return _isWanted || _isEnding; });
      if (_isEnding) return;
      // Write locks _mutex itself, and a std::mutex can't be locked twice by one thread.
      lock.unlock();
      Write();
      lock.lock();
      // Only the end of the program cuts the pause short; a Save during it leaves _isWanted set,
      // so the next wait returns at once.
      _wakeUp.wait_for(lock, kLeastPause, [&] { return _isEnding; });
    }
  }

  // Where both are needed, _writing is locked before _mutex; the opposite order could deadlock.
  std::mutex _mutex, _writing;
  std::condition_variable _wakeUp;
  std::filesystem::path _file;
  json::Value _values;
  Changes _changes;
  bool _isWanted = false, _isEnding = false;
  std::thread _writer;
};

Store& TheStore() {
  static Store store;  // its destructor writes what is left
  return store;
}

}  // namespace

bool Preferences::Has(std::string_view key) {
  return TheStore().Use([&](const json::Value& values) { return values.Contains(key); });
}
void Preferences::Delete(std::string_view key) { TheStore().Set(key, {}); }
void Preferences::DeleteAll() { TheStore().Clear(); }

// In the three getters, a value of another kind counts as missing and gives the fallback.
std::string Preferences::GetText(std::string_view key, std::string_view fallback) {
  return TheStore().Use([&](const json::Value& values) {
    const json::Value* value = values.Find(key);
    return value && value->IsText() ? value->Text() : std::string(fallback);
  });
}

int32_t Preferences::GetInt(std::string_view key, int32_t fallback) {
  return TheStore().Use([&](const json::Value& values) {
    const json::Value* value = values.Find(key);
    return value && value->GetKind() == json::Kind::Int ? static_cast<int32_t>(value->Int()) : fallback;
  });
}

float Preferences::GetFloat(std::string_view key, float fallback) {
  return TheStore().Use([&](const json::Value& values) {
    const json::Value* value = values.Find(key);
    return value && value->GetKind() == json::Kind::Real ? static_cast<float>(value->Real()) : fallback;
  });
}

void Preferences::SetText(std::string_view key, std::string_view value) { TheStore().Set(key, value); }
void Preferences::SetInt(std::string_view key, int32_t value) { TheStore().Set(key, value); }
void Preferences::SetFloat(std::string_view key, float value) { TheStore().Set(key, value); }

void Preferences::Save() { TheStore().ScheduleWrite(); }
void Preferences::Flush() { TheStore().Write(); }
void Preferences::Reload() { TheStore().Read(); }

}  // namespace core
