#include "ui/screens/lineup/lineup.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "foundation/client/game_monitor.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/inventory/signature_moves.h"
#include "metagame/metagame_item_client.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player_tutorial_cache.h"
#include "metagame/progress/character_trophy_cache.h"
#include "metagame/progress/trophy_road_cache.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/cards/player_cards.h"
#include "ui/screens/common/champion_card.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/lineup/cap_level_popup.h"
#include "ui/screens/lineup/card_screens.h"
#include "ui/screens/lineup/change_deck_name.h"
#include "ui/screens/lineup/deck_recommendation_popup.h"
#include "ui/screens/lineup/deck_stats_view.h"
#include "ui/screens/lineup/deck_tabs.h"
#include "ui/screens/lineup/skin_selection.h"
#include "ui/screens/mainhub/home/champion.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/scene/hub_scene.h"
#include "ui/screens/mainhub/scene/main_hub_camera.h"
#include "ui/screens/season/pro_pass_popup.h"
#include "ui/screens/signaturemoves/shards_progress.h"
#include "ui/screens/trophyroad/star_champion_popups.h"

namespace ui {

using metagame::Deck;
using metagame::ItemConfig;
using metagame::ItemType;
using metagame::PlayerInventoryCache;
using Stats = LineupView::StatsViewType;

namespace {

PlayerInventoryCache& InventoryOf(const HubRef& hub) { return *hub->Services->Caches->PlayerInventoryCache; }
const metagame::ItemConfigCollection& ItemsOf(const HubRef& hub) {
  return *hub->Services->Configs->ItemsConfig;
}
const configuration::RemoteConfiguration& RemoteOf(const HubRef& hub) {
  return hub->Services->Configuration->RemoteConfiguration();
}

}  // namespace

LineupViewController::LineupViewController(const HubRef& hub, std::string characterId)
    : ViewControllerImplementation(LineupView::Create()),
      _hub(hub),
      _showCharacterId(std::move(characterId)),
      _levelCapTutorial(hub),
      _signatureMovesTutorial(hub) {
  LineupView& view = TView();
  view.Deck().SetupAsPlayersOwn(RemoteOf(hub));
  view.SetupButtons(RemoteOf(hub).EnableSkins, RemoteOf(hub).SignatureMovesConfiguration.Enabled,
                    RemoteOf(hub).DeckRecommendationConfiguration.Enabled);

  using Self = LineupViewController;
  view.Deck().CardClicked.Add<&Self::OnItemClicked>(this);
  view.Deck().InventoryClicked.Add<&Self::OnInventoryTileClicked>(this);
  view.Tabs().Clicked.Add<&Self::OnTabClicked>(this);
  view.Tabs().LockedClicked.Add<&Self::OnLockedTabClicked>(this);
  view.FormToggle().Toggled.Add<&Self::OnFormToggled>(this);
  view.CapMenu().LevelSelected.Add<&Self::OnLevelCapSelected>(this);
  view.CapMenu().CloseClicked.Add<&Self::OnLevelCapClosed>(this);
  view.Stats().CloseClicked.Add<&Self::OnLevelCapClosed>(this);
  view.StatsClicked.Add<&Self::OnStatsButtonClicked>(this);
  view.OutfitsClicked.Add<&Self::PresentSkinSelectionViewController>(this);
  view.DeckNameClicked.Add<&Self::OnDeckName>(this);
  view.MoveClicked.Add<&Self::OnSignatureMove>(this);
  view.BestDeckClicked.Add<&Self::OnBestDeck>(this);
  view.SelectClicked.Add<&Self::OnSelect>(this);
  view.LevelCapInfoClicked.Add<&Self::OnLevelCapInfo>(this);
}

bool LineupViewController::IsActiveCharacterSelected() const {
  return InventoryOf(_hub).ActiveDeck().CharacterItemId() == _showCharacterId;
}

const Deck& LineupViewController::ActiveDeck() const {
  const PlayerInventoryCache& inventory = InventoryOf(_hub);
  const auto decks = inventory.GetDecksByCharacter(_showCharacterId);
  for (const auto& deck : decks)
    if (deck->Id == _previewDeckId) return *deck;
  if (IsActiveCharacterSelected() || decks.empty()) return inventory.ActiveDeck();
  return *inventory.GetSelectedDeckAndTabIndex(_showCharacterId).first;
}

void LineupViewController::Present() {
  const Services& services = _hub->Services;
  services->FpsMonitor->Start("Lineup");
  Measure("LineupView");
  ChooseForm();
  const auto changed = [this](const auto&) { SetupView(); };
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  _observing.push_back(caches.PlayerInventoryCache->AddCacheObserverCallback(changed));
  _observing.push_back(
      caches.PlayerBoosterInventoryCache->AddCacheObserverCallback(changed, /*addOnly=*/true));
  _hub->Hub->ViewControllerDismissed.Add<&LineupViewController::OnMainHubViewControllerDismissed>(this);
  SetupDeckRecommendationBadge();
  TView().PlayEnter();
  ExplainLevelCapOnce();
  EvaluateTutorials();
}

// Champions with two forms are shown in the one that the player has chosen.
void LineupViewController::ChooseForm() {
  if (IsActiveCharacterSelected()) return;
  const std::string active(InventoryOf(_hub).ActiveDeck().CharacterItemId());
  const std::string preferred = InventoryOf(_hub).GetPreferredForm(_showCharacterId);
  if (ItemsOf(_hub).ResolvePrimary(active) == ItemsOf(_hub).ResolvePrimary(_showCharacterId))
    _showCharacterId = active;
  else if (!preferred.empty())
    _showCharacterId = preferred;
  else
    return;
  _previewDeckId.reset();
}

void LineupViewController::SetupView() {
  const Services& services = _hub->Services;
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  const assets::ItemAssetsFactory& assets = *services->ItemAssets;
  const Deck& deck = ActiveDeck();
  const std::string form(deck.CharacterItemId()), character(ItemsOf(_hub).ResolvePrimary(form));
  LineupView& view = TView();

  const int32_t trophies = caches.CharacterTrophyCache->GetTrophies(character);
  view.NamePlate().Setup(assets.GetItemName(form).Text, trophies,
                         caches.CharacterTrophyCache->IsStar(character),
                         caches.TrophyRoadCache->IsCharacterTrophiesOnGrandTour(trophies));
  const auto decks = caches.PlayerInventoryCache->GetDecksByCharacter(form);
  const int32_t tab = caches.PlayerInventoryCache->GetDeckTabIndex(deck.Id);
  const auto locked = int32_t(std::ranges::count_if(decks, [](const auto& one) { return one->Locked; }));
  view.Tabs().Setup(int32_t(decks.size()) - locked, locked, tab);
  view.SetupTexts(Localizer::Localize(assets.GetCharacterItemAsset(form).CharacterPlayStyleKey),
                  NameOfDeck(services, deck));

  view.Deck().Setup(services, deck, ItemCardKind::DeckHome);
  view.Deck().SetupInventoryTile(metagame::MetagameBoostersConfig::OwnedWildcardCount(
      caches.PlayerBoosterInventoryCache->PlayerBoosters()));
  view.SetupLevelCapMessage(
      deck.HasItemCappedByCharacterEquipped()
          ? std::optional(Localizer::Localize("trophies_per_character_level_cap_msg",
                                              {assets.GetItemName(form), *deck.GetCharDisplayLevelCap()}))
          : std::nullopt);
  view.SetupGround(ChampionFill(assets.GetCharacterItemAsset(form)));
  view.SetActiveCharacter(IsActiveCharacterSelected());
  view.SetupSignatureMoveButton(
      services->Configs->SignatureMovesConfig->GetSignatureMoveConfigByCharacterId(form) != nullptr);

  const ItemConfig* const secondary = ItemsOf(_hub).GetSecondaryOf(character);
  view.FormToggle().GetObject().SetActive(secondary != nullptr);
  if (secondary)
    view.FormToggle().Setup(assets.GetItemName(character), assets.GetItemName(secondary->Id),
                            form != character);
  SetupStats();
  SetupCardBadges();
  _hub->Scene->SetupCameraCharacter(deck);
}

void LineupViewController::SetupStats() {
  const metagame::MetagameAttributesConfig& config = *_hub->Services->Configs->AttributesConfig;
  const float slowdown = _hub->Services->Caches->PlayerCache->SlowdownFactor();
  const Deck& deck = ActiveDeck();
  const auto attributes = [&](const Deck& of) {
    return GetDeckAttributes(of, _hub->Services->Configs->AttributesConfig,
                             metagame::AttributeSelect::Regular);
  };
  LineupView& view = TView();
  view.Deck().ApplyDeckCap(_selectedLevelCap);
  if (!_selectedLevelCap) {
    view.SetupDeckPower(deck.GetDeckPower(config));
    return view.Stats().SetupAttributes(attributes(deck), slowdown);
  }
  const Deck capped = deck.Cap(_selectedLevelCap);
  view.SetupDeckPower(deck.GetDeckPower(config), capped.GetDeckPower(config));
  view.Stats().SetupCappedAttributes(attributes(capped), attributes(deck), slowdown);
}

// New cards take priority over cards that gems would complete, and these over upgrades.
void LineupViewController::SetupCardBadges() {
  const PlayerInventoryCache& inventory = InventoryOf(_hub);
  const Deck& deck = ActiveDeck();
  for (const auto& [type, card] : deck.Items) {
    const bool isString = type == ItemType::STRING, isCharacter = type == ItemType::CHARACTER;
    const int32_t newCards = isCharacter ? 0 : inventory.GetNewCardsCount(type);
    const int32_t upgrades = isCharacter || isString ? 0 : inventory.GetUpgradesAvailable(type);
    if (isString) {
      CardBadge& badge = TView().Deck().StringBadge();
      newCards ? badge.ActivateBadge(CardBadgeType::NewCard, std::to_string(newCards))
               : badge.DeactivateBadge();
      continue;
    }
    ItemCardView& view = TView().Deck().GetItemCardByType(type);
    if (newCards)
      view.CardActivateBadge(CardBadgeType::NewCard, std::to_string(newCards));
    else if (inventory.ShouldShowPurchaseWithGemsBadge(card->ItemId)) {
      view.CardActivateBadge(CardBadgeType::PurchaseWithGems);
      view.SetupGemUpgradeVisual(true);
    } else if (upgrades)
      view.CardActivateBadge(CardBadgeType::Upgrade, std::to_string(upgrades));
  }
}

void LineupViewController::SetupDeckRecommendationBadge() {
  const metagame::MetagamePlayerCache& player = *_hub->Services->Caches->PlayerCache;
  const metagame::MetagameTourConfigs& tours = *_hub->Services->Configs->TourConfig;
  const std::string& from = _hub->Services->Configs->DeckRecommendationConfig->NotificationMinTour;
  const std::string character(ActiveDeck().CharacterItemId());
  const bool isDue = !player.GetSeenCharacterDeckRecommendation(character) &&
                     player.HighestUnlockedTour() >= tours.GetTourById(from);
  const auto isWorn = [&] {
    const DeckRecommendationEngine engine(_hub->Services, character);
    return engine.IsEquipped(*engine.GetRecommendation(DeckRecommendationStrategyKind::MaxPower),
                             ActiveDeck());
  };
  TView().SetupDeckRecommendationNewBadge(isDue && !isWorn());
}

// Returns the level caps for which the player can look at the deck's stats: up to the champion's own cap or,
// for the star champion, who has none, up to the highest level of the player's cards.
std::vector<int32_t> LineupViewController::FindPossibleLevelCaps() const {
  int32_t first = 1, end = ActiveDeck().GetCharDisplayLevelCap().value_or(0) + 1;
  if (end == 1) {
    for (const auto& [id, item] : ItemsOf(_hub).GetConfigs())
      first = std::max(first, item.MetagameInfo.BaseLevel);
    for (const auto& [id, card] : InventoryOf(_hub).Inventory())
      end = std::max(end, ItemsOf(_hub).GetItemConfig(id).GetDisplayLevel(card->Level));
  }
  std::vector<int32_t> caps(size_t(std::max(end - first, 0)));
  std::iota(caps.begin(), caps.end(), first);
  return caps;
}

// Explains the level cap the first time that it matters, but not while the player learns to select champions.
void LineupViewController::ExplainLevelCapOnce() {
  using enum metagame::MetagamePlayerCache::Seen;
  metagame::MetagamePlayerCache& player = *_hub->Services->Caches->PlayerCache;
  const Deck& deck = ActiveDeck();
  if (player.HasSeen(CapLevelPopup) || !deck.HasItemCappedByCharacterEquipped() || _hub->Hub->Presenting() ||
      _hub->Services->Caches->TutorialCache->IsUnlockChampionTutorialActive())
    return;
  player.SetSeen(CapLevelPopup);
  const auto popup = CreateCapLevelViewController(
      _hub->Services, deck, *deck.GetCharDisplayLevelCap(),
      _hub->Services->Caches->TrophyRoadCache->GetCurrentTour().SignatureMoveCapLevel,
      /*offersLineup=*/false);
  popup->TView().Own(popup->Closed.Add([self = core::Ref<LineupViewController>(this)] {
    if (self) self->EvaluateTutorials();
  }));
  _hub->Hub->PresentViewController(popup);
}

void LineupViewController::EvaluateTutorials() {
  if (_hub->Hub->Presenting() || _hub->Services->Caches->TutorialCache->IsUnlockChampionTutorialActive())
    return;
  if (_signatureMovesTutorial.HasToShowTutorial())
    _signatureMovesTutorial.PresentTutorial(TView());
  else if (_levelCapTutorial.HasToShowLevelCapTutorial())
    _levelCapTutorial.PresentTutorial(TView());
}

// Decks

void LineupViewController::OnTabClicked(int32_t tab) {
  _previewDeckId.reset();
  const int32_t deckId =
      InventoryOf(_hub).GetDecksByCharacter(ActiveDeck().CharacterItemId()).at(size_t(tab))->Id;
  const auto client = CreateItemClient(_hub->Services);
  (IsActiveCharacterSelected() ? client->EquipDeck(deckId) : client->SelectDeck(deckId)).Forget();
}

void LineupViewController::OnLockedTabClicked() {
  OfferProPass(*_hub->Hub, _hub->Services, {.Location = "Lineup", .IsAutoShow = true});
}

void LineupViewController::OnSelect() {
  const std::string before(InventoryOf(_hub).ActiveDeck().CharacterItemId());
  const int32_t deckId = ActiveDeck().Id;
  analytics::RudaraAnalytics& analytics = *_hub->Services->Analytics;
  analytics.SendClickedSelectInsideChampion(before, _showCharacterId);
  analytics.EquippedNewCard(_showCharacterId, before, "ChampionScreen", false, deckId);
  CreateItemClient(_hub->Services)->EquipDeck(deckId).Forget();
  _hub->Hub->Show(MainHubTab::MainMenu);
}

// Only previews the other form. The back end isn't told until the player selects it. The form that plays now
// shows the deck in use instead of a preview.
void LineupViewController::OnFormToggled() {
  const Deck& deck = ActiveDeck();
  const int32_t tab = InventoryOf(_hub).GetDeckTabIndex(deck.Id);
  const std::string form(deck.CharacterItemId()), primary(ItemsOf(_hub).ResolvePrimary(form));
  const ItemConfig* const secondary = ItemsOf(_hub).GetSecondaryOf(primary);
  if (!secondary) return;
  _showCharacterId = form == primary ? secondary->Id : primary;
  const auto other = InventoryOf(_hub).TryResolveFormDeck(_showCharacterId, tab);
  _previewDeckId = other && !IsActiveCharacterSelected() ? std::optional(other->Id) : std::nullopt;
  SetupView();
}

void LineupViewController::EquipItem(const std::string& itemId, std::string_view location) {
  CreateItemClient(_hub->Services)->EquipItem(itemId, location, ActiveDeck().Id).Forget();
}

// Level caps

void LineupViewController::OnStatsButtonClicked() {
  _levelCapTutorial.FinishTutorial();
  TView().CapMenu().Setup(FindPossibleLevelCaps(),
                          ActiveDeck().GetDeckPower(*_hub->Services->Configs->AttributesConfig));
  TView().SwitchStatsView(Stats::CapMenu);
}

void LineupViewController::OnLevelCapSelected(int32_t level) {
  _selectedLevelCap = level;
  TView().SwitchStatsView(Stats::CappedStats);
  SetupStats();
}

void LineupViewController::OnLevelCapClosed() {
  _selectedLevelCap.reset();
  TView().SwitchStatsView(Stats::RegularStats);
  SetupStats();
}

void LineupViewController::OnLevelCapInfo() {
  const std::optional<int32_t> cap = ActiveDeck().GetCharDisplayLevelCap();
  if (!cap) return;
  ReplacePresentedViewController(
      CreateLevelCapInfoPopupViewController(_hub->Services, ActiveDeck().GetCharDisplayLevel(), *cap),
      /*hidesLineup=*/false);
}

// Other screens

void LineupViewController::OnItemClicked(ItemType type) {
  if (ActiveDeck().HasItemEquipped(type))
    PresentCardInfoViewController(ItemsOf(_hub).GetItemConfig(ActiveDeck()[type]->ItemId), false);
}

// Opens the strings' screen, which also has the wildcards.
void LineupViewController::OnInventoryTileClicked() {
  const Deck& deck = InventoryOf(_hub).ActiveDeck();
  if (deck.HasItemEquipped(ItemType::STRING))
    PresentCardInfoViewController(ItemsOf(_hub).GetItemConfig(deck[ItemType::STRING]->ItemId), true);
}

bool LineupViewController::OpenEquipmentGridForTutorial(ItemType type) {
  if (!ActiveDeck().HasItemEquipped(type)) return false;
  OnItemClicked(type);
  return true;
}

bool LineupViewController::OpenCharacterDetailForTutorial(const std::string& characterId) {
  const metagame::ItemConfigCollection& items = ItemsOf(_hub);
  if (characterId.empty() || items.ResolvePrimary(characterId) != items.ResolvePrimary(_showCharacterId))
    return false;
  PresentCardInfoViewController(items.GetItemConfig(_showCharacterId), false);
  return true;
}

void LineupViewController::PresentCardInfoViewController(const ItemConfig& clicked, bool boosterClicked) {
  _hub->Services->Analytics->ShowCardInfo(clicked.Id);
  const Pointer screen = CreateCardScreen(
      _hub->Services, _hub->Wallet,
      {.Deck = InventoryOf(_hub).GetDecks().at(size_t(ActiveDeck().Id)),
       .Type = clicked.MetagameInfo.Type,
       .BoosterClicked = boosterClicked,
       .LevelCap = _selectedLevelCap,
       .OnSelect = [self = core::Ref<LineupViewController>(this),
                    location = clicked.IsString() ? "Equip Consumable Card Info View"
                                                  : "Equip Card View"](const std::string& id) {
         if (self) self->EquipItem(id, location);
       }});
  ReplacePresentedViewController(screen, /*hidesLineup=*/true);
  CardScreenPresented(*screen);
}

void LineupViewController::PresentSkinSelectionViewController() {
  ReplacePresentedViewController(
      CreateSkinSelectionViewController(_hub->Services, _hub->Wallet, ActiveDeck()), /*hidesLineup=*/true);
}

// During the tutorial about signature moves, opens one that the player owns, even if this champion has none.
void LineupViewController::OnSignatureMove() {
  const metagame::MetagameSignatureMovesConfig& moves = *_hub->Services->Configs->SignatureMovesConfig;
  const std::string character(ActiveDeck().CharacterItemId());
  const auto open = [this](const std::string& of) {
    _openingMove.Start([&] { return OpenSignatureMove(of); });
  };
  if (moves.GetSignatureMoveConfigByCharacterId(character)) return open(character);
  if (!_signatureMovesTutorial.IsPointing()) return ShowToast(_hub->Services, "feature_coming_soon");
  const auto& owned = _hub->Services->Caches->SignatureMoveCache->GetPlayerSignatureMoves();
  open(moves.GetSignatureMoveConfig(owned.begin()->first).CharacterItemId);
}

core::Task<> LineupViewController::OpenSignatureMove(std::string characterId) {
  const core::Ref<LineupViewController> self = this;
  const bool isGuided = _signatureMovesTutorial.IsPointing();
  const core::Task<bool> loading = LoadSignatureMoveArt(_hub->Hub.Get(), _hub->Services);
  const bool isReady = co_await loading;
  if (!self || !isReady) co_return;
  const auto screen = CreateSignatureMoveShardsProgressViewController(_hub->Services, characterId);
  if (isGuided) screen->LetGuideUpgrade();
  ReplacePresentedViewController(screen, /*hidesLineup=*/true);
  if (isGuided) _signatureMovesTutorial.OnClickPresentSignatureMoves(*screen);
}

void LineupViewController::OnDeckName() {
  ReplacePresentedViewController(CreateChangeDeckNameViewController(_hub->Services, ActiveDeck()),
                                 /*hidesLineup=*/false);
}

void LineupViewController::OnBestDeck() {
  const std::string character(ActiveDeck().CharacterItemId());
  const auto popup = CreateDeckRecommendationViewController(_hub->Services, _hub->Wallet, character,
                                                            ActiveDeck().Id, "Lineup");
  const core::Ref<LineupViewController> self = this;
  DeckRecommendationView& view = popup->TView();  // owns the connections
  view.Own(popup->ItemSelected.Add([self](const std::string& id) {
    if (self) self->EquipItem(id, "Equip Card View");
  }));
  view.Own(popup->Confirmed.Add([self](const DeckRecommendationInfo& recommendation) {
    if (self) self->OnDeckRecommendationAccepted(recommendation);
  }));
  // Opening the popup reports whether the button had a badge, so this must come before the badge is removed.
  ReplacePresentedViewController(popup, /*hidesLineup=*/false);
  _hub->Services->Caches->PlayerCache->SetSeenCharacterDeckRecommendation(character);
  SetupDeckRecommendationBadge();
}

void LineupViewController::OnDeckRecommendationAccepted(const DeckRecommendationInfo& recommendation) {
  ApplyDeckRecommendation(_hub->Services, recommendation, ActiveDeck().Id, "DeckRecommendation").Forget();
}

void LineupViewController::ReplacePresentedViewController(Pointer screen, bool hidesLineup) {
  _hub->Hub->DismissPresentedViewController(/*forceDestroy=*/true);
  if (hidesLineup) {
    _subScreen = screen.get();
    _deckBefore = InventoryOf(_hub).ActiveDeckId();
    Measure(screen->View()->GetObject().name);
    DisplayScreens(false);
  }
  _hub->Hub->PresentViewController(std::move(screen));
}

void LineupViewController::OnMainHubViewControllerDismissed(ViewController& screen) {
  if (&screen != _subScreen.Get()) return;
  _subScreen = nullptr;
  Measure("LineupView");
  if (InventoryOf(_hub).ActiveDeckId() != _deckBefore) ChooseForm();  // another champion was selected there
  SetupView();
  DisplayScreens(true);
  SetupDeckRecommendationBadge();
  CardSubViewClosed();
  EvaluateTutorials();
}

// Measures a screen's performance until the next call.
void LineupViewController::Measure(std::string marker) {
  analytics::RudaraAnalytics& analytics = *_hub->Services->Analytics;
  if (!_marker.empty()) analytics.StopMarker(_marker);
  _marker = std::move(marker);
  if (!_marker.empty()) analytics.StartMarker(_marker);
}

void LineupViewController::DisplayScreens(bool visible) {
  SetActiveStateTo(visible);
  _hub->Scene->Camera().SetCameraActive(visible);
}

void LineupViewController::Dismiss() {
  _observing.clear();
  _levelCapTutorial.Dismiss();
  _signatureMovesTutorial.Dismiss();
  _hub->Hub->ViewControllerDismissed.Remove<&LineupViewController::OnMainHubViewControllerDismissed>(this);
  OnLevelCapClosed();
  Measure("");
  _hub->Services->FpsMonitor->Complete();
  _previewDeckId.reset();
  _showCharacterId = InventoryOf(_hub).ActiveDeck().CharacterItemId();
  if (_hub->Scene) _hub->Scene->SetupCameraCharacter();
}

void LineupViewController::Destroy() {
  _observing.clear();
  ViewControllerImplementation::Destroy();
}

}  // namespace ui
