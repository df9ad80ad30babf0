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
  static bool Equals(const T& x, const T& y) {
    return x == y;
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

  // A std::ranges::filter_view remembers where its first walk began, so each walk gets a new one.
  template <class T, class F>
  class Filtered {
   public:
    Filtered(F func, const std::vector<T>& list) : _view(list, std::move(func)) {}
    auto begin() {
      _view = View(_view.base(), _view.pred());
      return _view.begin();
    }
    auto end() { return _view.end(); }

   private:
    using View = std::ranges::filter_view<std::ranges::ref_view<const std::vector<T>>, F>;
    View _view;
  };
  template <class T, class F>
  static auto FilterBy(F func, const std::vector<T>& list) {
    return Filtered<T, F>(std::move(func), list);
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
