/*
 * Declares the controller between the match log's view and the services behind it. Clicks on a
 * match arrive with its log entry, and the follow-up work for friends and clubs runs in tasks.
 */
#pragma once

#include "ui/kit/tab_bar.h"
#include "ui/screens/match_log/match_log_view.h"

namespace ui {

class IWalletViewController;

// The tab with the player's last matches.
class MatchLogViewController : public TabBarItemViewController<MatchLogView> {
 public:
  MatchLogViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet);

 protected:
  void Present() override;
  // Puts a fresh source in place before cancelling the old one, so that work started at the next
  // showing doesn't begin cancelled.
  void Dismiss() override { std::exchange(_closed, {}).Cancel(); }

 private:
  void Load();
  void ReplayClicked(const metagame::BattleLogEntry& entry);
  void ShareClicked(const metagame::BattleLogEntry& entry);
  void CompareClicked(const metagame::BattleLogEntry& entry);

  void OpponentClicked(const metagame::BattleLogEntry& entry, const core::Transform& name);
  void OpenProfile(const metagame::BattleLogEntry& entry);
  bool ShouldDisplayAddFriend(const metagame::BattleLogEntry& entry) const;
  bool ShouldDisplayInviteToClub(const metagame::BattleLogEntry& entry) const;
  void AddBot(const std::string& matchId);
  // Takes the entry by value because a task can outlive the click, while a reference could point
  // into a cell that has since been refilled.
  core::Task<> AddFriend(metagame::BattleLogEntry entry);
  core::Task<> InviteToClub(std::string playerId);
  void CardClicked(const metagame::PlayerItemInfo& card);
  void DrinkClicked();

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  bool _loaded = false;
  core::CancelSource _closed;
};

std::shared_ptr<MatchLogViewController> CreateMatchLogViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet);

}  // namespace ui
