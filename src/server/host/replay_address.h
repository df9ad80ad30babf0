#pragma once

namespace server {

// The address of a bucket's replays in the object storage, as this program reaches it.
struct ReplayFolder {
  explicit ReplayFolder(const std::string& bucket);
  std::string Url(const std::string& fileName) const { return scheme + host + path + fileName; }

  std::string scheme, host, path;  // "http://", the host with its port, "/courtfall/replay/"
};

// Match servers may store a replay at an address under .localhost, which leads to the metagame's machine, but
// has no certificate, and the storage's port may have changed since. Returns the address at which this
// program reaches such a replay, and any other `url` unchanged.
std::string ReachableReplayUrl(const std::string& url);

}  // namespace server
