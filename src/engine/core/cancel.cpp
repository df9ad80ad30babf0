#include "engine/core/cancel.h"

#include "engine/core/guard.h"

namespace core {

struct CancelState {
  std::atomic<bool> cancelled = false;
  std::mutex mutex;
  std::map<uint64_t, std::function<void()>> callbacks;  // by id, so in the order of registration
  uint64_t lastId = 0;
};

namespace {
void Cancel(CancelState& state) {
  {
    std::lock_guard lock(state.mutex);
    if (state.cancelled.exchange(true)) return;
  }
  // One by one: a callback may drop the registrations of others, which must then not be called.
  for (;;) {
    std::function<void()> callback;
    {
      std::lock_guard lock(state.mutex);
      if (state.callbacks.empty()) return;
      callback = std::move(state.callbacks.begin()->second);
      state.callbacks.erase(state.callbacks.begin());
    }
    Guarded("A cancellation's callback", callback);
  }
}
}  // namespace

CancelRegistration& CancelRegistration::operator=(CancelRegistration&& other) noexcept {
  if (this == &other) return *this;
  Drop();
  _state = std::move(other._state);
  _id = other._id;
  return *this;
}

void CancelRegistration::Drop() {
  const auto state = std::exchange(_state, {}).lock();
  if (!state) return;
  std::function<void()> callback;  // destroyed after the unlock: what it holds may drop registrations, too
  std::lock_guard lock(state->mutex);
  if (auto found = state->callbacks.find(_id); found != state->callbacks.end()) {
    callback = std::move(found->second);
    state->callbacks.erase(found);
  }
}

bool CancelToken::IsCancelled() const { return _state && _state->cancelled; }

CancelRegistration CancelToken::Register(std::function<void()> callback) const {
  CancelRegistration registration;
  if (!_state) return registration;
  {
    std::lock_guard lock(_state->mutex);
    if (!_state->cancelled) {
      registration._id = ++_state->lastId;
      registration._state = _state;
      _state->callbacks.emplace(registration._id, std::move(callback));
      return registration;
    }
  }
  callback();
  return registration;
}

CancelSource::CancelSource() { _token._state = std::make_shared<CancelState>(); }

CancelSource::CancelSource(std::span<const CancelToken> linked) : CancelSource() {
  for (const CancelToken& token : linked)
    _links.push_back(token.Register([state = _token._state] { core::Cancel(*state); }));
}

void CancelSource::Cancel() {
  const auto state = _token._state;  // a callback may destroy this source
  if (state) core::Cancel(*state);
}

}  // namespace core
