/*
 * Formats device details as text. DeviceRecord's line embeds the one from RegionInfo, but takes
 * only the platform's name and version from System, so Android details need their own ToString
 * call.
 */
#include "platform/api/device_record.h"

#include "engine/core/utf8.h"

namespace platform {

std::string ToLowerString(PlatformType type) {
  const std::string_view name = core::Name(type);
  // A value outside the enumeration has no name and becomes its number: iOS gives "ios", an
  // undeclared 9 gives "9".
  return name.empty() ? std::to_string(static_cast<int32_t>(type)) : core::utf8::ToLower(name);
}

std::string SystemAndroidInfo::ToString() const {
  return "SystemAndroidInfo: APILevel=" + std::to_string(APILevel) + ", Brand=" + Brand +
         ", Device=" + Device + ", AndroidId=" + AndroidId +
         ", isGooglePlayServicesAvailable=" + (IsGooglePlayServicesAvailable ? "True" : "False");
}

std::string RegionInfo::ToString() const {
  return "RegionInfo: CountryCode=" + CountryCode + ", LanguageCode=" + LanguageCode +
         ", TimeZoneOffset=" + TimeZoneOffset;
}

std::string DeviceRecord::ToString() const {
  return "PlatformDeviceInfo: Model=" + Model + ", Region={ " + Region.ToString() + " }, System={ " +
         std::string(core::Name(System.Platform)) + " " + System.Version + " }";
}

}  // namespace platform
