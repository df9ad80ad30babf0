/*
 * Keeps transforms in a tree and works out world matrices only when asked. Setters write local
 * values and mark the transform and all below it stale; LocalToWorld then rebuilds the matrix from
 * the parent's, going up as far as needed. World setters convert their value through the parent
 * and take the same path. A new parent is set in MoveTo, which changes the sibling lists, then the
 * local values, and calls the hooks last.
 */
#include "engine/core/transform.h"

#include "engine/core/error.h"
#include "engine/core/scene.h"
#include "engine/core/scene_object.h"

namespace core {

namespace {

// Returns the scale that is left of a matrix when a rotation is taken out of it.
Vector3 ScaleWithout(Quaternion rotation, const Matrix4x4& matrix) {
  const Quaternion back = Inverse(rotation);
  // Turning a scaled axis back puts its length on its own coordinate, sign included: a scale of -2
  // along x gives -2, where a plain length would give 2. Shear ends up in the other coordinates
  // and is dropped.
  return {(back * matrix.MultiplyVector(Vector3::Right)).x, (back * matrix.MultiplyVector(Vector3::Up)).y,
          (back * matrix.MultiplyVector(Vector3::Forward)).z};
}

}  // namespace

void Transform::SetParent(Transform* parent, bool keepWorldPlace) {
  if (parent == _parent) return;
  if (_object->IsTemplate())
    throw InvalidOperation("\"" + _object->name + "\" is a template: place a copy, made with Instantiate");
  MoveTo(parent, _object->GetScene(), keepWorldPlace);
}

// Moves this under a parent, or among the roots of a scene. Callbacks come last: they may move it again, or
// destroy it.
void Transform::MoveTo(Transform* parent, Scene* scene, bool keepWorldPlace) {
  // IsChildOf counts the transform itself, so it can't become its own parent either. A ring would
  // keep the loops over `_parent` from ending.
  if (parent && parent->IsChildOf(*this))
    throw InvalidOperation("\"" + _object->name + "\" can't become a child of its own child \"" +
                           parent->_object->name + "\"");
  if (_object->_ending || (parent && parent->_object->_ending))
    throw InvalidOperation("\"" + _object->name +
                           "\" can't change its parent while one of them is destroyed");

  const Matrix4x4 world = LocalToWorld();
  const Quaternion rotation = Rotation();
  Transform* const oldParent = _parent;
  // SiblingList depends on `_parent` and `_scene`, so removal must come before they change and
  // adding after. Either a parent or a scene has to be given.
  if (Siblings* siblings = SiblingList()) siblings->Remove(*this);
  _parent = parent;
  _object->_scene = parent ? nullptr : scene;
  SiblingList()->Add(*this);

  if (keepWorldPlace) {
    // With an unturned, unscaled parent at x = 10, a world x of 12 becomes a local 2.
    const Matrix4x4 place = parent ? parent->WorldToLocal() * world : world;
    _rotation = parent ? Inverse(parent->Rotation()) * rotation : rotation;
    _position = place.Position();
    // Under a parent with scale 0, no local scale is right: the old one is kept for when the parent grows.
    if (!parent || parent->LocalToWorld().Determinant() != 0) _scale = ScaleWithout(_rotation, place);
  }
  MarkStale();
  if (keepWorldPlace || !parent) OnPlaceChanged();
  if (oldParent) oldParent->OnChildrenChanged();
  if (parent) parent->OnChildrenChanged();
  _object->RefreshActive();
}

bool Transform::IsChildOf(const Transform& other) const {
  for (const Transform* transform = this; transform; transform = transform->_parent)
    if (transform == &other) return true;
  return false;
}

Transform* Transform::Find(std::string_view path) const {
  const std::string_view name = path.substr(0, path.find('/'));
  for (Transform& child : _children)
    if (child._object->name == name) {
      if (name.size() == path.size()) return &child;
      // Siblings may share a name: if the first "Arm" has no "Hand", the search goes on to the
      // next "Arm".
      if (Transform* found = child.Find(path.substr(name.size() + 1))) return found;
    }
  return nullptr;
}

size_t Transform::SiblingIndex() const {
  const Siblings* siblings = SiblingList();
  return siblings ? siblings->IndexOf(*this) : 0;
}

void Transform::SetSiblingIndex(size_t index) {
  if (Siblings* siblings = SiblingList()) siblings->Move(*this, index);
  if (_parent) _parent->OnChildrenChanged();
}

Siblings* Transform::SiblingList() const {
  if (_parent) return &_parent->_children;
  return _object->_scene ? &_object->_scene->_roots : nullptr;
}

void Transform::SetLocalPosition(Vector3 position) {
  _position = position;
  Changed();
}

void Transform::SetLocalRotation(Quaternion rotation) {
  _rotation = rotation;
  Changed();
}

void Transform::SetLocalScale(Vector3 scale) {
  _scale = scale;
  Changed();
}

Quaternion Transform::Rotation() const {
  Quaternion rotation = _rotation;
  // Multiplies rotations alone, the parent's on the left, since the world matrix may also hold
  // scale and shear.
  for (const Transform* above = _parent; above; above = above->_parent)
    rotation = above->_rotation * rotation;
  return rotation;
}

Vector3 Transform::WorldScale() const { return ScaleWithout(Rotation(), LocalToWorld()); }

void Transform::SetPosition(Vector3 position) {
  SetLocalPosition(_parent ? _parent->ToLocal(position) : position);
}

void Transform::SetRotation(Quaternion rotation) {
  SetLocalRotation(_parent ? Inverse(_parent->Rotation()) * rotation : rotation);
}

void Transform::LookAt(Vector3 point, Vector3 up) {
  SetRotation(Quaternion::LookRotation(point - Position(), up));
}

const Matrix4x4& Transform::LocalToWorld() const {
  if (_stale) {
    const Matrix4x4 local = Matrix4x4::TRS(_position, _rotation, _scale);
    // Asking the parent also clears its mark, which keeps the rule that a fresh transform has no
    // stale parent.
    _localToWorld = _parent ? _parent->LocalToWorld() * local : local;
    _stale = false;
  }
  return _localToWorld;
}

void Transform::Changed() {
  MarkStale();
  OnPlaceChanged();
}

void Transform::MarkStale() {
  if (_stale) return;
  _stale = true;
  for (Transform& child : _children) child.MarkStale();
}

}  // namespace core
