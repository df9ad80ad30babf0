#pragma once

#include "engine/core/scene_object.h"

namespace core {

// A set of scene objects that are loaded and unloaded together. Any number of scenes may be loaded side by
// side.
class Scene : public Object {
 public:
  ~Scene() override;

  static Scene& Create(std::string name);
  static Scene& Active();  // where new objects go; created if no scene is loaded
  static Scene* Find(std::string_view name);
  static std::vector<Scene*> All();  // in the order in which they were created

  void MakeActive();
  void Unload();  // destroys its objects at once

  const std::string& Name() const { return _name; }
  const Siblings& Roots() const { return _roots; }
  void Take(SceneObject& object);  // from another scene, with everything below it; it becomes a root

  // Search all loaded scenes, in the order of their creation, depth first.
  static std::vector<SceneObject*> AllObjects(Including which = Including::ActiveOnly);
  static SceneObject* FindObject(std::string_view name, Including which = Including::ActiveOnly);
  static SceneObject* FindTagged(std::string_view tag, Including which = Including::ActiveOnly);
  static std::vector<SceneObject*> FindAllTagged(std::string_view tag,
                                                 Including which = Including::ActiveOnly);
  template <class T>
  static T* FindFirst(Including which = Including::ActiveOnly) {
    for (SceneObject* object : AllObjects(which))
      if (T* found = object->Get<T>()) return found;
    return nullptr;
  }
  template <class T>
  static std::vector<T*> FindAll(Including which = Including::ActiveOnly) {
    std::vector<T*> all;
    for (SceneObject* object : AllObjects(which)) object->Collect(all);
    return all;
  }

 private:
  friend class Transform;
  friend class SceneObject;
  friend class Frame;
  explicit Scene(std::string name) : _name(std::move(name)) {}
  static void DestroyPending();  // the objects whose Destroy was called

  std::string _name;
  Siblings _roots;
};

}  // namespace core
