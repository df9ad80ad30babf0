/*
 * Decides by region whether a player must be asked for consent, and stores a grant in the
 * preferences. GDPRHelper's static methods reach the library through Library(), which makes one
 * from the device's region on first use. SetLibrary swaps it and rewires its events, so
 * subscribers of GDPRHelper stay connected.
 */
#include "foundation/modules/gdpr_helper.h"

#include "engine/core/preferences.h"
#include "foundation/device/region.h"

namespace foundation {
namespace {

// The European Union, the economic area around it, Great Britain and Switzerland.
constexpr std::string_view kCountries =
    "AT BE BG CH CY CZ DE DK EE ES FI FR GB GR HR HU IE IS IT LI LT LU LV MT NL NO PL PT RO SE SI SK";
constexpr std::string_view kGranted = "GDPR.ConsentGranted";

class ConsentLibrary final : public IConsentLibrary {
 public:
  // The size check matters because the list is searched as text: an empty id or "AT BE" would be
  // found too. Lower-case ids don't match.
  explicit ConsentLibrary(std::string_view regionId)
      : _isInGDPRCountry(regionId.size() == 2 && kCountries.find(regionId) != kCountries.npos) {}

  bool UserIsInGDPRCountry() const override { return _isInGDPRCountry; }
  bool ShouldAskForConsent() const override {
    return GetCurrentConsentStatus() == GDPRConsentStatus::ConsentUnknown;
  }
  GDPRConsentStatus GetCurrentConsentStatus() const override {
    if (!_isInGDPRCountry) return GDPRConsentStatus::ConsentNotApplicable;
    return core::Preferences::GetInt(kGranted) ? GDPRConsentStatus::ConsentGranted
                                               : GDPRConsentStatus::ConsentUnknown;
  }
  // The grant is stored before the events go out, so handlers that ask for the status see it.
  // Outside the listed countries they still get ConsentNotApplicable.
  void GrantConsent() override {
    core::Preferences::SetInt(kGranted, 1);
    core::Preferences::Save();
    ConsentResolved(GetCurrentConsentStatus());
    ShouldAskForConsentUpdated(false);
  }

 private:
  const bool _isInGDPRCountry;
};

}  // namespace

std::shared_ptr<IConsentLibrary> MakeConsentLibrary(std::string regionId) {
  return std::make_shared<ConsentLibrary>(regionId);
}

void GDPRHelper::Initialize() { Library(); }

void GDPRHelper::SetLibrary(std::shared_ptr<IConsentLibrary> library) {
  // A replaced library may live on with another owner; its events must no longer be forwarded.
  _resolved.Disconnect();
  _updated.Disconnect();
  _library = std::move(library);
  if (!_library) return;
  _resolved =
      _library->ConsentResolved.Add([](GDPRConsentStatus status) { OnConsentResolvedAction(status); });
  _updated = _library->ShouldAskForConsentUpdated.Add(
      [](bool shouldAsk) { OnShouldAskForConsentUpdatedAction(shouldAsk); });
}

IConsentLibrary& GDPRHelper::Library() {
  if (!_library) SetLibrary(MakeConsentLibrary(Region::Id()));
  return *_library;
}

}  // namespace foundation
