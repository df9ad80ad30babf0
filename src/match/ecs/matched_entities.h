#pragma once

#include "match/ecs/collector.h"
#include "match/ecs/entity_list.h"
#include "match/ecs/matcher.h"

namespace ecs {

// The entities of a context that pass one filter, with the collectors that wait for its changes.
class MatchedEntities {
 public:
  explicit MatchedEntities(const ComponentFilter& filter);

  const EntityList& Members() const { return _members; }

  // Takes the entity in or lets it go, whichever its components now ask for.
  void Update(Entity& entity) {
    if (Matches(entity.Components()) == _members.Contains(entity)) return;
    const bool joined = _members.Add(entity);
    if (!joined) _members.Remove(entity);
    if (!_collectors.empty()) Tell(entity, joined ? Change::Added : Change::Removed);
  }
  // A component was replaced: for a collector that counts as added once more.
  void Replaced(Entity& entity) {
    if (!_collectors.empty() && _members.Contains(entity)) Tell(entity, Change::Added);
  }

  void Attach(Collector& collector, Change change) { _collectors.push_back({&collector, change}); }
  void Detach(Collector& collector) {
    std::erase_if(_collectors, [&](const Waiting& waiting) { return waiting.collector == &collector; });
  }

 private:
  // The filter's part in one word of the mask; most filters need one to three.
  struct Test {
    uint64_t all, any, none;
    uint32_t word;
  };
  struct Waiting {
    Collector* collector;
    Change change;
  };

  bool Matches(const ComponentMask& mask) const {
    bool any = !_needsAny;
    for (uint32_t i = 0; i < _testCount; ++i) {
      const Test& test = _tests[i];
      const uint64_t word = mask[test.word];
      if ((word & test.all) != test.all || (word & test.none)) return false;
      any |= (word & test.any) != 0;
    }
    return any;
  }
  void Tell(Entity& entity, Change change);

  uint32_t _testCount = 0;
  bool _needsAny = false;
  EntityList _members;
  std::vector<Waiting> _collectors;
  std::array<Test, kMaskWords> _tests;
};

}  // namespace ecs
