/*
 * Builds offer popups, shop tiles and home screen buttons in chosen states, and lists them by name
 * in a ScreenFolder. Each entry of the table points to a function that takes only the services and
 * returns a view controller. Many of these functions copy an offer from the shop stock and give it
 * another reward and price; others write a state into a shared cache and then create the
 * controller for it. That order matters, and what was written remains in the cache afterwards.
 * Items are picked by fixed index, so the configs and the stock must hold enough entries.
 */
#include "assets/characters/look.h"
#include "assets/factories/bag_assets_repository.h"
#include "assets/factories/item_assets_factory.h"
#include "engine/core/date_time.h"
#include "engine/core/folders.h"
#include "engine/core/json.h"
#include "engine/ui/canvas.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/champion_badge.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "metagame/shop/one_time_offer_cache.h"
#include "metagame/shop/piggy_bank.h"
#include "metagame/shop/rolling_offer.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/popup/generic_popup.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/offers/champion_badge_popup.h"
#include "ui/screens/offers/coins_piggy_bank_popup.h"
#include "ui/screens/offers/double_loss_offer.h"
#include "ui/screens/offers/gems_promotion_popup.h"
#include "ui/screens/offers/offer_button.h"
#include "ui/screens/offers/offer_info.h"
#include "ui/screens/offers/offer_screen.h"
#include "ui/screens/offers/piggy_bank_popup.h"
#include "ui/screens/offers/piggy_bank_shop.h"
#include "ui/screens/offers/purchase_handler.h"
#include "ui/screens/offers/remove_ads_popup.h"
#include "ui/screens/offers/rolling_offer_popup.h"
#include "ui/screens/screen_list.h"

