#pragma once

namespace ecs {

class Context;
struct InstanceType;

// One bit a component. A context has at most kMaxComponents kinds of them.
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

// A bundle of components in one context. The context owns it and uses its memory again for a later entity, so
// keep no reference to one that may be destroyed. Entity classes are generated; each adds its components'
// accessors.
class Entity {
 public:
  Entity(const Entity&) = delete;
  Entity& operator=(const Entity&) = delete;

  // Counts the entities of the context, from 0 after its creation or reset.
  int32_t CreationIndex() const { return _creationIndex; }
  bool IsEnabled() const { return _enabled; }  // false once destroyed
  void Destroy();

  bool Has(uint32_t component) const { return _mask[component / 64] >> (component % 64) & 1; }
  const ComponentMask& Components() const { return _mask; }

  // A destroyed entity isn't used again before everyone who retained it has released it.
  void Retain() { ++_retained; }
  void Release();

  // Replaces a component by a copy of the source's. Contexts number the same component differently.
  void CopyComponent(uint32_t component, const Entity& source, uint32_t sourceComponent);
  // The same for every component of an entity from a context of the same kind.
  void CopyComponents(const Entity& source);

  // The accessors' ground floor: components by number, instances without their type.
  void SetFlag(uint32_t component, bool value);
  void RemoveComponent(uint32_t component);
  void* Instance(uint32_t component) const;  // fails for one that isn't there

 protected:
  explicit Entity(void** slots) : _slots(slots) {}
  ~Entity() = default;

  [[noreturn]] void FailMissing(uint32_t slot) const;

 private:
  friend class Context;
  friend class EntityList;
  friend class Index;
  template <class>
  friend class Spare;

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

// The entity with room for its context's data components. A flag needs none: it is just its bit.
template <size_t Slots>
class EntityWithSlots : public Entity {
 protected:
  EntityWithSlots() : Entity(_components) {}

  // Not a template by component: a source would compile hundreds of them.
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
