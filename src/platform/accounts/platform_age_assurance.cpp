/*
 * Answers questions about the player's age by passing them to a device library and turning its
 * failures into fallback values or error results. The constructor initializes the library for the
 * current player, and later player updates are passed on to it. The plain getters go through Ask,
 * which gives a fallback if the library isn't initialized or throws. RequestAgeSignals returns a
 * task instead, which the library's callbacks complete by way of the dispatch queue.
 */
#include "platform/accounts/platform_age_assurance.h"

#include "engine/core/dispatch_queue.h"
#include "engine/core/log.h"
#include "platform/identity/device_accounts.h"

namespace platform {

namespace {

// Looks up "age" anew for each question, and calls back inside RequestAgeSignals, before that
// returns.
class DeviceAgeAssuranceSdk final : public IAgeAssuranceSdk {
 public:
  bool Initialize(const std::string&, const std::string&) override { return true; }
  void SetPlayerId(const std::string&) override {}
  bool IsAgeVerificationAvailable() override { return Is("available"); }
  void RequestAgeSignals(OnSignals success, OnError failure) override {
    if (!Is("available")) return failure(1, "This device knows no ages");
    success(GetAgeLower(), GetAgeUpper(), GetVerificationStatus());
  }
  int32_t GetAgeLower() override { return Number("lower"); }
  int32_t GetAgeUpper() override { return Number("upper"); }
  bool IsChild() override { return Is("child"); }
  int32_t GetVerificationStatus() override { return Number("status"); }
  int32_t GetResolutionStatus() override { return Is("available") ? 1 : -1; }
  void OpenSettings() override {
    logging::Information("The device would open its parental control settings");
  }

