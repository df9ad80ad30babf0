#include "engine/device/device.h"

#include "engine/core/folders.h"
#include "engine/device/address_opener.h"
#include "engine/device/backup_manager.h"
#include "engine/device/clipboard.h"
#include "engine/device/secret_store.h"
#include "engine/device/share_sheet.h"

namespace device {

Device Device::Local() {
  const std::filesystem::path folder = core::Folders::Data() / "device";
  std::filesystem::create_directories(folder);
  Device device;
  device.information = Information::Read();
  device.addressOpener = MakeAddressOpener();
  device.clipboard = MakeClipboard();
  device.shareSheet = MakeShareSheet(device.clipboard);
  device.secrets = MakeSecretStore(folder);
  device.backup = MakeFileBackupManager(folder / "backup_prefs.json");
  device.network = [] { return NetworkTo("objectStorage"); };
  return device;
}

}  // namespace device
