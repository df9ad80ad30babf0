#include "ui/screens/clubcontest/slam_lineup_screen.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "metagame/clubs/metagame_club_slam_client.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/metagame_item_client.h"
#include "metagame/session_clients.h"
#include "ui/kit/loading_notice.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/popup/generic_popup.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/lineup/card_screens.h"
#include "ui/screens/lineup/deck_recommendation_popup.h"
#include "ui/screens/lineup/deck_tabs.h"
#include "ui/screens/lineup/equip_champion.h"
#include "ui/screens/lineup/profile_deck_view.h"
#include "ui/screens/rewards/fitted_body.h"
#include "ui/screens/season/pro_pass_popup.h"
#include "ui/screens/signaturemoves/shards_progress.h"
#include "ui/screens/trophyroad/star_champion_popups.h"

namespace ui {

using metagame::CharacterItemState;

namespace {

constexpr core::Vector2 kSlamLineupBody{1125, 1960};
constexpr const char* kSlamDeckLocation = "ClubSlamDeckDrawer";

// All champions, to choose one for the slam.
class SlamChampionsViewController final : public ScreenViewController<ScreenView> {
 public:
  SlamChampionsViewController(const Services& services, std::vector<CharacterItemState> champions)
      : ScreenViewController(ScreenView::Create("ClubSlamChampions")),
        _champions(core::Make<EquipChampionViewController>(services, std::move(champions))) {
    _champions->LineupOpened.Add<&SlamChampionsViewController::OnChosen>(this);
  }

  core::Event<const std::string&> Chosen;

 protected:
  void Present() override {
    if (std::exchange(_hasOpened, true)) return;
    AttachViewController(_champions, RelativeViewPlacement::Above);
    _champions->TView().GetTransform().SetParent(&TView().Content(), false);
  }

 private:
  void OnChosen(const std::string& characterId) {
    const core::Ref<SlamChampionsViewController> self = this;
    Chosen(std::string(characterId));
    if (self) self->SelfDismiss();
  }

