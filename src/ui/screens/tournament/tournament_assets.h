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

// Where a tournament's name or its champion may be another than elsewhere.
ENUM(TournamentPlace, int32_t, NoOverride, TournamentEntry, EventPopup, MatchScreen, TournamentReward)

// How a tournament looks on all its screens. Operators make such a record for each kind, which the tournament names.
// What it leaves out is the game's own. Pictures are names and texts are keys; an empty one: none.
struct TournamentAssets {
  // Where something stands, from the middle of its usual room. Without one it fills that.
  struct Area {
    float X = 0, Y = 0, Width = 0, Height = 0;
  };
  // Its name: a picture, or words whose last line is large.
  struct LogoCustomizable {
    TournamentPlace OverrideLocation = TournamentPlace::NoOverride;
    std::string LogoImage, LogoText;
    std::optional<Area> LogoArea;
    // Behind it, in place of what is there on all screens.
    std::optional<core::Gradient> BackgroundGradient;
    std::string BackgroundImage;
  };
  // Who stands beside it, in front of a light.
  struct CharacterCustomizable {
    TournamentPlace OverrideLocation = TournamentPlace::NoOverride;
    std::string Character;       // his item; empty: the player's own champion
    std::string CharacterImage;  // in his place
    std::optional<Area> CharacterArea;
    bool CharacterFade = false;  // towards the edges
    core::Color CharacterGlowColor;
  };

  TournamentAssets();  // the game's own
  LogoCustomizable Logo;
  CharacterCustomizable Character;
  std::vector<LogoCustomizable> OverrideLogo;  // the first one of a place counts
  std::vector<CharacterCustomizable> OverrideCharacter;
  const LogoCustomizable& LogoAt(TournamentPlace place) const;
  const CharacterCustomizable& CharacterAt(TournamentPlace place) const;
  const core::Gradient& BackgroundGradientAt(TournamentPlace place) const;
  const std::string& BackgroundImageAt(TournamentPlace place) const;

  core::Gradient BackgroundGradient;  // of its header and its row in lists, from above
  std::string BackgroundImage;        // on that, in the header
  std::string OverlayImage;           // over that
  std::optional<Area> OverlayArea;
  std::string SmallLogoImage;              // beside its name, and for it where there is little room
  std::string PlayerTitleBackgroundImage;  // the ground of titles that name this look
  core::Color StatsBackgroundColor;        // behind what two lineups are worth
  bool HideMatchesCount = false;

  // On its card in the list of events.
  Area CharacterEventListCard{26, -3, 560, 358}, LogoEventListCard{122, -70, 190, 190};
  std::optional<Area> CharacterUpcomingEventListCard, LogoUpcomingEventListCard;  // before it begins
  float CharacterAlphaEventListCard = 1, BackgroundAlphaEventListCard = 1;

  core::Gradient TimelineActiveColor, TimelineInactiveColor;
  core::Color TimelineFrameStroke, TimelineActiveTextColor, TimelineInactiveTextColor;

  core::Color RewardGlowColor, RewardLabelsColor;
  core::Color RewardGradientColor;               // rises from the foot of the last standings
  std::optional<core::Color> RewardCellBgColor;  // light: dark words stand on it
  std::optional<core::Color> LeagueCellBgColor;  // dark
  core::Gradient EventPopupBgColor;
  int32_t EventPopupTopMargin = 0;
  bool DisableGradientMask = false;  // there its name may be larger than the ground behind it
  bool HideEventTitleKey = false;
  std::string CustomEventDescriptionKey;
  std::vector<assets::TournamentBagAssets> CustomBagAssets;

  // Popups of its own, by their names (custom_popups.h).
  std::string RegisterPopup, RegisterConfirmationPopup, CustomRulesPopup;

  // What must be here before a player signs up, and what is said meanwhile.
  std::vector<std::string> RequiredAssetbundlesToDownload;
  std::string DownloaderTitleKey, DownloaderHeadlineKey, DownloaderDescription;
};

using TournamentAssetsPromise = assets::AssetPromise<const TournamentAssets>::Pointer;

// At once the game's own look, later the tournament's.
TournamentAssetsPromise LoadTournamentAssets(const Services& services, const metagame::Asset& asset);

// The champion who stands for it, as far as he is on this device.
assets::Look ChampionOf(const Services& services, const TournamentAssets& assets, TournamentPlace place);

}  // namespace ui
