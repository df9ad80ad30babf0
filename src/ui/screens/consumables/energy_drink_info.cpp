#include "ui/screens/consumables/energy_drink_info.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/format.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/metagame_item_client.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "presentation/hud/skills/booster_preferences.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/common/remote_download_popup.h"
#include "ui/screens/common/tour_lock.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/consumables/booster_unlocked.h"
#include "ui/screens/consumables/consumable_packs.h"
#include "ui/screens/feature_clients.h"

namespace ui {

using presentation::GameplayBoosterButtonPlacement;
using presentation::GameplayBoosterPreferences;

static const std::string kEnergyDrink(metagame::MetagameBoostersConfig::kEnergyDrinkBoosterId);

EnergyDrinkInfoPopupView& EnergyDrinkInfoPopupView::Create() {
  auto& view = PopupView::Create<EnergyDrinkInfoPopupView>("EnergyDrinkInfoPopupView", "energy_drink_name");
  Image& stage = theme::CreateStage(view.Panel(), {873, 400}, theme::CardSurface(theme::Tone::Epic));
  theme::Place(theme::CreateIcon(stage, "glow"), {}, {640, 640});
  theme::Place(theme::CreateIcon(stage, "energy_drink"), {}, {300, 300});
  view._quantity = &theme::Pin(theme::CreateLabel(stage, "energy_drink", ""), {0, 0}, {140, 60}, {220, 84});
  view._quantity->GetObject().name = "Quantity";
  view._infoButton =
      &theme::Pin(theme::CreateIconButton<AnimatedButton>(stage, "question"), {1, 1}, {-78, -78}, {112, 112});
  view._infoButton->GetObject().name = "Info";
  view._infoButton->Clicked.Add<&EnergyDrinkInfoPopupView::InfoClicked>(&view);

  Image& effect = theme::CreatePanel(view.Panel(), {873, 150}, theme::Row);
  effect.takesTouches = false;
  theme::Pin(theme::CreateIcon(effect, "stamina"), {0, 0.5f}, {70, 0}, {90, 90}).color =
      theme::Tone::Stamina.dark;
  RectTransform& words = RectTransform::Create("Words", &effect.GetTransform());
  words.Fill(136, 10, 24, 10);
  words.GetObject().Add<Column>(StackStyle{.spacing = 4, .stretch = true});
  CreateLocalizedText(words, "attribute_stamina_recovery_buff_label",
                      theme::Strong(theme::Ink, 42).At(Align::Left));
  CreateLocalizedText(words, "attribute_stamina_recovery_description",
                      theme::Plain(theme::SoftInk, 32).At(Align::Left).Wrapped());

  view._equipButton = &view.AddButton("Equip", "button_equip", view.EquipClicked);
  view._placementButton = &view.AddButton("Placement", "", view.PlacementClicked);
  view._packs = &ConsumablePacksView::Create(view.Panel(), theme::CaptionOf(*view._quantity));
  return view;
}

void EnergyDrinkInfoPopupView::Setup(int32_t quantity, bool isEquipped) {
  Text& counter = theme::CaptionOf(*_quantity);
  counter.SetText("x" + core::FormatNumber(quantity, "N0"));
  counter.look.fill = quantity > 0 ? core::Color::White : theme::Tone::Red.light;
  _equipButton->GetObject().SetActive(quantity > 0);
  const theme::ButtonStyle& style = isEquipped ? theme::ButtonStyle::Orange : theme::ButtonStyle::Green;
  theme::Dress(*_equipButton, style);
  theme::Dress(theme::CaptionOf(*_equipButton), theme::Caption(style));
  Localizer::ApplyLocalization(&theme::CaptionOf(*_equipButton),
                               isEquipped ? "button_unequip" : "button_equip");
}

void EnergyDrinkInfoPopupView::SetupInfo(bool enabled) { _infoButton->GetObject().SetActive(enabled); }

void EnergyDrinkInfoPopupView::SetupPlacement(bool isLeft) {
  Localizer::ApplyLocalization(
      &theme::CaptionOf(*_placementButton),
      isLeft ? "booster_energy_drink_button_placed_at_left" : "booster_energy_drink_button_placed_at_right");
}

EnergyDrinkInfoPopupViewController::EnergyDrinkInfoPopupViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, std::string location)
    : ExclusivePopupViewController(EnergyDrinkInfoPopupView::Create(), services->LiveopsTools),
      _services(services),
      _wallet(std::move(wallet)),
      _location(std::move(location)),
      _isEquipped((*services->Caches->PlayerBoosterInventoryCache)[kEnergyDrink].IsEquipped) {
  EnergyDrinkInfoPopupView& view = TView();
  view.EquipClicked.Add<&EnergyDrinkInfoPopupViewController::OnEquip>(this);
  view.PlacementClicked.Add<&EnergyDrinkInfoPopupViewController::OnPlacement>(this);
  view.InfoClicked.Add<&EnergyDrinkInfoPopupViewController::OnInfo>(this);
  view.Packs().Clicked.Add<&EnergyDrinkInfoPopupViewController::OnPack>(this);
  const auto& remote = _services->Configuration->RemoteConfiguration().BoostersConfiguration;
  ShowQuantity(Quantity());
  view.SetupInfo(remote.TutorialEnabled);
  view.SetupPlacement(GameplayBoosterPreferences::EnergyDrinkButtonPlacement() ==
                      GameplayBoosterButtonPlacement::Left);
  view.Packs().Setup(remote.PurchaseWithGemsEnabled ? GetConsumablesInfo(_services, kEnergyDrink)
                                                    : std::vector<ShopConsumableInfo>(),
                     Quantity());
}

