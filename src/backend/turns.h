#pragma once

namespace backend {

// Who stands together when there isn't enough for everybody: all of an address. This machine's own one is a proxy's,
// who speaks for everybody, so there each player stands for himself.
using Crowd = std::pair<uint32_t, std::string>;
Crowd CrowdOf(uint32_t address, const std::string& player);

// What callers want of the main thread, whichever way they come. Next is the crowd that has taken least of its time in
// the last ten seconds, and within a crowd the next player: however many connections somebody has, and however long his
// requests take, others hardly wait for them. But nobody waits for newcomers much longer than ten times what he has taken,
// or a crowd of these would keep out who is playing.
class Turns : public std::enable_shared_from_this<Turns> {
 public:
  using Clock = std::chrono::steady_clock;
  explicit Turns(std::function<Clock::time_point()> now = Clock::now) : _now(std::move(now)) {}

  // From any thread. No player: he hasn't logged in. The work is done on the main thread.
  void Wait(uint32_t address, const std::string& player, std::function<void()> work);

 private:
  struct Standing {
    Clock::duration taken{};  // of the last ten seconds
    Clock::time_point since;  // its last turn, or when it came
    uint64_t turn = 0;        // of equals, who came first
    std::map<std::string, std::deque<std::function<void()>>> waiting;
    std::string lastPlayer;
  };
  using Place = std::tuple<Clock::time_point, uint64_t, Crowd>;
  struct Second {
    Clock::time_point begin;
    std::map<Crowd, Clock::duration> taken;
  };

  void Begin(Standing& standing);  // to wait
  void PostServe();
  void Serve();
  std::optional<std::pair<Crowd, std::function<void()>>> Take();  // none: nobody waits
  void Note(const Crowd& crowd, Clock::duration taken);
  void Forget();
  // Whatever changes a crowd's place.
  template <class F>
  void Change(const Crowd& crowd, F change);

  const std::function<Clock::time_point()> _now;
  std::mutex _mutex;
  std::map<Crowd, Standing> _standings;  // who waits, or has taken some time
  std::set<Place> _order;                // of those who wait
  std::deque<Second> _seconds;
  uint64_t _lastTurn = 0;
  bool _isServing = false;
};

}  // namespace backend
