#include "match/ecs/feature.h"

#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "match/ecs/occasional_system.h"

namespace ecs {

template <auto Method, class System>
void Feature::RunAll(const std::vector<Turn<System>>& all) {
  const std::span<const Turn<System>> turns(all);
  constexpr size_t ahead = 4;
  size_t i = 0;
  try {
    for (; i < turns.size(); ++i) {
      // A server's matches exceed the processor's cache, so what later turns read first is prefetched.
      if (i + ahead < turns.size()) {
        const auto& [system, occasion] = turns[i + ahead];
        __builtin_prefetch(occasion ? static_cast<const void*>(occasion) : system);
      }
      const auto& [system, occasion] = turns[i];
      if (!occasion || occasion->Count() > 0) (system->*Method)();
    }
  } catch (...) {  // the exception doesn't say which system failed
    logging::Error("{system} has failed", {core::TypeName(typeid(*turns[i].system))});
    throw;
  }
}

Feature& Feature::Add(std::shared_ptr<ISystem> system) {
  if (const auto* feature = dynamic_cast<Feature*>(system.get())) {
    _execute.insert(_execute.end(), feature->_execute.begin(), feature->_execute.end());
    _cleanup.insert(_cleanup.end(), feature->_cleanup.begin(), feature->_cleanup.end());
  } else {
    const auto* occasional = dynamic_cast<OccasionalSystem*>(system.get());
    if (auto* execute = dynamic_cast<IExecuteSystem*>(system.get()))
      _execute.push_back({execute, occasional ? &occasional->Occasion() : nullptr});
    if (auto* cleanup = dynamic_cast<ICleanupSystem*>(system.get())) _cleanup.push_back({cleanup});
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
