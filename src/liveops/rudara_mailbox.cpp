/*
 * Loads mails through one mailbox and counts or marks them by kind, while three further mailboxes
 * with their own templates serve as the tabs. The counts are recomputed from the loaded list on
 * each call, so nothing here has to be kept in step with it. Initialize must run before updates
 * from the service are passed on through UpdatedMetadata. Journey states reach the events tab by
 * replacing its mailbox with one that carries new parameters.
 */
#include "liveops/rudara_mailbox.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/format.h"
#include "engine/core/text.h"
#include "foundation/time/clock.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace liveops {

using foundation::Mailbox;

class MailboxException final : public core::Error {
 public:
  using Error::Error;
};

constexpr int64_t kNewsFreshSeconds = 7 * 24 * 60 * 60;

// The mailbox without a template is the one that loads and holds the mails. CreateMailbox reads
// _options, so that member has to be initialized first.
RudaraMailbox::RudaraMailbox(Options options)
    : _options(std::move(options)),
      _mailbox(CreateMailbox({})),
      _news(CreateMailbox({{"template", "main_template_news"}})),
      _inbox(CreateMailbox({{"template", "main_template_claims"}})),
      _events(CreateMailbox({{"template", "main_template_community"}})) {}

std::shared_ptr<Mailbox> RudaraMailbox::CreateMailbox(Mailbox::Parameters parameters) const {
  parameters.emplace_back("language", _options.LanguageId);
  return core::Make<Mailbox>("rudara", std::move(parameters), _options.Address);
}

void RudaraMailbox::Initialize() {
  // A second call would add the handler twice and tell of each update twice.
  if (std::exchange(_initialized, true)) return;
  _mailbox->OnMailUpdate.Add<&RudaraMailbox::TellOfUpdate>(this);
  RequestMetadata();
}

void RudaraMailbox::RequestMetadata() {
  if (_options.Configuration->RemoteConfiguration().EnableMailbox) _mailbox->LoadMails();
}

// A type in both lists counts as inbox, and a type in neither is news.
RudaraMailbox::Kind RudaraMailbox::KindOf(const std::string& mailType) const {
  const auto& remote = _options.Configuration->RemoteConfiguration();
  if (std::ranges::count(remote.MailboxInboxMailTypes, mailType)) return Kind::Inbox;
  return std::ranges::count(remote.MailboxInboxEventTypes, mailType) ? Kind::Events : Kind::News;
}

// Filters a copy, since Mails() refers to the mailbox's own list.
RudaraMailbox::MailList RudaraMailbox::Unread(Kind kind) const {
  MailList mails = Mails();
  std::erase_if(mails, [&](const Mailbox::Mail& mail) { return !mail.isNew || KindOf(mail.type) != kind; });
  return mails;
}

// News released more than 7 days ago stays unread but isn't counted. ReadNews still marks it as
// read.
int32_t RudaraMailbox::UnreadNewsCount() const {
  const int64_t since = _options.Clock->Now() - kNewsFreshSeconds;
  return int32_t(std::ranges::count_if(
      Unread(Kind::News), [&](const Mailbox::Mail& mail) { return mail.releaseEpoch >= since; }));
}
int32_t RudaraMailbox::UnreadInboxCount() const { return int32_t(Unread(Kind::Inbox).size()); }
// Works as a flag: three unread event mails still give 1.
int32_t RudaraMailbox::UnreadEventsCount() const {
  const bool isOn = _options.Configuration->RemoteConfiguration().CommunityEventsConfiguration.Enabled;
  return isOn && !Unread(Kind::Events).empty() ? 1 : 0;
}

void RudaraMailbox::Read(const MailList& mails) {
  _mailbox->ReadMails(mails);
  UpdatedMetadata();
}

static void Report(std::string_view message, std::initializer_list<core::Token> values) {
  platform::ObservabilityToolsWrapper::RecordException(
      MailboxException(core::FormatPositional(message, values)));
}

void RudaraMailbox::UpdateEventsTab(const JourneyStates& states) {
  const auto& community = _options.Configuration->RemoteConfiguration().CommunityEventsConfiguration;
  if (!community.Enabled) return;
  Mailbox::Parameters parameters;
  for (const auto& [name, wanted] : community.Counters) {
    const auto journey =
        std::ranges::find(states.InstanceStates, wanted.JourneyID, &JourneyStates::Journey::JourneyId);
    // A journey that the player has no state for is skipped without a report, unlike a missing
    // event, which is shown as "0" and reported.
    if (journey == states.InstanceStates.end()) continue;
    const auto& counts = wanted.IsGlobal ? journey->GlobalCounters : journey->IndividualCounters;
    const auto count = std::ranges::find(counts, wanted.EventName, &JourneyStates::Count::EventName);
    parameters.emplace_back("count_" + name, count == counts.end() ? "0" : count->Counter);
    if (count != counts.end()) continue;
    std::vector<std::string> known;
    for (const auto& other : counts) known.push_back(other.EventName);
    Report("Failed to set counter `{0}` (global={1}; journey=`{2}`): event `{3}` not found among `{4}`",
           {name, wanted.IsGlobal, wanted.JourneyID, wanted.EventName, core::Join(known, "; ")});
  }
  // Without any counter the present tab stays as it is.
  if (parameters.empty()) return;
  parameters.emplace_back("template", "main_template_community");
  // Whoever got the earlier mailbox from Events() keeps that one and has to ask again.
  _events = CreateMailbox(std::move(parameters));
}

}  // namespace liveops
