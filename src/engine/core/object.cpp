#include "engine/core/object.h"

namespace core {

namespace {
struct Graves {
  std::mutex mutex;
  std::vector<std::unique_ptr<Object>> objects;
};
Graves& AllGraves() {
  static auto* graves = new Graves;
  return *graves;
}
}  // namespace

void Graveyard::Bury(Object* object) {
  if (!object) return;
  object->EndLife();
  Graves& graves = AllGraves();
  std::lock_guard lock(graves.mutex);
  graves.objects.emplace_back(object);
}

void Graveyard::Empty() {
  Graves& graves = AllGraves();
  // A destructor may bury what it owned: go on until nothing is left.
  for (;;) {
    std::vector<std::unique_ptr<Object>> objects;
    {
      std::lock_guard lock(graves.mutex);
      objects.swap(graves.objects);
    }
    if (objects.empty()) return;
  }
}

}  // namespace core
