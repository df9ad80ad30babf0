#include "match/ecs/feature.h"

namespace ecs {

Feature& Feature::Add(std::shared_ptr<ISystem> system) {
  if (auto* execute = dynamic_cast<IExecuteSystem*>(system.get())) _execute.push_back(execute);
  if (auto* cleanup = dynamic_cast<ICleanupSystem*>(system.get())) _cleanup.push_back(cleanup);
  _systems.push_back(std::move(system));
  return *this;
}

void Feature::Execute() {
  for (IExecuteSystem* system : _execute) system->Execute();
}

void Feature::Cleanup() {
  for (ICleanupSystem* system : _cleanup) system->Cleanup();
}

void Feature::Clear() {
  for (const auto& system : _systems) system->Clear();
}

}  // namespace ecs
