#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/transform.h"

namespace core {

// Which objects a search includes.
enum class Including : uint8_t { ActiveOnly, Inactive };

// A thing in a scene: a name, a transform and behaviours. Its scene or parent owns it, others hold a Ref.
class SceneObject final : public Object {
 public:
  // Creates an object in the active scene, or under a parent, at the parent's origin.
  static SceneObject& Create(std::string name, Transform* parent = nullptr);
  template <std::derived_from<Transform> T>
  static SceneObject& Create(std::string name, Transform* parent = nullptr) {
    return Place(New(std::move(name), std::make_unique<T>()), parent);
  }
  // Creates an object outside of all scenes. It never wakes up and serves only to be copied with Instantiate.
  static std::unique_ptr<SceneObject> CreateTemplate(std::string name);
  ~SceneObject() override;

  std::string name, tag;
  int layer = 0;

  Transform& GetTransform() const { return *_transform; }
  Scene* GetScene() const;  // null for templates

  bool IsActiveSelf() const { return _activeSelf; }
  bool IsActive() const { return _active; }  // true if everything above it is active, too
  void SetActive(bool active);

  // Destroy takes effect at the end of the frame, DestroyNow at once: when it returns, all callbacks have run
  // and every Ref to the object, or to anything in it, reads null. The memory stays until the end of the
  // frame, so the object's own code may call this.
  void Destroy();
  void DestroyNow();
  // True if the object is destroyed, or about to be: it is no longer drawn, laid out or touched.
  bool IsLeaving() const { return _leaving; }

  template <std::derived_from<Behaviour> T, class... Args>
  T& Add(Args&&... args) {
    auto behaviour = std::make_unique<T>(std::forward<Args>(args)...);
    T& added = *behaviour;
    Attach(std::move(behaviour));
    return added;
  }
  void Remove(Behaviour& behaviour);  // at once, like DestroyNow
  std::span<const std::unique_ptr<Behaviour>> Behaviours() const { return _behaviours; }

  // T may be a behaviour, a kind of Transform or an interface. Null when there is none.
  template <class T>
  T* Get() const {
    if constexpr (std::derived_from<T, Transform>) {
      return dynamic_cast<T*>(_transform.get());
    } else {
      for (const auto& behaviour : _behaviours)
        if (auto* found = dynamic_cast<T*>(behaviour.get())) return found;
      return nullptr;
    }
  }
  template <class T>
  T* GetInParents() const {  // from itself upwards
    for (const Transform* above = _transform.get(); above; above = above->Parent())
      if (T* found = above->GetObject().Get<T>()) return found;
    return nullptr;
  }
  template <class T>
  T* GetInChildren(Including which = Including::ActiveOnly) const {  // itself first, depth first
    for (SceneObject* object : Tree(which))
      if (T* found = object->Get<T>()) return found;
    return nullptr;
  }
  template <class T>
  std::vector<T*> GetAllInChildren(Including which = Including::ActiveOnly) const {
    std::vector<T*> all;
    for (SceneObject* object : Tree(which)) object->Collect(all);
    return all;
  }

  // Itself and everything below, parents before their children.
  std::vector<SceneObject*> Tree(Including which = Including::Inactive) const;

 private:
  friend class Transform;
  friend class Behaviour;
  friend class Scene;
  friend SceneObject& Instantiate(const SceneObject&, Transform*);
  friend SceneObject& Instantiate(const SceneObject&, Vector3, Quaternion, Transform*);

  SceneObject() = default;
  static std::unique_ptr<SceneObject> New(std::string name, std::unique_ptr<Transform> transform);
  static SceneObject& Place(std::unique_ptr<SceneObject> object, Transform* parent);
  std::unique_ptr<SceneObject> Copy() const;
  std::unique_ptr<SceneObject> CopyTree(Copies& copies) const;
  bool IsTemplate() const { return !_scene && !_transform->Parent(); }

  template <class T>
  void Collect(std::vector<T*>& all) const {
    if constexpr (std::derived_from<T, Transform>) {
      if (T* found = Get<T>()) all.push_back(found);
    } else {
      for (const auto& behaviour : _behaviours)
        if (auto* found = dynamic_cast<T*>(behaviour.get())) all.push_back(found);
    }
  }
  void AddTree(std::vector<SceneObject*>& tree, Including which) const;
  void Attach(std::unique_ptr<Behaviour> behaviour);
  void RefreshActive();
  void SwitchTree(bool active);

  std::unique_ptr<Transform> _transform;
  std::vector<std::unique_ptr<Behaviour>> _behaviours;
  Scene* _scene = nullptr;  // of roots only
  bool _activeSelf = true, _active = false, _leaving = false, _ending = false;
};

// Copies an object with everything below it: names, places, and the values of its behaviours, which must all
// be CLONEABLE. The copy wakes up before this returns.
SceneObject& Instantiate(const SceneObject& original, Transform* parent = nullptr);
SceneObject& Instantiate(const SceneObject& original, Vector3 position, Quaternion rotation,
                         Transform* parent = nullptr);
template <std::derived_from<Behaviour> T>
T& Instantiate(const T& original, Transform* parent = nullptr) {
  const auto behaviours = original.GetObject().Behaviours();
  const auto index =
      std::ranges::find(behaviours, &original, [](const auto& b) { return b.get(); }) - behaviours.begin();
  return static_cast<T&>(*Instantiate(original.GetObject(), parent).Behaviours()[index]);
}

// Maps the parts of an original tree to those of its copy.
class Copies {
 public:
  // Makes `ref` refer to the same part of the copy. Refs out of the original tree stay as they are.
  template <class T>
  void Follow(Ref<T>& ref) const {
    if (const auto found = _copies.find(ref.GetLife().Key()); found != _copies.end())
      ref = dynamic_cast<T*>(found->second);
  }

 private:
  friend class SceneObject;
  std::unordered_map<uint64_t, Object*> _copies;
};

}  // namespace core
