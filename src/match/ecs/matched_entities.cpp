#include "match/ecs/matched_entities.h"

namespace ecs {

MatchedEntities::MatchedEntities(const ComponentFilter& filter)
    : _needsAny(filter.any != ComponentMask{}), _any(filter.any) {
  for (uint32_t word = 0; word < kMaskWords; ++word) {
    const uint64_t named = filter.all[word] | filter.none[word];
    if (named) _tests[_testCount++] = {named, filter.all[word], word};
  }
}

bool MatchedEntities::HasAny(const ComponentMask& mask) const {
  for (uint32_t word = 0; word < kMaskWords; ++word) {
    if (mask[word] & _any[word]) return true;
  }
  return false;
}

void MatchedEntities::Tell(Entity& entity, Change change) {
  for (const Waiting& waiting : _collectors) {
    if (uint8_t(waiting.change) & uint8_t(change)) waiting.collector->Gather(entity);
  }
}

}  // namespace ecs
