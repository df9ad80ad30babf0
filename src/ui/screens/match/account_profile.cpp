/*
 * Gathers the player's profile for a match from the player, inventory and title caches and the
 * remote configuration. It needs `services->Caches` to be present. Plain fields are filled in
 * first, because the attributes and the swipe assist are derived from them.
 */
#include "ui/screens/match/account_profile.h"

#include "configuration/runtime_configuration.h"
#include "match/assembly/matchmaking/player_attributes.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/metagame_player_titles_cache.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

match::PlayerGameplayProfile DescribePlayer(const Services& services) {
  const metagame::MetagamePlayerCache& player = *services->Caches->PlayerCache;
  const metagame::Deck& deck = services->Caches->PlayerInventoryCache->ActiveDeck();
  match::PlayerGameplayProfile profile;
  profile.PlayerId = player.PublicId();
  // An automatically given name is stored as a localisation key, so it is translated here; a
  // chosen name is used as it is.
  profile.Name = player.HasAutoNamed() ? Localizer::Localize(player.TutorialName()).Text : player.Name();
  profile.Trophies = player.Trophies();
  profile.MaxTrophies = player.MaxTrophies();
  profile.NumberOfMatches = player.TotalMatches();
  profile.HardCurrency = player.HardCurrency();
  profile.VIPTier = player.Profile().VIPTier;
  profile.EquippedPlayerTitle = services->Caches->PlayerTitlesCache->EquippedTitle();
  // Truncation drops the fraction instead of rounding: 1512.9 becomes 1512.
  profile.Mu = core::TruncToInt32(player.Profile().EloMu);
  profile.Sigma = core::TruncToInt32(player.Profile().EloSigma);
  profile.EquippedItems = deck.EquippedItems();
  profile.EquippedSkin = deck.Skin;
  // Takes the profile itself as input, so the fields above must be set by now.
  profile.AttributesWrapper = match::CreateAttributes(profile, *services->Configs);
  profile.SwipeAssist = match::SwipeAssist::FromRemoteConfig(
      services->Configuration->RemoteConfiguration().SwipeAssistConfiguration, profile.MaxTrophies);
  return profile;
}

}  // namespace ui
