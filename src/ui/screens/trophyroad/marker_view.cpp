#include "ui/screens/trophyroad/marker_view.h"

#include "engine/core/delay.h"
#include "engine/core/log.h"
#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "foundation/client/haptic_service.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/rewards/reward_config_retriever.h"
#include "metagame/shop/premium.h"
#include "ui/cards/widget_factory.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/trophyroad/social_bubble.h"

namespace ui {

using core::Color;
using core::Vector2;
using metagame::TrophyRoadMarkerState;

// Positions relative to the cell's lower left corner.
constexpr Vector2 kDisc{334, 30}, kCount{334, 102}, kButton{624, 175};

// Every cell

void TrophyRoadBaseMarkerView::Build(int32_t trophyCount) {
  _trophyCount = trophyCount;
  RectTransform& rect = theme::RectOf(*this);
  rect.Fill();
  _trophyRoadProgressBarView = &TrophyRoadProgressBarView::Create(rect);
  Canvas::ScreenChanged.Add<&TrophyRoadBaseMarkerView::FitToScreen>(this);
}

void TrophyRoadBaseMarkerView::SetProgressState(const TrophyRoadFrontCell& cell,
                                                const TrophyRoadPresentation& presentation) {
  _cell = cell;
  if (!_trophyRoadProgressBarView) return;
  _trophyRoadProgressBarView->SetProgress(
      presentation.LastProgressPresented ? cell.Completion : cell.LastCompletion,
      presentation.LastLifetimeProgressPresented ? cell.LifetimeCompletion : cell.LastLifetimeCompletion);
  if (cell.TargetCell && presentation.MotionPresented) TrophyBubble().SetValue(presentation.Trophies);
}

// On screens wider than a phone's, centres the way in the room beside the tour's narrow bar.
static float WayOffset() {
  constexpr float phone = 1125, bar = 252, middle = 554;  // `middle`: of the way with its buttons
  const float width = Canvas::ScreenSize().x;
  return std::clamp((width + bar) / 2 - middle, 0.f, std::max(0.f, width - phone));
}

void TrophyRoadBaseMarkerView::SetExpandOffset(bool expand) {
  // On a tablet, the way begins this far from the screen's right edge, where friends stand.
  constexpr float tablet = 1178;
  const float pushed = expand ? ExpandTourViewOffset : 0, left = std::max(pushed, WayOffset());
  const float right = std::min(pushed, left + tablet - Canvas::ScreenSize().x);
  theme::RectOf(*this).SetOffsets({left, 0}, {right, 0});
  _isExpanded = expand;
  if (_friends) _friends->GetObject().SetActive(!expand);
}

void TrophyRoadBaseMarkerView::SetFriendBubbles(const Services& services,
                                                const SocialBubblePerMarkerDTO& friends) {
  if (_friends) _friends->GetObject().Destroy();
  _friends = &RectTransform::Create("Friends", &GetTransform());
  _friends->Fill();
  _friends->GetObject().SetActive(!_isExpanded);
  const auto& steps = friends.SocialBubbleSubMarkerList;
  for (size_t i = 0; i < steps.size(); ++i) {
    if (steps[i].FriendInfos.empty()) continue;
    TrophyRoadSocialBubble& bubble = TrophyRoadSocialBubble::Create(*_friends, services, steps[i]);
    bubble.SetHeight(kDisc.y + _cell.Size / float(steps.size()) * float(i));
    bubble.Own(bubble.Pressed.Add([this] { FriendsPressed(); }));
  }
}

core::Task<> TrophyRoadBaseMarkerView::AnimateLifetimeProgressAsync(TrophyRoadAnimationSpeed speed,
                                                                    core::CancelToken cancel) {
  co_await AnimateUnlockAsync(speed, cancel);
  if (_cell.LifetimeCompletion == _cell.LastLifetimeCompletion) co_return;
  co_await _trophyRoadProgressBarView->AnimateLifetimeProgressBarAsync(
      _cell.LifetimeCompletion, _cell.Completion > _cell.LastCompletion, speed, cancel);
}

core::Task<> TrophyRoadBaseMarkerView::AnimateProgressAsync(TrophyRoadAnimationSpeed speed,
                                                            core::CancelToken cancel) {
  if (!HasProgressToShow()) co_return;
  co_await _trophyRoadProgressBarView->AnimateProgressBarAsync(_cell.Completion, _cell.LifetimeCompletion,
                                                               speed, cancel);
}

void TrophyRoadBaseMarkerView::AnimateTrophyTooltip(int32_t trophies) {
  TrophyBubble().AnimatePopUp(trophies);
}

TrophyRoadTrophyBubble& TrophyRoadBaseMarkerView::TrophyBubble() {
  if (!_trophyBubble) {
    _trophyBubble = &TrophyRoadTrophyBubble::Create(theme::RectOf(*this), _hasCrown ? "crown" : "trophy");
    _trophyBubble->HangAt(_cell.Completion, HasCardAt(_cell.Completion * _cell.Size));
  }
  return *_trophyBubble;
}

const RectTransform* TrophyRoadBaseMarkerView::BubbleOverBar() const {
  return _trophyBubble && HasCardAt(_cell.Completion * _cell.Size) ? &theme::RectOf(*_trophyBubble) : nullptr;
}

TrophyRoadBufferView& TrophyRoadBufferView::Create(core::Transform& cell, int32_t trophiesStart) {
  auto& view = RectTransform::Create("Buffer", &cell).GetObject().Add<TrophyRoadBufferView>();
  // Cells are animated in the order of their trophies: this one before the marker above it.
  view.Build(trophiesStart - 1);
  return view;
}

// Markers with a button

void TrophyRoadButtonView::Build(const Marker& marker, std::string name) {
  _marker = marker;
  TrophyRoadBaseMarkerView::Build(marker->TrophyCount);
  _panel = &theme::Pin(theme::CreatePanel(*this, Size), {0, 0}, kButton, Size);
  _panel->GetObject().name = std::move(name);
  _panel->GetObject().Add<AnimatedButton>().Clicked.Add<&TrophyRoadButtonView::OnButtonPress>(this);
  _disc = &theme::Pin(theme::CreatePanel(*this, {108, 108}), {0, 0}, kDisc, {108, 108});
  theme::CreateIcon(*_disc, "trophy", 66);
  Image& count = theme::Pin(theme::CreatePanel(*this, {}, theme::Chip), {0, 0}, kCount, {140, 52});
  theme::CreateText(count, FormatTrophies(marker->TrophyCount), theme::Strong(Color::White, 38));
  for (Image* image : {_disc.Get(), &count}) image->takesTouches = false;
}

bool TrophyRoadButtonView::HasCardAt(float height) const {
  constexpr float bubble = 46;
  return std::abs(height - kButton.y) < Size.y / 2 + bubble;
}

// Shows the state that the player saw last, until the change has been animated.
void TrophyRoadButtonView::Present() { Show(_marker->LastState); }

void TrophyRoadButtonView::Show(State state) {
  if (_fading) _fading->Complete();
  if (_state == state) return;
  _state = state;
  const MarkerStyle& style = MarkerStyle::Of(state, _marker->IsClaimableToPremium);
  _panel->surface = style.AsSurface();
  _disc->surface =
      Surface(state == State::Locked ? Fill(theme::Rgb(0x33456C)) : theme::Tone::Unique.Fill(), 54).Border(8);
  ShowState(state, style);
}

void TrophyRoadButtonView::ShowStateAgain() {
  if (_state != State::Undefined) ShowState(_state, MarkerStyle::Of(_state, _marker->IsClaimableToPremium));
}

void TrophyRoadButtonView::Follow() {
  if (_state != _marker->State && !_marker->StateDirty()) AnimateTo(_marker->State, 1);
}

void TrophyRoadButtonView::ShowCrown() {
  TrophyRoadBaseMarkerView::ShowCrown();
  theme::IconOf(*_disc).sprite = Sprites::Find("crown");
}

void TrophyRoadButtonView::AnimateTo(State state, float speed) {
  const State was = _state;
  const float seconds = 0.25f / speed;
  if (state == State::Claimed) _audio.PlayTooltipRetract();
  Show(state);
  MarkerStyle::Of(was, _marker->IsClaimableToPremium).Gradient.ApplyTo(*_panel);
  _fading = &MarkerStyle::Of(state, _marker->IsClaimableToPremium).Gradient.TweenToSequence(*_panel, seconds);
  MoveParts(was, state, seconds);
  core::Transform& panel = _panel->GetTransform();
  core::Sequence::Create(*_panel)
      .Append(core::TweenLocalScale(panel, core::Vector3::One * 1.08f, 0.12f / speed))
      .Append(core::TweenLocalScale(panel, core::Vector3::One, 0.3f / speed).Eased(core::Ease::OutBack));
}

core::Task<> TrophyRoadButtonView::AnimateUnlockAsync(TrophyRoadAnimationSpeed speed,
                                                      core::CancelToken cancel) {
  if (_state != State::Locked || _marker->State == State::Locked) co_return;
  _audio.PlayMilestoneReached();
  foundation::HapticService::PlayTrophyMilestone();
  AnimateTo(_marker->State, speed.Multiplier);
  co_await core::Delay(speed.Scale(UnlockSeconds()), cancel);
}

void TrophyRoadButtonView::OnButtonPress() {
  foundation::HapticService::PlayUiClick();
  if (_marker->State != State::Achieved || !CanBeClaimed()) return;
  _audio.PlayClaimReward();
  Clicked(_marker);
}

// Prizes

TrophyRoadClaimButtonView& TrophyRoadClaimButtonView::Create(core::Transform& cell, const Marker& marker,
                                                             const Services& services) {
  auto& view = RectTransform::Create("Marker" + std::to_string(marker->TrophyCount), &cell)
                   .GetObject()
                   .Add<TrophyRoadClaimButtonView>();
  view.Build(marker, "Claim");
  RectTransform& card = RectTransform::Create("Card", &view.Panel().GetTransform());
  view._card = &card.GetObject().Add<Group>();
  const Vector2 beside{98, 0};
  view._lockedIcon = &theme::Place(theme::CreateIcon(view.Panel(), "lock"), beside, {100, 100});
  view._claimedIcon = &theme::Place(theme::CreateIcon(view.Panel(), "check"), beside, {130, 130});
  theme::Lettering claim = theme::Caption(theme::Tone::Green, 56);
  claim.style.leastScale = 0.5f;
  view._buttonLabel = &theme::Place(theme::CreateText(view.Panel(), "", claim), beside, {190, 90});
  Localizer::ApplyLocalization(view._buttonLabel.Get(), ToUpper(Localizer::Localize("trophy_road_claim")));
  view.SetupPrize(services);
  if (marker->IsClaimableToPremium) {
    view._pass = services->Caches->PremiumCache;
    view.AddPassTag();
  }
  return view;
}

void TrophyRoadClaimButtonView::AddPassTag() {
  Image& tag = theme::CreateLabel(Panel(), "star", "", Surface(theme::Tone::Violet.Fill(), 30).Border(4));
  tag.GetObject().name = "PassTag";
  theme::Pin(tag, {1, 1}, {-10, -2}, {216, 60});
  tag.GetRect().SetPivot({1, 0.5f});
  tag.GetRect().FitContent(true, false);
  Localizer::ApplyLocalization(&theme::CaptionOf(tag), "pro_pass_button");
  _passTag = &tag;
  Own(_pass->AddCacheObserverCallback(
      [this](const metagame::IMetagamePremiumCacheReadonly&) { ShowStateAgain(); }, /*addOnly=*/true));
}

bool TrophyRoadClaimButtonView::CanBeClaimed() const { return !_pass || _pass->IsActive(); }

void TrophyRoadClaimButtonView::SetupPrize(const Services& services) {
  const auto prizes = GetMarker().Reward.GetRewardAndMaxAmountValuePairs();
  if (prizes.empty()) {
    logging::Error("Marker for trophies: {trophies} is missing prizes!", {GetMarker().TrophyCount});
    return;
  }
  const auto& [id, quantity] = prizes.front();
  try {
    SquareCardView& card = services->WidgetFactory->GetSquareRewardCard(*_card, id, quantity);
    theme::RectOf(card).Fill();
  } catch (const core::Error& error) {
    logging::Error("Failed to present trophy road reward card with ID: {id} ({error})", {id, error.what()});
  }
}

// An unclaimed prize is larger, a claimed one is tilted.
static const RectTarget& CardTarget(TrophyRoadMarkerState state) {
  static const RectTarget locked = RectTarget::Around({-111, 0}, {180, 180}),
                          achieved = RectTarget::Around({-111, 0}, {208, 208}),
                          claimed = RectTarget::Around({-111, 0}, {180, 180}, 5);
  return state == TrophyRoadMarkerState::Claimed    ? claimed
         : state == TrophyRoadMarkerState::Achieved ? achieved
                                                    : locked;
}

void TrophyRoadClaimButtonView::MoveParts(State from, State to, float seconds) {
  RectTransform& card = theme::RectOf(*_card);
  CardTarget(from).ApplyTo(card);
  DoTransform(card, CardTarget(to), seconds);
}

void TrophyRoadClaimButtonView::ShowState(State state, const MarkerStyle& style) {
  core::Tween::KillAll(theme::RectOf(*_card));
  CardTarget(state).ApplyTo(theme::RectOf(*_card));
  const bool isOpen = CanBeClaimed(), needsPass = state == State::Achieved && !isOpen;
  _card->alpha = state == State::Locked ? 0.8f : 1;
  _lockedIcon->GetObject().SetActive(state == State::Locked || needsPass);
  _buttonLabel->GetObject().SetActive(state == State::Achieved && isOpen);
  _claimedIcon->GetObject().SetActive(state == State::Claimed);
  _lockedIcon->color = _claimedIcon->color = style.Ink;
  if (_passTag) theme::IconOf(*_passTag).sprite = Sprites::Find(isOpen ? "star" : "gold_lock");
}

// Words

TrophyRoadMilestoneButtonView& TrophyRoadMilestoneButtonView::Create(core::Transform& cell,
                                                                     const Marker& marker) {
  auto& view = RectTransform::Create("Marker" + std::to_string(marker->TrophyCount), &cell)
                   .GetObject()
                   .Add<TrophyRoadMilestoneButtonView>();
  view.Build(marker, "Milestone");
  Image& panel = view.Panel();
  view._icon = &theme::Place(theme::CreateIcon(panel, marker->Icon), {-140, 8}, {140, 140});
  view._sign = &theme::Place(theme::CreateIcon(panel, "lock"), {-90, -62}, {64, 64});
  const auto words = [&](const std::string& key, const theme::Lettering& lettering, Vector2 at,
                         Vector2 size) {
    Text& text = theme::Place(theme::CreateText(panel, "", lettering), at, size);
    Localizer::ApplyLocalization(&text, key);
    return &text;
  };
  view._name = words(marker->Name, theme::Strong(Color::White, 40).Wrapped(), {68, 62}, {270, 92});
  view._text = words(marker->Text, theme::Plain(Color::White, 32).Wrapped(), {68, -46}, {270, 116});
  return view;
}

void TrophyRoadMilestoneButtonView::ShowState(State state, const MarkerStyle& style) {
  _icon->color.a = state == State::Locked ? 0.7f : 1;
  _sign->GetObject().SetActive(state != State::Achieved);
  _sign->sprite = Sprites::Find(state == State::Claimed ? "check" : "lock");
  _sign->color = style.Ink;
  const Color ink = state == State::Claimed ? theme::Ink : Color::White;
  _name->look.fill = _text->look.fill = ink;
}

}  // namespace ui
