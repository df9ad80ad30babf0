/*
 * Runs a popup that trades gems, wildcards or wild shards for the copies a card or signature move
 * still lacks. The flow type, fixed at construction, decides how the amounts are worked out, which
 * texts appear and which request a tap sends. The setup methods store _missingAmount and
 * _amountToExchange, and the later purchase uses these same numbers, so the player pays what the
 * popup shows. A tap sets _locked, which is released only where the player may try again: after
 * the offer of gems and after a failed upgrade.
 */
#include "ui/screens/cards/buy_with_wildcards.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/feature_assets.h"
#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/format.h"
#include "engine/ui/layout.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/inventory/signature_moves.h"
#include "metagame/metagame_item_client.h"
#include "metagame/model/rewards/reward_origin.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "metagame/shop/metagame_shop_client.h"
#include "ui/cards/wildcards.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/cards/player_cards.h"
#include "ui/screens/common/gems_promotion.h"
#include "ui/screens/common/info_popup.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/rewards/reward_handler.h"
#include "ui/screens/shop/purchase_animations.h"

namespace ui {

using metagame::ItemConfig;
using FlowType = BuyWithWildcardViewController::FlowType;

namespace {

constexpr std::string_view kLocationGems = "InventoryPurchaseCardsWithGems";
constexpr core::Vector2 kCard{330, 441};

std::string Number(int32_t value) { return core::FormatNumber(value, "N0"); }

}  // namespace

BuyWithWildcardsView& BuyWithWildcardsView::Create() {
  auto& view = PopupView::Create<BuyWithWildcardsView>("BuyWithWildcardsPopup", "");
  RectTransform& row = RectTransform::Create("Cards", &view.Panel());
  row.GetObject().Add<Row>(StackStyle{.spacing = 20});
  view._currencyCard = &ConsumableCardView::Create(row, kCard);
  theme::CreateIcon(row, "next", 110).color = theme::Tone::Green.dark;
  view._itemCard = &ItemCardView::Create(row, kCard);
  view._buyAnimation = &ShopBuyCardAnimation::Create(*view._itemCard);
  view._description = &view.AddText("");

  // The caption is empty here because the cost is known only when Setup runs.
  view._buyButton = &view.AddButton("Buy", "", view.BuyClicked, theme::ButtonStyle::Green);
  view._buyButton->SoundType = ButtonSoundType::ShopConfirm;
  view._youHave = &view.AddText("", theme::Strong(theme::SoftInk, 38));

  Image& cap = theme::CreatePanel(view.Panel(), {800, 96}, Surface(theme::Ink.WithAlpha(0.1f), 28));
  cap.GetObject().name = "WildcardCap";
  view._cap = &theme::CreateText(cap, "", theme::Plain(theme::SoftInk, 36));
  // The inset of 110 keeps the text clear of the info button, which is 84 wide and centred 52 from
  // the right edge, so it reaches 52 + 42 = 94 inwards.
  view._cap->GetRect().Fill(24, 0, 110, 0);
  auto& info = theme::CreateIconButton<AnimatedButton>(cap, "info");
  info.GetObject().name = "Info";
  theme::Pin(info, {1, 0.5f}, {-52, 4}, {84, 84});
  info.Clicked.Add<&BuyWithWildcardsView::WildcardCapInfoClicked>(&view);
  return view;
}

// Can be called again on an open popup, as happens after the player has bought gems, so it has to
// set everything that depends on the exchange.
void BuyWithWildcardsView::Setup(const Exchange& exchange) {
  SetTitle(exchange.Title);
  Localizer::ApplyLocalization(_description.Get(), exchange.Description);
  Localizer::ApplyLocalization(_youHave.Get(), exchange.YouHave);
  _currencyCard->Setup(ConsumableCardKind::Shop, exchange.Currency);
  _itemCard->Setup(ItemCardKind::DeckHome, exchange.Card);
  _buyAnimation->Setup(
      {.CardIcon = exchange.Card.Sprite, .CardBackground = RarityTone(exchange.Card.Rarity).Fill()});
  // Puts the icon into the caption as an inline sprite: the icon "gem" and a cost of 120 become
  // the gem sprite followed by 120.
  Localizer::ApplyLocalization(
      &theme::CaptionOf(*_buyButton),
      LocalizedString("<sprite name=\"" + exchange.Icon + "\"> " + std::to_string(exchange.Cost)));
  _buyButton->SetInteractable(exchange.CanBuy);
  theme::Dress(*_buyButton, exchange.CanBuy ? theme::ButtonStyle::Green : theme::ButtonStyle::Grey);
  // Hides the whole panel, with its info button, and not just the text. A cap of 0 counts as no
  // cap.
  _cap->GetTransform().Parent()->GetObject().SetActive(exchange.WildcardCap > 0);
  Localizer::ApplyLocalization(_cap.Get(), "wildcard_cap_max_inventory", {exchange.WildcardCap});
}

void BuyWithWildcardsView::PlayBuyAnimation(std::function<void()> onComplete) {
  _buyAnimation->Play(0, std::move(onComplete));
}

// For wild shards, itemId is the id of a signature move; in the other two flows it is the id of an
// item. Code that looks it up must therefore check the flow first.
BuyWithWildcardViewController::BuyWithWildcardViewController(const Services& services,
                                                             std::shared_ptr<IWalletViewController> wallet,
                                                             FlowType flowType, std::string itemId)
    : PopupViewController(BuyWithWildcardsView::Create()),
      _services(services),
      _wallet(std::move(wallet)),
      _flowType(flowType),
      _itemId(std::move(itemId)) {
  // The view is filled before it is presented, so it never opens with the empty texts from Create.
  _flowType == FlowType::WildShards ? SetupWildshardsVisual() : SetupWildcardsVisual();
  TView().BuyClicked.Add<&BuyWithWildcardViewController::OnBuyClicked>(this);
  TView().WildcardCapInfoClicked.Add<&BuyWithWildcardViewController::OpenWildcardCapInfo>(this);
}

void BuyWithWildcardViewController::Present() {
  _wallet->AddOnView(TView());
  PopupViewController::Present();
  const metagame::MetagameCacheCollection& caches = *_services->Caches;
  if (_flowType == FlowType::Gems) {
    _services->Analytics->PurchaseCardsWithGemsShow(caches.PlayerCache->PublicId());
  } else {
    // Wild shards aren't tied to an item's wildcard, so that flow leaves the id empty and reports
    // a default booster type.
    const std::string_view wildcard =
        _flowType == FlowType::WildCards
            ? caches.PlayerBoosterInventoryCache->GetWildcardBoosterIdByItemId(_itemId)
            : std::string_view();
    _services->Analytics->WildcardPopupSeen(
        wildcard.empty() ? match::BoosterType{}
                         : _services->Configs->BoostersConfig->GetBoosterType(wildcard));
  }
}

void BuyWithWildcardViewController::SetupWildcardsVisual() {
  const metagame::MetagameCacheCollection& caches = *_services->Caches;
  const metagame::ItemConfigCollection& items = *_services->Configs->ItemsConfig;
  // Copies and rarity belong to the primary item, so a second form is resolved to it first.
  // Requests and the displayed name still use _itemId.
  const std::string primary(items.ResolvePrimary(_itemId));
  const ItemConfig& item = items.GetItemConfig(primary);
  const std::string_view rarity = core::Name(item.MetagameInfo.Rarity);
  BuyWithWildcardsView::Exchange exchange{.Card = PlayerCard(_services, primary)};
  // A champion's second form has a name of its own.
  exchange.Card.Name = _services->ItemAssets->GetItemName(_itemId);
  // With 35 of 50 copies owned, 15 are missing; with 60 of 50, the result is 0 and not -10.
  _missingAmount = std::max(exchange.Card.CopiesForUpgrade - exchange.Card.CopiesOwned, 0);

  if (_flowType == FlowType::Gems) {
    // In this flow the two amounts have different units: _missingAmount counts cards, and
    // _amountToExchange is the gem price for all of them together.
    _amountToExchange = caches.PlayerShopCache->Stock().MissingCards.GetTotalMissingCardsGemCostByRarity(
        _missingAmount, item.MetagameInfo.Rarity);
    exchange.Title = Localizer::Localize("upgrade_with_gems");
    // This branch doesn't compare the price with the player's gems. OnBuyClicked does that, and
    // offers the missing gems instead of refusing the tap.
    exchange.Description =
        Localizer::Localize("complete_cards_with_gems", {_missingAmount, _amountToExchange});
    exchange.YouHave = Localizer::Localize("you_have_label", {Number(caches.PlayerCache->HardCurrency())});
    exchange.Currency = {.Sprite = assets::Ready(assets::FeatureAssets::GetGemsSprite(_amountToExchange)),
                         .Name = Localizer::Localize("prize_gems"),
                         .Quantity = _amountToExchange,
                         .ShowQuantityPrefix = false};
    exchange.Icon = "gem";
  } else {
    const std::string wildcard(caches.PlayerBoosterInventoryCache->GetWildcardBoosterIdByItemId(_itemId));
    const int32_t owned = (*caches.PlayerBoosterInventoryCache)[wildcard].Quantity;
    // Wildcards replace copies one for one, and a partial exchange is allowed. With 15 missing, a
    // player who owns 4 exchanges 4, and one who owns 40 exchanges 15. With none owned the result
    // is 0, which disables the button below.
    _amountToExchange = std::min(_missingAmount, owned);
    const std::string keys = item.IsCharacter() ? "wildcard_popup_character_" : "wildcard_popup_equipment_";
    exchange.Title = Localizer::Localize(keys + "title");
    exchange.Description = Localizer::Localize(keys + "description", {_amountToExchange});
    exchange.YouHave = Localizer::Localize("wildcard_popup_you_have", {Number(owned)});
    exchange.Currency = {.Sprite = _services->ItemAssets->GetBoosterSprite(wildcard, false),
                         .Name = _services->ItemAssets->GetItemName(wildcard),
                         .Background = &RarityTone(item.MetagameInfo.Rarity),
                         .Quantity = _amountToExchange,
                         .HasParticles = true};
    // The rarity's name is used twice: as the start of the sprite's name here, and as the key for
    // the cap below.
    exchange.Icon = std::string(rarity) + "_wildcard";
    exchange.CanBuy = _amountToExchange > 0;
    exchange.WildcardCap =
        _services->Configuration->RemoteConfiguration().WildcardsConfiguration.GetCap(rarity);
  }
  exchange.Cost = _amountToExchange;
  TView().Setup(exchange);
}

// Wild shards replace either all missing shards or none.
void BuyWithWildcardViewController::SetupWildshardsVisual() {
  const metagame::MetagameCacheCollection& caches = *_services->Caches;
  const metagame::SignatureMoveConfig& move =
      _services->Configs->SignatureMovesConfig->GetSignatureMoveConfig(_itemId);
  const int32_t level = caches.SignatureMoveCache->GetSignatureMoveLevel(_itemId);
  const int32_t owned = (*caches.PlayerBoosterInventoryCache)[std::string(WildShardBoosterId)].Quantity;
  // A move may have no shard of its own, or name the wild shard itself. Its own count is then 0,
  // since wild shards would otherwise be counted both as progress and as currency.
  const bool hasOwnShards = !move.ShardId.empty() && move.ShardId != WildShardBoosterId;
  const int32_t shards = hasOwnShards ? (*caches.PlayerBoosterInventoryCache)[move.ShardId].Quantity : 0;
  _missingAmount = move.GetMissingShardsForNextUpgrade(level, shards);
  // With 20 shards missing, a player who owns 25 wild shards exchanges 20, but one who owns 15
  // exchanges 0 and finds the button disabled.
  _amountToExchange = owned >= _missingAmount ? _missingAmount : 0;

  ItemCardInfo card = PlayerCard(_services, move.CharacterItemId);
  card.Forms.reset();  // each form has a move of its own
  card.Rarity = metagame::ItemRarity::UNIQUE;
  card.Attributes.clear();
  // Shows the level that the upgrade leads to: level 2 is shown as 3. The lower bound keeps a
  // negative level from showing anything below 1.
  card.Level = std::max(level + 1, 1);
  card.IsMaxLevel = false;
  // The card's copy counter is reused for shards: those owned of the move's own kind, against the
  // number the next upgrade requires.
  card.CopiesOwned = shards;
  card.CopiesForUpgrade = move.GetNextUpgradeRequiredShards(level);
  const std::string wildShard(WildShardBoosterId);
  TView().Setup({.Title = Localizer::Localize("sm_screen_exchange_wildshards_popup_title"),
                 .Description = Localizer::Localize("sm_screen_exchange_wildshards_popup_description",
                                                    {_amountToExchange}),
                 .YouHave = Localizer::Localize("wildcard_popup_you_have", {Number(owned)}),
                 .Currency = {.Sprite = _services->ItemAssets->GetBoosterSprite(wildShard, false),
                              .Name = _services->ItemAssets->GetItemName(wildShard),
                              .Quantity = _amountToExchange,
                              .HasParticles = true},
                 .Card = std::move(card),
                 .Icon = "shard",
                 .Cost = _amountToExchange,
                 .CanBuy = _amountToExchange > 0});
}

void BuyWithWildcardViewController::OpenWildcardCapInfo() {
  // Looks _itemId up as an item, which fits the wildcard flow, the one that sets a cap and so
  // shows the info button.
  const bool isChampion = _services->Configs->ItemsConfig->GetItemConfig(_itemId).IsCharacter();
  PresentViewController(CreateBasicInfoPopupViewController(isChampion ? "WildcardCapInfoPopup_Champion"
                                                                      : "WildcardCapInfoPopup_Equipment"));
}

void BuyWithWildcardViewController::OnBuyClicked() {
  // The first accepted tap sets the lock, and further taps are dropped until it is released.
  // IsLeaving is checked first, so a closing popup doesn't touch the lock.
  if (IsLeaving() || std::exchange(_locked, true)) return;
  if (_flowType == FlowType::WildShards) return UpgradeMove().Forget();
  // Only gems can fall short here, because the other flows limit the amount to what the player
  // owns.
  const bool isShort =
      _flowType == FlowType::Gems && _services->Caches->PlayerCache->HardCurrency() < _amountToExchange;
  (isShort ? ShowGemsPromotionPopup() : BuyItem()).Forget();
}

core::Task<> BuyWithWildcardViewController::ShowGemsPromotionPopup() {
  // The popup may be gone by the time the offer ends. This reference is tested after the wait,
  // before any member is used.
  const core::Ref<BuyWithWildcardViewController> self = this;
  _services->Analytics->CancelBuyCard(_itemId, _amountToExchange, "NotEnoughGems", kLocationGems);
  // With a price of 120 and 80 gems owned, the offer is for the missing 40.
  const int32_t missing = _amountToExchange - _services->Caches->PlayerCache->HardCurrency();
  const core::Task<bool> offering =
      OfferGems(this, _services, {.MissingGems = missing, .Location = kLocationGems}, _wallet);
  co_await offering.Ended();
  if (!self) co_return;
  // Released before the result is checked, so that a player who declines the offer can tap again.
  _locked = false;
  if (!offering.HasSucceeded() || !offering.Get()) co_return;
  // Gems were bought, so the texts and the price are worked out again from the caches. The cards
  // themselves aren't bought here; that takes another tap.
  SetupWildcardsVisual();
  PurchaseCompleted();
}

core::Task<> BuyWithWildcardViewController::BuyItem() {
  const core::Ref<BuyWithWildcardViewController> self = this;
  const bool useGems = _flowType == FlowType::Gems;
  // For gems, the copies are all the missing cards, and _amountToExchange goes along as their
  // price. For wildcards, the amount exchanged is itself the number of copies.
  const int32_t copies = useGems ? _missingAmount : _amountToExchange;
  if (useGems)
    CreateShopClient(_services)->BuyMissingCardsWithGems(_itemId, copies, _amountToExchange).Forget();
  else
    CreateItemClient(_services)->BuyItemWithWildcard(_itemId, copies).Forget();
  PurchaseCompleted();

  metagame::ClaimedReward reward;
  // This reward is put together from the amounts above for the reward screen to show.
  reward.PackReward.Items[_itemId] = copies;
  const auto rewards = core::Make<RewardHandler>(_services);
  rewards->Bind(*this);
  const auto shown = rewards->ShowRewardsWithoutCurrenciesAnimation(
      std::move(reward),
      useGems ? metagame::RewardOrigin::PurchaseAnyCardWithGems : metagame::RewardOrigin::WildCards);
  // Waits until the rewards have been shown, then closes the popup if it still exists. The lock
  // isn't released on this path, so a second purchase can't start behind the rewards.
  co_await shown.Ended();
  if (self) Close();
}

core::Task<> BuyWithWildcardViewController::UpgradeMove() {
  const core::Ref<BuyWithWildcardViewController> self = this;
  // The client stays a local of the coroutine, so it lives until the upgrade has ended.
  const auto client = CreateSignatureMoveClient(_services);
  const core::Task<metagame::RewardList> upgrading = client->Upgrade(_itemId);
  HoldOpen(upgrading.Ended());
  co_await upgrading.Ended();
  if (!self) co_return;
  // An answer without rewards is treated like a failed request: the lock is released, a toast is
  // shown and the popup stays open for another try.
  if (!upgrading.HasSucceeded() || upgrading.Get().empty()) {
    _locked = false;
    ShowToast(_services, "generic_request_error");
    co_return;
  }
  Upgraded(upgrading.Get());
  // Checked once more, because a listener of Upgraded may have destroyed the popup.
  if (self) Close();
}

// Covers the two flows for items. Unlike the bullseye screens, the popup shares a wallet that the
// caller supplies.
std::shared_ptr<BuyWithWildcardViewController> CreateBuyWithWildcardsViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, std::string itemId,
    bool useGems) {
  return core::Make<BuyWithWildcardViewController>(
      services, std::move(wallet), useGems ? FlowType::Gems : FlowType::WildCards, std::move(itemId));
}
// Passes the move's id where the other flows pass an item's id; the flow type tells the controller
// how to read it.
std::shared_ptr<BuyWithWildcardViewController> CreateBuyWithWildshardsViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, std::string signatureMoveId) {
  return core::Make<BuyWithWildcardViewController>(services, std::move(wallet), FlowType::WildShards,
                                                   std::move(signatureMoveId));
}

}  // namespace ui
