#include "match/ecs/matched_entities.h"

namespace ecs {

MatchedEntities::MatchedEntities(const ComponentFilter& filter) {
  for (uint32_t word = 0; word < kMaskWords; ++word) {
    const Test test{filter.all[word], filter.any[word], filter.none[word], word};
    if (test.all | test.any | test.none) _tests[_testCount++] = test;
    _needsAny |= test.any != 0;
  }
}

void MatchedEntities::Tell(Entity& entity, Change change) {
  for (const Waiting& waiting : _collectors) {
    if (uint8_t(waiting.change) & uint8_t(change)) waiting.collector->Gather(entity);
  }
}

}  // namespace ecs
