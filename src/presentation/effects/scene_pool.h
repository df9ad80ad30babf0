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

// The one arena that is shown. It stays from match to match and behind menus until another one is wanted.
class ScenePool : public core::Object {
 public:
  using ArenaAssets = std::shared_ptr<const assets::ArenaSceneCollection>;

  core::Event<> Loaded;  // a new arena stands

  bool Load(ArenaAssets arenaAssets, match::TerrainType terrain);  // false: it was there
  bool IsArenaAssetsAlreadyLoaded(const ArenaAssets& arenaAssets, match::TerrainType terrain) const;
  core::SceneObject& Arena() const;  // the loaded one's root
  void Unload();

 private:
  core::Ref<core::Scene> _scene;
  ArenaAssets _arenaAssets;
  match::TerrainType _terrain = match::TerrainType::Hard;
};

}  // namespace presentation
