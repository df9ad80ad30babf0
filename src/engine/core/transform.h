#pragma once

#include "engine/core/matrix.h"
#include "engine/core/object.h"
#include "engine/core/siblings.h"

namespace core {

class Scene;
class SceneObject;

// Where a scene object is: its place among parent and siblings, and its position, rotation and scale. "Local"
// values are relative to the parent, the others to the world.
class Transform : public Object {
 public:
  SceneObject& GetObject() const { return *_object; }

  Transform* Parent() const { return _parent; }
  // Null makes it a root of its scene. Keeps its place in the world or, without `keepWorldPlace`, its local
  // values.
  void SetParent(Transform* parent, bool keepWorldPlace = true);
  bool IsChildOf(const Transform& other) const;  // at any depth; also of itself

  const Siblings& Children() const { return _children; }
  Transform* Find(std::string_view path) const;  // "Arm/Hand"; null when there is none
  size_t SiblingIndex() const;
  void SetSiblingIndex(size_t index);  // beyond the last: becomes the last
  void SetAsFirst() { SetSiblingIndex(0); }
  void SetAsLast() { SetSiblingIndex(SIZE_MAX); }

  Vector3 LocalPosition() const { return _position; }
  Quaternion LocalRotation() const { return _rotation; }
  Vector3 LocalScale() const { return _scale; }
  void SetLocalPosition(Vector3 position);
  void SetLocalRotation(Quaternion rotation);
  void SetLocalScale(Vector3 scale);

  Vector3 Position() const { return LocalToWorld().Position(); }
  Quaternion Rotation() const;
  Vector3 WorldScale() const;  // exact only while nothing above is both turned and scaled unevenly
  void SetPosition(Vector3 position);
  void SetRotation(Quaternion rotation);

  Vector3 Right() const { return Rotation() * Vector3::Right; }
  Vector3 Up() const { return Rotation() * Vector3::Up; }
  Vector3 Forward() const { return Rotation() * Vector3::Forward; }
  void LookAt(Vector3 point, Vector3 up = Vector3::Up);

  const Matrix4x4& LocalToWorld() const;
  Matrix4x4 WorldToLocal() const { return LocalToWorld().Inverse(); }
  Vector3 ToWorld(Vector3 localPoint) const { return LocalToWorld().MultiplyPoint3x4(localPoint); }
  Vector3 ToLocal(Vector3 worldPoint) const { return WorldToLocal().MultiplyPoint3x4(worldPoint); }

 protected:
  // Derived transforms, such as a screen's rectangles, are made with their object: SceneObject::Create<T>.
  Transform() = default;
  Transform(const Transform& other)
      : Object(), _position(other._position), _rotation(other._rotation), _scale(other._scale) {}

  virtual std::unique_ptr<Transform> Clone() const {
    return std::unique_ptr<Transform>(new Transform(*this));
  }
  virtual void OnChildrenChanged() {}    // a child came, left, changed places, or was switched on or off
  virtual void OnPlaceChanged() {}       // local position, rotation or scale was set, or it became a root
  virtual void OnBehavioursChanged() {}  // a behaviour was added to its object, or removed

 private:
  friend class Siblings;
  friend class SceneObject;
  friend class Scene;
  void MoveTo(Transform* parent, Scene* scene, bool keepWorldPlace);
  Siblings* SiblingList() const;  // null for a template: an object outside of all scenes
  void Changed();
  void MarkStale();

  SceneObject* _object = nullptr;
  Transform* _parent = nullptr;
  Siblings _children;
  size_t _slot = 0;  // among its siblings

  Vector3 _position;
  Quaternion _rotation;
  Vector3 _scale = Vector3::One;
  // A stale transform has only stale descendants, so marking ends at the first one found.
  mutable bool _stale = true;
  mutable Matrix4x4 _localToWorld;
};

}  // namespace core
