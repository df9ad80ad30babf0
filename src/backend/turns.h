#pragma once

namespace backend {

// A group of callers that gets one share of whatever is scarce, such as turns or rooms: all callers from one
// address. At this machine's own address each player is a crowd, because a proxy there speaks for everybody.
using Crowd = std::pair<uint32_t, std::string>;
Crowd CrowdOf(uint32_t address, const std::string& player);

// Decides whose request the main thread serves next, whichever way it came. Next is the crowd that has taken
// least of its time in the last ten seconds, and within a crowd the next player. So others hardly wait,
// however many connections somebody has and however long their requests take. But nobody waits much longer
// than ten times what they have taken themselves, or a stream of new crowds would keep out those who are
// playing.
//
// Newcomers, who haven't logged in, wait in lines of their own. They have a turn when no player waits, and
// one every 50 ms in any case, the latest first: whoever has begun to log in is done before others begin.
// Games give up after some seconds and start over: if thousands came at once and shared the turns evenly,
// none would ever get in.
class FairQueue : public std::enable_shared_from_this<FairQueue> {
 public:
  using Clock = std::chrono::steady_clock;
  explicit FairQueue(std::function<Clock::time_point()> now = Clock::now) : _now(std::move(now)) {}

  // Queues work for the main thread, from any thread. `player` is empty before the login.
  void Wait(uint32_t address, const std::string& player, std::function<void()> work);

 private:
  using Work = std::function<void()>;
  using Line = std::pair<bool, Crowd>;                 // true: the crowd's newcomers
  using Moment = std::pair<Clock::duration, int64_t>;  // of equal times, the lower number is first
  struct Standing {
    Clock::duration taken{};  // in the last ten seconds
    Moment since;             // of its last turn, or when it came
    std::map<std::string, std::deque<Work>> waiting;
    std::string lastPlayer;
    // Those without a login, the latest last. Their moments are negated, so that the line with the latest
    // newcomer is served first.
    std::vector<std::pair<Moment, Work>> newcomers;
  };
  using Place = std::pair<Moment, Line>;
  struct Second {
    Clock::time_point begin;
    std::map<Line, Clock::duration> taken;
  };

  Moment Now() { return {_now().time_since_epoch(), ++_lastMoment}; }
  void ScheduleServe();
  void Serve();
  std::optional<std::pair<Line, Work>> Take();  // none: nobody waits
  void Note(const Line& line, Clock::duration taken);
  void Forget();
  // Changes a line, and with it its place in the order.
  template <class F>
  void Change(const Line& line, F change);

  const std::function<Clock::time_point()> _now;
  std::mutex _mutex;
  std::map<Line, Standing> _standings;   // who waits, or has taken some time
  std::set<Place> _players, _newcomers;  // those who wait, in their order
  Clock::time_point _nextNewcomer;       // when one has a turn even if players wait
  std::deque<Second> _seconds;
  int64_t _lastMoment = 0;
  bool _isServing = false;
};

}  // namespace backend
