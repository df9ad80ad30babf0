#include "ui/screens/tower/tower.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "foundation/time/clock.h"
#include "liveops/api/rudara_ads.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/metagame_providers_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/rewards/player_rewarder.h"
#include "ui/framework/present_until_closed.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/video_player_view.h"
#include "ui/screens/events/event_menu.h"
#include "ui/screens/tower/cards.h"
#include "ui/screens/tower/charger.h"
#include "ui/screens/tower/loot_box.h"
#include "ui/screens/tutorial/storyboard.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

using metagame::ContinueTowerOfFortuneStatus;
using metagame::TowerOfFortuneProvider;
using metagame::TowerOfFortuneReward;

constexpr std::string_view kLocation = "TowerOfFortune";

metagame::MetagameLifetimeEvents TowerOfFortuneMemory(const Services& services) {
  return metagame::MetagameLifetimeEvents(
      [player = services->Caches->PlayerCache] { return player->PublicId(); });
}

TowerOfFortuneViewController::TowerOfFortuneViewController(const Services& services,
                                                           std::shared_ptr<IWalletViewController> wallet)
    : ScreenViewController(TowerOfFortuneView::Create(services)),
      _services(services),
      _wallet(std::move(wallet)),
      _memory(TowerOfFortuneMemory(services)) {
  TowerOfFortuneView& view = TView();
  view.InfoClicked.Add<&TowerOfFortuneViewController::OnInfoClick>(this);
  view.Cards().CardClicked.Add<&TowerOfFortuneViewController::OnCardClick>(this);
  view.SetSpeed(services->Configuration->RemoteConfiguration().TowerOfFortuneConfiguration.AnimationSpeed);
  view.SetupHeader(Tower());
  view.UpdateFromProvider(Tower());
  Tower().CardsOpened.Add<&TowerOfFortuneViewController::OnCardsOpened>(this);
}

TowerOfFortuneProvider& TowerOfFortuneViewController::Tower() const {
  return *_services->Providers->TowerOfFortune;
}

void TowerOfFortuneViewController::Present() {
  _wallet->AddStaticOnView(TView());
  if (!std::exchange(_hasEntered, true)) Begin().Forget();
}

void TowerOfFortuneViewController::Destroy() {
  ScreenViewController::Destroy();
  if (_guide) _guide->Stop();
  if (std::exchange(_hasClosed, true)) return;
  if (_services) _services->MetagameAudio->SetMusicStateIfNeeded(MusicState::MainMenu);
  Closed();
}

core::Task<> TowerOfFortuneViewController::Begin() {
  if (!_memory.HasSeen(kTowerOfFortuneIntroVideo)) {
    TView().Content().GetObject().SetActive(false);  // the guide that follows begins with another floor
    _services->MetagameAudio->SetMusicState(MusicState::None);
    const auto intro =
        CreateVideoPlayerViewController(_services, {.FilePath = "tower", .FileName = "intro.mp4"});
    const core::Task<> shown = PresentUntilClosed(core::Ref<ViewController>(this), intro);
    co_await shown;
    _memory.MarkSeen(kTowerOfFortuneIntroVideo);
  }
  if (!View()) co_return;
  TView().Content().GetObject().SetActive(true);
  _services->MetagameAudio->SetMusicStateIfNeeded(MusicState::TowerOfFortune);
  if (!_memory.HasSeen(kTowerOfFortuneTutorial)) co_return StartTutorial();
  TView().AnimateFloorsIn();
  const core::Task<> opening = OpenFloor();
  co_await opening;
}

// Shows new players some floors first. Nothing in them is real.
void TowerOfFortuneViewController::StartTutorial() {
  const int32_t last = Tower().GetNumberOfFloors(), lucky = Tower().CalculateFirstJackpotLevel(),
                first = std::min(4, last);
  const float speed = TView().Speed();
  TView().BackButton().GetObject().SetActive(false);
  TView().SetSpeed(1);
  TView().UpdateFromProvider(Tower(), first);
  TView().AnimateFloorsIn();
  _guide = &StoryboardPresenter::Begin(_services, *this);
  const auto show = [&](int32_t floor, std::string_view key) {
    _guide
        ->ThenExecuteAndPause([this, floor, isShown = floor == first] {
          ShowFloor(isShown ? std::nullopt : std::optional(floor)).Then(this, [this](const core::Task<>&) {
            if (_guide) _guide->Run();
          });
        })
        .ThenShowMessage({.Text = Localizer::Localize(key, {floor}), .HidesOverlay = true});
  };
  show(first, "lucky_can_machine_tutorial_first_message");
  if (lucky > 0) show(lucky, "lucky_can_machine_tutorial_second_message");
  show(last, "lucky_can_machine_tutorial_third_message");
  _guide->ThenExecute([this, speed] {
    _memory.MarkSeen(kTowerOfFortuneTutorial);
    TView().BackButton().GetObject().SetActive(true);
    TView().SetSpeed(speed);
    TView().UpdateFromProvider(Tower());
    TView().AnimateFloorsIn();
    OpenFloor().Forget();
  });
  _guide->Run();
}

