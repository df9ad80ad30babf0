#pragma once

namespace metagame {

// One ping on its way.
class IPingProbe {
 public:
  virtual ~IPingProbe() = default;
  virtual bool IsDone() const = 0;     // answered or not
  virtual int32_t TimeMs() const = 0;  // negative: no reply
};

// Looks the host up and pings it, without holding up the frame.
class PlatformPingProbe final : public IPingProbe {
 public:
  explicit PlatformPingProbe(const std::string& hostName);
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
