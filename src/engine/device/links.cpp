#include "engine/device/links.h"

#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/ref.h"

namespace device {

namespace {

constexpr size_t kLongestLink = 8192;

std::filesystem::path SocketIn(const std::filesystem::path& folder) { return folder / "links.socket"; }

// Returns nullopt if the path is too long for a socket's name.
std::optional<sockaddr_un> AddressOf(const std::filesystem::path& file) {
  sockaddr_un address{};
  address.sun_family = AF_UNIX;
  const std::string path = file.string();
  if (path.size() >= sizeof address.sun_path) return std::nullopt;
  path.copy(address.sun_path, path.size());
  return address;
}

}  // namespace

Links::Links(std::filesystem::path folder, std::string launchLink)
    : _launchLink(std::move(launchLink)), _socketFile(SocketIn(folder)) {
  const auto address = AddressOf(_socketFile);
  _socket = socket(AF_UNIX, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
  ::unlink(_socketFile.c_str());  // left by a client that crashed
  if (!address || bind(_socket, reinterpret_cast<const sockaddr*>(&*address), sizeof *address) != 0) {
    logging::Warning("Links can't reach this client while it runs: no socket at {path}",
                     {_socketFile.string()});
    return;
  }
  _step = core::Frame::Add(core::Phase::Input, "links", [this] { Receive(); });
}

Links::~Links() {
  if (_socket >= 0) close(_socket);
  if (_step) ::unlink(_socketFile.c_str());
}

void Links::Receive() {
  char link[kLongestLink];
  const core::Ref<Links> self = this;
  for (ssize_t length; self && (length = recv(_socket, link, sizeof link, 0)) > 0;)
    Opened.Raise(std::string(link, static_cast<size_t>(length)));
}

bool Links::Send(const std::filesystem::path& folder, std::string_view link) {
  const auto address = AddressOf(SocketIn(folder));
  if (!address || link.empty() || link.size() > kLongestLink) return false;
  const int sender = socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC, 0);
  const bool sent = sendto(sender, link.data(), link.size(), 0, reinterpret_cast<const sockaddr*>(&*address),
                           sizeof *address) == static_cast<ssize_t>(link.size());
  close(sender);
  return sent;
}

}  // namespace device
