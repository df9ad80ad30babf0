/*
 * Shows the steps of a rolling offer in a row, three at a time, and lets the player take them in
 * order. The controller keeps the current step in _current and the visible steps in _milestones by
 * their index, while the view keeps the same steps by their place in the row. A press on the
 * current step goes through Buy to an OfferPurchaseHandler. When that has shown all rewards,
 * Advance moves on, slides or marks the steps and plays the unlock, and only then can the player
 * buy again.
 */
#include "ui/screens/offers/rolling_offer_popup.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/numbers.h"
#include "engine/ui/enclosures.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/date_countdown.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/purchase_loading_modal.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/offers/offer_contents.h"
#include "ui/screens/offers/offer_details.h"
#include "ui/screens/offers/offer_words.h"
#include "ui/screens/offers/purchase_handler.h"
#include "ui/screens/offers/rolling_offer_assets.h"
#include "ui/screens/rewards/bag_content_view.h"
#include "ui/screens/shop/buy_button.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

using theme::Tone;

namespace {

constexpr int32_t kDisplayableMilestones = 3;
constexpr float kColumn = RollingOfferMilestoneView::Size.x + 20;
// PlayBuySuccessFx and the wait in RemoveFirst both use kBuySeconds, so a step is destroyed just
// as its animation ends.
constexpr float kBuySeconds = 0.58f, kSlideSeconds = 0.3f, kUnlockSeconds = 1.3f;
constexpr float kDelayBetweenMilestones = 0.25f;

core::Tween& Move(RectTransform& rect, core::Vector2 to, float seconds) {
  return core::TweenTo<core::Vector2>(
      rect, [&rect] { return rect.Offset(); }, [&rect](core::Vector2 offset) { rect.SetOffset(offset); }, to,
      seconds);
}

}  // namespace

// A step

RollingOfferMilestoneView& RollingOfferMilestoneView::Create(theme::Parent parent, int32_t number) {
  Image& border = theme::CreatePanel(parent, Size, Surface());
  border.GetObject().name = "RollingOfferMilestoneView";
  // PlayIntroFx and PlayBuySuccessFx fade the whole step through this group's alpha.
  border.GetObject().Add<Group>();
  auto& view = border.GetObject().Add<RollingOfferMilestoneView>();
  border.GetObject().Add<AnimatedButton>().Clicked.Add<&RollingOfferMilestoneView::Clicked>(&view);
  view._border = &border;
  view._background = &theme::CreatePanel(border, {}, Surface(theme::Night, 40));
  view._background->GetRect().Fill(8, 8, 8, 8);
  // The background covers almost the whole step, so touches must pass through it to the button on
  // the border.
  view._background->takesTouches = false;

  Text& step = theme::CreateText(border, std::to_string(number), theme::Title(64));
  theme::Pin(step, {0.5f, 1}, {0, -62}, {200, 76});
  view._contents = &theme::Pin(OfferContentsView::Create(border), {0.5f, 1}, {0, -425}, {287, 610});
  view._price = &theme::Pin(BuyButtonView::Create(border), {0.5f, 0}, {0, 88}, {287, 116});
  // A press on the price means the same as a press anywhere else on the step.
  view._price->Clicked.Add<&RollingOfferMilestoneView::Clicked>(&view);

  // Made after the contents and the price, so it dims them, but before the lock and the claimed
  // mark, which stay bright.
  view._shade = &theme::CreatePanel(border, {}, Surface(theme::Shade.WithAlpha(0.35f), 44));
  view._shade->GetRect().Fill();
  view._shade->takesTouches = false;
  view._lock = &theme::Pin(theme::CreateIcon(border, "lock"), {1, 1}, {-52, -62}, {60, 60});
  RectTransform& claimed = RectTransform::Create("Claimed", &border.GetTransform());
  claimed.Fill();
  theme::Pin(theme::CreateIcon(claimed, "done"), {0.5f, 1}, {0, -425}, {190, 190});
  theme::Pin(CreateLocalizedText(claimed, "rolling_offer_milestone_button_claimed", theme::Title(46)),
             {0.5f, 0}, {0, 88}, {290, 70});
  view._claimed = &claimed.GetObject();
  return view;
}

