#include "ui/screens/trophyroad/progress_bar.h"

#include "engine/core/time.h"
#include "engine/ui/painter.h"
#include "engine/ui/visual.h"
#include "foundation/client/haptic_service.h"
#include "ui/screens/trophyroad/road_style.h"

namespace ui {

using core::Color;
using theme::Rgb;

namespace {

constexpr float kFlash = 0.2f;  // seconds
constexpr Color kIncrease = Color::White, kDecrease = Rgb(0xFF5D5D);

float FillOf(const Image& layer) { return layer.GetRect().AnchorMax().y; }
void SetFill(Image& layer, float share) { layer.GetRect().SetAnchors({0, 0}, {1, core::Clamp(share, 0, 1)}); }

core::Tween& TweenFill(Image& layer, float to, float seconds) {
  return core::Tween::Run(layer, seconds, [&layer, from = FillOf(layer), to](float progress) {
    SetFill(layer, core::LerpUnclamped(from, to, progress));
  });
}

// Fades the overlay in, and out again once all other animations have ended.
void AddFlash(core::Sequence& sequence, Image& overlay, float seconds, float speed) {
  overlay.GetObject().SetActive(true);
  overlay.color.a = 0;
  sequence.Insert(0, core::TweenTo(overlay, overlay.color.a, 0.8f, kFlash / speed));
  sequence.Insert(std::max(seconds, kFlash / speed),
                  core::TweenTo(overlay, overlay.color.a, 0, kFlash / speed));
  sequence.Call([&overlay] { overlay.GetObject().SetActive(false); });
}

}  // namespace

// Sparks that fly out from the middle once.
class RecordSparks final : public Visual {
 public:
  CLONEABLE(RecordSparks)
  static RecordSparks& Create(theme::Parent parent) {
    RectTransform& rect = RectTransform::Create("RecordParticles", &parent.transform);
    theme::Pin(rect.GetObject().Add<RecordSparks>(), {0.5f, 1}, {}, {700, 700}).takesTouches = false;
    rect.GetObject().SetActive(false);
    return *rect.GetObject().Get<RecordSparks>();
  }

  void Play() {
    _elapsed = 0;
    GetObject().SetActive(true);
  }

 protected:
  void Update() override {
    _elapsed += core::Time::Delta();
    if (_elapsed > kSeconds) GetObject().SetActive(false);
  }
  void Paint(Painter& painter) override {
    constexpr std::array colors{Rgb(0xFFE27A), Color::White, Rgb(0xFFB02E)};
    const float way = _elapsed / kSeconds, out = 1 - (1 - way) * (1 - way);
    for (int i = 0; i < 36; ++i) {
      const auto any = [i](float by) { return std::fmod(float(i + 1) * by, 1.f); };
      const float angle = 360 * core::kDegreesToRadians * any(0.6180f), far = 110 + 240 * any(0.7549f);
      const core::Vector2 at = Area().Center() +
                               core::Vector2{std::cos(angle), std::sin(angle)} * (far * out) -
                               core::Vector2{0, 130 * way * way};
      const float size = (14 + 18 * any(0.5698f)) * (1 - 0.6f * way);
      const core::Vector2 up{0, size}, aside{size, 0};
      const Color seen = colors[size_t(i) % colors.size()].WithAlpha(1 - way * way);
      painter.Draw(
          Quad{.corners = {at - up, at + aside, at - aside, at + up}, .colors = {seen, seen, seen, seen}});
    }
  }

 private:
  static constexpr float kSeconds = 1.1f;
  float _elapsed = 0;
};

TrophyRoadProgressBarView& TrophyRoadProgressBarView::Create(core::Transform& cell) {
  Image& track = theme::CreatePanel(cell, {}, Surface(theme::Night.WithAlpha(0.8f)));
  track.GetObject().name = "ProgressBar";
  track.takesTouches = false;
  track.GetRect().SetAnchors({0, 0}, {0, 1});
  track.GetRect().SetOffsets({306, 0}, {362, 0});
  auto& bar = track.GetObject().Add<TrophyRoadProgressBarView>();
  bar._track = &track;
  RectTransform& inside = RectTransform::Create("Inside", &track.GetTransform());
  inside.Fill(8, 0, 8, 0);
  const auto layer = [&](core::Transform& parent, const Surface& surface) {
    Image& image = theme::CreatePanel(parent, {}, surface);
    image.takesTouches = false;
    image.GetRect().Fill();
    return &image;
  };
  bar._lifetimeProgressBar = layer(inside, Surface(Rgb(0xFFF08A, 0.35f)));
  bar._progressBar = layer(inside, Surface({Rgb(0xFFF08A), Rgb(0xF0A800), 90}));
  bar._progressOverlay = layer(bar._progressBar->GetTransform(), Surface(kIncrease));
  bar._recordOverlay =
      layer(bar._lifetimeProgressBar->GetTransform(), Surface(Rgb(0xFFE27A)).Glow(30, Rgb(0xFFE27A)));
  bar._recordParticles = &RecordSparks::Create(*bar._lifetimeProgressBar);
  for (const auto& overlay : {bar._progressOverlay, bar._recordOverlay})
    overlay->GetObject().SetActive(false);
  return bar;
}

void TrophyRoadProgressBarView::SetProgress(float progress, float lifetimeProgress) {
  const bool isEnd = progress < 0 && lifetimeProgress < 0;
  _track->SetFill(isEnd ? Fill(theme::Night.WithAlpha(0), theme::Night.WithAlpha(0.8f))
                        : Fill(theme::Night.WithAlpha(0.8f)));
  SetFill(*_progressBar, progress);
  SetFill(*_lifetimeProgressBar, lifetimeProgress);
  _lifetimeProgressBar->GetObject().SetActive(lifetimeProgress > progress);
}

core::Task<> TrophyRoadProgressBarView::AnimateProgressBarAsync(float progress, float lifetimeProgress,
                                                                TrophyRoadAnimationSpeed speed,
                                                                core::CancelToken cancel) {
  const float last = FillOf(*_progressBar);
  const float seconds = speed.Scale(std::abs(progress - last));  // one second for the whole bar
  const bool rises = progress > last;
  if (rises) {
    foundation::HapticService::PlayTrophyProgress(seconds);
  } else {
    SetFill(*_lifetimeProgressBar, lifetimeProgress);
    _lifetimeProgressBar->GetObject().SetActive(true);
  }
  _progressOverlay->surface = Surface(rises ? kIncrease : kDecrease);
  core::Sequence& sequence = core::Sequence::Create(*this);
  sequence.Append(TweenFill(*_progressBar, progress, seconds).Eased(core::Ease::Linear));
  AddFlash(sequence, *_progressOverlay, seconds, speed.Multiplier);
  co_await EndOf(&sequence, std::move(cancel));
}

core::Task<> TrophyRoadProgressBarView::AnimateLifetimeProgressBarAsync(float lifetimeProgress, bool isRecord,
                                                                        TrophyRoadAnimationSpeed speed,
                                                                        core::CancelToken cancel) {
  const float seconds = speed.Scale(1);
  _lifetimeProgressBar->GetObject().SetActive(true);
  core::Sequence& sequence = core::Sequence::Create(*this);
  sequence.Append(TweenFill(*_lifetimeProgressBar, lifetimeProgress, seconds).Eased(core::Ease::InOutQuint));
  if (isRecord) {
    AddFlash(sequence, *_recordOverlay, seconds, speed.Multiplier);
    sequence.Call([particles = _recordParticles] { particles->Play(); });
  }
  co_await EndOf(&sequence, std::move(cancel));
}

}  // namespace ui
