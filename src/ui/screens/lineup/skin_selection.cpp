/*
 * Lets the player page through a champion's outfits, then wear or buy one, and also serves as a
 * preview of a single outfit. SetupSelection or SetupPreview must run before Present, because they
 * fill the list of outfits and choose where it starts. For the current outfit, Describe turns
 * inventory, shop and season data into a ShownSkin, which the view draws and OnAction acts on.
 * LoadCharacter fetches the art separately, first showing a shadow and, for a remote bundle, a
 * progress bar that OnUpdate feeds. _currentSkin and _downloading tie these paths together: a late
 * result is compared with the former, and the latter names the bundle to watch or cancel.
 */
#include "ui/screens/lineup/skin_selection.h"

#include "analytics/rudara_analytics.h"
#include "assets/bundles/asset_bundle_library.h"
#include "assets/factories/item_assets_factory.h"
#include "assets/factories/skin_extra_button.h"
#include "engine/core/format.h"
#include "engine/core/tween.h"
#include "engine/device/address_opener.h"
#include "engine/ui/layout.h"
#include "foundation/values/string_extensions.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/metagame_item_client.h"
#include "metagame/progress/metagame_season_cache.h"
#include "metagame/shop/metagame_shop_client.h"
#include "metagame/shop/premium.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/loading_notice.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/paginator_behaviour.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/character_picture.h"
#include "ui/screens/common/gems_promotion.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/rewards/unlock_ceremony.h"
#include "ui/screens/season/pro_pass_popup.h"

