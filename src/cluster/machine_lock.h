#pragma once

namespace cluster {

// A lock that all users and folders of this machine share, like its ports. The system releases it when this
// program ends, even by a crash.
class MachineLock {
 public:
  // Held while a game looks for services and starts its own, until all of these answer. So games that start
  // at the same moment neither use each other's services nor choose the same ports. Waits for the others, but
  // not for one that hangs.
  static MachineLock ForStartingServices() { return {"start", std::chrono::minutes(1)}; }
  // Held by a back end that only serves the games of its own folder. `port` is the metagame's.
  static MachineLock ForGamesAt(uint16_t port) { return {"games " + std::to_string(port), {}}; }

  MachineLock(MachineLock&& other) noexcept : _socket(std::exchange(other._socket, -1)) {}
  ~MachineLock();

  bool IsMine() const { return _socket >= 0; }  // false if another program holds the lock

 private:
  MachineLock(const std::string& name, std::chrono::milliseconds patience);

  int _socket;
};

}  // namespace cluster
