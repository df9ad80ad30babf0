#pragma once

#include "engine/core/task.h"
#include "engine/core/tween.h"
#include "metagame/progress/trophy_road_cache.h"
#include "ui/framework/client_services.h"
#include "ui/kit/fx/custom_tweeners.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace assets {
struct TrophyRoadTourAssets;
}

namespace metagame {
struct TourConfig;
}

namespace ui {

struct TrophyRoadTour;

using TourLook = std::shared_ptr<const assets::TrophyRoadTourAssets>;
theme::Tone ToneOf(const TourLook& look);
// A tour's colours on its road; grey while it is locked.
theme::Tone TourTone(const TrophyRoadTour& tour, bool locked);
std::shared_ptr<Sprite> TourLogo(const TrophyRoadTour& tour);
// A round picture of what the tour is known for.
Image& CreateTourLogo(theme::Parent parent, float size);
void SetTourLogo(Image& logo, const TrophyRoadTour& tour, bool locked);
// A court in the tour's colours, behind a white stripe.
std::shared_ptr<Sprite> CreateTourPhoto(const theme::Tone& tone);
inline constexpr core::Vector2 TourPhotoSize{665, 400};
// Creates a court in the tour's colours with a full stand behind it, seen from the court's near end. The
// ground is as wide as the parent; above the stand, the scene is transparent. `top` is the scene's upper end,
// relative to the parent's centre.
void CreateTourScene(theme::Parent parent, const theme::Tone& tone, float top);

// Wide white stripes across the colours of a tour.
Image& CreateTourGround(theme::Parent parent, const Surface& surface);
// Scatters emblems of what the tour is known for over its right side.
void SetTourEmblems(Image& ground, const TrophyRoadTour& tour);
// Calls `show` with the grand tour's look in this season: first at once, then when its art is loaded. Never
// calls it if the season has no look of its own.
[[nodiscard]] core::Connection FollowSeasonLook(const Services& services,
                                                std::function<void(const TourLook&)> show);

// "Tour 02", "Grand Tour".
LocalizedString TourNumberLabel(const metagame::TourConfig& tour);
// Formats a number as "1.500", in every language.
std::string FormatTrophies(int32_t trophies);

// What a marker's button is made of.
struct MarkerStyle {
  SimpleGradient Gradient;
  core::Color Border, Ink;
  float Gloss = 0;

  static const MarkerStyle& Of(metagame::TrophyRoadMarkerState state, bool isPremium);
  Surface AsSurface() const;
};

// Completes when the animation has ended. Cancelling stops the animation where it is and cancels the task.
core::Task<> EndOf(core::Ref<core::Tween> movement, core::CancelToken cancel);

}  // namespace ui
