#include "ui/screens/season/reward_track_tab.h"

#include "metagame/model/seasons/season.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

RewardTrackTabItemView& RewardTrackTabItemView::Create() {
  RectTransform& rect = RectTransform::Create("RewardTrackTabItemView", nullptr);
  rect.Fill();
  return rect.GetObject().Add<RewardTrackTabItemView>();
}

RewardTrackTabItemViewController::RewardTrackTabItemViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet)
    : BattlePassTab(RewardTrackTabItemView::Create()),
      _services(services),
      _wallet(std::move(wallet)) {}

LocalizedString RewardTrackTabItemViewController::GetName() const { return Localizer::Localize("rewards"); }

void RewardTrackTabItemViewController::UpdateCount() {
  Tab->SetupNotification(Pass->GetSeason()->RewardsTrack.CountClaimableRewards());
}

std::shared_ptr<RewardTrackTabItemViewController> CreateRewardTrackTab(
    const Services& services, std::shared_ptr<IWalletViewController> wallet) {
  return core::Make<RewardTrackTabItemViewController>(services, std::move(wallet));
}

}  // namespace ui
