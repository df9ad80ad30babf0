#pragma once

#include "engine/core/object.h"

namespace core {

// Keeps a lambda connected to an event until this object is destroyed.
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

// The part of events that doesn't depend on their arguments: compiled once, not for each kind of event.
class EventHandlers {
 public:
  EventHandlers() = default;
  explicit EventHandlers(const EventHandlers&) {}  // a copy of an event's owner begins without handlers
  EventHandlers& operator=(const EventHandlers&) = delete;
  ~EventHandlers() { Clear(); }

  void Clear();
  bool HasHandlers() const;

 protected:
  using AnyCall = void (*)();  // each kind of event casts it back

  struct Link : Connection::Link {
    int running = 0;
    bool connected = true;
    void Disconnect() override;
    virtual void Forget() = 0;  // destroys the function and what it captured
  };
  // Keeps a link's function alive while it runs, even if it disconnects itself.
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
  // Goes through the handlers as they are now: the list never changes while a Walk uses it, see
  // WritableHandlers.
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
  std::vector<Handler>& WritableHandlers();  // copied first if a Walk uses them

  List* _list = nullptr;
};

// A list of handlers. Raise calls the handlers that the list had when the call began: also methods that were
// removed meanwhile, but none whose owner or Connection is gone. Handlers may change the list, raise the
// event or destroy it.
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

  // Removes the handler, or the latest of several equal ones. No-op if there is none.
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
