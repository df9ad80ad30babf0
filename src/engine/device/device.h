#pragma once

#include "engine/core/vector.h"
#include "engine/device/information.h"
#include "engine/device/network.h"

namespace device {

class IAddressOpener;
class IBackupManager;
class IClipboard;
class ISecretStore;
class IShareSheet;

// How a phone is held, and how it turns, along its own axes.
struct Motion {
  core::Vector3 gravity;
  core::Vector3 rotationRate;  // radians a second
};

// What a phone offers beside its screen. The composition root makes one and hands its parts to those who need
// them; tests put their own in.
struct Device {
  Information information;
  std::shared_ptr<IAddressOpener> addressOpener;
  std::shared_ptr<IClipboard> clipboard;
  std::shared_ptr<IShareSheet> shareSheet;
  std::shared_ptr<ISecretStore> secrets;
  std::shared_ptr<IBackupManager> backup;
  std::function<Network()> network;  // what leads to the game's hosts now
  std::function<Motion()> motion;    // null: it can't feel that

  // Keeps its files in <data folder>/device. Deleting everything beside that folder is like installing anew.
  static Device Local();
};

}  // namespace device
