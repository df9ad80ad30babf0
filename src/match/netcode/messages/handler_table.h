#pragma once

#include "match/netcode/messages/gameplay_msg.h"

namespace match {

// One handler for each message code. A running handler may replace or remove itself.
template <class Signature>
class HandlerTable {
 public:
  using Handler = std::function<Signature>;

  void Set(GameplayMsg code, Handler handler) {
    _handlers[code] = std::make_shared<const Handler>(std::move(handler));
  }
  void Remove(GameplayMsg code) { _handlers.erase(code); }

  // Null when the code has none. Keep the pointer while the handler runs.
  std::shared_ptr<const Handler> Find(GameplayMsg code) const {
    const auto found = _handlers.find(code);
    return found == _handlers.end() ? nullptr : found->second;
  }

 private:
  std::unordered_map<GameplayMsg, std::shared_ptr<const Handler>> _handlers;
};

}  // namespace match
