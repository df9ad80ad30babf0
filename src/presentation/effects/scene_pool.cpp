#include "presentation/effects/scene_pool.h"

#include "engine/core/scene.h"
#include "presentation/effects/arena.h"

namespace presentation {

bool ScenePool::IsArenaAssetsAlreadyLoaded(const ArenaAssets& arenaAssets, match::TerrainType terrain) const {
  return _scene && arenaAssets == _arenaAssets && terrain == _terrain;
}

bool ScenePool::Load(ArenaAssets arenaAssets, match::TerrainType terrain) {
  if (IsArenaAssetsAlreadyLoaded(arenaAssets, terrain)) return false;
  Unload();
  core::SceneObject& arena = CreateArena(*arenaAssets, terrain);
  _scene = &core::Scene::Create("Arena");
  _scene->Take(arena);
  _arenaAssets = std::move(arenaAssets);
  _terrain = terrain;
  Loaded.Raise();
  return true;
}

core::SceneObject& ScenePool::Arena() const {
  if (!_scene) throw core::InvalidOperation("no arena is loaded");
  return (*_scene->Roots().begin()).GetObject();
}

void ScenePool::Unload() {
  if (_scene) _scene->Unload();
  _arenaAssets = nullptr;
}

}  // namespace presentation
