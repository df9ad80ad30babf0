/*
 * Reads a season's look from a record, supplies the values that hold where the record is silent,
 * and places pictures by it. The field lists tie JSON keys to the members of SeasonAssets and its
 * nested types, and the constructor fills those members before a record is read into them.
 * LoadSeasonAssets asks a loader for such a record and hands the caller a promise. A picture can
 * then be passed to a Placement, which swaps in the record's size and shifts the usual place.
 */
#include "ui/screens/season/season_assets.h"

#include "assets/factories/asset_loader.h"
#include "engine/core/fields.h"
#include "engine/ui/rect_transform.h"
#include "ui/theme/colors.h"

using json::Optional;

// An Optional key may be missing, and the member then keeps what the constructor gave it. A new
// member needs an entry here, or it stays at its default whatever the record says. The string is
// what records contain, so renaming a member must leave its key alone, or existing records stop
// matching. Nested types come before the types that hold them, such as Placement before
// MainCustomizationData.
FIELDS(ui::SeasonAssets::BackgroundData, {"Sprite", &R::Sprite, Optional},
       {"PreserveAspectRatio", &R::PreserveAspectRatio, Optional}, {"Gradient", &R::Gradient, Optional},
       {"LeftBarGradient", &R::LeftBarGradient, Optional}, {"ContentGradient", &R::ContentGradient, Optional})
FIELDS(ui::SeasonAssets::TextColorsData, {"ClockColor", &R::ClockColor, Optional},
       {"NormalTextColor", &R::NormalTextColor, Optional}, {"CustomTextColor", &R::CustomTextColor, Optional},
       {"TitleTextColor", &R::TitleTextColor, Optional},
       {"SeasonButtonTextColor", &R::SeasonButtonTextColor, Optional},
       {"TitleRewardTrackTextColor", &R::TitleRewardTrackTextColor, Optional})
FIELDS(ui::SeasonAssets::Placement, {"Size", &R::Size, Optional}, {"Offset", &R::Offset, Optional})
FIELDS(ui::SeasonAssets::MainCustomizationData, {"TabActiveGradient", &R::TabActiveGradient, Optional},
       {"TabInactiveGradient", &R::TabInactiveGradient, Optional},
       {"TabBorderColor", &R::TabBorderColor, Optional},
       {"UnlockedBackgroundColor", &R::UnlockedBackgroundColor, Optional},
       {"LockedBackgroundColor", &R::LockedBackgroundColor, Optional},
       {"CellDivisionBarColor", &R::CellDivisionBarColor, Optional}, {"Logo", &R::Logo, Optional},
       {"BackgroundOverride", &R::BackgroundOverride, Optional},
       {"CharacterOverride", &R::CharacterOverride, Optional}, {"LogoOverride", &R::LogoOverride, Optional},
       {"ShowSeasonNumber", &R::ShowSeasonNumber, Optional})
FIELDS(ui::SeasonAssets::ShopCustomizationData, {"TitleColor", &R::TitleColor, Optional},
       {"SubtitleColor", &R::SubtitleColor, Optional},
       {"TitleBackgroundColor", &R::TitleBackgroundColor, Optional},
       {"SubtitleBackgroundGradient", &R::SubtitleBackgroundGradient, Optional},
       {"CharacterProPassRevamp", &R::CharacterProPassRevamp, Optional}, {"Logo", &R::Logo, Optional},
       {"BackgroundOverride", &R::BackgroundOverride, Optional},
       {"CharacterOverride", &R::CharacterOverride, Optional},
       {"CharacterOverrideProPassRevamp", &R::CharacterOverrideProPassRevamp, Optional},
       {"LogoOverride", &R::LogoOverride, Optional}, {"BadgePosition", &R::BadgePosition, Optional},
       {"TitleSprite", &R::TitleSprite, Optional}, {"ShowSeasonNumber", &R::ShowSeasonNumber, Optional})
FIELDS(ui::SeasonAssets::HomeButtonCustomizationData, {"Sprite", &R::Sprite, Optional},
       {"Logo", &R::Logo, Optional})
FIELDS(ui::SeasonAssets::PopupCustomizationData, {"Logo", &R::Logo, Optional},
       {"BackgroundOverride", &R::BackgroundOverride, Optional},
       {"CharacterOverride", &R::CharacterOverride, Optional}, {"LogoOverride", &R::LogoOverride, Optional},
       {"BackgroundProPassRevamp", &R::BackgroundProPassRevamp, Optional},
       {"CharacterProPassRevamp", &R::CharacterProPassRevamp, Optional},
       {"LogoProPassRevamp", &R::LogoProPassRevamp, Optional},
       {"BackgroundOverrideProPassRevamp", &R::BackgroundOverrideProPassRevamp, Optional},
       {"CharacterOverrideProPassRevamp", &R::CharacterOverrideProPassRevamp, Optional},
       {"LogoOverrideProPassRevamp", &R::LogoOverrideProPassRevamp, Optional},
       {"CharacterOverrideBattlePassSubscriberRevamp", &R::CharacterOverrideBattlePassSubscriberRevamp,
        Optional},
       {"ShowSeasonNumber", &R::ShowSeasonNumber, Optional})
