#pragma once

namespace core {

// Threads for work that blocks. Another one starts when all are busy, until there are `most`: as many as processors, or
// more for work that only waits. Where the system gives none, work waits for the others.
class Workers {
 public:
  explicit Workers(size_t most = std::thread::hardware_concurrency());  // with its first thread
  ~Workers() { Stop(); }

  void Run(std::function<void()> work);  // from any thread
  void Stop();                           // after all work that was given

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
