#pragma once

#include "engine/core/event.h"
#include "engine/core/ref.h"

namespace core {

class SceneObject;
class Transform;
class Copies;
class Routine;
class RunningRoutine;

// A component of a scene object. The scene calls it: Awake once, when its object is first active; OnEnable
// and OnDisable as it starts and stops running; Start before its first update; OnDestroy if it was ever
// awake.
//
// A behaviour owns its routines, tweens and connections: they end with it. Deactivating its object stops only
// its routines.
class Behaviour : public Object {
 public:
  ~Behaviour() override;
  SceneObject& GetObject() const { return *_object; }
  Transform& GetTransform() const;

  bool IsEnabled() const { return _enabled; }
  void SetEnabled(bool enabled);
  bool IsRunning() const { return _running; }  // enabled, on an object that is active in its hierarchy

  // Runs the routine at once, up to its first wait. Returns null if the object is inactive.
  Ref<RunningRoutine> StartRoutine(Routine routine);
  void StopRoutines();
  void Own(Connection connection);

 protected:
  Behaviour() = default;
  // For CLONEABLE. The copy is enabled if the original is. It starts anew: not awake, and without the
  // original's routines and connections.
  Behaviour(const Behaviour& other) : Object(), _enabled(other._enabled) {}

  virtual void Awake() {}
  virtual void OnEnable() {}
  virtual void Start() {}
  virtual void FixedUpdate() { _takesFixedUpdates = false; }  // if not overridden, called only once
  virtual void Update() { _takesUpdates = false; }
  virtual void LateUpdate() { _takesLateUpdates = false; }
  virtual void OnDisable() {}
  virtual void OnDestroy() {}
  virtual void OnApplicationPause(bool /*paused*/) {}
  virtual void OnApplicationFocus(bool /*focused*/) {}
  virtual void OnApplicationQuit() {}

  virtual std::unique_ptr<Behaviour> Clone() const;
  // Called when the copied tree is complete, but not yet awake. copies.Follow(_hand) redirects the Ref _hand
  // from a part of the original tree to the same part of the copy.
  virtual void OnCloned(const Copies&) {}

 private:
  friend class SceneObject;
  friend class Application;
  friend class Updates;
  void Refresh();  // wakes, enables or disables this behaviour, as its own state and its object's require
  void CallDestroy();
  void Release();  // ends its routines and connections; from then on, Refs to it read null
  void LogFailure(std::string_view callback) const noexcept;
  template <class F>
  void Call(std::string_view name, F&& callback) noexcept {
    try {
      callback();
    } catch (...) {
      LogFailure(name);
    }
  }

  SceneObject* _object = nullptr;
  bool _enabled = true, _awake = false, _running = false, _started = false, _ending = false;
  bool _takesFixedUpdates = true, _takesUpdates = true, _takesLateUpdates = true;
  std::array<uint32_t, 3> _updateSlots{};  // see Updates
  std::vector<Connection> _connections;
  std::vector<Ref<RunningRoutine>> _routines;
};

}  // namespace core

// Lets Instantiate copy a behaviour, through its copy constructor. Fields that can't be copied, or that
// shouldn't be, need a copy constructor written by hand. Events are copied without their handlers.
#define CLONEABLE(Type) \
  std::unique_ptr<::core::Behaviour> Clone() const override { return std::make_unique<Type>(*this); }
