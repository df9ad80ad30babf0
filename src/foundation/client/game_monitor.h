#pragma once

namespace foundation {

// Measures how smoothly the game runs between Start and Complete, which reports the result. `source` says
// what was played or seen: "gamePlay", "Shop", "Home" and so on.
class IGameMonitor {
 public:
  virtual ~IGameMonitor() = default;
  virtual void Start(std::string source) = 0;  // restarts a running measurement
  virtual void Stop() = 0;                     // ends measuring; Complete still reports the result
  virtual void Complete() = 0;                 // no-op if it wasn't started
  virtual float LastMeasure() const = 0;       // frames a second, or a frame's milliseconds
};

class NullGameMonitor final : public IGameMonitor {
 public:
  void Start(std::string) override {}
  void Stop() override {}
  void Complete() override {}
  float LastMeasure() const override { return 0; }
};

// Receives a monitor's result, which is valid only during the call.
template <class T>
using ResultHandler = std::function<void(const std::string& source, const T& result)>;

}  // namespace foundation
