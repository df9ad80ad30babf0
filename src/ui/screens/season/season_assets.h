#pragma once

#include "assets/factories/asset_promise.h"
#include "engine/core/gradient.h"
#include "metagame/model/asset.h"
#include "ui/framework/client_services.h"

namespace ui {

class RectTransform;

// How a season looks on its screens, in the shop and on the home screen. Operators make such a record for each
// season, which says its name. What it leaves out is the game's own. Pictures are names; an empty one: none.
struct SeasonAssets {
  struct BackgroundData {
    std::string Sprite;
    bool PreserveAspectRatio = false;  // of that picture, on the screen of the battle pass
    core::Gradient Gradient, LeftBarGradient, ContentGradient;
  };
  struct TextColorsData {
    core::Color ClockColor, NormalTextColor, CustomTextColor, TitleTextColor, SeasonButtonTextColor,
        TitleRewardTrackTextColor;
  };
  // Another size and place of a picture.
  struct Placement {
    core::Vector2 Size, Offset;  // none: the usual size; from the usual place
    void Apply(RectTransform& picture, core::Vector2 place, core::Vector2 size) const;
    void ApplyToBackground(RectTransform& picture) const;  // which usually fills its parent
  };
  // The screen of the battle pass.
  struct MainCustomizationData {
    core::Gradient TabActiveGradient, TabInactiveGradient;
    core::Color TabBorderColor, UnlockedBackgroundColor, LockedBackgroundColor, CellDivisionBarColor;
    std::string Logo;  // in place of the season's
    Placement BackgroundOverride, CharacterOverride, LogoOverride;
    bool ShowSeasonNumber = true;
  };
  // Its section in the shop.
  struct ShopCustomizationData {
    core::Color TitleColor, SubtitleColor, TitleBackgroundColor;
    core::Gradient SubtitleBackgroundGradient;
    std::string TitleSprite;
    std::string CharacterProPassRevamp;  // in place of the champion, unless the pass has its classic layout
    std::string Logo;                    // in place of the season's
    Placement BackgroundOverride, CharacterOverride, CharacterOverrideProPassRevamp, LogoOverride;
    core::Vector2 BadgePosition;  // of the price, from its usual place
    bool ShowSeasonNumber = true;
  };
  struct HomeButtonCustomizationData {
    std::string Sprite, Logo;  // behind all, and in place of the season's name
  };
  // Popups about the pro pass.
  struct PopupCustomizationData {
    std::string Logo;  // in place of the season's
    Placement BackgroundOverride, CharacterOverride, LogoOverride;
    // The same, unless the pass has its classic layout.
    std::string BackgroundProPassRevamp, CharacterProPassRevamp, LogoProPassRevamp;
    Placement BackgroundOverrideProPassRevamp, CharacterOverrideProPassRevamp, LogoOverrideProPassRevamp;
    Placement CharacterOverrideBattlePassSubscriberRevamp;  // for those who have the pass
    bool ShowSeasonNumber = true;
  };

  static constexpr float kTabShare = 0.3f;  // of the tabs' gradient; the strip below them has the rest

  SeasonAssets();                                                       // the game's own
  core::Color Line() const { return Background.Gradient.Evaluate(1); }  // around words on its colours
  BackgroundData Background;
  TextColorsData TextColors;
  std::string Character, Logo;  // who stands there in place of the player's champion
  MainCustomizationData MainCustomization;
  ShopCustomizationData ShopCustomization;
  HomeButtonCustomizationData HomeButtonCustomization;
  PopupCustomizationData PopupCustomization;

  // Of free kick's pass alone: what the event's own screen has besides. Its record has this type so that older games
  // can read it.
  std::string HeaderBackground, BuyButtonBackground;
  std::string KickerCharacter;  // who stands there in place of the event's champion
  core::Color BuyButtonTextColor = core::Color::White;
};

using SeasonAssetsPromise = assets::AssetPromise<const SeasonAssets>::Pointer;

// At once the game's own look, later the season's.
SeasonAssetsPromise LoadSeasonAssets(const Services& services, const metagame::Asset& asset);

}  // namespace ui
