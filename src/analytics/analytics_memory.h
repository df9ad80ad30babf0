#pragma once

#include "engine/core/log.h"

namespace analytics {

// Named values that later events of a match or session still need. Missing numbers read as 0, missing texts
// as nullopt. Get logs missing texts as errors.
template <class T>
class AnalyticsMemory {
 public:
  T Get(std::string_view name) const {
    T value = TryGet(name, T());
    if constexpr (kIsText)
      if (!value) logging::Error("Null analytics parameter. Key = : {name}", {name});
    return value;
  }
  T TryGet(std::string_view name, T fallback) const {
    const auto known = _values.find(name);
    return known == _values.end() ? fallback : known->second;
  }

  void Set(std::string_view name, T value) {  // nullopt keeps the last text
    if constexpr (kIsText)
      if (!value) return;
    _values.insert_or_assign(std::string(name), std::move(value));
  }
  void Increase(std::string_view name) { Set(name, TryGet(name, 0) + 1); }
  void Reset(std::string_view name) {
    if (const auto known = _values.find(name); known != _values.end()) _values.erase(known);
  }

 private:
  static constexpr bool kIsText = std::same_as<T, std::optional<std::string>>;

  std::map<std::string, T, std::less<>> _values;
};

}  // namespace analytics
