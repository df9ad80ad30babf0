#pragma once

namespace match {

// The one-shot timers of one match. Several may share a name. They end with the match.
class MatchTimers {
 public:
  void Start(std::string_view name, double seconds, std::function<void()> completed);
  int32_t Kill(std::string_view name);   // doesn't complete them; returns how many there were
  bool Complete(std::string_view name);  // immediately; false if there was none
  void Advance(double seconds);

 private:
  struct Timer {
    std::string_view name;
    double left;
    std::function<void()> completed;
  };
  std::vector<Timer> _timers;
};

}  // namespace match