core::Task<> TowerOfFortuneViewController::ShowFloor(std::optional<int32_t> next) {
  if (next) {
    const core::Task<> climbing = TView().TransitionNextLevel(Tower(), next);
    co_await climbing;
  }
  const core::Task<> dealing = TView().PlayEntryAnimation(TowerOfFortuneCardsView::Cards);
  co_await dealing;
}

// Cards

core::Task<> TowerOfFortuneViewController::OpenFloor() {
  if (Tower().ReadyToEndTowerOfFortune()) co_return DisplayFinalFloorReached().Forget();
  const int cards = TowerOfFortuneCardsView::Cards - (Tower().IsFloorFirstTryUsed() ? 1 : 0);
  const core::Task<> dealing = TView().PlayEntryAnimation(cards);
  co_await dealing;
  if (Tower().IsOnContinueState()) co_return DisplayBomb().Forget();
  EnableCards();
}

void TowerOfFortuneViewController::EnableCards() {
  _isBusy = false;
  TView().Cards().ToggleCardInteractions(true);
}

void TowerOfFortuneViewController::OnCardClick(int card) {
  if (!std::exchange(_isBusy, true)) PickCard(card).Forget();
}

void TowerOfFortuneViewController::OnCardsOpened(const std::vector<TowerOfFortuneReward>& cards) {
  _services->Analytics->LuckyCanMachineCardClicked(Tower(), cards.front(), cards,
                                                   !Tower().IsFloorFirstTryUsed());
}

core::Task<> TowerOfFortuneViewController::PickCard(int card) {
  TowerOfFortuneView& view = TView();
  TowerOfFortuneCardsView& cards = view.Cards();
  cards.ToggleCardInteractions(false);
  _services->MetagameAudio->PlayTOFCardPicked();
  const core::Task<std::vector<TowerOfFortuneReward>> choosing = Tower().ChooseCard();
  const core::Task<> picking = cards.SelectCard(card);
  co_await picking;
  co_await choosing.Ended();
  if (!choosing.HasSucceeded()) {  // the request failed, or its answer can't be read
    if (_services && _services->RestartGame) _services->RestartGame();
    co_return choosing.Forget();
  }

  const std::vector<TowerOfFortuneReward> rewards = choosing.Get();
  const TowerOfFortuneReward& reward = rewards.front();
  cards.SetupRewards(_services, card, rewards);
  const core::Task<> revealing = cards.RevealReward(_services, card, reward, view.Speed());
  co_await revealing;
  if (reward.Id == TowerOfFortuneReward::kBomb) {
    const core::Task<> bursting = cards.DismissBomb(card, view.Speed());
    co_await bursting;
    co_return DisplayBomb().Forget();
  }
  const core::Task<> collecting =
      cards.CardToLootbox(card, view.LootBox().GetTransform().Position(), view.Speed());
  co_await collecting;
  view.LootBox().UpdateFromProvider(_services, Tower().GetPendingRewards());
  view.LootBox().AnimateShine();
  view.LootBox().AnimateRewardBounce(reward);
  if (!Tower().ReadyToEndTowerOfFortune()) {
    _services->Analytics->LuckyCanMachineLeveledUp(Tower());
    const core::Task<> climbing = view.TransitionNextLevel(Tower());
    co_await climbing;
  }
  const core::Task<> opening = OpenFloor();
  co_await opening;
}

// After a bomb

template <class Popup>
core::Task<TowerOfFortuneChoice> TowerOfFortuneViewController::Ask(Popup& view) {
  const auto popup = core::Make<TowerOfFortuneChoicePopupViewController<Popup>>(view);
  const core::Task<> closed = PresentUntilClosed(core::Ref<ViewController>(this), popup);
  if (Tower().IsOnContinueState()) _wallet->AddStaticOnView(view);  // the player may pay
  co_await closed;
  co_return popup->Choice();
}

// Asks until the player has paid or given up.
core::Task<> TowerOfFortuneViewController::DisplayBomb() {
  TowerOfFortuneChoice choice = TowerOfFortuneChoice::None;
  while (Tower().IsOnContinueState()) {
    if (!Tower().HasActiveInstance(_services->Clock->Now())) {  // the next tower lets the player go on
      const core::Task<> updating = Tower().Update(false);
      co_await updating.Ended();
      if (!View()) co_return;
      if (!Tower().IsOnContinueState()) break;
    }
    const bool isFirst = Tower().GetContinuesCount() == 0;
    const bool canWatch = isFirst && _services->Ads->CanContinueTowerOfFortuneWithAds();
    const bool isNew = choice != TowerOfFortuneChoice::ContinueWithAds;  // else the video has failed
    if (isFirst && isNew) _services->Ads->ReportRewardedButtonAnalytics("towerOfFortuneContinueVideoAds");
    if (canWatch && isNew) _services->Analytics->AdButtonImpression(kLocation, "ContinueTowerOfFortune");
    choice = co_await Ask(TowerOfFortuneBombPopupView::Create(Tower().GetContinueCost().Amount, canWatch));
    if (choice == TowerOfFortuneChoice::None) co_return;  // the screen has closed
    const core::Task<> answering = choice == TowerOfFortuneChoice::Continue          ? Continue()
                                   : choice == TowerOfFortuneChoice::ContinueWithAds ? ContinueWithAds()
                                                                                     : Leave();
    co_await answering;
    if (!View()) co_return;
  }
  EnableCards();
}

