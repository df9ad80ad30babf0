/*
 * Loads the list of mails from the service and works out which are new to the player. LoadMails
 * starts Load, which passes a good answer to Take or schedules another LoadMails through Retry.
 * Take replaces the list and raises OnMailUpdate. What counts as seen is kept in the preferences
 * as one release time per mail type, which ReadMails moves forward.
 */
#include "foundation/modules/mailbox.h"

#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "engine/core/preferences.h"
#include "engine/core/ref.h"
#include "engine/core/text.h"
#include "foundation/device/build_info.h"
#include "foundation/device/region.h"
#include "foundation/modules/module_data.h"
#include "foundation/modules/player_profile.h"
#include "foundation/network/secure_networking.h"
#include "foundation/tasks/main_thread_dispatcher.h"

FIELDS(foundation::Mailbox::Mail, {"id", &R::id}, {"type", &R::type}, {"releaseEpoch", &R::releaseEpoch})

namespace foundation {
namespace {

using Mail = Mailbox::Mail;

// The preference that stores, for this type of mail, when the newest one seen was released. All mailboxes
// share it.
std::string KeyOf(const std::string& type) { return "Qel.Mailbox.lastSeen." + type; }

// A missing or unreadable number counts as 0, so any mail with a positive release time is then
// new.
int64_t LastSeen(const std::string& type) {
  return core::ParseNumber<int64_t>(core::Preferences::GetText(KeyOf(type))).value_or(0);
}

bool IsValid(const Mail& mail) { return !mail.id.empty() && !mail.type.empty() && mail.releaseEpoch != 0; }

}  // namespace

std::string Mailbox::ServiceAddress() {
  const json::Value data = LoadModuleData("MailboxData");
  return data.IsObject() ? data.At("Config").At("productionUrl").Text() : "";
}

Mailbox::Mailbox(std::string mailboxPath, Parameters customQueryParameters, std::string address)
    : _mailboxPath(std::move(mailboxPath)),
      _customQueryParameters(std::move(customQueryParameters)),
      _address(std::move(address)) {}

void Mailbox::LoadMails() {
  if (!OnMailUpdate.HasHandlers()) {
    logging::Warning("Trying to Mailbox.LoadMail but no Mailbox.OnMailAvailable was set");
  } else if (_isLoading) {
    // No second request starts while one is running. Should the running one fail, the next try
    // comes after one second again.
    _secondsToRetry = 1;
  } else if (!_address.empty()) {
    Load().Forget();
  }
}

core::Task<> Mailbox::Load() {
  _isLoading = true;
  SecureNetworking::Request request{.url = _address, .path = "public/" + _mailboxPath + "/news"};
  request.queryParameters = GetParams();
  request.queryParameters->emplace_back("fields", "id,type,releaseEpoch");
  const http::Response response = co_await SecureNetworking::Get(request);
  _isLoading = false;
  if (SecureNetworking::IsSuccess(response)) {
    _secondsToRetry = 1;
    Take(response.body);
  } else if (response.IsWorthRepeating()) {
    Retry();
  }
}

void Mailbox::Retry() {
  // Holds only a checked reference, so a mailbox destroyed during the delay isn't called. Going
  // through LoadMails repeats its checks, and the retries end once nobody handles OnMailUpdate.
  MainThreadDispatcher::DispatchAfter(_secondsToRetry, [self = core::Ref<Mailbox>(this)] {
    if (self) self->LoadMails();
  });
  // Repeated failures wait 1, 2, 4, then 8 seconds; a success or a call during loading goes back
  // to 1.
  _secondsToRetry *= 2;
}

// A null or unreadable body leaves the earlier mails in place and raises no event.
void Mailbox::Take(const std::string& body) {
  std::vector<Mail> mails;
  try {
    const json::Value value = json::Parse(body);
    if (value.IsNull()) return;
    mails = json::Read<std::vector<Mail>>(value);
  } catch (const core::Error&) {
    logging::Error("[QelMailbox] Failed to deserialize mail JSON: {body}", {body});
    return;
  }
  std::erase_if(mails, std::not_fn(IsValid));
  // With 100 as the last seen time of a type, releases 90 and 100 are old and 120 is new.
  for (Mail& mail : mails) mail.isNew = LastSeen(mail.type) < mail.releaseEpoch;
  _mails = std::move(mails);
  OnMailUpdate(_mails);
}

// The stored time never moves back. Since it covers a whole type, reading a mail released at 120
// also marks an unread one from 110 as seen. OnMailUpdate isn't raised.
void Mailbox::ReadMails(const std::vector<Mail>& readMails) {
  for (const Mail& mail : readMails)
    if (IsValid(mail) && LastSeen(mail.type) < mail.releaseEpoch)
      core::Preferences::SetText(KeyOf(mail.type), std::to_string(mail.releaseEpoch));
  for (Mail& mail : _mails) mail.isNew = LastSeen(mail.type) < mail.releaseEpoch;
}

Mailbox::Parameters Mailbox::GetParams() const {
  Parameters parameters{{"player", PlayerProfile::PlayerId()},
                        {"platform", "android"},
                        {"region", Region::Id()},
                        {"language", Region::Locale()},
                        {"build_number", BuildInfo::BuildNumber()}};
  // A custom parameter replaces the standard one of the same name in its place, and others are
  // appended. If a custom name occurs twice, the last value wins.
  for (const auto& custom : _customQueryParameters) {
    const auto standard = std::ranges::find(parameters, custom.first, &Parameters::value_type::first);
    if (standard == parameters.end())
      parameters.push_back(custom);
    else
      standard->second = custom.second;
  }
  return parameters;
}

std::string Mailbox::GetMainHtmlUri() const {
  if (_address.empty()) return "";
  const size_t host = _address.find("://");
  // Skips the slashes after the scheme: with "https", "://" is at 5 and the search starts at 8.
  // Without a path, the search gives npos and substr keeps the whole address.
  const size_t path = _address.find('/', host == _address.npos ? 0 : host + 3);
  return _address.substr(0, path) + "/public/" + _mailboxPath + "/html";
}

}  // namespace foundation
