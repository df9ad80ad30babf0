#pragma once

#include "engine/core/error.h"

// Why operations on the player's account fail.
namespace platform {

struct PlatformAccountError {
  int32_t Code = 0;  // HTTP status, or a code of AccountErrorTypes; 400 also if the request wasn't sent
  std::string Message;
};

// The result of an operation on the player's account, or the error. Exactly one of them is set.
//
//   const auto login = co_await account->LoginWithProvider(ProviderType::SignInWithGoogle);
//   if (login.Error) return Tell(login.Error->Message);
//   Sync(login.Value->Id, login.Value->Token);
template <class T, class E = PlatformAccountError>
struct AccountResult {
  AccountResult(T value) : Value(std::move(value)) {}
  AccountResult(E error) : Error(std::move(error)) {}

  std::optional<T> Value;
  std::optional<E> Error;
};

enum class AccountAssociationErrorType : int32_t {
  LoginWithProviderFailed,
  InternalError,
  ProviderAlreadyAssociatedWithAnotherAccount
};
enum class AccountDisassociationErrorType : int32_t { InternalError };
enum class AccountRecoveryErrorType : int32_t { NoAccountFound, LoginWithProviderFailed, InternalError };

struct AccountAssociationError {
  AccountAssociationErrorType ErrorType{};
  std::string Message;
  std::string AlreadyAssociatedAccountId;  // the account that has the provider now
};

struct AccountDisassociationError {
  AccountDisassociationErrorType ErrorType{};
  std::string Message;
};

struct AccountRecoveryError {
  AccountRecoveryErrorType ErrorType{};
  std::string Message;
};

struct ProviderAssociationLoadError {
  std::string Message;
};

// The member that is set says which step failed.
class AutoAssociationException : public core::Error {
 public:
  AutoAssociationException(const std::string& message, PlatformAccountError error)
      : Error(message), LoginError(std::move(error)) {}
  AutoAssociationException(const std::string& message, AccountAssociationError error)
      : Error(message), AssociationError(std::move(error)) {}

  std::optional<PlatformAccountError> LoginError;
  std::optional<AccountAssociationError> AssociationError;
};

// The codes of errors in analytics and telemetry; -1 for unknown types.
struct AccountErrorTypes {
  static int32_t ToStatusCode(AccountRecoveryErrorType type) {
    switch (type) {
      case AccountRecoveryErrorType::NoAccountFound: return 1003;
      case AccountRecoveryErrorType::LoginWithProviderFailed: return 1002;
      case AccountRecoveryErrorType::InternalError: return 1001;
    }
    return -1;
  }
  static int32_t ToStatusCode(AccountAssociationErrorType type) {
    switch (type) {
      case AccountAssociationErrorType::LoginWithProviderFailed: return 1102;
      case AccountAssociationErrorType::InternalError: return 1101;
      case AccountAssociationErrorType::ProviderAlreadyAssociatedWithAnotherAccount: return 1103;
    }
    return -1;
  }
};

struct CloudSaveError {
  int32_t ErrorCode = 0;  // the HTTP status of the request that failed, 500 for an answer that can't be read
  std::string ErrorMessage;
};

}  // namespace platform
