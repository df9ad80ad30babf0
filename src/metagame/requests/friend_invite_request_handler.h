#pragma once

#include "engine/core/event.h"

namespace metagame {

// Remembers who invited the player until the friends screen can answer.
class IFriendInviteRequestHandler {
 public:
  virtual ~IFriendInviteRequestHandler() = default;

  core::Event<> InviteReceived;
  virtual void ReceiveInvite(const std::string& friendPublicId) = 0;  // replaces an earlier one
  virtual bool HasPendingInvite() const = 0;
  virtual std::string GetPendingInvite() const = 0;  // empty if there is none
  virtual void ClearPendingInvite() = 0;
};

// Stores the invitation in the preferences, as newcomers may close the game before their lessons are over.
class FriendInviteRequestHandler final : public IFriendInviteRequestHandler {
 public:
  void ReceiveInvite(const std::string& friendPublicId) override;
  bool HasPendingInvite() const override { return !GetPendingInvite().empty(); }
  std::string GetPendingInvite() const override;
  void ClearPendingInvite() override;
};

class NullFriendInviteRequestHandler final : public IFriendInviteRequestHandler {
 public:
  void ReceiveInvite(const std::string&) override {}
  bool HasPendingInvite() const override { return false; }
  std::string GetPendingInvite() const override { return {}; }
  void ClearPendingInvite() override {}
};

}  // namespace metagame
