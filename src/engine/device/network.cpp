#include "engine/device/network.h"

#include "engine/core/environment.h"
#include "engine/core/files.h"
#include "engine/core/text.h"

namespace device {

Network ConnectedNetwork() {
  Network network = Network::None;
  std::error_code none;
  for (const auto& card : std::filesystem::directory_iterator("/sys/class/net", none)) {
    const std::string name = card.path().filename();
    const std::string state = core::ReadFile(card.path() / "operstate").value_or("down");
    if (name == "lo" || core::Trim(state) == "down") continue;
    if (!name.starts_with("ww")) return Network::WiFi;
    network = Network::Mobile;
  }
  return network;
}

Network NetworkTo(std::string_view service) {
  return core::Environment::IsHere(service) ? Network::WiFi : ConnectedNetwork();
}

}  // namespace device