void EnergyDrinkInfoPopupViewController::Present() {
  _wallet->AddOnView(TView());
  ExclusivePopupViewController::Present();
}

int32_t EnergyDrinkInfoPopupViewController::Quantity() const {
  return (*_services->Caches->PlayerBoosterInventoryCache)[kEnergyDrink].Quantity;
}

void EnergyDrinkInfoPopupViewController::ShowQuantity(int32_t quantity) {
  _shownQuantity = quantity;
  TView().Setup(quantity, _isEquipped);
}

void EnergyDrinkInfoPopupViewController::SetEquipped(bool isEquipped) {
  _isEquipped = isEquipped;
  CreateItemClient(_services)->EquipBooster(kEnergyDrink, isEquipped).Forget();
  ShowQuantity(_shownQuantity);
  EquipChanged(isEquipped);
}

void EnergyDrinkInfoPopupViewController::OnPlacement() {
  using enum GameplayBoosterButtonPlacement;
  const bool isLeft = GameplayBoosterPreferences::EnergyDrinkButtonPlacement() != Left;
  GameplayBoosterPreferences::SetEnergyDrinkButtonPlacement(isLeft ? Left : Right);
  TView().SetupPlacement(isLeft);
}

void EnergyDrinkInfoPopupViewController::OnInfo() {
  const auto* drink = _services->Configs->BoostersConfig->GetBoosterConfig(kEnergyDrink);
  PresentViewController(CreateBoosterUnlockedPopupViewController(_services, BoosterCardContent::Of(*drink),
                                                                 /*skipUnlockAnimation=*/true));
}

// Buying energy drinks also equips them.
void EnergyDrinkInfoPopupViewController::OnPack(const ShopConsumableInfo& pack) {
  BuyConsumable(this, _services, _wallet, kEnergyDrink, pack, _location, [this, pack] {
    TView().Packs().PlayBought(pack, Quantity(), [this](int32_t shown) { ShowQuantity(shown); });
    SetEquipped(true);
    Changed();
  }).Forget();
}

std::shared_ptr<EnergyDrinkInfoPopupViewController> CreateEnergyDrinkInfoPopupViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, std::string location) {
  return core::Make<EnergyDrinkInfoPopupViewController>(services, std::move(wallet), std::move(location));
}

static core::Task<> ShowWithArt(core::Ref<ViewController> over, Services services,
                                std::shared_ptr<IWalletViewController> wallet, std::string location) {
  const auto art = core::Make<assets::Downloader>(std::array<std::string, 1>{"energydrinkassetbundle"},
                                                  services->AssetBundleLibrary);
  const RemoteDownloadTexts texts{.Title = "download_extra_assets_title",
                                  .Headline = {"energy_drink_name", {}},
                                  .Description = "download_extra_assets_description"};
  const core::Task<bool> loading = DownloadBehindPopup(over, art, texts);
  const bool isThere = co_await loading;
  if (isThere && over && services)
    over->PresentViewController(
        CreateEnergyDrinkInfoPopupViewController(services, std::move(wallet), std::move(location)));
}

void ShowEnergyDrinkInfo(ViewController& over, const Services& services,
                         std::shared_ptr<IWalletViewController> wallet, std::string location) {
  const auto* drink = services->Configs->BoostersConfig->GetBoosterConfig(kEnergyDrink);
  if (const auto* tour = TourToUnlock(services, drink->MinTour)) return ShowTourToUnlock(services, *tour);
  ShowWithArt(core::Ref<ViewController>(&over), services, std::move(wallet), std::move(location)).Forget();
}

}  // namespace ui