namespace ui {

using metagame::SkinConfig;
using State = enum ShownSkin::State;
using theme::Tone;

namespace {

// The number of colours is also the highest tier, since SkinSelectionView::Setup clamps to the
// size of this array and draws that many stars.
constexpr core::Color kTierColors[] = {theme::Rgb(0x3F9BFF), theme::Rgb(0x9A5CFF), theme::Rgb(0xF2A024)};
constexpr float kFoot = 520;  // height of what is below the champion

// Says why an outfit can't be bought. Outfits of a pro pass are only available during its season.
std::string_view MessageKey(std::string_view status, bool isPassValid) {
  if (status == "coming_soon") return "alert_outfit_coming_soon";
  // Outside the pass's own season a "propass" outfit falls through to the general message.
  // Describe relies on the key returned here to tell ProPass from Unavailable, so changing it
  // changes the button as well.
  if (status == "propass" && isPassValid) return "alert_outfit_propass_only";
  return "alert_outfit_unavailable";
}

// Depends on no screen, because the one that sold the outfit has closed by then. Keeps `client` alive until
// its request has ended.
core::Task<> Celebrate(Services services,
                       [[maybe_unused]] std::shared_ptr<metagame::MetagameShopClient> client,
                       core::Task<> buying, core::Ref<ViewController> below, int32_t price,
                       std::string skinId, std::string characterId) {
  // The parameters are taken by value because the coroutine goes on after its caller has returned.
  // Nothing below may happen before the purchase has ended.
  co_await buying;
  // Spent gems are reported as a negative change, so a price of 300 is logged as -300.
  services->Analytics->GemsVariation(-price, "Skin-" + skinId);
  services->Caches->PlayerInventoryCache->ClaimSkin(skinId);
  // The screen underneath may have been closed while the request was running, in which case the
  // outfit is claimed without a ceremony.
  if (below) below->PresentOnTop(CreateNewCharacterViewController(services, characterId, skinId));
}

}  // namespace

SkinSelectionView& SkinSelectionView::Create() {
  auto& view = ScreenView::Create<SkinSelectionView>("SkinSelectionView",
                                                     Surface({core::Color::White, theme::Rgb(0x2A3A66)}));
  view._backgroundImage = &view.Ground();
  // Gives the first call of Setup a colour to fade from.
  view._backgroundImage->color = kTierColors[0];
  RectTransform& content = view.Content();
  // The champion gets what the header and the foot leave of the safe area. Placing the picture
  // half its height below the top edge makes it end where the foot begins.
  const float height = Canvas::SafeArea().height - HeaderHeight - kFoot;
  view._rays = &theme::Pin(theme::CreateIcon(content, "rays"), {0.5f, 1}, {0, -height / 2}, {1500, 1500});
  view._rays->color = core::Color::White.WithAlpha(0.25f);
  view._character = &theme::Pin(CharacterPicture::Create(content, {1125, height}), {0.5f, 1},
                                {0, -height / 2}, {1125, height});
  view._character->SetFraming(CharacterPicture::FullBody);
  RectTransform& room = RectTransform::Create("Notice", &content);
  room.Fill(60, kFoot, 60, 0);
  view._notice = &LoadingNotice::Create(room);
  // The widgets' clicks are passed on to the view's own events, so the controller connects to
  // those and needn't know the widgets.
  view._notice->RetryClicked.Add<&SkinSelectionView::RetryClicked>(&view);

  // Sits just above the foot, over the champion's legs, and stays hidden until SetupDownload.
  view._download = &RectTransform::Create("Download", &content);
  view._download->SetAnchors({0.5f, 0}, {0.5f, 0});
  view._download->SetOffset({0, 640});
  view._download->SetSize({700, 190});
  view._download->GetObject().Add<Column>(StackStyle{.spacing = 12});
  view._downloadSize = &theme::CreateText(*view._download, "", theme::Strong(core::Color::White, 44));
  view._downloadBar = &theme::CreateProgressBar(*view._download);
  view._downloadBar->GetRect().SetSize({640, 52});
  CreateLocalizedText(*view._download, "download_wifi_warning", theme::Plain(core::Color::White, 36));
  view._download->GetObject().SetActive(false);

  const auto pin = [](auto& widget, core::Vector2 at, core::Vector2 size) {
    return &theme::Pin(widget, {0.5f, 0}, at, size);
  };
  view._tier = &RectTransform::Create("Tier", &content);
  view._tier->GetObject().Add<Row>(StackStyle{.spacing = 8});
  view._tier->SetAnchors({0.5f, 0}, {0.5f, 0});
  view._tier->SetOffset({0, 470});
  view._tier->SetSize({400, 70});
  view._skinName = pin(theme::CreateText(content, "", theme::Title(76)), {0, 375}, {760, 110});
  view._description = pin(theme::CreateText(content, "", theme::Plain(core::Color::White, 36).Wrapped()),
                          {0, 275}, {900, 90});
  const auto arrow = [&](const char* name, const char* icon, float x) {
    auto& button = theme::CreateIconButton<AnimatedButton>(content, icon);
    button.GetObject().name = name;
    return pin(button, {x, 380}, {130, 130});
  };
  view._previousButton = arrow("Previous", "back", -457);
  view._previousButton->Clicked.Add<&SkinSelectionView::PreviousClicked>(&view);
  view._nextButton = arrow("Next", "next", 457);
  view._nextButton->Clicked.Add<&SkinSelectionView::NextClicked>(&view);
  view._pages = pin(PaginatorBehaviour::Create(content), {0, 32}, {600, 40});
  // The action button and the "worn" pill share the same place. SetupAction makes sure that they
  // are never visible together.
  view._action = pin(CreateTextButton(content, "Action", ""), {0, 145}, {640, 150});
  view._action->Clicked.Add<&SkinSelectionView::ActionClicked>(&view);
  view._extraButton = pin(theme::CreateIconButton<AnimatedButton>(content, "link"), {-430, 145}, {130, 130});
  view._extraButton->GetObject().name = "Extra";
  view._extraButton->Clicked.Add<&SkinSelectionView::ExtraClicked>(&view);
  view.SetupExtraButton(false);
  view._equipped = pin(theme::CreatePill(content, "", Tone::Green), {0, 145}, {460, 92});
  theme::Dress(theme::CaptionOf(*view._equipped), theme::Caption(Tone::Green, 46));
  // This caption doesn't depend on the outfit, so it is set once here and SetupAction only shows
  // or hides the pill.
  Localizer::ApplyLocalization(&theme::CaptionOf(*view._equipped), "outfit_worn");
  return view;
}

void SkinSelectionView::OnDrag(const Pointer& pointer) {
  // The movement is divided by the screen's width, so the turn doesn't depend on the resolution.
  // On a screen 1000 wide, a movement of 100 turns the champion by 54 degrees.
  constexpr float turn = 540;  // degrees for a finger's way across the screen
  _character->Turn(pointer.delta.x / Canvas::ScreenSize().x * turn);
}

void SkinSelectionView::Setup(const ShownSkin& skin) {
  // Keeps tiers from the config within the colour table: 0 becomes 1, and 5 becomes 3. The index
  // below is one less than the tier.
  const size_t tier = size_t(std::clamp<int32_t>(skin.Tier, 1, int32_t(std::size(kTierColors))));
  // Ends a fade that is still running, or else two of them would set the colour in turn when the
  // player pages quickly. The new fade starts from the colour reached so far, so there is no jump.
  core::Tween::KillAll(*_backgroundImage);
  core::Tween::Run(*_backgroundImage, 1,
                   [image = _backgroundImage, from = _backgroundImage->color, to = kTierColors[tier - 1]](
                       float progress) { image->color = core::Lerp(from, to, progress); });
  // The stars of the previous outfit have to go first, since the loop below adds a full set for
  // the new tier.
  for (core::Transform& star : _tier->Children()) star.GetObject().DestroyNow();
  for (size_t i = 0; i < tier; ++i) theme::CreateIcon(*_tier, "star", 62);
  Localizer::ApplyLocalization(_skinName.Get(), skin.Name);
  // Only a pro pass outfit has its reason here, because its button is taken by the offer. An
  // unavailable outfit shows the reason on the button itself, and other states clear the
  // description.
  Localizer::ApplyLocalization(_description.Get(),
                               skin.State == State::ProPass ? skin.Text : LocalizedString());
  for (const auto& arrow : {_nextButton, _previousButton}) arrow->GetObject().SetActive(skin.Count > 1);
  if (skin.Count > 1) _pages->SetTotalAmount(skin.Count, skin.Index);
  _pages->UpdateCurrentActive(skin.Index);
  SetupAction(skin);
}

void SkinSelectionView::SetupAction(const ShownSkin& skin) {
  // There is nothing to press for a worn outfit or a mere preview, nor for a pass outfit when the
  // player already has the pass.
  const bool hasAction = skin.State != State::Equipped && skin.State != State::PreviewOnly &&
                         (skin.State != State::ProPass || skin.OffersPass);
  _equipped->GetObject().SetActive(skin.State == State::Equipped);
  _action->GetObject().SetActive(hasAction);
  // The button keeps its old style and caption while hidden; they are set again before it is next
  // shown.
  if (!hasAction) return;
  Text& caption = theme::CaptionOf(*_action);
  const auto dress = [&](const theme::ButtonStyle& style, float size) {
    theme::Dress(*_action, style);
    caption.SetSize(size);
  };
  const std::string price = "<sprite name=\"gem\"> " + core::FormatNumber(skin.Price, "N0");
  switch (skin.State) {
    case State::Buyable: dress(theme::ButtonStyle::Blue, 66); return caption.SetText(price);
    case State::Locked:
      dress(theme::ButtonStyle::Grey, 66);
      return caption.SetText("<sprite name=\"lock\"> " + price);
    case State::Unavailable:
      dress(theme::ButtonStyle::Grey, 44);
      return Localizer::ApplyLocalization(&caption, skin.Text);
    case State::ProPass:
      dress(theme::ButtonStyle::Violet, 56);
      return Localizer::ApplyLocalization(&caption, "outfit_get_pass");
    // Only Owned gets here, as Equipped and PreviewOnly have returned above.
    default:
      dress(theme::ButtonStyle::Green, 66);
      return Localizer::ApplyLocalization(&caption, "outfit_wear");
  }
}

void SkinSelectionView::SetupExtraButton(bool hasButton) { _extraButton->GetObject().SetActive(hasButton); }

void SkinSelectionView::SetupDownload(uint64_t size) {
  _progress = DownloadProgress(size);
  _download->GetObject().SetActive(true);
  // Draws the bar at zero right away, so that it doesn't show the previous outfit's progress until
  // the next frame.
  ShowDownload(0);
}

void SkinSelectionView::ShowDownload(uint64_t loaded) {
  // Depends on the total size that SetupDownload stored in _progress.
  _downloadSize->SetText(_progress.Text(loaded, "N1"));
  _downloadBar->value = _progress.Share(loaded);
}

void SkinSelectionView::ShowCharacter(const assets::Look& look, bool isLoading) {
  // Hides the progress in both cases. A caller that wants it visible has to call SetupDownload
  // after this method, as LoadCharacter does.
  _download->GetObject().SetActive(false);
  isLoading ? _notice->ShowLoading() : _notice->Hide();
  _character->Setup(look);
  // White removes the dark tint that was set while loading.
  _character->SetColor(isLoading ? theme::Night.WithAlpha(0.9f) : core::Color::White);
}

void SkinSelectionView::ShowDownloadError() {
  _download->GetObject().SetActive(false);
  _notice->ShowConnectionError();
}

SkinSelectionViewController::SkinSelectionViewController(const Services& services,
                                                         std::shared_ptr<IWalletViewController> wallet)
    : ScreenViewController(SkinSelectionView::Create()), _services(services), _wallet(std::move(wallet)) {
  SkinSelectionView& view = TView();
  using Self = SkinSelectionViewController;
  view.ActionClicked.Add<&Self::OnAction>(this);
  view.NextClicked.Add<&Self::OnNext>(this);
  view.PreviousClicked.Add<&Self::OnPrevious>(this);
  // Retrying repeats only the loading. The texts, the button and the chosen outfit stay as they
  // are.
  view.RetryClicked.Add<&Self::LoadCharacter>(this);
  view.ExtraClicked.Add<&Self::OnExtraButton>(this);
  view.Updated.Add<&Self::OnUpdate>(this);
}

// The deck is looked up by its id on each call, so changes to it in the inventory show up here.
// Deck ids double as indices into the list. A preview has no deck of its own and uses the player's
// active one.
const metagame::Deck& SkinSelectionViewController::ActiveDeck() const {
  const metagame::PlayerInventoryCache& inventory = *_services->Caches->PlayerInventoryCache;
  return _deckId ? *inventory.GetDecks().at(size_t(*_deckId)) : inventory.ActiveDeck();
}

std::string SkinSelectionViewController::WornSkin() const {
  const std::string& skin = ActiveDeck().Skin;
  // Turns the various forms of a missing id into an empty string, which is what IsOwned and
  // LoadCharacter take for the usual look.
  return foundation::IsMissingId(skin) ? "" : skin;
}

bool SkinSelectionViewController::IsOwned(const std::string& skinId) const {
  // The usual look has no id and belongs to everyone, so the inventory isn't asked.
  return skinId.empty() || _services->Caches->PlayerInventoryCache->HasSkin(skinId);
}

void SkinSelectionViewController::SetupSelection(const metagame::Deck& deck) {
  // Must be set before Setup, which calls WornSkin and thereby needs the right deck.
  _deckId = deck.Id;
  const std::string character(deck.CharacterItemId());  // each form has outfits of its own
  std::vector<SkinConfig> skins{SkinConfig::Default(character)};
  for (const SkinConfig* skin : _services->Configs->SkinsConfig->GetAllSkinsForCharacter(character))
    skins.push_back(*skin);
  // Owned outfits move to the front, and within both groups the config's order is kept. With the
  // usual look, an unowned A and an owned B, the list becomes usual look, B, A, and Setup then
  // starts at A.
  std::ranges::stable_partition(skins, [this](const SkinConfig& skin) { return IsOwned(skin.Id); });
  Setup(character, std::move(skins));
}

void SkinSelectionViewController::SetupPreview(const std::string& skinId, bool canBuySkin) {
  _canBuySkin = canBuySkin;
  const metagame::SkinConfigCollection& known = *_services->Configs->SkinsConfig;
  // An unknown outfit leaves the list empty, and Present then closes the screen with a message.
  if (!known.HasSkin(skinId)) return;
  const SkinConfig& skin = known.GetSkinConfig(skinId);
  Setup(skin.EquippableItemId, {skin});
}

// Begins with an outfit that the player doesn't own, or else with one that the champion isn't wearing.
void SkinSelectionViewController::Setup(std::string characterId, std::vector<SkinConfig> skins) {
  _selectedCharacterId = std::move(characterId);
  // Outfits whose sale has ended disappear, except for players who own them. This can empty a
  // preview's list.
  std::erase_if(skins,
                [this](const SkinConfig& skin) { return skin.PurchaseTimeExpired && !IsOwned(skin.Id); });
  _characterSkins = std::move(skins);
  const auto find = [this](const auto& isMeant) {
    const auto found = std::ranges::find_if(_characterSkins, isMeant);
    return found == _characterSkins.end() ? std::nullopt : std::optional(found - _characterSkins.begin());
  };
  // If three outfits are all owned and the first is worn, nothing is missing and the screen starts
  // at index 1. If the worn one is the only one, both searches fail and index 0 remains.
  const std::string worn = WornSkin();
  const auto missing = find([this](const SkinConfig& skin) { return !IsOwned(skin.Id); });
  const auto other = find([&](const SkinConfig& skin) { return skin.Id != worn; });
  _currentSkin = size_t(missing.value_or(other.value_or(0)));
}

void SkinSelectionViewController::Present() {
  if (_characterSkins.empty()) {
    ShowToast(_services, "alert_outfit_unavailable");
    return SelfDismiss();
  }
  _wallet->AddOnView(TView());
  SetupCurrentSkin();
}

void SkinSelectionViewController::SetupCurrentSkin() {
  // Has to come before LoadCharacter, which stores the next bundle's name in _downloading and so
  // would lose the one to cancel.
  StopDownload();
  TView().Setup(Describe(_characterSkins[_currentSkin]));
  TView().SetupExtraButton(false);  // until its art is loaded
  LoadCharacter();
}

SkinSelectionViewController::Pack SkinSelectionViewController::PackOf(const std::string& skinId) const {
  const auto packs = _services->Caches->PlayerShopCache->GetSkinPacks(skinId);
  return packs.empty() ? nullptr : packs.front();
}

ShownSkin SkinSelectionViewController::Describe(const SkinConfig& skin) const {
  const metagame::MetagameCacheCollection& caches = *_services->Caches;
  ShownSkin shown{.Name = Localizer::Localize(skin.SkinLocalizationKey,
                                              {_services->ItemAssets->GetItemName(_selectedCharacterId)}),
                  .Tier = skin.SkinTier,
                  .Index = int32_t(_currentSkin),
                  .Count = int32_t(_characterSkins.size())};
  // The order of the checks matters. Owning an outfit comes before its price, so a pack still on
  // sale doesn't turn an owned outfit into a purchase. A preview has no deck to equip and skips
  // this case.
  if (_deckId && IsOwned(skin.Id)) {
    shown.State = WornSkin() == skin.Id ? State::Equipped : State::Owned;
  } else if (!_canBuySkin) {
    shown.State = State::PreviewOnly;
  } else if (const Pack pack = PackOf(skin.Id)) {
    // Without the champion, the outfit's price is still shown, but the button is grey and a click
    // only says that the champion must be unlocked.
    const bool hasCharacter = caches.PlayerInventoryCache->GetPlayerItemInfo(_selectedCharacterId) != nullptr;
    shown.State = hasCharacter ? State::Buyable : State::Locked;
    shown.Price = pack->BuyInfo.HardCurrency;
  } else {
    const auto& season = caches.SeasonCache->CurrentSeason();
    // The pass counts only if the current season is the one that the outfit belongs to. Between
    // seasons there is none, and the outfit is simply unavailable.
    const bool isPassValid = season && season->Id() == skin.ProPassId;
    const std::string_view message = MessageKey(skin.PurchaseUnavailableMessage, isPassValid);
    shown.State = message == "alert_outfit_propass_only" ? State::ProPass : State::Unavailable;
    shown.Text = Localizer::Localize(message);
    shown.OffersPass = !caches.PremiumCache->IsActive();
  }
  return shown;
}

// The result is ignored if the player moves on to another outfit meanwhile.
void SkinSelectionViewController::LoadCharacter() {
  const assets::ItemAssetsFactory& assets = *_services->ItemAssets;
  const std::string skinId = _characterSkins[_currentSkin].Id;
  std::vector<std::string> items = ActiveDeck().EquippedItemsIds();
  // The deck may hold another champion in a preview, so the chosen one goes to the front, followed
  // by the deck's equipment.
  items.insert(items.begin(), _selectedCharacterId);
  assets::IAssetBundleLibrary& library = *_services->AssetBundleLibrary;
  const std::string bundle = assets.GetItemBundleName(skinId);
  // Determined before LoadLook starts the load. Bundles without a definition, or already on the
  // device, keep a size of 0 and get no progress bar.
  const bool isRemote = library.HasBundleDefinition(bundle) && library.WillNeedDownload(bundle);
  const uint64_t size = isRemote ? library.WillNeedLoad(bundle).Size : 0;
  const core::Task<assets::Look> loading = assets.LoadLook(items, skinId);
  // Art that is already in memory ends the task at once, so neither the shadow nor the bar flashes
  // up.
  _isLoading = !loading.IsEnded();
  if (_isLoading) TView().ShowCharacter(assets.GetLook(items, {}), true);
  if (_isLoading && size > 0) {
    _downloading = bundle;
    TView().SetupDownload(size);
  }
  loading.Then(this, [this, skinId, index = _currentSkin](const core::Task<assets::Look>& loaded) {
    // If the player has moved on, _isLoading and _downloading belong to the newer outfit, so they
    // must not be touched here.
    if (index != _currentSkin || loaded.IsCancelled()) return;
    _isLoading = false;
    // Stops OnUpdate from asking for progress, and leaves StopDownload nothing to cancel.
    _downloading.clear();
    // A load can succeed without the outfit's own art, so this is checked separately. The usual
    // look has none to check.
    if (!loaded.HasSucceeded() || (!skinId.empty() && !_services->ItemAssets->IsSkinDownloaded(skinId)))
      return TView().ShowDownloadError();
    TView().ShowCharacter(loaded.Get(), false);
    TView().SetupExtraButton(ExtraButton() != nullptr);
  });
}

// Over Wi-Fi the download continues, so that the outfit is there next time.
void SkinSelectionViewController::StopDownload() {
  // Empties the field before cancelling, so a second call, such as Dismiss after a finished
  // download, does nothing.
  const std::string bundle = std::exchange(_downloading, "");
  if (!bundle.empty())
    _services->AssetBundleLibrary->CancelAssetBundleLoadForCarrierInternetReachability(bundle);
}

void SkinSelectionViewController::OnUpdate() {
  if (!_downloading.empty())
    TView().ShowDownload(_services->AssetBundleLibrary->GetDownloadStats(_downloading).BytesDownloaded);
}

void SkinSelectionViewController::Step(int32_t by) {
  const size_t count = _characterSkins.size();
  // Adding the count first lets a step back wrap around. With five outfits, going back from 0
  // gives 0 + 5 - 1 = 4, and going on from 4 gives 10 % 5 = 0. The conversion of -1 to size_t
  // wraps too, but the sum comes out right.
  _currentSkin = (_currentSkin + count + size_t(by)) % count;
  SetupCurrentSkin();
}

void SkinSelectionViewController::OnAction() {
  const SkinConfig& skin = _characterSkins[_currentSkin];
  // Worked out afresh at the click, so it follows the caches as they are now and not as they were
  // when the button was drawn.
  const ShownSkin shown = Describe(skin);
  switch (shown.State) {
    case State::Owned: return Equip();
    // Buying waits until the art is there, so the player has seen the outfit they pay for.
    case State::Buyable: return _isLoading ? ShowToast(_services, "wait_for_download") : Buy(PackOf(skin.Id));
    case State::Locked: return ShowToast(_services, "alert_unlock_to_purchase");
    case State::Unavailable: return _services->Wireframe->ShowMessage(shown.Text.Text);
    case State::ProPass: return OfferPass();
    default: return;
  }
}

std::shared_ptr<const assets::SkinExtraButton> SkinSelectionViewController::ExtraButton() const {
  const std::string& skin = _characterSkins[_currentSkin].Id;
  return assets::GetSkinExtraButton(*_services->AssetBundleLibrary,
                                    _services->ItemAssets->GetItemBundleName(skin));
}

void SkinSelectionViewController::OnExtraButton() {
  const std::string& skin = _characterSkins[_currentSkin].Id;
  _services->Analytics->ClickedSkinExtraButton(skin);
  // Looked up again, since the view knows only whether there is a button and not where it leads.
  if (const auto button = ExtraButton()) device::MakeAddressOpener()->Open(button->Url);
}

void SkinSelectionViewController::OfferPass() {
  const auto popup = OfferProPass(*this, _services,
                                  {.Location = "SkinLineUp", .IsContextual = false, .OffersFreeTier = false});
  if (!popup) return;
  // The player may have got the pass in the popup, so the outfit is described again once it
  // closes, and the offer disappears if the pass is active. The art is unaffected and isn't
  // reloaded. The connection is kept in a member because the popup closes after this method has
  // returned.
  _offeringPass = popup->Closed.Add([this] { TView().Setup(Describe(_characterSkins[_currentSkin])); });
}

void SkinSelectionViewController::Equip() {
  // Reached only in the Owned state, which requires _deckId, so the outfit goes to the deck this
  // screen was opened for. The screen closes without waiting for the answer.
  CreateItemClient(_services)
      ->EquipSkin(_characterSkins[_currentSkin].Id, "Skin Selection View", _deckId)
      .Forget();
  Back();
}

// The screen closes as soon as the request is sent, so that nobody buys twice.
void SkinSelectionViewController::Buy(const Pack& pack) {
  const int32_t price = pack->BuyInfo.HardCurrency;
  // Holds the screen by Ref and shares ownership of the pack, because BuyWithGems may run this
  // after Buy has returned.
  const std::function request = [self = core::Ref<SkinSelectionViewController>(this), pack] {
    const std::shared_ptr client = CreateShopClient(self->_services);
    const core::Task<> buying = client->BuySkinWithId(pack->Id);
    // Everything that Celebrate needs from the screen, including its parent, is read before Back()
    // closes it.
    Celebrate(self->_services, client, buying, self->Parent(), pack->BuyInfo.HardCurrency,
              self->_characterSkins[self->_currentSkin].Id, self->_selectedCharacterId)
        .Forget();
    self->Back();
    return buying;
  };
  BuyWithGems(this, _services, price, {.Location = "Skin"}, _wallet, request).Forget();
}

std::shared_ptr<SkinSelectionViewController> CreateSkinSelectionViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, const metagame::Deck& deck) {
  auto screen = core::Make<SkinSelectionViewController>(services, std::move(wallet));
  // The list is filled before the screen is handed out, so the caller only has to present it.
  screen->SetupSelection(deck);
  return screen;
}

std::shared_ptr<SkinSelectionViewController> CreateSkinPreviewViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, const std::string& skinId,
    bool canBuySkin) {
  auto screen = core::Make<SkinSelectionViewController>(services, std::move(wallet));
  screen->SetupPreview(skinId, canBuySkin);
  return screen;
}

}  // namespace ui
