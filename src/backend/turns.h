#pragma once

namespace backend {

// Whose request is served next. Addresses take turns, and so do the players of an address: however many connections
// somebody has, others wait for one request of his.
class Turns {
 public:
  // No player: he hasn't logged in.
  void Add(uint32_t address, const std::string& player, uint64_t session);
  std::optional<uint64_t> Take();  // none: nobody waits

 private:
  template <class Key, class Waiting>
  struct Circle {
    std::map<Key, Waiting> waiting;
    Key last{};
    typename std::map<Key, Waiting>::iterator Next();
  };
  using Players = Circle<std::string, std::deque<uint64_t>>;

  Circle<std::pair<uint32_t, std::string>, Players> _crowds;
};

// Who stands together when there isn't enough for everybody: all of an address. This machine's own one is a proxy's,
// who speaks for everybody, so there each player stands for himself.
std::pair<uint32_t, std::string> CrowdOf(uint32_t address, const std::string& player);

}  // namespace backend
