/*
 * Takes a tap on Play through a series of checks and popups to the search for an opponent.
 * PlayCallback ignores taps that aren't allowed yet and may offer better items; DoPlayCallback
 * then handles the first match, a pending purchase and at most one of three popups; StartMatch
 * enters matchmaking. A popup's answer continues from a callback, at DoPlayCallback or StartMatch,
 * so a method that has presented one returns without starting a match. TourToPlay picks the tour
 * from the coins held at the moment of the call.
 */
#include "ui/screens/mainhub/home/play_button.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/bag_assets_repository.h"
#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "configuration/volatile_preferences.h"
#include "liveops/api/rudara_ads.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/player/lifetime_events.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player_tutorial_cache.h"
#include "metagame/progress/trophy_road_cache.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localized_text.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/popup/generic_popup.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/lineup/champions.h"
#include "ui/screens/mainhub/home/match_bags.h"
#include "ui/screens/mainhub/i_hub_matches.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/mainhub/match_entry.h"
#include "ui/screens/matchmaking/match_search.h"
#include "ui/screens/offers/remove_ads_popup.h"
#include "ui/screens/rewards/bag_slots_full.h"
#include "ui/screens/shop/shop.h"
#include "ui/screens/tutorial/newcomer_guide.h"
#include "ui/theme/widgets.h"

