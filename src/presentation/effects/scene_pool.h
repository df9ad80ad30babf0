#pragma once

#include "engine/core/event.h"
#include "engine/core/ref.h"
#include "match/simulation/config/court_sides.h"

namespace assets {
struct ArenaSceneCollection;
}
namespace core {
class Scene;
class SceneObject;
}  // namespace core

namespace presentation {

// Holds the one arena on display, which stays from match to match and behind menus until another one is
// wanted.
class ScenePool : public core::Object {
 public:
  using ArenaAssets = std::shared_ptr<const assets::ArenaSceneCollection>;

  core::Event<> Loaded;  // raised when another arena has been loaded

  bool Load(ArenaAssets arenaAssets, match::TerrainType terrain);  // false if the arena was there already
  bool IsArenaAssetsAlreadyLoaded(const ArenaAssets& arenaAssets, match::TerrainType terrain) const;
  core::SceneObject& Arena() const;  // root object of the loaded arena
  void Unload();

 private:
  core::Ref<core::Scene> _scene;
  ArenaAssets _arenaAssets;
  match::TerrainType _terrain = match::TerrainType::Hard;
};

}  // namespace presentation
