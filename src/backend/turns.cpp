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
void Turns::Change(const Crowd& crowd, F change) {
  const auto found = _standings.try_emplace(crowd).first;
  Standing& standing = found->second;
  const auto place = [&] { return Place(standing.since + 10 * standing.taken, standing.turn, crowd); };
  _order.erase(place());
  change(standing);
  if (!standing.waiting.empty())
    _order.insert(place());
  else if (standing.taken == 0s)
    _standings.erase(found);
}

void Turns::Wait(uint32_t address, const std::string& player, std::function<void()> work) {
  {
    const std::lock_guard lock(_mutex);
    Change(CrowdOf(address, player), [&](Standing& standing) {
      if (standing.waiting.empty()) Begin(standing);
      standing.waiting[player].push_back(std::move(work));
    });
    if (std::exchange(_isServing, true)) return;
  }
  PostServe();
}

void Turns::Begin(Standing& standing) {
  standing.since = _now();
  standing.turn = ++_lastTurn;
}

void Turns::PostServe() {
  core::DispatchQueue::Post([weak = weak_from_this()] {
    if (const auto self = weak.lock()) self->Serve();
  });
}

// For a while: the main thread has more to do. All that is served meanwhile is saved at once.
void Turns::Serve() {
  const auto end = _now() + 20ms;
  for (auto begin = _now(); begin < end;) {
    const auto next = Take();
    if (!next) return;
    core::Guarded("a caller's request", next->second);
    const auto now = _now();
    Note(next->first, now - std::exchange(begin, now));
  }
  PostServe();
}

std::optional<std::pair<Crowd, std::function<void()>>> Turns::Take() {
  const std::lock_guard lock(_mutex);
  Forget();
  if (_order.empty()) {
    _isServing = false;
    return std::nullopt;
  }
  const Crowd crowd = std::get<Crowd>(*_order.begin());
  std::function<void()> work;
  Change(crowd, [&](Standing& standing) {
    auto player = standing.waiting.upper_bound(standing.lastPlayer);
    if (player == standing.waiting.end()) player = standing.waiting.begin();
    standing.lastPlayer = player->first;
    work = std::move(player->second.front());
    player->second.pop_front();
    if (player->second.empty()) standing.waiting.erase(player);
    Begin(standing);
  });
  return std::pair(crowd, std::move(work));
}

void Turns::Note(const Crowd& crowd, Clock::duration taken) {
  const std::lock_guard lock(_mutex);
  if (_seconds.empty() || _now() - _seconds.back().begin >= 1s) _seconds.push_back({_now()});
  _seconds.back().taken[crowd] += taken;
  Change(crowd, [&](Standing& standing) { standing.taken += taken; });
}

void Turns::Forget() {
  for (; !_seconds.empty() && _now() - _seconds.front().begin >= 10s; _seconds.pop_front())
    for (const auto& [crowd, taken] : _seconds.front().taken)
      Change(crowd, [&](Standing& standing) { standing.taken -= taken; });
}

}  // namespace backend