namespace ui {

namespace {

using metagame::Offer;

// The stock needs at least one special offer, since `front()` on an empty container is undefined.
// The offer is shared with the stock, hence the pointer to const: to change it, work on a copy as
// `Holding` and `As` do.
std::shared_ptr<const Offer> Welcome(const Services& services) {
  return services->Caches->PlayerShopCache->Stock().SpecialOffers.front();
}
std::shared_ptr<const Offer> OfTour(const Services& services) {
  return services->Caches->PlayerShopCache->Stock().ArenaOffers.front();
}

// Returns an offer with the given reward.
std::shared_ptr<const Offer> Holding(const Services& services, metagame::PackReward reward,
                                     metagame::BuyInfo price) {
  // Copying an Offer copies only the pointer to its pack, so at this point the pack is still the
  // one in the stock. Name and look also come from this first remote offer, which must exist.
  const auto offer =
      std::make_shared<Offer>(*services->Caches->PlayerShopCache->Stock().RemoteOffers.front());
  // The pack needs a copy of its own before reward and price are replaced, or the change would
  // show up in the shop's offer too. Its other fields keep the values of the stock's pack.
  const auto pack = std::make_shared<metagame::PurchasePackData>(*offer->Pack);
  pack->Reward = std::move(reward);
  pack->BuyInfo = std::move(price);
  offer->Pack = pack;
  return offer;
}

ViewController::Pointer Popup(const Services& services, std::shared_ptr<const Offer> offer) {
  return CreateOfferInfoViewController(services, std::move(offer),
                                       std::make_shared<NullWalletViewController>(), "Menu");
}

ViewController::Pointer MakeWelcome(const Services& services) { return Popup(services, Welcome(services)); }
ViewController::Pointer MakeTour(const Services& services) { return Popup(services, OfTour(services)); }

ViewController::Pointer MakeStrings(const Services& services) {
  metagame::PackReward reward{.SoftCurrency = 5000};
  // `Items` maps an item's id to an amount, here 20 of the fourth string. The config must
  // therefore have at least four strings.
  reward.Items[services->Configs->ItemsConfig->GetAllItemsOfType(metagame::ItemType::STRING)[3]->Id] = 20;
  return Popup(services, Holding(services, reward, {.SoftCurrency = 2500}));
}

ViewController::Pointer MakeOutfit(const Services& services) {
  // `Skins` takes ids, which are the keys of the skin config. The first entry is used, whichever
  // the container's order puts there, so the config must not be empty.
  const metagame::PackReward reward{.SoftCurrency = 5000,
                                    .Skins = {services->Configs->SkinsConfig->GetConfigs().begin()->first}};
  return Popup(services, Holding(services, reward, {.HardCurrency = 400}));
}

// Mixes both currencies, chests, three types of items, a booster and tickets, so that the popup
// has to lay out a long list of rewards. The items are the third of each type.
ViewController::Pointer MakeMany(const Services& services) {
  const metagame::ItemConfigCollection& items = *services->Configs->ItemsConfig;
  metagame::PackReward reward{.HardCurrency = 1500, .SoftCurrency = 12000};
  // Goes together with `Chests`: each reward here that has chests sets the tour as well.
  reward.ChestsTour = "Tour1";
  reward.Chests["king"] = 2;
  for (const auto type :
       {metagame::ItemType::CHARACTER, metagame::ItemType::SHOES, metagame::ItemType::STRING})
    reward.Items[items.GetAllItemsOfType(type)[2]->Id] = 12;
  reward.Boosters[std::string(metagame::MetagameBoostersConfig::kWildcardCommonId)] = 5;
  reward.Tickets["gacha_academy"] = 3;
  return Popup(services, Holding(services, reward, {.HardCurrency = 900}));
}

// Returns a copy that is shown as another type of content. The name is cleared so that the one of
// the copied offer doesn't carry over. The pack is still shared with the source, so change nothing
// but metadata here.
std::shared_ptr<const Offer> As(std::shared_ptr<const Offer> offer, metagame::OfferContentType type) {
  const auto special = std::make_shared<Offer>(*offer);
  special->Metadata.Name = {};
  special->Metadata.Customization.ContentType = type;
  return special;
}

ViewController::Pointer MakeCharacterOffer(const Services& services) {
  metagame::PackReward reward{.SoftCurrency = 4000};
  reward.Items[services->Configs->ItemsConfig->GetAllItemsOfType(metagame::ItemType::CHARACTER)[3]->Id] = 12;
  return Popup(services, As(Holding(services, reward, {.HardCurrency = 300}),
                            metagame::OfferContentType::CharacterUnlockedOffer));
}

// A champion's cards with an outfit.
ViewController::Pointer MakeLimitedOffer(const Services& services) {
  const auto& outfit = *services->Configs->SkinsConfig->GetConfigs().begin();
  metagame::PackReward reward{.Skins = {outfit.first}};
  // The item's id is taken from the outfit, so the cards and the outfit belong to the same
  // champion even if the config's first skin changes.
  reward.Items[outfit.second.EquippableItemId] = 12;
  // `As` returns a pointer to const, so one more copy is needed before the flag can be set.
  const auto offer = std::make_shared<Offer>(
      *As(Holding(services, reward, {.HardCurrency = 300}), metagame::OfferContentType::CharacterOffer));
  offer->Metadata.Customization.IsLimitedOffer = true;
  return Popup(services, offer);
}

ViewController::Pointer MakeBagItemOffer(const Services& services) {
  metagame::PackReward reward;
  reward.ChestsTour = "Tour1";
  reward.Chests["king"] = 2;
  reward.Items[services->Configs->ItemsConfig->GetAllItemsOfType(metagame::ItemType::RACKET)[3]->Id] = 30;
  // The price is a store product rather than an amount of currency, unlike in the offers above.
  return Popup(services, As(Holding(services, reward, {.Sku = "com.orvaneworks.courtfall.welcome"}),
                            metagame::OfferContentType::BagItemOffer));
}

// Offers as in the shop's sections.
ViewController::Pointer MakeShopOffers(const Services& services) {
  // This canvas is only the ground. The offers are controllers of their own, which `Screen`
  // attaches as its children.
  auto& ground = Canvas::Create("Offers").GetObject().Add<CanvasView>();
  theme::CreateBackground(ground);
  struct Screen final : ViewControllerImplementation<CanvasView> {
    Screen(CanvasView& view, const Services& services)
        : ViewControllerImplementation(view), _services(services) {}
    // Places one whole offer above two halves. The halves sit at x -260 and 260 with the same y,
    // so they are symmetrical about the middle.
    void Present() override {
      const metagame::ShopStock& stock = _services->Caches->PlayerShopCache->Stock();
      Add(stock.SpecialOffers.front(), OfferView::Layout::Whole, {0, 500});
      Add(stock.RemoteOffers.front(), OfferView::Layout::Half, {-260, -260});
      const auto strings =
          _services->Configs->ItemsConfig->GetAllItemsOfType(metagame::ItemType::STRING)[1]->Id;
      metagame::PackReward duo;
      duo.ChestsTour = "Tour1";
      duo.Chests["gold"] = 2;
      duo.Items[strings] = 10;
      Add(Holding(_services, duo, {.Sku = "com.orvaneworks.courtfall.welcome"}), OfferView::Layout::Half,
          {260, -260});
    }
    // Each tile gets its own controller and wallet. The controller is attached as a child first,
    // and its view is then moved from its default place.
    void Add(const std::shared_ptr<const Offer>& offer, OfferView::Layout layout, core::Vector2 place) {
      const auto screen = core::Make<OfferViewController>(_services, offer, layout,
                                                          std::make_shared<NullWalletViewController>());
      AttachViewController(screen, RelativeViewPlacement::Above);
      theme::RectOf(screen->TView()).SetOffset(place);
    }
    // Held by value because the screen outlives the call of `MakeShopOffers`, and a reference to
    // its parameter could dangle by the time `Present` runs.
    const Services _services;
  };
  return core::Make<Screen>(ground, services);
}

ViewController::Pointer MakeGems(const Services& services) {
  return CreateCurrencyPromotionViewController(services, std::make_shared<NullWalletViewController>(), 20,
                                               "Offer");
}

ViewController::Pointer MakeGemsPlus(const Services& services) {
  const auto& strings = services->Configs->ItemsConfig->GetAllItemsOfType(metagame::ItemType::STRING);
  auto& view = GemsPromotionView::Create("GemsPlusPromotionView", 560);
  // The size drives the whole cell: size 1 has 500 gems, one gold bag and 10 strings, size 2 has
  // 1000, two gold bags and 20, size 3 has 1500, three king bags and 30. It is also the index of
  // the string, so entry 0 is skipped and four strings are needed.
  for (int32_t size = 1; size <= 3; ++size) {
    const std::string& string = strings[size_t(size)]->Id;
    const auto bag = services->BagAssets->GetBagAssetsByType(size == 3 ? "king" : "gold");
    view.AddCell(
        {.cellId = std::to_string(size),
         .OfferedSku = "gems",
         .HardCurrency = 500 * size,
         .cellPrice = "$4.99",
         .Bag = {services->BagAssets->GetBagSpritePromise(bag), Localizer::Localize(bag->NameKey), size},
         .String = {services->ItemAssets->GetItemSprite(string), services->ItemAssets->GetItemName(string),
                    10 * size}});
  }
  // Uses the second character in the config, so there must be at least two. The look is made from
  // the items that `OfferItems` picks for this character.
  view.SetupCharacter(services->ItemAssets->GetLook(
      assets::ItemAssetsFactory::OfferItems(
          services->Configs->ItemsConfig->GetAllItemsOfType(metagame::ItemType::CHARACTER)[1]->Id,
          *services->Configs->ItemsConfig, true),
      ""));
  return core::Make<PopupViewController<GemsPromotionView>>(view);
}

// The shop's rolling offer after the first `taken` steps.
ViewController::Pointer Rolling(const Services& services, int32_t taken) {
  json::Value chain =
      json::ParseFile(core::Folders::Content() / "metagame" / "store.json")["rollingOffers"][0];
  const auto now = core::DateTime::FromUnixSeconds(services->Clock->Now());
  // Replaces the end given in the description, so that the offer is running whenever the screen is
  // opened. With 62 hours, 2 days and 14 hours are left.
  chain.Set("end", (now + std::chrono::hours(62)).Format("yyyy-MM-ddTHH:mm:ssZ"));
  const auto offer = std::make_shared<metagame::RollingOffer>(chain, *services->Clock);
  // Steps are claimed from the first one on, without gaps, and before the controller is created.
  // With `taken` = 2, steps 0 and 1 are claimed and step 2 is the next to take.
  for (int32_t i = 0; i < taken; ++i) offer->SetClaimed(offer->Milestones[size_t(i)].Id);
  return CreateRollingOfferViewController(services, offer, std::make_shared<NullWalletViewController>(),
                                          "Menu");
}
ViewController::Pointer MakeRolling(const Services& services) { return Rolling(services, 2); }
ViewController::Pointer MakeRollingEnd(const Services& services) { return Rolling(services, 4); }

// Puts a piggy bank with the given points into the shared cache and opens its popup. The points
// also decide the expiry: 300 or more expire 30 hours from now, while fewer, such as 192 or 60,
// get the Unix epoch as their date.
ViewController::Pointer PiggyBank(const Services& services, int32_t points, PiggyBankPopupMode mode = {}) {
  // Formats a time relative to the clock, in hours; a negative number lies in the past, as with
  // the start 50 hours ago.
  const auto at = [&](int64_t hours) {
    const auto now = core::DateTime::FromUnixSeconds(services->Clock->Now());
    return (now + std::chrono::hours(hours)).Format("yyyy-MM-ddTHH:mm:ssZ");
  };
  services->Caches->PiggyBankCache->UpdateCache(json::Object(
      {{"piggyBank", json::Object({{"points", points},
                                   {"level", 1},
                                   {"resets", 0},
                                   {"tourID", "Tour2"},
                                   {"startedAt", at(-50)},
                                   {"expiresAt", points < 300 ? "1970-01-01T00:00:00Z" : at(30)}})}}));
  return CreatePiggyBankPopupViewController(services, std::make_shared<NullWalletViewController>(), "Menu",
                                            mode);
}
ViewController::Pointer MakePiggyBank(const Services& services) { return PiggyBank(services, 192); }
ViewController::Pointer MakeFullPiggyBank(const Services& services) { return PiggyBank(services, 300); }
ViewController::Pointer MakeEmptyPiggyBank(const Services& services) { return PiggyBank(services, 60); }
ViewController::Pointer MakePiggyBankTutorial(const Services&) {
  return CreatePiggyBankTutorialPopupViewController();
}

ViewController::Pointer MakePiggyBankShop(const Services& services) {
  // Called only for its side effect of filling the cache that the shop's view needs. The popup
  // that comes with it isn't wanted, so it is destroyed at once, before the ground is created.
  PiggyBank(services, 192)->Destroy();
  auto& ground = Canvas::Create("Shop").GetObject().Add<CanvasView>();
  theme::CreateBackground(ground);
  struct Screen final : ViewControllerImplementation<CanvasView> {
    Screen(CanvasView& view, const Services& services)
        : ViewControllerImplementation(view), _services(services) {}
    void Present() override {
      AttachViewController(CreatePiggyBankShopViewController(_services), RelativeViewPlacement::Above);
    }
    // A copy for the same reason as in `MakeShopOffers`: `Present` may run after the function has
    // returned.
    const Services _services;
  };
  return core::Make<Screen>(ground, services);
}

ViewController::Pointer MakeCoinsPiggyBank(const Services& services) {
  return CreateCoinsPiggyBankPopupViewController(services, std::make_shared<NullWalletViewController>());
}

ViewController::Pointer MakeDoubleLoss(const Services& services) {
  match::MatchEndOfferMessage offer;
  offer.Id = "double_defeat";
  offer.SoftCurrencyReward = 1000;
  offer.HardCurrencyCost = 30;
  // The controller gets no offer as an argument, so the offer has to be in the cache before the
  // controller is created.
  services->Caches->OneTimeOfferCache->AddOneTimeOffer("Tour2", offer);
  return CreateDoubleLossOfferViewController(services, std::make_shared<NullWalletViewController>());
}

ViewController::Pointer ChampionBadge(const Services& services, int32_t level, int32_t gems,
                                      int64_t hours = 0) {
  // `hours` is counted from now: 52 gives a badge that is still running, -1 one that ended an hour
  // ago. Zero doesn't mean "now" but selects the epoch below, and `end` is then unused.
  const auto end = core::DateTime::FromUnixSeconds(services->Clock->Now()) + std::chrono::hours(hours);
  services->Caches->ChampionBadgeCache->UpdateCache(json::Object(
      {{"championBadge", json::Object({{"hardCurrency", gems},
                                       {"level", level},
                                       {"refuseCount", 0},
                                       {"tourID", "Tour2"},
                                       {"usedLastChance", false},
                                       {"expiresAt", hours == 0 ? "1970-01-01T00:00:00Z"
                                                                : end.Format("yyyy-MM-ddTHH:mm:ssZ")}})}}));
  return CreateChampionBadgePopupViewController(services, std::make_shared<NullWalletViewController>(),
                                                "Menu");
}
ViewController::Pointer MakeChampionBadge(const Services& services) {
  return ChampionBadge(services, 2, 128);
}
ViewController::Pointer MakeNewChampionBadge(const Services& services) {
  return ChampionBadge(services, 1, 12);
}
ViewController::Pointer MakeFullChampionBadge(const Services& services) {
  return ChampionBadge(services, 5, 1200, 52);
}
ViewController::Pointer MakeLastChampionBadge(const Services& services) {
  return ChampionBadge(services, 3, 400, -1);
}
ViewController::Pointer MakeChampionBadgeInfo(const Services& services) {
  return CreateChampionBadgeInfoPopupViewController(services, 4);
}

ViewController::Pointer MakeStoreChoice(const Services&) {
  // The popup requires a callback for the choice. Nothing depends on the answer here, so it is
  // ignored.
  return CreateChooseStorePopupViewController([](std::optional<bool>) {});
}

// The buttons at the home screen's edge.
ViewController::Pointer MakeOfferButtons(const Services& services) {
  auto& ground = Canvas::Create("OfferButtons").GetObject().Add<CanvasView>();
  theme::CreateBackground(ground);
  const auto& items = *services->Configs->ItemsConfig;
  // Builds an offer around ten of the third item of a type, so that the buttons differ only by
  // what the reward contains.
  const auto holding = [&](metagame::ItemType type) {
    metagame::PackReward reward;
    reward.Items[items.GetAllItemsOfType(type)[2]->Id] = 10;
    return Holding(services, reward, {.SoftCurrency = 2500});
  };
  const auto tickets = Holding(services, {.Tickets = {{"gacha_academy", 3}}}, {.SoftCurrency = 2500});
  const auto withBag = As(holding(metagame::ItemType::SHOES), metagame::OfferContentType::BagItemOffer);
  // Lowered by 240 before each use, so the first of the seven buttons is at 660 and the last at
  // -780. Another offer in the list would be placed at -1020.
  float y = 900;
  for (const auto& offer :
       {Welcome(services), OfTour(services), holding(metagame::ItemType::STRING),
        holding(metagame::ItemType::CHARACTER), holding(metagame::ItemType::RACKET), tickets, withBag}) {
    auto& button = OfferButtonView::Create(ground, "OfferButtonView");
    SetupOffer(button, services, *offer);
    // Set once from the offer's remaining time; nothing in this function refreshes it later.
    button.SetRemainingTime(offer->RemainingTime(*services->Clock));
    theme::RectOf(button).SetOffset({0, y -= 240});
  }
  return core::Make<ViewControllerImplementation<CanvasView>>(ground);
}

ViewController::Pointer MakeRemoveAds(const Services& services) {
  return CreateRemoveAdsPopupViewController(services);
}

// The functions are stored as plain pointers and share one signature. That is why helpers with
// more parameters, such as `Rolling` and `ChampionBadge`, have a small wrapper for each state, and
// why some functions take services they don't use. Names with a suffix after an underscore show
// the same popup in another state.
constexpr ListedScreen kScreens[] = {
    {"OfferInfoView", MakeWelcome, 2},
    {"TourOfferInfoView", MakeTour, 2},
    {"StringOfferInfoView", MakeStrings, 2},
    {"OutfitOfferInfoView", MakeOutfit, 2},
    {"FullOfferInfoView", MakeMany, 2},
    {"CharacterUnlockedHomeOfferView", MakeCharacterOffer, 2},
    {"LimitedOfferInfoView", MakeLimitedOffer, 2},
    {"BagItemHomeOfferView", MakeBagItemOffer, 2},
    {"OfferStoreLayoutView", MakeShopOffers, 2},
    {"GemsPromotionView", MakeGems, 2},
    {"GemsPlusPromotionView", MakeGemsPlus, 2},
    {"RollingOfferPopupView", MakeRolling, 2},
    {"RollingOfferPopupView_End", MakeRollingEnd, 2},
    {"PiggyBankPopupView", MakePiggyBank},
    {"PiggyBankPopupView_Full", MakeFullPiggyBank},
    {"PiggyBankPopupView_Empty", MakeEmptyPiggyBank},
    {"PiggyBankTutorialPopupView", MakePiggyBankTutorial},
    {"PiggyBankShopView", MakePiggyBankShop},
    {"CoinsPiggyBankPopUpView", MakeCoinsPiggyBank},
    {"ChampionBadgePopupView", MakeChampionBadge},
    {"ChampionBadgePopupView_New", MakeNewChampionBadge},
    {"ChampionBadgePopupView_Full", MakeFullChampionBadge},
    {"ChampionBadgePopupView_LastChance", MakeLastChampionBadge},
    {"ChampionBadgeInfoPopupView", MakeChampionBadgeInfo},
    {"DoubleLossOfferView", MakeDoubleLoss},
    {"RemoveAdsPopupView", MakeRemoveAds},
    {"ChooseStorePopup", MakeStoreChoice},
    {"OfferButtonView", MakeOfferButtons, 2},
};

}  // namespace

// `constinit` makes the build fail if this ever needs code at startup, so other static
// initializers can read the list in any order.
constinit const ScreenFolder OfferScreens{"offers", kScreens};

}  // namespace ui
