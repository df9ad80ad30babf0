#include "platform/api/device_record.h"

namespace platform {

std::string ToLowerString(PlatformType type) {
  std::string name(core::Name(type));
  if (name.empty()) return std::to_string(static_cast<int32_t>(type));
  for (char& c : name) c = static_cast<char>(std::tolower(c));
  return name;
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
