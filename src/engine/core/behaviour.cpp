#include "engine/core/behaviour.h"

#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/routine.h"
#include "engine/core/scene_object.h"
#include "engine/core/updates.h"

namespace core {

Behaviour::~Behaviour() = default;

Transform& Behaviour::GetTransform() const { return _object->GetTransform(); }

void Behaviour::SetEnabled(bool enabled) {
  if (enabled == _enabled) return;
  _enabled = enabled;
  if (_object) Refresh();
}

Ref<RunningRoutine> Behaviour::StartRoutine(Routine routine) {
  if (!_object || !_object->IsActive() || _ending) {
    logging::Warning("{routine} can't start a routine: its object is inactive. Activate the object first",
                     {TypeName(typeid(*this))});
    return nullptr;
  }
  std::erase_if(_routines, [](const auto& routine) { return !routine; });
  const Ref<RunningRoutine> running = RunningRoutine::Start(std::move(routine));
  if (running) _routines.push_back(running);
  if (!_object->IsActive() || _ending) StopRoutines();  // the routine may have deactivated the object
  return running;
}

void Behaviour::StopRoutines() {
  for (const auto& routine : std::exchange(_routines, {}))
    if (routine) routine->Stop();
}

void Behaviour::Own(Connection connection) { _connections.push_back(std::move(connection)); }

void Behaviour::Refresh() {
  if (_ending) return;
  if (!_awake && _object->IsActive()) {
    _awake = true;
    Call("Awake", [&] { Awake(); });
  }
  const bool runs = _enabled && _object->IsActive() && !_ending;
  if (runs != _running) {
    _running = runs;
    if (runs) {
      Updates::Add(*this);
      Call("OnEnable", [&] { OnEnable(); });
    } else {
      Updates::Remove(*this);
      Call("OnDisable", [&] { OnDisable(); });
    }
  }
  if (!_object->IsActive()) StopRoutines();
}

void Behaviour::CallDestroy() {
  if (_ending) return;
  _ending = true;
  if (std::exchange(_running, false)) {
    Updates::Remove(*this);
    Call("OnDisable", [&] { OnDisable(); });
  }
  if (_awake) Call("OnDestroy", [&] { OnDestroy(); });
}

void Behaviour::Release() {
  StopRoutines();
  _connections.clear();
  EndLife();
}

void Behaviour::LogFailure(std::string_view callback) const noexcept {
  Guarded("Behaviour", [&] {
    LogCaught(TypeName(typeid(*this)) + "::" + std::string(callback) + " of \"" + _object->name + "\"");
  });
}

std::unique_ptr<Behaviour> Behaviour::Clone() const {
  throw InvalidOperation(TypeName(typeid(*this)) + " can't be copied: its class needs CLONEABLE");
}

}  // namespace core
