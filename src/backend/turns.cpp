#include "backend/turns.h"

#include <netinet/in.h>

#include "engine/core/dispatch_queue.h"
#include "engine/core/guard.h"

namespace backend {

using namespace std::chrono_literals;

Crowd CrowdOf(uint32_t address, const std::string& player) {
  return {address, address == htonl(INADDR_LOOPBACK) ? player : ""};
}

template <class F>
void FairQueue::Change(const Line& line, F change) {
  const auto found = _standings.try_emplace(line).first;
  Standing& standing = found->second;
  std::set<Place>& order = line.first ? _newcomers : _players;
  const auto place = [&] {
    Moment moment = standing.newcomers.empty() ? standing.since : standing.newcomers.back().first;
    moment.first += 10 * standing.taken;
    return Place(moment, line);
  };
  order.erase(place());
  change(standing);
  if (!standing.waiting.empty() || !standing.newcomers.empty())
    order.insert(place());
  else if (standing.taken == 0s)
    _standings.erase(found);
}

void FairQueue::Wait(uint32_t address, const std::string& player, Work work) {
  {
    const std::lock_guard lock(_mutex);
    Change({player.empty(), CrowdOf(address, player)}, [&](Standing& standing) {
      const Moment now = Now();
      if (player.empty()) {
        standing.newcomers.emplace_back(Moment(-now.first, -now.second), std::move(work));
        return;
      }
      if (standing.waiting.empty()) standing.since = now;
      standing.waiting[player].push_back(std::move(work));
    });
    if (std::exchange(_isServing, true)) return;
  }
  ScheduleServe();
}

void FairQueue::ScheduleServe() {
  core::DispatchQueue::Post([weak = weak_from_this()] {
    if (const auto self = weak.lock()) self->Serve();
  });
}

// Serves requests for 20 ms at a time, as the main thread has other work. All changes in that time are saved
// together.
void FairQueue::Serve() {
  const auto end = _now() + 20ms;
  for (auto begin = _now(); begin < end;) {
    const auto next = Take();
    if (!next) return;
    core::Guarded("a caller's request", next->second);
    const auto now = _now();
    Note(next->first, now - std::exchange(begin, now));
  }
  ScheduleServe();
}

std::optional<std::pair<FairQueue::Line, FairQueue::Work>> FairQueue::Take() {
  const std::lock_guard lock(_mutex);
  Forget();
  const bool isNewcomersTurn = _players.empty() || (!_newcomers.empty() && _now() >= _nextNewcomer);
  const std::set<Place>& order = isNewcomersTurn ? _newcomers : _players;
  if (order.empty()) {
    _isServing = false;
    return std::nullopt;
  }
  const Line line = order.begin()->second;
  Work work;
  Change(line, [&](Standing& standing) {
    if (isNewcomersTurn) {
      work = std::move(standing.newcomers.back().second);
      standing.newcomers.pop_back();
      return;
    }
    auto player = standing.waiting.upper_bound(standing.lastPlayer);
    if (player == standing.waiting.end()) player = standing.waiting.begin();
    standing.lastPlayer = player->first;
    work = std::move(player->second.front());
    player->second.pop_front();
    if (player->second.empty()) standing.waiting.erase(player);
    standing.since = Now();
  });
  return std::pair(line, std::move(work));
}

void FairQueue::Note(const Line& line, Clock::duration taken) {
  const std::lock_guard lock(_mutex);
  const auto now = _now();
  if (line.first) _nextNewcomer = now + 50ms;
  if (_seconds.empty() || now - _seconds.back().begin >= 1s) _seconds.push_back({now});
  _seconds.back().taken[line] += taken;
  Change(line, [&](Standing& standing) { standing.taken += taken; });
}

void FairQueue::Forget() {
  for (; !_seconds.empty() && _now() - _seconds.front().begin >= 10s; _seconds.pop_front())
    for (const auto& [line, taken] : _seconds.front().taken)
      Change(line, [&](Standing& standing) { standing.taken -= taken; });
}

}  // namespace backend
