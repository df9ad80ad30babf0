#include "engine/core/event.h"

#include <gtest/gtest.h>

#include "engine/core/ref.h"

using namespace core;

namespace {
struct Listener : Object {
  int heard = 0;
  Event<int>* event = nullptr;
  std::shared_ptr<Listener> victim;
  void Hear(int) { ++heard; }
  void HearOnce(int) {
    ++heard;
    event->Remove<&Listener::HearOnce>(this);
  }
  void Kill(int) { victim.reset(); }
};
}  // namespace

TEST(Event, RaisesThosePresentWhenItBeganButNoneWhoseOwnerIsGone) {
  Event<int> event;
  Listener killer, once;
  killer.victim = Make<Listener>();
  Ref<Listener> victim = killer.victim;
  Listener* raw = killer.victim.get();
  once.event = &event;
  event.Add<&Listener::Kill>(&killer);
  event.Add<&Listener::HearOnce>(&once);
  event.Add<&Listener::Hear>(raw);
  event.Raise(1);
  event.Raise(2);
  EXPECT_EQ(once.heard, 1);
  EXPECT_FALSE(victim);
  EXPECT_EQ(raw->heard, 0);  // the memory stays until the frame ends
  Graveyard::Empty();
}

TEST(Event, SurvivesItsOwnDestructionAndChangesWhileRaising) {
  auto event = std::make_unique<Event<>>();
  int late = 0, calls = 0;
  Connection added, second;
  Connection first = event->Add([&] {
    ++calls;
    added = event->Add([&] { ++late; });
    first.Disconnect();
    event.reset();
  });
  second = event->Add([&] { ++calls; });
  event->Raise();
  EXPECT_EQ(calls, 2);
  EXPECT_EQ(late, 0);
}

TEST(Ref, ReadsNullThroughInterfacesOnceTheTargetIsGone) {
  struct IShop {
    virtual ~IShop() = default;
    virtual int Price() = 0;
  };
  struct Shop : Object, IShop {
    int Price() override { return 3; }
  };
  auto shop = Make<Shop>();
  Ref<IShop> ref(static_cast<IShop*>(shop.get()));
  EXPECT_EQ(ref->Price(), 3);
  shop.reset();
  EXPECT_EQ(ref.Get(), nullptr);
  EXPECT_THROW(ref->Price(), InvalidOperation);
  Graveyard::Empty();
}
