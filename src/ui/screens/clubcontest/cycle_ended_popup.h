#pragma once

#include "metagame/clubs/metagame_club_slam_client.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"
#include "ui/screens/rewards/bag_content.h"

namespace ui {

// The result of a slam for the player's club, and the player's own reward.
class ClubSlamCycleEndedPopupView : public PopupView {
 public:
  static ClubSlamCycleEndedPopupView& Create();

  void SetupResult(metagame::ClubSlamResult result, std::string_view division,
                   std::string_view divisionNameKey);
  void SetupRewards(const ShopBagsInfo* bag);                               // null: none for this player
  void SetupWarning(std::string_view warningKey, const theme::Tone& tone);  // empty: none

 private:
  core::Ref<Text> _result, _division;
  core::Ref<Image> _ground, _icon, _warning;
  core::Ref<BagContentDescriptionView> _bag;
  core::Ref<BagContentPanel> _content;
};

// Claims the player's bag as soon as the popup shows. The popup stays open until the back end has answered.
class ClubSlamCycleEndedPopupViewController final : public PopupViewController<ClubSlamCycleEndedPopupView> {
 public:
  using Rewards = metagame::MetagameClubSlamClient::Rewards;

  ClubSlamCycleEndedPopupViewController(const Services& services, metagame::ClubSlamPreviousCycle cycle);

  const std::optional<Rewards>& Won() const { return _won; }  // to be opened once the popup has closed

 protected:
  void Present() override;
  void Back() override;

 private:
  core::Task<> Claim();

  const Services _services;
  const metagame::ClubSlamPreviousCycle _cycle;
  std::optional<Rewards> _won;
  bool _hasClaimed = false, _isClaiming = false, _wantsToClose = false;
};

}  // namespace ui
