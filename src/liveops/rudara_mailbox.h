/*
 * Declares a mailbox that sorts one list of mails into news, inbox and events, and offers a count
 * and a way to mark as read for each. The three tabs are handed out as shared pointers, separate
 * from the mailbox whose mails are counted.
 */
#pragma once

#include "foundation/modules/mailbox.h"
#include "liveops/api/i_mailbox.h"

namespace configuration {
class IRuntimeConfiguration;
}
namespace foundation {
class IClock;
}

namespace liveops {

// The inbox, read from the mailbox service.
class RudaraMailbox final : public core::Object, public IMailbox {
 public:
  using MailList = std::vector<foundation::Mailbox::Mail>;

  struct Options {
    std::shared_ptr<const configuration::IRuntimeConfiguration> Configuration;
    std::shared_ptr<const foundation::IClock> Clock;
    std::string LanguageId;
    std::string Address;  // the service's
  };
  explicit RudaraMailbox(Options options);

  std::shared_ptr<foundation::Mailbox> News() const override { return _news; }
  std::shared_ptr<foundation::Mailbox> Inbox() const override { return _inbox; }
  std::shared_ptr<foundation::Mailbox> Events() const override { return _events; }

  int32_t UnreadNewsCount() const override;
  int32_t UnreadInboxCount() const override;
  int32_t UnreadEventsCount() const override;
  // Events add at most 1, so 4 fresh news, 2 inbox mails and 3 event mails give 7.
  int32_t UnreadCount() const override {
    return UnreadNewsCount() + UnreadInboxCount() + UnreadEventsCount();
  }

  void ReadNews() override { Read(Unread(Kind::News)); }
  void ReadInbox() override { Read(Unread(Kind::Inbox)); }
  void ReadEvents() override { Read(Unread(Kind::Events)); }
  // Also covers old news, which UnreadNewsCount leaves out.
  void ReadAll() { Read(Mails()); }
  void UpdateEventsTab(const JourneyStates& states) override;

  // The reference leads into the mailbox, so copy the list before changing or keeping it.
  const MailList& Mails() const { return _mailbox->GetMails(); }

  void Initialize() override;
  void RequestMetadata() override;

 private:
  enum class Kind : uint8_t { News, Inbox, Events };

  std::shared_ptr<foundation::Mailbox> CreateMailbox(foundation::Mailbox::Parameters parameters) const;
  Kind KindOf(const std::string& mailType) const;
  MailList Unread(Kind kind) const;
  void Read(const MailList& mails);
  void TellOfUpdate(const MailList&) { UpdatedMetadata(); }

  // Has to stay above the mailboxes, because members are initialized in this order and the
  // mailboxes are created from it.
  const Options _options;
  const std::shared_ptr<foundation::Mailbox> _mailbox, _news, _inbox;
  // Not const like the others, since UpdateEventsTab replaces it.
  std::shared_ptr<foundation::Mailbox> _events;
  bool _initialized = false;
};

}  // namespace liveops
