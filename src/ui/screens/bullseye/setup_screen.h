/*
 * Declares the screen shown before a bonus run and the controller behind it. The view has three
 * exclusive states, set by SetupFreePlay, SetupPlay and SetupPurchase, and reports clicks as
 * events. The controller turns them into navigation, purchases or the start of a run. Whoever
 * listens to Play can then read EntryType and TicketSku to learn how the run is paid for.
 */
#pragma once

#include "metagame/shop/metagame_player_shop_cache.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace ui {

class BasicPurchaseHandler;
class IWalletViewController;

// Shown before each run: the prizes, the player's highscore, and the ways to pay for the run.
class BullseyeSetupView : public PopupView {
 public:
  static BullseyeSetupView& Create(const Services& services);

  core::Event<> HelpClicked, PlayClicked, CheckPrizesClicked;
  core::Event<const metagame::MetagamePlayerShopCache::Pack&> BuyClicked;

  void ShowHighscore(int32_t best);
  void SetupFreePlay(int32_t availableFreeTrials);
  void SetupPlay(int32_t availableTickets);
  void SetupPurchase(const Services& services);
  void SetInteractable(bool interactable);

 private:
  void AddPrizes(const Services& services);
  void AddPack(const Services& services, const metagame::MetagamePlayerShopCache::Pack& pack);
  // Shared by the three setup methods; triesKey chooses the wording for the number of tries.
  void ShowPlay(std::string_view triesKey, int32_t tries);

  core::Ref<Text> _labelHighscore, _labelTries;
  core::Ref<AnimatedButton> _btPlay;
  core::Ref<RectTransform> _btPurchaseGroup;
  core::Ref<Group> _entries;
};

class BullseyeSetupViewController final : public PopupViewController<BullseyeSetupView> {
 public:
  BullseyeSetupViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet);

  core::Event<> Play, Exit;  // one of them ends the screen

  // How the run that begins now is paid for.
  std::string_view EntryType() const { return _entryType; }
  const std::string& TicketSku() const { return _ticketSku; }

 protected:
  void Present() override;
  void Back() override { Exit(); }

 private:
  void SetupButtons();
  void OnPlay() { Play(); }
  void Help();
  void CheckPrizes();
  void OnBuy(const metagame::MetagamePlayerShopCache::Pack& pack);
  void BuyForMoney(const metagame::MetagamePlayerShopCache::Pack& pack);
  core::Task<> Buy(metagame::MetagamePlayerShopCache::Pack pack);
  void OnAddedTickets();
  void OnBought();

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  // Points at string literals, so it can't dangle. It is empty until SetupButtons has run.
  std::string_view _entryType;
  // Set when a money payment starts, but for gems only after the purchase has succeeded.
  std::string _ticketSku;
  bool _isBuying = false;
  // Kept as a member so that the handler outlives BuyForMoney, which returns before the payment
  // ends.
  std::shared_ptr<BasicPurchaseHandler> _purchase;
  core::Connection _bought, _notBought;
};

std::shared_ptr<BullseyeSetupViewController> CreateBullseyeSetupViewController(const Services& services);

}  // namespace ui
