#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/event.h"
#include "engine/core/ref.h"
#include "match/assembly/data/player_gameplay_profile.h"

namespace core {
class Tween;
}
namespace render {
class Camera;
}
namespace ui {
class Image;
class RectTransform;
class Text;
namespace theme {
struct Tone;
}
}  // namespace ui

namespace presentation {

class FootballGoalBannerView;
struct ShownChampion;

// Colours the plate behind a player's score, and the player's name on it.
void DressPlate(ui::Image& plate, ui::Text& name, const ui::theme::Tone& tone);

// After a point: both players across the screen, and the score as it changes.
class GameplayScoreChangeView : public core::Behaviour {
 public:
  static GameplayScoreChangeView& Create(core::Transform& parent);
  // `Above` is the distance from the screen's middle up to the view's middle. The view extends up and down by
  // `Reach` from there.
  static constexpr float Above = 260, Reach = 200;

  core::Event<> ScoreShown, ScoreChangeEnded;
  bool HoldsScoreBack() const { return _isScoreNew; }

  // `intermission` is the pause between points, in seconds. The view shows for about twice as
  // long.
  void Setup(const std::string& playerName, const std::string& opponentName, float intermission);
  void SetupCharacters(const ShownChampion& player, const ShownChampion& opponent);
  using Club = std::optional<match::ClubNameAndBadge>;
  // Without a club, the view says that the player has none. A club with an empty name shows nothing.
  void SetupClubInfo(const Club& player, const Club& opponent);
  void SwapPlayersColors(bool swapped);  // as in GameplayScoresView
  // This camera's picture is blurred while the score shows.
  void SetGameplayCamera(render::Camera& camera);
  void SetPlayerScored(const std::string& homeScore, const std::string& visitorScore,
                       bool isFootballGoal = false) {
    Play(0, homeScore, visitorScore, isFootballGoal);
  }
  void SetOpponentScored(const std::string& homeScore, const std::string& visitorScore,
                         bool isFootballGoal = false) {
    Play(1, homeScore, visitorScore, isFootballGoal);
  }
  void Hide();

  // Where the players' bubbles belong.
  ui::RectTransform& PlayerRectTransform() const { return *_sides[0].speaker; }
  ui::RectTransform& OpponentRectTransform() const { return *_sides[1].speaker; }

 private:
  struct Side {
    core::Ref<ui::RectTransform> plate, speaker;
    core::Ref<ui::Image> portrait, legendBackground;
    core::Ref<ui::Text> name, score;
  };
  Side CreateSide(bool isVisitor);
  void SetupCharacter(size_t side, const ShownChampion& champion);
  void Play(size_t winner, const std::string& homeScore, const std::string& visitorScore,
            bool isFootballGoal);
  void Blur(float strength) const;
  void Show(size_t winner, float time);
  void UpdateScore();
  void End();

  std::array<Side, 2> _sides;  // home, visitor
  std::array<std::string, 2> _scores{"0", "0"};
  core::Ref<core::Tween> _animation;
  core::Ref<render::Camera> _gameplayCamera;
  core::Ref<FootballGoalBannerView> _goalBanner;
  float _speed = 1;
  bool _isScoreNew = false;
};

}  // namespace presentation
