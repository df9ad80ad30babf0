#pragma once

#include "metagame/model/rewards/pack_reward.h"
#include "ui/framework/client_services.h"
#include "ui/screens/season/quests_view.h"

namespace metagame {
struct MetagameVictoryBag;
struct Quest;
}  // namespace metagame

namespace ui {

// Turns the player's quests into cards for the quests tab.
class QuestCards {
 public:
  static constexpr std::string_view kVictoryBag = "victoryBag";  // the card id of the points bag

  // Tells which cards lead somewhere when touched.
  struct Links {
    std::function<bool(const metagame::Quest& quest)> CanRedirectQuest;
    std::function<bool(const metagame::MetagameVictoryBag& bag)> CanRedirectPointsBag;
  };
  QuestCards(const Services& services, Links links) : _services(services), _links(std::move(links)) {}

  std::vector<QuestsSectionDescriptor> Sections() const;
  bool HasSeasonEnded() const;  // then quests can't be claimed any more
  bool NeedsPass(const metagame::Quest& quest) const;

 private:
  std::vector<QuestCardData> PointsBag() const;  // empty if there is none
  QuestCardData Card(const metagame::Quest& quest) const;
  std::vector<QuestCardData> Cards(const std::vector<std::shared_ptr<metagame::Quest>>& quests) const;
  QuestCardData::Button ClaimButton(bool isCompleted) const;
  QuestCardData::Button SwapButton(const metagame::Quest& quest) const;
  std::vector<QuestRewardGroup> Rewards(const metagame::PackReward& reward) const;
  QuestRewardGroup Tickets(const metagame::PackReward::Amounts& tickets) const;

  const Services _services;
  const Links _links;
};

}  // namespace ui