void RollingOfferMilestoneView::SetPrice(const metagame::BuyInfo& price, std::string_view iapPrice) {
  _price->SetupBuyInfo(price, iapPrice);
}

void RollingOfferMilestoneView::Customize(const OfferAssets& assets) {
  _background->surface.fill = Fill::Of(assets.OfferCustomization.Background);
  _contents->Customize(assets);
}

// Sets every part that depends on the state, so it can be called again at any time, as
// PlayUnlockFx and Advance do. The claimed label stands in the place of the price, so the price
// must be hidden when it appears.
void RollingOfferMilestoneView::SetState(MilestoneState state) {
  const bool isAvailable = state == MilestoneState::Available;
  _border->surface = Surface(isAvailable ? Tone::Gold.Fill() : Tone::Grey.Fill(), 44).Shadow(0, 12);
  if (isAvailable) _border->surface.Glow(36, Tone::Gold.light.WithAlpha(0.8f));
  theme::Dress(*_price, isAvailable ? theme::ButtonStyle::Green : theme::ButtonStyle::Grey);
  _price->GetObject().SetActive(state != MilestoneState::Claimed);
  _shade->GetObject().SetActive(!isAvailable);
  _lock->GetObject().SetActive(state == MilestoneState::Locked);
  _claimed->SetActive(state == MilestoneState::Claimed);
}

void RollingOfferMilestoneView::PlayIntroFx(float delay) {
  Group& group = *GetObject().Get<Group>();
  // Hidden at once and not after the delay; otherwise steps that wait for their turn would be seen
  // before they pop up.
  group.alpha = 0;
  GetTransform().SetLocalScale(core::Vector3::One * 0.7f);
  core::TweenTo(*this, group.alpha, 1, 0.15f).Delayed(delay);
  TweenLocalScale(GetTransform(), core::Vector3::One, 0.3f).Delayed(delay).Eased(core::Ease::OutBack);
}

void RollingOfferMilestoneView::PlayBuySuccessFx() {
  // The step swells for 0.4 of the time, about 0.23 s, then shrinks and fades together for the
  // other 0.35 s. Join is what runs the fade alongside the shrinking.
  core::Sequence::Create(*this)
      .Append(TweenLocalScale(GetTransform(), core::Vector3::One * 1.06f, kBuySeconds * 0.4f))
      .Append(TweenLocalScale(GetTransform(), core::Vector3::One * 0.5f, kBuySeconds * 0.6f)
                  .Eased(core::Ease::InBack))
      .Join(core::TweenTo(*this, GetObject().Get<Group>()->alpha, 0, kBuySeconds * 0.6f));
}

void RollingOfferMilestoneView::PlayUnlockFx(std::function<void()> done) {
  core::Transform& lock = _lock->GetTransform();
  core::Sequence::Create(*this)
      .Append(TweenLocalScale(lock, core::Vector3::One * 1.5f, kUnlockSeconds * 0.3f))
      .Append(TweenLocalScale(lock, core::Vector3::Zero, kUnlockSeconds * 0.3f).Eased(core::Ease::InBack))
      .Call([this] {
        // Switches the look while the lock has shrunk to nothing. SetState hides the lock, so its
        // scale can then be put back unseen.
        SetState(MilestoneState::Available);
        _lock->GetTransform().SetLocalScale(core::Vector3::One);
      })
      .Append(TweenLocalScale(GetTransform(), core::Vector3::One * 1.05f, kUnlockSeconds * 0.2f))
      .Append(TweenLocalScale(GetTransform(), core::Vector3::One, kUnlockSeconds * 0.2f))
      .Call(std::move(done));
}

void RollingOfferMilestoneView::PlayLockedFx() {
  core::Transform& lock = _lock->GetTransform();
  // Another press starts the shake afresh instead of adding a second one that would fight over the
  // same rotation.
  core::Tween::KillAll(lock);
  core::Tween::Run(lock, 0.4f, [&lock](float progress) {
    // Two full swings that die down. At progress 0.125 the lock leans by 25 * 1 * 0.875, about 22
    // degrees; at 0.625 by only about 9. The factor (1 - progress) brings it to exactly 0 at the
    // end, so it stays upright.
    lock.SetLocalRotation(
        core::Quaternion::Euler({0, 0, 25 * std::sin(progress * 4 * core::kPi) * (1 - progress)}));
  }).Eased(core::Ease::Linear);
}

