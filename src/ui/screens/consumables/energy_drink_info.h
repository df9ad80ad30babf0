#pragma once

#include "ui/framework/client_services.h"
#include "ui/screens/common/exclusive_popup.h"

namespace ui {

class ConsumablePacksView;
class Image;
class IWalletViewController;
struct ShopConsumableInfo;

class EnergyDrinkInfoPopupView : public PopupView {
 public:
  static EnergyDrinkInfoPopupView& Create();

  core::Event<> EquipClicked, PlacementClicked, InfoClicked;

  void Setup(int32_t quantity, bool isEquipped);
  void SetupInfo(bool enabled);
  void SetupPlacement(bool isLeft);
  ConsumablePacksView& Packs() const { return *_packs; }

 private:
  core::Ref<Image> _quantity;
  core::Ref<AnimatedButton> _equipButton, _placementButton, _infoButton;
  core::Ref<ConsumablePacksView> _packs;
};

// The player's energy drinks: to equip them for matches, to choose on which side the button is, and to buy
// more.
class EnergyDrinkInfoPopupViewController : public ExclusivePopupViewController<EnergyDrinkInfoPopupView> {
 public:
  EnergyDrinkInfoPopupViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet,
                                     std::string location);

  core::Event<bool> EquipChanged;  // true if drinks are equipped now
  core::Event<> Changed;           // the quantity

 protected:
  void Present() override;

 private:
  int32_t Quantity() const;
  void ShowQuantity(int32_t quantity);
  void SetEquipped(bool isEquipped);
  void OnEquip() { SetEquipped(!_isEquipped); }
  void OnPlacement();
  void OnInfo();
  void OnPack(const ShopConsumableInfo& pack);

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  const std::string _location;
  bool _isEquipped = false;    // the back end may not have agreed yet
  int32_t _shownQuantity = 0;  // less than the player has while cards are flying to the counter
};

std::shared_ptr<EnergyDrinkInfoPopupViewController> CreateEnergyDrinkInfoPopupViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet,
    std::string location = "EquipConsumable");
// Presents the popup, also over another player's lineup. If energy drinks are still locked, tells the player
// when they unlock.
void ShowEnergyDrinkInfo(ViewController& over, const Services& services,
                         std::shared_ptr<IWalletViewController> wallet, std::string location);

}  // namespace ui
