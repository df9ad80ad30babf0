#pragma once

namespace core {

// Threads for work that blocks. When all are busy, another one starts, until there are `most`: by default as
// many as processors, or more for work that only waits. If the system refuses one, work waits.
class Workers {
 public:
  explicit Workers(size_t most = std::thread::hardware_concurrency());  // starts the first thread
  ~Workers() { Stop(); }

  void Run(std::function<void()> work);  // from any thread
  void Stop();                           // finishes all work first

 private:
  struct State {
    void Loop();

    std::mutex mutex;
    std::condition_variable wake;
    std::deque<std::function<void()>> work;
    size_t idle = 0;
    bool isStopping = false;
  };

  const size_t _most;
  const std::shared_ptr<State> _state = std::make_shared<State>();
  std::vector<std::thread> _threads;
};

}  // namespace core
