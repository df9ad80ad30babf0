#pragma once

#include "engine/core/application.h"
#include "engine/core/delay.h"
#include "engine/core/guard.h"
#include "engine/core/resources.h"
#include "engine/core/scene.h"
#include "engine/core/text.h"

// Behaviours of which the program has one each:
//
//   class PopupToolRoot : public AutoCreateManager<PopupToolRoot> {};
//   PopupToolRoot::Instance()->GetObject()
namespace foundation {

// The instance is found in the loaded scenes.
template <class T>
class Singleton : public core::Behaviour {
 public:
  static T* Instance() {  // null if there is none
    if (!_instance) _instance = core::Scene::FindFirst<T>(core::Including::Inactive);
    return _instance.Get();
  }
  static void SetInstance(T* instance) { _instance = instance; }
  static bool IsValid() { return bool(_instance); }  // doesn't search the scenes
  static void Clear() { _instance = nullptr; }
  static void Reset() {
    if (_instance) _instance->GetObject().DestroyNow();
  }

 protected:
  static std::string FullName() { return core::Replace(core::TypeName(typeid(T)), "::", "."); }

 private:
  static inline core::Ref<T> _instance;
};

// The instance is created when it is first asked for. It is null only while the program is ending.
template <class T>
class AutoCreateSingleton : public Singleton<T> {
 public:
  static T* Instance() {
    Create();
    return Singleton<T>::Instance();
  }
  static void Create() {
    if (Singleton<T>::Instance() || core::Application::IsQuitting()) return;
    core::SceneObject& object = core::SceneObject::Create(Singleton<T>::FullName());
    Singleton<T>::SetInstance(&object.template Add<T>());
  }
};

// The instance is copied from the template that the resources have under the class's full name. It is null if
// there is no template.
template <class T>
class AutoLoadSingleton : public Singleton<T> {
 public:
  static T* Instance() {
    Create();
    return Singleton<T>::Instance();
  }
  static void Create() {
    if (Singleton<T>::Instance() || core::Application::IsQuitting()) return;
    const auto original = core::Resources::Load<core::SceneObject>(Singleton<T>::FullName());
    if (original && original->template Get<T>()) Copy(*original);
  }
  // Loads and copies the template in separate frames, to keep both short. Throws if there is no template.
  static core::Task<> CreateAsync() {
    co_await core::RealDelay(0);
    const auto original = core::Resources::Load<core::SceneObject>(Singleton<T>::FullName());
    if (!original || !original->template Get<T>())
      throw core::OutOfRange("there is no template of " + Singleton<T>::FullName());
    co_await core::RealDelay(0);
    if (!Singleton<T>::Instance() && !core::Application::IsQuitting()) Copy(*original);
  }

 private:
  static void Copy(const core::SceneObject& original) {
    core::SceneObject& copy = core::Instantiate(original);
    copy.name = Singleton<T>::FullName();
    Singleton<T>::SetInstance(copy.template Get<T>());
  }
};

// Survives changes of scenes. Throws if there is a second one.
template <class Base>
class Persistent : public Base {
 protected:
  void Awake() override {
    if (Base::IsValid()) throw core::InvalidOperation("Duplicated manager");
    constexpr std::string_view kScene = "Managers";
    core::Scene::Active();  // another scene must be the active one before "Managers" exists
    core::Scene* scene = core::Scene::Find(kScene);
    if (!scene) scene = &core::Scene::Create(std::string(kScene));
    scene->Take(this->GetObject());
  }
};
template <class T>
class Manager : public Persistent<Singleton<T>> {};
template <class T>
class AutoCreateManager : public Persistent<AutoCreateSingleton<T>> {};
template <class T>
class AutoLoadManager : public Persistent<AutoLoadSingleton<T>> {};

}  // namespace foundation
