#pragma once

namespace ecs {

class Context;
struct InstanceType;

// One bit per component. A context has at most kMaxComponents components.
inline constexpr uint32_t kMaskWords = 7;
inline constexpr uint32_t kMaxComponents = kMaskWords * 64;
using ComponentMask = std::array<uint64_t, kMaskWords>;

template <class Action>
void ForEachComponent(const ComponentMask& mask, Action action) {
  for (uint32_t word = 0; word < kMaskWords; ++word) {
    for (uint64_t left = mask[word]; left; left &= left - 1)
      action(word * 64 + uint32_t(std::countr_zero(left)));
  }
}

// A bundle of components in one context. The context owns its entities and reuses their memory for later
// ones, so keep no reference to an entity that may be destroyed. Generated subclasses add the components'
// accessors.
class Entity {
 public:
  Entity(const Entity&) = delete;
  Entity& operator=(const Entity&) = delete;

  // The entity's place in the order of creation, from 0 after the context was created or reset.
  int32_t CreationIndex() const { return _creationIndex; }
  bool IsEnabled() const { return _enabled; }  // false once destroyed
  void Destroy();

  bool Has(uint32_t component) const { return _mask[component / 64] >> (component % 64) & 1; }
  const ComponentMask& Components() const { return _mask; }

  // A destroyed entity isn't reused until everybody who retained it has released it.
  void Retain() { ++_retained; }
  void Release();

  // Adds or replaces a component with a copy of the source's. Both numbers are needed, because each kind of
  // context numbers its components in its own way.
  void CopyComponent(uint32_t component, const Entity& source, uint32_t sourceComponent);
  // Copies every component of `source`, an entity from a context of the same kind.
  void CopyComponents(const Entity& source);

  // Untyped access by component number; the generated accessors build on it.
  void SetFlag(uint32_t component, bool value);
  void RemoveComponent(uint32_t component);
  void* Instance(uint32_t component) const;  // throws if the entity doesn't have it

 protected:
  explicit Entity(void** slots) : _slots(slots) {}
  ~Entity() = default;

  [[noreturn]] void FailMissing(uint32_t slot) const;

 private:
  friend class Context;
  friend class EntityList;
  friend class Index;
  template <class>
  friend class PendingComponent;

  void FailIfNotEnabled(uint32_t component) const;
  std::string Describe(uint32_t component) const;
  void* TakeInstance(uint32_t component, const InstanceType& type);
  void GiveBack(uint32_t component, void* instance);
  void AddComponent(uint32_t component, void* instance);
  void ReplaceComponent(uint32_t component, void* instance);

  ComponentMask _mask{};
  void** const _slots;
  Context* _context = nullptr;
  uint32_t _number = 0;  // its place among the context's entity objects
  int32_t _creationIndex = 0;
  int32_t _retained = 0;
  bool _enabled = false;
};

// An entity with room for its context's data components. Flags need no room: each is just a bit of the mask.
template <size_t Slots>
class EntityWithSlots : public Entity {
 protected:
  EntityWithSlots() : Entity(_components) {}

  // Not a template on the component's type, because every source file would then compile hundreds of copies.
  void* Present(uint32_t slot) const {
    void* component = _components[slot];
    if (!component) [[unlikely]]
      FailMissing(slot);
    return component;
  }

 private:
  void* _components[Slots] = {};
};

}  // namespace ecs
