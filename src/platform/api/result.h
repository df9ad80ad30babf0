#pragma once

#include "engine/core/error.h"

namespace platform {

// Why an operation failed; null when there is no more to say.
using ExceptionPtr = std::shared_ptr<const std::exception>;

template <std::derived_from<std::exception> E>
ExceptionPtr MakeException(const E& error) {
  if constexpr (std::is_same_v<E, std::exception>)  // its own type is unknown: keeps only the message
    return std::make_shared<core::Error>(error.what());
  else
    return std::make_shared<E>(error);
}

// How an operation ended: with a T, or with an exception. T is a value record, or a shared_ptr to a class.
// After a failure the value is a default T. Operations without a value return Result<>. A plain Result<T>{}
// is a success.
//
//   if (!offer) return Result<Offer>::Error(core::InvalidOperation("no such offer"));
//   result.Match([&](const Offer& offer) { Show(offer); }, [&](const ExceptionPtr& error) { Tell(error); });
template <class T = void>
class Result;

namespace detail {

// The common part of Result<T> and Result<>.
class Outcome {
 public:
  bool IsSuccessful() const { return !_isError; }
  const ExceptionPtr& Exception() const { return _exception; }
  void IfError(const std::function<void(const ExceptionPtr&)>& onError) const {
    if (_isError) onError(_exception);
  }

 protected:
  Outcome() = default;
  explicit Outcome(ExceptionPtr exception) : _exception(std::move(exception)), _isError(true) {}

  std::string ToString(const std::string* value) const;

 private:
  ExceptionPtr _exception;
  bool _isError = false;
};

std::string TypeName(const std::type_info& type);  // "shop.Offer"

template <class T>
std::string Describe(const T& value) {
  if constexpr (requires { value.ToString(); })
    return value.ToString();
  else if constexpr (std::is_convertible_v<const T&, std::string>)
    return value;
  else if constexpr (std::is_same_v<T, bool>)
    return value ? "True" : "False";
  else if constexpr (std::is_arithmetic_v<T>)
    return std::to_string(value);
  else if constexpr (requires {
                       *value;
                       !value;
                     })
    return value ? Describe(*value) : "null";
  else
    return TypeName(typeid(T));
}

}  // namespace detail

template <>
class [[nodiscard]] Result<void> : public detail::Outcome {
 public:
  Result() = default;

  static Result Success() { return {}; }
  static Result Error(ExceptionPtr exception) { return Result(std::move(exception)); }
  template <std::derived_from<std::exception> E>
  static Result Error(const E& error) {
    return Result(MakeException(error));
  }

  // At most one callback runs, before the call returns; the other may be null.
  void Match(const std::function<void()>& onSuccess,
             const std::function<void(const ExceptionPtr&)>& onFailure) const {
    IsSuccessful() ? onSuccess() : onFailure(Exception());
  }
  void IfSuccess(const std::function<void()>& onSuccess) const {
    if (IsSuccessful()) onSuccess();
  }

  std::string ToString() const { return Outcome::ToString(nullptr); }

 private:
  using Outcome::Outcome;
};

template <class T>
class [[nodiscard]] Result : public detail::Outcome {
 public:
  Result() = default;
  Result(T value) : _value(std::move(value)) {}

  static Result Success(T value) { return Result(std::move(value)); }
  static Result Error(ExceptionPtr exception) { return Result(FailureTag(), std::move(exception)); }
  template <std::derived_from<std::exception> E>
  static Result Error(const E& error) {
    return Error(MakeException(error));
  }

  const T& Value() const { return _value; }

  void Match(const std::function<void(const T&)>& onSuccess,
             const std::function<void(const ExceptionPtr&)>& onFailure) const {
    IsSuccessful() ? onSuccess(_value) : onFailure(Exception());
  }
  void IfSuccess(const std::function<void(const T&)>& onSuccess) const {
    if (IsSuccessful()) onSuccess(_value);
  }

  std::string ToString() const {
    const std::string value = detail::Describe(_value);
    return Outcome::ToString(&value);
  }

 private:
  struct FailureTag {};
  Result(FailureTag, ExceptionPtr exception) : Outcome(std::move(exception)) {}

  T _value{};
};

}  // namespace platform
