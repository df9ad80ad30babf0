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

// The player's energy drinks: he takes one into his matches, within reach of the hand that he likes, and buys more.
class EnergyDrinkInfoPopupViewController : public ExclusivePopupViewController<EnergyDrinkInfoPopupView> {
 public:
  EnergyDrinkInfoPopupViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet,
                                     std::string location);

  core::Event<bool> EquipChanged;  // whether one is taken along now
  core::Event<> Changed;           // how many there are

 protected:
  void Present() override;

 private:
  int32_t Quantity() const;
  void SetEquipped(bool isEquipped);
  void OnEquip() { SetEquipped(!_isEquipped); }
  void OnPlacement();
  void OnInfo();
  void OnPack(const ShopConsumableInfo& pack);

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  const std::string _location;
  bool _isEquipped = false;  // the back end may not have agreed yet
};

std::shared_ptr<EnergyDrinkInfoPopupViewController> CreateEnergyDrinkInfoPopupViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet,
    std::string location = "EquipConsumable");
// The same over another player's lineup, too: whoever has none yet reads when he will.
void ShowEnergyDrinkInfo(ViewController& over, const Services& services,
                         std::shared_ptr<IWalletViewController> wallet, std::string location);

}  // namespace ui
