#include "ui/screens/tournament/tournament_assets.h"

#include "assets/factories/asset_loader.h"
#include "assets/factories/item_assets_factory.h"
#include "engine/core/fields.h"
#include "foundation/values/collections.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/theme/colors.h"

using json::Optional;

FIELDS(ui::TournamentAssets::Area, {"x", &R::X}, {"y", &R::Y}, {"width", &R::Width}, {"height", &R::Height})
FIELDS(ui::TournamentAssets::LogoCustomizable, {"overrideLocation", &R::OverrideLocation, Optional},
       {"logoImage", &R::LogoImage, Optional}, {"logoText", &R::LogoText, Optional},
       {"logoArea", &R::LogoArea, Optional}, {"backgroundGradient", &R::BackgroundGradient, Optional},
       {"backgroundImage", &R::BackgroundImage, Optional})
FIELDS(ui::TournamentAssets::CharacterCustomizable, {"overrideLocation", &R::OverrideLocation, Optional},
       {"character", &R::Character, Optional}, {"characterImage", &R::CharacterImage, Optional},
       {"characterArea", &R::CharacterArea, Optional}, {"characterFade", &R::CharacterFade, Optional},
       {"characterGlowColor", &R::CharacterGlowColor, Optional})
FIELDS(ui::TournamentAssets, {"logo", &R::Logo, Optional}, {"character", &R::Character, Optional},
       {"overrideLogo", &R::OverrideLogo, Optional}, {"overrideCharacter", &R::OverrideCharacter, Optional},
       {"backgroundGradient", &R::BackgroundGradient, Optional}, {"overlayImage", &R::OverlayImage, Optional},
       {"overlayArea", &R::OverlayArea, Optional}, {"backgroundImage", &R::BackgroundImage, Optional},
       {"smallLogoImage", &R::SmallLogoImage, Optional}, {"logoGradient", &R::LogoGradient, Optional},
       {"playerTitleBackgroundImage", &R::PlayerTitleBackgroundImage, Optional},
       {"characterEventListCard", &R::CharacterEventListCard, Optional},
       {"logoEventListCard", &R::LogoEventListCard, Optional},
       {"characterUpcomingEventListCard", &R::CharacterUpcomingEventListCard, Optional},
       {"logoUpcomingEventListCard", &R::LogoUpcomingEventListCard, Optional},
       {"characterAlphaEventListCard", &R::CharacterAlphaEventListCard, Optional},
       {"backgroundAlphaEventListCard", &R::BackgroundAlphaEventListCard, Optional},
       {"statsBackgroundColor", &R::StatsBackgroundColor, Optional},
       {"hideMatchesCount", &R::HideMatchesCount, Optional},
       {"timelineActiveColor", &R::TimelineActiveColor, Optional},
       {"timelineInactiveColor", &R::TimelineInactiveColor, Optional},
       {"timelineFrameStroke", &R::TimelineFrameStroke, Optional},
       {"timelineActiveTextColor", &R::TimelineActiveTextColor, Optional},
       {"timelineInactiveTextColor", &R::TimelineInactiveTextColor, Optional},
       {"rewardGlowColor", &R::RewardGlowColor, Optional},
       {"rewardLabelsColor", &R::RewardLabelsColor, Optional},
       {"rewardGradientColor", &R::RewardGradientColor, Optional},
       {"rewardCellBgColor", &R::RewardCellBgColor, Optional},
       {"leagueCellBgColor", &R::LeagueCellBgColor, Optional},
       {"eventPopupBgColor", &R::EventPopupBgColor, Optional},
       {"eventPopupTopMargin", &R::EventPopupTopMargin, Optional},
       {"disableGradientMask", &R::DisableGradientMask, Optional},
       {"hideEventTitleKey", &R::HideEventTitleKey, Optional},
       {"customEventDescriptionKey", &R::CustomEventDescriptionKey, Optional},
       {"customBagAssets", &R::CustomBagAssets, Optional}, {"registerPopup", &R::RegisterPopup, Optional},
       {"registerConfirmationPopup", &R::RegisterConfirmationPopup, Optional},
       {"customRulesPopup", &R::CustomRulesPopup, Optional},
       {"requiredAssetbundlesToDownload", &R::RequiredAssetbundlesToDownload, Optional},
       {"downloaderTitleKey", &R::DownloaderTitleKey, Optional},
       {"downloaderHeadlineKey", &R::DownloaderHeadlineKey, Optional},
       {"downloaderDescription", &R::DownloaderDescription, Optional})

