#pragma once

namespace animation {

// A list of running objects of one type. Objects may be added and removed while it is walked.
template <class T>
class Running {
 public:
  void Add(T& one) { _new.push_back(&one); }
  void Remove(T& one) {
    for (std::vector<T*>* list : {&_all, &_new}) std::ranges::replace(*list, &one, static_cast<T*>(nullptr));
  }
  void ForEach(auto&& action) { Walk(0, action); }
  void ForEachNew(auto&& action) { Walk(_all.size(), action); }  // those added since the last walk

 private:
  void Walk(size_t from, auto&& action) {
    ++_activeWalks;
    _all.insert(_all.end(), _new.begin(), _new.end());
    _new.clear();
    for (size_t i = from, count = _all.size(); i < count; ++i)
      if (_all[i]) action(*_all[i]);
    if (--_activeWalks == 0) std::erase(_all, nullptr);
  }

  std::vector<T*> _all, _new;
  int _activeWalks = 0;
};

}  // namespace animation
