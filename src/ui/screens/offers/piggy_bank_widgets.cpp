/*
 * Draws the parts that the piggy bank's screens share: a progress bar, the pig with its level, and
 * a grid of rewards. Each `Create` makes an unfilled widget, and a later call fills it from the
 * bank's cache and from a `PiggyBankAssets` record, whose icons and gradients depend on the bank's
 * state. The rewards grid first chooses which rewards get a cell, then builds the cells, then
 * writes the amounts. After that, `ShowMaxRewards` can switch the amounts between current and
 * maximum without rebuilding anything, because the chosen indices are kept.
 */
#include "ui/screens/offers/piggy_bank_widgets.h"

#include "assets/factories/item_assets_factory.h"
#include "engine/core/fields.h"
#include "engine/core/format.h"
#include "engine/core/tween.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "ui/cards/reward_cards.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"

// The strings are the keys of the record that `PiggyBankAssets::Load` reads. Only
// `ShopSectionTitleBackgroundColor` is marked optional, and the struct gives it a default
// gradient.
FIELDS(ui::PiggyBankAssets::StateAssets, {"Icon", &R::Icon}, {"Background", &R::Background},
       {"ProgressBarFill", &R::ProgressBarFill}, {"ProgressBarOuterFill", &R::ProgressBarOuterFill},
       {"ProgressBarOutermostFill", &R::ProgressBarOutermostFill})
FIELDS(ui::PiggyBankAssets::RewardAssets, {"Type", &R::Type}, {"TitleKey", &R::TitleKey}, {"Icon", &R::Icon})
FIELDS(ui::PiggyBankAssets, {"EmptyState", &R::EmptyState}, {"PartiallyFullState", &R::PartiallyFullState},
       {"FullState", &R::FullState}, {"SummaryAssets", &R::SummaryAssets},
       {"ShopSectionTitleBackgroundColor", &R::ShopSectionTitleBackgroundColor, json::Optional})

