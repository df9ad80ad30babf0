#include "ui/screens/lineup/deck_recommendation_popup.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/format.h"
#include "engine/core/time.h"
#include "engine/ui/layout.h"
#include "foundation/values/generators.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/metagame_item_client.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/cards/attribute_views.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/kit/hold_button.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/popup/generic_popup.h"
#include "ui/screens/cards/player_cards.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/lineup/profile_deck_view.h"
#include "ui/screens/lineup/upgrade_card.h"
#include "ui/screens/signaturemoves/move_texts.h"

namespace ui {

using metagame::Deck;
using metagame::ItemType;
using Kind = DeckRecommendationStrategyKind;
using theme::Tone;

core::Task<> ApplyDeckRecommendation(const Services& services, const DeckRecommendationInfo& recommendation,
                                     int32_t deckId, std::string_view location,
                                     std::span<const std::string> others) {
  const metagame::PlayerInventoryCache& inventory = *services->Caches->PlayerInventoryCache;
  const metagame::Deck& deck = *inventory.GetDecks().at(size_t(deckId));
  std::vector<std::string> ids =
      DeckRecommendationEngine::GetRecommendedDeckItems(*recommendation.Deck, deck);
  ids.insert(ids.end(), others.begin(), others.end());
  // A champion who is in the deck already isn't equipped again: they would put on the outfit that they wore
  // last, perhaps in another deck.
  std::vector<std::string> missing = ids;
  if (recommendation.Deck->CharacterItemId() == deck.CharacterItemId())
    std::erase(missing, recommendation.Deck->CharacterItemId());
  const auto client = CreateItemClient(services);
  const core::Task<> copying = client->CopyDeck(missing, deckId, location);
  client->MarkManyItemsAsSeen(ids);
  std::vector<metagame::PlayerItemInfo> items;
  for (const auto& [type, card] : recommendation.Deck->Items) items.push_back(*card);
  services->Analytics->SendApplyDeckRecommendation(
      recommendation.InternalName, items, recommendation.Deck->CharacterItemId(),
      inventory.GetDeckTabIndex(deckId), deckId, ids,
      recommendation.ApplyDetails ? &*recommendation.ApplyDetails : nullptr);
  return copying;
}

DeckRecommendationAnalyticsSession::DeckRecommendationAnalyticsSession(const Services& services,
                                                                       std::string source,
                                                                       std::string characterId)
    : _services(services),
      _context{foundation::GuidGenerator().GenerateId(), std::move(source), std::move(characterId)},
      _openedAt(core::Time::UnscaledNow()) {}

DeckRecommendationAnalyticsSession::~DeckRecommendationAnalyticsSession() {
  if (!_services) return;
  _visit.Seconds = Seconds();
  _services->Analytics->DeckRecommendationClosed(_context, _visit);
}

double DeckRecommendationAnalyticsSession::Seconds() const { return core::Time::UnscaledNow() - _openedAt; }

void DeckRecommendationAnalyticsSession::Open(int32_t deckIdx, int32_t currentDeckPower, bool lineupBadgeSeen,
                                              std::span<const TabStats> tabs) {
  _services->Analytics->DeckRecommendationOpened(_context, deckIdx, currentDeckPower, lineupBadgeSeen, tabs);
}

void DeckRecommendationAnalyticsSession::ViewTab(const TabStats& tab) {
  if (tab.Tab == _visit.LastTab) return;
  _visit.LastTab = tab.Tab;
  if (std::ranges::find(_visit.TabsSeen, tab.Tab) == _visit.TabsSeen.end())
    _visit.TabsSeen.push_back(tab.Tab);
  _services->Analytics->DeckRecommendationTabViewed(_context, tab);
}

void DeckRecommendationAnalyticsSession::TapCard(const std::string& cardId, bool canUpgrade,
                                                 bool inCurrentDeck) {
  ++_visit.CardTaps;
  _services->Analytics->DeckRecommendationCardTapped(_context, _visit.LastTab, cardId, canUpgrade,
                                                     inCurrentDeck);
}
void DeckRecommendationAnalyticsSession::EquipCard(const std::string& cardId) {
  _services->Analytics->DeckRecommendationCardEquipped(_context, _visit.LastTab, cardId);
}

json::Value DeckRecommendationAnalyticsSession::UpgradeParameters() const {
  return json::Object(
      {{"DeckRecommendationSessionId", _context.SessionId}, {"DeckRecommendationTab", _visit.LastTab}});
}

void DeckRecommendationAnalyticsSession::AnswerMissingUpgradesPopup(const std::string& tab,
                                                                    int32_t missingUpgrades, bool apply) {
  _services->Analytics->DeckRecommendationMissingUpgradesAnswered(_context, tab, missingUpgrades, apply);
}

analytics::DeckRecommendationApplyDetails DeckRecommendationAnalyticsSession::Apply(
    const std::string& tab, int32_t powerBefore, int32_t recommendedPower, int32_t powerAfter,
    int32_t missingUpgrades, bool confirmedWithoutUpgrades) {
  _visit.AppliedTab = tab;
  return {.Context = _context,
          .PowerBefore = powerBefore,
          .RecommendedPower = recommendedPower,
          .PowerAfter = powerAfter,
          .MissingUpgrades = missingUpgrades,
          .ConfirmedWithoutUpgrades = confirmedWithoutUpgrades,
          .SecondsSinceOpen = Seconds(),
          .TabsSeen = int32_t(_visit.TabsSeen.size())};
}

DeckRecommendationView& DeckRecommendationView::Create() {
  auto& view = PopupView::Create<DeckRecommendationView>("DeckRecommendationView", "lineup_best_deck");
  view.Panel().GetObject().Get<Column>()->SetStyle(
      {.spacing = 24, .padding = {36, 40, 36, HeaderHeight + 28}});
  view._tabsHolder = &RectTransform::Create("Tabs", &view.Panel());
  view._tabsHolder->GetObject().Add<Row>(StackStyle{.spacing = 20});
  view._explanationLabel = &view.AddText("", theme::Plain(theme::SoftInk, 34).Wrapped());
  view._explanationLabel->GetObject().SetActive(false);

  constexpr float scale = 0.88f;
  RectTransform& deck = RectTransform::Create("Deck", &view.Panel());
  deck.SetSize(ProfileDeckView::Size * scale);
  view._deckView = &ProfileDeckView::Create(deck);
  view._deckView->GetTransform().SetLocalScale({scale, scale, 1});
  view._deckView->CardClicked.Add<&DeckRecommendationView::CardClicked>(&view);

  view.BuildDetails();
  view._deckStatsRoot = &RectTransform::Create("Stats", &view.Panel());
  view._deckStatsRoot->GetObject().Add<Grid>(
      GridStyle{.columns = 2, .cell = {456, 124}, .spacing = {12, 10}});
  view._confirmButton = &view.AddButton("Confirm", "", view.ConfirmClicked);
  return view;
}

void DeckRecommendationView::BuildDetails() {
  RectTransform& row = RectTransform::Create("Details", &Panel());
  row.GetObject().Add<Row>(StackStyle{.spacing = 20});
  auto& info = theme::CreateIconButton<AnimatedButton>(row, "info");
  info.GetObject().name = "Info";
  theme::RectOf(info).SetSize({84, 76});
  info.Clicked.Add<&DeckRecommendationView::ToggleInfoPopup>(this);
  _signatureMove = &SignatureMoveIconView::Create(row);
  auto& seeMaxStats = HoldButton::Create(row, "SeeMaxStats", {280, 76});
  Localizer::ApplyLocalization(&theme::CaptionOf(seeMaxStats),
                               ToUpper(Localizer::Localize("max_stat_label")));
  seeMaxStats.Held.Add<&DeckRecommendationView::ShowMaxStats>(this);
}

void DeckRecommendationView::ToggleInfoPopup() {
  core::SceneObject& explanation = _explanationLabel->GetObject();
  explanation.SetActive(!explanation.IsActiveSelf());
}

void DeckRecommendationView::ShowMaxStats(bool shown) {
  for (const auto& attribute : _statsList) attribute->SetMaxStatsVisible(shown);
}

void DeckRecommendationView::SetupTab(size_t index, std::string_view titleKey, int32_t power,
                                      bool isSelected) {
  while (_tabs.size() <= index) {
    const size_t place = _tabs.size();
    Image& ground = theme::CreatePanel(*_tabsHolder, {456, 116});
    ground.GetObject().name = "Tab" + std::to_string(place + 1);
    Text& title = theme::CreateText(ground, "", theme::Strong(core::Color::White, 36));
    title.GetRect().Fill(16, 56, 16, 8);
    Text& value = theme::CreateText(ground, "", theme::Strong(core::Color::White, 46));
    value.GetRect().Fill(16, 8, 16, 54);
    auto& button = ground.GetObject().Add<AnimatedButton>();
    button.Own(button.Clicked.Add([this, place] { TabClicked(place); }));
    _tabs.push_back({&ground, &title, &value});
  }
  const Tab& tab = _tabs[index];
  tab.ground->surface =
      isSelected ? theme::ButtonSurface(Tone::Blue) : Surface(theme::Ink.WithAlpha(0.12f), 28);
  Localizer::ApplyLocalization(tab.title.Get(), titleKey);
  tab.power->SetText(core::FormatNumber(power, "N0"));
  tab.title->look.fill = isSelected ? core::Color::White : theme::SoftInk;
  tab.power->look.fill = isSelected ? theme::PaleGold : theme::SoftInk;
}

void DeckRecommendationView::ShowDeck(const Services& services, const DeckRecommendationInfo& recommendation,
                                      const Deck& activeDeck) {
  const Deck& deck = *recommendation.Deck;
  Localizer::ApplyLocalization(_explanationLabel.Get(), recommendation.DescriptionKey);
  _deckView->Setup(services, deck, ItemCardKind::DeckHome);
  if (activeDeck.HasItemEquipped(ItemType::STRING))  // applying the recommendation keeps it
    _deckView->SetupConsumableCard(ConsumableCardKind::DeckHome,
                                   StringOf(services, *activeDeck[ItemType::STRING]));
  for (const auto& [type, card] : deck.Items) {
    if (type == ItemType::STRING) continue;
    ItemCardView& view = _deckView->GetItemCardByType(type);
    const bool isEquipped = activeDeck.TryGetItemInfo(type)->ItemId == card->ItemId;
    view.UpdateNewState(card->IsNew && !isEquipped);
    if (card->HasSimulatedUpgrades())
      view.SetupAvailableUpgradesTag(card->AvailableSimulatedUpgrades());
    else if (isEquipped)
      view.UpdateEquippedState(true);
    if (services->Caches->PlayerInventoryCache->ShouldShowPurchaseWithGemsBadge(card->ItemId)) {
      view.CardActivateBadge(CardBadgeType::PurchaseWithGems);
      view.SetupGemUpgradeVisual(true);
    }
  }

  const bool isWorn = DeckRecommendationEngine::IsEquipped(deck, activeDeck);
  _confirmButton->SetInteractable(!isWorn);
  theme::Dress(*_confirmButton, isWorn ? theme::ButtonStyle::Grey : theme::ButtonStyle::Green);
  Localizer::ApplyLocalization(&theme::CaptionOf(*_confirmButton),
                               isWorn ? "card_equipped_label" : "deck_recommendation_apply_btn");

  _signatureMove->ShowSignatureMove(GetMoveLevel(services, deck.CharacterItemId()));
  const ItemAttributeData::Config& config = services->Configs->AttributesConfig;
  using enum metagame::AttributeSelect;
  const ItemAttributes now = GetDeckAttributes(activeDeck, config, Regular),
                       then = GetDeckAttributes(deck, config, deck.SimulatedItems ? Simulated : Regular),
                       maxed = GetDeckAttributes(deck, config, Maxed);
  const float slowdown = services->Caches->PlayerCache->SlowdownFactor();
  while (_statsList.size() < then.size()) {
    auto& row = UpgradeableAttributeView::Create(*_deckStatsRoot, UpgradeableAttributeView::Ground::Light);
    row.SetupTooltip(GetTransform());
    _statsList.emplace_back(&row);
  }
  for (size_t i = 0; i < then.size(); ++i) {
    const int32_t delta = now[i].GetDeltaValue(then[i]);
    UpgradeableAttributeView::Values values{.Current = LineupNumber(now[i], slowdown),
                                            .Max = LineupNumber(maxed[i], slowdown)};
    values.Current.Text = then[i].GetDisplayValue();
    if (delta != 0)
      values.Comparison = AttributeNumber{(delta > 0 ? "+" : "") + std::to_string(delta),
                                          LineupNumber(then[i], slowdown).Normalized};
    _statsList[i]->SetupAttribute(now[i], std::move(values));
  }
}

DeckRecommendationViewController::DeckRecommendationViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, std::string characterId,
    int32_t activeDeckId, std::string analyticsSource)
    : PopupViewController(DeckRecommendationView::Create()),
      _services(services),
      _wallet(std::move(wallet)),
      _characterId(characterId),
      _analyticsSource(std::move(analyticsSource)),
      _activeDeckId(activeDeckId),
      _engine(services, std::move(characterId)) {
  TView().TabClicked.Add<&DeckRecommendationViewController::OnTabClicked>(this);
  TView().CardClicked.Add<&DeckRecommendationViewController::OnCardClicked>(this);
  TView().ConfirmClicked.Add<&DeckRecommendationViewController::OnConfirm>(this);
  CalculateRecommendedDecks();
  SelectOpeningTab();
  Show();
}

