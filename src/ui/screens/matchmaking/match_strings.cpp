#include "ui/screens/matchmaking/match_strings.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/log.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/metagame_item_client.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/consumables/consumable_packs.h"
#include "ui/screens/consumables/out_of_strings.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/matchmaking/string_recommendation.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

using metagame::ItemType;

static constexpr const char* kSource = "Matchmaking view controller";

static json::Value ToJson(const ItemAttributes& lineup) {
  json::Value attributes = json::Object();
  for (const ItemAttributeData& attribute : lineup)
    attributes.Set(std::string(core::Name(attribute.Type())), attribute.StartValue());
  return attributes;
}

MatchStrings::MatchStrings(const Services& services, std::shared_ptr<const metagame::Deck> deck,
                           ViewController& screen, theme::Parent place, std::string replacedId)
    : _services(services),
      _deck(std::move(deck)),
      _screen(&screen),
      _view(&MatchStringsView::Create(place)),
      _stringRecommended(GetRecommendedStringId(services)),
      _stringReplaced(std::move(replacedId)) {
  _view->CardClicked.Add<&MatchStrings::OnCardClicked>(this);
  _view->AllClicked.Add<&MatchStrings::ShowAll>(this);
  _stringEquipped = EquippedStringId();
  Refresh();
}

MatchStrings::~MatchStrings() = default;

std::optional<StringChoice> MatchStrings::ChoiceOf(const std::string& itemId) const {
  if (itemId.empty() || !_services->ItemAssets->Items().HasItemAsset(itemId)) return std::nullopt;
  StringChoice choice = ChoiceOfString(_services, *_deck, itemId);
  choice.Card.Recommended = itemId == _stringRecommended;
  choice.Card.IsEquipped |= itemId == _stringReplaced && choice.Card.Quantity == 0;
  choice.Confirm = itemId == _confirming;
  choice.WildcardQuickBuy = CanBuyWithWildcard(choice);
  return choice;
}

bool MatchStrings::CanBuyWithWildcard(const StringChoice& string) const {
  static const std::string wildcard(metagame::MetagameBoostersConfig::kWildcardStringId);
  return string.Card.Quantity == 0 && !string.Card.Unlimited &&
         (*_services->Caches->PlayerBoosterInventoryCache)[wildcard].Quantity > 0 &&
         _services->Configuration->RemoteConfiguration().WildcardsConfiguration.IsAllowedString(
             string.Card.Id);
}

// Returns the player's favourites first, beginning with the latest.
std::vector<StringChoice> MatchStrings::AllStrings() const {
  std::vector<std::string> ids = StringsToChoose(_services);
  if (_services->Configuration->RemoteConfiguration().EnableFavoriteStrings)
    std::ranges::stable_sort(ids, std::ranges::greater(), [&](const std::string& id) {
      const metagame::PlayerItemInfo* string = _services->Caches->PlayerInventoryCache->GetPlayerItemInfo(id);
      return string ? string->FavoritedAt : std::nullopt;
    });
  std::vector<StringChoice> strings;
  for (const std::string& id : ids) strings.push_back(*ChoiceOf(id));
  return strings;
}

// Returns the string to show beside the recommended one; empty if they are the same.
std::string MatchStrings::EquippedStringId() const {
  const bool showsReplaced = !_stringReplaced.empty() && _stringReplaced != _stringRecommended;
  const std::string& id = showsReplaced ? _stringReplaced : (*_deck)[ItemType::STRING]->ItemId;
  return id == _stringRecommended ? "" : id;
}

void MatchStrings::Refresh() {
  if (!_view) return;
  _view->Setup(ChoiceOf(_stringRecommended), _isForThisOpponent, ChoiceOf(_stringEquipped));
  if (!_all || !_all->View()) return;
  _all->TView().Strings().SetupScrollerData(AllStrings());
  _all->TView().Strings().SetLoadingModal(_buying);
}

void MatchStrings::SetRecommendedString(const ItemAttributes& opponent, const ItemAttributes& player) {
  const auto& remote = _services->Configuration->RemoteConfiguration();
  try {
    _stringRecommended = RecommendString(_services, opponent, player, _deck->CharacterItemId());
    _isForThisOpponent = remote.StringRecommendationSettings.Version > 0;
  } catch (const std::exception& error) {
    logging::Error("No string suits this match: {reason}", {error.what()});  // the previous string stays
    _services->Analytics->LogMatchmakingErrorAttributes(ToJson(player), ToJson(opponent));
  }
  _stringEquipped = EquippedStringId();
  Refresh();
}