// The view

RollingOfferPopupView& RollingOfferPopupView::Create() {
  constexpr float above = 250;  // room for the heading
  auto& view = PopupView::Create<RollingOfferPopupView>("RollingOfferPopupView", "",
                                                        above + RollingOfferMilestoneView::Size.y);
  // Three columns with the gap after the last one taken off.
  view.Panel().SetSize({3 * kColumn - 20, above + RollingOfferMilestoneView::Size.y});
  // Hides the panel's own picture, so the steps stand free. CreateGoldenPopupView puts its own
  // ground there.
  view.Panel().GetObject().Get<Image>()->SetEnabled(false);
  view._heading = &theme::Pin(theme::CreateTitle(view.Panel(), "", 88), {0.5f, 1}, {0, -64}, {840, 110});
  DateCountdown& countdown = DateCountdown::Create(view.Panel(), 46);
  theme::RectOf(countdown).SetAnchors({0.5f, 1}, {0.5f, 1});
  theme::RectOf(countdown).SetOffset({0, -164});
  countdown.SetLabel(Localizer::Localize("shop_arena_offer_timer"));
  view._countdown = &countdown;
  view._columns = &RectTransform::Create("Milestones", &view.Panel());
  view._columns->SetAnchors({0, 0}, {1, 0});
  view._columns->SetOffsets({0, 0}, {0, RollingOfferMilestoneView::Size.y});
  view._loading = &PurchaseLoadingModal::Create(*view._columns);
  return view;
}

// Offset from the middle column: columns 0, 1 and 2 are at -kColumn, 0 and kColumn. Column 3 is at
// 2 * kColumn, where a new step waits until RemoveFirst slides it in.
float RollingOfferPopupView::PlaceOf(size_t column) { return (float(column) - 1) * kColumn; }

void RollingOfferPopupView::SetHeading(const LocalizedString& title) {
  Localizer::ApplyLocalization(_heading.Get(), title);
}
void RollingOfferPopupView::SetRemainingTime(int64_t seconds) { _countdown->SetRemainingTime(seconds); }
void RollingOfferPopupView::SetLoading(bool isLoading) {
  // The modal was created before any step, so it has to be moved to the end to cover them.
  _loading->GetTransform().SetAsLast();
  _loading->SetActive(isLoading);
}

RollingOfferMilestoneView& RollingOfferPopupView::AddMilestone(int32_t number) {
  auto& milestone = RollingOfferMilestoneView::Create(*_columns, number);
  // The place follows from the number of steps already in the row, so steps must be added from
  // left to right.
  theme::RectOf(milestone).SetOffset({PlaceOf(_milestones.size()), 0});
  _milestones.emplace_back(&milestone);
  return milestone;
}

// Moves the row by half of the missing width. Two steps sit at -kColumn and 0, and half a column
// to the right centres them. It adds to the present offset, so call it only once.
void RollingOfferPopupView::Center(int32_t milestones) {
  const float rest = float(kDisplayableMilestones - milestones) * kColumn / 2;
  _columns->SetOffset(_columns->Offset() + core::Vector2{rest, 0});
}

// Needs at least one step in the row. `then` runs after the first step has vanished and the others
// have moved up, 0.88 s in all.
void RollingOfferPopupView::RemoveFirst(std::function<void()> then) {
  const core::Ref<RollingOfferMilestoneView> first = _milestones.front();
  first->PlayBuySuccessFx();
  core::Sequence::Create(*this)
      .Wait(kBuySeconds)
      .Call([this, first] {
        first->GetObject().Destroy();
        // Must come before the loop, which counts places anew: the old column 1 becomes column 0
        // and slides from 0 to -kColumn.
        _milestones.erase(_milestones.begin());
        for (size_t column = 0; column < _milestones.size(); ++column)
          Move(theme::RectOf(*_milestones[column]), {PlaceOf(column), 0}, kSlideSeconds)
              .Eased(core::Ease::OutBack, 0.8f);
      })
      .Wait(kSlideSeconds)
      .Call(std::move(then));
}

