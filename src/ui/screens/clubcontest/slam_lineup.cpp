#include "ui/screens/clubcontest/slam_lineup.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/item_assets_factory.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/clubs/metagame_club_slam_client.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/session_clients.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/popup/generic_popup.h"
#include "ui/screens/common/champion_card.h"
#include "ui/screens/signaturemoves/move_texts.h"

namespace ui {

SlamLineup::SlamLineup(const Services& services, ViewController& screen, std::string_view location)
    : _services(services),
      _screen(&screen),
      _location(location),
      _cache(services->Caches->ClubSlamLineupCache),
      _looks(assets::ClubSlamAssetsFactory(services->AssetBundleLibrary).LoadCharacterBarAssets()) {}

int64_t SlamLineup::RestSecondsLeft(int32_t position) const {
  const auto& lineup = _cache->All().at(size_t(position));
  const int64_t now = _services->Clock->Now();
  return lineup && lineup->IsOnCooldown(now) ? lineup->CooldownUntil - now + 1 : 0;
}

bool SlamLineup::IsActiveResting() const { return RestSecondsLeft(_cache->ActiveLineupId()) > 0; }

SlamPlace SlamLineup::PlaceAt(int32_t position) const {
  const auto& lineup = _cache->All().at(size_t(position));
  if (!lineup || lineup->CharacterItemId.empty()) return {};
  const assets::ItemAssetsFactory& assets = *_services->ItemAssets;
  const assets::CharacterItemAsset& character = assets.GetCharacterItemAsset(lineup->CharacterItemId);
  SlamPlace place{.Name = assets.GetItemName(lineup->CharacterItemId),
                  .Picture = assets.GetCharacterCardSprite(lineup->CharacterItemId),
                  .Fill = ChampionFill(character),
                  .IsActive = position == _cache->ActiveLineupId(),
                  .IsResting = RestSecondsLeft(position) > 0,
                  .Layout = character.ClubSlamCharacterData};
  if (const auto deck = _cache->ActiveDeckOf(position)) place.Level = deck->GetCharDisplayLevel();
  place.Border = place.IsActive ? _looks.SelectedSlotBorderColor : _looks.NormalSlotBorderColor;
  if (place.IsActive) place.Layout.CharacterBar.NormalPowerGradient = _looks.SelectedPowerGradient;
  if (place.IsResting) {
    place.Fill = ui::Fill(_looks.CooldownLightColor, _looks.CooldownDarkColor);
    place.Opacity = _looks.CharacterCooldownAlpha;
  }
  return place;
}

void SlamLineup::Show(ClubSlamCharacterBarView& bar) const {
  std::vector<SlamPlace> places;
  int64_t rest = 0;
  for (int32_t i = 0; i < metagame::MetagameClubSlamLineupCache::kLineups; ++i) {
    places.push_back(PlaceAt(i));
    if (rest == 0) rest = RestSecondsLeft(i);
  }
  const bool isRunning = _services->Caches->ClubSlamCache->Status() == metagame::ClubSlamStatus::Running;
  bar.Setup(places, isRunning ? rest : 0);
}

void SlamLineup::Show(CharacterDetailsView& details) const {
  const auto deck = ActiveDeck();
  details.GetObject().SetActive(deck != nullptr);
  if (!deck) return;
  const int32_t position = _cache->ActiveLineupId();
  const metagame::MetagameAttributesConfig& attributes = *_services->Configs->AttributesConfig;
  details.Setup({.Place = PlaceAt(position),
                 .Power = deck->GetDeckPower(attributes),
                 .MoveLevel = GetMoveLevel(_services, Active()->CharacterItemId),
                 .RestSecondsLeft = RestSecondsLeft(position),
                 .Attributes = GetDeckAttributes(*deck, _services->Configs->AttributesConfig,
                                                 metagame::AttributeSelect::Regular),
                 .SlowdownFactor = _services->Caches->PlayerCache->SlowdownFactor()});
}

core::Task<bool> SlamLineup::Fill(ClubSlamCharacterBarView& bar) {
  const core::Ref<SlamLineup> self = this;
  const core::Ref<ClubSlamCharacterBarView> clicked = &bar;
  const Services services = _services;
  if (!_cache->HasAvailableCharacter()) {
    Explain("club_slam_not_enough_characters_title", "club_slam_not_enough_characters", /*isError=*/false);
    co_return false;
  }
  bar.ToggleClicks(false);
  const core::Task<> creating = services->Clients->ClubSlam->CreateLineup();
  co_await creating.Ended();
  if (clicked) clicked->ToggleClicks(true);
  if (!self) co_return false;
  if (!creating.HasSucceeded()) {
    Explain("popup_title_error", "club_slam_create_deck_error", /*isError=*/true);
    co_return false;
  }
  services->Analytics->CreatedClubSlamDeck(_location);
  co_return true;
}

// Shows one popup at a time, however often the player tries.
void SlamLineup::Explain(std::string_view titleKey, std::string_view textKey, bool isError) {
  if (!_screen || std::exchange(_isExplaining, true)) return;
  GenericPopupStyle style{Localizer::Localize(titleKey), Localizer::Localize(textKey)};
  style.SoundsLikeError = isError;
  PopupUtil::PresentPopup(*_screen, style, Localizer::Localize("popup_button_ok"),
                          [self = core::Ref<SlamLineup>(this)] {
                            if (self) self->_isExplaining = false;
                          });
}

}  // namespace ui
