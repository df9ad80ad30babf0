/*
 * Covers the game with a video and a countdown, then reports that the ad was closed. Show builds
 * the canvas and hands the time and callback to the component, whose Update keeps the game paused,
 * counts down and finally calls Close and destroys the object.
 */
#include "liveops/fake_ad_screen.h"

#include "engine/core/application.h"
#include "engine/core/folders.h"
#include "engine/core/time.h"
#include "engine/ui/canvas.h"
#include "engine/video/video_player.h"
#include "ui/theme/widgets.h"

namespace liveops {

void FakeAdScreen::Show(double seconds, std::function<void()> onClosed) {
  constexpr float overAllOfTheGame = 50000;
  ui::Canvas& canvas = ui::Canvas::Create("FakeAdScreen", overAllOfTheGame);
  ui::theme::CreateBackground(canvas).takesTouches = true;
  constexpr float left = 70, bottom = 70, right = 70, top = 330;
  ui::Image& picture = ui::theme::CreateIcon(canvas, "");
  picture.GetRect().Fill(left, bottom, right, top);
  picture.surface.Round(40);
  picture.SetEnabled(false);
  auto& clip = picture.GetObject().Add<video::VideoPlayer>();
  auto& cover = canvas.GetObject().Add<FakeAdScreen>();
  // Subscribed before Prepare, so the event can't be missed. The picture stays hidden until then,
  // because the texture needs the video's size.
  cover._playing = clip.PrepareCompleted.Add([&picture](video::VideoPlayer& player) {
    player.texture = std::make_shared<render::Texture>(player.Width(), player.Height());
    picture.texture = player.texture;
    picture.SetEnabled(true);
    player.Play();
  });
  clip.source = core::Folders::Content() / "videos" / "rally.mp4";
  clip.Prepare();

  // Beside the clip, not on it: the clip shows a match, whose score players mustn't take for their own.
  ui::theme::Pin(ui::theme::CreateText(canvas, "COURTFALL", ui::theme::GoldTitle(120)), {0.5f, 1},
                 {-60, -200}, {800, 180});
  ui::Image& badge = ui::theme::CreatePanel(canvas, {}, ui::theme::Chip);
  ui::theme::Pin(badge, {1, 1}, {-135, -200}, {130, 130});
  cover._countdown = &ui::theme::CreateText(badge, "", ui::theme::Number(64));
  cover._left = seconds;
  cover._onClosed = std::move(onClosed);
}

void FakeAdScreen::Update() {
  core::Application::SetPaused(true);  // showing a hidden window again ends the pause
  // Unscaled time, since the countdown must go on while the game is paused.
  _left -= core::Time::UnscaledDelta();
  // Rounds up, so 4.2 seconds show as 5, and 0 appears only when the time is over.
  _countdown->SetText(std::to_string(int(std::ceil(std::max(_left, 0.0)))));
  if (_left > 0) return;
  Close();
  GetObject().Destroy();
}

void FakeAdScreen::Close() {
  // Taking the callback out first makes further calls do nothing. The pause ends before the
  // callback runs, unless the application is quitting.
  const auto closed = std::exchange(_onClosed, nullptr);
  if (!closed) return;
  if (!core::Application::IsQuitting()) core::Application::SetPaused(false);
  closed();
}

}  // namespace liveops