// The controller

// Shows the steps on a golden panel.
static RollingOfferPopupView& CreateGoldenPopupView() {
  RollingOfferPopupView& view = RollingOfferPopupView::Create();
  Image& ground =
      theme::CreatePanel(view.Panel(), {}, Surface(Tone::Gold.Fill(), 60).Border(8).Shadow(40, 24));
  ground.GetObject().name = "GoldenGround";
  constexpr float around = 28;
  // Negative margins let the ground reach 28 beyond the panel on each side.
  ground.GetRect().Fill(-around, -around, -around, -around);
  // The heading, the countdown and the row exist already, so the ground has to go behind them.
  ground.GetTransform().SetAsFirst();
  Image& underTime = theme::CreatePanel(ground, {}, Surface(theme::Night.WithAlpha(0.7f), 33));
  // The top of the ground is 28 above that of the panel, so the strip needs 28 more to end up at
  // the countdown's height of -164.
  theme::Pin(underTime, {0.5f, 1}, {0, -164 - around}, {560, 66}).takesTouches = false;
  return view;
}

// Creates the popup that the offer's theme names.
static RollingOfferPopupView& CreatePopupView(const Services& services, const metagame::RollingOffer& offer) {
  static constexpr std::pair<std::string_view, RollingOfferPopupView& (*)()> popups[] = {
      {"golden", CreateGoldenPopupView}};
  // The controller's own _assets doesn't exist yet, because this runs while its base class is
  // being constructed.
  const auto assets = core::Make<RollingOfferAssetsFactory>(services->AssetBundleLibrary);
  const metagame::Asset& theme = offer.Metadata.Customization.Asset;
  const std::string name = assets->GetTheme(theme).PopupView;
  for (const auto& [known, create] : popups)
    if (known == name) return create();
  // An empty name is the normal case and isn't reported.
  if (!name.empty())
    RollingOfferAssetsFactory::ReportOnce("Rolling offer theme '" + theme.Name +
                                          "' names a popup that there isn't: " + name);
  return RollingOfferPopupView::Create();
}

// The base class is constructed first, so CreatePopupView reads `offer` before it is moved into
// _offer. _current has to be read from _offer, not from the emptied parameter.
RollingOfferPopupViewController::RollingOfferPopupViewController(
    const Services& services, std::shared_ptr<metagame::RollingOffer> offer,
    std::shared_ptr<IWalletViewController> wallet, std::string location)
    : PopupViewController(CreatePopupView(services, *offer)),
      _services(services),
      _offer(std::move(offer)),
      _wallet(std::move(wallet)),
      _location(std::move(location)),
      _assets(core::Make<RollingOfferAssetsFactory>(services->AssetBundleLibrary)),
      _details(core::Make<OfferDetails>(services, *this)),
      _current(_offer->PurchaseCount()) {
  const std::string title = _assets->GetTheme(_offer->Metadata.Customization.Asset).HomeTitleKey;
  TView().SetHeading(title.empty() ? Localized(_offer->Metadata.HomeTitle) : Localizer::Localize(title));
  // Begins with the first step that the player hasn't taken, but shows the last three if fewer are left.
  const int32_t first = std::max(0, std::min(_current, Count() - kDisplayableMilestones));
  for (int32_t i = first; i < std::min(Count(), first + kDisplayableMilestones); ++i) AddMilestone(i);
  if (Count() < kDisplayableMilestones) TView().Center(Count());
  TView().Updated.Add<&RollingOfferPopupViewController::OnUpdate>(this);
  // Fills in the countdown now, without waiting for the first update.
  OnUpdate();
}

