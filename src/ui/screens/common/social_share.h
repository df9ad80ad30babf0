#pragma once

#include "metagame/requests/i_social_share.h"
#include "ui/framework/client_services.h"

namespace ui {

// Shares links into the game with friends. The links are copied, ready to be pasted into a message.
class SocialShare final : public metagame::ISocialShare {
 public:
  explicit SocialShare(const Services& services) : _services(services) {}

  void ShareReplay(const std::string& replayUrl) override;
  void ShareFriendBattleInvite() override;
  void ShareClubInvite(const std::string& clubId, const std::string& clubName) override;

 private:
  void Copy(const std::string& text) const;

  const Services _services;
};

// Copies a text for the player to paste into another app. The game stays connected until they return.
// `confirmation` is the key of the text that tells them that it was copied.
void CopyText(const Services& services, const std::string& text, const char* confirmation);

}  // namespace ui
