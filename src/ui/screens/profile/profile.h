#pragma once

#include "metagame/player/metagame_profile_client.h"
#include "ui/framework/client_services.h"
#include "ui/kit/tab_bar.h"
#include "ui/screens/profile/profile_view.h"

namespace ui {

class ClubInfoPopupBuilder;
class IWalletViewController;

struct ProfileOptions {
  std::string PlayerId;
  metagame::ProfileMatch Match = {};  // a match against the player, which identifies them without an id
  bool ClubInfoButtonEnabled = true;
  std::optional<int32_t> LevelCap = {};         // caps the cards of the lineup
  std::string_view Location = "PlayerProfile";  // in reports
};

// The profile of the local player, which follows their caches, or of anybody else.
class ProfileViewController : public TabBarItemViewController<ProfileView> {
 public:
  ProfileViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet,
                        ProfileOptions options);

 protected:
  void Present() override;
  void Dismiss() override { _observing.clear(); }

 private:
  bool IsLocalPlayer() const;
  core::Task<metagame::MetagamePlayerProfile> AskForProfile() const;
  metagame::MetagamePlayerProfile Capped(metagame::MetagamePlayerProfile profile) const;
  void Load();
  void Show(const metagame::MetagamePlayerProfile& profile);
  void Observe();
  void UpdateProfile();
  void ShowTitle();

  void OnChangeName();
  void OnEditTitle();
  void OnCopyId();
  void OnPractice();
  void OnClub();
  void OnReport();
  void OnStats();

  void OnCopyTeam();
  void CopyDeck(int32_t tab);
  void OnLockedDeck();

  void OnCard(metagame::ItemType type);
  void OnBooster(match::BoosterType type);

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  const ProfileOptions _options;
  const std::shared_ptr<ClubInfoPopupBuilder> _clubInfo;
  std::optional<metagame::MetagamePlayerProfile> _profile;  // none: not loaded yet
  std::vector<core::Connection> _observing;
};

}  // namespace ui
