/*
 * Gives the court lesson a screen to speak and draw on, behind the interface that the lesson
 * knows. The object is made before its match, because the match is built with a lesson that
 * already holds it; AttachTo later connects it to the match's view and camera. Until then its
 * references are null.
 */
#pragma once

#include "modes/tutorial/lesson_screen.h"
#include "ui/framework/client_services.h"

namespace core {
class SceneObject;
}
namespace modes {
class ScoreMarkersView;
class TutorialGameplayCamera;
}  // namespace modes

namespace ui {

class AnimatedButton;
struct BallMachineMatch;
class StoryboardPresenter;
class SwipingHand;
class Text;
class ViewController;

// The first lesson's screen.
class LessonScreen final : public core::Object, public modes::ILessonScreen {
 public:
  explicit LessonScreen(const Services& services) : _services(services) {}
  void AttachTo(const BallMachineMatch& match);  // call before the match begins

  std::optional<core::Vector3> Place() const;  // the place that the screen points at

  core::Task<> Welcome(std::function<void()> welcomed, std::function<void()> explained) override;
  core::Task<> Say(std::string_view text) override;
  core::Task<> FadeOut() override;
  core::Task<> FadeIn() override;
  core::Task<> Congratulate() override;
  void ShowHowToSwipe(bool isShown) override;
  void ShowGoal(std::string_view text, int32_t goal) override;
  void ShowScore(int32_t score) override;
  void RateSwipe(bool isFast) override;
  void PointAt(core::Vector3 place, std::string_view text) override;
  void StopPointing() override;
  void LookFrom(core::Vector3 position, core::Vector3 eulerAngles) override;
  void ResetCamera() override;

 private:
  // Begins a new storyboard on _screen, so it needs AttachTo first.
  StoryboardPresenter& Story() const;

  const Services _services;
  core::Ref<ViewController> _screen;
  core::Ref<modes::TutorialGameplayCamera> _camera;
  core::Ref<modes::ScoreMarkersView> _markers;
  core::Ref<SwipingHand> _howToSwipe;
  core::Ref<AnimatedButton> _recover;  // leads to an earlier account; null if that isn't offered
  core::Ref<Text> _rating;
  // Both are active only while the screen points at a place, and Place() reads its answer from
  // _place.
  core::Ref<core::SceneObject> _place, _hand;
  // Stories that a later call must reach: StopPointing stops _hint, and FadeIn continues
  // _darkness.
  core::Ref<StoryboardPresenter> _hint, _darkness;
};

}  // namespace ui
