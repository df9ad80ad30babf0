#include "platform/identity/apple_id_user.h"

#include "engine/core/text.h"
#include "engine/device/secret_store.h"
#include "platform/modules/logger.h"

namespace platform {

constexpr const char* kAppleIdToken = "AppleIdToken";

bool AppleIdUser::IsSignedIn() const { return !core::Trim(_id).empty(); }

std::string AppleIdUser::Token() {
  if (IsSignedIn() && _token.empty()) _token = _secrets->Get(kAppleIdToken).value_or("");
  return _token;
}

core::Task<bool> AppleIdUser::CheckCredential() {
  if (!IsSignedIn()) co_return false;
  const auto state = co_await _service->GetCredentialState(_id);
  if (state.Error)
    Logger::LogError("{error}", {*state.Error});
  else if (*state.Value != AppleCredentialState::Authorized)
    Logger::LogError("Apple ID User Credential not valid. State: {state}", {core::Name(*state.Value)});
  else
    co_return true;
  _id.clear();
  co_return false;
}

core::Task<std::optional<std::string>> AppleIdUser::Authenticate() {
  const bool isValid = co_await CheckCredential();
  if (isValid) co_return std::nullopt;
  const auto login = co_await _service->Login();
  if (login.Value) {
    _id = login.Value->UserId;
    _name = login.Value->Name;
    _token = login.Value->IdentityToken;
  }
  if (login.Value && IsSignedIn()) {
    _secrets->Set(kAppleIdToken, _token);
    co_return std::nullopt;
  }
  _id.clear();
  _token.clear();
  _secrets->Delete(kAppleIdToken);
  const std::string error = login.Error.value_or("the login came without an id");
  Logger::LogError("{error}", {error});
  co_return error;
}

}  // namespace platform
