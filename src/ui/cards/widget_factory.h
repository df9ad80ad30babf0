/*
 * Offers one method for each kind of card, all passing through the same template: describe the
 * reward, create the card, set it up. GetRewardCardInfo is public too, for callers that need the
 * description without a card.
 */
#pragma once

#include "ui/cards/reward_cards.h"

namespace assets {
// Declarations are enough for the shared pointers below, so users of this header needn't include
// the services' own headers.
class BagAssetsRepository;
class FeatureAssets;
class ItemAssetsFactory;
}  // namespace assets
namespace metagame {
class ItemConfigCollection;
class RewardConfigRetriever;
}  // namespace metagame

namespace ui {

// Makes cards for rewards. Throws metagame::RewardConfigNotFoundException if an id is unknown.
class WidgetFactory : public core::Object {
 public:
  WidgetFactory(std::shared_ptr<const metagame::RewardConfigRetriever> rewards,
                std::shared_ptr<const metagame::ItemConfigCollection> cards,
                std::shared_ptr<const assets::ItemAssetsFactory> items,
                std::shared_ptr<const assets::BagAssetsRepository> bags,
                std::shared_ptr<assets::FeatureAssets> features);

  SquareCardView& GetSquareRewardCard(theme::Parent parent, std::string_view rewardId,
                                      int32_t quantity) const {
    return Get<SquareCardView>(parent, rewardId, quantity);
  }
  WheelJackpotSquareCardView& GetJackpotSquareRewardCard(theme::Parent parent, std::string_view rewardId,
                                                         int32_t quantity) const {
    return Get<WheelJackpotSquareCardView>(parent, rewardId, quantity);
  }
  WheelWedgeCardView& GetWheelWedgeRewardCard(theme::Parent parent, std::string_view rewardId,
                                              int32_t quantity) const {
    return Get<WheelWedgeCardView>(parent, rewardId, quantity);
  }

  RewardCardInfo GetRewardCardInfo(std::string_view rewardId, int32_t quantity) const;

 private:
  template <class T>
  T& Get(theme::Parent parent, std::string_view rewardId, int32_t quantity) const {
    // Comes before Create on purpose: if the id is unknown, the exception leaves no half-made card
    // under the parent.
    const RewardCardInfo reward = GetRewardCardInfo(rewardId, quantity);
    T& card = T::Create(parent);
    // Setup isn't virtual. The call goes through T, so a jackpot card gets its own Setup and not
    // that of SquareCardView.
    card.Setup(reward);
    return card;
  }

  const std::shared_ptr<const metagame::RewardConfigRetriever> _rewards;
  const std::shared_ptr<const metagame::ItemConfigCollection> _cards;
  const std::shared_ptr<const assets::ItemAssetsFactory> _items;
  const std::shared_ptr<const assets::BagAssetsRepository> _bags;
  // Not const, unlike the others, as its pictures are requested through a non-const reference.
  const std::shared_ptr<assets::FeatureAssets> _features;
};

}  // namespace ui
