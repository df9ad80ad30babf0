/*
 * Draws the banner at the start of a tour, and changes it from the locked look to the tour's
 * colours when the player learns that the tour is open. Create builds the widgets once; for a tour
 * that is open but not celebrated it paints the locked look and keeps the real colours in
 * _toneToUnlock. Unlock paints them and empties that field, so it happens once, whether through
 * AnimateLifetimeProgressAsync or SetProgressState.
 */
#include "ui/screens/trophyroad/banner.h"

#include "engine/ui/enclosures.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/grayscale.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

using core::Color;
using core::Vector2;
using theme::Tone;

constexpr float kMargin = 40;

TrophyRoadBannerView& TrophyRoadBannerView::Create(core::Transform& cell, const TrophyRoadTour& tour,
                                                   const Info& info) {
  Image& ground = theme::CreatePanel(cell, {}, Surface());
  ground.GetObject().name = "Banner" + tour.TourId;
  ground.GetRect().Fill();
  ground.GetObject().Add<RectMask>();
  auto& banner = ground.GetObject().Add<TrophyRoadBannerView>();
  // Cells are animated in the order of their trophies: the banner before the cells above it.
  banner._trophyCount = tour.TrophiesStart - 2;
  banner._ground = &ground;
  banner._photo =
      &theme::Pin(theme::CreateIcon(ground, ""), {1, 0.5f}, {-TourPhotoSize.x / 2, 0}, TourPhotoSize);
  banner._photo->takesTouches = false;
  // A strip 8 high along the upper side for anchor 1, or the lower side for 0. It lies inside the
  // ground, since the mask there cuts off what is outside.
  const auto edge = [&](float anchor, const Surface& surface) {
    Image& line = theme::CreatePanel(ground, {}, surface);
    line.takesTouches = false;
    line.GetRect().SetAnchors({0, anchor}, {1, anchor});
    line.GetRect().SetOffsets({0, anchor > 0 ? -8.f : 0.f}, {0, anchor > 0 ? 0.f : 8.f});
  };
  edge(1, Surface(Color::White.WithAlpha(0.7f)));
  edge(0, Surface(theme::Night.WithAlpha(0.5f)));
  banner.Paint(TourTone(tour, info.IsLocked || info.ShouldUnlock));
  if (info.ShouldUnlock) banner._toneToUnlock = TourTone(tour, false);

  // Positions are relative to the upper left corner.
  const auto place = [](auto& widget, float x, float y, Vector2 size) -> auto& {
    // Pin takes the middle: x 0 with a width of 460 gives 270, so the text starts at the margin of
    // 40. y is the depth of the middle, so 84 with a height of 60 reaches from 54 to 114.
    return theme::Pin(widget, {0, 1}, {kMargin + x + size.x / 2, -y}, size);
  };
  const auto words = [&](const LocalizedString& text, theme::Lettering lettering, float y, Vector2 size) {
    Localizer::ApplyLocalization(&place(theme::CreateText(ground, "", lettering.At(Align::Left)), 0, y, size),
                                 text);
  };
  theme::Lettering name = theme::Title(80);
  name.style.lineSpacing = 0.84f;
  name.style.leastScale = 0.5f;
  name.style.verticalAlign = VerticalAlign::Top;
  theme::Lettering number = theme::Caption(Tone::Player, 46);
  number.look.fill = theme::PaleGold;
  const float up = info.TrophiesOfOneCharacter ? 24 : 0;  // makes room for another text below
  words(ToUpper(info.Number), number, 84 - up, {460, 60});
  if (info.Name.Text.find(' ') != std::string::npos) name.Wrapped();  // a single word would be broken
  words(ToUpper(info.Name), name, 206 - up, {470, 180});
  if (tour.TrophiesStart > 0) {
    Image& trophies = theme::CreateLabel(ground, "trophy", FormatTrophies(tour.TrophiesStart));
    place(trophies, 0, 336, {40 + 60 + theme::CaptionOf(trophies).Measure().x, 62});
    banner._trophy = &theme::IconOf(trophies);
    // Grey until Unlock takes the material off.
    if (info.IsLocked || info.ShouldUnlock) banner._trophy->material = Grayscale();
  }
  if (info.TrophiesOfOneCharacter)
    words(Localizer::Localize("grand_tour_rules_description_1", {*info.TrophiesOfOneCharacter}),
          theme::Plain(Color::White, 28).Wrapped(), 324, {410, 110});

  const auto button = [&](const char* buttonName, const char* icon, float x, core::Event<>& clicked) {
    auto& made = theme::CreateIconButton<AnimatedButton>(ground, icon);
    made.GetObject().name = buttonName;
    theme::Pin(made, {1, 0}, {x, 84}, {96, 96});
    // The event belongs to the banner, which also owns the connection, so the captured reference
    // stays valid.
    banner.Own(made.Clicked.Add([&clicked] { clicked(); }));
  };
  if (info.HasInfo) button("Info", "info", -88, banner.InfoClicked);
  if (info.HasPreview) button("Preview", "camera", -88, banner.PreviewClicked);
  return banner;
}

// While the unlock is still to be shown, new colours only replace the stored ones, and the locked
// look stays.
void TrophyRoadBannerView::SetTone(const Tone& tone) {
  if (_toneToUnlock)
    _toneToUnlock = tone;
  else
    Paint(tone);
}

// A banner that was out of sight when new tours were celebrated takes its tour's colours here.
void TrophyRoadBannerView::SetProgressState(const TrophyRoadFrontCell& cell,
                                            const TrophyRoadPresentation& presentation) {
  TrophyRoadBaseMarkerView::SetProgressState(cell, presentation);
  if (_toneToUnlock && presentation.LastLifetimeProgressPresented) Unlock();
}

// Needs a stored tone, which both callers check first.
void TrophyRoadBannerView::Unlock() {
  Paint(*std::exchange(_toneToUnlock, std::nullopt));
  if (_trophy) _trophy->material = nullptr;
}

void TrophyRoadBannerView::Paint(const Tone& tone) {
  _ground->surface = Surface({tone.light, tone.dark, 90});
  _photo->sprite = CreateTourPhoto(tone);
}

// The speed is not used: the colours change at once, and the celebration, if one is set, follows.
// Cancelling it does not bring the locked look back, and a second call ends at once.
core::Task<> TrophyRoadBannerView::AnimateLifetimeProgressAsync(TrophyRoadAnimationSpeed,
                                                                core::CancelToken cancel) {
  if (!_toneToUnlock) co_return;
  Unlock();
  if (CelebrateUnlock) co_await CelebrateUnlock(cancel);
}

}  // namespace ui
