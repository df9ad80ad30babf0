/*
 * Keeps the player's answer about data collection in the preferences and works out from the
 * device's country whether a question is due. Both answers go through Change, which raises the
 * request event if needed, stores the new status and then tells the listeners. Store is the one
 * place that changes the status after loading, and it writes memory and preferences together.
 * Analytics joins as an ordinary listener.
 */
#include "platform/device/platform_player_consent.h"

namespace platform {

namespace {

constexpr std::string_view Key = "Mav_PLAYER_CONSENT_VALUE";

constexpr std::array<std::string_view, 30> RegulatedCountries{
    "AT", "BE", "BG", "BR", "CY", "CZ", "DE", "DK", "EE", "ES", "FI", "FR", "GB", "GR", "HR",
    "HU", "IE", "IT", "LT", "LU", "LV", "MT", "NL", "PL", "PT", "RO", "SE", "SI", "SK", "TR"};

}  // namespace

PlatformPlayerConsent::PlatformPlayerConsent(std::shared_ptr<IPlatformLogger> logger,
                                             std::shared_ptr<const DeviceRecord> device,
                                             std::shared_ptr<foundation::IPreferencesProvider> preferences,
                                             Status legacyConsent)
    : _logger(std::move(logger)), _device(std::move(device)), _preferences(std::move(preferences)) {
  _logger->WithPrefix("[PlayerConsent]");
  // The legacy answer is used only while nothing is stored, so it can't overwrite a later one.
  if (!_preferences->HasKey(Key)) Store(legacyConsent);
  const auto stored = static_cast<Status>(_preferences->GetInt(Key, 0));
  // A stored number that belongs to no status, such as 7, has no name and is treated as Unknown.
  _status = core::Name(stored).empty() ? Status::Unknown : stored;
}

core::Connection PlatformPlayerConsent::OnConsentStatusUpdated(std::function<void(Status)> listener) {
  // The listener may run before the caller has the connection in hand. Outside the regulated
  // countries ConsentStatus settles an Unknown status first, so the listener hears NotApplicable
  // at once.
  core::Connection connection = _statusUpdated.Add(listener);
  if (const Status status = ConsentStatus(); status != Status::Unknown) listener(status);
  return connection;
}

PlatformPlayerConsent::Status PlatformPlayerConsent::ConsentStatus() {
  // This getter can write to the preferences. The listeners aren't told of the change to
  // NotApplicable.
  if (_status == Status::Unknown && !IsUserInRegulatedRegion()) Store(Status::NotApplicable);
  return _status;
}

bool PlatformPlayerConsent::IsUserInRegulatedRegion() const {
  // The comparison is exact: "DE" matches, while "de" or an empty code counts as unregulated.
  return std::ranges::count(RegulatedCountries, _device->Region.CountryCode) > 0;
}

bool PlatformPlayerConsent::IsConsentRequestRequired() {
  // NotApplicable counts as unanswered here. A player whose status settled in "US" and whose
  // device later reports "DE" has to be asked after all.
  return IsUserInRegulatedRegion() && (_status == Status::Unknown || _status == Status::NotApplicable);
}

void PlatformPlayerConsent::ConsentToDataCollection() {
  if (_status == Status::Granted)
    return _logger->LogInfo("User had already granted consent to data collection.");
  Change(Status::Granted);
  _logger->LogInfo("User granted consent to data collection.");
}

void PlatformPlayerConsent::ForbidDataCollection() {
  if (_status == Status::Denied) return _logger->LogInfo("User had already forbidden data collection.");
  Change(Status::Denied);
  _logger->LogInfo("User forbade data collection.");
}

void PlatformPlayerConsent::Change(Status status) {
  // Both checks look at the old status, so they must come before Store: once it is Granted or
  // Denied, neither would hold.
  if (IsConsentRequestRequired()) {
    _logger->LogInfo("Consent is required.");
    OnConsentRequestRequired();
  }
  if (_status == Status::NotApplicable) {
    _logger->LogInfo("Consent was changed but the player is not applicable.");
    if (_analytics) _analytics->SendEvent("NotApplicableConsentChanged");
  }
  // Stored before the listeners run, so one that calls ConsentStatus gets the new answer.
  Store(status);
  _statusUpdated(status);
}

void PlatformPlayerConsent::Store(Status status) {
  _status = status;
  _preferences->SetInt(Key, static_cast<int32_t>(status));
  _preferences->Save();
}

void PlatformPlayerConsent::EnableAnalytics(std::shared_ptr<IAnalytics> analytics) {
  // Must be set before subscribing: if consent was granted earlier, the listener runs during the
  // subscription and uses it.
  _analytics = std::move(analytics);
  _analyticsListener = OnConsentStatusUpdated([this](Status status) {
    if (status == Status::Granted)
      _analytics->SendEvent("UserDataConsent", {{"type", "AdvertisingIDForTargetedAds"}});
  });
}

std::string PlatformPlayerConsent::ToString() {
  const auto flag = [](bool value) { return value ? "True" : "False"; };
  return "PlatformPlayerConsent: ConsentStatus={ " + std::string(core::Name(ConsentStatus())) +
         " }, IsUserInRegulatedRegion=" + flag(IsUserInRegulatedRegion()) +
         ", IsConsentRequestRequired=" + flag(IsConsentRequestRequired());
}

}  // namespace platform
