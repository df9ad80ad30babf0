/*
 * Keeps the list of loaded scenes and the active one, and searches the objects in them. A scene
 * leaves the list before its objects are destroyed, so callbacks that run meanwhile can't find it
 * or make it active. Searches walk the scenes in the order of their creation and gather the
 * objects afresh on each call.
 */
#include "engine/core/scene.h"

namespace core {

namespace {
struct Loaded {
  // Held by pointer, so references to a scene survive when the list grows.
  std::vector<std::unique_ptr<Scene>> scenes;
  Scene* active = nullptr;
};
Loaded& AllLoaded() {
  static auto* loaded = new Loaded;
  return *loaded;
}
}  // namespace

Scene::~Scene() {
  for (Transform& root : _roots) delete &root.GetObject();
}

Scene& Scene::Create(std::string name) {
  auto& scenes = AllLoaded().scenes;
  scenes.emplace_back(new Scene(std::move(name)));
  return *scenes.back();
}

Scene& Scene::Active() {
  Loaded& loaded = AllLoaded();
  // After the active scene is unloaded, the oldest one left takes over; with none left, an empty
  // "Main" is created.
  if (!loaded.active) loaded.active = loaded.scenes.empty() ? &Create("Main") : loaded.scenes.front().get();
  return *loaded.active;
}

Scene* Scene::Find(std::string_view name) {
  for (const auto& scene : AllLoaded().scenes)
    if (scene->_name == name) return scene.get();
  return nullptr;
}

std::vector<Scene*> Scene::All() {
  std::vector<Scene*> all;
  for (const auto& scene : AllLoaded().scenes) all.push_back(scene.get());
  return all;
}

void Scene::MakeActive() {
  const std::vector<Scene*> loaded = All();  // without those that are being unloaded
  if (std::ranges::find(loaded, this) != loaded.end()) AllLoaded().active = this;
}

void Scene::Unload() {
  Loaded& loaded = AllLoaded();
  const auto place = std::ranges::find(loaded.scenes, this, [](const auto& scene) { return scene.get(); });
  if (place == loaded.scenes.end()) return;  // called by a callback while this scene is unloading
  // This local owner keeps the scene alive through the callbacks below, although the list has let
  // go of it.
  std::unique_ptr<Scene> scene = std::move(*place);
  loaded.scenes.erase(place);
  if (loaded.active == this) loaded.active = nullptr;  // callbacks must not create objects in this scene

  // Destroying an object can run callbacks that change the roots, so passes repeat until one finds
  // nothing more to destroy. If the first pass leads to a new root that it doesn't reach, the
  // second destroys it and the third ends the loop.
  for (bool again = true; std::exchange(again, false);)
    for (Transform& root : _roots) {
      if (root.GetObject()._ending) continue;  // already being destroyed: its own callback called Unload
      root.GetObject().DestroyNow();
      again = true;
    }
  Graveyard::Bury(scene.release());
}

void Scene::Take(SceneObject& object) {
  if (object.IsTemplate())
    throw InvalidOperation("\"" + object.name + "\" is a template: place a copy of it");
  // An object already in this scene keeps its parent; one from elsewhere becomes a root here.
  if (object._scene != this) object.GetTransform().MoveTo(nullptr, this, true);
}

std::vector<SceneObject*> Scene::AllObjects(Including which) {
  std::vector<SceneObject*> all;
  for (const auto& scene : AllLoaded().scenes)
    for (Transform& root : scene->_roots) root.GetObject().AddTree(all, which);
  return all;
}

// Names needn't be unique: the first match in the order of AllObjects wins. The whole list is
// built even if the first object matches.
SceneObject* Scene::FindObject(std::string_view name, Including which) {
  for (SceneObject* object : AllObjects(which))
    if (object->name == name) return object;
  return nullptr;
}

SceneObject* Scene::FindTagged(std::string_view tag, Including which) {
  for (SceneObject* object : AllObjects(which))
    if (object->tag == tag) return object;
  return nullptr;
}

std::vector<SceneObject*> Scene::FindAllTagged(std::string_view tag, Including which) {
  std::vector<SceneObject*> all = AllObjects(which);
  // Erasing in place keeps the order of AllObjects.
  std::erase_if(all, [&](SceneObject* object) { return object->tag != tag; });
  return all;
}

}  // namespace core
