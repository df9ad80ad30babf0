#pragma once

#include "engine/core/error.h"

// Why something about the player's account failed, as the account service's callbacks tell it.
namespace platform {

struct PlatformAccountError {
  int32_t Code = 0;  // 400: refused here; else the HTTP status, or one of AccountErrorTypes
  std::string Message;
};

// What somebody asked of the player's account, or why it can't be had: exactly one of both.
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
  std::string AlreadyAssociatedAccountId;  // who has the provider now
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

// One of both says which step failed.
class AutoAssociationException : public core::Error {
 public:
  AutoAssociationException(const std::string& message, PlatformAccountError error)
      : Error(message), LoginError(std::move(error)) {}
  AutoAssociationException(const std::string& message, AccountAssociationError error)
      : Error(message), AssociationError(std::move(error)) {}

  std::optional<PlatformAccountError> LoginError;
  std::optional<AccountAssociationError> AssociationError;
};

// As analytics and telemetry report them; -1 for anything else.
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
