/*
 * Celebrates an unlocked tour on a canvas of its own, and previews a tour in the home scene. The
 * celebration collects its moving parts while Create builds them, and PlayMotionAsync then
 * animates them. The presenter loads the tour, shows its arena, plays a timed cinematic, marks the
 * tour as seen and hides the arena again. It waits through Ended and checks the result afterwards,
 * so that a failed load or a cancel still reaches the steps that restore the state.
 */
#include "ui/screens/trophyroad/tour_preview.h"

#include "assets/factories/tour_assets.h"
#include "engine/core/delay.h"
#include "engine/ui/canvas.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/player/lifetime_events.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/tour_loader.h"
#include "ui/screens/trophyroad/road_style.h"
#include "ui/screens/trophyroad/trophy_road.h"

namespace ui {

using core::Color;

// The celebration

TrophyRoadTourUnlockView& TrophyRoadTourUnlockView::Create(const TrophyRoadTour& tour,
                                                           const LocalizedString& number,
                                                           const LocalizedString& name) {
  auto& view = Canvas::Create("TrophyRoadTourUnlockView").GetObject().Add<TrophyRoadTourUnlockView>();
  const theme::Tone tone = TourTone(tour, false);
  Image& ground = CreateTourGround(view, Surface({tone.light, core::Lerp(tone.dark, theme::Night, 0.4f)}));
  // The order of these calls is the order in which the parts appear. The rays and the scene don't
  // pass through here, so they are there from the start.
  const auto add = [&](auto& widget, float y, core::Vector2 size) -> auto& {
    view._parts.push_back(&theme::Place(widget, {0, y}, size).GetObject());
    return widget;
  };
  theme::Place(theme::CreateIcon(ground, "rays"), {0, 600}, {1800, 1800}).color.a = 0.35f;
  CreateTourScene(ground, tone, -160);
  SetTourLogo(add(CreateTourLogo(ground, 460), 600, {460, 460}), tour, false);
  Localizer::ApplyLocalization(&add(theme::CreateText(ground, "", theme::GoldTitle(90)), 285, {1000, 130}),
                               ToUpper(number));
  Localizer::ApplyLocalization(
      &add(theme::CreateText(ground, "", theme::Title(130).Wrapped()), 105, {1000, 260}), ToUpper(name));
  std::string trophies = std::to_string(tour.TrophiesStart);
  if (tour.TrophiesEnd > tour.TrophiesStart) trophies += " – " + std::to_string(tour.TrophiesEnd);
  add(theme::CreateLabel(ground, "trophy", trophies), -85, {420, 80});
  return view;
}

core::Task<> TrophyRoadTourUnlockView::PlayMotionAsync(core::CancelToken cancel) {
  core::Sequence& motion = core::Sequence::Create(*this);
  for (size_t i = 0; i < _parts.size(); ++i) {
    core::Transform& part = _parts[i]->GetTransform();
    // Scale 0 hides the part until its tween begins. The four parts start at 0.15, 0.35, 0.55 and
    // 0.75, and the last one is done at 1.25.
    part.SetLocalScale({});
    motion.Insert(0.15 + 0.2 * double(i),
                  core::TweenLocalScale(part, core::Vector3::One, 0.5f).Eased(core::Ease::OutBack));
  }
  motion.Wait(1.4);
  co_await EndOf(&motion, std::move(cancel));
}

// The preview

TrophyRoadTourPreviewPresenter::TrophyRoadTourPreviewPresenter(const Services& services,
                                                               std::shared_ptr<ITrophyRoadHome> home,
                                                               ViewController& road, TrophyRoadMainView& view)
    : _services(services), _home(std::move(home)), _road(&road), _view(&view) {}

core::Task<> TrophyRoadTourPreviewPresenter::PresentTourPreview(std::string tourId,
                                                                core::CancelToken cancel) {
  // The flag is read and set in one step, so a second call during a preview returns at once.
  // Without a home the flag isn't touched.
  if (!_home || std::exchange(_isPresenting, true)) co_return;
  const core::Task<bool> loading =
      LoadTour(_road, _services, *_services->TourAssets, tourId, TourDownloadReason::Preview);
  co_await loading.Ended();
  if (loading.HasSucceeded() && loading.Get() && !cancel.IsCancelled()) {
    const core::Task<bool> showing = _home->ShowArena(tourId);
    co_await showing.Ended();
    if (showing.HasSucceeded() && showing.Get() && !cancel.IsCancelled()) {
      co_await PlayCinematic(tourId, cancel);
      // Also reached after a skip, which ends only the cinematic, so a skipped preview counts as
      // seen.
      TourUnlockMemory(std::make_shared<metagame::MetagameLifetimeEvents>(
                           [player = _services->Caches->PlayerCache] { return player->PublicId(); }),
                       tourId)
          .MarkLastSeen(tourId);
    }
    _home->HideArena();
  }
  _isPresenting = false;
  // Thrown last, once the arena is hidden and the flag is cleared, so that a cancelled preview
  // doesn't block the next one.
  cancel.ThrowIfCancelled();
}

core::Task<> TrophyRoadTourPreviewPresenter::PlayCinematic(std::string tourId, core::CancelToken cancel) {
  // Ends the delay for a skip as well as for the caller's cancel, while a skip leaves cancel
  // itself untouched.
  core::CancelSource skipping{cancel};
  // The handler refers to skipping, so the connection is declared after it and destroyed before
  // it.
  const core::Connection skip = _view->SkipClicked.Add([&] { skipping.Cancel(); });
  _view->ShowPreview(Localizer::Localize(_services->TourAssets->GetTourAssetsById(tourId)->LocalizationKey));
  const core::Task<> time = core::Delay(PreviewTime, skipping.Token());
  co_await time.Ended();
  // Checked again because the view may have gone during the wait.
  if (_view) _view->HidePreview();
}

}  // namespace ui
