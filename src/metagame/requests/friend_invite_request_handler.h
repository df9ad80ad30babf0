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

class FriendInviteRequestHandler final : public IFriendInviteRequestHandler {
 public:
  void ReceiveInvite(const std::string& friendPublicId) override {
    _friendPublicId = friendPublicId;
    InviteReceived();
  }
  bool HasPendingInvite() const override { return !_friendPublicId.empty(); }
  std::string GetPendingInvite() const override { return _friendPublicId; }
  void ClearPendingInvite() override { _friendPublicId.clear(); }

 private:
  std::string _friendPublicId;
};

class NullFriendInviteRequestHandler final : public IFriendInviteRequestHandler {
 public:
  void ReceiveInvite(const std::string&) override {}
  bool HasPendingInvite() const override { return false; }
  std::string GetPendingInvite() const override { return {}; }
  void ClearPendingInvite() override {}
};

}  // namespace metagame
