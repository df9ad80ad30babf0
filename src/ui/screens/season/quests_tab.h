#pragma once

#include "engine/core/cancel.h"
#include "engine/core/completion.h"
#include "engine/core/task.h"
#include "metagame/model/rewards/pack_reward.h"
#include "ui/screens/season/battle_pass.h"
#include "ui/screens/season/quest_cards.h"

namespace metagame {
struct MetagameBagPrize;
}

namespace ui {

class QuestRedirectHandler;
class RewardHandler;
class TicketHolderView;

// The player's quests. Players claim them, swap them, or go from here to where they can do them.
class QuestsTabItemViewController final : public BattlePassTab<QuestsTabItemView> {
 public:
  QuestsTabItemViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet);
  ~QuestsTabItemViewController() override;

  LocalizedString GetName() const override;
  void UpdateCount() override;

 protected:
  void Present() override;
  void Dismiss() override;

 private:
  // Currencies, tickets and points that fly to their counters once all prizes have been shown.
  struct Gains {
    int32_t HardCurrency = 0, SoftCurrency = 0;
    metagame::PackReward::Amounts Tickets;
    int32_t SeasonPoints = 0;

    void Add(const metagame::MetagameBagPrize& bag);
  };

  void OnUpdate();
  void Refresh();  // no-op while something is being claimed
  void Setup();

  void OnClaimClicked(const QuestCardData& card, core::Vector2 place);
  void OnSwapClicked(const QuestCardData& card);
  void OnCardClicked(const QuestCardData& card);

  core::Completion BeginClaim(const std::string& id);  // the result's destructor refreshes the quests
  core::Task<> ClaimQuest(std::string id, core::Vector2 place);
  core::Task<> ClaimVictoryBag(core::Vector2 place);
  core::Task<> Fly(Gains gains, core::Vector2 place);
  void ShowAcquiredTickets(const metagame::PackReward::Amounts& tickets, core::Vector2 place);

  core::Task<> RerollQuest(std::string id);
  core::Task<> RerollQuestWithAd(std::string id);
  core::Task<> TurnRerollWithAdsOnWhenVideoLoads(core::CancelToken cancel);
  void RerollQuestOff(const std::string& id) const;  // tells the player why the quest can't be swapped now

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  const std::shared_ptr<QuestRedirectHandler> _redirects;
  const std::shared_ptr<RewardHandler> _rewards;
  const QuestCards _cards;
  std::set<std::string> _claimInProgressSet, _swapping;  // ids
  core::Ref<TicketHolderView> _tickets;
  std::vector<core::Connection> _observing;
  core::CancelSource _shown;  // cancelled when the player leaves this tab
  core::CancelSource _cancel;
  bool _isBagOnCooldown = false;
};

std::shared_ptr<QuestsTabItemViewController> CreateQuestsTab(const Services& services,
                                                             std::shared_ptr<IWalletViewController> wallet);

}  // namespace ui
