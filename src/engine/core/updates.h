#pragma once

#include "engine/core/behaviour.h"

namespace core {

// The running behaviours that take updates, called in the order in which they were enabled.
class Updates {
 public:
  static void Add(Behaviour& behaviour);
  static void Remove(Behaviour& behaviour);

  static void Start();  // calls Start on new behaviours
  static void FixedUpdate();
  static void Update();
  static void LateUpdate();
  static void LateUpdateNew();  // only behaviours added since the last LateUpdate began

 private:
  class List;
  struct All;
  static All& Lists();
  template <auto Callback, auto Takes>
  static void Run(size_t kind, std::string_view name, bool onlyNew = false);
};

}  // namespace core
