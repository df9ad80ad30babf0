#pragma once

#include "engine/core/error.h"

namespace core {

// Thrown into who awaits something that was cancelled. A task that this leaves ends as cancelled, not as
// failed.
class Cancelled : public Error {
 public:
  Cancelled() : Error("cancelled") {}
  using Error::Error;
};

// Keeps a callback on a CancelToken for as long as it lives.
class CancelRegistration {
 public:
  CancelRegistration() = default;
  CancelRegistration(CancelRegistration&& other) noexcept = default;
  CancelRegistration& operator=(CancelRegistration&& other) noexcept;
  ~CancelRegistration() { Drop(); }
  void Drop();

 private:
  friend class CancelToken;
  std::weak_ptr<struct CancelState> _state;
  uint64_t _id = 0;
};

// Tells work that it is no longer wanted. One made by default is never cancelled. Safe on any thread.
class CancelToken {
 public:
  CancelToken() = default;

  bool IsCancelled() const;
  void ThrowIfCancelled() const {
    if (IsCancelled()) throw Cancelled();
  }

  // Calls back once, on the thread that cancels; at once when that has happened already.
  [[nodiscard]] CancelRegistration Register(std::function<void()> callback) const;

  friend bool operator==(const CancelToken&, const CancelToken&) = default;

 private:
  friend class CancelSource;
  std::shared_ptr<CancelState> _state;
};

class CancelSource {
 public:
  CancelSource();
  // Also cancelled as soon as one of these is.
  explicit CancelSource(std::span<const CancelToken> linked);
  CancelSource(std::initializer_list<CancelToken> linked)
      : CancelSource(std::span(linked.begin(), linked.size())) {}
  CancelSource(CancelSource&&) = default;
  CancelSource& operator=(CancelSource&&) = default;

  void Cancel();  // the first call counts
  bool IsCancelled() const { return _token.IsCancelled(); }
  const CancelToken& Token() const { return _token; }

 private:
  CancelToken _token;
  std::vector<CancelRegistration> _links;
};

}  // namespace core