DeckRecommendationViewController::~DeckRecommendationViewController() = default;

const Deck& DeckRecommendationViewController::CurrentDeck() const {
  return *_services->Caches->PlayerInventoryCache->GetDecks().at(size_t(_activeDeckId));
}

void DeckRecommendationViewController::CalculateRecommendedDecks() {
  _recommendedDecks = {{"MaxPower",
                        Kind::MaxPower,
                        "deck_recommendation_max_power_title",
                        "deck_recommendation_max_power_description",
                        nullptr,
                        {}},
                       {"WithUpgrades",
                        Kind::MaxPowerWithUpgrades,
                        "deck_recommendation_with_upgrades_title",
                        "deck_recommendation_with_upgrades_description",
                        nullptr,
                        {}}};
  for (DeckRecommendationInfo& recommendation : _recommendedDecks)
    recommendation.Deck = std::make_shared<const Deck>(*_engine.GetRecommendation(recommendation.Kind));
}

// Opens on the first lineup, unless the player already uses it and the second one is stronger.
void DeckRecommendationViewController::SelectOpeningTab() {
  const Deck &first = *_recommendedDecks[0].Deck, &second = *_recommendedDecks[1].Deck;
  const bool isWorn = DeckRecommendationEngine::IsEquipped(first, CurrentDeck());
  _selectedIndex =
      isWorn && GetRecommendedPower(_services, second) > GetRecommendedPower(_services, first) ? 1 : 0;
}

