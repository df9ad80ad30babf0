/*
 * Compares installations and turns installation and identity data into one line of text. The texts
 * nest: an identification contains two installations, and each of those contains its player.
 */
#include "platform/api/identification.h"

namespace platform {

// The player is compared by IsEqualTo, so a new token or ban makes two installations differ, while
// a new player name alone does not.
bool InstallInfo::operator==(const InstallInfo& other) const {
  return Player.IsEqualTo(other.Player) && PlatformVersion == other.PlatformVersion &&
         GameVersion == other.GameVersion && GameBuildNumber == other.GameBuildNumber &&
         GameInstallId == other.GameInstallId && GameInstallTimestamp == other.GameInstallTimestamp;
}

// The timestamp is printed as a date, so an unset one (0) shows up as the start of 1970.
std::string InstallInfo::ToString() const {
  return "InstallInfo: Player={ " + Player.ToString() + " }, PlatformVersion=" + PlatformVersion +
         ", GameVersion=" + GameVersion + ", GameBuildNumber=" + GameBuildNumber +
         ", GameInstallId=" + GameInstallId + ", GameInstallDate=" + GameInstallDate().Format();
}

// DeviceId is the install id of FirstInstall, so it stays the same after a reinstall. AdId is
// virtual and may be empty here.
std::string Identification::ToString() const {
  const auto flag = [](bool value) { return value ? "True" : "False"; };
  return "PlatformIdentification: Player={ " + Player.ToString() + " }, DeviceId=" + DeviceId() +
         ", AdId=" + AdId() + ", BundleId=" + BundleId + ", CurrentInstall={ " + CurrentInstall.ToString() +
         " }, FirstInstall={ " + FirstInstall.ToString() + " }, IsReinstall=" + flag(IsReinstall()) +
         ", IsFirstSession=" + flag(IsFirstSession()) + ", SessionCount=" + std::to_string(SessionCount) +
         ", CurrentSessionStartDate=" + CurrentSessionStartDate.Format() +
         ", PreviousSessionStartDate=" + PreviousSessionStartDate.Format();
}

}  // namespace platform
