#include "match/ecs/matched_entities.h"

#include <mutex>

namespace ecs {

namespace {

struct FilterHash {
  size_t operator()(const ComponentFilter& filter) const {
    uint64_t hash = 0;
    for (const ComponentMask* mask : {&filter.all, &filter.any, &filter.none}) {
      for (uint64_t word : *mask) hash = (std::rotl(hash, 7) ^ word) * 0x9E3779B97F4A7C15ull;
    }
    return hash;
  }
};

}  // namespace

FilterTests::FilterTests(const ComponentFilter& filter)
    : _needsAny(filter.any != ComponentMask{}), _any(filter.any) {
  for (uint32_t word = 0; word < kMaskWords; ++word) {
    const uint64_t named = filter.all[word] | filter.none[word];
    if (named) _tests[_testCount++] = {named, filter.all[word], word};
  }
}

const FilterTests& FilterTests::Of(const ComponentFilter& filter) {
  static std::mutex mutex;
  static std::unordered_map<ComponentFilter, FilterTests, FilterHash> known;
  const std::scoped_lock lock(mutex);
  return known.try_emplace(filter, filter).first->second;
}

bool FilterTests::HasAny(const ComponentMask& mask) const {
  for (uint32_t word = 0; word < kMaskWords; ++word) {
    if (mask[word] & _any[word]) return true;
  }
  return false;
}

void MatchedEntities::Tell(Entity& entity, Change change) {
  for (const Waiting& waiting : *_collectors) {
    if (uint8_t(waiting.change) & uint8_t(change)) waiting.collector->Gather(entity);
  }
}

}  // namespace ecs
