#pragma once

namespace foundation {

// Measures how smoothly the game runs between Start and Complete, which reports it. The source says what was
// played or seen: "gamePlay", "Shop", "Home" and so on.
class IGameMonitor {
 public:
  virtual ~IGameMonitor() = default;
  virtual void Start(std::string source) = 0;  // anew, when it is measuring already
  virtual void Stop() = 0;                     // measures no more; Complete still reports what it has
  virtual void Complete() = 0;                 // nothing when it wasn't started
  virtual float LastMeasure() const = 0;
};

class NullGameMonitor final : public IGameMonitor {
 public:
  void Start(std::string) override {}
  void Stop() override {}
  void Complete() override {}
  float LastMeasure() const override { return 0; }
};

// What a monitor does with its result, which is good only until the call returns.
template <class T>
using ResultHandler = std::function<void(const std::string& source, const T& result)>;

}  // namespace foundation
