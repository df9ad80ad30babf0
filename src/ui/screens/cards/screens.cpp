/*
 * Builds sample screens that show card widgets in many states, filled from the real configs and
 * caches plus invented levels and amounts. Most makers pass a function to Sheet, which runs it on
 * a fresh hidden canvas and returns a controller that shows and destroys that canvas. CardMaker
 * supplies the items and card data for them. The makers for the purchase and upgrade screens
 * return the real controllers instead, with a wallet that stands in for the usual one. The table
 * at the end gives each maker a name, and CardScreens publishes it. Some makers change shared
 * caches or configs, and those changes outlast the sample.
 */
#include "assets/factories/item_assets_factory.h"
#include "engine/core/error.h"
#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "foundation/time/trusted_clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/items/player_item_info.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/reward_config_retriever.h"
#include "ui/cards/attribute_views.h"
#include "ui/cards/buy_cards_tooltip.h"
#include "ui/cards/compare_views.h"
#include "ui/cards/consumable_card_view.h"
#include "ui/cards/deck_stats_views.h"
#include "ui/cards/dual_character_effect.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/cards/item_card_view.h"
#include "ui/cards/item_list_view.h"
#include "ui/cards/select_champion_context_menu.h"
#include "ui/cards/widget_factory.h"
#include "ui/cards/wildcards.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/cards/buy_with_wildcards.h"
#include "ui/screens/cards/player_cards.h"
#include "ui/screens/cards/upgrade_currency.h"
#include "ui/screens/cards/upgrade_item.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/screen_list.h"

// Samples of all kinds of cards, side by side, because cards have no screen of their own.
namespace ui {

namespace {

using metagame::ItemConfig;
using metagame::ItemType;

// Makes a screen from what `fill` puts on an empty background.
ViewController::Pointer Sheet(std::function<void(Image& ground)> fill) {
  // The canvas stays inactive while it is being filled, so nothing appears until the controller is
  // shown. `fill` runs right here and isn't kept, which is why the makers can capture their locals
  // by reference. Whatever they hand on to a widget as a callback must not do so.
  const core::Ref<Canvas> canvas = &Canvas::Create("Cards", 10);
  canvas->GetObject().SetActive(false);
  fill(theme::CreateBackground(*canvas));
  return ShownBy([canvas] { canvas->GetObject().SetActive(true); },
                 [canvas] { canvas->GetObject().Destroy(); });
}

// Keeps a copy of the services and references to the collections behind them, so a maker can write
// short lines. Create it inside the fill function, as the samples do.
struct CardMaker {
  explicit CardMaker(const Services& services)
      : Player(services),
        Items(*services->Configs->ItemsConfig),
        Assets(*services->ItemAssets),
        Attributes(*services->ItemAttributeFactory) {}

  // The index wraps around, so a sample works with small configs, too: index 4 among 3 items gives
  // item 1. There must be at least one item of the type, or the remainder is a division by zero.
  const ItemConfig& Item(ItemType type, size_t index) const {
    const auto& all = Items.GetAllItemsOfType(type);
    return *all[index % all.size()];
  }
  // Limits the level to the item's maximum, so a sample may ask for any high level. The record
  // isn't in the player's inventory, and fields not named here keep their defaults.
  ItemCardInfo Card(const ItemConfig& item, int32_t level, int32_t copies) const {
    return MakeCardInfo(
        Player, {.ItemId = item.Id, .CopiesOwned = copies, .Level = std::min(level, item.GetMaxLevel())});
  }

