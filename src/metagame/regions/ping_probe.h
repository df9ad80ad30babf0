#pragma once

namespace metagame {

// A ping that is under way.
class IPingProbe {
 public:
  virtual ~IPingProbe() = default;
  virtual bool IsDone() const = 0;     // true even if there was no answer
  virtual int32_t TimeMs() const = 0;  // at least 1; negative: no reply
  static constexpr int32_t UnknownHost = -2;
};
using PingProbes = std::vector<std::unique_ptr<IPingProbe>>;
// Returns null if the ping can't be started.
using ProbeStarter = std::function<std::unique_ptr<IPingProbe>(const std::string& hostName)>;

// Starts a ping for each name that isn't excluded. Skips IP addresses.
PingProbes StartPings(const std::vector<std::string>& hostNames, const std::vector<std::string>& excluded,
                      const ProbeStarter& start);

// The average of the hosts that have answered; nullopt if none has.
std::optional<double> AverageTimeMs(const PingProbes& probes);

// Looks the host up and pings its first address, on another thread.
class PlatformPingProbe final : public IPingProbe {
 public:
  static std::unique_ptr<IPingProbe> Start(const std::string& hostName) {
    return std::make_unique<PlatformPingProbe>(hostName);
  }
  // Pings all addresses at the same time, so that silent ones don't delay the others. TimeMs is the best time
  // so far.
  static std::unique_ptr<IPingProbe> StartAll(const std::string& hostName) {
    return std::make_unique<PlatformPingProbe>(hostName, /*everyAddress=*/true);
  }
  explicit PlatformPingProbe(const std::string& hostName, bool everyAddress = false);
  bool IsDone() const override { return _outcome->isDone; }
  int32_t TimeMs() const override { return _outcome->timeMs; }

 private:
  struct Outcome {
    std::atomic<int32_t> timeMs = -1;
    std::atomic<bool> isDone = false;
  };
  std::shared_ptr<Outcome> _outcome = std::make_shared<Outcome>();
};

}  // namespace metagame
