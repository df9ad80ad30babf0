/*
 * Draws one reward of the tower, as a small tile or as a full card, and sorts rewards for display.
 * Both ways of setting up lead to Show, which resolves the id, picks the picture and decides which
 * of the texts are visible. A view can be set up again for another reward, since Show sets each of
 * these parts anew. Sorting uses the same translation of the fallback id, so both treat that
 * currency as coins.
 */
#include "ui/screens/tower/reward_view.h"

#include "assets/factories/item_assets_factory.h"
#include "assets/factories/sprite_promise_image_wrapper.h"
#include "engine/core/format.h"
#include "metagame/model/items/item_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/reward_config_retriever.h"
#include "ui/cards/dual_character_effect.h"
#include "ui/cards/widget_factory.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/metagame_util.h"
#include "ui/screens/shop/pack_pictures.h"

namespace ui {

using metagame::RewardCategory;
namespace RewardIds = metagame::RewardIds;

// The fallback currency borrows the picture and the config of coins. Callers keep the original id
// where the difference matters.
static std::string KnownId(const std::string& id) {
  return id == metagame::TowerOfFortuneReward::kFallbackCurrency
             ? std::string(RewardIds::kSoftCurrencyRewardId)
             : id;
}

TowerOfFortuneRewardView& TowerOfFortuneRewardView::Create(theme::Parent parent) {
  Image& ground = theme::CreatePanel(parent, {}, {});
  ground.takesTouches = false;
  ground.GetRect().Fill();
  auto& view = ground.GetObject().Add<TowerOfFortuneRewardView>();
  view._ground = &ground;
  view._picture = &theme::CreateIcon(ground, "");
  view._sprite = std::make_unique<assets::SpritePromiseImageWrapper>(*view._picture);
  view._strip = &theme::CreatePanel(ground, {}, theme::NameStrip);
  view._strip->takesTouches = false;
  view._strip->GetRect().SetAnchors({0, 0.08f}, {1, 0.22f});
  view._strip->GetRect().SetOffsets({10, 0}, {-10, 0});
  view._name = &theme::CreateText(*view._strip, "", theme::Strong(core::Color::White, 38));
  view._name->GetRect().Fill(10, 0, 10, 0);
  view._amount = &theme::CreateText(ground, "", theme::Number(54));
  view._amount->GetRect().SetAnchors({0, 0.05f}, {1, 0.28f});
  view._amount->GetRect().SetOffsets({10, 0}, {-10, 0});
  return view;
}

TowerOfFortuneRewardView::~TowerOfFortuneRewardView() = default;

void TowerOfFortuneRewardView::Setup(const Services& services, const std::string& id, int64_t amount) {
  Show(services, id, amount, false);
}
void TowerOfFortuneRewardView::SetupCard(const Services& services, const std::string& id, int64_t amount) {
  Show(services, id, amount, true);
}

// Has to follow Setup, because Show replaces the whole surface and would wipe the gilding.
void TowerOfFortuneRewardView::Gild(bool isBest) {
  const theme::Tone& gold = theme::Tone::Gold;
  _ground->surface.fill = isBest ? Fill(core::Color::White, gold.light) : Fill(theme::PaleGold);
  _ground->surface.Border(9, gold.dark);
}

void TowerOfFortuneRewardView::Show(const Services& services, const std::string& id, int64_t amount,
                                    bool isCard) {
  const std::string known = KnownId(id);
  const bool isCurrency =
      known == RewardIds::kSoftCurrencyRewardId || known == RewardIds::kHardCurrencyRewardId;
  // Without an amount, the picture shows the largest heap.
  const int32_t count = amount > 0 ? static_cast<int32_t>(amount) : std::numeric_limits<int32_t>::max();
  const RewardCardInfo card = services->WidgetFactory->GetRewardCardInfo(known, count);
  const Fill light(theme::Rgb(0xF7FAFF), theme::Rgb(0xCFDFF8));
  _ground->surface =
      isCard ? Surface(card.Background, 34).Border(10).Shadow(8, 10) : Surface(light, 26).Border(5);
  _sprite->SetSprite(!isCurrency ? card.Sprite
                                 : assets::Ready(known == RewardIds::kHardCurrencyRewardId
                                                     ? PictureOfGems(services, count)
                                                     : PictureOfCoins(services, count)));

  // The picture's lower edge makes room for the text: 0.08 of the height without an amount, 0.26
  // on a card and 0.3 on a tile.
  const float foot = amount < 1 ? 0.08f : isCard ? 0.26f : 0.3f;
  _picture->GetRect().SetAnchors({0.12f, foot}, {0.88f, 0.92f});
  _picture->GetRect().SetOffsets({}, {});
  // A card names its reward, except for money, which shows its amount instead.
  _strip->GetObject().SetActive(isCard && !isCurrency);
  Localizer::ApplyLocalization(_name.Get(), card.Label);
  _amount->GetObject().SetActive(amount > 0 && (!isCard || isCurrency));
  theme::Dress(*_amount, isCard ? theme::Number(54) : theme::Strong(theme::Ink, 50));
  // Asks for the original id, as known already reads as coins here. The fallback takes the
  // quantity text from the card info; other money is shortened by FormatBigNumber.
  const bool isInFull = id == metagame::TowerOfFortuneReward::kFallbackCurrency;
  _amount->SetText(isCurrency && !isInFull ? MetagameUtil::FormatBigNumber(amount, 1) : card.Quantity);

  const auto forms = DualCharacterForms::Resolve(
      known, *services->Configs->ItemsConfig, *services->ItemAssets,
      [&](std::string_view item) { return services->ItemAssets->GetCharacterItemLargeSpritePromise(item); });
  // A view reused for a reward without two forms must stop the effect that the last one started.
  if (forms)
    DualCharacterCardEffect::Of(*_picture).Play(*forms);
  else if (auto* effect = _picture->GetObject().Get<DualCharacterCardEffect>())
    effect->Stop();
}

std::vector<std::pair<std::string, int64_t>> SortTowerRewards(
    const Services& services, const metagame::TowerOfFortunePlayerStatus::Amounts& rewards) {
  using enum RewardCategory;
  // The position in this list is the rank. A category missing from it gets the end position, 8,
  // and so comes last.
  static constexpr RewardCategory order[] = {
      HardCurrencyRewardCategory,  BagRewardCategory,  TokenRewardCategory, BoosterRewardCategory,
      SignatureMoveRewardCategory, SkinRewardCategory, ItemRewardCategory,  SoftCurrencyRewardCategory};
  // Builds a key that is compared from left to right: rank, place within the rank, rarity, id. A
  // string ranks 5 like a skin but has 0 in second place against the skin's 1; a character has
  // rank 6 and 0. Rarity is negated, so 3 comes before 1.
  const auto place = [&](const std::pair<std::string, int64_t>& reward) {
    const auto config = services->RewardConfigs->GetRewardConfig(KnownId(reward.first));
    const metagame::ItemConfig* const item =
        config->Category == ItemRewardCategory ? &config->Item() : nullptr;
    // Strings come before skins, champions before other cards.
    const auto category =
        std::ranges::find(order, item && item->IsString() ? SkinRewardCategory : config->Category);
    const int32_t within = !item ? 1 : item->IsString() || item->IsCharacter() ? 0 : 1;
    const int32_t rarity = item ? static_cast<int32_t>(item->MetagameInfo.Rarity) : 0;
    return std::tuple(category - std::begin(order), within, -rarity, reward.first);
  };
  std::vector<std::pair<std::string, int64_t>> sorted;
  // Dropping rewards without a config here is what lets place use the config it gets without a
  // check.
  for (const auto& [id, amount] : rewards)
    if (amount > 0 && services->RewardConfigs->HasRewardConfig(KnownId(id))) sorted.emplace_back(id, amount);
  std::ranges::sort(sorted, {}, place);
  return sorted;
}

}  // namespace ui
