#pragma once

#include "engine/core/scene.h"

namespace foundation {

// Joins things that never move into one mesh for each material, below a root: fewer draws. They stay where
// they are and no longer draw themselves. Whatever must be drawn alone is left as it is.
void CombineStatic(std::span<core::SceneObject* const> objects, core::SceneObject& root);

// Does that for everything below some objects when the scene starts.
class RuntimeBatching : public core::Behaviour {
 public:
  CLONEABLE(RuntimeBatching)
  std::vector<core::Ref<core::SceneObject>> groupParents;

 protected:
  void Start() override;
  void OnCloned(const core::Copies& copies) override {
    for (auto& parent : groupParents) copies.Follow(parent);
  }
};

// An arena: its standing parts in few draws, and turned around for a player on the far side. It stands on a
// root that is tagged "GameplayArena".
class ArenaStaticBatching : public core::Behaviour {
 public:
  CLONEABLE(ArenaStaticBatching)
  static constexpr std::string_view kArenaTag = "GameplayArena";
  std::vector<core::Ref<core::SceneObject>> sceneObjects;

  void Bake();  // once; starting does it
  void SetFlip(bool flip);

  static ArenaStaticBatching* GetFromScene(const core::Scene& scene);  // null: it has no arena
  static void SetFlip(const core::Scene& scene, bool flip);

 protected:
  void Start() override { Bake(); }
  void OnCloned(const core::Copies& copies) override {
    for (auto& object : sceneObjects) copies.Follow(object);
  }

 private:
  bool _baked = false;
};

}  // namespace foundation
