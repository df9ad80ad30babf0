#pragma once

#include "ui/screens/match_log/match_log_view.h"

namespace ui {

class IWalletViewController;

class MatchLogViewController : public ScreenViewController<MatchLogView> {
 public:
  MatchLogViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet);

 protected:
  void Present() override;

 private:
  void Load();
  void ReplayClicked(const metagame::BattleLogEntry& entry);
  void ShareClicked(const metagame::BattleLogEntry& entry);
  void CompareClicked(const metagame::BattleLogEntry& entry);

  void OpponentClicked(const metagame::BattleLogEntry& entry, const core::Transform& name);
  bool ShouldDisplayInviteToClub(const metagame::BattleLogEntry& entry) const;
  core::Task<> AddFriend(metagame::BattleLogEntry entry);
  core::Task<> InviteToClub(std::string playerId);
  void CardClicked(const metagame::PlayerItemInfo& card);

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  bool _loaded = false;
};

std::shared_ptr<MatchLogViewController> CreateMatchLogViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet);

}  // namespace ui