// `index` counts from 0, while the player sees numbers from 1. The state depends on _current, so
// Advance must raise that before it adds a step.
void RollingOfferPopupViewController::AddMilestone(int32_t index) {
  const metagame::Offer& offer = _offer->Milestones[size_t(index)];
  RollingOfferMilestoneView& view = TView().AddMilestone(index + 1);
  view.Contents().Setup(_services, OfferContents(_services, offer, false, /*isInChainPopup=*/true));
  view.Own(view.Contents().InfoClicked.Add(
      [self = core::Ref<RollingOfferPopupViewController>(this), index](const std::string& id) {
        if (self) self->Explain(index, id);
      }));
  view.SetPrice(offer.Pack->BuyInfo, PriceOf(_services, offer.Pack->BuyInfo));
  view.SetState(index < _current    ? MilestoneState::Claimed
                : index == _current ? MilestoneState::Available
                                    : MilestoneState::Locked);
  const OfferAssetsPromise look =
      LoadOfferAssets(_services, _assets->GetCustomizationFor(_offer->Metadata.Customization.Asset, index));
  const core::Ref<RollingOfferMilestoneView> milestone(&view);
  // The look may arrive after RemoveFirst has destroyed the step, hence the check. If nothing
  // could be loaded, the step gets a default OfferAssets.
  _customizing.push_back(look->ApplyToCallback([milestone](const auto& assets) {
    if (milestone) milestone->Customize(assets ? *assets : OfferAssets());
  }));
  view.Own(view.Clicked.Add([self = core::Ref<RollingOfferPopupViewController>(this), index] {
    if (self) self->Press(index);
  }));
  _milestones[index] = milestone;
}

// Bags open a popup with their contents, and everything else goes to OfferDetails. If the bag
// can't be described, nothing opens.
void RollingOfferPopupViewController::Explain(int32_t index, const std::string& id) {
  const metagame::PackReward& reward = _offer->Milestones[size_t(index)].Reward();
  if (!reward.Chests.contains(id)) return _details->Explain(id);
  if (const auto bag = DescribeBag(_services, id, reward.ChestsTourId()))
    PresentViewController(CreateRankingBagPopupController(_services, *bag, _wallet));
}

void RollingOfferPopupViewController::Present() {
  _wallet->AddStaticOnView(TView());
  PopupViewController::Present();
  // What follows happens only the first time, so presenting again neither replays the intro nor
  // overwrites _musicBefore with the shop's music.
  if (std::exchange(_isShown, true)) return;
  _musicBefore = _services->MetagameAudio->GetMusicState();
  _services->MetagameAudio->SetMusicState(MusicState::Shop);
  _services->Analytics->RollingOfferPopupShown(SummaryOf(_services, *_offer), _location);
  _services->Caches->RollingOfferCache->MarkSeen(_offer->Id);
  _sounds.PlayPopupOpen();
  // Three steps get delays of 0, 0.25 and 0.5 s. The sequence waits just as long as the intro, so
  // each sound falls together with its step.
  float delay = 0;
  for (const auto& [index, milestone] : _milestones) {
    milestone->PlayIntroFx(delay);
    core::Sequence::Create(*milestone)
        .Wait(delay)
        .Call([self = core::Ref<RollingOfferPopupViewController>(this)] {
          if (self) self->_sounds.PlayMilestoneIntro();
        });
    delay += kDelayBetweenMilestones;
  }
  ReportCurrent();
}

void RollingOfferPopupViewController::Destroy() {
  // Undoes only what Present did, and only once: a popup that was never shown leaves the music
  // alone and reports no closing.
  if (std::exchange(_isShown, false)) {
    _services->MetagameAudio->SetMusicState(_musicBefore);
    _services->Analytics->RollingOfferPopupClosed(SummaryOf(_services, *_offer), _location);
  }
  PopupViewController::Destroy();
}

void RollingOfferPopupViewController::OnUpdate() {
  TView().SetRemainingTime(_offer->RemainingTime(*_services->Clock));
}

// Keeps the impression's id for Buy, which passes it to the purchase. Once all steps are taken,
// _current equals Count() and there is nothing to report.
void RollingOfferPopupViewController::ReportCurrent() {
  if (_current < Count())
    _impressionId =
        _services->Analytics->RollingOfferMilestoneAvailable(_offer->Milestones[size_t(_current)], _location);
}

void RollingOfferPopupViewController::Press(int32_t index) {
  if (index == _current && !_isAdvancing) return Buy();
  // Claimed steps ignore presses. So does the current one while _isAdvancing is set, because its
  // unlock is still to come or playing.
  if (index <= _current) return;
  ShowToast(_services, "rolling_offer_milestone_locked");
  _sounds.PlayMilestoneFail();
  _milestones[index]->PlayLockedFx();
}

