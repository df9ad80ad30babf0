#pragma once

#include "match/ecs/saved_component.h"

namespace ecs {

// One entity's components as texts: for the tools that rebuild a situation of a match. Flags and components
// of plain fields are saved; those that hold views, services or lists are left out.
class EntityBlueprint {
 public:
  struct ComponentPair {
    std::string componentName, serializedComponent;
  };
  std::vector<ComponentPair> savedComponents;

  template <class E>
  void Save(const E& entity) {
    Save(entity, E::Lookup::componentNames, E::SavedComponents());
  }
  // Gives the entity every saved component. Fails for a name that its context doesn't know, and then changes
  // nothing.
  template <class E>
  void Parse(E& entity) const {
    Parse(entity, E::Lookup::componentNames, E::SavedComponents());
  }

 private:
  using Names = std::span<const std::string_view>;
  using Components = std::span<const SavedComponent* const>;
  void Save(const Entity& entity, Names names, Components components);
  void Parse(Entity& entity, Names names, Components components) const;
};

}  // namespace ecs
