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
  Connection& operator=(Connection&& other) noexcept;
  ~Connection();

  void Disconnect();
  explicit operator bool() const { return _link != nullptr; }

 private:
  std::shared_ptr<Link> _link;
};

// What events have in common, whatever they pass to their handlers: compiled once, not for each kind of event.
class EventHandlers {
 public:
  EventHandlers() = default;
  explicit EventHandlers(const EventHandlers&) {}  // a copy of an event's owner begins without handlers
  EventHandlers& operator=(const EventHandlers&) = delete;
  ~EventHandlers() { Clear(); }

  void Clear();
  bool HasHandlers() const;

 protected:
  using AnyCall = void (*)();  // an event knows its own calls' type

  struct Link : Connection::Link {
    int running = 0;
    bool connected = true;
    void Disconnect() override;
    virtual void Forget() = 0;  // the function, and what it holds
  };
  // While a link's function runs, the function stays.
  class Running {
   public:
    explicit Running(Link& link) : _link(link) { ++_link.running; }
    ~Running();

   private:
    Link& _link;
  };
  struct Handler {
    Life life;
    void* owner;
    AnyCall call;
    std::shared_ptr<Link> link;
  };
  struct List {
    std::vector<Handler> handlers;
    int users = 1;
  };
  // The handlers as they are now. By index: the list is never changed while anyone walks it, see Changeable.
  class Walk {
   public:
    explicit Walk(const EventHandlers& event);
    ~Walk() { Release(_list); }
    const Handler* Next();  // null after the last

   private:
    List* _list;
    size_t _next = 0, _count = 0;
  };

  void Add(const Life& life, void* owner, AnyCall call);
  void Remove(const void* owner, AnyCall call);
  [[nodiscard]] Connection Add(std::shared_ptr<Link> link, AnyCall call);

 private:
  static void Release(List* list);
  std::vector<Handler>& Changeable();  // copied first when somebody walks them

  List* _list = nullptr;
};

// A list of handlers. A raise calls those present when it began, also ones removed meanwhile, but never one
// whose owner is gone. Handlers may add, remove, raise again and destroy the event itself.
//
//   event.Add<&Screen::OnShop>(this);   event.Remove<&Screen::OnShop>(this);
//   Connection c = event.Add([&] { ... });   // ends with its Connection
template <class... Args>
class Event : public EventHandlers {
 public:
  Event() = default;
  explicit Event(const Event&) = default;

  template <auto Method, class Owner>
  void Add(Owner* owner) {
    EventHandlers::Add(LifeOf(*owner), owner, Erased(&Call<Method, Owner>));
  }

  // Removes the latest equal handler; none is no error.
  template <auto Method, class Owner>
  void Remove(Owner* owner) {
    EventHandlers::Remove(owner, Erased(&Call<Method, Owner>));
  }

  template <class F>
  requires std::invocable<F&, Args...>
  [[nodiscard]] Connection Add(F function) {
    auto link = std::make_shared<LambdaLink>();
    link->function = std::move(function);
    return EventHandlers::Add(std::move(link), Erased(&CallLambda));
  }

  void Raise(Args... args) const {
    Walk walk(*this);
    while (const Handler* handler = walk.Next())
      reinterpret_cast<void (*)(void*, Args...)>(handler->call)(handler->owner, args...);
  }
  void operator()(Args... args) const { Raise(args...); }

 private:
  struct LambdaLink : Link {
    std::function<void(Args...)> function;
    void Forget() override { function = nullptr; }
  };

  static AnyCall Erased(void (*call)(void*, Args...)) { return reinterpret_cast<AnyCall>(call); }

  template <auto Method, class Owner>
  static void Call(void* owner, Args... args) {
    (static_cast<Owner*>(owner)->*Method)(args...);
  }
  static void CallLambda(void* owner, Args... args) {
    auto* link = static_cast<LambdaLink*>(static_cast<Link*>(owner));
    if (!link->connected) return;
    const Running running(*link);
    link->function(args...);
  }
};

}  // namespace core
