#pragma once

#include <ranges>

namespace platform {

// Helpers for lists of offers, or of anything else. Views read the list only while they are iterated.
struct Algorithm {
  // Returns null if no item matches.
  template <class T>
  static const T* FindIf(const std::predicate<const T&> auto& func, const std::vector<T>& list) {
    const auto found = std::ranges::find_if(list, func);
    return found == list.end() ? nullptr : &*found;
  }
  template <class T>
  static int32_t IndexOf(const std::vector<T>& list, const T& value) {  // -1: it isn't there
    const auto found = std::ranges::find(list, value);
    return found == list.end() ? -1 : int32_t(found - list.begin());
  }

  template <class T>
  struct SeparateResult {
    std::vector<T> Included, Excluded;
  };
  template <class T>
  static SeparateResult<T> SeparateBy(const std::predicate<const T&> auto& includeFunc,
                                      const std::vector<T>& list) {
    SeparateResult<T> result;
    for (const T& item : list) (includeFunc(item) ? result.Included : result.Excluded).push_back(item);
    return result;
  }

  template <class T, class F>
  static auto FilterBy(F func, const std::vector<T>& list) {
    return std::views::filter(list, std::move(func));
  }
  template <class T, class F>
  static auto Transform(const std::vector<T>& list, F func) {
    return std::views::transform(list, std::move(func));
  }
  template <std::invocable F>
  static auto Generate(F func, uint32_t times) {
    return std::views::transform(std::views::iota(0u, times),
                                 [func = std::move(func)](uint32_t) { return func(); });
  }
  template <std::ranges::input_range Range>
  static auto ToList(Range&& range) {
    std::vector<std::ranges::range_value_t<Range>> list;
    for (auto&& item : range) list.push_back(item);
    return list;
  }
};

}  // namespace platform