void MatchStrings::TimerUpdate(float secondsLeft, float share) {
  if (_all && _all->View()) _all->TView().TimerUpdate(secondsLeft, share);
}

void MatchStrings::SetStarting() {
  _starting = true;
  if (_all && _all->View()) _all->Close();
}

void MatchStrings::ShowAll() {
  if (_starting || !_screen) return;
  _all = core::Make<Popup>(EquipStringPopupView::Create());
  MatchmakingEquipConsumableView& list = _all->TView().Strings();
  list.SetFilterEnabled(_services->Configuration->RemoteConfiguration().MatchmakingStringFilter.Enabled);
  list.CardClicked.Add<&MatchStrings::OnCardClicked>(this);
  Refresh();
  _screen->PresentViewController(_all);
}

void MatchStrings::OnCardClicked(const std::string& itemId, StringAction action) {
  if (_starting || _buying) return;
  switch (action) {
    case StringAction::None: return;
    case StringAction::Equip: return Equip(itemId);
    case StringAction::Buy:
    case StringAction::Confirm: return Buy(itemId).Forget();
    case StringAction::WildcardQuickBuy: _confirming = itemId; return Refresh();
    case StringAction::WildcardQuickBuyConfirm: return BuyWithWildcard(itemId).Forget();
  }
}

void MatchStrings::Equip(const std::string& itemId) {
  const std::string before = (*_deck)[ItemType::STRING]->ItemId;
  const auto& filter = _services->Configuration->RemoteConfiguration().MatchmakingStringFilter;
  CreateItemClient(_services)->EquipItem(itemId, kSource, _deck->Id).Forget();
  _services->Analytics->SendMatchmakingStringEquipped(
      itemId, before, filter.Enabled,
      _all && _all->View() ? "StringSelectionPopup" : "BaseMatchmakingScreen");
  _confirming.clear();
  _stringReplaced.clear();
  if (itemId != _stringRecommended) _stringEquipped = EquippedStringId();
  Refresh();
  if (_all && _all->View()) _all->Close();
}

void MatchStrings::SetBuying(bool buying) {
  _buying = buying;
  if (!_starting && _all && _all->View()) _all->TView().Strings().SetLoadingModal(buying);
}

core::Task<> MatchStrings::Buy(std::string itemId) {
  const Services services = _services;
  switch (AdvanceStringPurchase(services, itemId, _confirming)) {
    case StringTouch::Nothing: co_return;
    case StringTouch::LacksGems:
      Refresh();
      co_return services->Wireframe->ShowUIMessage(Localizer::Localize("popup_missing_gems_title").Text);
    case StringTouch::Asks: services->MetagameAudio->PlayButtonShopSelect(); co_return Refresh();
    case StringTouch::Buys: break;
  }
  const ShopConsumableInfo pack = GetConsumablesInfo(services, itemId).front();
  SetBuying(true);
  const core::Task<> buying =
      BuyPack(services, itemId, pack, kSource, "ConsumablePackOn Matchmaking view controller");
  co_await buying.Ended();
  SetBuying(false);
  if (!buying.HasSucceeded()) co_return Refresh();
  services->MetagameAudio->PlayButtonShopConfirm();
  if (!_starting) Equip(itemId);
}

core::Task<> MatchStrings::BuyWithWildcard(std::string itemId) {
  _confirming.clear();
  SetBuying(true);
  const core::Task<> buying = CreateItemClient(_services)->BuyItemWithWildcard(itemId, 1);
  co_await buying.Ended();
  SetBuying(false);
  Refresh();
}

std::optional<std::string> PrepareStringForMatch(const Services& services, std::string_view location,
                                                 std::optional<int32_t> deckId) {
  const auto inventory = services->Caches->PlayerInventoryCache;
  const metagame::Deck& deck = *inventory->GetDecks().at(size_t(deckId.value_or(inventory->ActiveDeckId())));
  const metagame::PlayerItemInfo& string = *deck[ItemType::STRING];
  if (!string.ItemId.empty() && !inventory->CannotConsume(string)) return "";
  const auto replacement =
      inventory->GetReplacementString([&](const std::string& id) -> std::optional<int32_t> {
        const auto pack = PackOfString(services, id);
        return pack ? std::optional(pack->BuyInfo.HardCurrency) : std::nullopt;
      });
  if (!replacement) return std::nullopt;
  const std::string replacedId = string.ItemId;
  CreateItemClient(services)->EquipItem(replacement->ItemId, location, deck.Id).Forget();
  ShowToast(services, "string_out_message", {services->ItemAssets->GetItemName(replacement->ItemId)});
  return replacedId;
}

}  // namespace ui
