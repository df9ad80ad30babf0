/*
 * Keeps one list per kind of update and calls the behaviours in it. Add enters a behaviour in the
 * lists it takes part in and queues it for Start. A run first starts the queued ones, then walks
 * its list by index, because callbacks may add or remove behaviours meanwhile. Removal only nulls
 * an entry, so the indices hold until the next full run closes the holes.
 */
#include "engine/core/updates.h"

namespace core {

namespace {
enum Kind : size_t { Fixed, Frame, Late, KindCount };
}

// Behaviours know their index, so removing one takes the same time however many there are. It leaves a hole,
// which is closed before the next run.
class Updates::List {
 public:
  explicit List(Kind kind) : _kind(kind) {}

  void Add(Behaviour& behaviour) {
    if (behaviour._updateSlots[_kind]) return;
    _entries.push_back(&behaviour);
    behaviour._updateSlots[_kind] = static_cast<uint32_t>(_entries.size());  // 0: not listed
  }
  void Remove(Behaviour& behaviour) {
    const uint32_t slot = std::exchange(behaviour._updateSlots[_kind], 0);
    if (!slot) return;
    _entries[slot - 1] = nullptr;
    ++_holes;
  }
  void CloseHoles() {
    // Erasing keeps the order but shifts entries, so the slots are numbered anew: in {A, null, B},
    // B goes from slot 3 to slot 2.
    if (!std::exchange(_holes, 0)) return;
    std::erase(_entries, nullptr);
    for (size_t i = 0; i < _entries.size(); ++i)
      _entries[i]->_updateSlots[_kind] = static_cast<uint32_t>(i + 1);
  }
  size_t Size() const { return _entries.size(); }
  Behaviour* operator[](size_t index) const { return _entries[index]; }
  size_t covered = 0;  // the last run covered this many entries; newer ones follow them

 private:
  const Kind _kind;
  std::vector<Behaviour*> _entries;
  size_t _holes = 0;
};

struct Updates::All {
  std::array<List, KindCount> lists{List(Fixed), List(Frame), List(Late)};
  std::vector<Ref<Behaviour>> unstarted;
};

Updates::All& Updates::Lists() {
  static auto* lists = new All;
  return *lists;
}

void Updates::Add(Behaviour& behaviour) {
  All& all = Lists();
  if (!behaviour._started) all.unstarted.push_back(&behaviour);
  if (behaviour._takesFixedUpdates) all.lists[Fixed].Add(behaviour);
  if (behaviour._takesUpdates) all.lists[Frame].Add(behaviour);
  if (behaviour._takesLateUpdates) all.lists[Late].Add(behaviour);
}

void Updates::Remove(Behaviour& behaviour) {
  for (List& list : Lists().lists) list.Remove(behaviour);
}

void Updates::Start() {
  auto& unstarted = Lists().unstarted;
  for (size_t i = 0; i < unstarted.size(); ++i) {  // grows if a Start creates other behaviours
    Behaviour* behaviour = unstarted[i].Get();
    if (!behaviour || !behaviour->_running || behaviour->_started) continue;
    // Set before the call, so that a behaviour queued twice, or one whose Start throws, isn't
    // started again.
    behaviour->_started = true;
    behaviour->Call("Start", [&] { behaviour->Start(); });
  }
  unstarted.clear();
}

template <auto Callback, auto Takes>
void Updates::Run(size_t kind, std::string_view name, bool onlyNew) {
  Start();
  List& list = Lists().lists[kind];
  // A run over new entries must leave the holes open, as closing them would shift entries below
  // `covered`. With three covered and one of them a hole, a new entry would move from index 3 to 2
  // and be skipped.
  if (!onlyNew) list.CloseHoles();
  size_t i = onlyNew ? list.covered : 0;
  const size_t count = list.covered = list.Size();  // behaviours added meanwhile wait for the next run
  Behaviour* behaviour = nullptr;
  // The outer loop resumes after a failure. By then `i` is already past the behaviour that threw,
  // so the others still get their call.
  while (i < count) {
    try {
      while (i < count) {
        behaviour = list[i++];
        if (!behaviour) continue;
        (behaviour->*Callback)();
        if (!(behaviour->*Takes)) list.Remove(*behaviour);
      }
    } catch (...) {
      behaviour->LogFailure(name);
    }
  }
}

void Updates::FixedUpdate() {
  Run<&Behaviour::FixedUpdate, &Behaviour::_takesFixedUpdates>(Fixed, "FixedUpdate");
}
void Updates::Update() { Run<&Behaviour::Update, &Behaviour::_takesUpdates>(Frame, "Update"); }
void Updates::LateUpdate() { Run<&Behaviour::LateUpdate, &Behaviour::_takesLateUpdates>(Late, "LateUpdate"); }
void Updates::LateUpdateNew() {
  Run<&Behaviour::LateUpdate, &Behaviour::_takesLateUpdates>(Late, "LateUpdate", /*onlyNew=*/true);
}

}  // namespace core