  const Services Player;
  const metagame::ItemConfigCollection& Items;
  const assets::ItemAssetsFactory& Assets;
  const ItemAttributeFactory& Attributes;
};

// One `card` variable serves many samples. Each assignment from `gear` starts afresh, so flags
// such as IsNew don't carry over to the next card, whereas lines without a new assignment build on
// the previous state.
ViewController::Pointer MakeItemCards(const Services& services) {
  return Sheet([&](Image& ground) {
    const CardMaker make(services);
    RectTransform& grid = RectTransform::Create("grid", &ground.GetTransform());
    grid.Fill(30, 0, 30, 120);
    grid.GetObject().Add<Grid>(GridStyle{.columns = 4, .cell = {250, 334}, .spacing = {20, 40}});
    // Returns the view, because badges, caps and effects are applied to it after Setup.
    const auto add = [&](ItemCardKind kind, const ItemCardInfo& card) -> ItemCardView& {
      ItemCardView& view = ItemCardView::Create(grid);
      view.Setup(kind, card);
      return view;
    };
    using enum ItemCardKind;
    const auto gear = [&](ItemType type, size_t index, int32_t level, int32_t copies) {
      return make.Card(make.Item(type, index), level, copies);
    };
    ItemCardInfo card = gear(ItemType::RACKET, 1, 2, 1);
    card.IsNew = true;
    add(DeckInternal, card);
    card = gear(ItemType::GRIP, 2, 4, 900);
    card.IsEquipped = true;
    add(DeckInternal, card);
    card = gear(ItemType::SHOES, 3, 0, 0);
    card.TourNumber = 4;
    add(DeckInternalLocked, card);
    add(DeckPopup, gear(ItemType::RACKET, 2, 3, 700));
    // A level above the cap: 6, or the item's maximum if that is lower, against a cap of 4. The
    // cap is given to the card data as well as to the view.
    card = gear(ItemType::WRISTBAND, 1, 6, 3);
    card.LevelCapByCharacter = 4;
    add(DeckHome, card).SetupCardCap(4);
    add(DeckHome, gear(ItemType::TRAINER, 0, 0, 0)).CardActivateBadge(CardBadgeType::Upgrade, "2");

    card = gear(ItemType::CHARACTER, 0, 3, 2);
    // Replaces the value that MakeCardInfo derived from level 3, so this card's champion level
    // differs from its item level.
    card.ChampionLevel = 7;
    card.Trophies = 1412;
    card.IsStarChampion = true;
    add(Champion, card);
    card = gear(ItemType::CHARACTER, 1, 3, 2);
    card.Trophies = 380;
    add(InUseChampion, card);
    card = gear(ItemType::CHARACTER, 2, 3, 2);
    // Counted from the current time, so the sample never expires: 50 hours are two days and two
    // hours ahead whenever the sheet is built.
    card.EarlyAccessEndDate = foundation::AppDateTime::UtcNow() + std::chrono::hours(50);
    add(EarlyAccessLockedChampion, card);
    card = gear(ItemType::CHARACTER, 3, 3, 1);
    card.IsLegendaryChampion = true;
    // The effect gets two sprites: the card's own and that of another champion, of which only the
    // sprite is used.
    add(Profile, card)
        .SetupDualCharacterEffect({card.Sprite, make.Card(make.Item(ItemType::CHARACTER, 4), 1, 0).Sprite});

    // The same workout card goes on through the next three samples. CopiesEarned is set after the
    // shop sample, so only the summary and the bag show 12 earned copies.
    card = gear(ItemType::WORKOUT, 1, 1, 2);
    add(Shop, card).SetAsFreeGift();
    card.CopiesEarned = 12;
    add(Summary, card);
    add(BagOpening, card);
    add(MatchLog, gear(ItemType::SHOES, 1, 5, 0));
    add(TowerOfFortuneItem, gear(ItemType::GRIP, 1, 0, 0));
    // Level 99 is cut down by CardMaker, which makes this a card at its maximum level.
    add(DeckPopupInfo, gear(ItemType::TRAINER, 2, 99, 5));
  });
}

ViewController::Pointer MakeConsumables(const Services& services) {
  return Sheet([&](Image& ground) {
    const CardMaker make(services);
    RectTransform& grid = RectTransform::Create("grid", &ground.GetTransform());
    grid.Fill(30, 0, 30, 120);
    grid.GetObject().Add<Grid>(GridStyle{.columns = 4, .cell = {250, 334}, .spacing = {20, 40}});
    // Combines two sources: the caller gives the quantity and the flags, and the string at this
    // index gives id, sprite, name and attributes. These four overwrite whatever the caller set,
    // so a sample that needs its own sprite or name must call Setup itself.
    const auto add = [&](ConsumableCardKind kind, size_t string,
                         ConsumableCardInfo card) -> ConsumableCardView& {
      const ConsumableCardInfo its = PlayerString(services, make.Item(ItemType::STRING, string).Id);
      card.Id = its.Id;
      card.Sprite = its.Sprite;
      card.Name = its.Name;
      card.Attributes = its.Attributes;
      ConsumableCardView& view = ConsumableCardView::Create(grid);
      view.Setup(kind, card);
      return view;
    };
    using enum ConsumableCardKind;
    add(DeckInternal, 0, {.Quantity = 1, .IsConsumable = false, .IsEquipped = true});
    add(DeckInternal, 1, {.Quantity = 0, .IsEquipped = true});
    add(Attributes, 1, {.Quantity = 12, .IsNew = true});
    // A general string card that stands for no particular item. It has no id or attributes and
    // therefore goes around `add`.
    ConsumableCardView::Create(grid).Setup(
        Attributes, {.Sprite = core::Make<assets::AssetPromise<Sprite>>(Sprites::Find("string")),
                     .Name = Localizer::Localize("card_string"),
                     .Quantity = 2});
    add(MatchMaking, 1, {.Quantity = 1234, .Recommended = true});
    add(Shop, 1, {.Quantity = 20}).SetupDiscount(30, true, 1);
    add(Summary, 1, {.Quantity = 5});
    add(DeckHome, 1, {.Quantity = 3, .Unlimited = true});
    add(DeckInternal, 1, {}).SetupLockedCard(Localizer::Localize("card_unlocks_at", {3}));
    // Also set up directly, since a wildcard isn't a string. It shows 3 held of at most 10.
    ConsumableCardView& wildcard = ConsumableCardView::Create(grid);
    wildcard.Setup(Booster, {.Sprite = core::Make<assets::AssetPromise<Sprite>>(Sprites::Find("wildcard")),
                             .Name = Localizer::Localize("wildcard_cap_info_popup_title_equipment"),
                             .Quantity = 3,
                             .QuantityCap = 10,
                             .HasParticles = true});
    wildcard.Badge().ActivateBadge(CardBadgeType::NewCard, "1");
    // The two states of the button: 120 wildcards make it look enabled, 0 disabled. Each button
    // gets a holder of its own, so that the grid arranges the holder and not the button.
    for (const int32_t amount : {120, 0}) {
      WildcardButtonView& button = WildcardButtonView::Create(RectTransform::Create("place", &grid));
      button.Setup(amount > 0);
      button.Amount(amount, true, true);
      button.SetEnabledLook(amount > 0);
    }
  });
}

ViewController::Pointer MakeAttributes(const Services& services) {
  return Sheet([&](Image& ground) {
    const CardMaker make(services);
    const ItemConfig& racket = make.Item(ItemType::RACKET, 1);
    // The same racket at levels 2 and 5, so both lists describe the same attributes and can be
    // compared by index.
    const ItemAttributes now = make.Attributes.GetItemAttributes(racket, 2),
                         then = make.Attributes.GetItemAttributes(racket, 5);
    using Ground = UpgradeableAttributeView::Ground;
    // Draws the same rows on a light and a dark panel. Their centres are 550 apart and each is 530
    // wide, which leaves a gap of 20.
    for (const Ground side : {Ground::Light, Ground::Dark}) {
      Image& panel = theme::CreatePanel(ground, {}, side == Ground::Light ? theme::Panel : theme::DarkPanel);
      theme::Place(panel, {side == Ground::Light ? -275.f : 275.f, 0}, {530, 960});
      panel.GetObject().Add<Column>(StackStyle{.spacing = 10, .padding = Padding::All(24), .stretch = true});
      // The row number decides which variant a row shows. Row 0 has a cap, row 1 only the current
      // value, and later rows add the difference to level 5. Row 5 also has an uncapped value, so
      // that variant appears only if the racket has at least six attributes.
      for (size_t i = 0; i < now.size(); ++i) {
        UpgradeableAttributeView& row = UpgradeableAttributeView::Create(panel, side);
        if (i == 0) {
          row.SetupAttributeWithCap(now[i], then[i], 1);
          continue;
        }
        UpgradeableAttributeView::Values values{.Current = CardNumber(now[i])};
        if (i > 1)
          values.Comparison = AttributeNumber{std::to_string(now[i].GetDeltaValue(then[i])),
                                              then[i].GetStartValueNormalized()};
        if (i == 5) values.Uncapped = CardNumber(then[i]);
        row.SetupAttribute(now[i], values);
      }
    }
  });
}

// Touching a card shows or hides its button.
ViewController::Pointer MakeItemList(const Services& services) {
  return Sheet([&](Image& ground) {
    ItemListView& list = ItemListView::Create(ground);
    theme::RectOf(list).Fill(30, 60, 30, 160);
    const auto& rackets = services->Configs->ItemsConfig->GetAllItemsOfType(ItemType::RACKET);
    const metagame::PlayerInventoryCache& inventory = *services->Caches->PlayerInventoryCache;
    // A racket counts as owned if the inventory has a record of it; the pointer itself serves as
    // the condition.
    const auto owned = std::ranges::count_if(
        rackets, [&](const ItemConfig* racket) { return inventory.GetPlayerItemInfo(racket->Id); });
    // The list keeps this callback after the function has returned. It therefore copies
    // `services`, while `rackets` refers to the list inside the configs, which must outlive the
    // view. The inventory is asked anew for each cell, so the cells follow later changes.
    list.Setup(Localizer::Localize("type_racket_string"), int32_t(owned), int32_t(rackets.size()),
               [services, &rackets](ItemViewCell& cell, int index) {
                 const std::string& id = rackets[size_t(index)]->Id;
                 ItemCardInfo card = PlayerCard(services, id);
                 // Not the racket's real tour. The index just gives every cell a different number.
                 card.TourNumber = index;
                 if (!services->Caches->PlayerInventoryCache->GetPlayerItemInfo(id))
                   return cell.SetupInventoryLocked(id, std::move(card));
                 card.IsEquipped = true;
                 cell.SetupUnlocked(id, std::move(card), /*isDeck=*/true);
                 // Every third cell goes without the button. Index 1 gets 800 and true, index 2
                 // gets 1600 and false, index 3 nothing, and index 4 gets 3200 and true.
                 if (index % 3) cell.ShowUpgradeButton(index * 800, index % 3 == 1);
                 // A cell can be set up more than once, for another index. Without this check it
                 // would collect handlers, and with two of them one touch would unfold the buttons
                 // and fold them again at once.
                 if (!cell.ItemClicked.HasHandlers())
                   cell.Own(cell.ItemClicked.Add([](const std::string&, ItemViewCell& clicked) {
                     clicked.IsExpanded() ? clicked.FoldButtons() : clicked.UnfoldButtons();
                   }));
                 // The first five cells start unfolded, provided they are owned: locked ones have
                 // returned above.
                 if (index < 5) cell.UnfoldButtons();
               });
  });
}

// One card for each kind of reward, then the jackpots and wedges of the prize wheel.
ViewController::Pointer MakeRewardCards(const Services& services) {
  return Sheet([&](Image& ground) {
    const CardMaker make(services);
    metagame::RewardConfigRetriever& configs = *services->RewardConfigs;
    // Adds a config under the id if there is none, and returns the id so that the call fits into
    // the table below. The new config goes into the shared retriever and stays there after the
    // sheet is closed.
    const auto known = [&](std::string id, metagame::RewardCategory category) {  // configs may lack the id
      if (!configs.HasRewardConfig(id)) configs.AddConfig({id, category, {}});
      return id;
    };
    // The order matters: entry 0 gets the info button, and entries 2 to 6 are used again for the
    // wheel. The first skin, token and signature move are taken from the configs, so each of these
    // collections must have at least one entry.
    const std::pair<std::string, int32_t> rewards[] = {
        {"match::king::Tour1", 1},
        {make.Item(ItemType::CHARACTER, 0).Id, 1},
        {make.Item(ItemType::RACKET, 2).Id, 3},
        {make.Item(ItemType::STRING, 1).Id, 20},
        {known(make.Assets.Items().GetAll<assets::SkinAsset>().front()->ItemId,
               metagame::RewardCategory::SkinRewardCategory),
         1},
        {"softCurrency", 12'500},
        {"hardCurrency", 25},
        {std::string(metagame::MetagameBoostersConfig::kEnergyDrinkBoosterId), 3},
        {std::string(metagame::MetagameBoostersConfig::kSMShardWildId), 10},
        {std::string(metagame::RewardIds::kSurpriseRewardId), 1},
        {"epic", 2},
        {"unique", 1},
        {known("title", metagame::RewardCategory::TitleRewardCategory), 1},
        {"bullseyeTicket", 1},
        {"towerOfFortuneTicket", 1},
        {services->Configs->TokensConfig->Tokens().front(), 5},
        {services->Configs->SignatureMovesConfig->SignatureMoveCollection().begin()->first, 1},
    };
    RectTransform& grid = RectTransform::Create("grid", &ground.GetTransform());
    grid.Fill(30, 0, 30, 120);
    grid.GetObject().Add<Grid>(GridStyle{.columns = 4, .cell = {250, 250}, .spacing = {20, 30}});
    for (const auto& [id, quantity] : rewards) {
      SquareCardView& card = services->WidgetFactory->GetSquareRewardCard(grid, id, quantity);
      if (id == rewards[0].first) card.SetInfoButtonCallback([] {});
    }
    // The same jackpot twice, first with its tag and then without.
    for (const bool tagged : {true, false}) {
      auto& card = services->WidgetFactory->GetJackpotSquareRewardCard(grid, "hardCurrency", 1000);
      card.SetJackpotCountLabel(2);
      card.SetJackpotTagActive(tagged);
    }
    RectTransform& hub = RectTransform::Create("wheel", &ground.GetTransform());
    theme::Pin(theme::CreateIcon(hub, "token"), {0.5f, 0.5f}, {}, {150, 150});
    theme::Pin(hub.GetObject().Add<Image>(), {0.5f, 0}, {0, 150}, {10, 10});
    // Takes entries 2 to 6 of the table, from the racket to the gems, in amounts of 1, 4, 7, 10
    // and 13.
    for (int i = 0; i < 5; ++i) {
      auto& wedge = services->WidgetFactory->GetWheelWedgeRewardCard(hub, rewards[i + 2].first, 3 * i + 1);
      // Fans the wedges out symmetrically in steps of a fourteenth of a circle: about 51.4, 25.7,
      // 0, -25.7 and -51.4 degrees. The cast to float comes before the division, or the fractions
      // would be lost. The middle wedge, at 0, is the jackpot.
      wedge.SetWedge(hub, float(2 - i) * 360 / 14);
      wedge.SetAsJackpot(i == 2);
    }
  });
}

ViewController::Pointer MakeComparison(const Services& services) {
  return Sheet([&](Image& ground) {
    const CardMaker make(services);
    // Two different champions at different levels, 5 and 3, so that the two sides of the
    // comparison have a reason to differ.
    const ItemAttributes player = make.Attributes.GetItemAttributes(make.Item(ItemType::CHARACTER, 0), 5),
                         opponent = make.Attributes.GetItemAttributes(make.Item(ItemType::CHARACTER, 1), 3);
    PanelCompareStatsView& panel = PanelCompareStatsView::Create(ground);
    theme::RectOf(panel).SetOffset({0, 420});
    panel.SetupDeckPower(1234, 987);
    panel.SetupAttributes(player, opponent, 1);
    panel.SetupTooltips(ground.GetTransform());

    const ItemConfig& string = make.Item(ItemType::STRING, 1);
    RectTransform& rows = RectTransform::Create("rows", &ground.GetTransform());
    rows.SetSize({900, 700});
    rows.SetOffset({0, -330});
    rows.GetObject().Add<Column>(StackStyle{.spacing = 20});
    for (const ItemAttributeData& attribute : make.Attributes.GetConsumableRelevantAttributes(string)) {
      auto& row = ConsumableAttributeView::Create(rows);
      row.SetupAttribute(attribute, true, true);
      row.SetupTooltip(ground.GetTransform());
    }
    BuyCardsToolTipView& buy = BuyCardsToolTipView::Create(ground);
    theme::RectOf(buy).SetOffset({0, -940});
    // Looks for the first item whose copies wildcards can buy. Setup comes before the test, so if
    // no item qualifies, the tooltip still shows the last one instead of staying empty.
    for (const auto& [id, item] : make.Items.GetConfigs()) {
      const auto data = CreateUpgradeCurrencyViewData(services, id);
      buy.Setup(data);
      if (data.WildCardInfo.AvailableToBuy) break;
    }
    buy.Show(true);
  });
}

ViewController::Pointer MakeChampionMenu(const Services& services) {
  return Sheet([&](Image& ground) {
    const CardMaker make(services);
    const ItemConfig& champion = make.Item(ItemType::CHARACTER, 1);
    ItemCardInfo card = make.Card(champion, 3, 2);
    card.ChampionLevel = 4;
    card.Trophies = 312;
    // The card comes first because the menu is set up with the view that was clicked, and here
    // this view plays that part.
    ItemCardView& clicked = ItemCardView::Create(ground);
    clicked.Setup(ItemCardKind::Champion, card);
    theme::RectOf(clicked).SetOffset({-280, 500});
    auto& menu = SelectChampionContextMenuView::Create(ground);
    menu.Setup(champion.Id, card, clicked, false);
    menu.Show();
  });
}

ViewController::Pointer MakeLineupDetails(const Services& services) {
  return Sheet([&](Image& ground) {
    const CardMaker make(services);
    const ItemConfig& champion = make.Item(ItemType::CHARACTER, 0);
    const ItemAttributes now = make.Attributes.GetItemAttributes(champion, 2);
    auto& details = CharacterLineupDetailsView::Create(ground);
    details.Setup(make.Assets.GetCharacterItemAsset(champion.Id), 1234);
    details.SetupAttributes(now, 1);
  });
}

// The variant is a template argument because the table of screens holds plain functions that take
// only the services. Each instance has that signature and can be listed directly.
template <bool useGems>
ViewController::Pointer MakeBuyCopies(const Services& services) {
  // The same test serves both variants, so the wildcard and the gem popup show the same card. It
  // needs wildcards in stock and a card that can take copies; strings are left out.
  const auto lacksCopies = [&](const auto& card) {
    const auto data = CreateUpgradeCurrencyViewData(services, card.first);
    return data.WildCardInfo.AvailableToBuy && data.WildCardInfo.Amount > 0 &&
           !services->Configs->ItemsConfig->GetItemConfig(card.first).IsString();
  };
  const auto& cards = services->Caches->PlayerInventoryCache->Inventory();
  const auto card = std::ranges::find_if(cards, lacksCopies);
  // Without a suitable card there is nothing to show, and going on would dereference the end of
  // the inventory.
  if (card == cards.end()) throw core::InvalidOperation("this player has no card that wildcards could buy");
  return CreateBuyWithWildcardsViewController(services, std::make_shared<NullWalletViewController>(),
                                              card->first, useGems);
}

ViewController::Pointer MakeWildShards(const Services& services) {
  // Gives the player shards so that the popup has something to exchange. This changes the shared
  // cache each time the sample is opened: after two openings there are 180 more. The first
  // signature move is used, so there must be one.
  services->Caches->PlayerBoosterInventoryCache->IncreaseBoosterAmount(std::string(WildShardBoosterId), 90);
  return CreateBuyWithWildshardsViewController(
      services, std::make_shared<NullWalletViewController>(),
      services->Configs->SignatureMovesConfig->SignatureMoveCollection().begin()->first);
}

// Touches the screen twice, to skip its animations.
ViewController::Pointer MakeUpgrade(const Services& services) {
  const CardMaker make(services);
  const ItemConfig& item = make.Item(ItemType::RACKET, 2);
  // The card stands at level 3 with 60 copies, while the attributes passed below are those of
  // level 5, two levels up. The count for the following level is fixed at 100 instead of coming
  // from the configs.
  ItemCardInfo card = make.Card(item, 3, 60);
  card.NextItemQuantityToUpgrade = 100;
  const auto screen =
      CreateUpgradeItemViewController(services, std::make_shared<NullWalletViewController>(), card,
                                      make.Attributes.GetItemRelevantAttributes(item, 5));
  // The search includes inactive objects, because the button may not be active yet while the
  // screen is still being set up.
  const auto touch = [button = core::Ref<Button>(screen->TView().GetObject().GetInChildren<Button>(
                          core::Including::Inactive))] { button->Click(); };
  // The first touch follows a wait of 0.2, the second another 0.1 later, so they arrive as two
  // separate clicks. The sequence is created on the screen's view.
  core::Sequence::Create(screen->TView()).Wait(0.2).Call(touch).Wait(0.1).Call(touch);
  return screen;
}

// Pairs the name of each sample with the function that builds it. Nothing is built until such a
// function is called, so a sample that throws or changes a cache does so only when it is opened.
constexpr ListedScreen kScreens[] = {
    {"UpgradeItemView", MakeUpgrade},
    {"BuyWithWildcardsPopup", MakeBuyCopies<false>},
    {"BuyWithGemsPopup", MakeBuyCopies<true>},
    {"BuyWithWildshardsPopup", MakeWildShards},
    {"SquareCardView", MakeRewardCards},
    {"ItemCardView", MakeItemCards},
    {"ConsumableCardView", MakeConsumables},
    {"ItemListView", MakeItemList},
    {"UpgradeableAttributeView", MakeAttributes},
    {"PanelCompareStatsView", MakeComparison},
    {"SelectChampionContextMenuView", MakeChampionMenu},
    {"CharacterLineupDetailsView", MakeLineupDetails},
};

}  // namespace

// constinit makes the compiler reject an initializer that would need to run at startup. The folder
// is thus ready before any dynamic initialization, and other static objects can refer to it in
// whatever order they are set up.
constinit const ScreenFolder CardScreens{"cards", kScreens};

}  // namespace ui
