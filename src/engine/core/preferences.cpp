#include "engine/core/preferences.h"

#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/json.h"
#include "engine/core/log.h"

namespace core {

namespace {

constexpr std::chrono::milliseconds kLeastPause(100);  // between two writes

class Store {
 public:
  Store() { Read(); }
  ~Store() {
    {
      std::lock_guard lock(_mutex);
      _isEnding = true;
    }
    _wakeUp.notify_one();
    if (_writer.joinable()) _writer.join();
    Write();
  }

  template <class F>
  auto Use(F&& function) {
    std::lock_guard lock(_mutex);
    return function(std::as_const(_values));
  }
  void Change(const std::function<void(json::Value&)>& change) {
    std::lock_guard lock(_mutex);
    change(_values);
    _hasChanged = true;
  }

  void Read() {
    std::lock_guard writing(_writing);  // the old file is whole, and nothing touches its folder any more
    std::lock_guard lock(_mutex);
    _file = Folders::Data() / "preferences.json";
    _values = json::Object();
    _hasChanged = _isWanted = false;
    try {
      if (const auto text = ReadFile(_file)) _values = json::Parse(*text, _file.string());
      if (!_values.IsObject()) throw Format(_file.string() + " holds no preferences");
    } catch (const Error& error) {
      logging::Error("Preferences can't be read and start anew; the old file is kept as {copy}: {reason}",
                     {_file.string() + ".broken", error.what()});
      std::error_code ignored;
      std::filesystem::rename(_file, _file.string() + ".broken", ignored);
      _values = json::Object();
    }
  }

  void WriteSoon() {
    std::lock_guard lock(_mutex);
    if (!_hasChanged || std::exchange(_isWanted, true)) return;
    if (!_writer.joinable()) _writer = std::thread([this] { WriteWhenWanted(); });
    _wakeUp.notify_one();
  }

  void Write() {
    std::lock_guard writing(_writing);  // an older state must not overtake a newer one
    std::unique_lock lock(_mutex);
    _isWanted = false;
    if (!std::exchange(_hasChanged, false)) return;
    const json::Value values = _values;
    const std::filesystem::path file = _file;
    lock.unlock();
    try {
      ReplaceFile(file, json::Write(values, 2));
    } catch (const std::exception& error) {
      logging::Error("Preferences can't be saved: {reason}", {error.what()});
      lock.lock();
      _hasChanged = true;  // the next save tries again
    }
  }

 private:
  void WriteWhenWanted() {
    std::unique_lock lock(_mutex);
    for (;;) {
      _wakeUp.wait(lock, [&] { return _isWanted || _isEnding; });
      if (_isEnding) return;
      lock.unlock();
      Write();
      lock.lock();
      _wakeUp.wait_for(lock, kLeastPause, [&] { return _isEnding; });
    }
  }

  std::mutex _mutex, _writing;
  std::condition_variable _wakeUp;
  std::filesystem::path _file;
  json::Value _values;
  bool _hasChanged = false, _isWanted = false, _isEnding = false;
  std::thread _writer;
};

Store& TheStore() {
  static Store store;  // its end writes what is left
  return store;
}

void Set(std::string_view key, json::Value value) {
  TheStore().Change([&](json::Value& values) { values.Set(key, std::move(value)); });
}

}  // namespace

bool Preferences::Has(std::string_view key) {
  return TheStore().Use([&](const json::Value& values) { return values.Contains(key); });
}
void Preferences::Delete(std::string_view key) {
  TheStore().Change([&](json::Value& values) { values.Remove(key); });
}
void Preferences::DeleteAll() {
  TheStore().Change([](json::Value& values) { values = json::Object(); });
}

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

void Preferences::SetText(std::string_view key, std::string_view value) { Set(key, value); }
void Preferences::SetInt(std::string_view key, int32_t value) { Set(key, value); }
void Preferences::SetFloat(std::string_view key, float value) { Set(key, value); }

void Preferences::Save() { TheStore().WriteSoon(); }
void Preferences::Flush() { TheStore().Write(); }
void Preferences::Reload() { TheStore().Read(); }

}  // namespace core
