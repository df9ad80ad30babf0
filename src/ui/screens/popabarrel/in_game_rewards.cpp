/*
 * Floats short messages over the screen during a match: a picture with a gain or a loss, or a line
 * of points. The controller keeps the running count of what was won and passes each event on to
 * the rewards view. That view owns a fixed pool of toasts. Gains and points wait in one queue that
 * a routine empties, while losses run in a routine of their own and draw on the same pool. A toast
 * is free while its object is inactive: Show takes it by activating it, and the end of its tween
 * gives it back.
 */
#include "ui/screens/popabarrel/in_game_rewards.h"

#include "engine/core/tween.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "metagame/model/minigames/minigame_progression.h"
#include "modes/pop_a_barrel/barrel_types.h"
#include "ui/kit/localization/localizer.h"
#include "ui/theme/widgets.h"

namespace ui {

using metagame::RewardKind;

// Cards show their rarity. Other rewards look as on their barrel.
static std::string_view PictureOf(RewardKind kind) {
  switch (kind) {
    case RewardKind::ItemCommon: return "common_card";
    case RewardKind::ItemRare: return "rare_card";
    case RewardKind::ItemEpic: return "epic_card";
    default: return modes::BarrelTypeOf(kind).Icon;
  }
}

PlayerInGameRewardView& PlayerInGameRewardView::Create(core::Transform& parent) {
  RectTransform& rect = RectTransform::Create("PlayerInGameRewardView", &parent);
  auto& view = rect.GetObject().Add<PlayerInGameRewardView>();
  view._group = &rect.GetObject().Add<Group>();
  view._group->takesTouches = false;
  view._label = &theme::CreatePanel(rect, {220, 84}, theme::HudChip);
  view._label->GetObject().Add<Row>(StackStyle{.spacing = 10, .padding = Padding::Sides(26, 0)});
  view._icon = &theme::CreateIcon(*view._label, "coins", 64);
  view._text = &theme::CreateText(*view._label, "", theme::Number(52));
  // Starts inactive, which is what marks the toast as free for FreeToast.
  rect.GetObject().SetActive(false);
  return view;
}

void PlayerInGameRewardView::GiveReward(RewardKind kind, int32_t quantity) {
  if (kind != RewardKind::None) Show(PictureOf(kind), "x" + std::to_string(quantity), true);
}
void PlayerInGameRewardView::LoseReward(RewardKind kind, int32_t quantity) {
  Show(PictureOf(kind), "-" + std::to_string(quantity), false);
}
void PlayerInGameRewardView::GiveXp(int32_t quantity) {
  Show("", Localizer::Localize("experience_points_label", {quantity}).Text, true);
}

void PlayerInGameRewardView::Show(std::string_view icon, const std::string& text, bool isGain) {
  // Progress runs from 0 to 1 over `seconds`. The scale grows from 0.4 to 1 by progress 0.12, so
  // at 0.06 it is 0.7. The alpha stays at 1 until progress 0.6 and then falls evenly, so at 0.8 it
  // is 0.5.
  constexpr float way = 190, seconds = 1.3f, fullUntil = 0.6f, grownAt = 0.12f;
  const theme::Tone& tone = isGain ? theme::Tone::Green : theme::Tone::Red;
  _label->surface = Surface(tone.Fill(), 40).Border(5, core::Color::White).Shadow(10, 6);
  _icon->GetObject().SetActive(!icon.empty());
  if (!icon.empty()) _icon->sprite = Sprites::Find(icon);
  theme::Dress(*_text, theme::Caption(tone, 52));
  _text->SetText(text);
  GetObject().SetActive(true);
  // Stops a tween still running on this toast, so that two moves can't drive it at once.
  core::Tween::KillAll(*this);
  const auto move = [this, way = isGain ? way : -way](float progress) {
    GetTransform().SetLocalPosition({0, way * progress, 0});
    GetTransform().SetLocalScale(core::Vector3::One * std::min(0.4f + 0.6f * progress / grownAt, 1.f));
    _group->alpha = core::Clamp01((1 - progress) / (1 - fullUntil));
  };
  // Puts the toast at its start at once. Otherwise it could be seen for a moment where its last
  // run ended, faded out and at the far end of its way.
  move(0);
  core::Tween::Run(*this, seconds, move).OnEnd([this] { GetObject().SetActive(false); });
}

PlayerInGameRewardsView& PlayerInGameRewardsView::Create(core::Transform& parent) {
  // A toast lasts 1.3 s and the queue starts one every 0.4 s, so gains alone keep up to four in
  // use. The rest leave room for losses shown at the same time.
  constexpr int toasts = 6;
  RectTransform& rect = RectTransform::Create("PlayerInGameRewardsView", &parent);
  auto& view = rect.GetObject().Add<PlayerInGameRewardsView>();
  for (int i = 0; i < toasts; ++i) view._toasts.push_back(&PlayerInGameRewardView::Create(rect));
  return view;
}

PlayerInGameRewardView* PlayerInGameRewardsView::FreeToast() const {
  const auto free = std::ranges::find_if(_toasts, [](const auto& toast) { return !toast->IsActive(); });
  return free == _toasts.end() ? nullptr : free->Get();
}

void PlayerInGameRewardsView::Enqueue(Command command) {
  _queue.push_back(command);
  // The flag lets only one ConsumeQueue run at a time. A command that comes while it runs just
  // waits in the queue.
  if (!std::exchange(_isShowing, true)) StartRoutine(ConsumeQueue());
}

core::Routine PlayerInGameRewardsView::ConsumeQueue() {
  constexpr double apart = 0.4;  // seconds
  while (!_queue.empty()) {
    const Command next = _queue.front();
    _queue.pop_front();
    PlayerInGameRewardView* const toast = FreeToast();
    // Drops the command. As nothing is awaited here, the commands behind it meet the same full
    // pool and are dropped in the same step.
    if (!toast) continue;
    next.Kind ? toast->GiveReward(*next.Kind, next.Quantity) : toast->GiveXp(next.Quantity);
    co_await core::Seconds(apart);
  }
  _isShowing = false;
}

void PlayerInGameRewardsView::LoseRewards(Quantities rewardsToLose) {
  // The routine takes the list by value, so it still has it after its first wait.
  StartRoutine(ShowLosses(std::move(rewardsToLose)));
}

core::Routine PlayerInGameRewardsView::ShowLosses(Quantities rewards) {
  constexpr double apart = 0.4;  // seconds
  for (const auto& [kind, quantity] : rewards)
    if (PlayerInGameRewardView* const toast = FreeToast()) {
      toast->LoseReward(kind, quantity);
      co_await core::Seconds(apart);
    }
}

PopABarrelPlayerBarrelRewardViewController::PopABarrelPlayerBarrelRewardViewController(
    core::Transform& screen, match::PopABarrelMissedRewardConfiguration missedRewards)
    : ViewControllerImplementation(PlayerInGameRewardsView::Create(screen), screen),
      _missedRewards(std::move(missedRewards)) {}

void PopABarrelPlayerBarrelRewardViewController::GiveXp(int32_t quantity) {
  if (View()) TView().GiveXp(quantity);
}

void PopABarrelPlayerBarrelRewardViewController::GiveReward(RewardKind kind, int32_t quantity) {
  // Counted even without a view, as LoseRewards works out its shares from these totals.
  _won[kind] += quantity;
  if (View()) TView().GiveReward(kind, quantity);
}

// Shows a loss only if the player keeps a part of that reward.
void PopABarrelPlayerBarrelRewardViewController::LoseRewards() {
  PlayerInGameRewardsView::Quantities lost;
  for (auto& [kind, count] : _won) {
    const int32_t share = _missedRewards.AmountLost(metagame::RewardKindToType(kind), count);
    // With 10 won and a share of 3, the count becomes 7 and "-3" is shown. With 1 won and a share
    // of 1, the count becomes 0 and no toast appears.
    count = std::max(count - share, 0);
    if (share >= 1 && count >= 1) lost.emplace_back(kind, share);
  }
  if (View()) TView().LoseRewards(std::move(lost));
}

}  // namespace ui
