/*
 * Declares the controller of the tab on which a season's prizes are claimed. It connects the
 * season's data to the view: Present starts observing, Setup fills the view, and the two click
 * handlers lead to Claim.
 */
#pragma once

#include "engine/core/cancel.h"
#include "engine/core/task.h"
#include "ui/screens/season/battle_pass.h"
#include "ui/screens/season/reward_track_view.h"

namespace metagame {
struct ClaimedReward;
struct PackReward;
struct RewardsTrack;
}  // namespace metagame

namespace ui {

class RewardHandler;

// The prizes of a season. Players claim them here in order.
class RewardTrackTabItemViewController final : public BattlePassTab<RewardTrackTabItemView> {
 public:
  RewardTrackTabItemViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet);
  ~RewardTrackTabItemViewController() override;

  LocalizedString GetName() const override;
  void UpdateCount() override;

 protected:
  void Present() override;
  // Dropping the connections ends the updates until Present makes new ones. Without this, each
  // further Present would add another set of callbacks.
  void Dismiss() override { _observing.clear(); }

 private:
  // Tells Claim which of the client's three requests to send.
  enum class Track : uint8_t { Free, Premium, Extra };

  void Setup();
  TrackData BuildTrack() const;
  void OnClaimPrizeClicked(const TrackItemData& item, bool isPremium);
  void OnClaimExtraPrizeClicked();
  core::Task<> Claim(Track track);

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  const std::shared_ptr<RewardHandler> _rewards;
  const std::shared_ptr<const TrackPrizeDataFactory> _prizes;
  // Unset until the first look has arrived in Present.
  std::shared_ptr<const SeasonAssets> _look;
  std::vector<core::Connection> _observing;
  core::CancelSource _cancel;
};

std::shared_ptr<RewardTrackTabItemViewController> CreateRewardTrackTab(
    const Services& services, std::shared_ptr<IWalletViewController> wallet);

}  // namespace ui
