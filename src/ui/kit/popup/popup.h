#pragma once

#include "engine/core/completion.h"
#include "engine/core/scene_object.h"
#include "engine/core/task.h"
#include "engine/ui/canvas.h"
#include "ui/framework/view_controller.h"
#include "ui/sound/button_sound_player.h"
#include "ui/theme/lettering.h"

namespace ui {

class AnimatedButton;
class FxActionPlayer;
class Group;
class Text;
struct LocalizedString;

// What all popups look like: a darkened screen, a panel with a title, a close button on its corner. A popup
// adds its own widgets to the panel:
//
//   GiftPopupView& view = PopupView::Create<GiftPopupView>("GiftPopupView", "gift_title");
//   view.AddText("gift_description");
//   view.AddButton("Open", "gift_open", view.OpenClicked, theme::ButtonStyle::Green);
class PopupView : public CanvasView {
 public:
  ~PopupView() override;
  static constexpr float HeaderHeight = 162;

  core::Event<> CloseClicked;

  // With `height` 0, the panel stacks its widgets and is as high as they need. Without a title it has no
  // header.
  template <std::derived_from<PopupView> T = PopupView>
  static T& Create(std::string name, std::string_view titleKey, float height = 0) {
    T& view = Canvas::Create(std::move(name)).GetObject().template Add<T>();
    view.Build(titleKey, height);
    return view;
  }

  RectTransform& Panel() const { return *_panel; }
  // These add to the panel, below its other widgets. With an empty key, the caller sets the text later.
  Text& AddText(std::string_view textKey, const theme::Lettering& lettering = theme::PopupText());
  AnimatedButton& AddButton(std::string name, std::string_view textKey, core::Event<>& clicked,
                            const theme::ButtonStyle& style = theme::ButtonStyle::Blue);
  void SetRTLLayout();  // mirrors the layout, but not its pictures; automatic in Arabic
  Text& Title() const { return *_title; }
  void SetTitle(const LocalizedString& title);
  void SetupCloseButton(bool isShown, ButtonSoundType sound = ButtonSoundType::Back);
  AnimatedButton& CloseButton() const { return *_closeButton; }
  void CloseOnBackgroundTouch(bool closes = true);

  // All touches are blocked while the popup enters or leaves.
  void Enter();
  void Leave(std::function<void()> then);

 protected:
  // Played forwards to enter and backwards to leave. Popups may add effects.
  FxActionPlayer& Transition() const { return *_transitionEnter; }
  void StayAboveKeyboard(float gap = 40);  // call in each frame of popups in which players write

 private:
  void Build(std::string_view titleKey, float height);

  core::Ref<RectTransform> _panel, _background;
  core::Ref<Text> _title;
  core::Ref<AnimatedButton> _closeButton;
  core::Ref<Group> _group;
  core::Ref<FxActionPlayer> _transitionEnter;
};

// The popup enters when presented and destroys itself when closed. Whoever presents it needn't keep it.
template <std::derived_from<PopupView> T>
class PopupViewController : public ViewControllerImplementation<T> {
  using Base = ViewControllerImplementation<T>;

 public:
  core::Event<> Closed;  // raised once, however the popup closes

  explicit PopupViewController(T& view) : Base(view) {
    view.CloseClicked.template Add<&PopupViewController::Back>(this);
  }

  // Plays the exit, destroys the popup, then calls `then`. Only the first call counts: a popup closes once,
  // for one reason.
  void Close(std::function<void()> then = nullptr) {
    if (std::exchange(_isClosing, true)) return;
    _then = core::Completion(std::move(then));
    this->TView().Leave([self = core::Ref<PopupViewController>(this)] {
      if (self) self->SelfDismiss();
    });
  }

  // Until `answer` has ended, the player can't close the popup, because another one would offer the same
  // again. `Close` still works. Don't wait for a payment of money: the device's store may never answer.
  void HoldOpen(core::Task<> answer) { _answer = std::move(answer); }

  void Destroy() override {
    Base::Destroy();
    _isClosing = true;
    if (!std::exchange(_hasClosed, true)) Closed.Raise();
    _then.Finish();
  }

 protected:
  void Present() override { this->TView().Enter(); }
  void Back() override {  // the close button does the same
    if (!IsHeldOpen()) Close();
  }
  bool IsHeldOpen() const { return !_answer.IsEnded(); }
  bool IsLeaving() const override { return _isClosing; }

 private:
  bool _isClosing = false, _hasClosed = false;
  core::Completion _then;
  core::Task<> _answer = core::Task<>::Completed();
};

}  // namespace ui
