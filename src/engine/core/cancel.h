#pragma once

#include "engine/core/error.h"

namespace core {

// Thrown in coroutines that await something cancelled. A task that lets it escape ends as cancelled.
class Cancelled : public Error {
 public:
  Cancelled() : Error("cancelled") {}
  using Error::Error;
};

// Keeps a callback registered with a CancelToken until this object is destroyed.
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

// Tells work that it is no longer wanted. A default token is never cancelled. Safe on any thread.
class CancelToken {
 public:
  CancelToken() = default;

  bool IsCancelled() const;
  void ThrowIfCancelled() const {
    if (IsCancelled()) throw Cancelled();
  }

  // Calls back once, on the thread that cancels, or at once if the token is already cancelled.
  [[nodiscard]] CancelRegistration Register(std::function<void()> callback) const;

  friend bool operator==(const CancelToken&, const CancelToken&) = default;

 private:
  friend class CancelSource;
  std::shared_ptr<CancelState> _state;
};

class CancelSource {
 public:
  CancelSource();
  // Also cancelled as soon as one of the linked tokens is.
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
