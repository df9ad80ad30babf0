#pragma once

namespace metagame {

// One ping on its way.
class IPingProbe {
 public:
  virtual ~IPingProbe() = default;
  virtual bool IsDone() const = 0;     // answered or not
  virtual int32_t TimeMs() const = 0;  // at least 1; negative: no reply
  static constexpr int32_t UnknownHost = -2;
};
using PingProbes = std::vector<std::unique_ptr<IPingProbe>>;
using ProbeStarter = std::function<std::unique_ptr<IPingProbe>(const std::string& hostName)>;  // null: none

// One for each name that can be pinged: addresses can't.
PingProbes StartPings(const std::vector<std::string>& hostNames, const std::vector<std::string>& excluded,
                      const ProbeStarter& start);

// Of those that have answered; none: nobody has.
std::optional<double> AverageTimeMs(const PingProbes& probes);

// Looks the host up and pings it, without holding up the frame. A host may have several addresses.
class PlatformPingProbe final : public IPingProbe {
 public:
  static std::unique_ptr<IPingProbe> Start(const std::string& hostName) {
    return std::make_unique<PlatformPingProbe>(hostName);
  }
  // All addresses side by side: a silent one holds up none. The time is the best one so far.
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