void RollingOfferPopupViewController::Buy() {
  // The handler is kept until Advance, so after a failed or cancelled purchase the next press
  // tries again with the same one. Presses during a purchase are ignored by RequestPurchase.
  if (!_purchase) {
    // Points to the step but shares ownership of the whole rolling offer, so the step stays valid
    // as long as the handler holds it.
    const std::shared_ptr<const metagame::Offer> milestone(_offer, &_offer->Milestones[size_t(_current)]);
    // _current counts from 0 and OfferMilestone::Number from 1, hence the + 1.
    const auto purchase = std::make_shared<OfferPurchaseHandler>(_services, milestone, _location,
                                                                 catalog::ImpressionKind::POPUP,
                                                                 OfferMilestone{_offer, _current + 1});
    purchase->SetImpressionId(_impressionId);
    const core::Vector3 position = _milestones[_current]->GetTransform().Position();
    purchase->Bind(*this, _wallet, {position.x, position.y});
    purchase->Requested.Add<&RollingOfferPopupViewController::ShowLoading>(this);
    purchase->Failed.Add<&RollingOfferPopupViewController::HideLoading>(this);
    purchase->FinishedPresenting.Add<&RollingOfferPopupViewController::Advance>(this);
    purchase->Resync.Add<&RollingOfferPopupViewController::Resync>(this);
    _buying = purchase->Succeeded.Add([this](const BasicPurchaseHandler::Purchase&) { HideLoading(); });
    _purchase = purchase;
  }
  _purchase->RequestPurchase();
}

void RollingOfferPopupViewController::Resync() {
  if (_services->RestartGame) _services->RestartGame();
}

// Runs when all rewards of the current step have been seen. Dropping _purchase makes the next Buy
// create a handler for the new step, and _isAdvancing blocks presses on it until its unlock has
// played.
void RollingOfferPopupViewController::Advance() {
  if (!View()) return;  // the popup was closed before all rewards had been seen
  const int32_t taken = _current++;
  _purchase = nullptr;
  _isAdvancing = true;
  _sounds.PlayMilestoneBuy();
  const auto unlock = [self = core::Ref<RollingOfferPopupViewController>(this)] {
    if (!self) return;
    const auto next = self->_milestones.find(self->_current);
    // After the last step there is nothing to unlock. _isAdvancing then stays set, which doesn't
    // matter, as no step has the index Count().
    if (next == self->_milestones.end()) return;
    self->_sounds.PlayMilestoneUnlock();
    next->second->PlayUnlockFx([self] {
      if (!self) return;
      self->_isAdvancing = false;
      self->ReportCurrent();
    });
  };
  // With 10 steps, taking steps 0 to 6 brings in steps 3 to 9. From step 7 on the last three stay
  // where they are, and the taken one is marked instead. The new step is added before RemoveFirst,
  // so that it slides in with the others.
  if (taken < Count() - kDisplayableMilestones) {
    AddMilestone(taken + kDisplayableMilestones);
    _milestones.erase(taken);
    TView().RemoveFirst(unlock);
  } else {
    _milestones[taken]->SetState(MilestoneState::Claimed);
    unlock();
  }
}

std::shared_ptr<RollingOfferPopupViewController> CreateRollingOfferViewController(
    const Services& services, std::shared_ptr<metagame::RollingOffer> offer,
    std::shared_ptr<IWalletViewController> wallet, std::string location) {
  return core::Make<RollingOfferPopupViewController>(services, std::move(offer), std::move(wallet),
                                                     std::move(location));
}

// Segmentation points into `offer`, so the summary must not outlive it. The remaining time is that
// of the call.
analytics::OfferSummary SummaryOf(const Services& services, const metagame::RollingOffer& offer) {
  return {.Id = offer.Id,
          .TemplateId = offer.Metadata.TemplateId,
          .Name = offer.Metadata.HomeTitle.Key,
          .ContentType = core::Name(offer.Metadata.Customization.ContentType),
          .PurchaseLimit = offer.PurchaseLimit(),
          .PurchaseNumber = offer.PurchaseCount(),
          .SecondsRemaining = offer.RemainingTime(*services->Clock),
          .Segmentation = &offer.Metadata.Segmentation};
}

}  // namespace ui
