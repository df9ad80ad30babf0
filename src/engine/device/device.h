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

// What a phone offers besides its screen. The composition root makes one and hands its parts to those who
// need them; tests put their own in.
struct Device {
  Information information;
  std::shared_ptr<IAddressOpener> addressOpener;
  std::shared_ptr<IClipboard> clipboard;
  std::shared_ptr<IShareSheet> shareSheet;
  std::shared_ptr<ISecretStore> secrets;
  std::shared_ptr<IBackupManager> backup;
  std::function<Network()> network;  // the network over which the game's hosts are reached now
  std::function<Motion()> motion;    // null: no motion sensors

  // Keeps its files in <data folder>/device. Deleting the rest of the data folder is like reinstalling.
  static Device Local();
};

}  // namespace device
