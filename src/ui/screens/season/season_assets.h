#pragma once

#include "assets/factories/asset_promise.h"
#include "engine/core/gradient.h"
#include "metagame/model/asset.h"
#include "ui/framework/client_services.h"

namespace ui {

class RectTransform;

// How a season looks on its screens, in the shop and on the home screen. Operators write one record for each
// look; seasons refer to it by name. Missing fields keep the game's own look. Pictures are given by name.
struct SeasonAssets {
  struct BackgroundData {
    std::string Sprite;
    bool PreserveAspectRatio = false;  // of the picture on the battle pass's screen
    core::Gradient Gradient, LeftBarGradient, ContentGradient;
  };
  struct TextColorsData {
    core::Color ClockColor, NormalTextColor, CustomTextColor, TitleTextColor, SeasonButtonTextColor,
        TitleRewardTrackTextColor;
  };
  // Replaces a picture's usual size and place.
  struct Placement {
    core::Vector2 Size, Offset;  // size 0: the usual one; the offset is relative to the usual place
    void Apply(RectTransform& picture, core::Vector2 place, core::Vector2 size) const;
    void ApplyToBackground(RectTransform& picture) const;  // for pictures that usually fill their parent
  };
  // The screen of the battle pass.
  struct MainCustomizationData {
    core::Gradient TabActiveGradient, TabInactiveGradient;
    core::Color TabBorderColor, UnlockedBackgroundColor, LockedBackgroundColor, CellDivisionBarColor;
    std::string Logo;  // replaces the season's logo
    Placement BackgroundOverride, CharacterOverride, LogoOverride;
    bool ShowSeasonNumber = true;
  };
  // The season's section in the shop.
  struct ShopCustomizationData {
    core::Color TitleColor, SubtitleColor, TitleBackgroundColor;
    core::Gradient SubtitleBackgroundGradient;
    std::string TitleSprite;
    std::string CharacterProPassRevamp;  // replaces the champion, unless the pass has its classic layout
    std::string Logo;                    // replaces the season's logo
    Placement BackgroundOverride, CharacterOverride, CharacterOverrideProPassRevamp, LogoOverride;
    core::Vector2 BadgePosition;  // of the price, relative to its usual place
    bool ShowSeasonNumber = true;
  };
  struct HomeButtonCustomizationData {
    std::string Sprite, Logo;  // the background, and a picture that replaces the season's name
  };
  // Popups about the pro pass.
  struct PopupCustomizationData {
    std::string Logo;  // replaces the season's logo
    Placement BackgroundOverride, CharacterOverride, LogoOverride;
    // Pictures and their places for passes without the classic layout.
    std::string BackgroundProPassRevamp, CharacterProPassRevamp, LogoProPassRevamp;
    Placement BackgroundOverrideProPassRevamp, CharacterOverrideProPassRevamp, LogoOverrideProPassRevamp;
    Placement CharacterOverrideBattlePassSubscriberRevamp;  // in popups for players who have the pass
    bool ShowSeasonNumber = true;
  };

  static constexpr float kTabShare = 0.3f;  // tabs show this part of the gradient, the strip below the rest

  SeasonAssets();                                                       // the game's own look
  core::Color Line() const { return Background.Gradient.Evaluate(1); }  // outlines texts on these colours
  BackgroundData Background;
  TextColorsData TextColors;
  std::string Character, Logo;  // replace the player's champion and the season's name
  MainCustomizationData MainCustomization;
  ShopCustomizationData ShopCustomization;
  HomeButtonCustomizationData HomeButtonCustomization;
  PopupCustomizationData PopupCustomization;

  // Only for the pass of the free kick event: additional fields for the event's own screen. The record has
  // this type so that older versions of the game can read it.
  std::string HeaderBackground, BuyButtonBackground;
  std::string KickerCharacter;  // replaces the event's champion
  core::Color BuyButtonTextColor = core::Color::White;
};

using SeasonAssetsPromise = assets::AssetPromise<const SeasonAssets>::Pointer;

// Gives the game's own look at once, and the season's look once it is loaded.
SeasonAssetsPromise LoadSeasonAssets(const Services& services, const metagame::Asset& asset);

}  // namespace ui
