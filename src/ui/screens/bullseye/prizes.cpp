#include "ui/screens/bullseye/prizes.h"

#include "assets/factories/bag_assets_repository.h"
#include "engine/core/tween.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/bullseye_cache.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/model/items/item_names.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/reward_config.h"
#include "ui/cards/reward_cards.h"
#include "ui/cards/widget_factory.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/consumables/consumable_info.h"

namespace ui {

using metagame::BullseyeRewards;

std::string BullseyeBagIcon(const Services& services, const BullseyeRewards& reward) {
  const auto bag = services->BagAssets->GetBagAssetsByType(reward.BagType);
  return bag ? bag->BagSpriteAddress : "bag";
}

// The strip

static constexpr float kFaded = 0.3f;  // the alpha of bags that are claimed or out of reach

BullseyePrizeStrip& BullseyePrizeStrip::Create(theme::Parent parent, const Services& services) {
  constexpr float width = 873, height = 250, smallest = 116, growth = 0.125f;
  RectTransform& rect = RectTransform::Create("Prizes", &parent.transform);
  rect.SetSize({width, height});
  rect.SetHints({.preferred = {width, height}});
  auto& strip = rect.GetObject().Add<BullseyePrizeStrip>();
  const std::vector<BullseyeRewards>& rewards = services->Caches->EventsCache->BullseyeCache()->Rewards();
  const float step = width / float(std::max<size_t>(rewards.size(), 1));
  strip._progress =
      &theme::Place(theme::CreateProgressBar(rect, theme::Tone::Gold), {0, -58}, {width - step, 18});
  strip._progress->inset = 2;
  strip._progress->GetObject().SetActive(false);
  for (size_t i = 0; i < rewards.size(); ++i) {
    const float size = smallest * (1 + growth * float(i));
    RectTransform& place = RectTransform::Create("Prize", &rect);
    place.SetAnchors({0, 0}, {0, 0});
    place.SetSize({step, height});
    place.SetOffset({step * (float(i) + 0.5f), height / 2});
    Bag& bag = strip._bags.emplace_back(Bag{.Place = &place,
                                            .Score = rewards[i].Score,
                                            .IsClaimed = rewards[i].State == BullseyeRewards::StateClaim});
    bag.Glow = &theme::Place(theme::CreateIcon(place, "rays"), {0, 24}, {size * 1.7f, size * 1.7f});
    bag.Glow->color = theme::PaleGold;
    bag.Picture =
        &theme::Place(theme::CreateIcon(place, BullseyeBagIcon(services, rewards[i])), {0, 24}, {size, size});
    bag.Check = &theme::Place(theme::CreateIcon(place, "check"), {size * 0.3f, -10}, {62, 62});
    theme::Place(theme::CreateText(place, std::to_string(rewards[i].Score), theme::Strong(theme::Ink, 42)),
                 {0, 34 - height / 2}, {step, 52});
  }
  return strip;
}

void BullseyePrizeStrip::ShowClaimed() {
  const Bag* next = nullptr;
  for (const Bag& bag : _bags)
    if (!bag.IsClaimed) next = &bag;
  for (const Bag& bag : _bags) {
    bag.Check->GetObject().SetActive(bag.IsClaimed);
    bag.Picture->color.a = bag.IsClaimed ? kFaded : 1;
    bag.Glow->GetObject().SetActive(&bag == next);
  }
}

// The prizes stand at equal distances, whatever scores they require.
float BullseyePrizeStrip::ProgressOf(int32_t score) const {
  const auto next = std::ranges::find_if(_bags, [&](const Bag& bag) { return score < bag.Score; });
  if (next == _bags.begin()) return 0;
  if (next == _bags.end()) return 1;
  const int32_t from = std::prev(next)->Score;
  const float way = float(score - from) / float(next->Score - from);
  return (float(next - _bags.begin() - 1) + way) / float(_bags.size() - 1);
}

void BullseyePrizeStrip::ShowReached(int32_t score) {
  _progress->GetObject().SetActive(_bags.size() > 1);
  _progress->value = ProgressOf(score);
  const Bag* best = nullptr;
  for (const Bag& bag : _bags)
    if (score >= bag.Score) best = &bag;
  for (const Bag& bag : _bags) {
    bag.Check->GetObject().SetActive(&bag == best);
    bag.Glow->GetObject().SetActive(&bag == best);
    bag.Picture->color.a = score >= bag.Score ? 1 : kFaded;
  }
}

void BullseyePrizeStrip::PlayEntrance() {
  constexpr float delay = 0.1f, seconds = 0.25f;
  for (size_t i = 0; i < _bags.size(); ++i) {
    core::Transform& place = _bags[i].Place->GetObject().GetTransform();
    place.SetLocalScale({});
    core::TweenLocalScale(place, core::Vector3::One, seconds)
        .Eased(core::Ease::OutBack)
        .Delayed(delay * float(i));
  }
}

// The list

void AddBullseyePrizeCards(theme::Parent row, const Services& services, const BullseyeRewards& reward,
                           float size, const std::function<void(const std::string& id)>& showString) {
  const metagame::ItemConfigCollection& items = *services->Configs->ItemsConfig;
  const auto add = [&](std::string_view id, int32_t quantity) {
    if (quantity < 1) return;
    RewardCardInfo prize = services->WidgetFactory->GetRewardCardInfo(id, quantity);
    prize.Label = {};  // the cards are too small for names: large figures show the quantity instead
    auto& card = SquareCardView::Create(row);
    card.Setup(prize);
    Text& amount = theme::CreateText(card, prize.Quantity, theme::Number(38));
    amount.GetRect().SetAnchors({0, 0}, {1, 0});
    amount.GetRect().SetOffsets({8, 4}, {-8, 52});
    theme::RectOf(card).SetHints({.preferred = {size, size}});
    if (items.HasItem(id) && items.GetItemConfig(id).IsString())
      card.SetInfoButtonCallback([showString, id = std::string(id)] { showString(id); });
  };
  add(metagame::RewardIds::kSoftCurrencyRewardId, reward.SoftCurrency);
  add(metagame::RewardIds::kHardCurrencyRewardId, reward.HardCurrency);
  for (const auto& [rarity, count] : reward.Items)
    add(metagame::MetagameItemRarityExtensions::GetStringId(rarity), count);
  for (const auto& [id, count] : reward.FixedItems) add(id, count);
}

BullseyePrizeView& BullseyePrizeView::Create(const Services& services) {
  constexpr core::Vector2 size{900, 190};  // room for four cards
  auto& view = PopupView::Create<BullseyePrizeView>("BullseyePrizeView", "bullseye_prizes");
  const std::vector<BullseyeRewards>& rewards = services->Caches->EventsCache->BullseyeCache()->Rewards();
  for (size_t i = rewards.size(); i-- > 0;) {
    Image& row = theme::CreatePanel(view.Panel(), size, i + 1 == rewards.size() ? theme::OwnRow : theme::Row);
    row.GetObject().name = "Prize";
    row.GetRect().SetHints({.preferred = size});
    const float bag = 130 * (1 - 0.05f * float(rewards.size() - 1 - i));  // the best prize's is the largest
    theme::Pin(theme::CreateIcon(row, BullseyeBagIcon(services, rewards[i])), {0, 0.5f}, {100, 18},
               {bag, bag});
    Text& points = theme::CreateText(row, "", theme::Strong(theme::Ink, 36));
    theme::Pin(points, {0, 0}, {100, 28}, {190, 44});
    Localizer::ApplyLocalization(&points, "bullseye_pts", {rewards[i].Score});
    if (rewards[i].State == BullseyeRewards::StateClaim)
      theme::Pin(theme::CreateIcon(row, "check"), {0, 0.5f}, {160, 60}, {60, 60});
    RectTransform& cards = RectTransform::Create("Cards", &row.GetTransform());
    cards.Fill(204, 12, 16, 12);
    cards.GetObject().Add<Row>(StackStyle{.spacing = 12, .align = 0});
    AddBullseyePrizeCards(cards, services, rewards[i], size.y - 40,
                          [&view](const std::string& id) { view.StringClicked(id); });
  }
  return view;
}

BullseyePrizeViewController::BullseyePrizeViewController(const Services& services)
    : PopupViewController(BullseyePrizeView::Create(services)), _services(services) {
  TView().StringClicked.Add<&BullseyePrizeViewController::ShowString>(this);
}
void BullseyePrizeViewController::ShowString(const std::string& id) {
  PresentViewController(CreateConsumableSimpleInfoViewController(_services, id));
}

}  // namespace ui
