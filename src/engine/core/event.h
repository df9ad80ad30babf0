#pragma once

#include "engine/core/object.h"

namespace core {

// Keeps a lambda handler connected for as long as it lives.
class Connection {
 public:
  struct Link {
    virtual ~Link() = default;
    virtual void Disconnect() = 0;
  };

  Connection() = default;
  explicit Connection(std::shared_ptr<Link> link) : _link(std::move(link)) {}
  Connection(Connection&& other) noexcept = default;
  Connection& operator=(Connection&& other) noexcept {
    std::swap(_link, other._link);
    other.Disconnect();
    return *this;
  }
  ~Connection() { Disconnect(); }

  void Disconnect() {
    if (auto link = std::exchange(_link, nullptr)) link->Disconnect();
  }
  explicit operator bool() const { return _link != nullptr; }

 private:
  std::shared_ptr<Link> _link;
};

// A list of handlers. A raise calls those present when it began, also ones removed meanwhile, but never one
// whose owner is gone. Handlers may add, remove, raise again and destroy the event itself.
//
//   event.Add<&Screen::OnShop>(this);   event.Remove<&Screen::OnShop>(this);
//   Connection c = event.Add([&] { ... });   // ends with its Connection
template <class... Args>
class Event {
 public:
  Event() = default;
  explicit Event(const Event&) {}  // a copy of an event's owner begins without handlers
  Event& operator=(const Event&) = delete;
  ~Event() { Release(_list); }

  template <auto Method, class Owner>
  void Add(Owner* owner) {
    Changeable().push_back({LifeOf(*owner), owner, &Call<Method, Owner>, nullptr});
  }

  // Removes the latest equal handler; none is no error.
  template <auto Method, class Owner>
  void Remove(Owner* owner) {
    if (!_list) return;
    const auto& handlers = _list->handlers;
    for (size_t i = handlers.size(); i-- > 0;)
      if (handlers[i].owner == owner && handlers[i].call == &Call<Method, Owner>) {
        auto& list = Changeable();
        list.erase(list.begin() + i);
        return;
      }
  }

  template <class F>
  requires std::invocable<F&, Args...>
  [[nodiscard]] Connection Add(F function) {
    auto link = std::make_shared<LambdaLink>();
    link->function = std::move(function);
    auto& handlers = Changeable();
    std::erase_if(handlers, [](const Handler& h) { return h.link && !h.link->connected; });
    handlers.push_back({Life(), link.get(), &CallLambda, link});
    return Connection(std::move(link));
  }

  void Raise(Args... args) const {
    if (!_list) return;
    List* list = _list;
    ++list->users;
    struct Leave {
      List* list;
      ~Leave() { Release(list); }
    } leave{list};
    // By index: the list is never changed while anyone raises it, see Changeable.
    for (size_t i = 0, n = list->handlers.size(); i < n; ++i) {
      const Handler& handler = list->handlers[i];
      if (handler.link || handler.life.IsAlive()) handler.call(handler.owner, args...);
    }
  }
  void operator()(Args... args) const { Raise(args...); }

  void Clear() { Release(std::exchange(_list, nullptr)); }

  bool HasHandlers() const {
    return _list && std::ranges::any_of(_list->handlers, [](const Handler& h) {
             return h.link ? h.link->connected : h.life.IsAlive();
           });
  }

 private:
  struct LambdaLink : Connection::Link {
    std::function<void(Args...)> function;
    int running = 0;
    bool connected = true;
    void Disconnect() override {
      connected = false;
      if (running == 0) function = nullptr;
    }
  };
  struct Handler {
    Life life;
    void* owner;
    void (*call)(void*, Args...);
    std::shared_ptr<LambdaLink> link;
  };
  struct List {
    std::vector<Handler> handlers;
    int users = 1;
  };

  template <auto Method, class Owner>
  static void Call(void* owner, Args... args) {
    (static_cast<Owner*>(owner)->*Method)(args...);
  }
  static void CallLambda(void* owner, Args... args) {
    auto* link = static_cast<LambdaLink*>(owner);
    if (!link->connected) return;
    struct Run {
      LambdaLink* link;
      explicit Run(LambdaLink* l) : link(l) { ++link->running; }
      ~Run() {
        if (--link->running == 0 && !link->connected) link->function = nullptr;
      }
    } run(link);
    link->function(args...);
  }

  static void Release(List* list) {
    if (list && --list->users == 0) delete list;
  }

  // The handlers, copied first when a raise is walking them.
  std::vector<Handler>& Changeable() {
    if (!_list) {
      _list = new List;
    } else if (_list->users > 1) {
      auto* copy = new List{_list->handlers};
      Release(std::exchange(_list, copy));
    }
    return _list->handlers;
  }

  List* _list = nullptr;
};

}  // namespace core
