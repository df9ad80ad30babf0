#pragma once

#include "engine/core/event.h"

namespace foundation {
class Mailbox;
}

namespace liveops {

// The progress of the player, and of all players together, in events that last for days.
struct JourneyStates {
  struct Count {
    std::string EventName, Counter;  // Counter: how often the event happened
  };
  struct Journey {
    std::string JourneyId;
    std::vector<Count> IndividualCounters, GlobalCounters;
  };
  std::vector<Journey> InstanceStates;
};

// The inbox: news, gifts to claim, and events of the community. Each is a web page; the game counts those
// that the player hasn't read.
class IMailbox {
 public:
  virtual ~IMailbox() = default;
  core::Event<> UpdatedMetadata;  // the counts may have changed

  virtual std::shared_ptr<foundation::Mailbox> News() const = 0;  // these may be null
  virtual std::shared_ptr<foundation::Mailbox> Inbox() const = 0;
  virtual std::shared_ptr<foundation::Mailbox> Events() const = 0;

  virtual int32_t UnreadNewsCount() const = 0;
  virtual int32_t UnreadInboxCount() const = 0;
  virtual int32_t UnreadEventsCount() const = 0;
  virtual int32_t UnreadCount() const = 0;

  virtual void ReadNews() = 0;
  virtual void ReadInbox() = 0;
  virtual void ReadEvents() = 0;
  virtual void UpdateEventsTab(const JourneyStates& states) = 0;  // shows these counts on the events' page

  virtual void Initialize() = 0;
  virtual void RequestMetadata() = 0;
};

class NullMailbox final : public IMailbox {
 public:
  std::shared_ptr<foundation::Mailbox> News() const override { return nullptr; }
  std::shared_ptr<foundation::Mailbox> Inbox() const override { return nullptr; }
  std::shared_ptr<foundation::Mailbox> Events() const override { return nullptr; }
  int32_t UnreadNewsCount() const override { return 0; }
  int32_t UnreadInboxCount() const override { return 0; }
  int32_t UnreadEventsCount() const override { return 0; }
  int32_t UnreadCount() const override { return 0; }
  void ReadNews() override {}
  void ReadInbox() override {}
  void ReadEvents() override {}
  void UpdateEventsTab(const JourneyStates&) override {}
  void Initialize() override {}
  void RequestMetadata() override {}
};

}  // namespace liveops
