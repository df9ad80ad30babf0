#pragma once

namespace ecs {

// What a slab must know of the type it holds.
struct InstanceType {
  uint32_t size;
  uint32_t alignment;
  void (*construct)(void*);
  void (*destroy)(void*);
  void (*copy)(void* to, const void* from);  // null if the type can't be copied
};

template <class T>
inline constexpr InstanceType kInstanceType = {
    sizeof(T), alignof(T), [](void* at) { new (at) T(); }, [](void* at) { static_cast<T*>(at)->~T(); },
    [] {
      void (*copy)(void*, const void*) = nullptr;
      if constexpr (std::is_copy_assignable_v<T>) {
        copy = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
      }
      return copy;
    }()};

// Instances of one type at stable addresses. An instance that was given back keeps its values and is the
// first to be taken again.
class Slab {
 public:
  explicit Slab(const InstanceType& type) : _type(type) {}
  ~Slab();
  Slab(const Slab&) = delete;
  Slab& operator=(const Slab&) = delete;

  void* Take() {
    if (_spare.empty()) return Make();
    void* instance = _spare.back();
    _spare.pop_back();
    return instance;
  }
  void GiveBack(void* instance) { _spare.push_back(instance); }
  const InstanceType& Type() const { return _type; }

 private:
  void* Make();

  const InstanceType& _type;
  std::vector<std::byte*> _chunks;
  uint32_t _capacity = 0;  // of the last chunk; the first holds 4, each further one twice as many, up to 64
  uint32_t _used = 0;      // of the last chunk
  std::vector<void*> _spare;
};

}  // namespace ecs
