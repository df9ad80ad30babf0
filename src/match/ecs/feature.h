#pragma once

#include "match/ecs/entity_list.h"
#include "match/ecs/system.h"

namespace ecs {

// An ordered list of systems. Complete a feature before adding it to another one, which runs only the systems
// that the added feature has at that moment. The name is for diagnostics.
class Feature : public IExecuteSystem, public ICleanupSystem {
 public:
  explicit Feature(std::string name = "") : _name(std::move(name)) {}

  const std::string& Name() const { return _name; }
  Feature& Add(std::shared_ptr<ISystem> system);

  void Execute() override;
  void Cleanup() override;
  void Clear() override;

 private:
  template <class System>
  struct Turn {
    System* system;
    const EntityList* occasion = nullptr;  // if this list is empty, the system has no turn
  };
  template <auto Method, class System>
  static void RunAll(const std::vector<Turn<System>>& turns);

  const std::string _name;
  std::vector<std::shared_ptr<ISystem>> _systems;
  std::vector<Turn<IExecuteSystem>> _execute;
  std::vector<Turn<ICleanupSystem>> _cleanup;
};

}  // namespace ecs
