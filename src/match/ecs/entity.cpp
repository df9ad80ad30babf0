/*
 * Keeps mask and slots in step: a data component's bit is set while its slot holds an instance,
 * and a flag has only its bit. A change first checks that the entity is enabled, then writes slot
 * or mask, and tells the context last, so that followers see the new state. Instances come from
 * the component's pool and return there when replaced or removed.
 */
#include "match/ecs/entity.h"

#include "match/ecs/context.h"
#include "match/ecs/error.h"

namespace ecs {

void Entity::Destroy() {
  if (!_enabled) throw EntityNotEnabled("the entity is destroyed already");
  _context->Destroy(*this);
}

void Entity::Release() {
  // A living entity may drop to zero and go on. A destroyed one is recycled by its last release,
  // so the caller mustn't touch it afterwards.
  if (--_retained == 0 && !_enabled) _context->Recycle(*this);
}

void Entity::SetFlag(uint32_t component, bool value) {
  // Comes before the check, so setting a flag to the value it already has doesn't throw, even on a
  // destroyed entity.
  if (Has(component) == value) return;
  FailIfNotEnabled(component);
  _mask[component / 64] ^= 1ull << (component % 64);
  _context->AddedOrRemoved(*this, component, nullptr);
}

void Entity::CopyComponent(uint32_t component, const Entity& source, uint32_t sourceComponent) {
  if (_context->_kind.componentNames[component] != source._context->_kind.componentNames[sourceComponent]) {
    throw Error("not the same component: " + source.Describe(sourceComponent) + ", " + Describe(component));
  }
  // A flag that the source lacks is cleared here, whereas a data component that it lacks makes
  // Instance throw below.
  if (_context->_kind.slots[component] < 0) return SetFlag(component, source.Has(sourceComponent));
  const void* const original = source.Instance(sourceComponent);
  const InstanceType& type = source._context->_pools[source._context->_kind.slots[sourceComponent]]->Type();
  void* const copy = TakeInstance(component, type);
  type.copy(copy, original);
  ReplaceComponent(component, copy);
}

void Entity::CopyComponents(const Entity& source) {
  // Components that only this entity has stay as they are.
  ForEachComponent(source._mask, [&](uint32_t component) { CopyComponent(component, source, component); });
}

void* Entity::Instance(uint32_t component) const {
  if (!Has(component)) throw MissingComponent("not present: " + Describe(component));
  // For data components only, as a flag's slot is -1.
  return _slots[_context->_kind.slots[component]];
}

void* Entity::TakeInstance(uint32_t component, const InstanceType& type) {
  return _context->PoolOf(component, type).Take();
}

void Entity::GiveBack(uint32_t component, void* instance) {
  _context->_pools[_context->_kind.slots[component]]->GiveBack(instance);
}

void Entity::AddComponent(uint32_t component, void* instance) {
  FailIfNotEnabled(component);
  if (Has(component)) throw ComponentAlreadyPresent("already present: " + Describe(component));
  _slots[_context->_kind.slots[component]] = instance;
  _mask[component / 64] |= 1ull << (component % 64);
  _context->AddedOrRemoved(*this, component, instance);
}

void Entity::ReplaceComponent(uint32_t component, void* instance) {
  if (!Has(component)) return AddComponent(component, instance);
  FailIfNotEnabled(component);
  void* const old = std::exchange(_slots[_context->_kind.slots[component]], instance);
  _context->Replaced(*this, component, instance);
  // The old instance goes back only after the followers were told, so no instance taken meanwhile
  // can reuse its memory.
  GiveBack(component, old);
}

void Entity::RemoveComponent(uint32_t component) {
  FailIfNotEnabled(component);
  if (!Has(component)) throw MissingComponent("nothing to remove: " + Describe(component));
  const int16_t slot = _context->_kind.slots[component];
  void* const old = slot < 0 ? nullptr : std::exchange(_slots[slot], nullptr);
  _mask[component / 64] &= ~(1ull << (component % 64));
  _context->AddedOrRemoved(*this, component, nullptr);
  if (old) GiveBack(component, old);
}

void Entity::FailMissing(uint32_t slot) const {
  const auto& slots = _context->_kind.slots;
  // Searches for the component that owns the slot: with slots -1, 0, -1, 1, slot 1 belongs to
  // component 3.
  const auto component = uint32_t(std::find(slots.begin(), slots.end(), int16_t(slot)) - slots.begin());
  throw MissingComponent("not present: " + Describe(component));
}

void Entity::FailIfNotEnabled(uint32_t component) const {
  if (!_enabled) throw EntityNotEnabled("destroyed, so it can't change: " + Describe(component));
}

std::string Entity::Describe(uint32_t component) const {
  return std::string(_context->_kind.componentNames[component]) + " of entity " +
         std::to_string(_creationIndex) + " in context " + std::string(_context->_kind.name);
}

}  // namespace ecs
