/*
 * Keeps running statistics over samples: one class over a sliding window, the other over
 * everything added since it was last cleared. Both carry a sum along, so a mean needs no pass over
 * the values.
 */
#pragma once

#include "engine/core/error.h"

namespace net {

// The latest values and their sum.
class WindowAccumulatedLinkedList {
 public:
  explicit WindowAccumulatedLinkedList(size_t window) : _window(window) {
    if (window < 1) throw core::Argument("Window must be > 0");
  }
  void AddLast(double value) {
    // With a window of 2, adding 10, 20 and 40 drops the 10, which leaves a sum of 60 and a mean
    // of 30.
    if (_values.size() >= _window) {
      _sum -= _values.front();
      _values.pop_front();
    }
    _sum += value;
    _values.push_back(value);
  }
  size_t Count() const { return _values.size(); }
  double Mean() const { return _values.empty() ? -1 : _sum / static_cast<double>(_values.size()); }
  double DiffLastTwo() const {
    return _values.size() < 2 ? 0 : std::abs(_values.back() - _values[_values.size() - 2]);
  }

 private:
  const size_t _window;
  std::deque<double> _values;
  double _sum = 0;
};

// All values, sorted. Without values, all results are -1.
class NetMetricsSortedList {
 public:
  void Add(double value) {
    _sum += value;
    // Inserting in order is what lets Median, Max and Min read by position: 1, 3, 8, 10 has the
    // median (3 + 8) / 2 = 5.5.
    _values.insert(std::ranges::lower_bound(_values, value), value);
  }
  void Clear() { *this = {}; }
  size_t Count() const { return _values.size(); }
  double Mean() const { return _values.empty() ? -1 : _sum / static_cast<double>(_values.size()); }
  double Median() const {
    const size_t middle = _values.size() / 2;
    if (_values.empty()) return -1;
    return _values.size() % 2 ? _values[middle] : (_values[middle - 1] + _values[middle]) / 2;
  }
  double Max() const { return _values.empty() ? -1 : _values.back(); }
  double Min() const { return _values.empty() ? -1 : _values.front(); }

 private:
  std::vector<double> _values;
  double _sum = 0;
};

}  // namespace net
