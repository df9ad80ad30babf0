/*
 * Takes the player from the hub into a match search and brings the hub back afterwards.
 * EnterMatchmaking runs its checks in a fixed order, and each may end the attempt: away state,
 * lessons, owed gems, champions, court, strings. Until the last one has passed, the hub stays
 * visible and its music plays on. The helpers complete the search object on the way; it is then
 * moved into the match service, and what follows only restores what was hidden.
 */
#include "ui/screens/mainhub/match_entry.h"

#include "assets/factories/item_assets_factory.h"
#include "configuration/parse_member.h"
#include "configuration/runtime_configuration.h"
#include "foundation/client/haptic_service.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/metagame_item_client.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "presentation/assembly/match_art.h"
#include "ui/framework/present_until_closed.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/popup/generic_popup.h"
#include "ui/kit/screen_view.h"
#include "ui/screens/common/tour_loader.h"
#include "ui/screens/consumables/out_of_strings.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/mainhub/i_hub_matches.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/matchmaking/match_search.h"
#include "ui/screens/matchmaking/match_strings.h"
#include "ui/screens/shop/shop.h"
#include "ui/screens/tutorial/newcomer_guide.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

namespace {

// Returns the screen over the hub from which the player sets out, or null if that is the hub itself.
ViewController::Pointer ScreenOver(const HubContext& hub) {
  // A controller with another kind of view gives null, just as if nothing were presented.
  const ViewController::Pointer& shown = hub.Hub->PresentedViewController();
  return shown && dynamic_cast<ScreenView*>(shown->View()) ? shown : nullptr;
}

// Popups are presented from here, by the screen over the hub if there is one. The result is a
// plain reference, so a caller that waits has to wrap it in a Ref, as EnterMatchmaking does.
ViewController& Front(const HubContext& hub) {
  const ViewController::Pointer screen = ScreenOver(hub);
  return screen ? *screen : *hub.Hub;
}

// For matches in which everybody plays with the simplest string. Notes the replaced one in `search`.
void EquipRookieString(const Services& services, std::string_view location, MatchSearch& search) {
  const std::string rookie(metagame::ItemConfigCollection::ROOKIE_STRING_ID);
  const metagame::Deck& deck = services->Caches->PlayerInventoryCache->ActiveDeck();
  const std::string own = deck[metagame::ItemType::STRING]->ItemId;
  // With the rookie string already in the deck, no request is sent and OwnStringBefore stays
  // unset.
  if (own == rookie) return;
  search.OwnStringBefore = {own, deck.Id};
  CreateItemClient(services)->EquipItem(rookie, location).Forget();
}

// The first fitting case wins. A search with a match gets the friendly music whatever its mode.
// Modes are compared by address, so `Mode` must point to the shared constants. A default search
// against a chosen opponent doesn't get the tour's music.
void PlaySearchMusic(const Services& services, const MatchSearch& search) {
  using Sounds = configuration::SoundConfiguration;
  if (search.Match) return PlayConfiguredMusic(services, &Sounds::FriendlyMatchmakingMusic);
  if (search.Mode == &metagame::MatchmakingMode::Tournament)
    return PlayConfiguredMusic(services, &Sounds::TournamentMatchmakingMusic);
  if (search.Mode != &metagame::MatchmakingMode::Default || search.Opponent)
    return services->MetagameAudio->SetMusicStateIfNeeded(MusicState::SearchingForOpponent);
  const bool isGrand = services->Configs->TourConfig->GetTourById(search.TourId).IsGrandTour();
  PlayConfiguredMusic(services, isGrand ? &Sounds::GrandTourMatchmakingMusic : &Sounds::TourMatchmakingMusic);
}

// Returns the only champions that a newcomer can meet, so that the download of all others needn't finish
// first. Empty if it may be any.
std::vector<std::string> KnownChampions(const Services& services, const MatchSearch& search) {
  // With a Quantity of 3, a player with 2 matches still gets the short list; from the third match
  // on, the list is empty and all champions are required.
  const auto& first = services->Configuration->RemoteConfiguration().ForcedBotMatches;
  if (search.Match || search.Mode != &metagame::MatchmakingMode::Default || first.CharacterPool.empty() ||
      services->Caches->PlayerCache->TotalMatches() >= first.Quantity)
    return {};
  std::vector<std::string> champions = first.CharacterPool;
  // The player's own champion is on the court too. It appears twice in the list if the pool
  // already contains it.
  champions.emplace_back(services->Caches->PlayerInventoryCache->ActiveDeck().CharacterItemId());
  return champions;
}

}  // namespace

void PlayConfiguredMusic(const Services& services, std::string configuration::SoundConfiguration::*setting) {
  // A default-constructed configuration supplies the fallback: the pointer to member picks the
  // same field out of both objects.
  const configuration::SoundConfiguration usual,
      &chosen = services->Configuration->RemoteConfiguration().SoundConfiguration;
  auto music = configuration::ParseKnownMember<MusicState>(chosen.*setting);
  // There is no further fallback, so each default has to name a member of MusicState.
  if (!music) music = core::Parse<MusicState>(usual.*setting);
  if (music != MusicState::Unchanged) services->MetagameAudio->SetMusicStateIfNeeded(music.value());
}