void DeckRecommendationViewController::Refresh() {
  CalculateRecommendedDecks();
  Show();
}

void DeckRecommendationViewController::Show() {
  for (size_t i = 0; i < _recommendedDecks.size(); ++i)
    TView().SetupTab(i, _recommendedDecks[i].TitleKey,
                     GetRecommendedPower(_services, *_recommendedDecks[i].Deck), i == _selectedIndex);
  TView().ShowDeck(_services, Selected(), CurrentDeck());
}

DeckRecommendationAnalyticsSession::TabStats DeckRecommendationViewController::StatsOf(size_t index) const {
  const Deck& deck = *_recommendedDecks[index].Deck;
  const auto missing = _engine.GetMissingUpgrades(deck);
  return {.Tab = std::string(_recommendedDecks[index].InternalName),
          .TabIndex = int32_t(index),
          .Power = GetRecommendedPower(_services, deck),
          .IsCurrentDeck = DeckRecommendationEngine::IsEquipped(deck, CurrentDeck()),
          .MissingUpgrades = missing.Count,
          .MissingUpgradeCoins = missing.Coins};
}

void DeckRecommendationViewController::Present() {
  _wallet->AddOnView(TView());
  _analyticsSession =
      std::make_unique<DeckRecommendationAnalyticsSession>(_services, _analyticsSource, _characterId);
  const std::array tabs{StatsOf(0), StatsOf(1)};
  _analyticsSession->Open(_activeDeckId, CurrentDeck().GetDeckPower(*_services->Configs->AttributesConfig),
                          _services->Caches->PlayerCache->GetSeenCharacterDeckRecommendation(_characterId),
                          tabs);
  _analyticsSession->ViewTab(tabs[_selectedIndex]);
  _inventoryChanged = _services->Caches->PlayerInventoryCache->AddCacheObserverCallback(
      [this](const auto&) { Refresh(); }, /*addOnly=*/true);
  PopupViewController::Present();
}