 private:
  static bool Is(std::string_view member) { return DeviceAccounts("age")[member] == json::Value(true); }
  static int32_t Number(std::string_view member) {
    // Anything but a number gives -1, the same value Ask's callers use for an age or status they
    // couldn't get.
    const json::Value number = DeviceAccounts("age")[member];
    return number.IsNumber() ? static_cast<int32_t>(number.Int()) : -1;
  }
};

// Returns Unknown for numbers that only later versions of the library use.
template <class E>
E ToStatus(int32_t status) {
  // A number without a name in E counts as unknown: for VerificationStatus, 2 gives Declared and 7
  // gives Unknown.
  return core::Name(E(status)).empty() ? E::Unknown : E(status);
}

}  // namespace

std::shared_ptr<IAgeAssuranceSdk> MakeDeviceAgeAssuranceSdk() {
  return std::make_shared<DeviceAgeAssuranceSdk>();
}

PlatformAgeAssurance::PlatformAgeAssurance(std::shared_ptr<IPlatformLogger> logger,
                                           std::shared_ptr<const Identification> identification,
                                           std::shared_ptr<IAgeAssuranceSdk> sdk)
    : _logger(std::move(logger)), _identification(std::move(identification)), _sdk(std::move(sdk)) {
  _logger->WithPrefix("[AgeAssurance]");
  // A throwing library doesn't stop construction: _isInitialized stays false, and later questions
  // get a fallback or an error.
  try {
    _isInitialized = _sdk->Initialize(_identification->Player.AccountId,
                                      std::string(ToLowercaseString(_identification->Environment)));
    if (!_isInitialized) _logger->LogError("Failed to initialize binding");
  } catch (const std::exception& error) {
    _logger->LogError(error, "Failed to initialize binding");
  }
  // Subscribed even after a failed start; UpdatePlayer then only logs, because Ask doesn't call
  // the library.
  _identification->PlayerUpdated.Add<&PlatformAgeAssurance::UpdatePlayer>(this);
}

// Returns what ask returns, or logs and returns otherwise if the library isn't initialized or ask
// throws a std::exception. T is deduced from otherwise alone, so its type decides the result's
// type.
template <class T, class F>
T PlatformAgeAssurance::Ask(const char* failure, T otherwise, F ask) {
  if (!_isInitialized) {
    _logger->LogError("Native bridge is not initialized.");
    return otherwise;
  }
  try {
    return ask();
  } catch (const std::exception& error) {
    _logger->LogError(error, failure);
    return otherwise;
  }
}

void PlatformAgeAssurance::UpdatePlayer(const PlatformPlayer& player) {
  _logger->LogDebug("Player updated; propagating new accountId to native binding");
  // Ask has to return a value, so the comma operator turns the void call into 0.
  Ask("Failed to set player ID", 0, [&] { return _sdk->SetPlayerId(player.AccountId), 0; });
}

// Gives an error rather than a fallback, so that a failed question can be told from an answer of
// false.
Result<bool> PlatformAgeAssurance::CheckAgeVerificationAvailability() {
  _logger->LogDebug("Checking age verification availability");
  if (!_isInitialized) return Result<bool>::Error(core::Error("Bridge not initialized"));
  try {
    return _sdk->IsAgeVerificationAvailable();
  } catch (const std::exception& error) {
    const std::string failure = "Failed to check age verification availability";
    _logger->LogError(error, failure);
    return Result<bool>::Error(core::Error(failure + ": " + error.what()));
  }
}

core::Task<Result<RequestAgeSignalsResponse>> PlatformAgeAssurance::RequestAgeSignals() {
  using Answer = Result<RequestAgeSignalsResponse>;
  _logger->LogDebug("Requesting age signals");
  if (_pending) _pending->Cancel();
  // Each request has its own source and its callbacks hold a copy of it, so a late answer to an
  // older request can't complete the newer one.
  const Signals signals = _pending.emplace();
  const auto fail = [signals](int32_t code, const std::string& message) {
    signals.Complete(Answer::Error(RequestAgeSignalsError(code, message)));
  };
  if (!_isInitialized) {
    fail(-1, "Bridge not initialized");
    return signals.GetTask();
  }
  try {
    _sdk->RequestAgeSignals(
        [signals, logger = _logger](int32_t ageLower, int32_t ageUpper, int32_t number) {
          // The library may call back on its own thread, so the source is completed from the
          // dispatch queue. The callbacks capture copies and not this, so they don't depend on the
          // object's lifetime.
          core::DispatchQueue::Post([=] {
            const auto status = ToStatus<platform::VerificationStatus>(number);
            logger->LogDebug("Age signals request succeeded with status {0} for an age between {1} and {2}",
                             {std::string(core::Name(status)), ageLower, ageUpper});
            signals.Complete(RequestAgeSignalsResponse{ageLower, ageUpper, status});
          });
        },
        [fail, logger = _logger](int32_t code, const std::string& message) {
          // [=] copies the text of message, since the reference may be dead by the time the queue
          // runs.
          core::DispatchQueue::Post([=] {
            logger->LogError("Failed to request age signals with error code {0}: \"{1}\"", {code, message});
            fail(code, message);
          });
        });
  } catch (const std::exception& error) {
    _logger->LogError(error, "Exception when retrieving age signals");
    fail(-1, std::string("Exception when retrieving age signals: ") + error.what());
  }
  return signals.GetTask();
}

int32_t PlatformAgeAssurance::GetAgeLower() {
  _logger->LogDebug("Getting age lower bound");
  return Ask("Failed to get age lower", -1, [&] { return _sdk->GetAgeLower(); });
}
int32_t PlatformAgeAssurance::GetAgeUpper() {
  _logger->LogDebug("Getting age upper bound");
  return Ask("Failed to get age upper", -1, [&] { return _sdk->GetAgeUpper(); });
}
platform::VerificationStatus PlatformAgeAssurance::VerificationStatus() {
  _logger->LogDebug("Getting verification status");
  // The fallback -1 is the value of Unknown, so no answer and an unnamed number end up the same.
  return ToStatus<platform::VerificationStatus>(
      Ask("Failed to get current status", -1, [&] { return _sdk->GetVerificationStatus(); }));
}
platform::ResolutionStatus PlatformAgeAssurance::ResolutionStatus() {
  _logger->LogDebug("Getting resolution status");
  return ToStatus<platform::ResolutionStatus>(
      Ask("Failed to get current status", -1, [&] { return _sdk->GetResolutionStatus(); }));
}
void PlatformAgeAssurance::OpenSettings() {
  _logger->LogDebug("Opening parental control settings");
  Ask("Failed to open settings", 0, [&] { return _sdk->OpenSettings(), 0; });
}
bool PlatformAgeAssurance::IsChild() {
  _logger->LogDebug("Checking if user is a child");
  // A failed question also gives false, so false doesn't prove that the player is an adult.
  return Ask("Failed to get isChild", false, [&] { return _sdk->IsChild(); });
}

}  // namespace platform
