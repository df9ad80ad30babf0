/*
 * Builds bag and reward screens in chosen states and lists them by name in a folder, together with
 * the functions that make them. Many of these functions fill a prize list from the item config and
 * pass it to one of the two Bag helpers, which create a canvas with a presenter and run a callback
 * once the screen is shown. That callback brings the presenter to the wanted state by starting its
 * animation, advancing it a step or tapping through it. Others set up a finished controller
 * directly. Several index straight into config lists, so those lists must be long enough.
 */
#include "assets/factories/item_assets_factory.h"
#include "engine/core/error.h"
#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/social/metagame_player_league_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/rewards/bag_content_view.h"
#include "ui/screens/rewards/bag_presenter.h"
#include "ui/screens/rewards/bag_slots_full.h"
#include "ui/screens/rewards/prism_bag.h"
#include "ui/screens/rewards/signature_move_reward.h"
#include "ui/screens/screen_list.h"

namespace ui {

namespace {

using metagame::ItemType;

// Nothing is visible when this returns: the canvas stays inactive until the first callback
// switches it on and calls `show`. The second callback destroys the canvas and what was created on
// it. Both hold copies of what they use, because they run after this function has returned.
ViewController::Pointer Bag(const Services& services, std::string_view type,
                            std::function<void(BagPresenter&)> show) {
  const core::Ref<Canvas> canvas = &Canvas::Create("Bag", 10);
  canvas->GetObject().SetActive(false);
  const core::Ref<BagPresenter> bag = &BagPresenter::Create(*canvas, services, type);
  return ShownBy(
      [=] {
        canvas->GetObject().SetActive(true);
        show(*bag);
      },
      [canvas] { canvas->GetObject().Destroy(); });
}

// Shows a bag with `prizes`, then calls `then`.
ViewController::Pointer Bag(const Services& services, std::string_view type, BagPrizes prizes,
                            std::function<void(BagPresenter&)> then) {
  return Bag(services, type, [=](BagPresenter& bag) {
    bag.ShowBag();
    // The perk is optional and is handed over before ShowPrize, so that the presenter knows it
    // when the prizes arrive. `then` comes last, because it may advance a bag that needs its
    // prizes.
    if (const auto perk = GetLeaguePerk(services)) bag.SetupLeaguePerk(*perk);
    bag.ShowPrize(prizes);
    then(bag);
  });
}

// Makes `count` cards by going through the types in turn, with growing amounts. Counted from 0,
// card 0 is racket 1 with an amount of 3, card 1 is shoes 2 with 7, and card 7 starts over with
// racket 8. The index wraps at the length of the list, so with five trainers card 5 takes (1 + 5)
// % 5 = 1. Each type used needs at least one item.
std::vector<BagItemPrizeData> Cards(const Services& services, size_t count) {
  const PrizeDataFactory make(services);
  const metagame::ItemConfigCollection& items = *services->Configs->ItemsConfig;
  constexpr ItemType types[] = {ItemType::RACKET, ItemType::SHOES,   ItemType::GRIP,   ItemType::WRISTBAND,
                                ItemType::STRING, ItemType::TRAINER, ItemType::WORKOUT};
  std::vector<BagItemPrizeData> cards;
  for (size_t i = 0; i < count; ++i) {
    const auto& all = items.GetAllItemsOfType(types[i % std::size(types)]);
    cards.push_back(make.CreateItemPrizeData(all[(1 + i) % all.size()]->Id, 3 + 4 * int32_t(i), false));
    // Overrides what the factory has decided, so that no card counts as new. MakeNewCard sets the
    // flag again for the card it shows.
    cards.back().IsNewCard = false;
  }
  // After sorting, a card's position no longer tells its type. Callers that want the rarest card
  // search for it.
  BagItemPrizeData::Sort(cards);
  return cards;
}

ViewController::Pointer MakeClosedBag(const Services& services) {
  return Bag(services, "gold", {.SoftCurrency = 240, .Cards = Cards(services, 4)}, [](BagPresenter&) {});
}

// ShowPrize is never called here, so the presenter stays as PrepareShowWithoutBag leaves it.
ViewController::Pointer MakeWaitingBag(const Services& services) {
  return Bag(services, "", [](BagPresenter& bag) { bag.PrepareShowWithoutBag(); });
}

ViewController::Pointer MakeFilmOfItsOwn(const Services& services) {
  return Bag(services, "king", {.Cards = Cards(services, 4)}, [](BagPresenter&) {});
}

// Uses the helper without prizes, because the other one would call ShowBag. PrepareShowWithoutBag
// takes its place and comes before ShowPrize. The cards are made only when the screen is shown,
// from the lambda's own copy of `services`.
ViewController::Pointer MakeTowerPrize(const Services& services) {
  return Bag(services, "tof", [=](BagPresenter& bag) {
    bag.PrepareShowWithoutBag();
    bag.ShowPrize({.Cards = Cards(services, 4)});
    bag.StartRewardsAnimation();
  });
}

// Advances the bag one step every 0.05 seconds until it is in the reroll state or a later one, so
// the order of the values in BagReveal::State matters. `bag` is tested before each step, because
// the presenter may be destroyed during the wait.
core::Routine TapThrough(core::Ref<BagPresenter> bag) {
  while (bag && bag->State() < BagReveal::State::Reroll) {
    bag->NextReward();
    co_await core::Seconds(0.05);
  }
}

// Shows a champion with two forms.
ViewController::Pointer MakeBothForms(const Services& services) {
  const metagame::ItemConfigCollection& items = *services->Configs->ItemsConfig;
  const auto& all = items.GetAllItemsOfType(ItemType::CHARACTER);
  // Takes the first champion that has a second form. The config must contain one, because the
  // result is dereferenced below.
  const auto both =
      std::ranges::find_if(all, [&](const auto* item) { return items.GetSecondaryOf(item->Id); });
  std::vector<BagItemPrizeData> cards = Cards(services, 3);
  cards.push_back(PrizeDataFactory(services).CreateItemPrizeData((*both)->Id, 1, false));
  return Bag(services, "gold", {.Cards = std::move(cards), .SkipCardReveal = true},
             [](BagPresenter& bag) { bag.StartRoutine(TapThrough(&bag)); });
}

ViewController::Pointer MakeCardOut(const Services& services) {
  std::vector<BagItemPrizeData> cards = Cards(services, 5);
  // Moves the rarest card to the front and keeps the cyclic order of the others: a b C d e becomes
  // C d e a b. Among equally rare cards the first one wins.
  std::ranges::rotate(cards, std::ranges::max_element(cards, {}, &BagItemPrizeData::Rarity));
  return Bag(services, "king", {.Cards = cards}, [](BagPresenter& bag) { bag.StartRewardsAnimation(); });
}

ViewController::Pointer MakeCoinsOut(const Services& services) {
  return Bag(services, "silver", {.SoftCurrency = 1240, .Cards = Cards(services, 4)},
             [](BagPresenter& bag) { bag.StartRewardsAnimation(); });
}

// With SkipCardReveal set, a single NextReward leads to the summary. The button text is passed
// with both types of summary.
ViewController::Pointer Summary(const Services& services, size_t cards, SummarizeScreenType type) {
  return Bag(services, "gold",
             {.SoftCurrency = 240,
              .HardCurrency = 5,
              .Cards = Cards(services, cards),
              .SummarizeScreen = type,
              .CustomButtonText = Localizer::Localize("button_collect"),
              .SkipCardReveal = true},
             [](BagPresenter& bag) { bag.NextReward(); });
}

ViewController::Pointer MakeSummary(const Services& services) {
  return Summary(services, 5, SummarizeScreenType::TapToContinue);
}
ViewController::Pointer MakeLongSummary(const Services& services) {
  return Summary(services, 9, SummarizeScreenType::CustomButton);
}

ViewController::Pointer MakeSinglePrize(const Services& services) {
  return Bag(services, "gold", {.Cards = Cards(services, 1), .SkipCardReveal = true},
             [](BagPresenter& bag) { bag.NextReward(); });
}
// Two currencies and one card make three prizes.
ViewController::Pointer MakeThreePrizes(const Services& services) {
  return Bag(services, "king",
             {.SoftCurrency = 240, .HardCurrency = 5, .Cards = Cards(services, 1), .SkipCardReveal = true},
             [](BagPresenter& bag) { bag.NextReward(); });
}
// A purchase has no bag, so the calls follow the same order as in MakeTowerPrize, with one more
// step to reach the summary.
ViewController::Pointer MakePurchase(const Services& services) {
  return Bag(services, "", [](BagPresenter& bag) {
    bag.PrepareShowWithoutBag();
    bag.ShowPrize({.HardCurrency = 500, .SkipCardReveal = true});
    bag.NextReward();
  });
}

ViewController::Pointer MakeReroll(const Services& services) {
  return Bag(services, "platinum", {.SoftCurrency = 80, .Cards = Cards(services, 7)}, [](BagPresenter& bag) {
    // Set before the taps begin, because TapThrough runs straight on to the reroll state.
    bag.SetupRerollsLeft(2);
    bag.StartRoutine(TapThrough(&bag));
  });
}

ViewController::Pointer MakeFullWildcards(const Services& services) {
  const PrizeDataFactory make(services);
  const metagame::ItemConfig& card = *services->Configs->ItemsConfig->GetAllItemsOfType(ItemType::SHOES)[2];
  // These numbers have to agree with each other. The wallet goes from 98 to the cap of 100, so 2
  // of the 5 wildcards granted are stored and the other 3 are converted. The conversion therefore
  // lists 3 of `card`.
  const metagame::WildcardCapResult report{.Granted = 5,
                                           .Cap = 100,
                                           .WalletBefore = 98,
                                           .WalletAfter = 100,
                                           .Stored = 2,
                                           .Converted = 3,
                                           .CapReached = true,
                                           .Conversion = {{.Card = {{card.Id, 3}}}}};
  const std::string wildcard(metagame::MetagameBoostersConfig::kWildcardCommonId);
  return Bag(services, "gold", {.Cards = {make.CreateBoosterPrizeData(wildcard, 5, &report)}},
             [](BagPresenter& bag) { bag.StartRewardsAnimation(); });
}

ViewController::Pointer MakeNewCard(const Services& services) {
  std::vector<BagItemPrizeData> cards = Cards(services, 7);
  // A copy of the rarest card, marked as new because Cards clears that flag.
  BagItemPrizeData best = *std::ranges::max_element(cards, {}, &BagItemPrizeData::Rarity);
  best.IsNewCard = true;
  return CreateNewCardViewController(services, best);
}

ViewController::Pointer MakeNewTitle(const Services& services) {
  const match::PlayerTitle title{.Id = "ace",
                                 .LocalizationKey = "player_title_legend",
                                 .AssetData = {{.Position = 1, .League = "grand_tour"}}};
  return CreateNewCardViewController(services,
                                     PrizeDataFactory(services).CreateTitlePrizeData(title.Id, &title));
}

ViewController::Pointer MakeNewCharacter(const Services& services) {
  const auto& all = services->Configs->ItemsConfig->GetAllItemsOfType(ItemType::CHARACTER);
  return CreateNewCharacterViewController(services, all[1]->Id);
}

ViewController::Pointer MakeLegend(const Services& services) {
  const auto& all = services->Configs->ItemsConfig->GetAllItemsOfType(ItemType::CHARACTER);
  // Takes the first legendary champion. As in MakeBothForms, the config must contain one.
  const auto legend = std::ranges::find_if(all, [&](const auto* item) {
    return services->ItemAssets->GetCharacterItemAsset(item->Id).IsLegendary;
  });
  return CreateNewCharacterViewController(services, (*legend)->Id);
}

ViewController::Pointer MakeSignatureMove(const Services& services) {
  const auto& moves = services->Configs->SignatureMovesConfig->SignatureMoveCollection();
  return CreateSignatureMoveRewardViewController(services, moves.AtIndex(0).first, true);
}

ViewController::Pointer MakePrismBag(const Services& services) {
  using Type = metagame::PlayerMaxedCardTradeOptionType;
  const metagame::ItemConfigCollection& items = *services->Configs->ItemsConfig;
  // MakePrismBagCards selects an option by its id, so the ids here and there must match.
  return CreatePrismBagOpenViewController(
      services,
      {.ResourceId = items.GetAllItemsOfType(ItemType::RACKET)[1]->Id,
       .ResourceQuantity = 40,
       .Options = {{"1", items.GetAllItemsOfType(ItemType::GRIP)[3]->Id, 12, Type::TradeOptionItem},
                   {"2", items.GetAllItemsOfType(ItemType::STRING)[2]->Id, 5, Type::TradeOptionItem},
                   {"3", "", 900, Type::TradeOptionSoftCurrency}}});
}

ViewController::Pointer MakePrismBagCards(const Services& services) {
  // The view's own methods are needed, but MakePrismBag returns the base type. The cast isn't
  // checked, so MakePrismBag must keep returning a PrismBagOpenViewController.
  const auto bag = std::static_pointer_cast<PrismBagOpenViewController>(MakePrismBag(services));
  bag->TView().Show();
  // The order matters: the view is shown, two taps advance it, and only then is a card selected.
  for (int tap = 0; tap < 2; ++tap) bag->TView().OnTap();
  bag->TView().SelectCard("1");
  return bag;
}

ViewController::Pointer BagInPlace(const Services& services, int32_t place) {
  // An empty slot is reported as an error instead of opening a view without a bag. `place` counts
  // from 0, so the list below needs bags in the first and the third slot.
  if (services->Caches->BagCache->MatchBags().at(size_t(place)).IsEmpty)
    throw core::InvalidOperation("this player has too few bags");
  return CreateBagContentViewController(services, std::make_shared<NullWalletViewController>(), place);
}

// Shows the bag in the league whose bonus has the longest text.
ViewController::Pointer MakeShopBag(const Services& services) {
  // The league must be in the cache before the controller is made, because the bonus depends on
  // it. This writes to the cache behind `services`, not to a copy, so the league stays set after
  // the screen is gone.
  services->Caches->LeagueCache->UpdateCache(json::Object({{"leaderboardId", "best"},
                                                           {"type", "grandSlam"},
                                                           {"validUntil", "2099-01-01T00:00:00Z"},
                                                           {"rank", 1}}));
  const ShopBagsInfo bag{
      .CellTitle = Localizer::Localize("bag_super_epic_name"),
      .BagSprite = core::Make<assets::AssetPromise<Sprite>>(Sprites::Find("epic_bag")),
      .CellPrice = 1250,
      .Content = {
          .TotalLoot = 60, .RareNumber = 12, .EpicNumber = 4, .UniqueNumber = 1, .StringAmount = 1200}};
  return core::Make<BagRankingContentViewController>(services, nullptr, bag, true);
}

ViewController::Pointer MakeCappedBag(const Services& services) {
  // value() throws if there is no description for this bag and league.
  const auto popup =
      CreateRankingBagPopupController(services, DescribeBag(services, "gold", "Tour1").value(), nullptr);
  popup->TView().SetupPrizeCapped(true);
  return popup;
}

// The table is constexpr, so its lambdas can't have captures that exist only at run time. They
// have to return exactly ViewController::Pointer, because a function pointer doesn't convert the
// result.
constexpr ListedScreen kScreens[] = {
    {"ClosedBag", MakeClosedBag, 2.4f},
    {"BagWaiting", MakeWaitingBag},
    {"BagOwnFilm", MakeFilmOfItsOwn, 0.9f},
    {"BagTowerPrize", MakeTowerPrize, 2.5f},
    {"BagBothForms", MakeBothForms, 8},
    {"BagCardOut", MakeCardOut, 4.5f},
    {"BagCoinsOut", MakeCoinsOut, 2.5f},
    {"BagWildcardsFull", MakeFullWildcards, 5.2f},
    {"BagReroll", MakeReroll, 3},
    {"BagSummary", MakeSummary, 2},
    {"BagSummaryLong", MakeLongSummary, 2},
    {"BagSummaryOne", MakeSinglePrize, 2},
    {"BagSummaryThree", MakeThreePrizes, 2},
    {"BagSummaryBought", MakePurchase, 2},
    {"NewCardView", MakeNewCard, 5.5f},
    {"NewTitleView", MakeNewTitle, 5.5f},
    {"NewCharacterView", MakeNewCharacter, 5.5f},
    {"NewLegendView", MakeLegend, 5.5f},
    {"SignatureMoveRewardView", MakeSignatureMove, 2.5f},
    {"PrismBagOpenView", MakePrismBag, 2.5f},
    {"PrismBagCards", MakePrismBagCards, 2.5f},
    {"BagContentView", [](const Services& services) { return BagInPlace(services, 2); }},
    {"BagUnlocking", [](const Services& services) { return BagInPlace(services, 0); }},
    {"BagForSale", MakeShopBag},
    {"BagCappedByLeague", MakeCappedBag},
    {"BagSlotsFullView",
     [](const Services& services) -> ViewController::Pointer {
       // Without the return type written out, the lambda would return whatever pointer type this
       // call has.
       return CreateBagSlotsFullViewController(services);
     }},
};

}  // namespace

// With constinit, the folder is ready before any dynamic initialiser runs.
constinit const ScreenFolder RewardScreens{"rewards", kScreens};

}  // namespace ui