void DeckRecommendationViewController::Dismiss() {
  _inventoryChanged = {};
  _analyticsSession = nullptr;
}

void DeckRecommendationViewController::OnTabClicked(size_t index) {
  _selectedIndex = index;
  Show();
  if (_analyticsSession) _analyticsSession->ViewTab(StatsOf(index));
}

void DeckRecommendationViewController::OnCardClicked(ItemType type) {
  if (type == ItemType::STRING || IsLeaving()) return;
  const metagame::PlayerInventoryCache& inventory = *_services->Caches->PlayerInventoryCache;
  const metagame::PlayerItemInfo recommended = *(*Selected().Deck)[type];
  const std::string& id = recommended.ItemId;
  _analyticsSession->TapCard(id, inventory.IsUpgradeAvailable(id), CurrentDeck()[type]->ItemId == id);
  const auto popup = CreateUpgradeCardViewController(_services, _wallet,
                                                     {.ItemId = id,
                                                      .Deck = inventory.GetDecks().at(size_t(_activeDeckId)),
                                                      .RecommendedLevel = recommended.SimulatedLevel,
                                                      .Location = "DeckRecommendation",
                                                      .More = _analyticsSession->UpgradeParameters()});
  popup->TView().Own(popup->Upgraded.Add([this] {
    if (_analyticsSession) _analyticsSession->CountUpgrade();
  }));
  popup->TView().Own(popup->Equipped.Add([this, id] {
    if (_analyticsSession) _analyticsSession->EquipCard(id);
    ItemSelected(id);
  }));
  PresentViewController(popup);
  const auto client = CreateItemClient(_services);
  if (inventory.GetPlayerItemInfo(id)->IsNew) client->MarkItemAsSeen(id).Forget();
  if (inventory.ShouldShowPurchaseWithGemsBadge(id)) client->DismissPurchaseWithGemsBadge(id).Forget();
}

