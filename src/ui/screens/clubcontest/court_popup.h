#pragma once

#include "assets/factories/club_slam_assets_factory.h"
#include "engine/core/task.h"
#include "ui/kit/popup/popup.h"
#include "ui/screens/clubcontest/slam_court.h"
#include "ui/screens/clubcontest/slam_lineup.h"

namespace metagame {
class MetagameClubSlamConfig;
}

namespace ui {

class IWalletViewController;
class Toggle;

class ClubSlamCourtSelectPopupView : public PopupView {
 public:
  static ClubSlamCourtSelectPopupView& Create(const assets::CourtTypeCustomization& court);

  core::Event<> PlayClicked, TryAgainClicked, SelectLineupClicked;
  core::Event<bool> DoublePointsSwitched;

  // Sets up a first match on the court, or another try for gems.
  void SetupMatch(const metagame::ClubSlamCourtData& court, bool isTryAgain,
                  const metagame::MetagameClubSlamConfig& rules);
  void SetupDeckButton(const SlamPlace& character);
  void SetupButtonHeader(std::optional<int32_t> levelCap);  // cards above the cap count less
  // `owned` is the number of boosters that double the points. Without it, the switch is hidden.
  void SetupDoublePoints(std::optional<int32_t> owned, bool isOn);
  void ShowDoubleRewards(bool isDoubled);
  void SetDoublePoints(bool isOn);

 private:
  core::Ref<ClubSlamRewardHolderView> _win, _loss, _again;
  core::Ref<Image> _deck, _swap, _character, _levelCap, _doublePoints;
  core::Ref<Text> _characterName, _owned, _footer;
  core::Ref<Toggle> _switch;
  core::Ref<AnimatedButton> _play, _tryAgain;
};

// Shown before a match on a court of the slam: who plays there, and for what.
class ClubSlamCourtSelectPopupViewController final
    : public PopupViewController<ClubSlamCourtSelectPopupView> {
 public:
  ClubSlamCourtSelectPopupViewController(const Services& services,
                                         std::shared_ptr<IWalletViewController> wallet,
                                         metagame::ClubSlamCourt court);

  core::Event<metagame::ClubSlamCourt, bool> Played;  // raised once closed; true: for double points

 protected:
  void Present() override;
  void Dismiss() override { _observing.clear(); }

 private:
  const metagame::ClubSlamCourtData& Court() const;
  bool IsTryAgain() const;
  void Refresh();
  void OnSelectLineup();
  void OnPlay();
  void OnTryAgain() { TryAgain().Forget(); }
  core::Task<> TryAgain();

  std::string_view ReasonAgainstDoublePoints() const;  // a text key; empty: no reason
  void OnDoublePoints(bool isOn) { SwitchDoublePoints(isOn).Forget(); }
  core::Task<> SwitchDoublePoints(bool isOn);
  void SetDoubled(bool isDoubled);

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  const metagame::ClubSlamCourt _court;
  const std::shared_ptr<SlamLineup> _lineup;
  std::vector<core::Connection> _observing;
  bool _isDoubled = false;
};

}  // namespace ui
