/*
 * A collector enlists with its context, attaches to the matched entities of each filter it waits
 * for, and holds one retain per gathered entity until MoveTo hands it on or Clear releases it.
 */
#include "match/ecs/collector.h"

#include "match/ecs/context.h"
#include "match/ecs/matched_entities.h"

namespace ecs {

Collector::Collector(Context& context) : _context(&context) { context._collectors.push_back(this); }

Collector::~Collector() {
  if (!_context) return;
  Clear();
  // Goes through all filters of the context, since the collector keeps no list of those it waited
  // for.
  for (const auto& [filter, matched] : _context->_matched) matched->Detach(*this);
  std::erase(_context->_collectors, this);
}

void Collector::WaitFor(const ComponentFilter& filter, Change change) {
  _context->Matched(filter).Attach(*this, change);
}

void Collector::MoveTo(std::vector<Entity*>& entities) {
  for (EntityList::Walk walk(_gathered); !walk.IsAtEnd(); walk.Next()) entities.push_back(walk.Current());
  _gathered.Clear();
}

void Collector::Clear() {
  for (EntityList::Walk walk(_gathered); !walk.IsAtEnd(); walk.Next()) walk.Current()->Release();
  _gathered.Clear();
}

}  // namespace ecs
