/*
 * Shows a returning player's present, claims it, and then leads the player through the rewards
 * into a match. The controller copies the present when it is created and fills the view from the
 * copy: a champion with a card, or a wildcard, on the stage, and the other rewards in a row below.
 * A tap on the button runs Claim, which asks the server first and celebrates only after that has
 * succeeded. The celebration ends with a button that equips a deck for the champion, and closing
 * the popup then presses the hub's play button.
 */
#include "ui/screens/mainhub/popups/welcome_back_popup.h"

#include "analytics/event_records.h"
#include "analytics/rudara_analytics.h"
#include "assets/factories/item_assets_factory.h"
#include "engine/ui/layout.h"
#include "foundation/values/string_extensions.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/metagame_item_client.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player_gifts.h"
#include "metagame/progress/character_trophy_cache.h"
#include "metagame/rewards/player_rewarder.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/cards/widget_factory.h"
#include "ui/framework/present_until_closed.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/cards/player_cards.h"
#include "ui/screens/cards/upgrade_item.h"
#include "ui/screens/common/character_picture.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/lineup/deck_recommendation_popup.h"
#include "ui/screens/mainhub/home/play_button.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/rewards/reward_handler.h"

namespace ui {

using PresentView = ReengagementWelcomeBackCharacterPopupView;
using Controller = ReengagementWelcomeBackCharacterPopupViewController;

constexpr float kWidth = 873;

PresentView& PresentView::Create() {
  auto& view =
      PopupView::Create<PresentView>("ReengagementWelcomeBackCharacterPopupView", "welcome_back_title");
  view.SetupCloseButton(false);
  view.AddText("welcome_back_description");
  view._stage = &theme::CreateStage(view.Panel(), {kWidth, 660}, theme::CardSurface(theme::Tone::Unique));
  theme::CreateIcon(*view._stage, "glow", 900);
  // SetupReward fills this row. Three cards of 260 with two gaps of 24 take 828 of the 873 units.
  view._rewards = &RectTransform::Create("Rewards", &view.Panel());
  view._rewards->SetSize({kWidth, 260});
  view._rewards->GetObject().Add<Row>(StackStyle{.spacing = 24});
  view.AddButton("Claim", "welcome_back_claim_button", view.ClaimClicked, theme::ButtonStyle::Green);
  return view;
}

// Puts the champion on the left of the stage and the card on the right. The picture stays empty
// until DressChampion gets the look.
void PresentView::SetupChampion(ItemCardKind kind, ItemCardInfo card) {
  _champion = &CharacterPicture::Create(*_stage, {460, 640});
  theme::RectOf(*_champion).SetOffset({-200, 0});
  ItemCardView& view = ItemCardView::Create(*_stage);
  theme::RectOf(view).SetOffset({215, 0});
  view.Setup(kind, std::move(card));
}

// Needs SetupChampion to have been called, which creates the picture.
void PresentView::DressChampion(const assets::Look& look) { _champion->Setup(look); }

void PresentView::SetupWildcard(ConsumableCardInfo card) {
  ConsumableCardView::Create(*_stage).Setup(ConsumableCardKind::Summary, std::move(card));
}

void PresentView::SetupReward(const WidgetFactory& cards, const metagame::RewardBase& reward) {
  theme::RectOf(cards.GetSquareRewardCard(*_rewards, reward.Id, reward.Quantity)).SetSize({260, 260});
}

// The player's reengagement data must hold a present, because both pointers are followed without a
// test. The present is copied, so what the popup shows, claims and reports stays the same if the
// cache changes meanwhile.
Controller::ReengagementWelcomeBackCharacterPopupViewController(const HubRef& hub)
    : PopupViewController(PresentView::Create()),
      _hub(hub),
      _present(std::make_shared<metagame::WelcomeBackCharacterData>(
          *hub->Services->Caches->PlayerCache->ReengagementData()->WelcomeBackCharacterData)) {
  TView().ClaimClicked.Add<&Controller::OnClaim>(this);
  ShowPresent();
}

void Controller::ShowPresent() {
  const Services& services = _hub->Services;
  const assets::ItemAssetsFactory& assets = *services->ItemAssets;
  // This list is for the celebration after the claim. The popup itself shows the present's fields.
  _rewards = metagame::RewardsOf(*_present);
  const std::string& champion = _present->ChampionID;
  if (foundation::IsEmptyUuid(champion)) {
    TView().SetupWildcard({.Id = _present->WildcardId,
                           .Sprite = assets.GetBoosterSprite(_present->WildcardId, false),
                           .Name = assets.GetItemName(_present->WildcardId),
                           .Quantity = _present->WildcardQuantity,
                           .HasParticles = true});
  } else {
    // Relies on RewardsOf putting the champion first. ShowUpgrade presents that entry instead, so
    // the player doesn't see it twice.
    if (_present->IsChampionUpgrade) _rewards.erase(_rewards.begin());  // the upgrade has a screen of its own
    ItemCardInfo card = PlayerCard(services, champion);
    card.IsNew = !_present->IsChampionUpgrade;
    card.CanUpgrade = false;
    // Both counts are set to the copies in the present, so the card tells what the player gets and
    // not what they own in total.
    card.CopiesEarned = card.CopiesOwned = _present->ChampionQuantity;
    TView().SetupChampion(_present->IsChampionUpgrade ? ItemCardKind::Summary : ItemCardKind::DeckInternal,
                          std::move(card));
    // Not awaited, so the popup can open before the look is there.
    DressChampion().Forget();
  }
  // Goes through the present's own list, because _rewards may also hold the champion, who is on
  // the stage already.
  for (const auto& reward : _present->Rewards) TView().SetupReward(*services->WidgetFactory, *reward);
}

// The champion's look may still have to be downloaded.
core::Task<> Controller::DressChampion() {
  const Services& services = _hub->Services;
  const core::Task<assets::Look> look = services->ItemAssets->LoadLook(
      assets::ItemAssetsFactory::OfferItems(_present->ChampionID, *services->Configs->ItemsConfig,
                                            /*equipShoes=*/true),
      "");
  TView().DressChampion(co_await look);
}

// Sends the same description of the present for both events, so that they can be matched with each
// other.
void Controller::Report(bool isShown) const {
  std::vector<metagame::BagItemPrize> rewards;
  for (const auto& reward : _present->Rewards) rewards.push_back({reward->Id, reward->Quantity});
  const analytics::WelcomeBackGifts gifts{_present->ChampionID,        _present->ChampionQuantity,
                                          _present->IsChampionUpgrade, _present->WildcardId,
                                          _present->WildcardQuantity,  rewards};
  analytics::RudaraAnalytics& analytics = *_hub->Services->Analytics;
  isShown ? analytics.SendWelcomeBackPopupShown(gifts) : analytics.SendWelcomeBackPopupClosed(gifts);
}

void Controller::Present() {
  PopupViewController::Present();
  Report(true);
}

void Controller::Destroy() {
  // The hub may have ended before the popup, and then there is nothing to report with. The report
  // comes before the base class takes the popup down, while the view can still be tested.
  if (_hub && _hub->Services && View()) Report(false);
  PopupViewController::Destroy();
}

// Claims all that the popup shows. If that fails, the present waits for the next time.
core::Task<> Controller::Claim() {
  // Ignores further taps. The flag is never reset, because each way out of this method closes the
  // popup.
  if (std::exchange(_isClaiming, true)) co_return;
  // A copy and not a reference, so the services stay alive across the waits below.
  const Services services = _hub->Services;
  metagame::MetagameReengagementClient client(services->ClientQueue, services->Caches->PlayerCache,
                                              services->RewardClaimer);
  const core::Task<> claiming = client.ClaimWelcomeBackRewards();
  // Ended() waits without throwing, so a failure can be handled here instead of ending the
  // coroutine with the popup still open.
  co_await claiming.Ended();
  if (!claiming.HasSucceeded()) {
    claiming.Forget();  // logs the error
    ShowToast(services, "generic_error");
    co_return Close();
  }
  const core::Task<> celebrating = Celebrate();
  co_await celebrating.Ended();
  if (!celebrating.HasSucceeded()) {  // the present is claimed, and nothing else closes this popup
    celebrating.Forget();
    co_return Close();
  }
  // Runs once the popup is closed, so it captures the home screen itself and not this controller.
  // The hub may be gone by then, hence the test.
  Close([home = _hub->Home] {
    if (home) home->Part<PlayButton>().PlayAtOnce();
  });
}

// Shows the upgrade first, if there is one, and then the rewards. An exception from either step
// reaches Claim, which closes the popup.
core::Task<> Controller::Celebrate() {
  const Services services = _hub->Services;
  if (_present->IsChampionUpgrade) co_await ShowUpgrade();
  const auto rewards = core::Make<RewardHandler>(services);
  rewards->Bind(*this, _hub->Wallet);
  // The rewards' button calls this later. If the popup is gone by then, there is nothing left to
  // equip, and the button gets a finished task.
  const std::function<core::Task<>()> equip = [self = core::Ref<Controller>(this)] {
    return self ? self->EquipChampion() : core::Task<>::Completed();
  };
  const auto showing =
      rewards->ShowRewardsWithCustomCtaAsync(_rewards, metagame::RewardOrigin::ReengagementWelcomeBack,
                                             Localizer::Localize("play_now_normal_caps"), equip, _hub->Token);
  // Waiting here also keeps the handler alive until the rewards have been shown.
  co_await showing;
}

// Shows how the present's copies upgrade a champion whom the player has. No-op at the highest level.
core::Task<> Controller::ShowUpgrade() {
  const Services& services = _hub->Services;
  const std::string& champion = _present->ChampionID;
  const int32_t level = services->Caches->PlayerInventoryCache->GetPlayerItemInfo(champion)->Level;
  const metagame::ItemConfig& config = services->Configs->ItemsConfig->GetItemConfig(champion);
  if (config.MetagameInfo.IsMaxLevel(level)) return core::Task<>::Completed();
  // The popup compares the champion's card with the values one level higher: for a champion at
  // level 4, these are the attributes of level 5.
  const auto upgraded = services->ItemAttributeFactory->GetItemRelevantAttributes(config, level + 1);
  return PresentUntilClosed(
      core::Ref<ViewController>(this),
      CreateUpgradeItemViewController(services, _hub->Wallet, PlayerCard(services, champion), upgraded));
}

// Returns the champion from the present. If it has none, returns the player's legend with the fewest trophies
// or, without legends, the champion with the fewest.
std::string Controller::GetChampionToPlayWith() const {
  if (!foundation::IsEmptyUuid(_present->ChampionID)) return _present->ChampionID;
  const Services& services = _hub->Services;
  auto characters = services->Caches->PlayerInventoryCache->GetAllCharacters();
  // Pairs compare their first part first, and false comes before true, so legends lead whatever
  // their trophies. A legend with 300 gives (false, 300) and precedes another champion with 20,
  // who gives (true, 20). Among equals, the stable sort keeps the inventory's order.
  std::ranges::stable_sort(characters, {}, [&](const metagame::ItemConfig* character) {
    const bool isLegendary = services->ItemAssets->GetCharacterItemAsset(character->Id).IsLegendary;
    return std::pair(!isLegendary, services->Caches->CharacterTrophyCache->GetTrophies(character->Id));
  });
  // The list may be empty, and front() needs an element.
  return characters.empty() ? "" : characters.front()->Id;
}

// Gives the champion the player's best cards, and the strings from the present.
core::Task<> Controller::EquipChampion() {
  const Services& services = _hub->Services;
  const std::string champion = GetChampionToPlayWith();
  const auto [deck, tab] = services->Caches->PlayerInventoryCache->GetSelectedDeckAndTabIndex(champion);
  // Without a deck there is nothing to fill or equip, but the way into the match stays open.
  if (!deck) return core::Task<>::Completed();
  constexpr auto kind = DeckRecommendationStrategyKind::MaxPower;
  // If the engine has no recommendation, the deck is equipped with the cards it has.
  if (const auto best = DeckRecommendationEngine(services, champion).GetRecommendation(kind)) {
    std::vector<std::string> strings;
    const metagame::ItemConfigCollection& items = *services->Configs->ItemsConfig;
    // HasItem is asked first, because a reward needn't be an item with a config.
    for (const auto& reward : _rewards)
      if (items.HasItem(reward->Id) && items.GetItemConfig(reward->Id).IsString())
        strings.push_back(reward->Id);
    // Not awaited, so a failure here doesn't keep the deck from being equipped below.
    ApplyDeckRecommendation(services,
                            {.InternalName = "MaxPower-Reengagement",
                             .Kind = kind,
                             .Deck = std::make_shared<metagame::Deck>(*best)},
                            deck->Id, "ReengagementRewardsClaim", strings)
        .Forget();
  }
  // Ended() hides a failure from the caller: the match can start even if the deck couldn't be
  // equipped.
  return CreateItemClient(services)->EquipDeck(deck->Id).Ended();
}

std::shared_ptr<Controller> CreateReengagementWelcomeBackCharacterPopupViewController(const HubRef& hub) {
  return core::Make<Controller>(hub);
}

}  // namespace ui