namespace ui {

using theme::Rgb;

static core::Gradient FromTo(uint32_t from, uint32_t to) {
  const core::Color colors[] = {Rgb(from), Rgb(to)};
  return core::Gradient::EvenlySpaced(colors);
}

TournamentAssets::TournamentAssets()
    : Logo{.LogoText = "tournament_hard_logo"},
      Character{.CharacterGlowColor = Rgb(0xFF7BD0, 0.75f)},
      BackgroundGradient(FromTo(0x3A1FA8, 0x1A0C5E)),
      SmallLogoImage("trophy"),
      StatsBackgroundColor(Rgb(0x3A1FA8)),
      TimelineActiveColor(FromTo(0xFFE98E, 0xF0A800)),
      TimelineInactiveColor(FromTo(0x4A35B8, 0x2A1B80)),
      TimelineFrameStroke(core::Color::White),
      TimelineActiveTextColor(Rgb(0x4A2A00)),
      TimelineInactiveTextColor(Rgb(0xD9D0FF)),
      RewardGlowColor(Rgb(0xFFE98E)),
      RewardLabelsColor(core::Color::White),
      EventPopupBgColor(FromTo(0x0274D5, 0x0D45D5)),
      DownloaderTitleKey("download_tournament_title"),
      DownloaderDescription("download_tournament_description") {}

template <class T>
static const T& OverrideOr(const std::vector<T>& overrides, TournamentPlace place, const T& own) {
  const T* const found = foundation::GetOverrideCustomization(overrides, place);
  return found ? *found : own;
}

const TournamentAssets::LogoCustomizable& TournamentAssets::LogoAt(TournamentPlace place) const {
  return OverrideOr(OverrideLogo, place, Logo);
}
const TournamentAssets::CharacterCustomizable& TournamentAssets::CharacterAt(TournamentPlace place) const {
  return OverrideOr(OverrideCharacter, place, Character);
}

const core::Gradient& TournamentAssets::BackgroundGradientAt(TournamentPlace place) const {
  const std::optional<core::Gradient>& other = LogoAt(place).BackgroundGradient;
  return other ? *other : BackgroundGradient;
}
const std::string& TournamentAssets::BackgroundImageAt(TournamentPlace place) const {
  const std::string& other = LogoAt(place).BackgroundImage;
  return other.empty() ? BackgroundImage : other;
}

TournamentAssetsPromise LoadTournamentAssets(const Services& services, const metagame::Asset& asset) {
  // The promise stays valid without the loader.
  const auto loader = core::Make<assets::AssetLoader>(services->AssetBundleLibrary);
  return loader->LoadAssets<TournamentAssets>(asset, "DefaultTournamentAssets");
}

assets::Look ChampionOf(const Services& services, const TournamentAssets& assets, TournamentPlace place) {
  const std::string& champion = assets.CharacterAt(place).Character;
  if (services->Configs->ItemsConfig->HasItem(champion))
    return services->ItemAssets->GetLook(
        assets::ItemAssetsFactory::OfferItems(champion, *services->Configs->ItemsConfig, true), "");
  const metagame::Deck& deck = services->Caches->PlayerInventoryCache->ActiveDeck();
  return services->ItemAssets->GetLook(deck.ItemIds(), deck.Skin);
}

}  // namespace ui
