#pragma once

#include "engine/core/event.h"

namespace device {

// Receives links that the player follows into the game. A link that starts the program is its argument. If a
// client is already running, the second process only hands it the link (Send) and ends.
class Links : public core::Object {
 public:
  explicit Links(std::filesystem::path folder, std::string launchLink = "");
  ~Links() override;

  // Returns the link that started the program, once: empty if there was none, or if it was taken before.
  std::string TakeLaunchLink() { return std::exchange(_launchLink, {}); }
  core::Event<std::string> Opened;  // raised for each later link, at the start of a frame

  static bool Send(const std::filesystem::path& folder,
                   std::string_view link);  // false when no client runs there

 private:
  void Receive();

  std::string _launchLink;
  std::filesystem::path _socketFile;
  int _socket = -1;
  core::Connection _step;
};

}  // namespace device
