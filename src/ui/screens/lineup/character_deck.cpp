#include "ui/screens/lineup/character_deck.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "engine/ui/layout.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/metagame_item_client.h"
#include "metagame/progress/character_trophy_cache.h"
#include "metagame/progress/trophy_road_cache.h"
#include "ui/cards/attribute_views.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/kit/attribute_displayer.h"
#include "ui/kit/hold_area.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/cards/player_cards.h"
#include "ui/screens/common/champion_card.h"
#include "ui/screens/common/character_picture.h"
#include "ui/screens/common/info_popup.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/lineup/character_compare.h"
#include "ui/screens/lineup/deck_tabs.h"
#include "ui/screens/lineup/legend_bio_popup.h"
#include "ui/screens/signaturemoves/shards_progress.h"

namespace ui {

using core::Color;
using theme::ButtonStyle;

CharacterDeckView& CharacterDeckView::Create(const Fill& color) {
  auto& view = ScreenView::Create<CharacterDeckView>("CharacterDeckView", ChampionCard::Ground(color));
  view._compareButton = &view.AddHeaderButton("Compare", "swap", view.CompareClicked);
  const ChampionCard page = ChampionCard::Create(view.Content());
  view._portrait = &page.Portrait;
  view._character = &page.Character;
  view.BuildPortrait();

  RectTransform& rest = RectTransform::Create("Rest", &page.Card.GetTransform());
  rest.GetObject().Add<Column>(StackStyle{.spacing = 22, .padding = Padding::Sides(36, 0), .stretch = true});
  view.BuildFacts(rest);
  RectTransform& attributes = RectTransform::Create("Attributes", &rest);
  attributes.GetObject().Add<Grid>(GridStyle{.columns = 2, .cell = {0, 124}, .spacing = {10, 10}});
  for (int i = 0; i < 6; ++i) {
    auto& row = UpgradeableAttributeView::Create(attributes, UpgradeableAttributeView::Ground::Light);
    row.MakeNarrow();
    row.SetupTooltip(view.GetTransform());
    view._attributes.push_back(&row);
  }
  view.BuildProgress(rest);

  view._buttons = &UpgradeButtons::Create(rest, page.Card, {0, 390});
  theme::RectOf(view._buttons->Upgrade()).SetHints({.flexible = {1, -1}});
  view._selectButton = &CreateTextButton(rest, "Select", "champion_menu_select");
  view._selectButton->Clicked.Add<&CharacterDeckView::SelectClicked>(&view);
  return view;
}

void CharacterDeckView::BuildPortrait() {
  Image& level = theme::CreatePanel(*_portrait, {}, theme::LevelPlate);
  level.GetObject().name = "Level";
  theme::Pin(level, {0, 1}, {90, -74}, {132, 100});
  _level = &theme::CreateText(level, "", theme::Strong(Color::White, 48));
  _level->GetRect().Fill(8, 0, 8, 0);
  Image& trophies = theme::CreatePanel(*_portrait, {}, Surface(theme::Night.WithAlpha(0.7f), 28));
  trophies.GetObject().name = "Trophies";
  theme::Pin(trophies, {1, 1}, {-143, -62}, {238, 76});
  trophies.touchMargin = 10;
  trophies.GetObject().Add<AnimatedButton>().Clicked.Add<&CharacterDeckView::TrophiesClicked>(this);
  _trophies = &theme::CreateText(trophies, "", theme::Strong(Color::White, 46));
  _trophies->GetRect().Fill(16, 0, 16, 0);
  Image& most = theme::CreatePanel(*_portrait, {}, Surface(theme::Night.WithAlpha(0.5f), 22));
  most.takesTouches = false;
  theme::Pin(most, {1, 1}, {-143, -134}, {238, 52});
  _mostTrophies = &theme::CreateText(most, "", theme::Plain(theme::PaleGold, 32));
  _mostTrophies->GetRect().Fill(16, 0, 16, 0);
  Image& move = theme::CreateLabel(*_portrait, "bolt", "", Surface(theme::Night.WithAlpha(0.7f), 28));
  move.GetObject().name = "Move";
  move.takesTouches = true;
  theme::Pin(move, {0, 1}, {276, -74}, {208, 100});
  Localizer::ApplyLocalization(&theme::CaptionOf(move), "signature_move_title");
  _moveButton = &move.GetObject().Add<AnimatedButton>();
  _moveButton->Clicked.Add<&CharacterDeckView::MoveClicked>(this);
  _formToggle = &theme::Pin(FormToggleView::Create(*_portrait), {0.5f, 0}, {0, 220}, FormToggleView::Size);

  Image& strip = theme::CreatePanel(*_portrait, {}, Surface(theme::Night.WithAlpha(0.62f)));
  strip.GetObject().name = "PlayStyle";
  strip.GetRect().SetAnchors({0, 0}, {1, 0});
  strip.GetRect().SetOffsets({0, 0}, {0, 160});
  auto& explaining = strip.GetObject().Add<AnimatedButton>();
  explaining.ScaleFactor = 1;
  explaining.Clicked.Add<&CharacterDeckView::PlayStyleClicked>(this);
  _name = &theme::CreateText(strip, "", theme::Title(84).At(Align::Left));
  _name->GetRect().Fill(40, 58, 170, 4);
  _playStyle = &theme::CreateText(strip, "", theme::Strong(theme::PaleGold, 42).At(Align::Left));
  _playStyle->GetRect().Fill(40, 10, 170, 100);
  _bioButton = &theme::CreateIconButton<AnimatedButton>(strip, "info");
  _bioButton->GetObject().name = "Bio";
  theme::Pin(*_bioButton, {1, 0.5f}, {-92, 4}, {112, 100});
  _bioButton->Clicked.Add<&CharacterDeckView::BioClicked>(this);
}

void CharacterDeckView::BuildFacts(theme::Parent card) {
  RectTransform& row = RectTransform::Create("Facts", &card.transform);
  row.GetObject().Add<Row>(StackStyle{.spacing = 8});
  for (core::Ref<Text>& fact : _facts) {
    Image& plate = theme::CreatePanel(row, {199, 72}, Surface(theme::Ink.WithAlpha(0.1f), 22));
    plate.takesTouches = false;
    plate.GetRect().SetHints({.flexible = {1, -1}});
    fact = &theme::CreateText(plate, "", theme::Strong(theme::Ink, 34));
    fact->GetRect().Fill(10, 0, 10, 0);
  }
  _description = &theme::CreateText(card, "", theme::Plain(theme::SoftInk, 36).Wrapped().At(Align::Left));
  _starMessage = &theme::CreateText(card, "", theme::Strong(theme::Ink, 36).Wrapped().At(Align::Left));
}

void CharacterDeckView::BuildProgress(theme::Parent card) {
  RectTransform& row = RectTransform::Create("Copies", &card.transform);
  row.GetObject().Add<Row>(StackStyle{.spacing = 16});
  Bar& bar = theme::CreateProgressBar(row);
  bar.track = theme::BarTrack().Round(16);
  bar.GetRect().SetSize({560, 76});
  bar.GetRect().SetHints({.flexible = {1, -1}});
  theme::CreateText(bar, "", theme::Caption(theme::Tone::Player, 46)).GetRect().Fill(20, 0, 20, 0);
  _progress = &CardProgressBar::Create(bar);
  _seeMaxStats = &theme::CreatePanel(row, {230, 76}, Surface());
  _seeMaxStats->GetObject().name = "SeeMaxStats";
  _seeMaxStats->touchMargin = 10;
  theme::CreateText(*_seeMaxStats, "", theme::Strong(theme::Ink, 36)).GetRect().Fill(12, 0, 12, 0);
  _seeMaxStats->GetObject().Add<HoldArea>().Held.Add<&CharacterDeckView::ShowMaxStats>(this);
}

void CharacterDeckView::Setup(const CharacterDeckInfo& info) {
  const ItemCardInfo& card = info.Card;
  _portrait->surface.fill = card.IsLegendaryChampion ? LegendFill : info.Color;
  _character->Setup(info.Look, /*forceLookAt=*/true);
  _character->Adjust(info.Adjustment);
  Localizer::ApplyLocalization(_level.Get(), "level_small_label", {card.Level});
  _trophies->SetText(
      (card.IsStarChampion ? "<sprite name=\"star\"> " : "") +
      std::string(card.IsGrandTour ? "<sprite name=\"crown\"> " : "<sprite name=\"trophy\"> ") +
      core::FormatNumber(*card.Trophies, "N0"));
  _mostTrophies->GetTransform().Parent()->GetObject().SetActive(info.MostTrophies > *card.Trophies);
  Localizer::ApplyLocalization(_mostTrophies.Get(), "champion_most_trophies", {info.MostTrophies});
  Localizer::ApplyLocalization(_name.Get(), card.Name);
  Localizer::ApplyLocalization(_playStyle.Get(), info.PlayStyle);
  Localizer::ApplyLocalization(_description.Get(), info.Description);
  _starMessage->GetObject().SetActive(card.IsStarChampion);
  Localizer::ApplyLocalization(_starMessage.Get(), "trophies_per_character_star_character_msg", {card.Name});
  for (size_t i = 0; i < _facts.size(); ++i) Localizer::ApplyLocalization(_facts[i].Get(), info.Facts[i]);
  _moveButton->GetObject().SetActive(info.HasMove);
  _bioButton->GetObject().SetActive(info.HasBio);
  _formToggle->GetObject().SetActive(info.Forms.has_value());
  if (info.Forms) _formToggle->Setup(info.Forms->Primary, info.Forms->Secondary, info.Forms->IsSecondary);

  SetupAttributes(info);
  _progress->Setup(card.CopiesOwned, card.CopiesForUpgrade, card.IsMaxLevel, /*isGemUpgrade=*/false);
  _seeMaxStats->GetObject().SetActive(!card.IsMaxLevel);
  Localizer::ApplyLocalization(&theme::CaptionOf(*_seeMaxStats), "level_max_label", {info.MaxLevel});
  ShowMaxStats(false);

  _compareButton->GetObject().SetActive(!info.IsPlaying);
  _selectButton->SetInteractable(!info.IsPlaying);
  theme::Dress(*_selectButton, info.IsPlaying ? ButtonStyle::Grey : ButtonStyle::Blue);
  Localizer::ApplyLocalization(&theme::CaptionOf(*_selectButton),
                               info.IsPlaying ? "champion_selected" : "champion_menu_select");
}

void CharacterDeckView::SetupAttributes(const CharacterDeckInfo& info) {
  for (size_t i = 0; i < _attributes.size(); ++i) {
    const bool isKnown = i < info.Card.Attributes.size();
    _attributes[i]->GetObject().SetActive(isKnown);
    if (!isKnown) continue;
    const ItemAttributeData &now = info.Card.Attributes[i], &then = info.Upgraded.at(i);
    UpgradeableAttributeView::Values values{.Current = OnCard(now), .Max = OnCard(info.Maxed.at(i))};
    if (then.StartValue() != now.StartValue())
      values.Comparison =
          AttributeNumber{"+" + std::to_string(now.GetDeltaValue(then)), then.GetStartValueNormalized()};
    _attributes[i]->SetupAttribute(now, std::move(values));
  }
}

void CharacterDeckView::ShowMaxStats(bool shown) {
  _seeMaxStats->surface = Surface(theme::Ink.WithAlpha(shown ? 0.35f : 0.12f), 24);
  for (const auto& attribute : _attributes) attribute->SetMaxStatsVisible(shown);
}

static Fill ColorOf(const Services& services, const metagame::Deck& deck) {
  return Fill::Of(services->ItemAssets->GetCharacterItemAsset(deck.CharacterItemId()).Color, 45);
}

CharacterDeckViewController::CharacterDeckViewController(const Services& services,
                                                         std::shared_ptr<IWalletViewController> wallet,
                                                         std::shared_ptr<const metagame::Deck> deck)
    : ScreenViewController(CharacterDeckView::Create(ColorOf(services, *deck))),
      _services(services),
      _wallet(std::move(wallet)),
      _deck(std::move(deck)) {
  using Self = CharacterDeckViewController;
  CharacterDeckView& view = TView();
  view.SelectClicked.Add<&Self::OnSelect>(this);
  view.PlayStyleClicked.Add<&Self::OnPlayStyle>(this);
  view.TrophiesClicked.Add<&Self::OnTrophies>(this);
  view.MoveClicked.Add<&Self::OnSignatureMove>(this);
  view.BioClicked.Add<&Self::OnBio>(this);
  view.CompareClicked.Add<&Self::OnCompare>(this);
  view.FormToggle().Toggled.Add<&Self::OnFormToggled>(this);
  view.Buttons().BuyCardsTooltipOpened.Add<&Self::OnTooltipOpened>(this);
  view.Buttons().BuyWithWildcardPresented.Add<&Self::BuyWithWildcardPresented>(this);
  Refresh();
}

void CharacterDeckViewController::Present() {
  _wallet->AddOnView(TView());
  const metagame::PlayerInventoryCache& inventory = *_services->Caches->PlayerInventoryCache;
  const std::string id = CharacterId();
  const auto client = CreateItemClient(_services);
  if (inventory.GetPlayerItemInfo(id)->IsNew) client->MarkItemAsSeen(id).Forget();
  // Who comes because a few gems would complete the card, sees at once how.
  if (!inventory.ShouldShowPurchaseWithGemsBadge(id)) return;
  client->DismissPurchaseWithGemsBadge(id).Forget();
  TView().Buttons().OpenWildcards();
}

std::string CharacterDeckViewController::CharacterId() const {
  return std::string(_services->Configs->ItemsConfig->ResolvePrimary(_deck->CharacterItemId()));
}

void CharacterDeckViewController::Refresh() {
  const metagame::ItemConfigCollection& items = *_services->Configs->ItemsConfig;
  const assets::ItemAssetsFactory& assets = *_services->ItemAssets;
  const metagame::MetagameCacheCollection& caches = *_services->Caches;
  const std::string id = CharacterId(), form(_deck->CharacterItemId());
  const metagame::ItemConfig &item = items.GetItemConfig(id), &shown = items.GetItemConfig(form);
  const assets::CharacterItemAsset& asset = assets.GetCharacterItemAsset(form);
  const int32_t level = caches.PlayerInventoryCache->GetPlayerItemInfo(id)->Level;
  const auto attributes = [&](int32_t at) {
    return _services->ItemAttributeFactory->GetItemRelevantAttributes(shown, at);
  };

  CharacterDeckInfo info{.Card = PlayerCard(_services, id),
                         .MaxLevel = item.GetDisplayMaxLevel(),
                         .Maxed = attributes(item.GetMaxLevel()),
                         .Look = assets.GetLook(_deck->ItemIds(), _deck->Skin),
                         .Adjustment = asset.DeckRecommendationData,
                         .Color = Fill::Of(asset.Color, 45),
                         .PlayStyle = Localizer::Localize(asset.CharacterPlayStyleKey),
                         .Description = Localizer::Localize(asset.CharacterLargerDescriptionKey),
                         .MostTrophies = caches.CharacterTrophyCache->GetMaxTrophies(id),
                         .HasBio = asset.IsLegendary || asset.IsSpecialGuest,
                         .IsPlaying = caches.PlayerInventoryCache->ActiveDeck().CharacterItemId() == form};
  info.HasMove = _services->Configuration->RemoteConfiguration().SignatureMovesConfiguration.Enabled &&
                 _services->Configs->SignatureMovesConfig->GetSignatureMoveConfigByCharacterId(form);
  info.Card.Name = Localizer::Localize(asset.IsLegendary ? asset.ItemFullNameKey : asset.ItemNameKey);
  info.Card.Attributes = attributes(level);
  const bool isReady = item.MetagameInfo.IsUpgradeAvailable(level, info.Card.CopiesOwned);
  info.Upgraded = isReady ? attributes(item.GetNextLevel(level)) : info.Card.Attributes;
  info.Card.IsStarChampion = caches.CharacterTrophyCache->IsStar(id);
  info.Card.IsGrandTour = caches.TrophyRoadCache->IsCharacterTrophiesOnGrandTour(*info.Card.Trophies);
  const auto& body = shown.GetConstantPhysics();
  info.Facts = {Localizer::Localize(asset.IsFemale ? "female_label" : "male_label"),
                Localizer::Localize("champion_age", {asset.Age}),
                LocalizedString(DistanceDisplayFormatter.GetDisplayFormatted(body.Height)),
                Localizer::Localize(body.LeftHanded ? "left_handed_label" : "right_handed_label")};
  if (const metagame::ItemConfig* secondary = items.GetSecondaryOf(id))
    info.Forms = {assets.GetItemName(id), assets.GetItemName(secondary->Id), form != id};
  TView().Setup(info);
  TView().Buttons().Setup(_services, {.ItemId = id,
                                      .Location = "Inventory",
                                      .Over = this,
                                      .Wallet = _wallet,
                                      .Refresh = [self = core::Ref<CharacterDeckViewController>(this)] {
                                        if (self && self->View()) self->Refresh();
                                      }});
}

void CharacterDeckViewController::OnSelect() {
  const std::string before(_services->Caches->PlayerInventoryCache->ActiveDeck().CharacterItemId());
  _services->Analytics->EquippedNewCard(std::string(_deck->CharacterItemId()), before, "Equip Card View",
                                        false, _deck->Id);
  CreateItemClient(_services)->EquipDeck(_deck->Id).Forget();
  Refresh();
}

// The other form has decks of its own; the one in the same place shows.
void CharacterDeckViewController::OnFormToggled() {
  const metagame::PlayerInventoryCache& inventory = *_services->Caches->PlayerInventoryCache;
  const std::string id = CharacterId();
  const metagame::ItemConfig* const secondary = _services->Configs->ItemsConfig->GetSecondaryOf(id);
  const std::string& other = secondary && _deck->CharacterItemId() == id ? secondary->Id : id;
  if (const auto deck = inventory.TryResolveFormDeck(other, inventory.GetDeckTabIndex(_deck->Id)))
    _deck = deck;
  else
    logging::Error("Cannot switch form: no decks for {characterId}", {other});
  Refresh();
}

void CharacterDeckViewController::OnPlayStyle() {
  constexpr std::string_view popups[] = {"PlayStylePopupView_AgressiveBaseliner",
                                         "PlayStylePopupView_AllAround", "PlayStylePopupView_ServeVolley",
                                         "PlayStylePopupView_CounterPuncher"};
  const auto style = size_t(_services->ItemAssets->GetCharacterItemAsset(_deck->CharacterItemId()).PlayStyle);
  if (style < std::size(popups)) PresentViewController(CreateBasicInfoPopupViewController(popups[style]));
}

void CharacterDeckViewController::OnTrophies() {
  std::string popup = "StarChampionInfoPopupView";
  if (!_services->Caches->CharacterTrophyCache->IsStar(CharacterId())) popup += "_NonStar";
  if (_services->Caches->TrophyRoadCache->IsChangeStarChampionUnlocked()) popup += "_Change";
  PresentViewController(CreateBasicInfoPopupViewController(popup));
}

void CharacterDeckViewController::OnSignatureMove() {
  _openingMove.Start([this] { return OpenSignatureMove(); });
}

core::Task<> CharacterDeckViewController::OpenSignatureMove() {
  const core::Ref<CharacterDeckViewController> self = this;
  const core::Task<bool> loading = LoadSignatureMoveArt(this, _services);
  const bool isReady = co_await loading;
  if (self && isReady)
    PresentOnTop(CreateSignatureMoveShardsProgressViewController(_services, _deck->CharacterItemId()));
}

void CharacterDeckViewController::OnBio() {
  PresentViewController(CreateLegendChampionBioPopupViewController(
      _services, _services->ItemAssets->GetCharacterItemAsset(_deck->CharacterItemId())));
}

// With whoever plays.
void CharacterDeckViewController::OnCompare() {
  const std::string playing(_services->Caches->PlayerInventoryCache->ActiveDeck().CharacterItemId());
  PresentViewController(
      CreateCharacterCompareViewController(_services, playing, std::string(_deck->CharacterItemId())));
}

void CharacterDeckViewController::OnTooltipOpened() {
  _services->Analytics->OpenBuyCardsToolTip("CharacterDeckView");
  BuyCardsTooltipOpened();
}

std::shared_ptr<CharacterDeckViewController> CreateCharacterDeckViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet,
    std::shared_ptr<const metagame::Deck> deck) {
  return core::Make<CharacterDeckViewController>(services, std::move(wallet), std::move(deck));
}

}  // namespace ui
