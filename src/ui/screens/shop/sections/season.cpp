#include "assets/factories/item_assets_factory.h"
#include "engine/core/scene_object.h"
#include "engine/ui/enclosures.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/progress/metagame_season_cache.h"
#include "metagame/shop/premium.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/purchase_loading_modal.h"
#include "ui/screens/common/character_picture.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/offers/offer_words.h"
#include "ui/screens/season/pro_pass_popup.h"
#include "ui/screens/shop/sections/sections.h"
#include "ui/screens/shop/shop_purchases.h"

namespace ui {

namespace {

using metagame::PlayerSeason;

constexpr float kSeasonHeight = 616, kWidth = 580, kMiddle = 330;  // kWidth, kMiddle: of the texts

// Offers the pro pass, with the season's champion or the player's own. A touch opens the pass's popup.
class ShopSeasonCardView : public RegularView {
 public:
  static ShopSeasonCardView& Create(const SeasonAssets& look, bool isClassic) {
    const SeasonAssets::ShopCustomizationData& shop = look.ShopCustomization;
    RectTransform& rect = RectTransform::Create("ShopSeasonCardView", nullptr);
    rect.SetSize({ShopSection::Width, kSeasonHeight});
    auto& view = rect.GetObject().Add<ShopSeasonCardView>();
    Image& border = theme::CreatePanel(rect, {}, Surface(core::Color::White, 52).Shadow(0, 12));
    border.GetRect().Fill();
    border.GetObject().Add<AnimatedButton>().Clicked.Add<&ShopSeasonCardView::PurchaseClicked>(&view);
    Image& panel = theme::CreatePanel(border, {}, Surface(Fill::Of(look.Background.Gradient), 46));
    panel.takesTouches = false;
    panel.GetRect().Fill(8, 8, 8, 8);
    panel.GetObject().Add<ShapeMask>();

    if (!look.Background.Sprite.empty()) {
      Image& picture = theme::CreateIcon(panel, look.Background.Sprite);
      picture.preserveAspect = false;
      Put(picture, {0.5f, 0.5f}, {}, {ShopSection::Width - 16, kSeasonHeight - 16}, shop.BackgroundOverride);
    }
    if (const Fill fill = Fill::Of(look.Background.LeftBarGradient); !fill.IsClear()) {
      Image& bar = theme::CreatePanel(panel, {}, Surface(fill));
      bar.takesTouches = false;
      theme::Pin(bar, {0, 0.5f}, {kMiddle, 0}, {2 * kMiddle, kSeasonHeight - 16});  // behind the texts
    }

    theme::Pin(theme::CreateIcon(panel, "glow"), {1, 0.5f}, {-190, 0}, {580, 580});
    const core::Vector2 size{660, 540}, place{-86, size.y / 2};
    RectTransform& champion = RectTransform::Create("Champion", &panel.GetTransform());
    const bool hasOther = !isClassic && !shop.CharacterProPassRevamp.empty();
    const std::string& character = hasOther ? shop.CharacterProPassRevamp : look.Character;
    Put(champion, {1, 0}, place, size,
        hasOther ? shop.CharacterOverrideProPassRevamp : shop.CharacterOverride);
    view._champion = &champion;
    if (character.empty())
      view._character = &CharacterPicture::Create(champion, champion.Size(), {0.98f, 2.14f});
    else
      theme::CreateIcon(champion, character).GetRect().SetSize(champion.Size());

    const auto text = [&](theme::Lettering lettering, core::Color color, float above) {
      lettering.style.leastScale = 0.5f;
      Text& made = theme::CreateText(panel, "", lettering.At(Align::Left));
      made.look.outlineColor = made.look.shadowColor = look.Line();
      made.color = color;
      return &theme::Pin(made, {0, 1}, {kMiddle, -above}, {kWidth, 80});
    };
    view._seasonNumber = text(theme::Strong(core::Color::White, 40), look.TextColors.TitleTextColor, 60);
    view._seasonNumber->SetEnabled(shop.ShowSeasonNumber);
    view._seasonName = text(theme::Title(68), look.TextColors.TitleTextColor, 122);
    const std::string& logo = shop.Logo.empty() ? look.Logo : shop.Logo;
    view._seasonName->SetEnabled(logo.empty());
    if (!logo.empty())
      Put(theme::CreateIcon(panel, logo), {0, 1}, {kMiddle, -122}, {kWidth, 120}, shop.LogoOverride);
    view._perks = &BattlePassPerksSummaryView::CreatePlates(panel);
    theme::Pin(*view._perks, {0, 1}, {kMiddle, -314}, {kWidth, 276});

    auto& start = CreateTextButton(border, "Start", "", theme::ButtonStyle::Orange);
    theme::Pin(start, {0, 0}, {kMiddle + 8, 88}, {kWidth, 100});
    Localizer::ApplyLocalization(&theme::CaptionOf(start), "season_start_pro_pass_now");
    start.Clicked.Add<&ShopSeasonCardView::PurchaseClicked>(&view);
    Image& plate = theme::CreatePanel(panel, {}, Surface(Fill::Of(look.Background.ContentGradient), 24));
    plate.takesTouches = false;
    theme::Pin(plate, {1, 0}, core::Vector2{-190, 68} + shop.BadgePosition,
               {344, 96});  // beside the button, in front of the champion
    view._footnote = &theme::CreateText(plate, "", theme::Strong(core::Color::White, 34).Wrapped());
    view._footnote->GetRect().Fill(16, 6, 16, 6);
    view._loading = &PurchaseLoadingModal::Create(border);
    return view;
  }

