#pragma once

#include "engine/core/event.h"
#include "engine/core/task.h"

namespace foundation {

// Which mails the inbox holds and which the player hasn't seen yet. The mails themselves are web pages.
class Mailbox : public core::Object {
 public:
  struct Mail {
    std::string id, type;
    int64_t releaseEpoch = 0;
    bool isNew = false;  // newer than the latest mail of its type that the player has seen

    bool operator==(const Mail& other) const {  // ignores isNew
      return id == other.id && type == other.type && releaseEpoch == other.releaseEpoch;
    }
  };
  using Parameters = std::vector<std::pair<std::string, std::string>>;

  static std::string ServiceAddress();  // empty if not configured: then nothing is loaded
  explicit Mailbox(std::string mailboxPath, Parameters customQueryParameters = {},
                   std::string address = ServiceAddress());

  core::Event<const std::vector<Mail>&> OnMailUpdate;
  void LoadMails();  // while the service is down, retries after ever longer delays
  const std::vector<Mail>& GetMails() const { return _mails; }
  void ReadMails(const std::vector<Mail>& readMails);  // call when the player has seen them

  Parameters GetParams() const;        // player, device and language, for the service and the inbox's pages
  std::string GetMainHtmlUri() const;  // empty when there is no service

 private:
  core::Task<> Load();
  void Take(const std::string& body);
  void Retry();

  const std::string _mailboxPath;
  const Parameters _customQueryParameters;
  const std::string _address;
  std::vector<Mail> _mails;
  float _secondsToRetry = 1;
  bool _isLoading = false;
};

}  // namespace foundation
