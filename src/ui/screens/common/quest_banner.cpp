/*
 * Builds the quest progress banner in code and plays it as one sequence: slide in, let the bar
 * grow, celebrate a reached target, slide out, destroy itself. Setup stores the progress and shows
 * the old score; after that, Show has to start the movement. If Setup comes while a sequence runs,
 * it calls Show itself, and the bar counts on from _shownScore, which ShowScore updates at each
 * step. The handler's factory at the end creates such banners on demand.
 */
#include "ui/screens/common/quest_banner.h"

#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/common/quest_texts.h"
#include "ui/sound/metagame_audio_collection.h"
#include "ui/theme/widgets.h"

namespace ui {

namespace {
constexpr core::Vector2 kSize{925, 190};
constexpr float kAside = -60;  // leaves room for the close button of tall popups
constexpr float kSlideSeconds = 1, kFillSeconds = 0.5f, kStaySeconds = 1.9f, kShortStaySeconds = 1;
constexpr float kHidden = kSize.y;  // above the screen's edge
constexpr float kHeader = 190;      // keeps the header buttons of screens visible
}  // namespace

// Builds the widgets on a canvas of their own and leaves it inactive, so nothing is seen before
// Show. The panel and the tile take no touches, so that they don't block the screen below.
QuestProgressNotificationView& QuestProgressNotificationView::Create(const Services& services) {
  ui::Canvas& canvas = ui::Canvas::Create("QuestProgressNotificationView");
  auto& view = canvas.GetObject().Add<QuestProgressNotificationView>();
  view._services = services;
  MirrorForLanguage(canvas);
  Image& panel = theme::CreatePanel(canvas, {}, theme::Row);
  panel.takesTouches = false;
  view._notification = &theme::Pin(panel, {0.5f, 1}, {kAside, kHidden}, kSize);

  Image& tile = theme::CreatePanel(panel, {}, Surface(theme::Tone::Violet.Fill(), 26));
  theme::Pin(tile, {0, 0.5f}, {98, 0}, {142, 142});
  tile.takesTouches = false;
  // Cuts the rays, which are 250 wide, to the tile of 142.
  tile.GetObject().Add<RectMask>();
  view._questComplete = &theme::CreateIcon(tile, "rays", 250);
  theme::CreateIcon(tile, "star", 108);

  // The insets count from the panel's sides. At a width of 925, the name spans 200 to 705 and the
  // gain 710 to 885, so the two don't overlap.
  const auto line = [&](const theme::Lettering& lettering, float left, float right) {
    Text& text = theme::CreateText(panel, "", lettering);
    text.GetRect().SetAnchors({0, 1}, {1, 1});
    text.GetRect().SetOffsets({left, -92}, {-right, -22});
    return &text;
  };
  view._notificationText = line(theme::Strong(theme::Ink, 48).At(Align::Left), 200, 220);
  view._questProgress = line(theme::Strong(theme::GainInk, 48).At(Align::Right), 710, 40);
  Bar& bar = theme::CreateProgressBar(panel);
  bar.GetRect().SetAnchors({0, 0}, {1, 0});
  bar.GetRect().SetOffsets({200, 30}, {-40, 86});
  view._progressBar = &bar;
  view._score = &theme::CreateText(bar, "", theme::Caption(theme::Tone::Player, 38));
  view._questProgress->GetObject().name = "Gain";
  view._score->GetObject().name = "Score";
  canvas.GetObject().SetActive(false);
  return view;
}

// The progress is stored first, as ShowScore and Show read it. The rays are hidden because a
// banner that is still up may just have celebrated another quest.
void QuestProgressNotificationView::Setup(const metagame::QuestProgressInfo& progress) {
  _progressInfo = progress;
  _questComplete->GetObject().SetActive(false);
  Localizer::ApplyLocalization(_notificationText.Get(), QuestName(*progress.Quest, _services));
  _questProgress->SetText("+" + std::to_string(progress.DiffScore()));
  if (_sequence) return Show(true);  // counts on from the score that the banner shows now
  ShowScore(float(progress.OldScore));
}

// The sound needs a running sequence and a new whole number: 3.2 to 3.8 is silent, 3.8 to 4.1 is
// not. The first score from Setup is therefore silent.
void QuestProgressNotificationView::ShowScore(float score) {
  const auto& audio = _services->MetagameAudio;
  if (_sequence && int32_t(score) != int32_t(_shownScore)) audio->PlayBattlePassToastProgress();
  _shownScore = score;
  const int32_t target = _progressInfo.Quest->TargetScore;
  // A target of 0 fills the bar instead of dividing by zero. 15 of 20 gives 0.75, and scores above
  // the target stay at 1.
  _progressBar->value = target > 0 ? std::clamp(score / float(target), 0.f, 1.f) : 1;
  _score->SetText(std::to_string(int32_t(score)) + "/" + std::to_string(target));
}

// The present height is read as the start, so an interrupted banner moves on from where it is.
core::Tween& QuestProgressNotificationView::Slide(float offset) {
  return core::TweenTo<float>(
      *this, [panel = _notification] { return panel->GetRect().Offset().y; },
      [panel = _notification](float y) {
        panel->GetRect().SetOffset({kAside, y});
      },
      offset, kSlideSeconds);
}

void QuestProgressNotificationView::Show(bool briefly) {
  GetObject().SetActive(true);
  // Otherwise the former sequence would go on moving the same panel and bar.
  if (_sequence) _sequence->Kill();
  const float stay = briefly ? kShortStaySeconds : kStaySeconds;
  // The strip above the safe area. If it is 40 high, the panel's centre stops at -40 - 190 - 95 =
  // -325.
  const float covered = ui::Canvas::ScreenSize().y / 2 - ui::Canvas::SafeArea().YMax();
  const auto slides = [this] { _services->MetagameAudio->PlayBattlePassToastInOut(); };
  // Copied, because ShowScore changes _shownScore while the bar grows, which would shift the start
  // at every step.
  const float from = _shownScore, to = float(_progressInfo.NewScore());
  // The stay is split around the growth: 0.285 s before and 1.615 s after it. With both slides
  // this makes 4.4 s, or 3.5 s if brief.
  _sequence =
      &core::Sequence::Create(*this)
           .Call(slides)
           .Append(Slide(-covered - kHeader - kSize.y / 2).Eased(core::Ease::OutBack, 0.8f))
           .Wait(0.15 * stay)
           .Append(core::Tween::Run(*this, kFillSeconds,
                                    [=, this](float progress) { ShowScore(core::Lerp(from, to, progress)); }))
           .Call([this] { Celebrate(); })
           .Wait(0.85 * stay)
           .Call(slides)
           .Append(Slide(kHidden).Eased(core::Ease::InQuad))
           .OnEnd([this] { Destroy(); });
}

// Called when the bar has finished growing. A quest at 7 of 10 returns at once, one at 10 of 10
// gets the sound and the rays.
void QuestProgressNotificationView::Celebrate() {
  if (_progressInfo.NewScore() != _progressInfo.Quest->TargetScore) return;
  _services->MetagameAudio->PlayBattlePassToastComplete();
  _questComplete->GetObject().SetActive(true);
  core::Transform& rays = _questComplete->GetTransform();
  rays.SetLocalScale({});
  core::TweenLocalScale(rays, core::Vector3::One, 0.35f).Eased(core::Ease::OutBack);
  core::Tween::Run(*_questComplete, 4, [&rays](float progress) {
    rays.SetLocalRotation(core::Quaternion::Euler(0, 0, -90 * progress));
  }).Eased(core::Ease::Linear);
}

// The lambda copies the services, since the handler calls it after this function has returned.
std::shared_ptr<NotificationBannerHandler> CreateNotificationBannerHandler(const Services& services) {
  return core::Make<NotificationBannerHandler>(
      services->Caches->QuestsCache, services->Caches->BagCache, &services->Wireframe->Window(),
      [services]() -> QuestBannerView& { return QuestProgressNotificationView::Create(services); });
}

}  // namespace ui
