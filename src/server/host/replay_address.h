#pragma once

namespace server {

// The address of a bucket's replays in the object storage, as this program reaches it.
struct ReplayFolder {
  explicit ReplayFolder(const std::string& bucket);
  std::string Url(const std::string& fileName) const { return scheme + host + path + fileName; }

  std::string scheme, host, path;  // "http://", the host with its port, "/courtfall/replay/"
};

// Match servers may store a replay at an address under .localhost, which leads to the metagame's machine, but
// has no certificate and names the port of that time. Returns this program's own address for such a replay, and
// any other `url` as it is.
std::string ReachableReplayUrl(const std::string& url);

}  // namespace server
