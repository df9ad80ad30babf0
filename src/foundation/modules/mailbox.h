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
    bool isNew = false;  // released after what the player last saw of its type

    bool operator==(const Mail& other) const {  // also when only one of them is new
      return id == other.id && type == other.type && releaseEpoch == other.releaseEpoch;
    }
  };
  using Parameters = std::vector<std::pair<std::string, std::string>>;

  static std::string ServiceAddress();  // empty as long as the settings name none: then nothing is loaded
  explicit Mailbox(std::string mailboxPath, Parameters customQueryParameters = {},
                   std::string address = ServiceAddress());

  core::Event<const std::vector<Mail>&> OnMailUpdate;
  void LoadMails();  // tries again, later and later, as long as the service is down
  const std::vector<Mail>& GetMails() const { return _mails; }
  void ReadMails(const std::vector<Mail>& readMails);  // the player has seen them

  Parameters GetParams() const;        // who asks, also for the pages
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
