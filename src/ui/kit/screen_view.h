#pragma once

#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "ui/framework/view_controller.h"
#include "ui/theme/surfaces.h"

namespace ui {

class AnimatedButton;
class Image;
class Text;
struct LocalizedString;

// The layout of most screens: a background, a back button in the upper left corner, room for the wallet
// beside it, and the screen's own widgets below both, inside the safe area and no wider than a tablet.
//
//   auto& view = ScreenView::Create<AcademyView>("AcademyView");
//   view.AddHeaderButton("Help", "question", view.HelpClicked);
//   view.SetTitle(Localizer::Localize("academy_title"));
class ScreenView : public CanvasView {
 public:
  ~ScreenView() override;
  static constexpr float HeaderHeight = 200;

  core::Event<> BackClicked;

  template <std::derived_from<ScreenView> T = ScreenView>
  static T& Create(std::string name, const Surface& ground = theme::Screen) {
    T& view = Canvas::Create(std::move(name)).GetObject().template Add<T>();
    view.Build(ground);
    return view;
  }

  // Lets the screen's own widgets reach the edges of wide windows, too. Call this before creating them.
  void FillWindow();
  RectTransform& Content() const { return *_content; }
  Image& Ground() const { return *_ground; }
  RectTransform& HeaderButtons() const { return *_buttons; }
  // Shows the title on the left, in capitals, and moves the screen's own widgets below it.
  Text& SetTitle(const LocalizedString& title);
  // For screens that open over any other: the title is at the top, and a cross on the right replaces the back
  // button.
  void SetupAsPopup(std::string_view titleKey);
  AnimatedButton& BackButton() const { return *_backButton; }
  AnimatedButton& AddHeaderButton(std::string name, std::string_view icon, core::Event<>& clicked);

 private:
  void Build(const Surface& ground);

  core::Ref<RectTransform> _content, _buttons;
  core::Ref<Image> _ground;
  core::Ref<Text> _title;
  core::Ref<AnimatedButton> _backButton;
};

// The back button and the back key close the screen.
template <std::derived_from<ScreenView> T>
class ScreenViewController : public ViewControllerImplementation<T> {
 public:
  explicit ScreenViewController(T& view) : ViewControllerImplementation<T>(view) {
    view.BackClicked.template Add<&ScreenViewController::Back>(this);
  }

 protected:
  void Back() override { this->SelfDismiss(); }
};

}  // namespace ui
