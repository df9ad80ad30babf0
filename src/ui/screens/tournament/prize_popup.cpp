#include "ui/screens/tournament/prize_popup.h"

#include "assets/factories/item_assets_factory.h"
#include "assets/factories/tour_label.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_titles_cache.h"
#include "ui/cards/consumable_card_view.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/metagame_util.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/player_title.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/rewards/bag_content.h"
#include "ui/screens/shop/pack_pictures.h"
#include "ui/screens/tournament/prize_list.h"

namespace ui {

using metagame::ItemRarity;
using metagame::TournamentReward;

TournamentBagContentView& TournamentBagContentView::Create() {
  return PopupView::Create<TournamentBagContentView>("TournamentBagContentView", "bag_any_name");
}

void TournamentBagContentView::AddReward(RectTransform& row, const assets::SpritePromise& sprite,
                                         const LocalizedString& name, int32_t quantity) {
  Image& card = theme::CreatePanel(row, {250, 270}, theme::CardSurface(theme::Tone::Blue));
  card.takesTouches = false;
  Image& picture = theme::Place(theme::CreateIcon(card, ""), {0, 42}, {150, 150});
  if (sprite)
    _loading.push_back(sprite->ApplyToCallback([&picture](const auto& loaded) { picture.sprite = loaded; }));
  theme::Place(theme::CreateText(card, MetagameUtil::FormatBigNumber(quantity, 1), theme::Number(60)),
               {0, -54}, {230, 66});
  Text& words = theme::CreateText(card, "", theme::Strong(core::Color::White, 28));
  theme::Place(words, {0, -106}, {232, 36});
  Localizer::ApplyLocalization(&words, name);
}

// The card of a string also shows its attributes.
void TournamentBagContentView::AddItem(const Services& services, RectTransform& row, const std::string& id,
                                       int32_t quantity) {
  const metagame::ItemConfigCollection& items = *services->Configs->ItemsConfig;
  const auto sprite = services->ItemAssets->GetItemSprite(id);
  const LocalizedString name = services->ItemAssets->GetItemName(id);
  if (!items.HasItem(id) || !items.GetItemConfig(id).IsString())
    return AddReward(row, sprite, name, quantity);
  const auto& attributes = services->ItemAttributeFactory;
  ConsumableCardView::Create(row, {250, 335})
      .Setup(ConsumableCardKind::Attributes,
             {.Id = id,
              .Sprite = sprite,
              .Name = name,
              .Attributes = attributes->GetConsumableRelevantAttributes(items.GetItemConfig(id)),
              .Quantity = quantity});
}

void TournamentBagContentView::Setup(const Services& services, const TournamentPrize& prize) {
  const TournamentReward& reward = prize.Reward;
  const auto bag = FindPrizeBag(services, prize.Look->AssetOrDefault().get(), prize.League.Type, reward);
  SetTitle(
      Localizer::Localize(bag && !bag->OverrideBagCellName.empty() ? bag->NameKey : "bag_shop_cell_title",
                          {Localizer::Localize(prize.League.NameKey)}));
  BagContentDescriptionView::Create(Panel()).Setup(
      bag ? services->BagAssets->GetBagSpritePromise(bag) : nullptr, bag ? bag->BagDescriptionKey : "");
  if (reward.TotalItems() > 0) {
    const metagame::MetagameTourConfigs& tours = *services->Configs->TourConfig;
    if (tours.TourExists(prize.League.MatchBagTourId))
      Localizer::ApplyLocalization(&AddText(""),
                                   assets::GetTourLabel(tours.GetTourById(prize.League.MatchBagTourId)));
    BagContentPanel::Create(Panel(), 870)
        .Setup({.TotalLoot = reward.TotalItems(),
                .RareNumber = reward.GetItemAmount(ItemRarity::RARE),
                .EpicNumber = reward.GetItemAmount(ItemRarity::EPIC),
                .UniqueNumber = reward.GetItemAmount(ItemRarity::UNIQUE)});
  }

  RectTransform& row = RectTransform::Create("Rewards", &Panel());
  row.SetSize({870, 270});
  row.FitContent(false, true);
  row.GetObject().Add<Flow>(FlowStyle{.spacing = {18, 18}, .align = 0.5f});
  if (reward.SoftCurrency > 0)
    AddReward(row, assets::Ready(PictureOfCoins(services, reward.SoftCurrency)),
              Localizer::Localize("prize_coins"), reward.SoftCurrency);
  if (reward.HardCurrency > 0)
    AddReward(row, assets::Ready(PictureOfGems(services, reward.HardCurrency)),
              Localizer::Localize("prize_gems"), reward.HardCurrency);
  for (const auto& [id, quantity] : reward.FixedItems)
    if (quantity > 0) AddItem(services, row, id, quantity);
  constexpr int32_t pile = 3;  // always shows a pile, whatever the quantity
  for (const auto& [kind, quantity] : reward.Tickets)
    if (quantity > 0)
      AddReward(row, services->ItemAssets->GetTicketSprite(kind, pile),
                services->ItemAssets->GetItemName(kind), quantity);

  if (reward.PlayerTitle.empty()) return;
  const match::PlayerTitle* const known =
      services->Caches->PlayerTitlesCache->TryGetTitleConfig(reward.PlayerTitle);
  match::PlayerTitle own{.Id = reward.PlayerTitle, .LocalizationKey = "title_player_titles"};
  auto& title = PlayerTitleView::Create(Panel());
  title.Setup(known ? *known : own, /*enableTooltip=*/false);
  title.LoadArt(services);
}

TournamentRankingBagContentViewController::TournamentRankingBagContentViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, const TournamentPrize& prize)
    : PopupViewController(TournamentBagContentView::Create()), _wallet(std::move(wallet)) {
  TView().Setup(services, prize);
}

void TournamentRankingBagContentViewController::Present() {
  if (_wallet) _wallet->AddOnView(TView());
  PopupViewController::Present();
}

void ShowTournamentPrize(ViewController& over, const Services& services,
                         std::shared_ptr<IWalletViewController> wallet, const TournamentPrize& prize) {
  if (!prize.Look->HasCompleted()) return ShowToast(services, "downloading_sprite");
  over.PresentViewController(
      core::Make<TournamentRankingBagContentViewController>(services, std::move(wallet), prize));
}

}  // namespace ui
