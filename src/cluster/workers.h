#pragma once

namespace cluster {

// Threads for work that blocks, at most as many as there are processors.
class Workers {
 public:
  ~Workers() { Stop(); }

  void Run(std::function<void()> work);
  void Stop();  // after all work that was given

 private:
  void Loop();

  std::mutex _lock;
  std::condition_variable _wake;
  std::deque<std::function<void()>> _work;
  std::vector<std::thread> _threads;
  size_t _idle = 0;
  bool _isStopping = false;
};

}  // namespace cluster