FIELDS(ui::SeasonAssets, {"Background", &R::Background, Optional}, {"TextColors", &R::TextColors, Optional},
       {"Character", &R::Character, Optional}, {"Logo", &R::Logo, Optional},
       {"MainCustomization", &R::MainCustomization, Optional},
       {"ShopCustomization", &R::ShopCustomization, Optional},
       {"HomeButtonCustomization", &R::HomeButtonCustomization, Optional},
       {"PopupCustomization", &R::PopupCustomization, Optional},
       {"HeaderBackground", &R::HeaderBackground, Optional},
       {"BuyButtonBackground", &R::BuyButtonBackground, Optional},
       {"KickerCharacter", &R::KickerCharacter, Optional},
       {"BuyButtonTextColor", &R::BuyButtonTextColor, Optional})

namespace ui {

using core::Color;
using core::Gradient;
using theme::Rgb;
using theme::Tone;

// Designated initializers must follow the order of declaration in the header, so a new colour goes
// in at the same position in both. Members left out here take their own defaults: names are empty
// and ShowSeasonNumber is true. The left bar has two stops with alpha 0, so it stays invisible
// until a record sets it. Line() evaluates Background.Gradient at 1, so changing its last stop,
// 0x240A66, also changes the outline of texts.
SeasonAssets::SeasonAssets()
    : Background{.Gradient = Gradient::EvenlySpaced(std::array{Rgb(0x8E5BFF), Rgb(0x240A66)}),
                 .LeftBarGradient =
                     Gradient::EvenlySpaced(std::array{Color::White.WithAlpha(0), Color::White.WithAlpha(0)}),
                 .ContentGradient = Gradient::EvenlySpaced(std::array{Rgb(0x4A1FC0), Rgb(0x1A0750)})},
      TextColors{.ClockColor = Color::White,
                 .NormalTextColor = Color::White,
                 .CustomTextColor = Color::White,
                 .TitleTextColor = Color::White,
                 .SeasonButtonTextColor = Color::White,
                 .TitleRewardTrackTextColor = Rgb(0xFFE27A)},
      MainCustomization{.TabActiveGradient = Gradient::EvenlySpaced(std::array{Rgb(0xB58CFF), Rgb(0x5A28CF)}),
                        .TabInactiveGradient = Gradient::EvenlySpaced(std::array{Rgb(0x2A0E6B, 0.95f)}),
                        .TabBorderColor = Rgb(0xC9A8FF, 0.6f),
                        .UnlockedBackgroundColor = Rgb(0x3A1499, 0.55f),
                        .LockedBackgroundColor = Rgb(0x1A0750, 0.35f),
                        .CellDivisionBarColor = Rgb(0x1A0750)},
      ShopCustomization{.TitleColor = Color::White,
                        .SubtitleColor = Rgb(0xE0D0FF),
                        .TitleBackgroundColor = Tone::Violet.dark,
                        .SubtitleBackgroundGradient =
                            Gradient::EvenlySpaced(std::array{Tone::Violet.light, Tone::Violet.dark})} {}

void SeasonAssets::Placement::Apply(RectTransform& picture, core::Vector2 place, core::Vector2 size) const {
  // Size.x alone decides for both dimensions: {400, 300} replaces the usual size, while {0, 300}
  // is ignored as a whole.
  picture.SetSize(Size.x > 0 ? Size : size);
  // The offset counts even when the size is not replaced: place {0, 50} with Offset {10, -20}
  // gives {10, 30}.
  picture.SetOffset(place + Offset);
}

void SeasonAssets::Placement::ApplyToBackground(RectTransform& picture) const {
  // Without a size of its own the picture fills its parent, and Offset has no effect.
  if (Size.x <= 0) return picture.Fill();
  // Anchors that meet in the parent's centre make Size a fixed size instead of a stretch, and
  // Offset a distance from that centre, as the place passed below is zero.
  picture.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
  // Size.x is above 0 here, so Apply takes Size and the fallback it receives never matters.
  Apply(picture, {}, Size);
}

// Each call makes a loader of its own over the shared bundle library, and the caller keeps only
// the promise.
SeasonAssetsPromise LoadSeasonAssets(const Services& services, const metagame::Asset& asset) {
  // The promise stays valid without the loader.
  const auto loader = core::Make<assets::AssetLoader>(services->AssetBundleLibrary);
  return loader->LoadAssets<SeasonAssets>(asset, "DefaultSeasonAssets");
}

}  // namespace ui
