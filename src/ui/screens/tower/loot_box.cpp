/*
 * Draws the box with the rewards collected so far in a run. Create builds the fixed parts once,
 * and UpdateFromProvider then fills the count and the scroller from amounts by id. It also keeps
 * the ids in the order shown, so that a later bounce can find the cell of a reward. The shine and
 * the bounce are timed with tweens tied to the widgets they move.
 */
#include "ui/screens/tower/loot_box.h"

#include "engine/core/tween.h"
#include "engine/ui/enclosures.h"
#include "metagame/model/rewards/reward_base.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/rewards_scroller.h"
#include "ui/screens/tower/reward_view.h"

namespace ui {

using metagame::TowerOfFortuneReward;
namespace RewardIds = metagame::RewardIds;

TowerOfFortuneLootBoxView& TowerOfFortuneLootBoxView::Create(theme::Parent parent) {
  constexpr float cell = 206;
  const Fill violet(theme::Rgb(0x8A5BFF), theme::Rgb(0x4A22B8));
  Image& panel = theme::CreatePanel(
      parent, Size, Surface(violet, 40).Border(8, theme::PaleGold).Base(10, theme::Rgb(0x2A0A66)));
  panel.GetObject().name = "LootBox";
  panel.takesTouches = false;
  auto& box = panel.GetObject().Add<TowerOfFortuneLootBoxView>();
  box._panel = &panel;
  box._title =
      &CreateLocalizedText(panel, "tower_of_fortune_your_loot", theme::Title(48).At(Align::Left).Capitals());
  theme::Pin(*box._title, {0, 1}, {248, -54}, {420, 70});
  Image& chip = theme::Pin(theme::CreatePanel(panel, {}, theme::Chip), {1, 1}, {-132, -54}, {208, 56});
  box._itemsCount = &theme::CreateText(chip, "", theme::Strong(core::Color::White, 34));
  box._itemsCount->GetRect().Fill(14, 0, 14, 0);

  RectTransform& row = RectTransform::Create("Rewards", &panel.GetTransform());
  row.Fill(18, 30, 18, 116);
  box._scroller = &RewardsScroller::Create(row, cell);
  box._empty =
      &CreateLocalizedText(row, "tower_of_fortune_empty_loot", theme::Strong(theme::Pale, 42).Wrapped());
  box._empty->GetRect().Fill(60, 0, 60, 0);

  Image& inside =
      theme::CreateStage(panel, Size, Surface(core::Color::Clear, 40).Border(8, core::Color::Clear));
  box._shine = &theme::CreatePanel(
      inside, {260, 900}, Surface({core::Color::White.WithAlpha(0), core::Color::White.WithAlpha(0.5f)}));
  box._shine->takesTouches = false;
  box._shine->SetEnabled(false);
  return box;
}

void TowerOfFortuneLootBoxView::SetupPremiumLayout() {
  const theme::Tone& gold = theme::Tone::Gold;
  _panel->surface.fill = {gold.dark, gold.foot};
  _title->look.fill = _itemsCount->look.fill = theme::PaleGold;
}

void TowerOfFortuneLootBoxView::UpdateFromProvider(
    const Services& services, const metagame::TowerOfFortunePlayerStatus::Amounts& accumulatedRewards) {
  const auto sorted = SortTowerRewards(services, accumulatedRewards);
  int64_t count = 0;
  // Rebuilt together with the scroller, because AnimateRewardBounce uses a position in this list
  // as the index of a cell.
  _rewards.clear();
  for (const auto& [id, amount] : sorted) {
    const bool isMoney = id == RewardIds::kSoftCurrencyRewardId || id == RewardIds::kHardCurrencyRewardId ||
                         id == TowerOfFortuneReward::kFallbackCurrency;
    // A heap of money counts as one item, other rewards by their amount: 500 coins and 3 tokens
    // make 4.
    count += isMoney ? 1 : amount;
    _rewards.push_back(id);
  }
  Localizer::ApplyLocalization(_itemsCount.Get(), count == 1 ? "items_amount_single" : "items_amount",
                               {count});
  _empty->GetObject().SetActive(sorted.empty());
  // The list may ask for cells later, so the function holds its own copies of the services and the
  // sorted rewards.
  _scroller->Setup(static_cast<int>(sorted.size()),
                   [services, sorted](core::Transform& holder, int index) -> core::Behaviour& {
                     const auto& [id, amount] = sorted[size_t(index)];
                     auto& view = TowerOfFortuneRewardView::Create(holder);
                     view.Setup(services, id, amount);
                     return view;
                   });
}

void TowerOfFortuneLootBoxView::AnimateShine() {
  constexpr float way = 700;
  _shine->SetEnabled(true);
  // Stops a sweep that is still running, so that two don't move the strip at once.
  core::Tween::KillAll(*_shine);
  const auto pass = [this](float progress) {
    _shine->GetTransform().SetLocalPosition({std::lerp(-way, way, progress), 0, 0});
  };
  // Puts the strip at -700 before the first step; at half progress it is at 0 and at the end at
  // 700.
  pass(0);
  core::Tween::Run(*_shine, 0.85f, pass).Eased(core::Ease::InOutCirc).OnEnd([this] {
    _shine->SetEnabled(false);
  });
}

void TowerOfFortuneLootBoxView::AnimateRewardBounce(const TowerOfFortuneReward& reward) {
  constexpr float jump = 1, rest = 0.5f;  // seconds
  // A fallback reward is listed under the currency's id rather than its own.
  const std::string_view id = reward.UseFallback ? TowerOfFortuneReward::kFallbackCurrency : reward.Id;
  const auto found = std::ranges::find(_rewards, id);
  RecyclingList& list = _scroller->GetScroll();
  const auto index = static_cast<int>(found - _rewards.begin());
  // Leaves the list alone if the reward isn't in it or its cell comes before the last visible one:
  // with 3 as the last, index 2 stays put and index 3 scrolls.
  if (found == _rewards.end() || index < list.LastVisible()) return;
  const core::Ref<RecyclingList> rewards = &list;
  list.Jump(index, {.listOffset = 1, .cellOffset = 1, .ease = core::Ease::InOutCirc, .seconds = jump},
            [rewards] {
              // The list may be gone by the time the jump ends.
              if (!rewards) return;
              // The empty tween is just a pause. With it the trip takes 1 second out, 0.5 at rest
              // and 1 back.
              core::Tween::Run(*rewards, rest, [](float) {}).OnEnd([rewards] {
                rewards->Jump(0, {.ease = core::Ease::InOutCirc, .seconds = jump});
              });
            });
}

}  // namespace ui
