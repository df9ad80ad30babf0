#pragma once

namespace core {

// Threads for work that blocks. Another one starts when all are busy, at most as many as there are
// processors; where the system gives none, work waits for the others.
class Workers {
 public:
  Workers();  // with its first thread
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

  const std::shared_ptr<State> _state = std::make_shared<State>();
  std::vector<std::thread> _threads;
};

}  // namespace core
