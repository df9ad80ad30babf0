#pragma once

namespace animation {

// A list of running objects of one type. Objects may be added and removed during ForEach.
template <class T>
class Running {
 public:
  void Add(T& one) { _all.push_back(&one); }
  void Remove(T& one) {
    const auto found = std::ranges::find(_all, &one);
    if (found == _all.end()) return;
    *found = nullptr;
    if (_activeWalks == 0) _all.erase(found);
  }
  void ForEach(auto&& action) {
    ++_activeWalks;
    for (size_t i = 0, count = _all.size(); i < count; ++i)
      if (_all[i]) action(*_all[i]);
    if (--_activeWalks == 0) std::erase(_all, nullptr);
  }

 private:
  std::vector<T*> _all;
  int _activeWalks = 0;
};

}  // namespace animation