void DeckRecommendationViewController::OnConfirm() {
  if (IsLeaving()) return;
  const int32_t missing = _engine.GetMissingUpgrades(*Selected().Deck).Count;
  if (missing < 1) return Apply(/*confirmedWithoutUpgrades=*/false);

  using Make = GenericPopupFactory;
  const auto answer = [self = core::Ref<DeckRecommendationViewController>(this), missing](bool applies) {
    return [=] {
      if (!self || !self->_analyticsSession) return;
      self->_analyticsSession->AnswerMissingUpgradesPopup(std::string(self->Selected().InternalName), missing,
                                                          applies);
      if (applies) self->Apply(/*confirmedWithoutUpgrades=*/true);
    };
  };
  const auto popup = core::Make<GenericPopupViewController>();
  popup->SetupTwoButtons(
      {Localizer::Localize("deck_recommendation_apply_btn"),
       Localizer::Localize("deck_recommendation_warn_apply_without_upgrades")},
      Make::CreateCancelButton(Localizer::Localize("popup_button_cancel"), answer(false),
                               theme::ButtonStyle::Blue),
      Make::CreateConfirmButton(Localizer::Localize("deck_recommendation_apply_btn"), answer(true)),
      Make::CreateCloseButton(answer(false)));
  PresentViewController(popup);
}

void DeckRecommendationViewController::Apply(bool confirmedWithoutUpgrades) {
  const metagame::MetagameAttributesConfig& config = *_services->Configs->AttributesConfig;
  DeckRecommendationInfo applied = Selected();  // a copy, as equipping it changes the recommendations
  applied.ApplyDetails = _analyticsSession->Apply(
      std::string(applied.InternalName), CurrentDeck().GetDeckPower(config),
      GetRecommendedPower(_services, *applied.Deck), applied.Deck->GetDeckPower(config),
      _engine.GetMissingUpgrades(*applied.Deck).Count, confirmedWithoutUpgrades);
  Confirmed(applied);
  Close();
}

std::shared_ptr<DeckRecommendationViewController> CreateDeckRecommendationViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, std::string characterId,
    int32_t activeDeckId, std::string analyticsSource) {
  return core::Make<DeckRecommendationViewController>(services, std::move(wallet), std::move(characterId),
                                                      activeDeckId, std::move(analyticsSource));
}

}  // namespace ui
