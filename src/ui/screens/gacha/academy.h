/*
 * Splits the academy screen in two. The view owns the widgets: it takes plain numbers, prizes and
 * flags through its setters and reports presses through events without arguments. The controller
 * is built on that view, keeps the state of the visit and declares the steps for pulls, tickets,
 * the roulette, the tutorial and leaving. The free functions at the end create the controller,
 * refresh the prizes and open the screen.
 */
#pragma once

#include "engine/core/task.h"
#include "ui/framework/view_controller.h"
#include "ui/screens/events/event_menu.h"
#include "ui/screens/gacha/academy_progress.h"
#include "ui/screens/gacha/featured_characters.h"
#include "ui/screens/gacha/prize_card.h"
#include "ui/sound/gacha_audio_collection.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

// These types are named only in references and Ref members here, so forward declarations are
// enough; code that uses their members must include their headers.
class AnimatedButton;
class DateCountdown;
class FxActionPlayer;
class GachaRouletteTutorialViewController;
class Group;
class HorizontalCarousel;

class GachaMainView : public CanvasView {
 public:
  static GachaMainView& Create();

  core::Event<> CloseClicked, InfoClicked, TicketsClicked, SinglePullClicked, MultiPullClicked;

  // These accessors hand out the live part, not a copy, and dereference its Ref unchecked, so the
  // view must be built first.
  AcademyShardProgressView& ShardProgress() const { return *_shardProgress; }
  GachaProgressBarPresenter& ProgressBar() const { return *_progressBar; }
  RectTransform& PlayButton() const;
  GachaFeaturedCharactersView& Champions() const { return *_champions; }

  void SetupCardCarousel(const Services& services, std::vector<metagame::GachaPrize> prizes);
  void SetTimer(int64_t seconds);
  void UpdatePlayerTickets(int32_t tickets);
  void ToggleBuyTicketButton(bool available);  // sets the look alone: the button can always be pressed
  void UpdatePullButtons(int32_t entryFee, int32_t multiPullCount, bool canAffordSinglePull);
  void UpdateJackpotBanner(int32_t pullsLeftForJackpot);
  void TickJackpotBanner(int32_t pullsLeftForJackpot);
  void PlayJackpotUnlocked();
  void SetInteractable(bool interactable);
  void SetStateTo(bool active);  // the academy is inactive while the roulette shows
  void TransitionEnter(std::function<void()> onComplete);
  void TransitionExit(std::function<void()> onComplete);

 private:
  // Returns the button and takes label and cost by non-const reference, so one method can fill the
  // Refs of either pull button.
  AnimatedButton& CreatePullButton(theme::Parent parent, std::string name, const theme::ButtonStyle& style,
                                   core::Ref<Text>& label, core::Ref<Text>& cost);
  void FitChampions();
  void OnCarouselRecycle();

  core::Ref<Group> _group;
  core::Ref<RectTransform> _championsRoom;
  core::Ref<Image> _ribbon;  // with the champions' heading
  core::Ref<GachaFeaturedCharactersView> _champions;
  core::Ref<DateCountdown> _countdown;
  core::Ref<GachaProgressBarPresenter> _progressBar;
  core::Ref<AcademyShardProgressView> _shardProgress;
  core::Ref<HorizontalCarousel> _carousel;
  core::Ref<Text> _banner, _jackpotUnlocked, _tickets;
  core::Ref<AnimatedButton> _ticketsButton, _singlePull, _multiPull;
  core::Ref<Text> _singlePullLabel, _singlePullCost, _multiPullLabel, _multiPullCost;
  core::Ref<core::Sequence> _unlocking;
  core::Ref<FxActionPlayer> _transitionEnter;

  // Default-constructed with the view; among the public methods, only SetupCardCarousel() is given
  // services.
  Services _services;
  std::vector<metagame::GachaPrize> _prizes;  // shown in the carousel
  std::vector<core::Ref<GachaPrizeCardView>> _cards;
  size_t _nextPrize = 0, _nextCard = 0;
};

// The academy's main screen: the prizes, the progress towards the guaranteed ones, and the way to the
// roulette.
class GachaMainViewController : public ViewControllerImplementation<GachaMainView>,
                                public IEventMenuViewController {
 public:
  explicit GachaMainViewController(const Services& services);

  core::Event<> Closed;

  void Destroy() override;

 protected:
  void Present() override;
  // Clearing the list gives up its connections at once; whatever is observed has to be connected
  // again for a later Present().
  void Dismiss() override { _observing.clear(); }
  void Back() override { ClosePopup(); }
  // Only _closeTriggered counts here; _hasClosed, _isRouletteOpen and _hasEntered have no effect
  // on the answer.
  bool IsLeaving() const override { return _closeTriggered; }

 private:
  void OnPressEnterGachaRoulette();
  // Asks for the count at the moment of the press instead of reusing the multiPullCount last given
  // to the view.
  void OnPressMultiPull() { Pull(GetMaxAffordablePulls()); }
  void Pull(int32_t pulls);
  void OnBarPull();
  void OpenRoulette(int32_t pulls);
  void TryToPresentTutorial();
  void OnTutorialFinished();
  void OnRouletteClosed();
  void OpenBuyTicket(std::string_view refusalKey);
  void TicketsButtonClicked();
  void Help();
  void ClosePopup();

  core::Task<> UpdateEventTimerAsync();
  void OnGachaChange();
  void OnTokensCacheChange();
  void ShowShardProgress();
  void CloseIfOver();

  const metagame::GachaInstance& Gacha() const;
  int32_t GetAmountOfGachaTickets() const;
  int32_t GetMaxAffordablePulls() const;
  int32_t GetPullsLeftForJackpot() const;
  int32_t PullsLeftForNextJackpot(int32_t pullsAfterJackpot) const;
  bool CanBuyTickets() const;  // true if tickets are on sale, and there are packs

  // Members are initialised in the order of declaration, so _audio may be built from _services,
  // but not the other way round.
  const Services _services;
  const GachaAudioCollection _audio;
  std::vector<core::Connection> _observing;
  core::Ref<GachaRouletteTutorialViewController> _tutorial;
  int32_t _shownPullsLeftForJackpot = 0, _playingPulls = 0, _countedPulls = 0;
  bool _closeTriggered = false, _isRouletteOpen = false, _hasEntered = false, _hasClosed = false;
  MusicState _musicBefore = MusicState::None;
};

// Returns null while there is no academy.
std::shared_ptr<GachaMainViewController> CreateGachaMainViewController(const Services& services);

// Updates the prizes, since the player may have reached another tour.
core::Task<> RefreshAcademy(Services services);
// Opens the academy, after downloading its art if necessary.
core::Task<> OpenAcademy(core::Ref<ViewController> over, const Services& services);

}  // namespace ui
