#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/event.h"

namespace foundation {

ENUM(GDPRConsentStatus, int32_t, ConsentUnknown, ConsentNotApplicable, ConsentGranted, ConsentNotGranted)

// Knows whether players must be asked before data about them is used.
class IConsentLibrary {
 public:
  virtual ~IConsentLibrary() = default;
  virtual bool ShouldAskForConsent() const = 0;
  virtual void GrantConsent() = 0;
  virtual bool UserIsInGDPRCountry() const = 0;
  virtual GDPRConsentStatus GetCurrentConsentStatus() const = 0;

  core::Event<GDPRConsentStatus> ConsentResolved;
  core::Event<bool> ShouldAskForConsentUpdated;
};

// Asks players of European countries once, and remembers their consent on this installation.
std::shared_ptr<IConsentLibrary> MakeConsentLibrary(std::string regionId);

// The program's one consent library.
class GDPRHelper {
 public:
  static void Initialize();  // may be called any number of times
  static bool ShouldAskForConsent() { return Library().ShouldAskForConsent(); }
  static void GrantConsent() { Library().GrantConsent(); }
  static bool UserIsInGDPRCountry() { return Library().UserIsInGDPRCountry(); }
  static GDPRConsentStatus GetCurrentConsentStatus() { return Library().GetCurrentConsentStatus(); }

  static inline core::Event<GDPRConsentStatus> OnConsentResolvedAction;
  static inline core::Event<bool> OnShouldAskForConsentUpdatedAction;

  static void SetLibrary(std::shared_ptr<IConsentLibrary> library);  // null: back to the usual one

 private:
  static IConsentLibrary& Library();
  static inline std::shared_ptr<IConsentLibrary> _library;
  static inline core::Connection _resolved, _updated;
};

}  // namespace foundation
