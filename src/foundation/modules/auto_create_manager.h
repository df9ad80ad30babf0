#pragma once

#include "engine/core/application.h"
#include "engine/core/guard.h"
#include "engine/core/scene.h"
#include "engine/core/text.h"

namespace foundation {

// A behaviour of which the program has one, made when it is first asked for. It stays when scenes go.
//
//   class PopupToolRoot : public AutoCreateManager<PopupToolRoot> {};
//   PopupToolRoot::Instance()->GetObject()
template <class T>
class AutoCreateManager : public core::Behaviour {
 public:
  // Null once the program is ending.
  static T* Instance() {
    if (!_instance) _instance = core::Scene::FindFirst<T>(core::Including::Inactive);
    if (!_instance && !core::Application::IsQuitting()) Create();
    return _instance.Get();
  }
  static bool IsValid() { return bool(_instance); }
  static void Reset() {
    if (_instance) _instance->GetObject().DestroyNow();
  }

 protected:
  void Awake() override {
    if (IsValid()) throw core::InvalidOperation("Duplicated manager");
  }

 private:
  static void Create() {
    constexpr std::string_view kScene = "Managers";
    core::Scene::Active();  // stays the one that takes new objects
    core::Scene* scene = core::Scene::Find(kScene);
    if (!scene) scene = &core::Scene::Create(std::string(kScene));
    core::SceneObject& object =
        core::SceneObject::Create(core::Replace(core::TypeName(typeid(T)), "::", "."));
    scene->Take(object);
    _instance = &object.template Add<T>();
  }

  static inline core::Ref<T> _instance;
};

}  // namespace foundation
