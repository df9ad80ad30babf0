#pragma once

#include "match/ecs/saved_component.h"

namespace ecs {

// One entity's components as text, for tools that rebuild a situation of a match. Includes flags and
// components of plain fields, but none that hold views, services or lists.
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
  // Adds every saved component to the entity. If its context doesn't know a component's name, throws and
  // changes nothing.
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
