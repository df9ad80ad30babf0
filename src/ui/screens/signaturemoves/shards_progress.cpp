/*
 * Shows a champion's signature move with the player's shards, and unlocks or upgrades it. The view
 * is built once, without content; the controller gathers a SignatureMoveInfo from configs and
 * caches and passes it to the view's Setup, again after each change of the move cache or of the
 * champion's form. Upgrades run as coroutines that wait for the server or a popup, so they check
 * after a wait that the screen still exists. _upgradeInFlight keeps a second upgrade request from
 * starting in the meantime.
 */
#include "ui/screens/signaturemoves/shards_progress.h"

#include "assets/factories/item_assets_factory.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/inventory/signature_moves.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/reward_origin.h"
#include "metagame/player/metagame_player_cache.h"
#include "presentation/hud/skills/signature_move_shard.h"
#include "ui/cards/card_widgets.h"
#include "ui/cards/wildcards.h"
#include "ui/framework/present_until_closed.h"
#include "ui/kit/hold_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/cards/buy_with_wildcards.h"
#include "ui/screens/common/champion_card.h"
#include "ui/screens/common/character_picture.h"
#include "ui/screens/common/guide_popup.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/lineup/deck_tabs.h"
#include "ui/screens/rewards/reward_handler.h"
#include "ui/screens/rewards/unlock_ceremony.h"
#include "ui/screens/signaturemoves/attribute_cell.h"

