#pragma once

#include "match/ecs/collector.h"
#include "match/ecs/entity_list.h"
#include "match/ecs/matcher.h"

namespace ecs {

// A filter, prepared for fast tests. A server's matches all use the same filters, so they share these.
class FilterTests {
 public:
  explicit FilterTests(const ComponentFilter& filter);
  static const FilterTests& Of(const ComponentFilter& filter);  // shared by all threads, never destroyed

  bool Matches(const ComponentMask& mask) const {
    for (uint32_t i = 0; i < _testCount; ++i) {
      const Test& test = _tests[i];
      if ((mask[test.word] & test.named) != test.wanted) return false;
    }
    return !_needsAny || HasAny(mask);
  }

 private:
  // The filter's part in one word of the mask: the `named` bits must equal `wanted`. Most
  // filters need one or two tests.
  struct Test {
    uint64_t named, wanted;
    uint32_t word;
  };
  bool HasAny(const ComponentMask& mask) const;

  uint32_t _testCount = 0;
  bool _needsAny;
  std::array<Test, kMaskWords> _tests;
  ComponentMask _any;
};

// The entities of a context that pass one filter, and the collectors that wait for entities to join or leave.
class MatchedEntities {
 public:
  explicit MatchedEntities(const FilterTests& tests) : _tests(tests) {}

  const EntityList& Members() const { return _members; }

  // Adds or removes the entity, depending on whether its components match now.
  void Update(Entity& entity) { Settle(entity, _tests.Matches(entity.Components())); }
  // The same after a change, given the components that the entity had before. If neither they nor the present
  // ones match, the list of members isn't touched: it is rarely in the processor's cache.
  void Update(Entity& entity, const ComponentMask& before) {
    const bool matches = _tests.Matches(entity.Components());
    if (matches || _tests.Matches(before)) Settle(entity, matches);
  }
  // To collectors, a replaced component counts as added once more.
  void Replaced(Entity& entity) {
    if (_collectors && _members.Contains(entity)) Tell(entity, Change::Added);
  }

  void Attach(Collector& collector, Change change) {
    if (!_collectors) _collectors = std::make_unique<std::vector<Waiting>>();
    _collectors->push_back({&collector, change});
  }
  void Detach(Collector& collector) {
    if (!_collectors) return;
    std::erase_if(*_collectors, [&](const Waiting& waiting) { return waiting.collector == &collector; });
  }

 private:
  struct Waiting {
    Collector* collector;
    Change change;
  };

  void Settle(Entity& entity, bool matches) {
    if (matches == _members.Contains(entity)) return;
    if (matches)
      _members.Add(entity);
    else
      _members.Remove(entity);
    if (_collectors) Tell(entity, matches ? Change::Added : Change::Removed);
  }
  void Tell(Entity& entity, Change change);

  EntityList _members;
  const FilterTests& _tests;
  std::unique_ptr<std::vector<Waiting>> _collectors;  // null if nobody waits, as with most filters
};

}  // namespace ecs
