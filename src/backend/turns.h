#pragma once

namespace backend {

// Who stands together when there isn't enough for everybody: all of an address. This machine's own one is a proxy's,
// who speaks for everybody, so there each player stands for himself.
using Crowd = std::pair<uint32_t, std::string>;
Crowd CrowdOf(uint32_t address, const std::string& player);

// What callers want of the main thread, whichever way they come. Next is the crowd that has taken least of its time in
// the last ten seconds, and within a crowd the next player: however many connections somebody has, and however long his
// requests take, others hardly wait for them. But nobody waits for others much longer than ten times what he has taken,
// or a crowd of new ones would keep out who is playing.
//
// Newcomers, who haven't logged in, are crowds of their own. They have a turn when no player waits, and one every 50 ms in
// any case, the latest first. So who has begun to log in is at home before others begin. Games give up after some seconds
// and begin anew: if thousands came at once and all got a little in turn, none would ever get in.
class Turns : public std::enable_shared_from_this<Turns> {
 public:
  using Clock = std::chrono::steady_clock;
  explicit Turns(std::function<Clock::time_point()> now = Clock::now) : _now(std::move(now)) {}

  // From any thread. No player: he hasn't logged in. The work is done on the main thread.
  void Wait(uint32_t address, const std::string& player, std::function<void()> work);

 private:
  using Work = std::function<void()>;
  using Line = std::pair<bool, Crowd>;                 // true: of its newcomers
  using Moment = std::pair<Clock::duration, int64_t>;  // of equal times, the lower number is first
  struct Standing {
    Clock::duration taken{};  // of the last ten seconds
    Moment since;             // its last turn, or when it came
    std::map<std::string, std::deque<Work>> waiting;
    std::string lastPlayer;
    std::vector<std::pair<Moment, Work>> newcomers;  // the latest last, whose moment is the lowest
  };
  using Place = std::pair<Moment, Line>;
  struct Second {
    Clock::time_point begin;
    std::map<Line, Clock::duration> taken;
  };

  Moment Now() { return {_now().time_since_epoch(), ++_lastMoment}; }
  void PostServe();
  void Serve();
  std::optional<std::pair<Line, Work>> Take();  // none: nobody waits
  void Note(const Line& line, Clock::duration taken);
  void Forget();
  // Whatever changes a line's place.
  template <class F>
  void Change(const Line& line, F change);

  const std::function<Clock::time_point()> _now;
  std::mutex _mutex;
  std::map<Line, Standing> _standings;   // who waits, or has taken some time
  std::set<Place> _players, _newcomers;  // those who wait, in their order
  Clock::time_point _nextNewcomer;       // has his turn then, whoever waits
  std::deque<Second> _seconds;
  int64_t _lastMoment = 0;
  bool _isServing = false;
};

}  // namespace backend