  core::Event<> PurchaseClicked;

  void SetupSeason(const PlayerSeason& season, const metagame::PremiumPerksConfig& perks) {
    Localizer::ApplyLocalization(
        _seasonNumber.Get(), ToUpper(Localizer::Localize("season_title_label", {season.Season.Numeration})));
    Localizer::ApplyLocalization(_seasonName.Get(), ToUpper(Localizer::Localize(season.Season.NameKey)));
    _perks->ApplyPremiumPerks(perks);
  }
  // Mirrors the champion if needed, so that their racket always points towards the texts.
  void TurnChampion() { _champion->SetLocalScale({theme::RectOf(*this).IsMirrored() ? -1.f : 1.f, 1, 1}); }
  void SetupPrice(const Services& services) {
    Localizer::ApplyLocalization(_footnote.Get(), PriceMessage(services));
  }
  void SetLoading(bool isLoading) { _loading->SetActive(isLoading); }
  void SetupCharacter(const Services& services) {
    if (!_character) return;  // the season has its own champion
    const metagame::Deck& deck = services->Caches->PlayerInventoryCache->ActiveDeck();
    _character->Setup(services->ItemAssets->GetLook(deck.ItemIds(), deck.Skin).OnPoster());
  }

 private:
  static void Put(theme::Parent picture, core::Vector2 anchor, core::Vector2 place, core::Vector2 size,
                  const SeasonAssets::Placement& other) {
    RectTransform& rect = *RectTransform::Of(&picture.transform);
    rect.SetAnchors(anchor, anchor);
    other.Apply(rect, place, size);
  }
  static LocalizedString PriceMessage(const Services& services) {
    const metagame::MetagamePremiumConfig& config = *services->Configs->PremiumConfig;
    std::string price = PriceOf(services, {.Sku = config.Pricing.WeeklyProductSku()});
    if (price.empty()) price = Localizer::Localize("get").Text;
    const LocalizedString week = Localizer::Localize("week");
    return services->Caches->PremiumCache->FreeTrialEnabled()
               ? Localizer::Localize("season_shop_free_trial_disclaimer", {config.FreeTrialDays, price, week})
               : Localizer::Localize("season_pricing_label", {price, week});
  }

  core::Ref<Text> _seasonNumber, _seasonName, _footnote;
  core::Ref<BattlePassPerksSummaryView> _perks;
  core::Ref<CharacterPicture> _character;
  core::Ref<RectTransform> _champion;
  core::Ref<PurchaseLoadingModal> _loading;
};

class ShopSeasonCardViewController : public ShopSectionViewController<ShopSeasonCardView> {
 public:
  ShopSeasonCardViewController(const HubRef& hub, const PlayerSeason& season, const SeasonAssets& look)
      : ShopSectionViewController(ShopSeasonCardView::Create(look, HasClassicPass(hub->Services))),
        _hub(hub) {
    TView().PurchaseClicked.Add<&ShopSeasonCardViewController::OfferPass>(this);
    ApplyPassLayout(hub->Services, theme::RectOf(TView()));
    TView().TurnChampion();
    TView().SetupSeason(season, hub->Services->Caches->PremiumCache->Perks());
    UpdateCells();
  }
  void UpdateCells() override {
    TView().SetupPrice(_hub->Services);
    TView().SetLoading(ShopPurchases::IsPaying());
  }

 protected:
  void Present() override { TView().SetupCharacter(_hub->Services); }

 private:
  void OfferPass() {
    if (ShopPurchases::IsPaying()) return;
    OfferProPass(*_hub->Hub, _hub->Services,
                 {.Location = "ShopBattlePassBanner", .IsContextual = false, .OffersFreeTier = false});
  }

  const HubRef _hub;
};

}  // namespace

ShopSectionPlans PlanSeason(const ShopRef& shop) {
  const HubRef& hub = shop->Hub;
  const metagame::MetagameCacheCollection& caches = *hub->Services->Caches;
  const metagame::MetagamePremiumCache& premium = *caches.PremiumCache;
  const std::shared_ptr<const PlayerSeason> season = caches.SeasonCache->CurrentSeason();
  if (!season || !premium.IsEnabled() || premium.IsActive() || premium.IsPurchaseBlocked) return {};
  const metagame::Asset& asset = season->Season.CustomizationAsset;
  const bool hasLook = HasBundle(shop, asset.Bundle);  // if not, the game's own look is used
  const auto look = hasLook ? LoadSeasonAssets(hub->Services, asset)->AssetOrDefault()
                            : std::make_shared<const SeasonAssets>();
  const SeasonAssets::ShopCustomizationData& colors = look->ShopCustomization;
  const theme::Tone tone{.light = colors.SubtitleBackgroundGradient.Evaluate(0),
                         .dark = colors.TitleBackgroundColor};
  return {{.Key = season->Id() + (hasLook ? "" : "/plain"),
           .Heading = {.Title = Localizer::Localize("pro_pass_button"),
                       .Subtitle = Localizer::Localize("shop_pro_pass_description"),
                       .Picture = colors.TitleSprite,
                       .Tone = tone,
                       .Ink = colors.TitleColor,
                       .SubtitleInk = colors.SubtitleColor},
           .Height = kSeasonHeight,
           .Create = [hub, season, look] {
             return ShopSectionPlan::Made(core::Make<ShopSeasonCardViewController>(hub, *season, *look));
           }}};
}

}  // namespace ui
