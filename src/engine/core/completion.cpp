#include "engine/core/completion.h"

#include "engine/core/guard.h"

namespace core {

struct Completion::Pending {
  std::atomic<bool> finished = false;
  std::function<void()> onFinished;

  void Finish() {
    if (finished.exchange(true)) return;
    // What the function holds is destroyed after this call, not only with the last copy.
    if (const auto function = std::exchange(onFinished, nullptr)) function();
  }
  ~Pending() {
    Guarded("A dropped completion", [this] { Finish(); });
  }
};

Completion::Completion(std::function<void()> onFinished) : _pending(std::make_shared<Pending>()) {
  _pending->onFinished = std::move(onFinished);
}

void Completion::Finish() const {
  if (const auto pending = _pending) pending->Finish();  // the call may drop this copy
}

bool Completion::IsFinished() const { return !_pending || _pending->finished; }

}  // namespace core