// Debt is a balance below zero: -5 keeps the player from a match, 0 doesn't.
bool OwesGems(const Services& services) { return services->Caches->PlayerCache->HardCurrency() < 0; }

void ShowNegativeGems(const HubContext& hub) {
  const GenericPopupStyle style{Localizer::Localize("negative_gems_popup_title"),
                                Localizer::Localize("negative_gems_popup_description")};
  // Captures the reference to the hub rather than the context, and tests it on the click, when the
  // hub may be gone.
  const auto goToShop = [hub = hub.Hub] {
    if (hub) ShowShop(*hub, ShopViewController::Section::Gems);
  };
  using Make = GenericPopupFactory;
  const auto popup = core::Make<GenericPopupViewController>();
  popup->SetupSingleButton(style,
                           Make::CreateConfirmButton(Localizer::Localize("go_to_shop_button"), goToShop),
                           Make::CreateCloseButton());
  Front(hub).PresentViewController(popup);
}

// `search` is taken by value, as the coroutine changes it and hands it on. `hub` is only
// referenced, so the context must live on while this waits.
core::Task<> EnterMatchmaking(const HubContext& hub, MatchSearch search) {
  const Services services = hub.Services;
  const core::CancelToken token = hub.Token;
  if (services->Matches->IsAway()) co_return;
  const bool isFound = search.Match.has_value();  // a friend is waiting in that match
  if (!isFound && NewcomerGuide::IsNeeded(services)) co_return;
  if (!isFound && OwesGems(services)) co_return ShowNegativeGems(hub);
  const std::vector<std::string> champions = KnownChampions(services, search);
  const core::Task<bool> characters = champions.empty()
                                          ? hub.Hub->EnsureRemoteCharactersReadyAsync()
                                          : hub.Hub->EnsureRemoteCharactersReadyAsync(champions);
  if (!co_await characters) co_return;
  const core::Task<bool> court = LoadTour(
      core::Ref<ViewController>(hub.Hub), services, *hub.Art->Tours, search.TourId, TourDownloadReason::Match,
      services->ItemAssets->GetItemBundleName(search.Opponent ? search.Opponent->SkinId : ""));
  // Downloads may take long. Meanwhile the hub can have been left, or another entry can have
  // started a match, so both are checked again.
  if (!co_await court || token.IsCancelled() || services->Matches->IsAway()) co_return;

  // Comes after the downloads, so that an attempt that fails there leaves the player's deck as it
  // was.
  if (!search.AllowsStrings)
    EquipRookieString(services, isFound ? "friendly match nylon auto-equip" : "PartyMatchMatchmaking",
                      search);
  auto replacedString = PrepareStringForMatch(services, search.AutoEquipLocation, search.DeckId);
  if (!replacedString && !isFound) {
    const metagame::PlayerInventoryCache& inventory = *services->Caches->PlayerInventoryCache;
    const auto offer = CreateOutOfStringsPopupViewController(
        services, hub.Wallet, search.OutOfStringsLocation,
        inventory.GetDecks().at(size_t(search.DeckId.value_or(inventory.ActiveDeckId()))));
    const core::Task<> closed = PresentUntilClosed(core::Ref<ViewController>(&Front(hub)), offer);
    co_await closed;
    // After a purchase, the entry starts over as a task of its own and repeats every check.
    // `search` is moved away here and mustn't be used afterwards.
    if (offer->HasBought()) EnterMatchmaking(hub, std::move(search)).Forget();
    co_return;
  }
  // A player without strings can still play against a friend: the back end lends the simplest one.
  search.ReplacedStringId = std::move(replacedString).value_or("");

  // Read before PlaySearchMusic replaces it, to be put back if the player gives up.
  const MusicState music = services->MetagameAudio->GetMusicState();
  services->MetagameAudio->PlayButtonPlay();
  foundation::HapticService::PlayUiClick();
  PlaySearchMusic(services, search);
  search.Reports->EntryAllowed();
  // Looked up before the hub is hidden, and kept as a Ref because the screen may be destroyed
  // during the search.
  const core::Ref<ViewController> screen = ScreenOver(hub).get();
  hub.Hub->HoldViewControllers(true);  // answers that arrive late would cover the search
  hub.Hub->ToggleVisibility(false);
  if (screen) screen->SetActiveStateTo(false);
  const core::Task<> away = services->Matches->Play(std::move(search));
  co_await away.Ended();  // if a match was played, this hub is gone by now
  // Tests the local copy of the token, as nothing of the hub may be touched once it is gone.
  if (token.IsCancelled()) co_return;
  hub.Hub->ToggleVisibility(true, /*animate=*/true);
  if (screen) screen->SetActiveStateTo(true);
  services->MetagameAudio->SetMusicStateIfNeeded(music);
  // Released last, so that held controllers appear over a hub that is fully restored.
  hub.Hub->HoldViewControllers(false);
}

}  // namespace ui