  const std::shared_ptr<EquipChampionViewController> _champions;
  bool _hasOpened = false;
};

}  // namespace

ClubSlamLineupView& ClubSlamLineupView::Create() {
  auto& view = ScreenView::Create<ClubSlamLineupView>("ClubSlamLineupView");
  RectTransform& body = FittedBody::Create(view.Content(), kSlamLineupBody);
  const auto at = [&]<class T>(T& widget, float x, float y, core::Vector2 size) {
    theme::Pin(widget, {0, 1}, {x + size.x / 2, -y - size.y / 2}, size);
    return &widget;
  };
  constexpr float left = theme::Margin;
  view._bar = at(ClubSlamCharacterBarView::Create(body), left, 96, ClubSlamCharacterBarView::Size);
  view._details = at(CharacterDetailsView::Create(body), left, 476, CharacterDetailsView::Size);
  view._formToggle = at(FormToggleView::Create(body), 728, 496, FormToggleView::Size);
  view._tabs = at(DeckTabBar::Create(body), left, 1064, {567, 96});
  const auto button = [&](const char* name, const char* icon, const char* key, float x, float width,
                          core::Event<>& clicked) {
    AnimatedButton& made = CreateTextButton(body, name, key, theme::ButtonStyle::Blue);
    at(made, x, 1064, {width, 96});
    theme::CaptionOf(made).SetSize(32);
    theme::CaptionOf(made).GetRect().Fill(66, 6, 10, 6);
    theme::Pin(theme::CreateIcon(made, icon), {0, 0.5f}, {38, 3}, {48, 48});
    view.Own(made.Clicked.Add([&clicked] { clicked(); }));
    return &made;
  };
  view._move = button("Move", "bolt", "signature_move_title", 624, 194, view.MoveClicked);
  view._bestDeck = button("BestDeck", "upgrade", "lineup_best_deck", 835, 250, view.BestDeckClicked);
  view._deck = at(ProfileDeckView::Create(body), left, 1182, ProfileDeckView::Size);
  RectTransform& rest = RectTransform::Create("Rest", &body);
  rest.Fill(0, 0, 0, 476);
  view._notice = &LoadingNotice::Create(rest);
  Image& message = theme::CreatePanel(body, {}, Surface(theme::Night.WithAlpha(0.6f), 24));
  message.GetObject().name = "LevelCapMessage";
  message.touchMargin = 12;
  at(message, left, 1884, {1045, 72});
  message.GetObject().Add<AnimatedButton>().Clicked.Add<&ClubSlamLineupView::LevelCapInfoClicked>(&view);
  view._levelCapMessage = &theme::CreateText(message, "", theme::Plain(theme::PaleGold, 34).At(Align::Left));
  view._levelCapMessage->GetRect().Fill(30, 0, 90, 0);
  theme::Pin(theme::CreateIcon(message, "info"), {1, 0.5f}, {-40, 0}, {48, 48});
  return view;
}

void ClubSlamLineupView::SetupButtons(bool hasBestDeck, bool hasMove) {
  _bestDeck->GetObject().SetActive(hasBestDeck);
  _move->GetObject().SetActive(hasMove);
}

void ClubSlamLineupView::SetupLevelCapMessage(std::optional<LocalizedString> message) {
  _levelCapMessage->GetTransform().Parent()->GetObject().SetActive(message.has_value());
  if (message) Localizer::ApplyLocalization(_levelCapMessage.Get(), *message);
}

ClubSlamLineupViewController::ClubSlamLineupViewController(const HubRef& hub, int32_t position)
    : ScreenViewController(ClubSlamLineupView::Create()),
      _hub(hub),
      _lineup(core::Make<SlamLineup>(hub->Services, *this, "ClubSlamLineupView")),
      _position(position) {
  using Self = ClubSlamLineupViewController;
  ClubSlamLineupView& view = TView();
  view.Deck().SetupAsPlayersOwn(hub->Services->Configuration->RemoteConfiguration());
  view.Bar().CharacterClicked.Add<&Self::OnCharacter>(this);
  view.Bar().Ticked.Add<&Self::RefreshCharacters>(this);
  view.Deck().CardClicked.Add<&Self::OnCard>(this);
  view.Deck().BoosterClicked.Add<&Self::OnBooster>(this);
  view.Tabs().Clicked.Add<&Self::OnTab>(this);
  view.Tabs().LockedClicked.Add<&Self::OnLockedTab>(this);
  view.FormToggle().Toggled.Add<&Self::OnFormToggled>(this);
  view.BestDeckClicked.Add<&Self::OnBestDeck>(this);
  view.MoveClicked.Add<&Self::OnMove>(this);
  view.LevelCapInfoClicked.Add<&Self::OnLevelCapInfo>(this);
}

void ClubSlamLineupViewController::Present() {
  _hub->Wallet->AddOnView(TView());
  const auto refresh = [this](const auto&) { Refresh(); };
  const metagame::MetagameCacheCollection& caches = *_hub->Services->Caches;
  _observing.clear();
  if (!std::exchange(_hasOpened, true) && !_lineup->Cache().All().at(size_t(_position))) Fill().Forget();
  _observing.push_back(_lineup->Cache().AddCacheObserverCallback(refresh));
  _observing.push_back(_lineup->Cache().ActiveLineupChanged.Add(refresh));
  _observing.push_back(
      caches.PlayerBoosterInventoryCache->AddCacheObserverCallback(refresh, /*addOnly=*/true));
}

core::Task<> ClubSlamLineupViewController::Fill() {
  _isFilling = true;
  Refresh();
  const core::Task<bool> filling = _lineup->Fill(TView().Bar());
  co_await filling.Ended();
  _isFilling = false;
  Refresh();
}

void ClubSlamLineupViewController::RefreshCharacters() {
  _lineup->Show(TView().Bar());
  _lineup->Show(TView().Details());
  if (_isFilling) TView().Details().GetObject().SetActive(false);
  if (_wasResting != _lineup->IsActiveResting()) Refresh();
}

void ClubSlamLineupViewController::Refresh() {
  _wasResting = _lineup->IsActiveResting();
  RefreshCharacters();
  const auto deck = _isFilling ? nullptr : _lineup->ActiveDeck();
  ClubSlamLineupView& view = TView();
  _isFilling ? view.Notice().ShowLoading() : view.Notice().Hide();
  for (core::Behaviour* part : std::initializer_list<core::Behaviour*>{&view.Tabs(), &view.Deck()})
    part->GetObject().SetActive(deck != nullptr);
  if (!deck) {
    view.FormToggle().GetObject().SetActive(false);
    view.SetupButtons(false, false);
    return view.SetupLevelCapMessage({});
  }
  const Services& services = _hub->Services;
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  const assets::ItemAssetsFactory& assets = *services->ItemAssets;
  const auto& remote = services->Configuration->RemoteConfiguration();
  const std::string form = _lineup->Active()->CharacterItemId;

  const auto decks = caches.PlayerInventoryCache->GetDecksByCharacter(form);
  const auto locked = int32_t(std::ranges::count_if(decks, [](const auto& one) { return one->Locked; }));
  view.Tabs().Setup(int32_t(decks.size()) - locked, locked,
                    caches.PlayerInventoryCache->GetDeckTabIndex(deck->Id));
  view.Deck().SetupBoosterConfig(remote.BoostersConfiguration.Enabled, /*useInventoryTile=*/false);
  view.Deck().Setup(services, *deck, ItemCardKind::DeckHome);
  const std::string drink(metagame::MetagameBoostersConfig::kEnergyDrinkBoosterId);
  const metagame::BoosterInfo owned = (*caches.PlayerBoosterInventoryCache)[drink];
  view.Deck().SetupBoosterCard(match::BoosterType::ENERGY_DRINK,
                               {.Id = drink,
                                .Sprite = assets.GetBoosterSprite(drink, true),
                                .Quantity = owned.Quantity,
                                .IsEquipped = owned.IsEquipped});
  view.SetupButtons(remote.DeckRecommendationConfiguration.Enabled,
                    remote.SignatureMovesConfiguration.Enabled &&
                        services->Configs->SignatureMovesConfig->GetSignatureMoveConfigByCharacterId(form));
  view.SetupLevelCapMessage(
      deck->HasItemCappedByCharacterEquipped()
          ? std::optional(Localizer::Localize("trophies_per_character_level_cap_msg",
                                              {assets.GetItemName(form), *deck->GetCharDisplayLevelCap()}))
          : std::nullopt);

  const metagame::ItemConfigCollection& items = *services->Configs->ItemsConfig;
  const std::string primary(items.ResolvePrimary(form));
  const metagame::ItemConfig* const secondary = items.GetSecondaryOf(primary);
  view.FormToggle().GetObject().SetActive(secondary != nullptr);
  if (!secondary) return;
  view.FormToggle().Setup(assets.GetItemName(primary), assets.GetItemName(secondary->Id), form != primary);
  view.FormToggle().SetInteractable(!_wasResting);
}

void ClubSlamLineupViewController::OnCharacter(int32_t position) {
  if (!_lineup->Cache().All().at(size_t(position))) return Fill().Forget();
  if (position == _lineup->Cache().ActiveLineupId()) return;
  _hub->Services->Clients->ClubSlam->EquipLineup(position).Forget();
  _hub->Services->Analytics->SelectedClubSlamCharacter(position);
}

// The active champion

void ClubSlamLineupViewController::ShowRestingMessage() {
  PopupUtil::PresentPopup(*this,
                          {Localizer::Localize("club_slam_warning"),
                           Localizer::Localize("club_slam_cant_edit_character_on_cooldown")},
                          Localizer::Localize("button_ok_label"));
}

void ClubSlamLineupViewController::Equip(const std::string& itemId) {
  const Services& services = _hub->Services;
  const auto deck = _lineup->ActiveDeck();
  if (services->Configs->ItemsConfig->GetItemConfig(itemId).IsCharacter())
    services->Clients->ClubSlam->EditLineupCharacter(_lineup->Cache().ActiveLineupId(), itemId).Forget();
  else if (deck)
    CreateItemClient(services)->EquipItem(itemId, kSlamDeckLocation, deck->Id).Forget();
}

void ClubSlamLineupViewController::OnFormToggled() {
  if (!_lineup->Active()) return;
  if (_lineup->IsActiveResting()) return ShowRestingMessage();
  const metagame::ItemConfigCollection& items = *_hub->Services->Configs->ItemsConfig;
  const std::string form = _lineup->Active()->CharacterItemId, primary(items.ResolvePrimary(form));
  if (const metagame::ItemConfig* secondary = items.GetSecondaryOf(primary))
    Equip(form == primary ? secondary->Id : primary);
}

void ClubSlamLineupViewController::ChooseChampion() {
  const auto deck = _lineup->ActiveDeck();
  if (!deck) return;
  if (_lineup->IsActiveResting()) return ShowRestingMessage();
  const Services& services = _hub->Services;
  const std::string own(services->Configs->ItemsConfig->ResolvePrimary(_lineup->Active()->CharacterItemId));
  std::vector<CharacterItemState> champions;
  std::map<std::string, std::string> forms;
  for (auto [id, champion] : services->Caches->PlayerInventoryCache->BuildCharacterItemStateMap(*deck)) {
    if (id != own && _lineup->Cache().IsCharacterInUse(*champion.Config))
      champion.AvailabilityStatus = CharacterItemState::Availability::InUse;
    id == own ? champion.Equip() : champion.Unequip();
    forms[id] = champion.ActiveFormId.empty() ? id : champion.ActiveFormId;
    champions.push_back(std::move(champion));
  }
  const auto screen = core::Make<SlamChampionsViewController>(services, std::move(champions));
  screen->TView().Own(screen->Chosen.Add([self = core::Ref<ClubSlamLineupViewController>(this),
                                          forms = std::move(forms)](const std::string& id) {
    if (self) self->Equip(forms.at(id));
  }));
  PresentViewController(screen);
}

void ClubSlamLineupViewController::OnCard(match::ItemType type) {
  type == match::ItemType::CHARACTER ? ChooseChampion() : OpenCards(type, /*boosterClicked=*/false);
}
void ClubSlamLineupViewController::OnBooster(match::BoosterType) {
  OpenCards(match::ItemType::STRING, /*boosterClicked=*/true);
}

void ClubSlamLineupViewController::OpenCards(match::ItemType type, bool boosterClicked) {
  const auto deck = _lineup->ActiveDeck();
  if (!deck) return;
  PresentViewController(CreateCardScreen(
      _hub->Services, _hub->Wallet,
      {.Deck = deck,
       .Type = type,
       .BoosterClicked = boosterClicked,
       .IsForSlam = true,
       .OnSelect = [self = core::Ref<ClubSlamLineupViewController>(this)](const std::string& itemId) {
         if (self) self->Equip(itemId);
       }}));
}

void ClubSlamLineupViewController::OnTab(int32_t tab) {
  const auto decks = _lineup->Cache().DecksOf(_lineup->Cache().ActiveLineupId());
  CreateItemClient(_hub->Services)->SelectDeck(decks.at(size_t(tab))->Id).Forget();
}

void ClubSlamLineupViewController::OnLockedTab() {
  OfferProPass(
      *this, _hub->Services,
      {.Location = "ClubSlamLineup", .IsAutoShow = true, .IsContextual = false, .OffersFreeTier = false});
}

void ClubSlamLineupViewController::OnBestDeck() {
  const auto deck = _lineup->ActiveDeck();
  if (!deck) return;
  const Services services = _hub->Services;
  const auto popup = CreateDeckRecommendationViewController(
      services, _hub->Wallet, std::string(deck->CharacterItemId()), deck->Id, "ClubSlam");
  DeckRecommendationView& view = popup->TView();  // owns the connections, so that they end with the popup
  view.Own(popup->ItemSelected.Add([self = core::Ref<ClubSlamLineupViewController>(this)](const auto& id) {
    if (self) self->Equip(id);
  }));
  view.Own(popup->Confirmed.Add([services, id = deck->Id](const DeckRecommendationInfo& recommendation) {
    ApplyDeckRecommendation(services, recommendation, id, "DeckRecommendation").Forget();
  }));
  PresentViewController(popup);
}

core::Task<> ClubSlamLineupViewController::OpenMove() {
  if (!_lineup->Active()) co_return;
  const core::Ref<ClubSlamLineupViewController> self = this;
  const std::string character = _lineup->Active()->CharacterItemId;
  const core::Task<bool> loading = LoadSignatureMoveArt(this, _hub->Services);
  const bool isReady = co_await loading;
  if (self && isReady)
    PresentOnTop(CreateSignatureMoveShardsProgressViewController(_hub->Services, character));
}

void ClubSlamLineupViewController::OnLevelCapInfo() {
  const auto deck = _lineup->ActiveDeck();
  const std::optional<int32_t> cap = deck ? deck->GetCharDisplayLevelCap() : std::nullopt;
  if (cap)
    PresentViewController(
        CreateLevelCapInfoPopupViewController(_hub->Services, deck->GetCharDisplayLevel(), *cap));
}

}  // namespace ui
