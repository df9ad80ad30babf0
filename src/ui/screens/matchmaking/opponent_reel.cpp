#include "ui/screens/matchmaking/opponent_reel.h"

#include "engine/core/shared_random.h"
#include "engine/core/time.h"
#include "engine/core/tween.h"

namespace ui {

OpponentReel& OpponentReel::Create(theme::Parent parent) {
  RectTransform& place = RectTransform::Create("OpponentReel", &parent.transform);
  place.SetSize(Size);
  auto& reel = place.GetObject().Add<OpponentReel>();
  for (Portrait& portrait : reel._portraits) portrait.Picture = &CharacterPicture::Create(place, Size, Whole);
  reel._portraits[0].Height = Center;
  reel._portraits[1].Height = Top;
  for (const Portrait& portrait : reel._portraits) reel.Place(portrait);
  return reel;
}

void OpponentReel::SetPool(std::vector<assets::Look> pool) {
  _pool = std::move(pool);
  _next = 0;
  for (Portrait& portrait : _portraits) ShowNext(portrait);
}

void OpponentReel::Show(const assets::Look& opponent) {
  _isRunning = false;
  for (Portrait& portrait : _portraits) portrait.Picture->GetObject().SetActive(portrait.Height == Center);
  _portraits[0].Picture->Setup(opponent);
  RectTransform& place = theme::RectOf(*_portraits[0].Picture);
  place.MovePivot({0.5f, 1});
  place.SetLocalScale(core::Vector3::One * 1.25f);
}

void OpponentReel::Stop(const assets::Look& opponent) { _opponent = opponent; }

void OpponentReel::ShowNext(Portrait& portrait) {
  if (_opponent) {
    portrait.Picture->Setup(*_opponent);
    return;
  }
  if (_pool.empty()) return;
  if (_next == 0)  // shuffles before each round
    for (size_t i = _pool.size(); i > 1; --i)
      std::swap(_pool[i - 1], _pool[size_t(core::SharedRandom::Range(0, int32_t(i)))]);
  portrait.Picture->Setup(_pool[_next]);
  _next = (_next + 1) % _pool.size();
}

void OpponentReel::Place(const Portrait& portrait) {
  theme::RectOf(*portrait.Picture).SetOffset({0, portrait.Height - Center});
}

void OpponentReel::Update() {
  constexpr float speed = 1280;  // a new face each 0.6 seconds
  // Limits the step after a slow frame, so that no face jumps past while it is still loading. For the
  // opponent the limit is looser, since the player must not be kept waiting.
  const float longestStep = _opponent ? 1 / 8.f : 1 / 15.f;
  if (!_isRunning) return;
  const float way = std::min(core::Time::UnscaledDelta(), longestStep) * speed;
  Portrait* winner = nullptr;
  for (Portrait& portrait : _portraits) {
    if (portrait.Height > 0) {
      portrait.Height -= way;
    } else {
      portrait.Height += Top - way;
      const bool isOpponent = _opponent.has_value();
      ShowNext(portrait);
      if (isOpponent && !winner) winner = &portrait;
    }
    Place(portrait);
  }
  if (winner) Land(*winner);
}

void OpponentReel::Land(Portrait& winner) {
  constexpr float seconds = 0.5f;
  _isRunning = false;
  for (Portrait& portrait : _portraits) {
    const bool wins = &portrait == &winner;
    core::Tween& move =
        core::TweenTo(*this, portrait.Height, wins ? Center : 0, seconds).OnStep([this, &portrait] {
          Place(portrait);
        });
    if (wins)
      move.OnEnd([this] { Landed(); });
    else
      move.OnEnd([&portrait] { portrait.Picture->GetObject().SetActive(false); });
  }
}

}  // namespace ui