void TowerOfFortuneViewController::OnContinued(ContinueTowerOfFortuneStatus status,
                                               const metagame::TowerOfFortuneCurrency& cost,
                                               int32_t continues) {
  using enum ContinueTowerOfFortuneStatus;
  if (status == TowerOfFortuneContinuedWithSuccess)
    return _services->Analytics->LuckyCanMachineContinued(Tower(), cost, continues);
  ShowToast(_services, status == NoActiveInstance ? "event_ended" : "unknown_error");
}

core::Task<> TowerOfFortuneViewController::Continue() {
  const metagame::TowerOfFortuneCurrency cost = Tower().GetContinueCost();
  const int32_t continues = Tower().GetContinuesCount();
  const auto paying =
      Tower().ContinuePlaying(CreateTowerOfFortuneCharger(_services), _services->Clock->Now());
  const metagame::ContinueTowerOfFortuneResult paid = co_await paying;
  if (paid.Status != ContinueTowerOfFortuneStatus::CannotPayContinueCost)
    co_return OnContinued(paid.Status, cost, continues);
  const core::Task<bool> offering = OfferGems(this, _services, OfferFor(paid.Payment), _wallet);
  co_await offering;
}

core::Task<> TowerOfFortuneViewController::ContinueWithAds() {
  const metagame::TowerOfFortuneCurrency cost = Tower().GetContinueCost();
  const int32_t continues = Tower().GetContinuesCount();
  try {
    const core::Task<> watching = _services->Ads->ContinueTowerOfFortune();
    co_await watching;
    OnContinued(Tower().ContinuePlayingWithAds(_services->Clock->Now()), cost, continues);
  } catch (const liveops::AdFailure& error) {
    ShowToast(_services, error.what());
  }
}

// The end

void TowerOfFortuneViewController::Back() {
  if (!std::exchange(_isBusy, true)) LeaveOrStay().Forget();
}

core::Task<> TowerOfFortuneViewController::LeaveOrStay() {
  TView().Cards().ToggleCardInteractions(false);
  const core::Task<> leaving = Leave();
  co_await leaving;
  if (View() && Tower().HasStartedPlaying()) EnableCards();
}

core::Task<> TowerOfFortuneViewController::Leave() {
  const bool isLost = Tower().IsOnContinueState();
  const TowerOfFortuneChoice choice = co_await Ask(TowerOfFortuneGiveUpPopupView::Create(_services, Tower()));
  const core::Task<> answering = choice == TowerOfFortuneChoice::GiveUp ? GiveUp()
                                 : choice == TowerOfFortuneChoice::Continue && isLost
                                     ? Continue()
                                     : core::Task<>::Completed();
  co_await answering;
}

core::Task<> TowerOfFortuneViewController::DisplayFinalFloorReached() {
  const TowerOfFortuneChoice choice =
      co_await Ask(TowerOfFortuneFinalLevelReachedPopupView::Create(_services, Tower()));
  if (choice == TowerOfFortuneChoice::None) co_return;
  const core::Task<> ending = GiveUp();
  co_await ending;
}

core::Task<> TowerOfFortuneViewController::GiveUp() {
  const int32_t level = Tower().GetCurrentFloor().DisplayFloorNumber;
  const TowerOfFortuneProvider::Rewards rewards = Tower().GetPendingRewards();
  const bool hasWon = Tower().IsOnPlayingState();
  const core::Task<metagame::ClaimedReward> finishing =
      _services->Providers->FinishTowerOfFortune(_services->RewardClaimer);
  _won = co_await finishing;
  if (hasWon)  // reported only now, so that the balances include the loot
    _services->Analytics->LuckyCanMachineWon(Tower(), level, rewards);
  else
    _services->Analytics->LuckyCanMachineLost(Tower(), level, rewards);
  SelfDismiss();
}

void TowerOfFortuneViewController::OnInfoClick() {
  if (!_isBusy) PresentViewController(CreateTowerOfFortuneInfoPopupViewController());
}

std::shared_ptr<TowerOfFortuneViewController> CreateTowerOfFortuneViewController(const Services& services) {
  return MakeEventMenu<TowerOfFortuneViewController>(services);
}

}  // namespace ui
