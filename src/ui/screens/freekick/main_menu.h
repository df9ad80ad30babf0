/*
 * Declares the free kick event's menu as a view that holds the widgets and a controller that
 * decides what they show. The view reports clicks through events and never reads the caches, while
 * the controller fetches the event and the pass from the services and pushes the results into the
 * view.
 */
#pragma once

#include "ui/screens/match/minigame_menu.h"

namespace assets {
struct Look;
}
namespace metagame {
class MetagameFreeKickCache;
class MetagameFreeKickPassCache;
}  // namespace metagame

namespace ui {

// These types are only named here. Code that works with the pass panel has to include its header
// as well.
class CharacterPicture;
class FreeKickPassPanelView;
class TrackPrizeDataFactory;
struct SeasonAssets;
struct TrackItemData;

// The event's own screen: the time left, its pass, and the button that starts a match.
class FreeKickMainMenuView : public MinigameMenuView {
 public:
  static FreeKickMainMenuView& Create();

  core::Event<> TutorialClicked;

  FreeKickPassPanelView& PassPanel() const { return *_passPanel; }
  void SetupKicker(const assets::Look& look);
  void ApplyAssets(const SeasonAssets& look);
  void SetEntryOverActive(bool isOver);  // no more matches can be started

 private:
  core::Ref<core::SceneObject> _entryOverPanel;
  core::Ref<CharacterPicture> _kicker;
  // The second kicker is a flat picture from the look, which replaces the character picture when
  // the look has one.
  core::Ref<Image> _header, _otherKicker;
  core::Ref<AnimatedButton> _playButton, _tutorialButton;
  core::Ref<FreeKickPassPanelView> _passPanel;
};

// Adds the pass to what the minigame menu already does for tickets, matches and rejoining.
class FreeKickMainMenuViewController final : public MinigameMenuViewController {
 public:
  FreeKickMainMenuViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet);

 protected:
  void Present() override;
  void ShowTickets() override;
  bool IsMatchRunning() const override;
  core::Task<> Rejoin() override;

 private:
  void HandlePlayClicked();
  void HandleReplayTutorialClicked();
  void OnBuyPassClicked();
  void ShowPurchaseFeedback();

  void ShowPass();
  void OnPassProgressShown();
  void OnPassCellTapped(const TrackItemData& item, bool isPaid);
  core::Task<> SendPassClaim(bool isPaid);
  // The cast holds because the constructor hands the base class a FreeKickMainMenuView.
  FreeKickMainMenuView& TView() const {
    return static_cast<FreeKickMainMenuView&>(MinigameMenuViewController::TView());
  }
  metagame::MetagameFreeKickCache& Event() const;
  metagame::MetagameFreeKickPassCache& Pass() const;

  const std::shared_ptr<const TrackPrizeDataFactory> _prizes;
  // Null until the assets have loaded, and the reward track is not set up before that.
  std::shared_ptr<const SeasonAssets> _look;
  core::Connection _looking;
  std::optional<int32_t> _animatedScore;  // the score to which the bar is rising
};

// Returns null while there is no such event.
std::shared_ptr<FreeKickMainMenuViewController> CreateFreeKickMainMenuViewController(
    const Services& services);
void OpenFreeKick(ViewController& over, const Services& services);

}  // namespace ui
