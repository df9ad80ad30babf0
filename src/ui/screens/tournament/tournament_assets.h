#pragma once

#include "assets/factories/asset_promise.h"
#include "assets/factories/bag_assets_repository.h"
#include "engine/core/enumeration.h"
#include "engine/core/gradient.h"
#include "metagame/model/asset.h"
#include "ui/framework/client_services.h"

namespace assets {
struct Look;
}

namespace ui {

// Places where a tournament can show another name or champion than elsewhere.
ENUM(TournamentPlace, int32_t, NoOverride, TournamentEntry, EventPopup, MatchScreen, TournamentReward)

// How a tournament looks on all its screens. Operators write one record for each kind; tournaments refer to
// it by name. Missing fields keep the game's own look. Pictures are given by name, texts by key; if empty,
// there is none.
struct TournamentAssets {
  // Where a picture is shown, relative to the middle of its usual room. Without an area, it fills the room.
  struct Area {
    float X = 0, Y = 0, Width = 0, Height = 0;
  };
  // The tournament's name: a picture, or a text whose last line is large.
  struct LogoCustomizable {
    TournamentPlace OverrideLocation = TournamentPlace::NoOverride;
    std::string LogoImage, LogoText;
    std::optional<Area> LogoArea;
    // If set, these replace TournamentAssets' BackgroundGradient and BackgroundImage at OverrideLocation.
    std::optional<core::Gradient> BackgroundGradient;
    std::string BackgroundImage;
  };
  // The champion beside the name, in front of a light.
  struct CharacterCustomizable {
    TournamentPlace OverrideLocation = TournamentPlace::NoOverride;
    std::string Character;       // an item's id; empty: the player's own champion
    std::string CharacterImage;  // replaces the champion
    std::optional<Area> CharacterArea;
    bool CharacterFade = false;  // fades out towards the edges
    core::Color CharacterGlowColor;
  };

  TournamentAssets();  // the game's own look
  LogoCustomizable Logo;
  CharacterCustomizable Character;
  std::vector<LogoCustomizable> OverrideLogo;  // the first entry for a place counts
  std::vector<CharacterCustomizable> OverrideCharacter;
  const LogoCustomizable& LogoAt(TournamentPlace place) const;
  const CharacterCustomizable& CharacterAt(TournamentPlace place) const;
  const core::Gradient& BackgroundGradientAt(TournamentPlace place) const;
  const std::string& BackgroundImageAt(TournamentPlace place) const;

  core::Gradient BackgroundGradient;           // of the header and of rows in lists, from above
  std::optional<core::Gradient> LogoGradient;  // its middle is the name's colour where the name is a text
  std::string BackgroundImage;                 // in the header, on top of the gradient
  std::string OverlayImage;                    // on top of BackgroundImage
  std::optional<Area> OverlayArea;
  std::string SmallLogoImage;              // beside the name, or instead of it where room is short
  std::string PlayerTitleBackgroundImage;  // behind players' titles that refer to this look
  core::Color StatsBackgroundColor;        // behind the stats of both lineups
  bool HideMatchesCount = false;

  // On its card in the list of events.
  Area CharacterEventListCard{26, -3, 560, 358}, LogoEventListCard{122, -70, 190, 190};
  std::optional<Area> CharacterUpcomingEventListCard, LogoUpcomingEventListCard;  // before it begins
  float CharacterAlphaEventListCard = 1, BackgroundAlphaEventListCard = 1;

  core::Gradient TimelineActiveColor, TimelineInactiveColor;
  core::Color TimelineFrameStroke, TimelineActiveTextColor, TimelineInactiveTextColor;

  core::Color RewardGlowColor, RewardLabelsColor;
  core::Color RewardGradientColor;               // a glow at the foot of a round's final standings
  std::optional<core::Color> RewardCellBgColor;  // must be light, for dark text
  std::optional<core::Color> LeagueCellBgColor;  // must be dark
  core::Gradient EventPopupBgColor;
  int32_t EventPopupTopMargin = 0;
  bool DisableGradientMask = false;  // the name in the event popup may exceed its background
  bool HideEventTitleKey = false;
  std::string CustomEventDescriptionKey;
  std::vector<assets::TournamentBagAssets> CustomBagAssets;

  // Popups of its own, by their names (custom_popups.h).
  std::string RegisterPopup, RegisterConfirmationPopup, CustomRulesPopup;

  // Bundles that a player needs before signing up, and the texts shown while they load.
  std::vector<std::string> RequiredAssetbundlesToDownload;
  std::string DownloaderTitleKey, DownloaderHeadlineKey, DownloaderDescription;
};

using TournamentAssetsPromise = assets::AssetPromise<const TournamentAssets>::Pointer;

// Gives the game's own look at once, and the tournament's look once it is loaded.
TournamentAssetsPromise LoadTournamentAssets(const Services& services, const metagame::Asset& asset);

// The champion who represents the tournament, with as much art as this device has.
assets::Look ChampionOf(const Services& services, const TournamentAssets& assets, TournamentPlace place);

}  // namespace ui