namespace ui {

using metagame::PiggyBankReward, metagame::PiggyBankRewardType, metagame::PiggyBankState;

// Assets

std::shared_ptr<const PiggyBankAssets> PiggyBankAssets::Load(const Services& services) {
  return services->AssetBundleLibrary->BundleViewObjects()->LoadAsset<PiggyBankAssets>("PiggyBankAssets");
}

// A state other than `Empty` and `PartiallyFull` gets the assets of a full bank.
const PiggyBankAssets::StateAssets& PiggyBankAssets::GetAssets(PiggyBankState state) const {
  if (state == PiggyBankState::Empty) return EmptyState;
  return state == PiggyBankState::PartiallyFull ? PartiallyFullState : FullState;
}

// Progress

ProgressBarView& ProgressBarView::Create(theme::Parent parent, core::Vector2 size) {
  Bar& bar = theme::CreateProgressBar(parent, theme::Tone::Gold);
  theme::Place(bar, {}, size);
  auto& view = bar.GetObject().Add<ProgressBarView>();
  view._fill = &bar;
  view._percentage = &theme::CreateText(bar, "", theme::Number(size.y * 0.8f));
  return view;
}

void ProgressBarView::SetPercentage(int32_t percentage) {
  // The cast comes before the division, as 45 / 100 in whole numbers would give 0 instead of 0.45.
  // The text switches to the word for "full" from 100 on, so 99 still reads as a percentage.
  _fill->value = float(percentage) / 100;
  Localizer::ApplyLocalization(_percentage.Get(), percentage > 99
                                                      ? ToUpper(Localizer::Localize("full"))
                                                      : Localizer::Localize("percentage", {percentage}));
}

void ProgressBarView::Customize(const PiggyBankAssets::StateAssets& assets) {
  _fill->track.fill = Fill::Of(assets.ProgressBarOuterFill);
  // The border takes a single colour, so the gradient is sampled at its middle.
  _fill->track.Border(_fill->inset, assets.ProgressBarOutermostFill.Evaluate(0.5f));
  _fill->filling.fill = Fill::Of(assets.ProgressBarFill);
  _fill->full.reset();  // PiggyBankAssets::FullState has colours of its own
}

// The bank

PiggyBankMiniatureView& PiggyBankMiniatureView::Create(theme::Parent parent, core::Vector2 size) {
  RectTransform& rect = RectTransform::Create("PiggyBankMiniatureView", &parent.transform);
  rect.SetSize(size);
  auto& view = rect.GetObject().Add<PiggyBankMiniatureView>();
  // Splits the height into a text band on top, the pig, and the bar at the bottom. A height of 340
  // gives 54.4, 244.8 and 40.8, which puts the pig's centre 176.8 below the top. The pig and the
  // glow are drawn larger than their band, at 1.1 and 1.5 times its height, so they reach into the
  // neighbouring bands.
  const float bar = size.y * 0.12f, text = size.y * 0.16f, pig = size.y - bar - text;
  theme::Pin(theme::CreateIcon(rect, "glow"), {0.5f, 1}, {0, -text - pig / 2}, {pig * 1.5f, pig * 1.5f});
  view._piggyBankImage = &theme::Pin(theme::CreateIcon(rect, "piggy_bank"), {0.5f, 1}, {0, -text - pig / 2},
                                     {pig * 1.1f, pig * 1.1f});
  view._level = &theme::Pin(theme::CreateText(rect, "", theme::Title(text * 0.8f)), {0.5f, 1}, {0, -text / 2},
                            {size.x, text});
  view._progressBar =
      &theme::Pin(ProgressBarView::Create(rect, {size.x, bar}), {0.5f, 0}, {0, bar / 2}, {size.x, bar});
  return view;
}

void PiggyBankMiniatureView::Setup(const metagame::MetagamePiggyBankCache& bank,
                                   const PiggyBankAssets& assets) {
  const PiggyBankAssets::StateAssets& state = assets.GetAssets(bank.GetState());
  _piggyBankImage->sprite = Sprites::Find(state.Icon);
  _progressBar->Customize(state);
  Localizer::ApplyLocalization(_level.Get(),
                               ToUpper(Localizer::Localize("level_label", {bank.Current().Level})));
  _progressBar->SetPercentage(bank.GetPercentageFull());
}

// Squashes the pig, stretches it, and lets it spring back to its normal scale, then rests. One
// round lasts 0.15 + 0.15 + 0.4 + 1.2 = 1.9 seconds and repeats without end, so start it once for
// each view.
void PiggyBankMiniatureView::Jump() {
  core::Transform& pig = _piggyBankImage->GetTransform();
  core::Sequence::Create(*this)
      .Append(TweenLocalScale(pig, {1.12f, 0.9f, 1}, 0.15f))
      .Append(TweenLocalScale(pig, {0.94f, 1.1f, 1}, 0.15f))
      .Append(TweenLocalScale(pig, core::Vector3::One, 0.4f).Eased(core::Ease::OutElastic))
      .Wait(1.2)
      .Looped(-1);
}

// Rewards

PiggyBankRewardsSummaryView& PiggyBankRewardsSummaryView::Create(theme::Parent parent, core::Vector2 cell,
                                                                 bool showTitles) {
  RectTransform& rect = RectTransform::Create("PiggyBankRewardsSummaryView", &parent.transform);
  auto& view = rect.GetObject().Add<PiggyBankRewardsSummaryView>();
  // With the pivot at the top centre, the grid grows downwards and evenly to both sides when
  // `Setup` gives it its size.
  rect.SetPivot({0.5f, 1});
  view._cell = cell;
  view._showTitles = showTitles;
  return view;
}

// Each entry in `types` takes at most one reward: the first of that type with a positive amount
// that has no cell yet. A type listed twice can therefore take two different rewards. Indices are
// added to those already in `_rewards`, so several calls build up one selection, and `mostCells`
// limits the total rather than this call's share.
void PiggyBankRewardsSummaryView::Choose(const std::vector<PiggyBankReward>& rewards,
                                         std::span<const std::string_view> types, size_t mostCells) {
  for (const std::string_view type : types)
    for (size_t i = 0; i < rewards.size() && _rewards.size() < mostCells; ++i)
      if (rewards[i].Type == type && rewards[i].Amount > 0 && !std::ranges::count(_rewards, i)) {
        _rewards.push_back(i);
        break;
      }
}

void PiggyBankRewardsSummaryView::Setup(const Services& services, const PiggyBankAssets& assets,
                                        size_t mostCells, bool isPreview) {
  // String is listed twice, as two kinds of strings may show.
  using Type = PiggyBankRewardType;
  static constexpr std::string_view FullLayoutPriority[] = {
      Type::CharacterCard, Type::EpicCard, Type::String, Type::RareCard,
      Type::CommonCard,    Type::String,   Type::Soft,   Type::Hard};
  static constexpr std::string_view NotFullLayoutPriority[] = {
      Type::String,   Type::CharacterCard, Type::EpicCard, Type::String,
      Type::RareCard, Type::CommonCard,    Type::Soft,     Type::Hard};
  static constexpr std::string_view Gems[] = {Type::Hard};
  const metagame::MetagamePiggyBankCache& bank = *services->Caches->PiggyBankCache;
  const std::vector<PiggyBankReward>& rewards = bank.GetMaxRewards();
  // Keeps one cell free for gems, so `mostCells` must be at least 1. Take three cells and the
  // rewards Soft, Hard, CommonCard, String, EpicCard: the first pass picks indices 3 and 4, the
  // second adds the gems at 1, and the pass below finds no room.
  if (isPreview) {
    Choose(rewards, NotFullLayoutPriority, mostCells - 1);
    Choose(rewards, Gems, mostCells);
  }
  // For a preview this only fills cells that are still free, for example the one kept for gems
  // when the bank has none.
  Choose(rewards, isPreview ? NotFullLayoutPriority : FullLayoutPriority, mostCells);
  const bool isSingleRow = _rewards.size() <= 3;
  // A single row gets higher cells only where two rows would have been allowed: 170 becomes 238
  // with six cells allowed, but stays 170 with three.
  if (isSingleRow && mostCells > 3) _cell.y *= 1.4f;
  GetObject().Add<Grid>(GridStyle{.columns = 3, .cell = _cell, .spacing = {Gap, Gap}, .lastAlign = 0.5f});
  // Leaves room for two rows at most, so `mostCells` shouldn't exceed six. Cells of 190 by 170
  // take 606 by 170 in one row, and 606 by 358 in two.
  theme::RectOf(*this).SetSize({3 * _cell.x + 2 * Gap, isSingleRow ? _cell.y : 2 * _cell.y + Gap});
  for (const size_t i : _rewards) {
    const auto look =
        std::ranges::find(assets.SummaryAssets, rewards[i].Type, &PiggyBankAssets::RewardAssets::Type);
    // Each reward type that gets a cell needs a record in `SummaryAssets`, or the setup ends here
    // with an exception.
    if (look == assets.SummaryAssets.end())
      throw core::OutOfRange("a piggy bank can't show " + rewards[i].Type);
    if (rewards[i].Type == PiggyBankRewardType::String)
      AddReward(*look, services->ItemAssets->GetItemSprite(rewards[i].SubType),
                services->ItemAssets->GetItemName(rewards[i].SubType));
    else
      AddReward(*look, core::Make<assets::AssetPromise<Sprite>>(Sprites::Find(look->Icon)),
                Localizer::Localize(look->TitleKey));
  }
  // The cells were chosen from the maximum rewards, but their amounts start with what the bank
  // holds now.
  ShowMaxRewards(bank, false);
}

void PiggyBankRewardsSummaryView::AddReward(const PiggyBankAssets::RewardAssets& assets,
                                            assets::SpritePromise icon, const LocalizedString& title) {
  Image& cell = theme::CreatePanel(*this, _cell, Surface(theme::Night.WithAlpha(0.42f), 30));
  cell.GetObject().name = assets.Type;
  cell.takesTouches = false;
  // Title and amount take their share first and the picture gets the rest. A cell 170 high without
  // a title has 51 for the amount and 119 for the picture.
  const float words = _showTitles ? 40 : 0, amount = _cell.y * 0.3f, picture = _cell.y - words - amount;
  theme::Pin(RewardSpriteView::Create(cell, picture * 0.94f), {0.5f, 1}, {0, -words - picture / 2 - 4},
             {picture, picture})
      .SetRewardSprite(std::move(icon));
  if (_showTitles) {
    theme::Lettering lettering = theme::Strong(core::Color::White, 32);
    lettering.style.leastScale = 0.6f;
    Text& name = theme::Pin(theme::CreateText(cell, "", lettering), {0.5f, 1}, {0, -26}, {_cell.x - 24, 40});
    Localizer::ApplyLocalization(&name, ToUpper(title));
  }
  Text& text = theme::CreateText(cell, "", theme::Number(amount * 0.86f));
  // Adds exactly one text per cell, in the order of `_rewards`, so that `ShowMaxRewards` can use
  // one index for both lists.
  _amounts.emplace_back(&theme::Pin(text, {0.5f, 0}, {0, amount / 2 + 4}, {_cell.x - 20, amount}));
}

// One stored index is used for both lists, so the cache has to keep current and maximum rewards in
// the same order. Five cards read "x5", while five gems read "5".
void PiggyBankRewardsSummaryView::ShowMaxRewards(const metagame::MetagamePiggyBankCache& bank, bool shown) {
  const std::vector<PiggyBankReward> rewards = shown ? bank.GetMaxRewards() : bank.GetCurrentRewards();
  for (size_t cell = 0; cell < _amounts.size() && _rewards[cell] < rewards.size(); ++cell) {
    const PiggyBankReward& reward = rewards[_rewards[cell]];
    const bool isMoney = reward.Type == PiggyBankRewardType::Soft || reward.Type == PiggyBankRewardType::Hard;
    _amounts[cell]->SetText((isMoney ? "" : "x") + core::FormatNumber(reward.Amount, "N0"));
    _amounts[cell]->look.fill = shown ? theme::PaleGold : core::Color::White;
  }
}

}  // namespace ui
