#include "engine/core/event.h"

namespace core {

static constexpr auto IsGone = [](const auto& handler) {
  return handler.link ? !handler.link->connected : !handler.life.IsAlive();
};

// Drops handlers whose owner or Connection is gone, but only from a full list, which then gets room for as
// many again: adding a handler stays cheap, however many there are.
static void DropGone(auto& handlers) {
  if (handlers.size() < handlers.capacity()) return;
  std::erase_if(handlers, IsGone);
  handlers.reserve(2 * handlers.size() + 1);
}

Connection& Connection::operator=(Connection&& other) noexcept {
  std::swap(_link, other._link);
  other.Disconnect();
  return *this;
}
Connection::~Connection() { Disconnect(); }

void Connection::Disconnect() {
  if (auto link = std::exchange(_link, nullptr)) link->Disconnect();
}

void EventHandlers::Link::Disconnect() {
  connected = false;
  if (running == 0) Forget();
}

EventHandlers::Running::~Running() {
  if (--_link.running == 0 && !_link.connected) _link.Forget();
}

EventHandlers::Walk::Walk(const EventHandlers& event) : _list(event._list) {
  if (!_list) return;
  ++_list->users;
  _count = _list->handlers.size();
}

const EventHandlers::Handler* EventHandlers::Walk::Next() {
  while (_next < _count) {
    const Handler& handler = _list->handlers[_next++];
    if (handler.link || handler.life.IsAlive()) return &handler;
  }
  return nullptr;
}

void EventHandlers::Clear() { Release(std::exchange(_list, nullptr)); }

bool EventHandlers::HasHandlers() const { return _list && !std::ranges::all_of(_list->handlers, IsGone); }

void EventHandlers::Add(const Life& life, void* owner, AnyCall call) {
  auto& handlers = WritableHandlers();
  DropGone(handlers);
  handlers.push_back({life, owner, call, nullptr});
}

void EventHandlers::Remove(const void* owner, AnyCall call) {
  if (!_list) return;
  const auto& handlers = _list->handlers;
  for (size_t i = handlers.size(); i-- > 0;)
    if (handlers[i].owner == owner && handlers[i].call == call) {
      auto& list = WritableHandlers();
      list.erase(list.begin() + i);
      return;
    }
}

Connection EventHandlers::Add(std::shared_ptr<Link> link, AnyCall call) {
  auto& handlers = WritableHandlers();
  DropGone(handlers);
  handlers.push_back({Life(), link.get(), call, link});
  return Connection(std::move(link));
}

void EventHandlers::Release(List* list) {
  if (list && --list->users == 0) delete list;
}

std::vector<EventHandlers::Handler>& EventHandlers::WritableHandlers() {
  if (!_list) {
    _list = new List;
  } else if (_list->users > 1) {
    auto* copy = new List{_list->handlers};
    Release(std::exchange(_list, copy));
  }
  return _list->handlers;
}

}  // namespace core
