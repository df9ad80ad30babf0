#include "engine/core/scene_object.h"

#include "engine/core/guard.h"
#include "engine/core/scene.h"

namespace core {

namespace {

// Behaviours to notify because their object was switched on or off. Their callbacks may switch further trees,
// whose behaviours are appended and notified first. The vector is never freed, so that showing and hiding
// things doesn't allocate.
std::vector<Behaviour*>& Switched() {
  static auto* switched = new std::vector<Behaviour*>;
  return *switched;
}

std::vector<Ref<SceneObject>>& Leaving() {
  static auto* leaving = new std::vector<Ref<SceneObject>>;
  return *leaving;
}

[[noreturn]] void RefuseTemplate(const std::string& name) {
  throw InvalidOperation("\"" + name + "\" is a template: it ends with its owner");
}

}  // namespace

std::unique_ptr<SceneObject> SceneObject::New(std::string name, std::unique_ptr<Transform> transform) {
  std::unique_ptr<SceneObject> object(new SceneObject);
  object->name = std::move(name);
  object->_transform = std::move(transform);
  object->_transform->_object = object.get();
  return object;
}

SceneObject& SceneObject::Create(std::string name, Transform* parent) {
  return Place(New(std::move(name), std::unique_ptr<Transform>(new Transform)), parent);
}

std::unique_ptr<SceneObject> SceneObject::CreateTemplate(std::string name) {
  return New(std::move(name), std::unique_ptr<Transform>(new Transform));
}

SceneObject& SceneObject::Place(std::unique_ptr<SceneObject> object, Transform* parent) {
  if (parent) {
    object->_transform->MoveTo(parent, nullptr, false);
    return *object.release();
  }
  Scene& scene = Scene::Active();
  object->_scene = &scene;
  scene._roots.Add(*object->_transform);
  object->RefreshActive();
  return *object.release();
}

SceneObject::~SceneObject() {
  for (Transform& child : _transform->_children) delete &child.GetObject();
}

Scene* SceneObject::GetScene() const {
  const Transform* root = _transform.get();
  while (root->Parent()) root = root->Parent();
  return root->GetObject()._scene;
}

void SceneObject::SetActive(bool active) {
  if (active == _activeSelf) return;
  _activeSelf = active;
  RefreshActive();
  if (Transform* parent = _transform->_parent) parent->OnChildrenChanged();
}

void SceneObject::RefreshActive() {
  const Transform* parent = _transform->_parent;
  const bool active = _activeSelf && !_ending && (parent ? parent->_object->_active : _scene != nullptr);
  if (active == _active) return;
  auto& switched = Switched();
  const size_t first = switched.size();
  SwitchTree(active);
  const size_t last = switched.size();
  for (size_t i = first; i < last; ++i) switched[i]->Refresh();
  switched.resize(first);
}

void SceneObject::SwitchTree(bool active) {
  _active = active;
  for (const auto& behaviour : _behaviours) Switched().push_back(behaviour.get());
  for (Transform& child : _transform->_children) {
    SceneObject& object = child.GetObject();
    if (object._active != (active && object._activeSelf)) object.SwitchTree(!object._active);
  }
}

void SceneObject::Destroy() {
  if (IsTemplate()) RefuseTemplate(name);
  if (std::exchange(_leaving, true)) return;
  Leaving().push_back(this);
  if (Transform* parent = _transform->_parent) parent->OnChildrenChanged();
}

void Scene::DestroyPending() {
  auto& leaving = Leaving();
  for (size_t i = 0; i < leaving.size(); ++i)  // callbacks add more
    if (SceneObject* object = leaving[i].Get()) object->DestroyNow();
  leaving.clear();
}

void SceneObject::DestroyNow() {
  if (_ending) return;
  if (IsTemplate()) RefuseTemplate(name);
  const std::vector<SceneObject*> tree = Tree();
  for (SceneObject* object : tree) object->_leaving = object->_ending = true;
  RefreshActive();
  // All behaviours get their destroy callback before any of them is released, so that they can still reach
  // each other. None can be added meanwhile.
  for (SceneObject* object : tree)
    for (size_t i = 0; i < object->_behaviours.size(); ++i) object->_behaviours[i]->CallDestroy();
  for (SceneObject* object : tree) {
    for (const auto& behaviour : object->_behaviours) behaviour->Release();
    object->_transform->EndLife();
    object->EndLife();
  }

  Transform* const parent = _transform->_parent;
  _transform->SiblingList()->Remove(*_transform);
  if (parent && !parent->_object->_ending) parent->OnChildrenChanged();
  Graveyard::Bury(this);
}

void SceneObject::Attach(std::unique_ptr<Behaviour> behaviour) {
  if (_ending) throw InvalidOperation("\"" + name + "\" is being destroyed, nothing can be added to it");
  Behaviour& attached = *behaviour;
  attached._object = this;
  _behaviours.push_back(std::move(behaviour));
  _transform->OnBehavioursChanged();
  attached.Refresh();
}

void SceneObject::Remove(Behaviour& behaviour) {
  if (behaviour._object != this) throw Argument("\"" + name + "\" can only remove its own behaviours");
  if (behaviour._ending) return;
  behaviour.CallDestroy();
  behaviour.Release();
  if (_ending) return;  // the behaviour is destroyed with its object
  const auto place = std::ranges::find(_behaviours, &behaviour, [](const auto& b) { return b.get(); });
  Graveyard::Bury(place->release());
  _behaviours.erase(place);
  _transform->OnBehavioursChanged();
}

std::vector<SceneObject*> SceneObject::Tree(Including which) const {
  std::vector<SceneObject*> tree;
  AddTree(tree, which);
  return tree;
}

void SceneObject::AddTree(std::vector<SceneObject*>& tree, Including which) const {
  if (which == Including::ActiveOnly && !_active) return;
  tree.push_back(&_transform->GetObject());
  for (Transform& child : _transform->_children) child.GetObject().AddTree(tree, which);
}

std::unique_ptr<SceneObject> SceneObject::CopyTree(Copies& copies) const {
  std::unique_ptr<SceneObject> copy = New(name, _transform->Clone());
  copy->tag = tag;
  copy->layer = layer;
  copy->_activeSelf = _activeSelf;
  copies._copies[GetLife().Key()] = copy.get();
  copies._copies[_transform->GetLife().Key()] = copy->_transform.get();
  for (const auto& original : _behaviours) {
    std::unique_ptr<Behaviour> behaviour = original->Clone();
    if (typeid(*behaviour) != typeid(*original))
      throw InvalidOperation(TypeName(typeid(*original)) +
                             " can't be copied: it needs a CLONEABLE of its own");
    behaviour->_object = copy.get();
    copies._copies[original->GetLife().Key()] = behaviour.get();
    copy->_behaviours.push_back(std::move(behaviour));
  }
  copy->_transform->OnBehavioursChanged();
  for (Transform& child : _transform->_children)
    Place(child.GetObject().CopyTree(copies), copy->_transform.get());
  return copy;
}

std::unique_ptr<SceneObject> SceneObject::Copy() const {
  Copies copies;
  std::unique_ptr<SceneObject> copy = CopyTree(copies);
  for (SceneObject* object : copy->Tree())
    for (const auto& behaviour : object->_behaviours) behaviour->OnCloned(copies);
  return copy;
}

SceneObject& Instantiate(const SceneObject& original, Transform* parent) {
  return SceneObject::Place(original.Copy(), parent);
}

SceneObject& Instantiate(const SceneObject& original, Vector3 position, Quaternion rotation,
                         Transform* parent) {
  std::unique_ptr<SceneObject> copy = original.Copy();
  copy->GetTransform().SetLocalPosition(parent ? parent->ToLocal(position) : position);
  copy->GetTransform().SetLocalRotation(parent ? Inverse(parent->Rotation()) * rotation : rotation);
  return SceneObject::Place(std::move(copy), parent);
}

}  // namespace core
