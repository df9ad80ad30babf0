#pragma once

#include "engine/core/scene.h"

namespace foundation {

// Saves draw calls: joins objects that never move into one mesh for each material, below `root`. The objects
// stay in place but no longer draw themselves. Those that must be drawn alone are left as they are.
void CombineStatic(std::span<core::SceneObject* const> objects, core::SceneObject& root);

// When the scene starts, calls CombineStatic for everything below some objects.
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

// Joins an arena's static parts, and turns the arena around for a player on the far side. Belongs on the
// arena's root, which has the tag "GameplayArena".
class ArenaStaticBatching : public core::Behaviour {
 public:
  CLONEABLE(ArenaStaticBatching)
  static constexpr std::string_view kArenaTag = "GameplayArena";
  std::vector<core::Ref<core::SceneObject>> sceneObjects;

  void Bake();  // runs only once; Start calls it
  void SetFlip(bool flip);

  static ArenaStaticBatching* GetFromScene(const core::Scene& scene);  // null if the scene has no arena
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
