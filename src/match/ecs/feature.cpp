#include "match/ecs/feature.h"

#include "engine/core/guard.h"
#include "engine/core/log.h"

namespace ecs {

namespace {

// A server's matches exceed the processor's cache, so the next systems are prefetched while one runs.
template <auto Method, class System>
void RunAll(const std::vector<System*>& all) {
  const std::span<System* const> systems(all);
  constexpr size_t ahead = 4;
  size_t i = 0;
  try {
    for (; i < systems.size(); ++i) {
      if (i + ahead < systems.size()) __builtin_prefetch(systems[i + ahead]);
      (systems[i]->*Method)();
    }
  } catch (...) {  // the exception doesn't say which system failed
    logging::Error("{system} has failed", {core::TypeName(typeid(*systems[i]))});
    throw;
  }
}

}  // namespace

Feature& Feature::Add(std::shared_ptr<ISystem> system) {
  if (const auto* feature = dynamic_cast<Feature*>(system.get())) {
    _execute.insert(_execute.end(), feature->_execute.begin(), feature->_execute.end());
    _cleanup.insert(_cleanup.end(), feature->_cleanup.begin(), feature->_cleanup.end());
  } else {
    if (auto* execute = dynamic_cast<IExecuteSystem*>(system.get())) _execute.push_back(execute);
    if (auto* cleanup = dynamic_cast<ICleanupSystem*>(system.get())) _cleanup.push_back(cleanup);
  }
  _systems.push_back(std::move(system));
  return *this;
}

void Feature::Execute() { RunAll<&IExecuteSystem::Execute>(_execute); }
void Feature::Cleanup() { RunAll<&ICleanupSystem::Cleanup>(_cleanup); }

void Feature::Clear() {
  for (const auto& system : _systems) system->Clear();
}

}  // namespace ecs
