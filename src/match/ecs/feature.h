#pragma once

#include "match/ecs/system.h"

namespace ecs {

// An ordered list of systems, itself a system of the features that hold it: complete it first, for they run its
// systems as their own. The name is for diagnostics.
class Feature : public IExecuteSystem, public ICleanupSystem {
 public:
  explicit Feature(std::string name = "") : _name(std::move(name)) {}

  const std::string& Name() const { return _name; }
  Feature& Add(std::shared_ptr<ISystem> system);

  void Execute() override;
  void Cleanup() override;
  void Clear() override;

 private:
  const std::string _name;
  std::vector<std::shared_ptr<ISystem>> _systems;
  std::vector<IExecuteSystem*> _execute;
  std::vector<ICleanupSystem*> _cleanup;
};

}  // namespace ecs