namespace ui {

using core::Color;
using metagame::SignatureMoveConfig;
using theme::ButtonStyle;

namespace {

// Two rows of the grid with its two columns. SetupAttributes leaves out what comes after.
constexpr size_t kMaxAttributes = 4;

HoldButton& CreateLevelButton(theme::Parent row, std::string name) {
  auto& button = HoldButton::Create(row, std::move(name), {412, 76});
  theme::RectOf(button).SetHints({.flexible = {1, -1}});
  return button;
}

}  // namespace

// Creates the widgets only; their texts and pictures come with Setup. The parts below the portrait
// stand in one column, so the order of these calls is their order on the screen.
SignatureMoveShardsProgressView& SignatureMoveShardsProgressView::Create(const Fill& color) {
  auto& view = ScreenView::Create<SignatureMoveShardsProgressView>("SignatureMoveShardsProgressView",
                                                                   ChampionCard::Ground(color));
  view.AddHeaderButton("Info", "info", view.InfoClicked);
  const ChampionCard page = ChampionCard::Create(view.Content());
  view._portrait = &page.Portrait;
  view._character = &page.Character;
  view.BuildPortrait();

  RectTransform& rest = RectTransform::Create("Rest", &page.Card.GetTransform());
  rest.GetObject().Add<Column>(StackStyle{.spacing = 18, .padding = Padding::Sides(36, 0), .stretch = true});
  view.BuildProgress(rest);
  view._attributeGrid = &RectTransform::Create("Attributes", &rest);
  view._attributeGrid->GetObject().Add<Grid>(GridStyle{.columns = 2, .cell = {0, 124}, .spacing = {10, 10}});
  view._seeStatsRow = &RectTransform::Create("SeeStats", &rest);
  view._seeStatsRow->GetObject().Add<Row>(StackStyle{.spacing = 10});
  view._seeNextLevel = &CreateLevelButton(*view._seeStatsRow, "SeeNextLevel");
  view._seeNextLevel->Held.Add<&SignatureMoveShardsProgressView::ShowNextAttributeValues>(&view);
  view._seeMaxLevel = &CreateLevelButton(*view._seeStatsRow, "SeeMaxLevel");
  view._seeMaxLevel->Held.Add<&SignatureMoveShardsProgressView::ShowLastAttributeValues>(&view);
  view._paginator = &SignatureMovePaginatorController::Create(rest);
  view.BuildUpgrade(rest);
  return view;
}

// Places the level plate and the form toggle at the top left and the names on a strip along the
// lower edge.
void SignatureMoveShardsProgressView::BuildPortrait() {
  Image& level = theme::CreatePanel(*_portrait, {}, theme::LevelPlate);
  level.GetObject().name = "Level";
  theme::Pin(level, {0, 1}, {164, -74}, {280, 100});
  level.GetObject().Add<Row>(StackStyle{.spacing = 10, .padding = Padding::Sides(20, 0)});
  _levelLock = &theme::CreateIcon(level, "lock", 56);
  _level = &theme::CreateText(level, "", theme::Strong(Color::White, 46));
  _level->GetRect().SetHints({.shrinksFirst = true});
  _formToggle = &theme::Pin(FormToggleView::Create(*_portrait), {0, 1}, {194, -184}, FormToggleView::Size);

  Image& strip = theme::CreatePanel(*_portrait, {}, Surface(theme::Night.WithAlpha(0.62f)));
  strip.takesTouches = false;
  strip.GetRect().SetAnchors({0, 0}, {1, 0});
  strip.GetRect().SetOffsets({0, 0}, {0, 160});
  _title = &theme::CreateText(strip, "", theme::Title(80).At(Align::Left));
  // The strip is 160 high. The title leaves 58 below it and the name leaves 100 above, so they
  // stand one over the other; both stay 300 away from the right, where the signature is.
  _title->GetRect().Fill(40, 58, 300, 4);
  _name = &theme::CreateText(strip, "", theme::Strong(theme::PaleGold, 42).At(Align::Left));
  _name->GetRect().Fill(40, 10, 300, 100);
  _signature = &theme::Pin(theme::CreateIcon(*_portrait, ""), {1, 0}, {-160, 130}, {340, 340});
}

void SignatureMoveShardsProgressView::BuildProgress(theme::Parent card) {
  RectTransform& row = RectTransform::Create("Shards", &card.transform);
  row.GetObject().Add<Row>(StackStyle{.spacing = 12});
  _shard = &presentation::GleamAsShard(theme::CreateIcon(row, "", 92));
  Bar& bar = theme::CreateProgressBar(row);
  bar.track = theme::BarTrack().Round(16);
  bar.GetRect().SetSize({560, 76});
  bar.GetRect().SetHints({.flexible = {1, -1}});
  theme::CreateText(bar, "", theme::Caption(theme::Tone::Player, 46)).GetRect().Fill(20, 0, 20, 0);
  _progressBar = &CardProgressBar::Create(bar);
}

// Adds the button, the count of wild shards and the label for a finished move. SetupUpgrade shows
// either the first two or the label.
void SignatureMoveShardsProgressView::BuildUpgrade(theme::Parent card) {
  _upgradeButton = &CreateTextButton(card, "Upgrade", "", ButtonStyle::Green);
  _upgradeButton->SoundType = ButtonSoundType::ShopConfirm;
  theme::CaptionOf(*_upgradeButton).SetSize(52);
  // The caption keeps 62 free below itself and the price keeps 66 free above, so that the button
  // holds two lines.
  theme::CaptionOf(*_upgradeButton).GetRect().Fill(20, 62, 20, 8);
  _upgradePrice = &theme::CreateText(*_upgradeButton, "", theme::Caption(ButtonStyle::Green, 46));
  _upgradePrice->GetRect().Fill(20, 10, 20, 66);
  _upgradeButton->Clicked.Add<&SignatureMoveShardsProgressView::UpgradeClicked>(this);
  _wildShards = &theme::CreateText(card, "", theme::Strong(theme::SoftInk, 36));
  _maxedLabel = &CreateLocalizedText(card, "sm_screen_maxed_label", theme::Strong(theme::GoldInk, 42));
}

// Runs again on the same widgets whenever something changes, so it has to set both outcomes of
// each choice: what one call hides, the next may need to show.
void SignatureMoveShardsProgressView::Setup(const SignatureMoveInfo& info) {
  _portrait->surface.fill = info.Color;
  _character->Setup(info.Look, /*forceLookAt=*/true);
  Localizer::ApplyLocalization(_title.Get(), info.Title);
  Localizer::ApplyLocalization(_name.Get(), info.CharacterName);
  _levelLock->GetObject().SetActive(!info.IsOwned());
  // Levels count from 0 inside and from 1 for the player.
  if (info.IsOwned())
    Localizer::ApplyLocalization(_level.Get(), "level_label", {info.Level + 1});
  else
    Localizer::ApplyLocalization(_level.Get(), "sm_screen_unlock_label");
  // Without a sprite, the image is hidden and the connection is empty. Otherwise the sprite is set
  // through a callback, whose connection goes to the caller.
  const auto show = [](const core::Ref<Image>& image, const assets::SpritePromise& sprite) {
    image->GetObject().SetActive(sprite != nullptr);
    if (!sprite) return core::Connection();
    return sprite->ApplyToCallback(
        [image](const std::shared_ptr<Sprite>& loaded) { image->sprite = loaded; });
  };
  // Replaces the connections of the previous Setup.
  _loading = {show(_signature, info.Signature), show(_shard, info.Shard)};
  // There is only something to toggle if the second form has a move too.
  _formToggle->GetObject().SetActive(info.Forms.has_value());
  if (info.Forms) _formToggle->Setup(info.Forms->Primary, info.Forms->Secondary, info.Forms->IsSecondary);

  _progressBar->Setup(info.Shards, info.RequiredShards, info.IsMaxLevel(), /*isGemUpgrade=*/false);
  SetupAttributes(info);
  _paginator->Setup(info.Descriptions, info.Current, info.IsPercentageBased);
  SetupUpgrade(info);
}

void SignatureMoveShardsProgressView::SetupAttributes(const SignatureMoveInfo& info) {
  // Empties the list before the old cells are destroyed, so that _cells doesn't keep pointers to
  // them.
  for (const Cell& cell : std::exchange(_cells, {})) cell.View->GetObject().Destroy();
  for (const SignatureMoveAttributeData& attribute : info.Current) {
    if (!HasIcon(attribute) || _cells.size() == kMaxAttributes) continue;
    auto& cell = SignatureMoveAttributeViewController::Create(*_attributeGrid, GetTransform());
    cell.Setup(attribute);
    // The type is kept with the cell, since ShowValues has to find the same attribute in the
    // values of another level.
    _cells.push_back({attribute.Identifier.Type(), &cell});
  }
  _attributeGrid->GetObject().SetActive(!_cells.empty());

  // The level buttons are held long after this call, so the view needs its own copy of the values.
  _next = info.Next;
  _last = info.Last;
  // An empty list means that there is nothing to preview. At the highest level both lists are
  // empty and the whole row goes.
  _seeNextLevel->GetObject().SetActive(!_next.empty());
  _seeMaxLevel->GetObject().SetActive(!_last.empty());
  _seeStatsRow->GetObject().SetActive(!_cells.empty() && !_last.empty());
  Localizer::ApplyLocalization(&theme::CaptionOf(*_seeNextLevel), "see_stats_at_next_level");
  Localizer::ApplyLocalization(&theme::CaptionOf(*_seeMaxLevel), "see_stats_at_max_level",
                               {info.MaxLevel + 1});
}

// Shows the values of another level in the cells, for comparison; null ends the comparison.
// Attributes are matched by type and not by place, so the two levels needn't list them in the same
// order. A cell without a match is given null as well.
void SignatureMoveShardsProgressView::ShowValues(const SignatureMoveAttributes* attributes) {
  for (const Cell& cell : _cells) {
    const SignatureMoveAttributeData* other = nullptr;
    if (attributes)
      for (const SignatureMoveAttributeData& attribute : *attributes)
        if (attribute.Identifier.Type() == cell.Type) other = &attribute;
    cell.View->Show(other);
  }
}

void SignatureMoveShardsProgressView::SetupUpgrade(const SignatureMoveInfo& info) {
  const bool isMaxLevel = info.IsMaxLevel();
  _upgradeButton->GetObject().SetActive(!isMaxLevel);
  _wildShards->GetObject().SetActive(!isMaxLevel);
  _maxedLabel->GetObject().SetActive(isMaxLevel);
  if (isMaxLevel) return;
  // Grey tells the player that shards are lacking. The click handler tests CanUpgrade again and
  // answers with a message in that case.
  theme::Dress(*_upgradeButton, info.CanUpgrade() ? ButtonStyle::Green : ButtonStyle::Grey);
  Localizer::ApplyLocalization(&theme::CaptionOf(*_upgradeButton),
                               info.IsOwned() ? "card_upgrade_button" : "sm_screen_unlock_button");
  // The price has its own lettering, which has to follow the button's style.
  theme::Dress(*_upgradePrice,
               theme::Caption(info.CanUpgrade() ? ButtonStyle::Green : ButtonStyle::Grey, 46));
  // Puts the icon into the text as a sprite tag, so icon and number are laid out as one line.
  const auto shards = [](std::string_view icon, int32_t count) {
    return "<sprite name=\"" + std::string(icon) + "\"> " + core::FormatNumber(count, "N0");
  };
  // With shards missing, the price is only the missing part, in wild shards: 4 missing show as 4
  // with the "shard" icon. With none missing, it is the full price with the icon of the move's own
  // shards.
  _upgradePrice->SetText(info.MissingShards > 0 ? shards("shard", info.MissingShards)
                                                : shards(info.ShardIcon, info.RequiredShards));
  Localizer::ApplyLocalization(_wildShards.Get(), "you_have_label", {shards("shard", info.WildShards)});
}

// The move and the player's progress

namespace {

// A booster the player has never held isn't in the map, which counts as 0.
int32_t CountOf(const Services& services, std::string_view shardId) {
  const auto& boosters = services->Caches->PlayerBoosterInventoryCache->PlayerBoosters();
  const auto held = boosters.find(shardId);
  return held == boosters.end() ? 0 : held->second.Quantity;
}

// A champion's second form uses the shards of the first form.
const std::string& ShardOf(const Services& services, const SignatureMoveConfig& move) {
  const metagame::MetagameSignatureMovesConfig& moves = *services->Configs->SignatureMovesConfig;
  return moves.GetSignatureMoveConfig(moves.ResolvePrimary(move.Id)).ShardId;
}

// Gathers what depends on the level and the shards. Title, look, colours and forms are left to the
// controller's Setup, so a click can call this cheaply to test whether an upgrade is possible.
SignatureMoveInfo DescribeProgress(const Services& services, const SignatureMoveConfig& move) {
  SignatureMoveInfo info;
  info.Level = services->Caches->SignatureMoveCache->GetSignatureMoveLevel(move.Id);
  info.MaxLevel = move.GetMaxLevel();
  info.IsPercentageBased = move.GetIsPercentageBased();
  const std::string& shard = ShardOf(services, move);
  const int32_t own = CountOf(services, shard);
  info.WildShards = CountOf(services, WildShardBoosterId);
  // A move without shards of its own shows the wild ones in the bar and as the icon. MissingShards
  // below is still counted from the move's own shards.
  info.Shards = shard.empty() ? info.WildShards : own;
  const std::string_view shown = shard.empty() ? WildShardBoosterId : shard;
  info.Shard = services->ItemAssets->GetBoosterSprite(shown, false);
  if (const auto asset = services->ItemAssets->Items().GetAssetById<assets::BoostersAsset>(shown))
    info.ShardIcon = asset->ItemSpriteAssetName;
  info.RequiredShards = move.GetNextUpgradeRequiredShards(info.Level);
  info.MissingShards = move.GetMissingShardsForNextUpgrade(info.Level, own);

  const auto attributes = [&](int32_t level) {
    return ParseAttributeData(move.GetPhysics(level), move.Type);
  };
  // Before the unlock the level is negative, so the values of the first level are shown.
  info.Current = attributes(std::max(info.Level, 0));
  // Next is left out where it would equal Last. With a maximum of 4, levels 0 to 2 have both,
  // level 3 has only Last and level 4 has neither. A move that isn't owned has only Last.
  if (info.IsOwned() && info.Level + 1 < info.MaxLevel) info.Next = attributes(info.Level + 1);
  if (!info.IsMaxLevel()) info.Last = attributes(info.MaxLevel);
  return info;
}

Fill ColorOf(const Services& services, const SignatureMoveConfig& move) {
  return ChampionFill(services->ItemAssets->GetCharacterItemAsset(move.CharacterItemId));
}

}  // namespace

// Creates the view in the champion's colours and connects its signals. It keeps a pointer to the
// move and not a copy, so the config has to outlive its use here; Setup looks it up anew.
SignatureMoveShardsProgressViewController::SignatureMoveShardsProgressViewController(
    const Services& services, const SignatureMoveConfig& move)
    : ScreenViewController(SignatureMoveShardsProgressView::Create(ColorOf(services, move))),
      _services(services),
      _smConfig(&move) {
  using Self = SignatureMoveShardsProgressViewController;
  TView().InfoClicked.Add<&Self::OnInfo>(this);
  TView().UpgradeClicked.Add<&Self::ShowExchangeWildshardsPopup>(this);
  TView().FormToggle().Toggled.Add<&Self::OnFormToggled>(this);
  // Redraws the screen after any change of the move cache, such as an upgrade. The view owns the
  // connection, because the callback uses this controller.
  TView().Own(
      _services->Caches->SignatureMoveCache->AddCacheObserverCallback([this](const auto&) { Setup(); }));
}

// Collects everything the view shows and passes it on in one go. If the configs no longer have a
// move for the champion, the one known so far stays in use.
void SignatureMoveShardsProgressViewController::Setup() {
  const assets::ItemAssetsFactory& assets = *_services->ItemAssets;
  // A copy, because _smConfig may point to another config a few lines below.
  const std::string character = _smConfig->CharacterItemId;
  // Operators may have changed the move.
  if (const SignatureMoveConfig* const now =
          _services->Configs->SignatureMovesConfig->GetSignatureMoveConfigByCharacterId(character))
    _smConfig = now;
  SignatureMoveInfo info = DescribeProgress(_services, *_smConfig);
  info.Title = GetMoveTitle(*_smConfig);
  info.CharacterName = assets.GetItemName(character);
  info.Descriptions = GetMoveDescriptions(*_smConfig);
  info.Look = LookInOwnGear(_services, character);
  info.Color = ColorOf(_services, *_smConfig);
  info.Signature = assets.GetCharacterUnlockSignatureSprite(character);

  const metagame::ItemConfigCollection& items = *_services->Configs->ItemsConfig;
  // Starts from the first form whichever one is shown, so both forms lead to the same pair. The
  // last value of Forms tells which of them is on screen.
  const std::string primary(items.ResolvePrimary(character));
  const metagame::ItemConfig* const secondary = items.GetSecondaryOf(primary);
  if (secondary &&
      _services->Configs->SignatureMovesConfig->GetSignatureMoveConfigByCharacterId(secondary->Id))
    info.Forms = {assets.GetItemName(primary), assets.GetItemName(secondary->Id), character != primary};
  TView().Setup(info);
}

// Switches to the move of the other form and redraws. Setup shows the toggle only if a second form
// with a move exists, so neither lookup is tested here.
void SignatureMoveShardsProgressViewController::OnFormToggled() {
  const metagame::ItemConfigCollection& items = *_services->Configs->ItemsConfig;
  const std::string primary(items.ResolvePrimary(_smConfig->CharacterItemId));
  const std::string& other =
      primary == _smConfig->CharacterItemId ? items.GetSecondaryOf(primary)->Id : primary;
  _smConfig = _services->Configs->SignatureMovesConfig->GetSignatureMoveConfigByCharacterId(other);
  Setup();
}

// A guided screen leaves out the automatic upgrade, and with it the tutorial popup. Forget lets
// the task run on without anyone waiting for it.
void SignatureMoveShardsProgressViewController::Present() {
  if (!_isGuided) UpgradeAutomatically().Forget();
}

// Asks the server for all upgrades that are due, shows their rewards and then, once per player,
// the explanation of signature moves. The explanation waits until the player owns this move.
core::Task<> SignatureMoveShardsProgressViewController::UpgradeAutomatically() {
  // The screen may be closed during a wait. The reference is then empty, and the task must end
  // before it touches a member.
  const core::Ref<SignatureMoveShardsProgressViewController> self = this;
  const auto client = CreateSignatureMoveClient(_services);
  _upgradeInFlight = true;  // until the answer, the button still offers the same level
  const metagame::RewardList rewards = co_await client->UpgradeAll();
  if (!self) co_return;
  _upgradeInFlight = false;
  if (!rewards.empty()) co_await ShowRewards(rewards);
  if (!self) co_return;
  using Seen = metagame::MetagamePlayerCache::Seen;
  metagame::MetagamePlayerCache& player = *_services->Caches->PlayerCache;
  if (!_services->Caches->SignatureMoveCache->HasSignatureMove(_smConfig->Id) ||
      player.HasSeen(Seen::SignatureMoveTutorial))
    co_return;
  // Marked before the popup opens, so that it doesn't come again however this one is closed.
  player.SetSeen(Seen::SignatureMoveTutorial);
  ShowInfoPopup();
}

// Takes the list by value, since a coroutine may outlive its caller's variables. The handler stays
// alive in this frame until the last reward has been shown.
core::Task<> SignatureMoveShardsProgressViewController::ShowRewards(metagame::RewardList rewards) {
  const auto handler = core::Make<RewardHandler>(_services);
  handler->Bind(*this);
  const auto showing =
      handler->ShowRewardsAsync(std::move(rewards), metagame::RewardOrigin::SignatureMoveAutoUpgrade);
  co_await showing.Ended();
}

void SignatureMoveShardsProgressViewController::ShowInfoPopup(std::function<void()> onClose) {
  const auto popup = CreateSignatureMoveInfoPopupViewController();
  // The screen owns the connection, so a popup doesn't need to know who waits for its end.
  if (onClose) TView().Own(popup->Closed.Add(std::move(onClose)));
  PresentOnTop(popup);
}

// Handles a click on the upgrade button in one of three ways: a message if there aren't enough
// shards, the wild shard popup if some are missing, or a direct upgrade if the move's own shards
// suffice.
void SignatureMoveShardsProgressViewController::ShowExchangeWildshardsPopup() {
  // Reads the caches again, because shards may have changed since the view was last set up; only
  // the move cache triggers a redraw.
  const SignatureMoveInfo info = DescribeProgress(_services, *_smConfig);
  if (!info.CanUpgrade()) return ShowToast(_services, "sm_screen_collect_more_wildshards");
  (info.MissingShards > 0 ? ExchangeWildshards() : Upgrade()).Forget();
}

// Opens the popup for paying with wild shards and shows the rewards only after it has closed, so
// that the two don't overlap.
core::Task<> SignatureMoveShardsProgressViewController::ExchangeWildshards() {
  const core::Ref<SignatureMoveShardsProgressViewController> self = this;
  const auto& moves = *_services->Configs->SignatureMovesConfig;
  // Shards belong to the first form, so the popup is opened for that one even while the second is
  // on screen.
  const auto popup =
      CreateBuyWithWildshardsViewController(_services, std::make_shared<NullWalletViewController>(),
                                            std::string(moves.ResolvePrimary(_smConfig->Id)));
  // Shared between this task and the popup's handler, so the list lives as long as either needs
  // it.
  const auto upgrades = std::make_shared<metagame::RewardList>();
  popup->TView().Own(
      popup->Upgraded.Add([upgrades](const metagame::RewardList& rewards) { *upgrades = rewards; }));
  co_await PresentUntilClosed(core::Ref<ViewController>(this), popup);
  // Closing the popup without an upgrade leaves the list empty, and nothing is shown.
  if (self && !upgrades->empty()) co_await ShowRewards(*upgrades);
}

// Pays with the move's own shards alone. The screen redraws through the cache observer, not from
// here.
core::Task<> SignatureMoveShardsProgressViewController::Upgrade() {
  // Tests and sets the flag in one step. A second click ends here, as does one made while the
  // automatic upgrade is still waiting.
  if (std::exchange(_upgradeInFlight, true)) co_return;
  const core::Ref<SignatureMoveShardsProgressViewController> self = this;
  // A copy in the coroutine's own frame, so that it lasts through the wait even if the screen
  // goes.
  const Services services = _services;
  const auto client = CreateSignatureMoveClient(services);
  const metagame::RewardList rewards = co_await client->Upgrade(_smConfig->Id, /*withWildShards=*/false);
  if (!self) co_return;
  // Cleared before the result is examined, so the player can try again after a failure.
  _upgradeInFlight = false;
  // An upgrade the player asked for has to bring something, so an empty list counts as a failed
  // request. In UpgradeAutomatically it just means that nothing was due.
  if (rewards.empty()) co_return ShowToast(services, "generic_request_error");
  co_await ShowRewards(rewards);
}

std::shared_ptr<SignatureMoveShardsProgressViewController> CreateSignatureMoveShardsProgressViewController(
    const Services& services, std::string_view characterId) {
  const SignatureMoveConfig* const move =
      services->Configs->SignatureMovesConfig->GetSignatureMoveConfigByCharacterId(characterId);
  // The controller needs a move from the start and works with its address, so null must not get
  // through.
  if (!move) throw core::Argument("there is no signature move of " + std::string(characterId));
  return core::Make<SignatureMoveShardsProgressViewController>(services, *move);
}

// Downloads the bundle with the art behind a popup on the given screen. It belongs before the
// creation of the move screens, which request their sprites as soon as they are set up.
core::Task<bool> LoadSignatureMoveArt(core::Ref<ViewController> screen, const Services& services,
                                      WhileDownloading choice) {
  return DownloadBehindPopup(
      screen,
      core::Make<assets::Downloader>(std::array<std::string, 1>{"signaturemovesassetbundle"},
                                     services->AssetBundleLibrary),
      {}, choice);
}

}  // namespace ui
