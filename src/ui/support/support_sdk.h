#pragma once

#include "engine/core/event.h"

namespace ui {
class RectTransform;
}

namespace support {

using Answer = std::optional<std::string>;  // none: not answered

struct SupportAccount {
  std::string AppId, ClientId, Url;  // an empty address: there is no support team to write to
};

// The external support service with its two windows: a help centre, and a screen on which players write a
// ticket.
class ISupportSdk : public core::Object {
 public:
  core::Event<> InitialiseSuccess;
  core::Event<const std::string&> InitialiseFailed;
  core::Event<bool> HelpCenterWindowChanged, SupportWindowChanged;  // true: opened, false: closed
  core::Event<> TicketSubmissionRequest, TicketSubmissionSuccess;
  core::Event<const std::string&> TicketSubmissionFailed;

  virtual void Initialise(const SupportAccount& account) = 0;         // InitialiseSuccess or -Failed follows
  virtual void OpenHelpCenter(std::optional<int64_t> sectionId) = 0;  // at a section, or at its beginning
  virtual void CloseSupportUI() = 0;
  virtual void Close() = 0;  // both windows, if they are open
  virtual ui::RectTransform&
  TicketPanels() = 0;  // a column at the top of the ticket screen, for the game's own panels

  // Data that the next ticket carries beside the player's text.
  virtual void SetInvisibleCustomFields(const std::map<int64_t, std::string>& fields) = 0;
  virtual void AddInvisibleCustomField(int64_t id, const Answer& value) = 0;
  virtual void RemoveInvisibleCustomField(int64_t id) = 0;
  virtual bool SetFormId(int64_t id) = 0;  // false: such a ticket can't be sent
  virtual void SetRequiredFields(std::vector<int64_t> ids) = 0;

  // The name and address that the player has given.
  virtual std::string GetUserName() const = 0;
  virtual std::string GetUserEmail() const = 0;
  virtual void ResetAnonymousIdentity() = 0;
};

}  // namespace support