namespace ui {

using Make = GenericPopupFactory;

static AnimatedButton& CreatePlayButton(RectTransform& place) {
  auto& button = CreateTextButton(place, "Play", "", theme::ButtonStyle::Green);
  LocalizedText::Of(theme::CaptionOf(button)).Show("home_play_button");
  button.SoundType = ButtonSoundType::None;  // a sound is played when a search begins
  button.GetObject().Get<Image>()->surface.Round(44);
  theme::RectOf(button).Fill();
  theme::Dress(theme::CaptionOf(button), theme::Caption(theme::ButtonStyle::Green, 96));
  return button;
}

PlayButton::PlayButton(const HubRef& hub, MainMenuView& home)
    : HomePart(hub), _buttonPlay(&CreatePlayButton(home.Place(HomePlace::Play))) {
  _buttonPlay->Clicked.Add<&PlayButton::PlayCallback>(this);
}

// Read anew by Present, PlayCallback and PlayAtOnce, so a tap is still refused if the setting was
// turned off after the button was last dressed.
bool PlayButton::IsEnabled() const {
  return _hub->Services->Configuration->RemoteConfiguration().TourMechanicConfiguration.PlayButtonEnabled;
}

// True while newcomers have lessons other than their first match. An ordinary match would end their lessons for
// good.
bool PlayButton::HasLessonsLeft() const {
  return NewcomerGuide::IsNeeded(_hub->Services) &&
         _hub->Services->Caches->TutorialCache->GetCurrentOnboardingTutorial() !=
             metagame::Tutorials::V2GameplayMatchTutorial;
}

void PlayButton::Present() {
  _buttonPlay->SetInteractable(IsEnabled());
  theme::Dress(*_buttonPlay, IsEnabled() ? theme::ButtonStyle::Green : theme::ButtonStyle::Grey);
  core::Transform& button = _buttonPlay->GetTransform();
  // Present can run again while the pulse of CallAttention is going. Without the kill and the
  // reset, a second endless tween would be added on top of a half-grown button.
  core::Tween::KillAll(button);
  button.SetLocalScale(core::Vector3::One);
  // The pulse is for players without a match who can really start one: with lessons left,
  // PlayCallback would ignore the tap.
  if (IsEnabled() && _hub->Services->Caches->PlayerCache->TotalMatches() == 0 && !HasLessonsLeft())
    CallAttention();
}

void PlayButton::CallAttention() {
  // -1 repeats without end between the normal size and 1.06 times that; the KillAll in Present is
  // what stops it.
  TweenLocalScale(_buttonPlay->GetTransform(), core::Vector3::One * 1.06f, 0.5f)
      .Eased(core::Ease::InOutSine)
      .Looped(-1, core::Tween::Loop::BackAndForth);
}

void PlayButton::PlayCallback() {
  const auto caches = _hub->Services->Caches;
  if (!IsEnabled() || caches->TutorialCache->IsUnlockChampionTutorialActive() || HasLessonsLeft()) return;
  if (caches->PlayerInventoryCache->ShouldShowStartItemEquippedPopup(/*ignoreHasSeen=*/true) &&
      caches->PlayerCache->OnboardingTutorialFinished())
    return OfferBetterItems();
  DoPlayCallback();
}

void PlayButton::OfferBetterItems() {
  const auto popup = core::Make<GenericPopupViewController>();
  // The popup's callbacks hold a Ref and test it, since the popup may be answered after this part
  // is gone.
  const core::Ref<PlayButton> self = this;
  popup->SetupTwoButtons({Localizer::Localize("starter_item_equipped_title"),
                          Localizer::Localize("starter_item_equipped_match_description")},
                         Make::CreateConfirmButton(Localizer::Localize("cell_dialog_play"),
                                                   [self] {
                                                     if (self) self->DoPlayCallback();
                                                   }),
                         Make::CreateConfirmButton(
                             Localizer::Localize("equipment_label"),
                             [self] {
                               if (self) ShowLineup(*self->_hub->Hub);
                             },
                             theme::ButtonStyle::Orange),
                         Make::CreateCloseButton());
  _hub->Hub->PresentViewController(popup);
}

// Returns the player's own tour, or the nearest earlier one whose entry fee the player can pay. The practice
// tour is open to everybody.
const metagame::TourConfig& PlayButton::TourToPlay() const {
  const auto caches = _hub->Services->Caches;
  const metagame::MetagameTourConfigs& tours = *_hub->Services->Configs->TourConfig;
  const metagame::TourConfig* tour = &caches->TrophyRoadCache->GetCurrentTour();
  // Steps down one tour number at a time until the fee can be paid. With 600 coins and fees of
  // 1000, 500 and 200 for tours 5, 4 and 3, a player of tour 5 gets tour 4. The practice tour ends
  // the loop whatever its fee, so no number below it is asked for.
  while (tour->EntryFee > caches->PlayerCache->SoftCurrency() && !tours.IsPracticeTour(tour->TourId))
    tour = &tours.GetTourByNumber(tour->TourNumber - 1);
  return *tour;
}

// The order matters. A newcomer's first match goes ahead of the purchase check and the popups, and
// a pending purchase response stops everything after it. The three popups are joined by ||, so the
// first that applies is the one shown, and its way on to a match is StartMatch, without asking the
// rest. A player who owes gems skips all three.
void PlayButton::DoPlayCallback() {
  const Services& services = _hub->Services;
  services->Analytics->PressedPlayOnMainMenu();
  if (services->Caches->PlayerCache->TotalMatches() == 0 &&
      services->Caches->TutorialCache->GetCurrentOnboardingTutorial() ==
          metagame::Tutorials::V2GameplayMatchTutorial)
    return services->Matches->PlayFirstOpponent().Forget();
  if (configuration::VolatilePreferences::Current().WaitingForIapResponse())
    return ShowToast(services, "popup_iap_response_error_description");
  // Players who owe gems are told only about that.
  if (!OwesGems(services) && (ShowMissingCoins() || ShowFullBagsPopup() || ShowRemoveAdsPopup())) return;
  StartMatch();
}

bool PlayButton::ShowMissingCoins() {
  const metagame::TourConfig& own = _hub->Services->Caches->TrophyRoadCache->GetCurrentTour();
  // If the own tour is affordable, or is the practice tour, TourToPlay returns it and there is
  // nothing to tell. Otherwise the popup names the fee of the own tour, while its Play button
  // starts the lower one.
  if (TourToPlay().TourId == own.TourId) return false;
  const auto popup = core::Make<GenericPopupViewController>();
  const core::Ref<PlayButton> self = this;
  popup->SetupTwoButtons(
      {Localizer::Localize("buy_coins_title"), Localizer::Localize("home_entry_fee_missing", {own.EntryFee})},
      Make::CreateConfirmButton(Localizer::Localize("cell_dialog_play"),
                                [self] {
                                  if (self) self->StartMatch();
                                }),
      Make::CreateConfirmButton(
          Localizer::Localize("go_to_shop_button"),
          [self] {
            if (self) ShowShop(*self->_hub->Hub, ShopViewController::Section::Coins);
          },
          theme::ButtonStyle::Orange),
      Make::CreateCloseButton());
  _hub->Hub->PresentViewController(popup);
  return true;
}

bool PlayButton::ShowRemoveAdsPopup() {
  const Services& services = _hub->Services;
  if (!services->Configuration->RemoteConfiguration().InterstitialAds.ShowRemoveAdsPopup ||
      !services->Caches->PlayerCache->OnboardingTutorialFinished() || !services->Ads->HasForcedAdsEnabled() ||
      _hub->LifetimeEvents->HasSeen(RemoveAdsPopupView::kPopupName) || !services->Ads->CanShowInterstitial())
    return false;
  // Marked before it is presented, so the popup isn't repeated even if the player leaves it
  // without choosing; on the next tap HasSeen makes this method return false.
  _hub->LifetimeEvents->MarkSeen(RemoveAdsPopupView::kPopupName);
  const auto popup = CreateRemoveAdsPopupViewController(services);
  popup->PlaysWithAds.Add<&PlayButton::StartMatch>(this);
  popup->GoesToStore.Add<&PlayButton::GoToStore>(this);
  _hub->Hub->PresentViewController(popup);
  return true;
}

void PlayButton::GoToStore() { _hub->Hub->Show(MainHubTab::Shop); }

bool PlayButton::ShowFullBagsPopup() {
  if (!_hub->Services->Caches->BagCache->ShouldShowFullSlotsPopup()) return false;
  PresentFullBags();
  return true;
}

// Separate from the check in ShowFullBagsPopup, so that a No in ConfirmOpeningBag can bring the
// popup back without asking again whether it is due.
void PlayButton::PresentFullBags() {
  const auto popup = CreateBagSlotsFullViewController(_hub->Services);
  popup->Confirmed.Add<&PlayButton::StartMatch>(this);
  popup->ForceOpen.Add<&PlayButton::ConfirmOpeningBag>(this);
  _hub->Hub->PresentViewController(popup);
}

void PlayButton::ConfirmOpeningBag() {
  const Services& services = _hub->Services;
  const metagame::MetagameBagCache& bags = *services->Caches->BagCache;
  const int32_t index = bags.GetCurrentMatchBagIndexByState(metagame::MetagameBagState::BAG_OPENING);
  // Without a bag in the BAG_OPENING state there is nothing to confirm, and at() below needs a
  // valid index.
  if (index < 0) return;
  const auto assets = services->BagAssets->GetBagAssetsByType(bags.MatchBags().at(size_t(index)).Type);
  const auto popup = core::Make<GenericPopupViewController>();
  const core::Ref<PlayButton> self = this;
  popup->SetupTwoButtons(
      ErrorPopupStyle(Localizer::Localize("force_open_bag_confirm_title",
                                          {Localizer::Localize(assets ? assets->NameKey : "")}),
                      Localizer::Localize("force_open_bag_confirm_content",
                                          {bags.GetHardCurrencyAmountToForceOpen(index)})),
      Make::CreateCancelButton(Localizer::Localize("popup_button_no"),
                               [self] {
                                 if (self) self->PresentFullBags();
                               }),
      Make::CreateConfirmButton(Localizer::Localize("popup_button_yes"),
                                [hub = _hub, index] {
                                  if (hub) hub->Home->Part<MatchBags>().ForceOpenMatchBag(index);
                                }),
      Make::CreateNullButton());
  _hub->Hub->PresentViewController(popup);
}

// Skips the analytics call, the item offer and the popups that a tap goes through, but still falls
// back to a tour the player can pay for. The search is marked as one that can't be cancelled.
void PlayButton::PlayAtOnce() {
  if (!IsEnabled()) return;
  MatchSearch search = MatchSearch::OfTour(_hub->Services, TourToPlay());
  search.CanBeCancelled = false;
  EnterMatchmaking(*_hub, std::move(search)).Forget();
}

// Shared last step of a direct tap and of the popups that lead on to a match. The tour is worked
// out again here, so coins gained or spent while a popup was open count.
void PlayButton::StartMatch() {
  EnterMatchmaking(*_hub, MatchSearch::OfTour(_hub->Services, TourToPlay())).Forget();
}

}  // namespace ui
