#include "presentation/endmatch/result_view.h"

#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/ui/canvas.h"
#include "presentation/endmatch/result_parts.h"
#include "presentation/hud/messages/capitals.h"
#include "ui/kit/animated_button.h"
#include "ui/theme/widgets.h"

namespace presentation {

namespace theme = ui::theme;

namespace {

// Places a widget at a distance from the middle of the screen's lower edge.
template <class T>
T& From(T& widget, float away, core::Vector2 size) {
  return theme::Pin(widget, {0.5f, 0}, {0, away}, size);
}

}  // namespace

ResultView& ResultView::Create(bool isWon, const Player& player, const Player& opponent) {
  constexpr float depth = 6;
  auto& view = ui::Canvas::Create("ResultView", depth).GetObject().Add<ResultView>();
  result::CreateShade(view);
  view._title = &result::CreateTitle(view, isWon);
  ui::Image& plate = From(result::CreatePlate(view), 690, result::PlateSize);
  const auto add = [&plate](const Player& one, bool isOpponent) -> ui::Image& {
    result::AddName(plate, one.Name, isOpponent);
    result::AddScore(plate, one.Score, isOpponent);
    return result::AddPortrait(plate, one.Champion, isOpponent);
  };
  ui::Image &own = add(player, false), &others = add(opponent, true);
  result::AddDash(plate);
  result::AddCrown(isWon ? own : others, !isWon);
  view._plate = &plate;

  const auto button = [&view](const char* name, const ui::LocalizedString& text,
                              const theme::ButtonStyle& style,
                              ui::ButtonSoundType sound) -> ui::AnimatedButton& {
    auto& made = theme::CreateButton<ui::AnimatedButton>(view, "", style);
    ui::Localizer::ApplyLocalization(&theme::CaptionOf(made), text);
    made.GetObject().name = name;
    made.SoundType = sound;
    return made;
  };
  const auto half = [&](const char* name, const char* key, ui::ButtonSoundType sound, float side) {
    ui::AnimatedButton& made = button(name, InCapitals(key), theme::ButtonStyle::Blue, sound);
    const core::Vector2 size{(result::PlateSize.x - 25) / 2, theme::ButtonHeight};
    From(made, 212, size);
    theme::RectOf(made).SetOffset({side * (result::PlateSize.x - size.x) / 2, 212});
    return &made;
  };
  using Sound = ui::ButtonSoundType;
  view._playAgain =
      &From(button("PlayAgain", InCapitals("match_play_again"), theme::ButtonStyle::Green, Sound::Play), 406,
            {1045, 176});
  view._leave = half("Leave", "match_leave", Sound::Back, -1);
  view._swipeSettings = half("SwipeSettings", "settings_swipe_label", Sound::Confirm, 1);
  view._playAgain->Clicked.Add<&ResultView::PlayAgainClicked>(&view);
  view._leave->Clicked.Add<&ResultView::LeaveClicked>(&view);
  view._swipeSettings->Clicked.Add<&ResultView::SwipeSettingsClicked>(&view);
  return view;
}

void ResultView::HideSwipeSettings() {
  _swipeSettings->GetObject().SetActive(false);
  From(*_leave, 212, {result::PlateSize.x, theme::ButtonHeight});
}

void ResultView::MakeRoomForChat() {
  constexpr float gap = 24;
  const float narrower = ChatSize.x + gap;
  From(*_playAgain, ChatPlace.y, {1045 - narrower, ChatSize.y});
  theme::RectOf(*_playAgain).SetOffset({-narrower / 2, ChatPlace.y});
}

void ResultView::OfferToWatchAgain() {
  ui::Localizer::ApplyLocalization(&theme::CaptionOf(*_playAgain), "match_watch_again");
}

void ResultView::Enter() {
  _title->GetTransform().SetLocalScale({0.4f, 0.4f, 1});
  core::TweenLocalScale(_title->GetTransform(), core::Vector3::One, 0.5f).Eased(core::Ease::OutBack);
  const auto rise = [](core::Behaviour& widget, float delay) {
    constexpr float below = 900, seconds = 0.45f;
    ui::RectTransform& rect = theme::RectOf(widget);
    const core::Vector2 there = rect.Offset();
    rect.SetOffset(there - core::Vector2{0, below});
    core::Tween::Run(rect, seconds,
                     [&rect, there](float way) {
                       rect.SetOffset(there - core::Vector2{0, below * (1 - way)});
                     })
        .Eased(core::Ease::OutBack, 0.8f)
        .Delayed(delay);
  };
  rise(*_plate, 0.1f);
  rise(*_playAgain, 0.25f);
  rise(*_leave, 0.35f);
  rise(*_swipeSettings, 0.35f);
}

ResultViewController::ResultViewController(bool isWon, const ResultView::Player& player,
                                           const ResultView::Player& opponent)
    : ViewControllerImplementation(ResultView::Create(isWon, player, opponent)) {
  TView().PlayAgainClicked.Add<&ResultViewController::PlayAgain>(this);
  TView().LeaveClicked.Add<&ResultViewController::Left>(this);
  TView().SwipeSettingsClicked.Add<&ResultViewController::SwipeSettings>(this);
}

}  // namespace presentation
