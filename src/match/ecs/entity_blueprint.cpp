#include "match/ecs/entity_blueprint.h"

#include "match/ecs/error.h"

namespace ecs {

void EntityBlueprint::Save(const Entity& entity, Names names, Components components) {
  savedComponents.clear();
  for (uint32_t i = 0; i < names.size(); ++i) {
    if (!entity.Has(i) || !components[i]) continue;
    SavedFields fields;
    if (!components[i]->IsFlag()) components[i]->visit(entity.Instance(i), fields);
    savedComponents.push_back({std::string(names[i]), json::Write(fields.Saved())});
  }
}

void EntityBlueprint::Parse(Entity& entity, Names names, Components components) const {
  std::vector<uint32_t> indices;
  for (const ComponentPair& pair : savedComponents) {
    const auto index = static_cast<uint32_t>(std::ranges::find(names, pair.componentName) - names.begin());
    if (index == names.size() || !components[index])
      throw Error("a blueprint holds " + pair.componentName + ", which its context can't take");
    indices.push_back(index);
  }
  for (size_t i = 0; i < indices.size(); ++i) {
    const SavedComponent& component = *components[indices[i]];
    SavedFields fields(json::Parse(savedComponents[i].serializedComponent, savedComponents[i].componentName));
    if (component.IsFlag()) {
      entity.SetFlag(indices[i], true);
    } else {
      component.load(entity, indices[i], fields);
    }
  }
}

}  // namespace ecs
