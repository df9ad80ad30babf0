#pragma once

#include "configuration/ads_settings.h"
#include "engine/core/resources.h"
#include "engine/core/scene_object.h"

namespace render {
class Camera;
}

namespace foundation {

template <class... Data>
class GenericScriptableEventListener;

// An event between objects of scenes that don't know each other: they only share the event's address.
// Listeners are called in reverse order of their registration.
//
//   ScriptableEventInstance<BoolScriptableEvent>("CacheVideoEvent").Instance->Raise(true);
template <class... Data>
class GenericScriptableEvent : public core::Object {
 public:
  using Listener = GenericScriptableEventListener<Data...>;

  void RegisterListener(Listener& listener) { _listeners.emplace_back(&listener); }
  void UnregisterListener(Listener& listener) {
    if (const auto found = Find(&listener); found != _listeners.end()) _listeners.erase(found);
  }
  void Raise(Data... data) {
    const auto listeners = _listeners;  // listeners may register and unregister others
    for (size_t i = listeners.size(); i-- > 0;)
      if (Listener* listener = listeners[i].Get(); listener && Find(listener) != _listeners.end())
        listener->OnEventRaised(data...);
  }

 private:
  auto Find(const Listener* listener) {
    return std::ranges::find_if(_listeners, [=](const auto& ref) { return ref.Get() == listener; });
  }
  std::vector<core::Ref<Listener>> _listeners;
};

// Listens to an event while the behaviour is enabled.
template <class... Data>
class GenericScriptableEventListener : public core::Behaviour {
 public:
  CLONEABLE(GenericScriptableEventListener)
  std::shared_ptr<GenericScriptableEvent<Data...>> Event;  // set it before the listener is enabled
  core::Event<Data...> Response;
  void OnEventRaised(Data... data) { Response(data...); }

 protected:
  void OnEnable() override {
    if (Event) Event->RegisterListener(*this);
  }
  void OnDisable() override {
    if (Event) Event->UnregisterListener(*this);
  }
};

// A listener that its owner registers and unregisters.
template <class... Data>
class OwnedScriptableEventListener final : public GenericScriptableEventListener<Data...> {
 public:
  CLONEABLE(OwnedScriptableEventListener)

 protected:
  void OnEnable() override {}
  void OnDisable() override {}
};

using ScriptableEvent = GenericScriptableEvent<>;
using ScriptableEventListener = GenericScriptableEventListener<>;
using BoolScriptableEvent = GenericScriptableEvent<bool>;
using BoolScriptableEventListener = OwnedScriptableEventListener<bool>;
using StringScriptableEvent = GenericScriptableEvent<std::string>;
using StringScriptableEventListener = OwnedScriptableEventListener<std::string>;
using CameraScriptableEvent = GenericScriptableEvent<render::Camera*>;
using CameraScriptableEventListener = OwnedScriptableEventListener<render::Camera*>;

using InGameAdsScriptableEvent = GenericScriptableEvent<configuration::InGameAdsEventData>;

// The event at an address. All instances with the same address share it.
template <class Event = ScriptableEvent>
struct ScriptableEventInstance {
  explicit ScriptableEventInstance(const std::string& address) : Instance(Load(address)) {}
  const std::shared_ptr<Event> Instance;

 private:
  static std::shared_ptr<Event> Load(const std::string& address) {
    if (auto event = core::Resources::Load<Event>(address)) return event;
    core::Resources::Provide<Event>(address, [] { return std::make_shared<Event>(); });
    return core::Resources::Load<Event>(address);
  }
};

// Returns an event that is raised whenever the one at `address` is, while the object is enabled.
template <class... Data>
core::Event<Data...>& ListenTo(core::SceneObject& object, const std::string& address) {
  auto& listener = object.Add<GenericScriptableEventListener<Data...>>();
  listener.Event = ScriptableEventInstance<GenericScriptableEvent<Data...>>(address).Instance;
  listener.Event->RegisterListener(listener);  // it was enabled before `Event` was set
  return listener.Response;
}

}  // namespace foundation
