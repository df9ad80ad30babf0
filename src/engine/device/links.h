#pragma once

#include "engine/core/event.h"

namespace device {

// Links that the player follows into the game. One that starts the program is its argument; while a client
// runs, a second start only hands its link over (Send) and ends.
class Links : public core::Object {
 public:
  explicit Links(std::filesystem::path folder, std::string launchLink = "");
  ~Links() override;

  // The one that started the program. Empty when there was none, or somebody has followed it.
  std::string TakeLaunchLink() { return std::exchange(_launchLink, {}); }
  core::Event<std::string> Opened;                               // at the start of a frame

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
